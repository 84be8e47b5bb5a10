/*
 * Opens plug-in editors inside foreign host windows and checks their size, display updates,
 * cursor, keys and window ownership. The fixture ties an editor to a plug-in that counts its
 * updates, and the editor fills itself with a recorder whose least size a test can change. A last
 * test needs no editor: it sends host keys straight to a window and compares the recorded events
 * with a table.
 */
#include "gui/window/YPluginEditor.h"

#include "gui/window/YCursor.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindows.h"
#include "io/Configuration.h"
#include "tests/gui/window/YRecordingWindow.h"
#include "tests/plugin/TestPlugin.h"

#include <gtest/gtest.h>

namespace {

class Plugin final : public TestPlugin {
public:
    void ProcessUpdate() override { ++updates; }

    int updates = 0;
};

class Editor final : public YPluginEditor {
public:
    using YPluginEditor::YPluginEditor;

    YSize leastSize{200, 100};
    YRecorder* contents = nullptr;

private:
    void CreateEditorContents(YControl& window) override
    {
        contents = &window.Add<YRecorder>("contents");
        contents->minClientSize = leastSize;
        window.SetClientControl(contents);
        // The window's own minimum may already be larger than that of the contents, so the larger
        // value is kept in each direction.
        window.minClientSize = Larger(window.minClientSize, leastSize);
    }
};

class PluginEditor : public testing::Test {
protected:
    ~PluginEditor() noexcept override
    {
        // The updates are stopped before the editor goes, and the editor is destroyed through the
        // driver while both the desktop and the plug-in still exist.
        plugin.StopAutomationUpdates();
        desktop.Run([this] { editor.reset(); });
    }

    void Open()
    {
        ASSERT_TRUE(editor->Open(desktop.GetMemory().AddForeignWindow({50, 50, 750, 550})));
        desktop.Settle();
    }

