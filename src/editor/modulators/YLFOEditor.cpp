/*
 * Builds the window of one modulator and keeps it in step with that modulator. The constructor
 * sets a column of mode tabs and pages beside the list of targets, and whatever builds a page
 * registers a refresh callback through Follow. Update takes a mask of changed parts, brings the
 * targets and the selected tab up to date and then calls Actualise, which runs the callbacks in
 * the order of their registration. Edits travel the other way, from controls and click handlers
 * into the modulator.
 */
#include "editor/modulators/YLFOEditor.h"

#include "adapter/SpecialParameters.h"
#include "adapter/YEffectAdapter.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "editor/modulators/ModulatorPages.h"
#include "editor/panels/SpecialEditors.h"
#include "editor/targets/HostAutomation.h"
#include "editor/targets/YTargetPanel.h"
#include "gui/dialogs/Messages.h"
#include "gui/generators/YADSREditor.h"
#include "gui/generators/YDynamicsProcessorAdvancedSettings.h"
#include "gui/generators/YSignalGeneratorEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutSwitch.h"
#include "gui/presets/PresetBar.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YTabSet.h"
#include "gui/window/YCaptionButton.h"
#include "io/Configuration.h"
#include "io/module/Module.h"
#include "plugin/HeldKeys.h"

namespace {

YCaptionButton& AddButton(YControl& host, const char* name, YContentRef content)
{
    return host.AddCaptionButton(std::make_unique<YCaptionButton>(name, std::move(content)));
}

} // namespace

// The index counts from 0 and the names from 1: index 0 gives "ModulatorEditor1" and the title
// "Modulator 1".
YLFOEditor::YLFOEditor(YLFO& modulator)
    : YLiveWindow("ModulatorEditor" + IntegerToString(modulator.index + 1),
        TranslateText("Modulator ") + IntegerToString(modulator.index + 1))
    , modulator(modulator)
    , kind(GetEditorMode(*modulator.owner))
    , beforeRandom(*modulator.owner)
{
    SetHelp(GetModuleInstance().LoadDocumentation("FModulator"));
    minClientSize.x = 300;
    AddCaptionButtons();

    auto& columns = AddLayout<YLayoutHorizontal>();
    auto& source = columns.Add<YContainer>("CRight");
    AddModeTabs(source);
    // Has to come after AddModeTabs, since AddPage works through modeTabs and pages, which are
    // null until then.
    AddModulatorPages(*this);

    targets = &Add<YTargetPanel<YLFOParameter>>(modulator);
    columns.PlaceControl(*targets);
    source.minimalSizeToLayoutRatio = targets->minimalSizeToLayoutRatio = true;
    AddSwitch(*targets, "RestoreWhenDisabled", YContentData::CreateWithText("Restore when disabled"),
        modulator.restoreWhenDisabled,
        "<name>Restore when disabled button</name> gives the parameters back their original values when "
        "automation or modulation disables the modulator, as always happens when you disable it yourself.");

    // The first fill, last because Update uses targets and modeTabs without a null check. The
    // qualified name fits a constructor, where a virtual call would not reach an override in a
    // derived class anyway.
    YLFOEditor::Update(YEffectAdapterView::ModulatorEditors);
}

YLFOEditor::~YLFOEditor() = default;

void YLFOEditor::Update(uint32_t parts)
{
    // Either bit is enough to refresh the whole window; a mask with neither leaves it untouched.
    if (!(parts & (YEffectAdapterView::ModulatorEditors | YEffectAdapterView::ModulatorRates))) {
        return;
    }
    targets->UpdateTargetList();
    // The tabs may be ahead of the modulator: their change is posted.
    if (const YModulatorMode mode = modulator.mode; std::exchange(shownMode, mode) != mode) {
        // Runs only when the mode differs from the one last shown. If shownMode is 0 and the
        // modulator has gone to 2, the exchange returns 0, tab 2 is selected and 2 is remembered,
        // so the next Update leaves the tabs alone.
        modeTabs->SetSelected(static_cast<int32_t>(mode));
    }
    YLFOEditor::Actualise();
}

void YLFOEditor::Actualise()
{
    // A callback must not call Follow, because a growing vector would invalidate this loop.
    for (const std::function<void()>& refresh : refreshes) {
        refresh();
    }
    // The pointer stays set after the user closes that window, so both tests are needed.
    if (detectorWindow && detectorWindow->IsWindowShown()) {
        detectorWindow->Actualise();
    }
}

