#pragma once

#include "io/xml/YXMLItem.h"
#include "values/YTreeNode.h"

// A folder of a preset library as a node of the tree that shows them. The children follow the order of their
// items; whoever changes one changes the other.
class YPresetTree : public YTreeNodeT<YPresetTree> {
public:
    // Makes this node stand for a folder, or for the root of the library, and appends all folders below.
    // Throws for a folder without a name; those before it stay.
    void LoadFromXml(YXMLItem& item);

    // Appends a node for one folder, without those below it.
    YPresetTree& AddChild(const YString& name, YXMLItem& item);

    // This node or one below it; null when there is none.
    YPresetTree* FindByItem(const YXMLItem& item);

    YString GetText() const override { return name; }
    YContentRef GetContent() const override;

    YString name; // empty for the root
    YXMLItem* folder = nullptr;
};
