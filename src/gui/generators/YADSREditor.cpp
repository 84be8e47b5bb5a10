#include "gui/generators/YADSREditor.h"

#include "core/text/Translation.h"
#include "dsp/envelopes/YADSR.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/layout/SwitchVisibleControl.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/layout/YLayoutSwitch.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YSelector.h"
#include "gui/window/YCaptionButton.h"
#include "values/UnitValues.h"
#include "values/YValueScalePower.h"

namespace {

constexpr int32_t kLeastWidth = 250;
constexpr int32_t kLeastSideWidth = 150;
constexpr double kLongestTime = 10;

enum class Part { Preview, Attack, Release };
enum class Unit { Time, Level, Shape, Amount };

struct Setting {
    const char* name;
    const char* label;
    YSharedValue<double> YADSR::*variable;
    Unit unit;
    const char* help;
    double initial = 0;
    bool isStage = false; // its label is bold
    bool endsRow = false; // no shape follows it
};

constexpr Setting kAttack{"Attack", "Attack", &YADSR::attack, Unit::Time,
    "<name>Attack</name> defines how long the level rises from silence to its peak.", 0.01, true};
constexpr Setting kRelease{"Release", "Release", &YADSR::release, Unit::Time,
    "<name>Release</name> defines how long the level falls to silence after the note has ended.", 0.05, true};
constexpr Setting kSettings[] = {
    {"Delay", "Delay", &YADSR::delay, Unit::Time,
        "<name>Delay</name> defines how long the attack waits after the note has begun.", 0, false, true},
    kAttack,
    {"AttackShape", "Attack shape", &YADSR::attackShape, Unit::Shape,
        "<name>Attack shape</name> bends the attack. Above 0% the level rises quickly at first, below 0% "
        "slowly."},
    {"Hold", "Hold", &YADSR::hold, Unit::Time,
        "<name>Hold</name> defines how long the level stays at its peak.", 0, false, true},
    {"Decay", "Decay", &YADSR::decay, Unit::Time,
        "<name>Decay</name> defines how long the level falls from its peak to the sustain level.", 0.01,
        true},
    {"DecayShape", "Decay shape", &YADSR::decayShape, Unit::Shape,
        "<name>Decay shape</name> bends the decay. Above 0% the level falls slowly at first, below 0% "
        "quickly."},
    {"Sustain", "Sustain", &YADSR::sustain, Unit::Level,
        "<name>Sustain</name> defines the level that lasts until the note ends.", 0.5, true, true},
    kRelease,
    {"ReleaseShape", "Release shape", &YADSR::releaseShape, Unit::Shape,
        "<name>Release shape</name> bends the release. Above 0% the level falls slowly at first, below 0% "
        "quickly."},
    {"Smoothing", "Smoothing", &YADSR::smoothing, Unit::Amount,
        "<name>Smoothing</name> rounds the corners of the envelope."},
};

YValueHolder Bind(YADSR& adsr, const Setting& setting)
{
    YSharedValue<double>& shared = adsr.*setting.variable;
    double* const variable = shared.GetVariable();
    std::unique_ptr<YValueNumber<double>> value;
    if (setting.unit == Unit::Time) {
        const double longest = std::max<double>(kLongestTime, shared); // looking at a stored time cuts none
        value = std::make_unique<YValueTimeMS>(variable, 0, longest);
        value->SetExactIncrements(0.001f, 0.01f);
    } else if (setting.unit == Unit::Level) {
        value = std::make_unique<YValueVolume>(variable, 0, 1);
        value->SetIncrements(0.0004f, 0.1f);
    } else {
        value = std::make_unique<YValuePercents>(variable, setting.unit == Unit::Shape ? -1 : 0, 1);
    }
    value->SetDefault(setting.initial);
    if (setting.unit == Unit::Time) {
        return std::make_unique<YValueScalePower<4>>(std::move(value));
    }
    return value;
}

YControl& AddValueControl(
    YLayout& form, YEditorMode kind, YADSR& adsr, const Setting& setting, const char* label)
{
    YControl& control = CreateValueControl(form, kind, MakeLabel(label), setting.name, Bind(adsr, setting));
    control.SetHelp(TranslateText(setting.help));
    return control;
}

YGraphEditor& AddBareGraph(YControl& page, YEnvelopeGraph& graph)
{
    auto& editor = page.Add<YGraphEditor>("envelope");
    editor.minClientSize.x = kLeastWidth;
    editor.xAxis.hasLabels = editor.yAxis.hasLabels = editor.axisLines = false;
    editor.SetZoomable(false, false);
    editor.AddGraph(graph, YGraphEditor::Ranges::Take);
    return editor;
}

} // namespace