    YDesktopDriver desktop;
    Plugin plugin;
    // The editor is given the plug-in, so it has to be declared after it. It is optional so that
    // the destructor can end it early.
    std::optional<Editor> editor{std::in_place, plugin};
};

TEST_F(PluginEditor, OpensInTheStoredSizeButNoSmallerThanItsContents)
{
    // The stored width of 500 is large enough and is kept. The stored height of 20 is below the
    // 100 that the contents need and has to be raised.
    SetDefaultSize(plugin, {500, 20});
    const std::optional<YEditorSize> size = editor->GetSize();
    ASSERT_TRUE(size);
    EXPECT_EQ(size->width, 500);
    EXPECT_GE(size->height, 100);
}

TEST_F(PluginEditor, TakesTheSizeOfNewContents)
{
    Open();
    const YEditorSize before = *editor->GetSize();
    // The watch becomes empty when its control is deleted, which shows that the old contents are
    // really gone and not just covered.
    const YControlWatch oldContents(editor->contents);

    // The least size goes from (200, 100) to (260, 70), so the editor must grow by 60 in width and
    // also shrink by 30 in height.
    editor->leastSize = {260, 70};
    desktop.Run([&] { editor->RecreateEditorContents(); });
    EXPECT_FALSE(oldContents);
    EXPECT_EQ(editor->GetSize(), (YEditorSize{before.width + 60, before.height - 30}));
    EXPECT_EQ(desktop.GetPixel("contents"), editor->contents->color);
}

TEST_F(PluginEditor, UpdatesItsDisplaysOnlyWhileItIsOpen)
{
    // Each round adds one update while the editor is open and none after it is closed. The second
    // round shows that opening again starts the updates again.
    for (int round = 1; round <= 2; ++round) {
        Open();
        desktop.AdvanceClock(50);
        EXPECT_EQ(plugin.updates, round);
        editor->Close();
        desktop.AdvanceClock(50);
        EXPECT_EQ(plugin.updates, round);
    }
}

TEST_F(PluginEditor, ShowsTheWaitCursorWithoutAMove)
{
    Open();
    desktop.Click("contents");
    desktop.Run([&] {
        // The unusual width marks the wait cursor, so the captured image can be told from any
        // other. It is captured inside the same Run, before a pointer move could bring the change
        // about.
        constexpr int kWaitWidth = 31;
        editor->contents->GetStyle().GetStdCursor(YStdCursor::Wait).image =
            std::make_unique<YBitmap>(YSize{kWaitWidth, 1}, YBitmapMemory::Plain);
        const YCursorOverride work(YStdCursor::Wait);
        EXPECT_EQ(desktop.GetMemory().CaptureCursor().width, kWaitWidth);
    });
}

TEST_F(PluginEditor, KeysFromTheHostGoToTheDialogThatBlocksIt)
{
    Open();
    YControl& window = *editor->GetControl();
    auto& dialog = desktop.Make<YRecordingWindow>(YPoint{900, 100});
    dialog.closeOnFocusLoss = false;
    desktop.Run([&] { dialog.Show(&window); });
    // With the focus in another program, the keys can reach the dialog only by being passed on
    // from the editor.
    desktop.FocusOtherProgram();

    desktop.Run([&] {
        // The same rule is tried on both paths, a key handed over by a call and a key message
        // posted to the editor's window. Neither may reach the blocked contents.
        editor->HandleKey({u'a', 0});
        PostMessageW(YWindows::Get().GetWindowSystem().GetNativeWindow(window), WM_KEYDOWN, 'B', 0);
    });
    EXPECT_EQ(editor->contents->Count(YEventType::KeyDown), 0u);
    EXPECT_EQ(dialog.recorder.Count(YEventType::KeyDown), 2u) << "as a call and as a message";

    editor->Close();
    desktop.Settle();
    EXPECT_FALSE(dialog.visible) << "it goes with the editor";
    // Closing the editor ended the dialog for good, unlike a window that is merely hidden along
    // with its owner.
    Open();
    EXPECT_FALSE(dialog.visible) << "and does not come back with it";
}

TEST_F(PluginEditor, AWindowBelongsToTheHostsOfItsOwnEditorAndADialogToWhatItBlocks)
{
    const HWND host = desktop.GetMemory().AddForeignWindow({50, 50, 750, 550});
    const HWND secondHost = desktop.GetMemory().AddForeignWindow({900, 50, 1600, 550});
    Plugin secondPlugin;
    std::optional<Editor> second(std::in_place, secondPlugin);
    ASSERT_TRUE(second->Open(secondHost) && editor->Open(host));

    auto& beside = desktop.Make<YRecordingWindow>(YPoint{50, 600});
    auto& next = desktop.Make<YRecordingWindow>(YPoint{500, 600});
    auto& dialog = desktop.Make<YRecordingWindow>(YPoint{50, 800});
    desktop.Run([&] { beside.ShowBeside(*editor->contents); });
    // The click makes the second editor the one used last. "next" must still go to the first host,
    // because it is shown beside a window that belongs there.
    desktop.Click(*second->contents);
    desktop.Run([&] {
        next.ShowBeside(beside);
        dialog.Show(&next);
    });
    const auto getNative = [](const YControl& window) {
        return YWindows::Get().GetWindowSystem().GetNativeWindow(window);
    };
    const auto getOwner = [&](const YControl& window) {
        // For a top-level window this index gives the owner and not a parent.
        return reinterpret_cast<HWND>(GetWindowLongPtrW(getNative(window), GWLP_HWNDPARENT));
    };
    EXPECT_EQ(getOwner(beside), host);
    EXPECT_EQ(getOwner(next), host);
    EXPECT_EQ(getOwner(dialog), getNative(next));
    // The same order as in the fixture's destructor, since this editor and its plug-in are not
    // covered by it.
    secondPlugin.StopAutomationUpdates();
    desktop.Run([&] { second.reset(); });
}

TEST(HostKeys, BecomeCharactersAndKeys)
{
    constexpr int32_t kClear = 3, kSpace = 7, kLeft = 11, kEnter = 19, kHelp = 23;
    // Each case gives the host's key, the modifiers held, and the character and key code expected,
    // where 0 and None mean that no such event comes. With Shift, "a" gives "A" and keeps its key,
    // while "5" gives "%" and no key. With Ctrl, "v" is a key without a character. The codes kHelp
    // + 1 and -1 must give nothing.
    const struct {
        YHostKey key;
        uint32_t held;
        char16_t character;
        YKeyCode code;
    } cases[] = {
        {{u'a', 0}, 0, u'a', KeyCodeOf('A')},
        {{u'a', 0}, YKey::Shift, u'A', KeyCodeOf('A')},
        {{u'a', 0, false}, 0, 0, KeyCodeOf('A')},
        {{u'5', 0}, 0, u'5', KeyCodeOf('5')},
        {{u'5', 0}, YKey::Shift, u'%', YKeyCode::None},
        {{u'v', 0}, YKey::Ctrl, 0, KeyCodeOf('V')},
        {{u'@', 0}, YKey::Ctrl | YKey::Alt, u'@', YKeyCode::None},
        {{0, kSpace}, 0, u' ', YKeyCode::None},
        {{0, kLeft}, 0, 0, YKeyCode::Left},
        {{0, kEnter}, 0, 0, YKeyCode::Enter},
        {{0, kHelp}, 0, 0, YKeyCode::Help},
        {{0, kClear}, 0, 0, YKeyCode::None},
        {{0, kHelp + 1}, 0, 0, YKeyCode::None},
        {{0, -1}, 0, 0, YKeyCode::None},
    };
    YDesktopDriver desktop;
    auto& window = desktop.Show<YRecordingWindow>();
    // The recorder claims every keyboard event, so the result of the call depends on whether an
    // event was sent at all.
    window.recorder.onEvent = [](const YSystemEvent& event) { return event.IsKeyboard(); };
    desktop.Click(window.recorder);

    for (const auto& [key, held, character, code] : cases) {
        SCOPED_TRACE(testing::Message() << key.character << ", " << key.virtualKey << ", " << held);
        for (const auto& [bit, modifier] : {std::pair{YKey::Shift, YKeyCode::Shift},
                 {YKey::Ctrl, YKeyCode::Ctrl}, {YKey::Alt, YKeyCode::Alt}}) {
            // Each modifier is set either way, so none is left over from the case before.
            held& bit ? desktop.HoldKey(modifier) : desktop.ReleaseKey(modifier);
        }
        // Cleared after the modifiers are set, because holding or releasing them may have been
        // recorded as keys too.
        window.recorder.events.clear();
        const bool isHandled = desktop.Run([&] { return ProcessVSTKeyDown(key, window); });

        const auto typed = window.recorder.GetEvents(YEventType::Character);
        const auto keys = window.recorder.GetEvents(key.isDown ? YEventType::KeyDown : YEventType::KeyUp);
        EXPECT_EQ(typed.empty() ? 0 : typed.front().character, character);
        EXPECT_EQ(keys.empty() ? YKeyCode::None : keys.front().key, code);
        // A key counts as handled when it led to a character or a key event. Releasing "a" gives
        // no character but does give a key, so it is handled; kClear gives neither and is left to
        // the host.
        EXPECT_EQ(isHandled, character != 0 || code != YKeyCode::None);
    }
}

} // namespace
