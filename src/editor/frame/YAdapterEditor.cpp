/*
 * Sets up what an adapter's editor window has in common, then passes the adapter's news on to
 * meters and parts. The constructor fills the caption and decides where a derived class puts its
 * own controls. Show makes this object the adapter's view, Update and the meter calls then flow
 * in, and Hide ends that. DestroyContents has to come before the destructor, because it calls
 * virtual functions of the derived class, which a base destructor could no longer reach.
 */
#include "editor/frame/YAdapterEditor.h"

#include "adapter/YEffectAdapter.h"
#include "adapter/YSettingsOrigin.h"
#include "core/text/Translation.h"
#include "editor/frame/OptimalOutputGain.h"
#include "editor/frame/YActivePresetsView.h"
#include "editor/multiparameters/YNamedMultiParametersPanel.h"
#include "editor/targets/YLiveWindows.h"
#include "gui/graphs/YPeakMeter.h"
#include "gui/presets/PresetBar.h"
#include "gui/presets/PresetGains.h"
#include "gui/style/YCaptionPanel.h"
#include "gui/window/YCaptionButton.h"
#include "io/module/Module.h"
#include "plugin/HeldKeys.h"
#include "plugin/YHostMessenger.h"

namespace {

constexpr char kBypassHelp[] = "<name>Bypass button</name> lets you hear the input as it comes, as late as "
                               "the processed sound. It is the same switch as that of your host.";

constexpr char kPanicHelp[] = "<name>! button</name> starts the processing anew and reports the latency to "
                              "your host again. Use it when tracks are out of time, or when there is no "
                              "sound any more because another plugin has sent extremely high values.";

// The value of the enumerator is the index, so the table must keep the order of
// YEffectAdapterView::Meter. A meter with the value 2 gives Output.
YMeterSlot GetSlot(YEffectAdapterView::Meter meter)
{
    using enum YMeterSlot;
    constexpr YMeterSlot kSlots[] = {Input, SideChain, Output, GainReduction};
    return kSlots[static_cast<int32_t>(meter)];
}

} // namespace

// ---- Building

YAdapterEditor::YAdapterEditor(YEffectAdapter& adapter, YControl& window)
    : adapter(adapter)
    , window(window)
    , frame(&window)
{
    window.saveSubControlState = window.autoSaveState = false; // the controls show the live settings
    liveWindows = &AddPart<YLiveWindows>(adapter);
    window.SetCaption(adapter.GetName());
    // Presets are optional here: without them the window gets no preset bar, and Hide and OnSetAGC
    // test the same pointer.
    if (adapter.settingsPresets) {
        CreatePresetBar(*adapter.settingsPresets, window).help =
            GetModuleInstance().LoadDocumentation("FPresets");
    }
    // With active presets, the plug-in's controls belong on the "Edit" page, so the frame moves
    // from the window to that panel. The view comes first, since the multiparameter panel fills
    // the area that it has made.
    if (!adapter.activePresets.IsEmpty()) {
        auto& activePresets = AddPart<YActivePresetsView>(*this);
        AddPart<YNamedMultiParametersPanel>(adapter, *activePresets.editors);
        frame = &activePresets.GetEditPanel();
    }
    AddBypassAndPanic();
}

YAdapterEditor::~YAdapterEditor() = default;

void YAdapterEditor::AddBypassAndPanic()
{
    // The button works on the variable of the setting itself. A bypass that changes elsewhere
    // therefore needs no copying, only the repaint that Update does for GlobalControls.
    bypassButton = &window.AddCaptionButton(std::make_unique<YCaptionButton>("Bypass",
        YContentData::CreateWithText(TranslateText("Bypass")), adapter.settings.bypass.GetVariable()));
    bypassButton->help = TranslateText(kBypassHelp);
    bypassButton->OnClick.AddHandler<&YAdapterEditor::OnBypassClick>(this);

    YContentRef mark = YContentData::CreateWithText("!");
    mark.MakeWritable().font = static_cast<int32_t>(YStdFont::Bold);
    YCaptionButton& panic = window.AddCaptionButton(std::make_unique<YCaptionButton>("Panic", mark));
    panic.help = TranslateText(kPanicHelp);
    panic.OnClick.AddHandler<&YAdapterEditor::OnPanicClick>(this);
}

// ---- Life