// ---- Building

YCaptionButton& YLFOEditor::AddSwitch(YControl& host, const char* buttonName, YContentRef content,
    YSharedValue<bool>& state, const char* helpText)
{
    YCaptionButton& button = host.AddCaptionButton(
        std::make_unique<YCaptionButton>(buttonName, std::move(content), state.GetVariable()));
    button.help = TranslateText(helpText);
    // A click refreshes the window at once, so that controls which depend on the switch follow it.
    button.OnClick.AddHandler<&YLFOEditor::Actualise>(this);
    // The lambda keeps references to host and state, so both must stay alive as long as callbacks
    // can run. Its own copy, shown, limits repainting to real changes: when state goes from false
    // to true, the first pass repaints the host and the next one does nothing.
    Follow([&host, &state, shown = static_cast<bool>(state)]() mutable {
        if (const bool on = state; std::exchange(shown, on) != on) {
            host.Repaint();
        }
    });
    return button;
}

void YLFOEditor::AddCaptionButtons()
{
    YCaptionButton& random = AddButton(*this, "random", MakeLabel("Random"));
    random.help =
        TranslateText("<name>Random button</name> generates random settings. The list of parameters stays as "
                      "it is, also when you load a preset, but not when you paste.<p>Hold "
                      "<control>Shift</control> to take the last randomization back.");
    random.separatorBefore = true;
    random.OnClick.AddHandler<&YLFOEditor::OnRandomClick>(this);

    YCaptionButton& copy =
        AddButton(*this, "ModulatorCopy", YContentData::CreateWithStdIcon(YStdIcon::ClipboardCopy));
    copy.help = TranslateText("<name><img icon=clipboardcopy> button</name> copies the modulator with its "
                              "parameters.");
    copy.OnClick.AddHandler<&YLFOEditor::OnCopyModulator>(this);
    YCaptionButton& paste =
        AddButton(*this, "ModulatorPaste", YContentData::CreateWithStdIcon(YStdIcon::ClipboardPaste));
    paste.help = TranslateText("<name><img icon=clipboardpaste> button</name> replaces the modulator and its "
                               "parameters with the copied one.");
    paste.separatorBefore = true;
    paste.OnClick.AddHandler<&YLFOEditor::OnPasteModulator>(this);

    CreatePresetBar(modulator.presets, *this);

    // R and W need no handlers of their own: each button is bound to a flag in the modulator.
    AddSwitch(*this, "AutomationR", YContentData::CreateWithText(" R "), modulator.automationR,
        "<name>R button</name> lets the automation of your host lead the parameters in place of the "
        "modulator. Record it with the <reference>W button</reference> first and edit it as you like. The "
        "result may be slower and less exact than the modulator itself.");
    AddSwitch(*this, "AutomationW", YContentData::CreateWithText(" W "), modulator.automationW,
        "<name>W button</name> sends the values of the modulator to your host, which can record them as "
        "automation. The <reference>R button</reference> plays it back.");
}

// Sets modeTabs and pages, which start out empty and are filled by AddPage.
void YLFOEditor::AddModeTabs(YControl& holder)
{
    auto& column = holder.AddLayout<YLayoutVertical>();
    modeTabs = &column.Add<YTabSet>("Mode", YTabFit::FitAll);
    modeTabs->SetFont(YStdFont::Large1);
    modeTabs->SetHelp(TranslateText(
        "<name>Mode</name> defines the way the modulator works. <value>Normal</value> mode uses a standard "
        "oscillator to drive the parameters. <value>Follower</value> mode uses the level of the input "
        "signal. <value>Envelope</value> generates an envelope from MIDI notes or the input level. "
        "<value>Random</value> generates a random output, which is the same every time you render the song. "
        "<value>Pitch</value> follows the pitch of the input."));
    modeTabs->OnChange.AddHandler<&YLFOEditor::OnModeTabChange>(this);
    pages = &column.Add<YPanel>("ModePanel").AddLayout<YLayoutSwitch>();
}

