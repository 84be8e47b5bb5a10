/*
 * Lays out the editor of a multiband plug-in and keeps it in step with the adapter. The
 * constructor creates a panel and a meter for each possible band at once; later ones are only
 * shown or hidden, so an index into `panels` or `bandMeters` is the band number. Changes arrive in
 * Update as a set of flags, each leading to the part it concerns, and ShowBands takes the
 * selection and the number of bands from the graph. Edits go the other way: the controls are bound
 * to the adapter's variables, and the handlers here send automation or have the gain measured
 * anew.
 */
#include "editor/bands/YMultiBandEditor.h"

#include "adapter/multiband/YMultiBandAdapter.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "editor/bands/YBandGraph.h"
#include "editor/bands/YBandPanel.h"
#include "editor/modulators/YModulatorsPanel.h"
#include "editor/multiparameters/YMultiParametersPanel.h"
#include "gui/graphs/YPeakMeter.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/layout/YLayoutStack.h"
#include "gui/layout/YLayoutSwitch.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YSpacer.h"
#include "io/Configuration.h"
#include "plugin/YAudioEffectPlugin.h"
#include "values/UnitValues.h"

namespace {

// A lower bound for the client width of the window, in the units of minClientSize.
constexpr int32_t kLeastWidth = 580;
constexpr int32_t kMeterChannels = 2;
constexpr int32_t kMeterBarWidth = 3; // eight meters must leave room for the graph

constexpr char kMetersHelp[] = "<name>Meter display</name> contains a peak meter for each band, under its "
                               "number, and those of the input and the output.";
constexpr char kDryWetHelp[] = "<name>Dry/wet</name> defines how much of the processed sound is heard. At 0% "
                               "only the input and output gain and muted bands still change the sound.";
constexpr char kInputGainHelp[] =
    "<name>Input gain</name> defines the gain of the incoming signal, before it is split into bands.";
constexpr char kOutputGainHelp[] = "<name>Output gain</name> defines the gain of the output signal, right "
                                   "after it is summed from the bands.";
constexpr char kAutoHelp[] = "<name>Auto button</name> sets the output gain so that the output is as loud as "
                             "the input. With AGC on, it takes what AGC has measured. Otherwise it measures "
                             "for 4 seconds, so let typical sound play meanwhile.";

// A parameter without units is a share.
YValueHolder MakeMasterValue(YParameterDescriptor& parameter)
{
    // The value works directly on the parameter's own variable within its limits, so an edit needs
    // no copying back. The default is set for both kinds of value.
    auto& number = parameter.asFloat;
    std::unique_ptr<YValueNumber<double>> value;
    if (parameter.units.IsEmpty()) {
        value = std::make_unique<YValuePercents>(number.value.GetVariable(), number.min, number.max);
    } else {
        value = std::make_unique<YValueNumber<double>>(number.value.GetVariable(), number.min, number.max);
        value->SetFormat(parameter.units);
    }
    value->SetDefault(number.defaultValue);
    return value;
}

} // namespace

// ---- Building

YMultiBandEditor::YMultiBandEditor(YMultiBandAdapter& multiBand, YControl& window)
    : YAdapterEditor(multiBand, window)
    , multiBand(multiBand)
{
    // Raises the minimum but never lowers it: 400 becomes 580, while 700 stays.
    window.minClientSize.x = std::max(window.minClientSize.x, kLeastWidth);
    // Done before the graph and the panels are built, so that they start with a valid selection.
    multiBand.SelectBand(0);

    // The graph and the meters take the spare height: nothing else gains by it.
    YControl& top = GetFrame().Add<YContainer>("top");
    GetFrame().SetClientControl(&top);
    graph = &top.Add<YBandGraph>("bands", multiBand);
    top.SetClientControl(graph);
    AddMeters(top.AddLayout<YLayoutRight>());
    masterArea = &top.AddLayout<YLayoutBottom>().Add<YContainer>("master");
    // The mode is taken from the effect of band 0, so that band must exist. Knobs have a layout of
    // their own; the other modes share the grid of rows and differ in the controls created.
    const YEditorMode mode = multiBand.bands[0].effect->info.environment->GetEditorMode();
    mode == YEditorMode::Knobs ? AddMasterKnobs() : AddMasterRows(mode);

    // Created before the multiparameters and the modulators but placed after them, at the end of
    // the constructor. Creation order and place in the layout are therefore independent here.
    YControl& bandPanels = AddBandPanels();
    AddPart<YMultiParametersPanel>(
        *this, GetFrame().AddLayout<YLayoutBottom>().Add<YContainer>("MultiParameters"));
    AddPart<YModulatorsPanel>(*this, GetFrame().AddLayout<YLayoutBottom>().Add<YContainer>("LFOs"));
    GetFrame().AddLayout<YLayoutBottom>().PlaceControl(bandPanels);

    LoadTabletMode();
}

