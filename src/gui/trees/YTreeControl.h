#pragma once

#include "core/containers/AttachmentSlot.h"
#include "gui/trees/YTreeControlBase.h"

// A node that shows a content of its own.
class YTreeControlItem : public YTreeNodeT<YTreeControlItem> {
public:
    explicit YTreeControlItem(const YString& text = {});

    YTreeControlItem& AddChild(const YString& text = {});

    YString GetText() const override { return content->GetText(); }
    YContentRef GetContent() const override { return content; }

    YContentRef content; // always one
    AttachmentSlot attachment;
};

// The tree of such nodes, which a description can fill.
class YTreeControl : public YTreeControlT<YTreeControlItem> {
public:
    using YTreeControlT::YTreeControlT;

    YTreeControlItem& CreateRootItem(const YString& text = {}); // in place of all nodes

    void LoadFromXml(const YXMLItem& item) override;

private:
    static YTreeControlItem* LoadItem(YTreeControlItem& node, const YXMLItem& item);
};