YControl& YLFOEditor::AddPage(const char* title)
{
    YControl& page = pages->Add<YContainer>(title);
    // Must be asked before AddItem. The first page finds 0 tabs and is visible, the second finds 1
    // and is hidden; the other way round, every page would start hidden.
    page.SetVisible(modeTabs->GetItemCount() == 0);
    modeTabs->AddItem(TranslateText(title), &page);
    return page;
}

// Expects the help text untranslated, as the translation happens here. Following the control lets
// it show values that were changed elsewhere.
YControlValue& YLFOEditor::AddValueControl(YLayout& form, const YString& controlName, const char* label,
    YValueHolder value, const YString& helpText, const YParameterDescriptor& setting)
{
    YControlValue& control = CreateValueControl(form, kind, MakeLabel(label), controlName, std::move(value));
    control.SetHelp(TranslateText(helpText));
    Follow(control);
    TieControlToAutomation(control, setting);
    return control;
}

YCaptionButton& YLFOEditor::AddPanelSwitch(YControl& panel, YSharedValue<bool>& state, const char* helpText)
{
    // Registered ahead of the callback that AddSwitch adds, so contentEnabled already has its new
    // value when that one repaints the panel.
    Follow([&panel, &state] { panel.contentEnabled = state; });
    return AddSwitch(panel, "enabled", YContentData::CreateWithStdIcon(YStdIcon::Enable), state, helpText);
}

void YLFOEditor::Follow(YControl& control)
{
    // Captured by reference, so the control has to live as long as the window refreshes.
    Follow([&control] { control.Actualise(); });
}

void YLFOEditor::Follow(std::function<void()> refresh) { refreshes.push_back(std::move(refresh)); }

void YLFOEditor::Connect(YSignalGeneratorEditor& editor)
{
    Follow(editor);
    ConnectEditor(*modulator.owner, editor);
}

void YLFOEditor::Connect(YADSREditor& editor)
{
    Follow(editor);
    // The envelope's edits are connected through the special parameters that belong to its ADSR,
    // not through the owner as a whole. When none are found, the editor is still refreshed but not
    // connected.
    if (auto* const parameters = FindSpecialParameters(*modulator.owner, modulator.envelope.adsr)) {
        ConnectEditor(*parameters, editor);
    }
}

// ---- What the user does. The modulator asks for the refresh.

void YLFOEditor::OnFollowerTimeChange() { modulator.ApplyFollowerSettings(); }

void YLFOEditor::OnAdvancedDetectorSettingsClick()
{
    // A window that is still open comes to the front in place of a second one. One that was closed
    // is replaced below, and the assignment destroys it.
    if (detectorWindow && detectorWindow->IsWindowShown()) {
        return detectorWindow->Activate();
    }
    YLFOFollower& follower = modulator.follower;
    detectorWindow = std::make_unique<YDynamicsProcessorAdvancedSettings>(follower.processor,
        follower.processorSettings, follower.sideChain, &modulator.owner->pluginMutex,
        TranslateText("Advanced settings"), "AdvancedDetectorSettings");
    // Changes made there take the same path as those on the page, through ApplyFollowerSettings.
    detectorWindow->OnChange.AddHandler<&YLFOEditor::OnFollowerTimeChange>(this);
    detectorWindow->ShowBeside(*this);
}

void YLFOEditor::OnModeTabChange()
{
    // The cast relies on the tabs standing in the order of the modes. Remembering the mode before
    // writing it makes the following Update find both equal, so it does not select the tab again.
    shownMode = static_cast<YModulatorMode>(modeTabs->GetSelected());
    modulator.mode = shownMode;
}

void YLFOEditor::OnRandomClick()
{
    const YControlWatch self(this);
    // The order of the tests matters: the window may be gone when the call returns, so self is
    // asked before this is used again. The backup is a member, so what it holds for taking a
    // randomization back ends with the window.
    if (!modulator.OnRandomClick(HeldKeys, beforeRandom) && self) {
        TellThatPresetsAreMissing(*this);
    }
}

void YLFOEditor::OnCopyModulator() { modulator.CopyToClipboard(); }

void YLFOEditor::OnPasteModulator()
{
    // Only a YException becomes a message here; other exceptions pass through to the caller.
    try {
        modulator.PasteFromClipboard();
    } catch (const YException& failure) {
        ShowErrorMessage(failure.GetMessage(), this);
    }
}