void YMultiBandEditor::AddMeters(YLayout& place)
{
    meterDisplay = &place.Add<YControl>("Meters");
    meterDisplay->SetHelp(kMetersHelp);
    // No share of the spare width goes to the meters: they keep their minimal size and the graph
    // gets the rest.
    meterDisplay->layoutRatio.x = 0;
    meterDisplay->shrinkToMinimalSize = true;
    meterDisplay->tabStop = false;
    meterDisplay->AddLayout<YLayoutOccupyBorder>(0, 0, 0, 4);

    // All meters below draw on this one group, and the slot tells each of them which signal of it
    // to show.
    MeterGroup& group = AddMeterGroup(kMeterChannels);
    group.SetUp(multiBand.GetProcessingOutputChannelCount(), 0);
    auto& row = meterDisplay->AddLayout<YLayoutHorizontal>();
    const auto addMeter = [&](const YString& name, YMeterSlot slot) {
        YPeakMeter& meter = AddMeter(row.Add<YPeakMeter>(name, group, slot, YPeakText::Hidden));
        meter.SetBarWidth(kMeterBarWidth);
        return &meter;
    };
    row.Add<YMeterAxis>(YString(), YMeterAxis::Side::Left, YPeakText::Hidden);
    for (int32_t band = 0; band < kMaxBands; ++band) {
        // Made for every possible band, even those not in use; ShowBands hides the surplus. The
        // slot is fixed by the band index, while the name starts at 1.
        bandMeters.push_back(addMeter(IntegerToString(band + 1), GetBandMeterSlot(band)));
        bandMeters.back()->layoutRatio.x = 0; // else it would be as wide as "Out"
    }
    row.Add<YSpacer>("spacer", YSize{2, 2});
    addMeter("In", YMeterSlot::Input);
    addMeter("Out", YMeterSlot::Output);
    row.Add<YMeterAxis>(YString(), YMeterAxis::Side::Right, YPeakText::Hidden);
}

YControl& YMultiBandEditor::AddBandPanels()
{
    auto& container = GetFrame().Add<YContainer>("PluginParametersContainer");
    auto& pages = container.AddLayout<YLayoutSwitch>();
    // The switch layout holds the panels as pages, and ShowBands leaves just that of the selected
    // band visible.
    for (int32_t band = 0; band < kMaxBands; ++band) {
        panels.push_back(
            &pages.Add<YBandPanel>("BandParameters" + IntegerToString(band + 1), multiBand, band));
    }
    return container;
}

void YMultiBandEditor::AddMasterRows(YEditorMode mode)
{
    // Each row has to fill four cells. Dry/wet has its label, its control and two buttons; input
    // gain has a label and a control over three cells; output gain has a label, a control and the
    // Auto button over two. Changing one span would shift everything after it.
    auto& grid = masterArea->AddLayout<YLayoutGrid>(4);
    AddMasterControl(grid, mode, "DryWet.Editor", multiBand.dryWet, kDryWetHelp)
        .linkedControl->SetFont(YStdFont::Bold);
    AddCompareButtons(grid);

    YControl& input = AddMasterControl(grid, mode, "InputGain.Editor", multiBand.inputGain, kInputGainHelp);
    input.linkedControl->SetFont(YStdFont::Bold);
    grid.SetHorizontalSpan(input, 3);

    AddMasterControl(grid, mode, "OutputGain.Editor", multiBand.outputGain, kOutputGainHelp);
    grid.SetHorizontalSpan(AddAutoButton(grid), 2);
}

void YMultiBandEditor::AddMasterKnobs()
{
    constexpr YEditorMode kKnobs = YEditorMode::Knobs;

    auto& row = masterArea->AddLayout<YLayoutTop>();
    AddMasterControl(row, kKnobs, "DryWet.Editor", multiBand.dryWet, kDryWetHelp);
    // The two compare buttons stand one above the other in a container of their own, so that they
    // take a single place in the row of knobs.
    auto& buttons = row.Add<YContainer>("DryWetButtons");
    buttons.layoutRatio.x = 0;
    buttons.layoutBorder.y = 6;
    AddCompareButtons(buttons.AddLayout<YLayoutVertical>());
    allDry->layoutRatio = allWet->layoutRatio = {100, 0}; // equally wide
    AddMasterControl(row, kKnobs, "InputGain.Editor", multiBand.inputGain, kInputGainHelp);
    AddMasterControl(row, kKnobs, "OutputGain.Editor", multiBand.outputGain, kOutputGainHelp);
    AddAutoButton(row).layoutRatio = {0, 0};
}

// Creates the control in the style of the mode and records it with its parameter. That record is
// what lets OnMasterValueEdited find the parameter of a sender and ShowMasterValues refresh the
// controls, so a master control added without it would do neither.
YControl& YMultiBandEditor::AddMasterControl(
    YLayout& place, YEditorMode mode, const char* name, YParameterDescriptor& parameter, const char* help)
{
    YControl& control = CreateValueControl(place, mode,
        YContentData::CreateWithText(TranslateText(parameter.displayName)), name, MakeMasterValue(parameter));
    control.SetHelp(help);
    control.OnChange.AddHandler<&YMultiBandEditor::OnMasterValueEdited>(this);
    masterControls.push_back({&control, &parameter});
    return control;
}

