#include "core/files/DirectorySearch.h"

#include "core/files/Paths.h"
#include "core/files/YFile.h"
#include "core/text/Translation.h"
#include "core/text/YCharBuffer.h"

#include "windows/kernel/Places.h"

#include <algorithm>
#include <string_view>

namespace {

constexpr const char* kNoAccess = "Could not access path \"{0}\" to get file list.";

bool IsWantedName(std::u16string_view name, bool allNames)
{
    if (name == u"." || name == u"..") {
        return false;
    }
    return allNames || !(name.starts_with(u"..") || (name.starts_with(u'.') && name.size() == 2));
}

bool IsWantedFile(const DirectoryContents& wanted, const YString& name)
{
    if (!wanted.files || !wanted.filters) {
        return wanted.files;
    }
    return std::any_of(wanted.filters->begin(), wanted.filters->end(), [&](const FileTypeFilter& filter) {
        return filter.extensions.IsEmpty() || filter.extensions.FindSorted(GetFileExtension(name)) >= 0;
    });
}

class FileLister {
public:
    FileLister(const DirectoryContents& wanted, bool recurse, YStringList& list, FolderFilter* folderFilter)
        : wanted(wanted)
        , searched(wanted)
        , recurse(recurse)
        , list(list)
        , folderFilter(folderFilter)
    {
        searched.folders = wanted.folders || recurse;
    }

    // A linked folder is entered, but no link inside it, so that links in a circle come to an end.
    void List(const YString& folder, const YString& listedName, bool insideLink)
    {
        if (folderFilter && !folderFilter->Accepts(folder)) {
            return;
        }
        DirectorySearch search(folder, searched);
        for (DirectoryEntry entry; search.Next(entry);) {
            const YString listedEntry = JoinPath(listedName, entry.name);
            if (!entry.isFolder || wanted.folders) {
                list.Add(listedEntry);
            }
            if (entry.isFolder && recurse) {
                const YString path = JoinPath(folder, entry.name);
                const bool link = IsLink(path);
                if (!link || !insideLink) {
                    List(path, listedEntry, link || insideLink);
                }
            }
        }
    }

private:
    const DirectoryContents& wanted;
    DirectoryContents searched;
    bool recurse;
    YStringList& list;
    FolderFilter* folderFilter;
};

} // namespace

DirectorySearch::DirectorySearch(const YString& path, const DirectoryContents& wanted)
    : wanted(wanted)
{
    if (path.IsEmpty()) {
        if (wanted.folders && GetLogicalDriveStringsW(MAX_PATH, drives) > 0) {
            drive = drives;
        }
        return;
    }
    if (!IsAccessibleDirectory(path)) {
        throw SystemError(kNoAccess, ToMachinePath(path));
    }
    search = FindFirstFileW(JoinPath(path, "*").ToWideChars().GetWideChars(), &found);
    if (search == INVALID_HANDLE_VALUE) {
        search = nullptr;
    }
}

DirectorySearch::~DirectorySearch()
{
    if (search) {
        FindClose(search);
    }
}

bool DirectorySearch::Next(DirectoryEntry& entry)
{
    if (drive) {
        return NextDrive(entry);
    }
    while (search) {
        const YString name(found.cFileName);
        const bool isFolder = found.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY;
        const bool accepted = IsWantedName(found.cFileName, wanted.allNames)
            && (isFolder ? wanted.folders : IsWantedFile(wanted, name));
        Advance();
        if (accepted) {
            entry = {name, isFolder};
            return true;
        }
    }
    return false;
}

bool DirectorySearch::NextDrive(DirectoryEntry& entry)
{
    const std::u16string_view root(drive);
    if (root.empty()) {
        return false;
    }
    entry = {YString::CopyFromUnits(drive, 2), true};
    drive += root.size() + 1;
    return true;
}

void DirectorySearch::Advance()
{
    if (!FindNextFileW(search, &found)) {
        FindClose(search);
        search = nullptr;
    }
}

void ListFiles(const DirectoryContents& wanted, const YString& base, const YString& path, bool recurse,
    YStringList& list, FolderFilter* folderFilter)
{
    const YString folder = NormalizePath(path);
    const YString listedName = base.IsEmpty() ? folder : MakeRelativePath(folder, NormalizePath(base));
    if (DirectoryExists(folder)) {
        FileLister(wanted, recurse, list, folderFilter).List(folder, listedName, false);
        if (!recurse) {
            list.Sort();
        }
    } else if (FileExists(folder) && IsWantedFile(wanted, folder)) {
        list.Add(listedName);
    }
}

void WalkDirectory(const YString& path, WalkCallback callback, void* userValue, YWalk extent)
{
    if (path.IsEmpty()) { // would mean all drives
        throw TranslatedError(YErrorKind::General, kNoAccess, path);
    }
    if (!DirectoryExists(path)) {
        callback(path, userValue, false);
        return;
    }
    if (extent == YWalk::WithFolderItself && Machine::IsMountPoint(path.ToWideChars().GetWideChars())) {
        SetLastError(ERROR_ACCESS_DENIED);
        throw SystemError("Could not remove directory \"{0}\".", ToMachinePath(path));
    }
    if (extent == YWalk::ContentsAlone || !IsLink(path)) {
        DirectorySearch search(path, {.folders = true, .files = true, .allNames = true});
        for (DirectoryEntry entry; search.Next(entry);) {
            const YString entryPath = JoinPath(path, entry.name);
            if (entry.isFolder) {
                WalkDirectory(entryPath, callback, userValue);
            } else {
                callback(entryPath, userValue, false);
            }
        }
    }
    if (extent == YWalk::WithFolderItself) {
        callback(path, userValue, true);
    }
}

void DeleteWalkEntry(const YString& path, void*, bool folderDone)
{
    if (folderDone) {
        RemoveEmptyDirectory(path);
    } else {
        DeleteFile(path);
    }
}