YADSREditor::YADSREditor(YControl* parent, const YString& name, YADSR& adsr, YEditorMode kind, YControl* host,
    YADSREditorLook look)
    : YPanel(parent, name)
    , adsr(adsr)
    , buttonHost(host ? host : this)
{
    saveSubControlState = false;
    normalGraph.interactive = false;
    customGraph.OnChange.AddHandler<&YADSREditor::OnValueChange>(this);
    if (kind == YEditorMode::Knobs) {
        kind = YEditorMode::Buttons;
    }
    if (!look.longShapeLabels) {
        minClientSize.x = kLeastWidth;
    }

    AddCustomShapeButton();
    pages = &AddLayout<YLayoutSwitch>();
    AddNormalPage(kind, look);
    AddCustomPage(kind, look);
    FollowADSR();
}

YADSREditor::~YADSREditor()
{
    if (const int32_t index = FindCustomShapeButton(); index >= 0) {
        buttonHost->captionButtons.RemoveAt(index);
    }
    DeleteChildren();
}

void YADSREditor::Actualise()
{
    if (FollowADSR()) {
        Invalidate();
        if (buttonHost) {
            buttonHost->Invalidate();
        }
    }
}

void YADSREditor::UpdateWindowRect()
{
    if (partSelector) {
        FollowADSR();
    }
    YPanel::UpdateWindowRect();
}

// ---- Building

void YADSREditor::AddCustomShapeButton()
{
    customShapeButton = &buttonHost->AddCaptionButton(std::make_unique<YCaptionButton>(
        "CustomShape", YContentData::CreateWithStdIcon(YStdIcon::Pencil), false));
    customShapeButton->help =
        TranslateText("<name><img icon=pencil> button</name> lets you draw the attack and the release "
                      "yourself. Both parts are then joined to form the envelope.");
    customShapeButton->OnClick.AddHandler<&YADSREditor::OnCustomShapeChange>(this);
}

void YADSREditor::AddNormalPage(YEditorMode kind, YADSREditorLook look)
{
    normalPage = &pages->Add<YContainer>("EditorNormal");
    YGraphEditor& editor = AddBareGraph(*normalPage, normalGraph);
    editor.SetControlType(YControlType::NoBackground);
    if (look.graphBeside) {
        normalPage->AddLayout<YLayoutRight>().PlaceControl(editor);
    } else {
        normalPage->SetClientControl(&editor);
    }

    auto& grid = normalPage->AddLayout<YLayoutGrid>(look.longShapeLabels ? 2 : 4);
    for (const Setting& setting : kSettings) {
        const bool isShort = setting.unit == Unit::Shape && !look.longShapeLabels;
        YControl& control = AddValueControl(grid, kind, adsr, setting, isShort ? "Shape" : setting.label);
        Connect(control);
        if (setting.isStage) {
            control.linkedControl->SetFont(YStdFont::Bold);
        }
        if (setting.endsRow && !look.longShapeLabels) {
            grid.SkipCells(2);
        }
    }
}

