#pragma once

#include "io/xml/YXMLItem.h"
#include "values/YContentData.h"

// A folder of a preset library as a node of the tree that shows them. The children follow the order of their
// items; whoever changes one changes the other.
class YPresetTree {
public:
    // Makes this node stand for a folder, or for the root of the library, and appends all folders below.
    // Throws for a folder without a name; those before it stay.
    void LoadFromXml(YXMLItem& item);

    // Appends a node for one folder, without those below it.
    YPresetTree& AddChild(const YString& name, YXMLItem& item);

    // This node or one below it; null when there is none.
    YPresetTree* FindByItem(const YXMLItem& item);

    YContentRef GetContent() const;

    uint8_t flags = 0x34; // of a tree item: open, enabled, with a check box
    YPresetTree* parent = nullptr;
    YPresetTree* next = nullptr; // siblings
    YPresetTree* previous = nullptr;
    int32_t depth = 0;
    YList<YPresetTree> children;
    YString name; // empty for the root
    YXMLItem* folder = nullptr;
};
