#include "gui/help/CaptionHelp.h"

#include "core/files/Paths.h"
#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "core/text/Translation.h"
#include "gfx/ImageFiles.h"
#include "gui/dialogs/Messages.h"
#include "gui/dialogs/YFileDialog.h"
#include "gui/help/Documentation.h"
#include "gui/window/YWindows.h"
#include "io/streams/YStdFileStream.h"

namespace {

bool AreAuthorKeysHeld()
{
    constexpr uint32_t kKeys = YKey::Ctrl | YKey::Alt | YKey::Shift;
    return (YWindows::Get().GetWindowSystem().GetKeyModifiers() & kKeys) == kKeys;
}

std::optional<YString> AskForPagePath(YControl& owner)
{
    return AskForFile(owner, "generatedocumentation", YFileDialogMode::Save,
        TranslateText("Generate documentation"), CreateFileFilters(TranslateText("HTM files"), "htm"));
}

bool IsEmptyFolder(const YString& path)
{
    DirectoryEntry entry;
    return DirectoryExists(path)
        && !DirectorySearch(path, {.folders = true, .files = true, .allNames = true}).Next(entry);
}

// Beside a page of the user's choice, "images" may well be the user's own.
bool MayDeleteImages(const YString& pagePath, YControl& owner)
{
    const YString folder = GetDocumentationImagesFolder(pagePath);
    const YString question =
        TranslateText("Are you sure you want to delete directory \"{0}\" and all subdirectories?");
    return !FileExists(folder) || IsEmptyFolder(folder)
        || AskYesNoQuestion(FormatText(question, ToMachinePath(folder)), &owner, YDefaultAnswer::No);
}

YString FindScreenshotPath(const YString& folder)
{
    constexpr int kMostScreenshots = 100; // the last one is replaced
    const YString start = JoinPath(folder, MakeDocumentationName(YWindows::Get().GetModule()->GetName()));
    for (int number = 0;; ++number) {
        const YString path = start + YString::FromPrintf("%02d.png", number);
        if (number == kMostScreenshots - 1 || !FileExists(path)) {
            return path;
        }
    }
}

void CreateScreenshotFile(YStdFileStream& file)
{
    try {
        file.Open(FindScreenshotPath("C:/"), YFileMode::Create);
    } catch (const YException&) { // few users may write there
        const YString documents = GetSystemFolder(YSystemFolder::Documents);
        CreatePath(documents);
        file.Open(FindScreenshotPath(documents), YFileMode::Create);
    }
}

} // namespace

void OnCaptionHelpClick(YControl& captioned)
{
    if (!AreAuthorKeysHeld()) {
        return captioned.ShowHelp(YMissingHelp::SaySo, captioned);
    }
    const YControlWatch subject(&captioned);
    const std::optional<YString> pagePath = AskForPagePath(captioned);
    if (pagePath && subject && MayDeleteImages(*pagePath, captioned) && subject) {
        GenerateDocumentation(captioned, *pagePath);
    }
}

void OnCaptionHelpRightClick(YControl& captioned)
{
    if (AreAuthorKeysHeld()) {
        SaveWindowScreenshot(captioned);
    }
}

void SaveWindowScreenshot(YControl& control)
{
    try {
        const YCursorOverride waiting(YStdCursor::Wait);
        YBitmap picture;
        YWindows::Get().GetWindowSystem().CaptureWindowBitmap(*control.root, picture);
        YStdFileStream file;
        CreateScreenshotFile(file);
        SavePng(picture, file);
        file.Close();
    } catch (const YException& failure) {
        ShowErrorMessage(failure.GetMessage(), &control);
    }
}