void YADSREditor::AddCustomPage(YEditorMode kind, YADSREditorLook look)
{
    customPage = &pages->Add<YContainer>("EditorCustom");
    YControl* form = customPage;
    if (look.graphBeside) {
        form = &customPage->AddLayout<YLayoutLeft>().Add<YContainer>("editorcustomcontainer");
        form->minClientSize.x = kLeastSideWidth;
    }
    auto& grid = form->AddLayout<YLayoutGrid>(look.graphBeside ? 2 : 4);
    for (const Setting& setting : {kAttack, kRelease}) {
        Connect(AddValueControl(grid, kind, adsr, setting, setting.label));
    }

    auto& selector = form->AddLayout<YLayoutTop>().Add<YSelector>("Selector");
    selector.axis = look.graphBeside ? YAxis::Vertical : YAxis::Horizontal;
    selector.SetHelp(
        TranslateText("<name>Selector</name> lets you choose the part of the custom envelope. "
                      "<value>Preview</value> displays the whole envelope. <value>Attack</value> and "
                      "<value>Release</value> let you edit these parts."));
    for (const char* part : {"Preview", "Attack", "Release"}) {
        selector.AddItem(TranslateText(part));
    }
    selector.OnChange.AddHandler<&YADSREditor::Actualise>(this);
    partSelector = &selector;

    customPage->SetClientControl(&AddBareGraph(*customPage, customGraph));
}

void YADSREditor::Connect(YControl& valueControl)
{
    valueControl.OnChange.AddHandler<&YADSREditor::OnValueChange>(this);
    valueControls.Add(&valueControl);
}

// The host may have deleted its buttons.
int32_t YADSREditor::FindCustomShapeButton() const
{
    for (int32_t i = 0; buttonHost && i < buttonHost->captionButtons.GetCount(); ++i) {
        if (buttonHost->captionButtons[i] == customShapeButton) {
            return i;
        }
    }
    return -1;
}

// ---- Showing

bool YADSREditor::FollowADSR()
{
    const bool isCustom = [&] {
        const YLockGuard guard(adsr.lock);
        return adsr.customShape;
    }();
    const bool turnsPage = customPage->visible != isCustom || normalPage->visible == isCustom;
    if (turnsPage) {
        if (FindCustomShapeButton() >= 0) {
            customShapeButton->state.Set(isCustom);
        }
        SwitchVisibleControl(*pages, isCustom ? customPage : normalPage, YRelayout::No);
    }
    RefreshControlList(valueControls);

    const Part part = isCustom ? static_cast<Part>(partSelector->GetSelected()) : Part::Preview;
    customGraph.interactive = part != Part::Preview;
    if (customGraph.interactive) {
        customGraph.SetEnvelope(part == Part::Attack ? adsr.envelopeAttack : adsr.envelopeRelease, adsr.lock);
    } else if (isCustom) {
        customGraph.CreateOwnEnvelope(CopyCurve());
    } else {
        customGraph.CreateOwnEnvelope();
        normalGraph.CreateOwnEnvelope(CopyCurve());
    }
    Repaint();
    return turnsPage;
}

YEnvelope YADSREditor::CopyCurve() const
{
    YEnvelope curve = [&] {
        const YLockGuard guard(adsr.lock);
        return adsr.GetCurve();
    }();
    if (curve.maxX > 0) {
        for (YEnvelopePoint* point : curve.points) {
            point->x /= curve.maxX;
        }
        curve.minX /= curve.maxX;
        curve.maxX = 1;
    }
    return curve;
}

// ---- Edits

void YADSREditor::OnValueChange()
{
    const YControlWatch self(this);
    adsr.Update();
    NotifyChange();
    if (self) {
        Actualise();
    }
}

void YADSREditor::OnCustomShapeChange()
{
    const bool isCustom = customShapeButton->state.Get();
    {
        const YLockGuard guard(adsr.lock);
        adsr.customShape = isCustom;
        adsr.Update();
    }
    OnValueChange();
}
