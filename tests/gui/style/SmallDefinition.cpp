/*
 * Puts together the bytes of a style definition in memory, so that tests need no file of their
 * own. The tree in root describes the style, while data collects the resources, which the tree
 * finds by offset and size. The constructor adds the elements, font and pointers for a complete
 * style, tests change these through Add, AddPicture or root itself, and GetBytes joins header,
 * tree and data at the end.
 */
#include "tests/gui/style/SmallDefinition.h"

#include "io/xml/XMLDocuments.h"
#include "tests/gfx/BlockFont.h"
#include "values/StyleIdentifiers.h"

namespace {

// Attributes of the source replace those of the same name. Sub-items are merged into the one of
// the same name, and only an image with an id is appended as another element, as several of those
// stand side by side.
void Merge(YXMLItem& target, const YXMLItem& source)
{
    for (const YAttribute* attribute : source.GetAttributes()) {
        target.SetAttribute(attribute->name, attribute->value);
    }
    for (YXMLItem* child : source.GetSubItems()) {
        const YString& name = child->GetName();
        Merge(name == "image" && child->HasAttribute("id") ? target.AddSubItem(name)
                                                           : target.GetOrAddSubItem(name),
            *child);
    }
}

// The bytes as they lie in memory, in the byte order of the machine. An array is taken whole,
// because it is passed by reference and keeps its size.
template <typename Record> std::string BytesOf(const Record& record)
{
    return {reinterpret_cast<const char*>(&record), sizeof record};
}

} // namespace

SmallDefinition::SmallDefinition()
{
    Add("iconcolor='0'",
        "<defaultcontrolsizes/><minimalcontrolsizes/><treecontrol/>"
        "<colors text='FFFFFF' shape='C8C8C8' highlight='0' light='0' dark='0' red='F00000' green='0' "
        "blue='0'/>"
        "<controlcheckbox iconon='on' iconoff='off' icongrayed='grayed'/>"
        "<hscrollbar arrowsize='0'/><vscrollbar arrowsize='0'/>");

    using Names = std::initializer_list<const char*>;
    // GetOrAddSubItem keeps one element for each kind, so the menu, which occurs in two calls,
    // gets the sets of both.
    const auto addSets = [&](Names kinds, Names sets) {
        for (const char* kind : kinds) {
            for (const char* name : sets) {
                YXMLItem& set = root.GetOrAddSubItem(kind).AddSubItem(name);
                set.AddSubItem("normal").SetAttribute("Gradient", "0");
                set.SetAttribute("captionheight", "0");
            }
        }
    };
    addSets({"window", "panel", "control", "edit", "menu"},
        {"image", "smallcaption", "normalcaption", "largecaption"});
    addSets({"button", "captionbutton"}, {"image"});
    addSets({"checkbox"}, {"image", "on", "off", "grayed"});
    addSets({"tracker", "progressbar"}, {"image", "selector"});
    addSets({"hscrollbar", "vscrollbar"}, {"image", "locator"});
    addSets({"tabset", "menubar"}, {"image", "item", "selecteditem"});
    addSets({"listcontrol", "menu"}, {"selector", "selecteditem"});
    addSets({"splitter"}, {"vimage", "himage"});

    AddResource("blocks", MakeBlockFont(BlockFont::kAscent, 10));
    for (const char* name : {"normal", "bold", "italic", "small", "large1", "large2", "large3"}) {
        root.GetOrAddSubItem("fonts").AddSubItem(name).SetAttribute("id", "blocks");
    }
    // The names come from the table, so a new kind of pointer gets its picture without a change
    // here.
    const YIdentifierTable& cursors = IdentifiersOf(YStdCursor{});
    for (int32_t i = 0; i < cursors.GetCount(); ++i) {
        AddPicture("cursor" + std::string(cursors.GetName(i).GetLiteral()), {1, 1}, {{}});
    }
}

SmallDefinition& SmallDefinition::Add(const std::string& attributes, const std::string& elements)
{
    std::string text = "<style " + attributes + ">" + elements + "</style>";
    // This replaces every apostrophe, so neither values nor text can contain one.
    std::ranges::replace(text, '\'', '"'); // the parser knows only these
    YMemoryStream stream;
    stream.Attach(text.data(), static_cast<int32_t>(text.size()));
    YXMLItem added;
    ReadXMLFromStream(added, stream);
    Merge(root, added);
    return *this;
}

SmallDefinition& SmallDefinition::AddPicture(
    const std::string& id, YSize size, const std::vector<YColor>& pixels)
{
    // The 18 bytes of a TGA header as nine words, low byte first: type 2 is uncompressed colour,
    // and 0x2020 means 32 bits for each pixel and rows from the top down.
    const uint16_t tgaHeader[] = {
        0, 2, 0, 0, 0, 0, static_cast<uint16_t>(size.x), static_cast<uint16_t>(size.y), 0x2020};
    std::string file = BytesOf(tgaHeader);
    for (int i = 0; i < size.x * size.y; ++i) {
        // The list starts over when it ends, so a single colour fills the whole picture. It must
        // not be empty, as that would divide by zero.
        file += BytesOf(pixels[i % pixels.size()]);
    }
    AddResource(id, file);
    return *this;
}

YXMLItem& SmallDefinition::AddResource(const std::string& id, const std::string& bytes)
{
    YXMLItem& element = root.GetOrAddSubItem("resources").AddSubItem("resource");
    element.SetAttribute("id", YString::CopyFromChars(id.c_str()));
    // The offset counts from the start of data and has to be taken before the bytes are appended.
    // After a first resource of 100 bytes, the second one gets offset 100.
    element.SetUInt64Attribute("offset", data.size());
    element.SetUInt64Attribute("size", bytes.size());
    data += bytes;
    return element;
}

std::string SmallDefinition::GetBytes() const
{
    YMemoryStream index;
    WriteXMLDocument(root, index, YXMLForm::Compact);
    // Twelve bytes, with the sizes of the two parts that follow, so the resources begin at 12 plus
    // the size of the index.
    const int32_t header[] = {0, static_cast<int32_t>(index.GetSize()), static_cast<int32_t>(data.size())};
    return BytesOf(header) + std::string(index.GetBuffer().GetChars(), index.GetSize()) + data;
}
