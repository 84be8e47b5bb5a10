/*
 * Shows the preset window with a library of nested folders. The order of the base classes matters:
 * FilledPresets fills the library before YPresetWindow is built on its manager.
 */
#include "gui/presets/YPresetWindow.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gallery/presets/SamplePresets.h"

namespace {

// Returns the new folder, so that others can be put inside it.
YXMLItem& AddFolder(YXMLItem& parent, const char* name, std::initializer_list<const char*> presets = {})
{
    YXMLItem& folder = parent.AddSubItem("Directory");
    folder.SetAttribute("Name", name);
    for (const char* preset : presets) {
        folder.AddSubItem("preset").SetAttribute("name", preset);
    }
    return folder;
}

struct FilledPresets : SamplePresets {
    FilledPresets()
    {
        YPresetLibrary shelf = manager.GetLibrary();
        shelf.Change([&] {
            shelf.root.Clear();
            // The names include an empty one and some with characters that XML has to escape.
            YXMLItem& vocals = AddFolder(shelf.root, "Vocals",
                {"Airy double", "Barbershop", "Close thirds", "Fifth above", "Gospel stack", "Low octave",
                    "Robot <choir>", "Shimmer", "Wide unison", ""});
            AddFolder(vocals, "Backing");
            AddFolder(vocals, "Lead");
            AddFolder(shelf.root, "Guitars");
            AddFolder(shelf.root, "Drums & percussion");
        });
        currentPresetIndex = 2;
    }
};

struct SampleWindow final : FilledPresets, YPresetWindow {
    SampleWindow()
        : YPresetWindow(FilledPresets::manager, nullptr)
    {
    }
};

const YGalleryPage page("preset-window", YGalleryPage::Make<SampleWindow>);

} // namespace
