/*
 * Shows the file dialog in its opening and its saving mode over a made-up folder tree. Both
 * creators make the sample files first, since they then send the dialog to one of those folders
 * and enter the name of a file in it.
 */
#include "gui/dialogs/YFileDialog.h"
#include "tests/gallery/YGalleryPage.h"

#include <fstream>

namespace {

// "C:" is the gallery's scratch folder, in pictures and on a display.
void MakeSampleFiles()
{
    const std::filesystem::path home = Machine::NativePath(u"C:/home/user");
    for (const char* folder :
        {"Desktop", "Documents", "Music/Loops/Drums", "Music/Projects", "Music/Samples"}) {
        // Makes missing parents too and accepts folders that exist, so the second page can repeat
        // the whole setup.
        std::filesystem::create_directories(home / folder);
    }
    // Notes.txt falls outside the audio filter, Tenor.WAV has its extension in capitals, and the
    // last name mixes several scripts.
    for (const char* file : {"Alto.wav", "Bass & <drums>.wav", "Choir.mp3", "Notes.txt", "Tenor.WAV",
             "C\u266F \u6B4C \uB178\uB798 \u05E9\u05D9\u05E8 \U0001F600.wav"}) {
        std::ofstream(home / "Music/Loops" / file);
    }
    const std::filesystem::path fonts = Machine::NativePath(u"C:/usr/share/fonts"); // for the last name
    // Making the link again would throw, hence the test. The parent folder has to exist before the
    // link.
    if (!exists(fonts)) {
        std::filesystem::create_directories(fonts.parent_path());
        std::filesystem::create_directory_symlink("/usr/share/fonts", fonts);
    }
}

std::unique_ptr<YControl> CreateOpenDialog()
{
    MakeSampleFiles();
    YArray<FileTypeFilter> filters = CreateFileFilters("Audio files", "wav;mp3");
    filters.Add({"All files", {}});
    auto dialog =
        std::make_unique<YFileDialog>(YString(), YFileDialogMode::Open, "Load custom sample", filters);
    dialog->GoToPath("/home/user/Music/Loops");
    dialog->SetFileName("Choir.mp3");
    return dialog;
}

std::unique_ptr<YControl> CreateSaveDialog()
{
    MakeSampleFiles();
    auto dialog = std::make_unique<YFileDialog>(YString(), YFileDialogMode::Save, "Save below a root folder",
        CreateFileFilters("Wave files", "wav"), "C:/home/user/Music", YFileSelectorOptions{.captions = true});
    dialog->GoToPath("Loops");
    dialog->SetFileName("Tenor.WAV");
    return dialog;
}

const YGalleryPage openPage("files-open", CreateOpenDialog);
const YGalleryPage savePage("files-save", CreateSaveDialog);

} // namespace
