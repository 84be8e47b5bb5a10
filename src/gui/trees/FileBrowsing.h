#pragma once

#include "core/containers/YArray.h"
#include "values/YContentData.h"

#include <map>
#include <optional>
#include <vector>

struct DirectoryContents;
struct DirectoryEntry;
struct FileTypeFilter;

// What the directory tree and the file list share. Paths are the system's own, such as "C:/home".

// In the style's units.
inline constexpr int32_t kFileIconSize = 16;
inline constexpr int32_t kFileRowHeight = 18; // the least that such an icon needs

constexpr bool IsSeparator(char16_t unit) { return unit == u'/' || unit == u'\\'; }
bool HasDrive(const YString& path); // as its first step

// With single slashes alone, and without the steps "." and "..". None leads above the drive.
YString SimplifyPath(const YString& path);

// The way from a folder to a path in it, to the letter. Nothing for a path that lies elsewhere.
std::optional<YString> FindPathBelow(const YString& folder, const YString& path);

bool IsReadableDirectory(const YString& folder); // accessible, and the user may list it

// Whatever their names, in no order. A missing folder has none; throws for a drive that does not answer.
std::vector<DirectoryEntry> ListFolder(const YString& folder, DirectoryContents wanted);

// Without regard to case and accents; where that is all they differ in, by their units.
int CompareFileNames(const YString& a, const YString& b);

// Such as "Preset directories (ypresets)".
YString GetFilterText(const FileTypeFilter& filter);

// The extension of filters that know just one, all together. Names are shown without it.
std::optional<YString> FindLoneExtension(const YArray<FileTypeFilter>& filters);

// The font that a folder's ".dirsettings" asks for.
std::optional<YStdFont> ReadFolderSettings(const YString& folder);

using YFileIcon = std::shared_ptr<YBitmap>; // null for none

// For a folder the nearest ".directoryicon" in it or above it, as it is, else the shell's picture in this
// size.
YFileIcon GetFileIcon(const YString& path, int32_t size = kFileIconSize);

// The same for the entries of one folder, while it is listed: what they have in common is looked for once.
class YFolderIcons {
public:
    YFolderIcons(const YString& folder, int32_t size)
        : folder(folder)
        , size(size)
    {
    }

    YFileIcon Get(const DirectoryEntry& entry);

private:
    struct ByName {
        bool operator()(const YString& a, const YString& b) const { return CompareFileNames(a, b) < 0; }
    };

    YString folder;
    int32_t size;
    YFileIcon ofSubFolders; // those without their own
    std::map<YString, YFileIcon, ByName> ofExtensions;
};

// A name on one line, behind its icon. It borrows that.
YContentRef CreateFileContent(const YString& text, const YFileIcon& icon);