void YMultiBandEditor::AddCompareButtons(YLayout& place)
{
    // The share goes into the help untranslated, as a plain number such as "0%". The button shows
    // and switches the adapter's value itself; the click handler has only the other button to deal
    // with.
    const auto add = [&](const char* name, const YString& text, const YString& share,
                         YSharedValue<bool>& state) {
        YButton& button = place.Add<YButton>(name, text);
        button.SetHelp("<name>" + share + " button</name> makes the <reference>" + TranslateText("Dry/wet")
            + "</reference> virtually " + share + ". You can use it for comparison.");
        button.layoutRatio.x = 0;
        button.switchable = true;
        button.SetSwitchedSource(state.GetVariable());
        button.OnClick.AddHandler<&YMultiBandEditor::OnDryWetCompareClick>(this);
        return &button;
    };
    allDry = add("drywetb0", "  0%  ", "0%", multiBand.dryWet0);
    allWet = add("drywetb100", " 100% ", "100%", multiBand.dryWet100);
}

YButton& YMultiBandEditor::AddAutoButton(YLayout& place)
{
    YButton& button = place.Add<YButton>("Auto", TranslateText("Auto"));
    button.SetHelp(TranslateText(kAutoHelp));
    // The handler belongs to the base class, so the button works as a plain trigger and keeps no
    // state here.
    button.OnClick.AddHandler<&YAdapterEditor::OnSetAGC>(this);
    return button;
}

// ---- Following the plug-in

void YMultiBandEditor::Update(uint32_t changed)
{
    // The base class comes first, then the parts of this editor. Several flags may be set in one
    // call, hence separate tests instead of a choice.
    YAdapterEditor::Update(changed);
    // An exact comparison, not a bit test: the panels are refreshed in full only when everything
    // is reported as changed, and hidden panels are included.
    if (changed == Everything) {
        for (YBandPanel* panel : panels) {
            panel->Actualise();
        }
    }
    if (changed & GlobalControls) {
        ShowMasterValues();
    }
    if (changed & Bands) {
        ShowBands();
    }
    if (changed & BandGraph) {
        graph->InvalidateGraphArea();
    }
    if (changed & Meters) {
        // The minimal size is renewed before the window is invalidated, so that the new layout can
        // already use it.
        meterDisplay->UpdateMinimalSize();
        GetWindow().Invalidate();
    }
}

// The window is laid out anew only when a panel or a meter has come or gone.
void YMultiBandEditor::ShowBands()
{
    // Must come first, since the selected band and the number of shown bands are read from the
    // graph below.
    graph->ShowBands();
    const auto show = [](YControl& control, bool isVisible) {
        // Holds back updates of the control while its visibility changes. The window is then
        // invalidated once at the end instead of for each of the panels and meters.
        const YSuspendedUpdates suspended(control);
        const bool changes = control.visible != isVisible;
        control.SetVisible(isVisible);
        return changes;
    };
    bool hasOtherPanel = false, hasOtherMeters = false;
    for (int32_t band = 0; band < kMaxBands; ++band) {
        // The operator |= calls show for each band even after a change was found; with || the
        // remaining controls would keep their old visibility. Selecting band 2 instead of band 0
        // hides one panel and shows another, which lays out the window but leaves its minimal size
        // alone. Going from 3 to 4 bands shows the meter with index 3 and does both.
        hasOtherPanel |= show(*panels[band], band == graph->GetSelectedBand());
        hasOtherMeters |= show(*bandMeters[band], band < graph->GetShownBandCount());
    }
    if (hasOtherMeters) {
        GetWindow().UpdateMinimalSize(); // it grows when they would squeeze the master controls
    }
    if (hasOtherPanel || hasOtherMeters) {
        GetWindow().Invalidate();
    }
}

void YMultiBandEditor::ShowMasterValues()
{
    for (const MasterControl& master : masterControls) {
        master.control->Actualise();
    }
    // The compare buttons read their state from the adapter and so need only a repaint, like the
    // link buttons of the panels.
    allDry->Repaint();
    allWet->Repaint();
    for (YBandPanel* panel : panels) {
        panel->ShowLink();
    }
}

// ---- What the user does

void YMultiBandEditor::OnMasterValueEdited(YOnNotifyParams& change)
{
    // The control has written the value through its variable already, so only the automation is
    // left to send. A sender that is not in the list is ignored.
    for (const MasterControl& master : masterControls) {
        if (master.control == change.sender) {
            master.parameter->customParameter->SendAllAutomation();
        }
    }
}

// The button has switched its own setting by now.
void YMultiBandEditor::OnDryWetCompareClick(YOnClickParams& click)
{
    (click.sender == allWet ? allDry : allWet)->SetSwitched(false);
    // Called when both switches are settled: one of the two is on, or none if the click switched
    // the button off.
    adapter.MeasureGainAnew();
}

// Covers the menu of the graph and the windows of all panels, including those of bands that are
// not selected.
void YMultiBandEditor::CloseWindows()
{
    graph->CloseMenu();
    for (YBandPanel* panel : panels) {
        panel->CloseWindows();
    }
}
