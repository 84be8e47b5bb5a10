/*
 * Builds a tree of nodes over the folders of a preset library and finds the node of a folder
 * again. The nodes point at the items without owning them, so the library must outlive the tree.
 */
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
    YPresetTree& child = Append(std::make_unique<YPresetTree>());
    child.name = childName;
    child.folder = &item;
    return child;
}

YPresetTree* YPresetTree::FindByItem(const YXMLItem& item)
{
    // Compares addresses: an equal copy of the folder is not found.
    if (folder == &item) {
        return this;
    }
    for (int32_t i = 0; i < GetChildCount(); ++i) {
        if (YPresetTree* found = GetChild(i).FindByItem(item)) {
            return found;
        }
    }
    return nullptr;
}

YContentRef YPresetTree::GetContent() const
{
    // The root has no parent and an empty name, so it shows a text of its own.
    if (GetParent()) {
        return YContentData::CreateWithText(name);
    }
    YContentRef content = YContentData::CreateWithText(TranslateText("Default"));
    content.MakeWritable().font = static_cast<int32_t>(YStdFont::Italic);
    return content;
}
