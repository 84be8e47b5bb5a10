#include "io/xml/YXMLItem.h"

#include "tests/TextPrinting.h"

#include "io/streams/YMemoryStream.h"

#include <cstring>

// An item with everything below it as one line: name, attributes, text and sub-items.
static std::string Describe(const YXMLItem& item)
{
    std::string text = ToStd(item.GetName());
    for (const YAttribute* attribute : item.GetAttributes()) {
        text += " " + ToStd(attribute->name) + "=" + ToStd(attribute->value);
    }
    if (!item.GetText().IsEmpty()) {
        text += " '" + ToStd(item.GetText()) + "'";
    }
    if (!item.GetSubItems().IsEmpty()) {
        text += "(";
        for (const YXMLItem* subItem : item.GetSubItems()) {
            text += (subItem->GetPreviousSibling() ? ", " : "") + Describe(*subItem);
        }
        text += ")";
    }
    return text;
}

static std::string WalkNames(YXMLItem& root, const char* deleted = "-")
{
    std::string names;
    YXMLTreeIterator walk(root);
    while (const YXMLItem* item = walk.Next()) {
        names += ToStd(item->GetName()) + " ";
        if (ToStd(item->GetName()) == deleted) {
            walk.DeleteCurrent();
        }
    }
    return names;
}

// root(A(A1, A2), B)
static YXMLItem MakeTree()
{
    YXMLItem root("root");
    YXMLItem& a = root.AddSubItem("A");
    a.AddSubItem("A1").SetAttribute("x", "1");
    a.AddSubItem("A2");
    root.AddSubItem("B");
    return root;
}

TEST(YXMLItem, KeepsAttributesInOrderAndOnceForEachName)
{
    YXMLItem item("a");
    item.SetIntAttribute("Item2", -5);
    item.SetUInt64Attribute("Item10", UINT64_MAX);
    item.SetAttribute("blue", "1");
    item.SetAttribute("BLUE", "2");
    EXPECT_EQ(Describe(item), "a blue=2 Item10=18446744073709551615 Item2=-5");

    item.RemoveAttribute("ITEM10");
    item.RemoveAttribute("missing");
    EXPECT_EQ(Describe(item), "a blue=2 Item2=-5");
}

TEST(YXMLItem, WritesNumbersWithTwelveDigits)
{
    const std::pair<double, const char*> cases[] = {{0.1, "0.1"}, {2.5, "2.5"}, {1e-4, "0.0001"},
        {1e-5, "1e-05"}, {1e11, "100000000000"}, {1e12, "1e+12"}, {3.14159265358979, "3.14159265359"}};
    for (const auto& [value, text] : cases) {
        YXMLItem item;
        item.SetDoubleAttribute("x", value);
        EXPECT_EQ(ToStd(item.GetAttribute("x")), text);
    }
}

TEST(YXMLItem, SaysWhatIsMissing)
{
    YXMLItem item = MakeTree();
    EXPECT_TRUE(item.HasSubItem("b"));
    EXPECT_FALSE(item.HasSubItem("c"));
    EXPECT_FALSE(item.HasAttribute("mode"));
    EXPECT_EQ(
        MessageOf([&] { item.GetRequiredAttribute("mode"); }), "Could not find required attribute (mode).");
    EXPECT_EQ(MessageOf([&] { item.GetRequiredSubItem("c"); }), "Could not find required subitem (c).");
    EXPECT_EQ(MessageOf([&] { YXMLItemIterator(item, "A").GetCurrent(); }),
        "XML item iterator has not been initialized.");
}

TEST(YXMLItem, FindsSubItemsByNameAndAttribute)
{
    YXMLItem root;
    root.AddSubItem("preset");
    root.AddSubItem("Preset").SetAttribute("name", "Choir");
    root.AddSubItem("preset").SetAttribute("name", "Brass");
    EXPECT_EQ(&root.GetOrAddSubItem("PRESET"), root.GetSubItems()[0]);
    EXPECT_EQ(root.FindSubItemWithAttribute("preset", "name", "brass"), root.GetSubItems()[2]);
    EXPECT_EQ(root.FindSubItemWithAttribute("preset", "name", "Strings"), nullptr);

    root.AddSubItem("other");
    root.RemoveSubItems("preset");
    EXPECT_EQ(Describe(root), "(other)");
}

