/*
 * Builds trees of preset folders from XML and writes each tree as one string of names, depths and
 * nested brackets, so a single comparison covers its whole shape. The same recursive walk checks
 * that the parent and sibling links agree with the list of children.
 */
#include "presets/YPresetTree.h"

#include "tests/presets/XMLTexts.h"

static std::string Describe(const YTreeNode& node)
{
    std::string text = ToStd(node.GetContent()->text) + std::to_string(node.GetDepth());
    const YTreeNode* previous = nullptr;
    for (const YTreeNode* child : node.GetListedChildren()) {
        EXPECT_EQ(child->GetParent(), &node);
        EXPECT_EQ(child->GetPrevious(), previous);
        // The first child has no previous one, so it is compared with itself and passes.
        EXPECT_EQ(previous ? previous->GetNext() : child, child);
        previous = child;
        text += "(" + Describe(*child) + ")";
    }
    return text;
}

TEST(YPresetTree, MirrorsTheFoldersOfALibrary)
{
    YXMLItem root = Parse(R"(<r><Directory Name="b"/><preset><Directory Name="none"/></preset>)"
                          R"(<DIRECTORY Name="a"><Directory Name="c"/></DIRECTORY></r>)");
    YPresetTree tree;
    tree.LoadFromXml(root);
    EXPECT_EQ(Describe(tree), "Default0(b1)(a1(c2))");
    EXPECT_EQ(tree.GetContent()->font, static_cast<int32_t>(YStdFont::Italic));

    const YXMLItem& deepest = *root.GetSubItems()[2]->GetSubItems()[0];
    EXPECT_EQ(tree.FindByItem(deepest), &tree.GetChild(1).GetChild(0));
    // This item is the preset, which is no folder, and the folder inside it got no node either.
    EXPECT_EQ(tree.FindByItem(*root.GetSubItems()[1]), nullptr);
}

TEST(YPresetTree, LeavesOutAFolderWithoutAName)
{
    YXMLItem root = Parse(R"(<r><Directory Name="a"/><Directory/><Directory Name="b"/></r>)");
    YPresetTree tree;
    // Loading stops at the nameless folder: "a" stays in the tree, and "b" behind it is never
    // reached.
    EXPECT_EQ(MessageOf([&] { tree.LoadFromXml(root); }), "Could not find required attribute (Name).");
    EXPECT_EQ(Describe(tree), "Default0(a1)");
}
