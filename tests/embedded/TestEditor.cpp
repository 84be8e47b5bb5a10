/*
 * Builds a small editor in which each row makes another kind of demand on the host. Controls
 * report their edits through OnParameterChange, and the bar also sets the plug-in's own parameter.
 * In the other direction, Plugin::ProcessUpdate compares the gain with the one it last saw and has
 * the bar renew its text. The plug-in owns the editor, while the editor and its controls refer
 * back to it, so they must not outlive it.
 */
#include "gui/layout/YLayoutClient.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YPanel.h"
#include "gui/window/YPluginEditor.h"
#include "gui/window/YWindow.h"
#include "plugin/HostEntries.h"
#include "tests/plugin/TestPlugin.h"

// A plug-in whose editor has one of each thing that a host must bear. Its window is 400 x 260, with four rows
// of equal height: a dragged value, typed text, a pop-up and a modal window.

namespace {

// Follows the pointer while it is dragged.
class GainBar : public YControlContent {
public:
    GainBar(YControl* parent, const YString& name, TestPlugin& plugin)
        : YControlContent(parent, name)
        , plugin(plugin)
    {
        controlType = YControlType::Edit;
        Actualise();
    }

    void Actualise() override
    {
        SetContent(YContentData::CreateWithText("Gain " + DoubleToString(plugin.gain, 2)));
    }

    bool HandleEvent(const YSystemEvent& event) override
    {
        if (event.type != YEventType::LeftDown && !(event.type == YEventType::MouseMove && leftPressed)) {
            return YControlContent::HandleEvent(event);
        }
        // The pointer's place as a fraction of the width: 50 from the left edge of a bar 200 wide
        // gives 0.25. A drag may leave the bar, so the ends are clamped.
        const double value = std::clamp(1.0 * (event.x - windowPosition.x) / size.x, 0.0, 1.0);
        plugin.OnParameterChange(TestPlugin::Gain, value); // first: who sees the value may rely on the edit
        plugin.SetParameter(TestPlugin::Gain, value, YParameterChange::Notify);
        Actualise();
        return true;
    }

private:
    TestPlugin& plugin;
};

// Takes all that is typed, and tells the host how long the text is: as the gain, in hundredths.
class TextField : public YControlContent {
public:
    TextField(YControl* parent, const YString& name, TestPlugin& plugin)
        : YControlContent(parent, name, YContentData::CreateWithText("Type here"))
        , plugin(plugin)
    {
        controlType = YControlType::Edit;
    }

    bool HandleEvent(const YSystemEvent& event) override
    {
        // Characters below the space are control codes, such as Backspace, and go to the base
        // class instead of into the text.
        if (event.type != YEventType::Character || event.character < u' ') {
            return YControlContent::HandleEvent(event);
        }
        SetContent(YContentData::CreateWithText(text.Append(event.character)));
        // Twenty-five characters give 0.25; from 100 on it stays at 1.
        plugin.OnParameterChange(TestPlugin::Gain, std::min(text.GetLength() / 100.0, 1.0));
        return true;
    }

private:
    TestPlugin& plugin;
    YString text;
};

class Editor final : public YPluginEditor, public YEventTarget {
public:
    explicit Editor(TestPlugin& plugin)
        : YPluginEditor(plugin, {388, 218})
        , effect(plugin)
    {
    }
    // This can't wait for the base class: once its destructor runs, virtual calls no longer reach
    // DestroyEditorContents of this class.
    ~Editor() override { DestroyEditor(); }

    YControlWatch gainBar;

private:
    void CreateEditorContents(YControl& window) override
    {
        window.SetCaption("Test editor", YCaptionType::Large);
        YPanel& panel = window.Add<YPanel>("rows", YBackground::None);
        window.SetClientControl(&panel);
        YLayout& rows = panel.AddLayout<YLayoutVertical>();
        gainBar = &rows.Add<GainBar>("gain", effect);
        rows.Add<TextField>("text", effect);
        rows.Add<YButton>("popup", YString("Pop-up")).OnClick.AddHandler<&Editor::ShowPopUp>(this);
        rows.Add<YButton>("dialog", YString("Dialog")).OnClick.AddHandler<&Editor::ShowDialog>(this);
        window.ignoresPlasticity = true;
    }

    void DestroyEditorContents() override { popUp.reset(); }

    void ShowPopUp(YOnClickParams& click)
    {
        // A member, since it has to outlive this call, unlike the dialog, which ShowModal waits
        // for. Another click destroys the earlier pop-up here.
        popUp = std::make_unique<YWindow>();
        popUp->controlType = YControlType::Menu;
        popUp->captionType = YCaptionType::None;
        popUp->moveToScreenCenter = false;
        YButton& mute = popUp->AddLayout<YLayoutVertical>().Add<YButton>("mute", YString("Mute"));
        mute.minClientSize = {100, 30};
        mute.modalValue = YModalValue::OK;
        mute.OnClick.AddHandler<&Editor::ToggleMute>(this);
        // Only buttons call this handler, so the sender is a control. The place is set before the
        // pop-up is shown, and centring is off so that it holds.
        popUp->SetScreenPosition(static_cast<YControl*>(click.sender)->GetScreenPosition());
        popUp->Show(GetControl());
    }

    void ToggleMute()
    {
        effect.isMuted = !effect.isMuted;
        plugin.OnParameterChange(TestPlugin::Mute, effect.isMuted);
    }

    // Its answer changes the size and the latency.
    void ShowDialog()
    {
        YWindow dialog({}, "Wider and later?");
        dialog.closeOnFocusLoss = false;
        YLayout& row = dialog.AddLayout<YLayoutHorizontal>();
        row.Add<YButton>("yes", YStdButton::Yes).minClientSize = {120, 40};
        row.Add<YButton>("no", YStdButton::No).minClientSize = {120, 40};
        if (dialog.ShowModal(GetControl()) == YModalValue::Yes) {
            ChangeEditorSize(GetControl()->size + YSize{50, 0});
            // Swaps 0 and 64, so each Yes changes the latency. It comes before InitProcessing, so
            // that the processing is set up after the change.
            effect.latency = 64 - effect.latency;
            plugin.InitProcessing();
        }
    }

    TestPlugin& effect;
    std::unique_ptr<YWindow> popUp;
};

class Plugin final : public TestPlugin {
public:
    Plugin() { name = "TestEditor"; }

    YEditorLink* GetEditor() override { return &editor; }

    bool ProcessMIDIEvent(int32_t offset, const YMIDIMessage& message) override
    {
        const YLockGuard guard(pluginMutex); // the dialog sets the processing up anew
        return TestPlugin::ProcessMIDIEvent(offset, message);
    }

    void ProcessUpdate() override
    {
        // Reads the gain once, so that the value compared is also the one kept. With 0 kept, a
        // gain of 0.5 renews the bar; the next call finds 0.5 and does nothing.
        if (const double present = gain; std::exchange(shownGain, present) != present) {
            editor.gainBar->Actualise();
        }
    }

private:
    // The base class is complete before this member is built and is destroyed after it, so the
    // editor can hold its reference throughout.
    Editor editor{*this};
    double shownGain = 0;
};

} // namespace

std::unique_ptr<YAudioPlugin> YCreateAudioPluginInstance() { return std::make_unique<Plugin>(); }
