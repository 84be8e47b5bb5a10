#pragma once

#include "gui/lists/YListBox.h"
#include "gui/trees/FileBrowsing.h"

// A file or a sub-folder as a row.
class YFileListBoxItem : public YListBoxItemBaseWithFeatures {
public:
    YContentRef GetContent() const override;
    YString GetText() const override { return name; }

    YString name; // as on the disk
    YString text; // as it is shown and sorted
    bool isFolder = false;
    YFileIcon icon;
};

struct YFileListOptions {
    bool folders = false; // behind the files, and always with icons
    bool icons = false;
};

// The entries of one folder.
class YFileListBox : public YListBoxT<YFileListBoxItem> {
public:
    YFileListBox(YControl* parent, const YString& name, YFileListOptions options = {.icons = true});

    // In place of all rows. The filters are borrowed; null accepts all files. Throws for a drive that does
    // not answer, and is empty then.
    void ReadDirectory(const YString& folder, const YArray<FileTypeFilter>* newFilters = nullptr);
    const YString& GetPath() const { return path; }
    const YArray<FileTypeFilter>* GetFilters() const { return filters; }

    // A file goes without its extension where the filters know just one.
    YString GetItemDisplayName(const YFileListBoxItem& item) const;
    void SortItems(); // after a row was renamed

    int32_t FindItemByName(const YString& fileName) const { return FindItemByText(fileName); }
    void SelectFile(const YString& fileName); // alone, and without an event; passes over an unknown one

    // Empty unless the current row is a file.
    YString GetSelectedFileName() const;
    YString GetSelectedFilePath() const;

    void AddButtons(); // that rename and delete the current file

private:
    // These stand in gui/dialogs/FileCommands.cpp, with AddButtons.
    void OnRenameClick();
    void OnDeleteClick();

    YFileListOptions options;
    YString path;
    const YArray<FileTypeFilter>* filters = nullptr;
};
