/*
 * Works out paths, folder listings, file name order and the icons and fonts of folders, and builds
 * the content that shows a name. Icons come from a picture file in the folder or the nearest one
 * above it, and from the Windows shell when there is none. YFolderIcons keeps what it found while
 * one folder is listed, so that the shell and the folders above are asked less often. Files found
 * in the folders are read through ReadIfThere, which limits their size.
 */
#include "gui/trees/FileBrowsing.h"

#include "core/YException.h"
#include "core/files/DirectorySearch.h"
#include "core/files/Paths.h"
#include "core/files/YFile.h"
#include "core/text/TextComparison.h"
#include "core/text/YCharBuffer.h"
#include "core/text/YFormatter.h"
#include "gfx/BitmapTransforms.h"
#include "gfx/ImageFiles.h"
#include "gui/window/XMLAttributes.h"
#include "io/streams/YStdFileStream.h"
#include "io/xml/XMLDocuments.h"

#include "windows/graphics/ShellIcons.h"

namespace {

// Others may write to the folders that are shown, and the window waits while their files are read.
constexpr int64_t kLargestSettingsFile = 64 << 10;
constexpr int64_t kLargestIconFile = 16 << 20;
constexpr int32_t kLongestIconSide = 1024;

constexpr int32_t kIconBorder = 3;

// A file that is missing, damaged or too large is passed over. So is a device, which has no size and no end.
template <typename Read>
void ReadIfThere(const char* purpose, const YString& path, int64_t largest, const Read& read)
{
    RunGuarded(purpose, [&] {
        if (FileExists(path)) {
            YStdFileStream file(path, YFileMode::Read);
            if (const int64_t size = file.GetSize(); size > 0 && size <= largest) {
                read(file);
            }
        }
    });
}

YFileIcon ReadOwnIcon(const YString& folder)
{
    YFileIcon icon;
    // The icon is set only after LoadPng has returned, so a picture that fails to decode leaves it
    // null and the search goes on in the folder above.
    ReadIfThere(
        "Load directory icon", JoinPath(folder, ".directoryicon"), kLargestIconFile, [&](YStream& file) {
            auto decoded = std::make_shared<YBitmap>();
            LoadPng(*decoded, file, kLongestIconSide);
            icon = std::move(decoded);
        });
    return icon;
}

YFileIcon FindNearestIcon(YString folder)
{
    if (!IsAccessibleDirectory(folder)) {
        return nullptr;
    }
    // The folder itself comes first and then each one above it, until no directory part is left;
    // the first icon found wins.
    for (; !folder.IsEmpty(); folder = GetDirectoryPart(folder)) {
        if (YFileIcon icon = ReadOwnIcon(folder)) {
            return icon;
        }
    }
    return nullptr;
}

YFileIcon AskShellForIcon(YString path, int32_t size)
{
    if (DirectoryExists(path)) {
        path.Append(u'\\');
    }
    // The shell expects backslashes, while the paths here use slashes.
    path.ReplaceChar(u'/', "\\");
    SHFILEINFOW info{};
    SHGetFileInfoW(path.ToWideChars().GetWideChars(), 0, &info, sizeof info,
        SHGFI_ICON | (size == kFileIconSize ? SHGFI_SMALLICON : SHGFI_LARGEICON));
    // SHGetFileInfoW hands over the icon handle, which the caller has to destroy. The guard does
    // so on each way out, and does nothing for a null handle.
    const std::unique_ptr<Icon, decltype(&DestroyIcon)> handle(info.hIcon, DestroyIcon);
    auto icon = std::make_shared<YBitmap>();
    if (!handle || !icon->LoadFromIcon(handle.get())) {
        return nullptr;
    }
    // The shell was asked only for its small or its large icon, whose sizes need not be the wanted
    // one.
    Resize(*icon, {size, size});
    return icon;
}

} // namespace

bool HasDrive(const YString& path)
{
    // "C:" and "C:/home" pass, but "C:home" does not, as its first step would be more than the
    // drive.
    return path.GetLength() >= 2 && path[1] == u':' && (path.GetLength() == 2 || IsSeparator(path[2]));
}

// Goes through the steps and keeps a stack of those that count: "c:\a\.\b\..\d" becomes C:, a, b,
// then drops b for the "..", and ends as "C:/a/d". The drive letter is put in upper case; the
// other steps keep theirs.
YString SimplifyPath(const YString& path)
{
    YString slashed = path;
    slashed.ReplaceChar(u'\\', "/");
    YStringList steps, kept;
    (HasDrive(path) ? UpperCase(slashed.SubString(0, 1)) + slashed.SubString(1, path.GetLength()) : slashed)
        .Split(u'/', steps);
    for (const YString& step : steps) {
        if (step == "..") {
            // The drive is the first kept step and must stay, so "C:/.." gives "C:". Without a
            // drive the stack may run empty, and a further ".." is ignored.
            if (kept.GetCount() > (HasDrive(path) ? 1 : 0)) {
                kept.RemoveAt(kept.GetCount() - 1);
            }
        } else if (!step.IsEmpty() && step != ".") {
            kept.Add(step);
        }
    }
    return kept.Join("/");
}

