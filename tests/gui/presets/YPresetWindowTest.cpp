/*
 * Drives the preset window on a scripted desktop and compares the library file (Stored), what the
 * window shows (Shown) and what reached the preset target. Open writes the library before it makes
 * the window, so the window starts from that file. Press leaves the question, prompt or file
 * dialog that follows open, and the test settles it with Answer, Enter, ChooseFile or a key.
 * Expected texts give a name with its value, and a folder with its content in parentheses.
 */
#include "gui/presets/YPresetWindow.h"

#include "gui/dialogs/YFileDialog.h"
#include "gui/lists/YListBox.h"
#include "gui/trees/YTreeControlBase.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YEdit.h"
#include "io/xml/XMLLimits.h"
#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"
#include "presets/YPresetTree.h"
#include "tests/gui/YDesktopDriver.h"
#include "tests/presets/LibraryFolder.h"
#include "tests/presets/XMLTexts.h"

#include <random>

namespace {

constexpr const char* kFile = "Testpresets.xml";
constexpr const char* kChanged = "The presets have been changed elsewhere. Please try again.";
// Two folders share the name X, so a command that looks for its folder by name alone hits the
// wrong one. Presets are counted in document order and folders are not: a is 0, b 1, c 2, d 3, e 4
// and f 5.
constexpr const char* kLibrary = R"(<Testpresets><preset name="a" v="1"/>
    <Directory Name="X"><preset name="b" v="2"/><preset name="c" v="3"/><preset name="d" v="4"/>
    <Directory Name="Y"><preset name="e" v="5"/></Directory></Directory>
    <Directory Name="X"><preset name="f" v="6"/></Directory></Testpresets>)";
constexpr const char* kStored = "a1 X(b2 c3 d4 Y(e5)) X(f6)";

// Loading takes the value from the attribute v and adding writes it there. The initial 9 does not
// occur in kLibrary, so a 9 in the stored text marks a newly stored preset.
struct Target final : YPresetTarget {
    bool LoadPreset(YXMLItem& preset, YControlLink*) override
    {
        value = preset.GetAttribute("v");
        // The right index has to be set after this call; the loading test expects 2 in the end,
        // not -100.
        index = -100; // as presets bring their own
        return true;
    }
    bool AddPreset(YXMLItem& preset, int32_t count, YControlLink* owner, bool replacing) override
    {
        preset.SetAttribute("v", value);
        // With stores off this returns false without asking for a name, although v is already set.
        // The library must stay as it was then.
        return stores && AskNewPresetName(preset, count, owner, replacing);
    }

    YString value = "9";
    YSharedValue<int32_t> index = 0;
    bool stores = true;
};

// Calls itself for sub-folders. A folder Y that holds e with the value 5 gives "Y(e5)", and a
// preset without a name gives its bare value.
std::string Describe(const YXMLItem& folder)
{
    std::string text;
    for (const YXMLItem* item : folder.GetSubItems()) {
        text += (text.empty() ? "" : " ") + ToStd(item->GetAttribute("name"));
        if (item->GetName() == "Directory") {
            text += "(" + Describe(*item) + ")";
        } else {
            YXMLItem plain;
            DecodePreset(*item, plain);
            text += ToStd(plain.GetAttribute("v"));
        }
    }
    return text;
}

class PresetWindow : public testing::Test {
protected:
    ~PresetWindow() noexcept override { }

    void Open(const std::string& library = kLibrary)
    {
        // An empty text leaves the file alone, so a test can reopen the window on what was stored,
        // or start without a library.
        if (!library.empty()) {
            files.Write(kFile, library);
        }
        window = &desktop.Make<YPresetWindow>(manager, &editor);
        desktop.Run([&] { window->Open(editor); });
        tree = &desktop.Find<YTreeControlT<YPresetTree>>("tree", window);
        list = &desktop.Find<YListBox>("listbox", window);
    }
    // The list and the tree both have buttons such as add and delete, so the caller names the side
    // with under.
    void Press(const char* button, const YControl* under)
    {
        desktop.Click(desktop.Find<YButton>(button, under));
    }
    // The index counts the rows the tree has at the moment, with the root as 0. In kLibrary the
    // second X is row 3, but row 2 once the first X is closed and hides Y.
    void ClickFolder(int32_t index)
    {
        const YRect row = desktop.Run([&] { return tree->GetItemRect(tree->GetItemByIndex(index)); });
        desktop.Click({*tree, YPoint{row.right - 5, row.top + 5}});
    }
    YTarget Row(int32_t index)
    {
        const YRect row = desktop.Run([&] { return list->GetItemRect(index); });
        return {*list, YPoint{row.left + 5, row.top + 5}};
    }
    void Enter(const YString& text, const char* field = "Editor")
    {
        desktop.Run([&] { desktop.Find<YEdit>(field).SelectAll(); });
        desktop.Type(text);
        desktop.PressKey(YKeyCode::Enter);
    }
    void ChooseFile(const YString& name)
    {
        auto& dialog = desktop.Find<YFileDialog>("ExportPresets");
        desktop.Run([&] {
            dialog.GoToPath(GetSystemFolder(YSystemFolder::UserData));
            dialog.SetFileName(name);
        });
        Press("ok", &dialog);
    }