TEST(YXMLItem, WalksParentsBeforeChildren)
{
    YXMLItem root = MakeTree();
    EXPECT_EQ(WalkNames(root), "A A1 A2 B ");
    EXPECT_EQ(WalkNames(root, "A2"), "A A1 A2 B ") << "goes on behind the parent of a deleted last child";
    EXPECT_EQ(WalkNames(root, "A"), "A B ");
    EXPECT_EQ(Describe(root), "root(B)");
}

TEST(YXMLItem, LinksTheNeighboursOfADeletedItem)
{
    YXMLItem root;
    YXMLItem& first = root.AddSubItem("1");
    YXMLItem& second = root.AddSubItem("2");
    YXMLItem& third = root.AddSubItem("3");
    YXMLItem::Delete(&second);
    EXPECT_EQ(first.GetNextSibling(), &third);
    EXPECT_EQ(third.GetPreviousSibling(), &first);
}

TEST(YXMLItem, TakesCopiesFromItsOwnTree)
{
    YXMLItem root = MakeTree();
    YXMLItem& a = *root.GetSubItems()[0];
    a.CopySubItems(root);
    EXPECT_EQ(Describe(root), "root(A(A1 x=1, A2, A(A1 x=1, A2), B), B)");
    EXPECT_EQ(a.GetSubItems()[2]->GetSubItems()[0]->GetDepth(), 3);

    root.Assign(a);
    EXPECT_EQ(Describe(root), "A(A1 x=1, A2, A(A1 x=1, A2), B)");
    EXPECT_EQ(root.GetSubItems()[0]->GetParent(), &root);
    EXPECT_EQ(root.GetSubItems()[0]->GetNextSibling(), root.GetSubItems()[1]);
}

TEST(YXMLItem, ListsThePresetsOfAFolderBeforeThoseInside)
{
    YXMLItem library;
    library.AddSubItem("preset").SetText("1");
    YXMLItem& folder = library.AddSubItem("Directory");
    folder.AddSubItem("preset").SetText("2");
    folder.AddSubItem("Directory").AddSubItem("preset").SetText("3");
    library.AddSubItem("preset").SetText("4");

    YArray<YXMLItem*> presets;
    CollectPresetItems(library, presets);
    std::string order;
    for (const YXMLItem* preset : presets) {
        order += ToStd(preset->GetText());
    }
    EXPECT_EQ(order, "1423");
}

TEST(YXMLItem, KeepsBlocksOfBytesAsText)
{
    const unsigned char block[] = {0x01, 0xFE};
    YXMLItem item;
    item.SetCompressedText(block, 2, false);
    EXPECT_EQ(ToStd(item.GetText()), "01FE");
    unsigned char four[] = {7, 7, 7, 7};
    item.GetCompressedText(four, 4, false);
    EXPECT_EQ(std::memcmp(four, "\x01\xFE\x07\x07", 4), 0) << "a shorter text fills the front alone";

    for (const int size : {0, 5, 4096, 8192, 100000}) {
        std::string bytes(size, '\0');
        for (int i = 0; i < size; ++i) {
            bytes[i] = static_cast<char>(i % 251 * i >> 4);
        }
        item.SetCompressedText(bytes.data(), size, true);
        EXPECT_EQ(ToStd(item.GetText()).substr(0, 4), "78DA");
        std::string back(size, 'x');
        item.GetCompressedText(back.data(), size, true);
        EXPECT_EQ(back, bytes);
        YMemoryStream stream;
        item.DecompressTextToStream(stream, true);
        EXPECT_EQ(stream.GetSize(), size);
        EXPECT_EQ(stream.GetPosition(), 0);
    }
    char tooLarge[100001];
    EXPECT_EQ(MessageOf([&] { item.GetCompressedText(tooLarge, sizeof tooLarge, true); }),
        "Value doesn't have correct format.");
}

TEST(YXMLItem, KeepsDocumentsAsText)
{
    YXMLItem item, back;
    for (const bool compressed : {false, true}) {
        item.SetCompressedXML(MakeTree(), compressed);
        item.GetCompressedXML(back, compressed);
        EXPECT_EQ(Describe(back), Describe(MakeTree()));
    }
}
