/*
 * Makes three gallery pages: one tree in several settings, a folder tree that drives a file list,
 * and a chooser that arranges strings in a tree. On the files page, selecting a folder runs a
 * handler that reads that folder into the list. The pose of that page first creates the folders
 * and files and then points the tree at them, so the list is filled by the same path that a user's
 * selection takes.
 */
#include "core/text/YStringList.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/trees/YDirectoryTreeControl.h"
#include "gui/trees/YFileListBox.h"
#include "gui/trees/YStringListBoxWithTree.h"
#include "gui/trees/YTreeControl.h"
#include "tests/gallery/YGalleryPage.h"

#include <fstream>

namespace {

constexpr YSize kPaneSize{170, 230};

// Builds the same items for each pane, so that the panes differ only in their captions and in what
// the caller changes through the returned reference. The check states are set here in any case,
// though only one pane turns itemChecks on.
YTreeControl& AddSoundsTree(YLayout& layout, const char* caption)
{
    auto& tree = layout.Add<YTreeControl>(caption);
    tree.SetCaption(caption, YCaptionType::Small);
    tree.minClientSize = kPaneSize;
    YTreeControlItem& sounds = tree.CreateRootItem("Sounds");
    YTreeControlItem& voices = sounds.AddChild("Voices");
    voices.checkState = YCheckBoxState::Grayed;
    YTreeControlItem& choirs = voices.AddChild("Choirs");
    choirs.AddChild("Gospel").checkState = YCheckBoxState::On;
    choirs.AddChild("A name that is too long for its row");
    // The item is created and selected in one step, as AddChild returns a reference to the new
    // item.
    tree.SetSelectedItem(&voices.AddChild("Doubling"));
    YTreeControlItem& guitars = sounds.AddChild("Guitars");
    guitars.AddChild("Twelve strings");
    // The item has a child but is not open, so it stands for a closed branch.
    guitars.open = false;
    sounds.AddChild("Disabled").enabled = false;
    YTreeControlItem& keys = sounds.AddChild("Keys");
    for (const char* name : {"Organ", "Piano", "Pads", "Bells", "Strings"}) {
        keys.AddChild(name);
    }
    return tree;
}

class YTreesWindow : public YWindow {
public:
    YTreesWindow()
        : YWindow({}, "Trees")
    {
        auto& row = AddLayout<YLayoutHorizontal>();
        AddSoundsTree(row, "With its root");
        YTreeControl& checks = AddSoundsTree(row, "With check boxes");
        checks.showRoot = false;
        checks.itemChecks = true;
        AddSoundsTree(row, "Disabled").enabled = false;
    }
};

class YFilesWindow : public YWindow {
public:
    YFilesWindow()
        : YWindow({}, "Folders and files")
    {
        auto& row = AddLayout<YLayoutHorizontal>();
        tree = &row.Add<YDirectoryTreeControl>("tree");
        list = &row.Add<YFileListBox>("list", YFileListOptions{.folders = true, .icons = true});
        tree->minClientSize = list->minClientSize = kPaneSize;
        // The handler uses both pointers, so it is attached after both have been set.
        tree->OnSelect.AddHandler<&YFilesWindow::ListSelectedFolder>(this);
    }

private:
    void ListSelectedFolder() { list->ReadDirectory(tree->GetSelectedPath()); }

    YDirectoryTreeControl* tree;
    YFileListBox* list;
};

// A picture shows the driver's scratch folder, a display the whole machine.
void PoseFiles(YDesktopDriver& desktop)
{
    const std::filesystem::path music = Machine::NativePath(u"C:/Music");
    for (const char* folder : {"Loops/Drums", "Loops/Voices", "Projects/Old", "Samples"}) {
        // Missing parents are created too, so "Loops/Drums" also brings Music and Loops. A folder
        // that already exists is no error.
        std::filesystem::create_directories(music / folder);
    }
    for (const char* file : {"Alto.wav", "Bass.wav", "Choir.mp3", "Notes.txt"}) {
        // The temporary stream creates an empty file and closes it at once. It does not create
        // folders, so Loops must exist by now.
        std::ofstream(music / "Loops" / file);
    }
    // Projects exists already, as the parent of "Projects/Old".
    std::ofstream(music / "Projects/.dirsettings") << R"(<settings font="bold"/>)";

    auto& tree = desktop.Find<YDirectoryTreeControl>("tree");
    // This comes after the files are written, because the list is read when the selection changes.
    // YNotify::Yes asks for the notification that ListSelectedFolder waits for.
    desktop.Run([&] {
        tree.SetRootPath({});
        tree.SelectPath("Music/Loops", YNotify::Yes);
    });
}

// Five folders with four texts each give the values 0 to 19 in the order of the loops. The value
// 10 selected at the end is therefore the third text of the third folder, "Shift" in "Band 1/Voice
// 2/", since 10 = 2 * 4 + 2.
std::unique_ptr<YControl> CreateChooser()
{
    auto chooser = std::make_unique<YStringListBoxWithTreeWindow>(YString(), "Select parameter", "Global");
    int64_t value = 0;
    for (const char* folder : {"", "Band 1/Voice 1/", "Band 1/Voice 2/", "Band 2/Voice 1/", "Modulator 1/"}) {
        for (const char* text : {"Gain", "Panorama", "Shift", "Dry/wet"}) {
            // A new list for each string, because the text is appended to the folder's segments.
            YStringList segments;
            YString(folder).Split(u'/', segments);
            segments.Add(text);
            chooser->AddString(segments, value++);
        }
    }
    chooser->SelectValue(10);
    return chooser;
}

const YGalleryPage chooserPage("trees-chooser", CreateChooser);
const YGalleryPage treesPage("trees", YGalleryPage::Make<YTreesWindow>);
const YGalleryPage filesPage("trees-files", YGalleryPage::Make<YFilesWindow>, PoseFiles);

} // namespace