    // The text of the window on top, which gets its default answer.
    std::string Answer()
    {
        YControl& top = desktop.GetTopWindow();
        // Without a question on top no key is pressed, because Enter in the preset window itself
        // would load the current preset.
        if (&top == window || &top == &editor) {
            return "";
        }
        const std::string text = ToStd(desktop.Find<YControlContent>("Info", &top).GetContent()->GetText());
        desktop.PressKey(YKeyCode::Enter);
        return text;
    }
    std::string Stored(const char* file = kFile) { return Describe(Parse(files.Read(file))); }
    // Gives the selected folder, a colon and the listed presets with a star at the current one, as
    // in "X: b *c d". The root has no name, so its text starts with the colon.
    std::string Shown()
    {
        std::string text = ToStd(tree->GetSelectedItem()->name) + ":";
        for (const YListBoxItem* item : list->GetItems()) {
            text += (item == list->GetCurrentItem() ? " *" : " ") + ToStd(item->GetText());
        }
        return text;
    }

    // The order matters, as members are destroyed from last to first: the desktop with its windows
    // goes before the manager they use, the manager before its target, and the folder goes last.
    LibraryFolder files;
    Target target;
    YPresetManager manager{"Test", target, target.index};
    YDesktopDriver desktop;
    YWindow& editor = desktop.Show([](YWindow&) {});
    YPresetWindow* window = nullptr;
    YTreeControlT<YPresetTree>* tree = nullptr;
    YListBox* list = nullptr;
};

TEST_F(PresetWindow, OpensOnTheCurrentPresetElseWhereItWasLeft)
{
    target.index = 2;
    Open();
    EXPECT_EQ(Shown(), "X: b *c d");
    EXPECT_NE(files.Read(kFile).find("compressed"), std::string::npos);
    desktop.Click(Row(2));
    desktop.Click("closebutton");

    // With -1 no preset is current, so the window returns to d, the row clicked before it was
    // closed.
    target.index = -1;
    Open("");
    EXPECT_EQ(Shown(), "X: b c *d");
    desktop.Click("closebutton");

    target.index = 4;
    Open("");
    EXPECT_EQ(Shown(), "Y: *e");
}

TEST_F(PresetWindow, LoadsByButtonDoubleClickAndEnter)
{
    Open();
    ClickFolder(1);
    Press("load", list);
    EXPECT_EQ(target.value, "2");
    desktop.DoubleClick(Row(2));
    EXPECT_EQ(target.value, "4");
    desktop.PressKey(YKeyCode::Up);
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(target.value, "3");
    EXPECT_EQ(target.index, 2);
    EXPECT_TRUE(window->visible);
}

TEST_F(PresetWindow, AddsTheFirstPresetUnlessItsNameIsCancelled)
{
    Open("");
    EXPECT_FALSE(desktop.Find("load", list).IsEnabled());
    EXPECT_FALSE(desktop.Find("rename", tree).IsEnabled());
    Press("add", list);
    desktop.PressKey(YKeyCode::Escape);
    EXPECT_EQ(files.Read(kFile), "");
    Press("add", list);
    desktop.PressKey(YKeyCode::Enter);
    // The proposed name "Preset 1", followed by the value 9.
    EXPECT_EQ(Stored(), "Preset 19");
    EXPECT_FALSE(window->visible);
}

TEST_F(PresetWindow, ReplacesTheSelectedRowOnlyWithSomethingStored)
{
    // The nameless preset is missing from the list but still counts, so b is row 1 there and
    // preset 2 in the library.
    Open(R"(<p><preset v="1"/><preset name="a" v="2"/><preset name="b" v="3"/></p>)");
    EXPECT_EQ(Shown(), ": *a b");
    desktop.Click(Row(1));
    target.stores = false;
    Press("replace", list);
    Answer();
    EXPECT_EQ(Stored(), "1 a2 b3");
    target.stores = true;
    Press("replace", list);
    Answer();
    EXPECT_EQ(Stored(), "1 a2 b9");
    EXPECT_EQ(target.index, 2);
    EXPECT_FALSE(window->visible);
}

TEST_F(PresetWindow, TellsEqualPresetsApartAlsoBeforeANamelessOne)
{
    // Points to the second of two equal presets. A search by content would find the first and
    // store "a9 a1 2".
    target.index = 1;
    Open(R"(<p><preset name="a" v="1"/><preset name="a" v="1"/><preset v="2"/></p>)");
    Press("replace", list);
    Answer();
    EXPECT_EQ(Stored(), "a1 a9 2");
}

