#pragma once

#include "gui/lists/YListBox.h"
#include "gui/widgets/YPanel.h"

#include <map>

class YSplitter;
class YTreeControl;
class YTreeControlItem;

// Chooses one of many texts, each with a value: a tree of their folders beside the texts of the selected one,
// or a single list while there are no folders.
class YStringListBoxWithTree : public YContainer {
public:
    YStringListBoxWithTree(YControl* parent, const YString& name, const YString& rootText);

    // The folders from the outermost one, then the text. A control that is shown already needs Refresh.
    void AddString(const YStringList& segments, int64_t value);

    void SelectValue(int64_t value); // throws "Unknown item to set."
    std::optional<int64_t> GetSelectedValue() const; // none in an empty folder

    void Actualise() override;
    void UpdateWindowRect() override;

protected:
    YSplitter& splitter;
    YTreeControl& tree;
    YStringListBox& list;
    YStringListBox& singleList; // both show the same rows, each with the index of its entry

private:
    struct Entry {
        YTreeControlItem* folder;
        YString text;
        int64_t value;
    };
    struct WithoutCase {
        bool operator()(const YString& a, const YString& b) const;
    };

    YTreeControlItem& FindOrAddFolder(const YStringList& path);
    void ChooseLayout();

    std::vector<Entry> entries;
    std::map<YString, YTreeControlItem*, WithoutCase> folders; // by their segments, joined with "#"
};

// The same as a window for ShowModal. A double click in the list confirms too.
class YStringListBoxWithTreeWindow : public YStringListBoxWithTree {
public:
    YStringListBoxWithTreeWindow(const YString& name, const YString& caption, const YString& rootText);

private:
    void OnListDoubleClick();
};
