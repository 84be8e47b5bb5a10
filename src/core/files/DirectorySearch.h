#pragma once

#include "core/text/YStringList.h"

#include "windows/Windows.h"

// A kind of file that the user can choose.
struct FileTypeFilter {
    YString description;
    YStringList extensions; // without dots, sorted; none accepts every file
};

struct DirectoryEntry {
    YString name; // without its folder
    bool isFolder = false;
};

// Which entries of a folder are wanted.
struct DirectoryContents {
    bool folders = false;
    bool files = false;
    const YArray<FileTypeFilter>* filters = nullptr; // a file needs one that accepts it; null accepts all
    bool allNames = false; // also names such as ".x" and "..hidden", which are left out otherwise
};

// Steps through the entries of one folder, or through the drives when the path is empty.
class DirectorySearch {
public:
    DirectorySearch(const YString& path, const DirectoryContents& wanted);
    DirectorySearch(const DirectorySearch&) = delete;
    DirectorySearch& operator=(const DirectorySearch&) = delete;
    ~DirectorySearch();

    bool Next(DirectoryEntry& entry); // false when there is none left

private:
    bool NextDrive(DirectoryEntry& entry);
    void Advance();

    const DirectoryContents wanted;
    HANDLE search = nullptr; // null once all entries were seen
    WIN32_FIND_DATAW found;
    char16_t drives[MAX_PATH];
    const char16_t* drive = nullptr; // null unless drives are listed
};

// Decides which folders a listing enters.
class FolderFilter {
public:
    virtual bool Accepts(const YString& folder) = 0;

protected:
    ~FolderFilter() = default;
};

// Appends what a folder holds, named relative to `base`, or in full when that is empty. Without `recurse` the
// whole list is sorted afterwards. A path that names a file lists that file.
void ListFiles(const DirectoryContents& wanted, const YString& base, const YString& path, bool recurse,
    YStringList& list, FolderFilter* folderFilter = nullptr);

// Gets every file, and every folder once all it holds was visited (`folderDone`).
using WalkCallback = void (*)(const YString& path, void* userValue, bool folderDone);

enum class YWalk { WithFolderItself, ContentsAlone };

// Visits all entries of a folder, the deepest first. A link counts as one entry and is never followed. A path
// that is no folder is visited as a file. Throws before it would enter another drive or a mount point.
void WalkDirectory(const YString& path, WalkCallback callback, void* userValue = nullptr,
    YWalk extent = YWalk::WithFolderItself);

// The callback that deletes a whole tree.
void DeleteWalkEntry(const YString& path, void* userValue, bool folderDone);