TEST_F(PresetWindow, DestroysNothingAfterNo)
{
    files.Write("in.ypresets", "<p/>");
    target.index = 1;
    Open();
    // Import asks its question after a file has been chosen. As No changes nothing, one window
    // serves for the four rounds.
    for (const auto& [button, under] : {std::pair<const char*, YControl*>{"import", tree}, {"delete", list},
             {"delete", tree}, {"replace", list}}) {
        Press(button, under);
        if (button == std::string("import")) {
            ChooseFile("in.ypresets");
        }
        desktop.Click("No");
        EXPECT_EQ(Stored(), kStored) << button;
    }
}

TEST_F(PresetWindow, DeletesAPresetAfterYes)
{
    target.index = 3;
    Open();
    Press("delete", list);
    Answer();
    EXPECT_EQ(Stored(), "a1 X(b2 c3 Y(e5)) X(f6)");
    EXPECT_EQ(Shown(), "X: b *c");
}

TEST_F(PresetWindow, KeepsItsPlaceInLongLists)
{
    // The folders around X make the tree scroll and the 300 presets make the list scroll. The
    // folders f are empty, so the preset named 150 also has the index 150.
    std::string folders, presets;
    for (int32_t i = 0; i < 300; ++i) {
        folders += i < 60 ? "<Directory Name=\"f\"/>" : "";
        presets += "<preset name=\"" + std::to_string(i) + "\"/>";
    }
    target.index = 150;
    Open("<p>" + folders + "<Directory Name=\"X\">" + presets + "</Directory>" + folders + "</p>");
    const auto getTopRows = [&] {
        return desktop.Run([&] {
            return std::pair{tree->GetItemIndex(tree->GetFirstVisibleItem()), list->GetFirstVisible()};
        });
    };
    desktop.Click(Row(152));
    const auto before = getTopRows();
    EXPECT_GT(before.first, 30);
    Press("delete", list);
    Answer();
    EXPECT_EQ(list->GetCurrentItem()->GetText(), "153");
    EXPECT_EQ(getTopRows(), before);
}

TEST_F(PresetWindow, AddsRenamesAndDeletesFoldersAmongNamesakes)
{
    Open();
    // Closes the first X, which takes away the row of Y and moves the second X up to row 2.
    desktop.Run([&] { tree->ToggleOpen(*tree->GetItemByIndex(1)); });
    ClickFolder(2);
    Press("add", tree);
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(Stored(), "a1 X(b2 c3 d4 Y(e5)) X(f6 New folder ())");
    EXPECT_EQ(Shown(), "New folder :");
    ClickFolder(1);
    Press("rename", tree);
    Enter("Z");
    EXPECT_EQ(Shown(), "Z: *b c d");
    EXPECT_FALSE(tree->GetSelectedItem()->open);
    Press("delete", tree);
    Answer();
    EXPECT_EQ(Stored(), "a1 X(f6 New folder ())");
    EXPECT_EQ(Shown(), ": *a");
}

TEST_F(PresetWindow, KeepsWhatOthersSavedMeanwhile)
{
    const auto saveElsewhere = [&] { manager.GetLibrary().AddPreset(Parse(R"(<preset name="o" v="0"/>)")); };
    target.index = 5;
    Open();
    saveElsewhere();
    Press("add", list);
    desktop.PressKey(YKeyCode::Enter); // it proposes the next number in that folder
    // The folder held one preset, so "Preset 2" is proposed and gets the value 9. The o saved
    // elsewhere must survive.
    EXPECT_EQ(Stored(), "a1 X(b2 c3 d4 Y(e5)) X(f6 Preset 29) o0");
    EXPECT_EQ(target.index, 7);
}

TEST_F(PresetWindow, DestroysNothingThatItHasNotShown)
{
    target.index = 1;
    Open();
    files.Write("in.ypresets", "<p/>");
    int32_t round = 0;
    for (const auto& [button, under] : {std::pair<const char*, YControl*>{"replace", list}, {"delete", list},
             {"delete", tree}, {"import", tree}}) {
        Press(button, under);
        if (button == std::string("import")) {
            ChooseFile("in.ypresets");
        }
        // The file is exchanged while the question is open. The number makes it differ from the
        // round before: the first round writes v as 01, which reads back as b01.
        const std::string value = std::to_string(++round);
        files.Write(
            kFile, R"(<p><Directory Name="X"><preset name="b" v="0)" + value + R"("/></Directory></p>)");
        // Agrees to a question about the old content. The window must drop the command, show the
        // new file and explain itself in the message that the second Answer reads.
        Answer();
        EXPECT_EQ(Shown(), "X: *b");
        EXPECT_EQ(Answer(), kChanged);
        EXPECT_EQ(Stored(), "X(b0" + value + ")");
    }
}