void YAdapterEditor::Show()
{
    adapter.SetEditorVisible(true);
    {
        // The groups know their channels and start from fresh levels before the adapter learns of
        // the view. In another order, levels could reach a group that is not set up yet.
        const YLockGuard guard(adapter.pluginMutex);
        SetUpMeters(adapter.GetProcessingOutputChannelCount(), adapter.hostTime.sampleRate);
        ResetMeters();
        adapter.SetView(this);
    }
    for (const std::unique_ptr<YEditorPart>& part : parts) {
        part->OnShow();
    }
    // Changes made while there was no view have not been passed on, so everything is brought up to
    // date, after the parts have prepared themselves in OnShow.
    Update(Everything);
}

// Windows may point into records that the adapter frees once it has no view.
void YAdapterEditor::Hide()
{
    adapter.SetEditorVisible(false);
    CloseWindows();
    for (const std::unique_ptr<YEditorPart>& part : parts) {
        part->CloseWindows();
    }
    // These windows belong to the preset managers and not to a part, so the loop above does not
    // reach them.
    if (adapter.settingsPresets) {
        adapter.settingsPresets->presetWindow.reset();
    }
    adapter.modulatorSetPresets.manager.presetWindow.reset();
    adapter.SetView(nullptr);
}

void YAdapterEditor::DestroyContents()
{
    Hide();
    ReleasePanels();
    const YSuspendedUpdates suspended(window);
    window.DeleteCaptionButtons();
    window.DeleteChildren();
}

// ---- The view

void YAdapterEditor::Update(uint32_t changed)
{
    // The argument is a set of bits. With Meters alone the levels move and the peak texts stay;
    // the parts get the whole set and choose for themselves.
    if (changed & GlobalControls) {
        RepaintCaptionButton(*bypassButton);
    }
    for (YPeakMeter* meter : meters) {
        if (changed & Meters) {
            meter->UpdateChannels();
        }
        if (changed & MeterTexts) {
            meter->UpdatePeakText();
        }
    }
    for (const std::unique_ptr<YEditorPart>& part : parts) {
        part->Update(changed);
    }
}

void YAdapterEditor::SetUpMeters(int32_t channelCount, double sampleRate)
{
    for (MeterGroup& group : meterGroups) {
        group.SetUp(channelCount, sampleRate);
    }
}

// The walk takes no lock, so groups have to be added before the adapter can call this.
void YAdapterEditor::FeedMeter(Meter meter, int32_t channel, double level, int32_t sampleCount)
{
    for (MeterGroup& group : meterGroups) {
        group.Feed(GetSlot(meter), channel, level, sampleCount);
    }
}

void YAdapterEditor::FeedBandMeter(int32_t band, int32_t channel, double level, int32_t sampleCount)
{
    for (MeterGroup& group : meterGroups) {
        group.Feed(GetBandMeterSlot(band), channel, level, sampleCount);
    }
}

void YAdapterEditor::ResetMeters()
{
    for (MeterGroup& group : meterGroups) {
        group.ResetLevels();
    }
}

// ---- What the buttons do

void YAdapterEditor::OnSetAGC()
{
    // All three keys must be down: Ctrl and Alt alone still lead to the ordinary measurement.
    // Other held keys are masked out and do not matter.
    constexpr uint32_t kAllKeys = YKey::Ctrl | YKey::Alt | YKey::Shift;

    if ((HeldKeys & kAllKeys) == kAllKeys && adapter.settingsPresets) {
        // The origin is noted at the click and compared with the present one at each call, so the
        // answer turns true once the settings come from somewhere else.
        ProcessPresetGains(adapter, *adapter.settingsPresets, &window,
            [this, origin = YSettingsOrigin(adapter)] { return YSettingsOrigin(adapter) != origin; });
    } else {
        ComputeOptimalOutputGain(adapter, window);
    }
    adapter.RefreshGlobalControls();
}

// The setting is read back from the variable that the button works on. Without a host adapter
// there is nobody to tell, and no automation is sent.
void YAdapterEditor::OnBypassClick()
{
    if (YHostMessenger* const host = adapter.GetHostAdapter()) {
        host->SendBypassAutomation(adapter.settings.bypass);
    }
}

void YAdapterEditor::OnPanicClick() { adapter.ResetProcessing(); }

// The button is only a description; the control that draws it is looked up. If there is none at
// the moment, nothing needs a repaint.
void RepaintCaptionButton(const YCaptionButton& button)
{
    if (YControl* const shown = YCaptionPanel::FindButton(button)) {
        shown->Repaint();
    }
}