std::optional<YString> FindPathBelow(const YString& folder, const YString& path)
{
    // The added slash makes the match end at a whole step: for "C:/a", the path "C:/a/b" gives "b"
    // while "C:/ab" gives nothing. The folder itself gives an empty path, which is not the same as
    // nothing.
    const YString start = path == folder ? folder : folder + "/";
    if (path.SubString(0, start.GetLength()) != start) {
        return std::nullopt;
    }
    return path.SubString(start.GetLength(), path.GetLength());
}

bool IsReadableDirectory(const YString& folder)
{
    if (!HasDrive(folder) || !IsAccessibleDirectory(folder)) {
        return false;
    }
    // Starting a search is the test of whether the user may list the folder. The handle is closed
    // only if it is valid, since the comparison comes first.
    WIN32_FIND_DATAW first;
    const HANDLE search = FindFirstFileW(JoinPath(folder, "*").ToWideChars().GetWideChars(), &first);
    return search != INVALID_HANDLE_VALUE && FindClose(search);
}

std::vector<DirectoryEntry> ListFolder(const YString& folder, DirectoryContents wanted)
{
    std::vector<DirectoryEntry> entries;
    if (DirectoryExists(folder)) {
        // This overrides the caller's choice, but only in the local copy.
        wanted.allNames = true;
        DirectorySearch search(NormalizePath(folder), wanted);
        for (DirectoryEntry entry; search.Next(entry);) {
            entries.push_back(entry);
        }
    }
    return entries;
}

int CompareFileNames(const YString& a, const YString& b)
{
    int order = CompareNoCase(a, b);
    // Runs only for names that compare as equal. "A" and "a" then differ by 65 - 97 = -32, so "A"
    // comes first. This keeps such names apart as keys of YFolderIcons too.
    for (int i = 0; order == 0 && i < std::min(a.GetLength(), b.GetLength()); ++i) {
        order = a[i] - b[i];
    }
    return order;
}

YString GetFilterText(const FileTypeFilter& filter)
{
    const YString extensions = filter.extensions.Join(";");
    return extensions.IsEmpty() ? filter.description
                                : FormatText("{0} ({1})", filter.description, extensions);
}

std::optional<YString> FindLoneExtension(const YArray<FileTypeFilter>& filters)
{
    std::optional<YString> found;
    for (const FileTypeFilter& filter : filters) {
        for (const YString& extension : filter.extensions) {
            // The exchange stores this extension and returns what was there before, so a second
            // one ends the search, even if it equals the first.
            if (std::exchange(found, extension)) {
                return std::nullopt;
            }
        }
    }
    return found;
}

std::optional<YStdFont> ReadFolderSettings(const YString& folder)
{
    std::optional<YStdFont> font;
    if (IsAccessibleDirectory(folder)) {
        ReadIfThere("Load directory settings", JoinPath(folder, ".dirsettings"), kLargestSettingsFile,
            [&](YStream& file) {
                YXMLItem settings;
                ReadXMLFromStream(settings, file);
                if (const YString* name = settings.FindAttribute("font")) {
                    font = ParseStdFont(*name);
                }
            });
    }
    return font;
}

YFileIcon GetFileIcon(const YString& path, int32_t size)
{
    const YFileIcon icon = FindNearestIcon(path);
    return icon ? icon : AskShellForIcon(path, size);
}

YFileIcon YFolderIcons::Get(const DirectoryEntry& entry)
{
    const YString path = JoinPath(folder, entry.name);
    if (!entry.isFolder) {
        // The first file with an extension supplies the icon for the later ones. The reference
        // leads into the map, so filling it also stores the icon; a null result is asked for again
        // next time.
        YFileIcon& icon = ofExtensions[GetFileExtension(entry.name)];
        if (!icon) {
            icon = AskShellForIcon(path, size);
        }
        return icon;
    }
    if (YFileIcon own = ReadOwnIcon(path)) {
        return own;
    }
    // Subfolders of one folder have the same folders above them, so what the first one without its
    // own icon gets serves the others as well.
    if (!ofSubFolders) {
        ofSubFolders = GetFileIcon(path, size);
    }
    return ofSubFolders;
}

YContentRef CreateFileContent(const YString& text, const YFileIcon& icon)
{
    YContentRef content = YContentData::CreateWithText(text);
    if (icon) {
        YContentData& shown = content.MakeWritable();
        // The content receives a bare pointer and no share in the icon, so the caller must keep
        // the icon alive as long as the content is shown.
        shown.SetBitmap(icon.get());
        shown.alignment = YAlignment::LeftCenter;
        shown.SetBorder(kIconBorder, 0); // the style's would leave less than the icon's height of a row
    }
    return content;
}