TEST_F(PresetWindow, LoadsAndExportsADamagedLibraryButNeverWritesIt)
{
    // Ends in the middle of a tag. The parts before it, a and a nameless folder with b, can still
    // be loaded and exported.
    const std::string damaged = R"(<p><preset name="a" v="1"/><Directory><preset name="b" v="2"/><pre)";
    Open(damaged);
    Press("load", list);
    EXPECT_EQ(target.value, "1");
    Press("export", tree);
    ChooseFile("out");
    EXPECT_EQ(Stored("out.ypresets"), "a1 (b2)");
    Press("delete", list);
    Answer();
    EXPECT_TRUE(Answer().starts_with("Error reading from file"));
    EXPECT_EQ(files.Read(kFile), damaged);
}

TEST_F(PresetWindow, ImportsAnExportedFolderIntoAnother)
{
    Open();
    ClickFolder(1);
    Press("export", tree);
    ChooseFile("out");
    // Row 2 is Y, so this is the second X. Its f is replaced by the imported presets and not kept
    // beside them.
    ClickFolder(3);
    Press("import", tree);
    ChooseFile("out.ypresets");
    EXPECT_TRUE(Answer().starts_with("This replaces everything"));
    EXPECT_EQ(Stored(), "a1 X(b2 c3 d4 Y(e5)) X(b2 c3 d4 Y(e5))");
    EXPECT_EQ(Shown(), ": *a");
}

TEST_F(PresetWindow, RefusesABadImportBeforeItAsks)
{
    std::string deep; // whole by itself, but one level too deep for a sub-folder
    for (const char* tag : {"<d>", "</d>"}) {
        for (int32_t i = 0; i < YXMLItem::kDeepestNesting; ++i) {
            deep += tag;
        }
    }
    const std::pair<std::string, const char*> cases[] = {
        {"", "The XML does not contain any elements."},
        {"<p><preset name=\"a\"/>", "Error reading from file"},
        {"<p><Directory Name=\"a\"><Directory/></Directory></p>",
            "Could not find required attribute (Name)."},
        {deep, "Elements are nested too deeply."},
        {"<p><!--" + std::string(kMostXMLBytes, ' ') + "--></p>", "The XML document is too large."},
    };
    // Selects the sub-folder X as the place for the import; in the root the nesting case would not
    // be one level too deep.
    target.index = 1;
    Open();
    for (const auto& [content, message] : cases) {
        files.Write("in.ypresets", content);
        Press("import", tree);
        ChooseFile("in.ypresets");
        const std::string answer = Answer();
        // An accepted file would bring up "This replaces everything" first, so an error in its
        // place shows that the check comes before the question.
        EXPECT_TRUE(answer.starts_with(message)) << answer;
        EXPECT_EQ(Stored(), kStored);
    }
}

TEST_F(PresetWindow, MayBeDeletedDuringEachQuestion)
{
    target.index = 1;
    for (const auto& [button, ofTree] : {std::pair{"add", false}, {"replace", false}, {"delete", false},
             {"add", true}, {"rename", true}, {"delete", true}, {"export", true}, {"import", true}}) {
        Open();
        Press(button, ofTree ? static_cast<YControl*>(tree) : list);
        // Makes sure that a command really waits for its answer; otherwise the deletion below
        // would prove nothing.
        EXPECT_TRUE(window->IsCommandRunning());
        desktop.Run([&] { delete window; });
        EXPECT_EQ(&desktop.GetTopWindow(), &editor);
        EXPECT_EQ(Stored(), kStored);
    }
}

TEST_F(PresetWindow, ShowsTheFileAfterRandomCommands)
{
    // The fixed seed gives the same sequence in each run, so a failing step can be repeated.
    std::mt19937 random(20);
    Open();
    for (int32_t step = 0; step < 30; ++step) {
        const int32_t rows = desktop.Run([&] { return tree->GetItemIndex(tree->GetLastVisibleItem()) + 1; });
        ClickFolder(static_cast<int32_t>(random() % std::min(rows, 6)));
        const char* buttons[] = {"add", "rename", "delete", "load"};
        const auto choice = random() % 5;
        // Choices 0 to 2 add, rename and delete folders, 3 loads a preset, and 4 wraps around to
        // add, this time for the list.
        Press(buttons[choice % 4], choice < 3 ? static_cast<YControl*>(tree) : list);
        desktop.PressKey(YKeyCode::Enter);
        if (!window->visible) {
            Open("");
        }
        ASSERT_EQ(&desktop.GetTopWindow(), window) << step;
        ASSERT_EQ(Describe(*tree->GetRootItem()->folder), Stored()) << step;
    }
}

} // namespace
