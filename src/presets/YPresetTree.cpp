#include "presets/YPresetTree.h"

#include "core/text/Translation.h"

void YPresetTree::LoadFromXml(YXMLItem& item)
{
    folder = &item;
    YXMLItemIterator subFolders(item, "Directory");
    while (YXMLItem* subFolder = subFolders.Next()) {
        AddChild(subFolder->GetRequiredAttribute("Name"), *subFolder).LoadFromXml(*subFolder);
    }
}

YPresetTree& YPresetTree::AddChild(const YString& childName, YXMLItem& item)
{
    auto child = std::make_unique<YPresetTree>();
    child->parent = this;
    child->depth = depth + 1;
    child->name = childName;
    child->folder = &item;
    if (!children.IsEmpty()) {
        child->previous = children[children.GetCount() - 1];
        child->previous->next = child.get();
    }
    return *children.Add(std::move(child));
}

YPresetTree* YPresetTree::FindByItem(const YXMLItem& item)
{
    if (folder == &item) {
        return this;
    }
    for (YPresetTree* child : children) {
        if (YPresetTree* found = child->FindByItem(item)) {
            return found;
        }
    }
    return nullptr;
}

YContentRef YPresetTree::GetContent() const
{
    if (parent) {
        return YContentData::CreateWithText(name);
    }
    YContentRef content = YContentData::CreateWithText(TranslateText("Default"));
    content.MakeWritable().font = static_cast<int32_t>(YStdFont::Italic);
    return content;
}
