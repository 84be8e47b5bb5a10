/*
 * Keeps an XML element as a tree node that owns its sub-items and links them to parent and
 * siblings, with lookups that ignore case. Attributes must stay sorted by name, because they are
 * found by binary search. Added sub-items pass through Link and single removals through
 * RemoveSubItem, so the links agree with the lists; the tree iterator and ReleaseSubItems walk
 * along them. Binary data and whole documents can be put into an item's text as hex digits,
 * optionally packed by zlib first.
 */
#include "io/xml/YXMLItem.h"

#include "core/containers/Sorting.h"
#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "io/streams/YHexaStream.h"
#include "io/streams/YMemoryStream.h"
#include "io/streams/YZLibStream.h"
#include "io/xml/XMLDocuments.h"

#include <algorithm>
#include <utility>

// Expects the list to be sorted. With a and c present, b goes to index 1. An equal name is not
// refused but goes in front of the existing one, so SetAttribute looks first.
int32_t YAttributeList::InsertSorted(const YString& name, const YString& value)
{
    const auto isBelow = [&](const YAttribute* attribute) {
        return CompareNoCase(attribute->name, name) < 0;
    };

    // Documents hold their attributes in order, so the end is the usual place.
    const int32_t count = GetCount();
    const int32_t index = count == 0 || isBelow((*this)[count - 1])
        ? count
        : static_cast<int32_t>(std::partition_point(begin(), end(), isBelow) - begin());
    return Insert(index, std::make_unique<YAttribute>(YAttribute{name, value}));
}

int32_t YAttributeList::FindAttributeIndex(const YString& name) const
{
    return FindInSorted(
        0, GetCount() - 1, [&](int32_t index) { return CompareNoCase((*this)[index]->name, name); });
}

void YAttributeList::Sort()
{
    QuickSortRange(GetItems(), 0, GetCount() - 1,
        [](const YAttribute* a, const YAttribute* b) { return CompareNoCase(a->name, b->name); });
}

YXMLItem::YXMLItem(const YXMLItem& source)
    : name(source.name)
    , text(source.text)
    , attributes(source.attributes)
{
    for (const YXMLItem* subItem : source.subItems) {
        Append(std::make_unique<YXMLItem>(*subItem));
    }
}

YXMLItem::~YXMLItem() { ReleaseSubItems(); }

YXMLItem& YXMLItem::Assign(const YXMLItem& source)
{
    // The copy comes first because source may be this item or lie below it, and Clear would then
    // delete what is to be copied. The item's own parent and siblings stay.
    YXMLItem copy(source);
    Clear();
    name = copy.name;
    text = copy.text;
    attributes = std::move(copy.attributes);
    TakeSubItems(copy);
    return *this;
}

void YXMLItem::AppendText(const YString& added)
{
    if (text.IsEmpty()) {
        text = added;
    } else {
        text.Append(u' ').Append(added);
    }
}

void YXMLItem::Clear()
{
    attributes.Clear();
    text.Clear();
    ReleaseSubItems();
}

// The two items' own names are not compared, only those below. Case counts here, unlike in the
// lookups, and so does the order of the sub-items.
bool YXMLItem::HasSameContents(const YXMLItem& other) const
{
    return text == other.text
        && std::ranges::equal(attributes, other.attributes,
            [](const YAttribute* a, const YAttribute* b) {
                return a->name == b->name && a->value == b->value;
            })
        && std::ranges::equal(subItems, other.subItems, [](const YXMLItem* a, const YXMLItem* b) {
               return a->name == b->name && a->HasSameContents(*b);
           });
}

void YXMLItem::SetAttribute(const YString& attribute, const YString& value)
{
    const int32_t index = attributes.FindAttributeIndex(attribute);
    if (index >= 0) {
        attributes[index]->value = value;
    } else {
        attributes.InsertSorted(attribute, value);
    }
}

void YXMLItem::SetDoubleAttribute(const YString& attribute, double value)
{
    SetAttribute(attribute, DoubleToString(value, 12));
}

void YXMLItem::SetIntAttribute(const YString& attribute, int32_t value)
{
    SetAttribute(attribute, IntegerToString(value));
}

void YXMLItem::SetUInt64Attribute(const YString& attribute, uint64_t value)
{
    SetAttribute(attribute, UIntegerToString(value));
}

const YString* YXMLItem::FindAttribute(const YString& attribute) const
{
    const int32_t index = attributes.FindAttributeIndex(attribute);
    return index >= 0 ? &attributes[index]->value : nullptr;
}

YString YXMLItem::GetAttribute(const YString& attribute, const YString& defaultValue) const
{
    const YString* const value = FindAttribute(attribute);
    return value ? *value : defaultValue;
}

YString YXMLItem::GetRequiredAttribute(const YString& attribute) const
{
    const YString* const value = FindAttribute(attribute);
    if (!value) {
        throw TranslatedError(YErrorKind::General, "Could not find required attribute ({0}).", attribute);
    }
    return *value;
}

void YXMLItem::RemoveAttribute(const YString& attribute)
{
    const int32_t index = attributes.FindAttributeIndex(attribute);
    if (index >= 0) {
        attributes.RemoveAt(index);
    }
}

YXMLItem* YXMLItem::FindSubItem(const YString& subItem) const
{
    return YXMLItemIterator(*this, subItem).Next();
}

YXMLItem* YXMLItem::FindSubItemWithAttribute(
    const YString& subItem, const YString& attribute, const YString& value) const
{
    YXMLItemIterator items(*this, subItem);
    while (YXMLItem* item = items.Next()) {
        const YString* const found = item->FindAttribute(attribute);
        if (found && CompareNoCase(*found, value) == 0) {
            return item;
        }
    }
    return nullptr;
}

YXMLItem& YXMLItem::GetRequiredSubItem(const YString& subItem) const
{
    YXMLItem* item = FindSubItem(subItem);
    if (!item) {
        throw TranslatedError(YErrorKind::General, "Could not find required subitem ({0}).", subItem);
    }
    return *item;
}

YXMLItem& YXMLItem::GetOrAddSubItem(const YString& subItem)
{
    YXMLItem* item = FindSubItem(subItem);
    return item ? *item : AddSubItem(subItem);
}

YXMLItem& YXMLItem::AddSubItem(const YString& subItem) { return Append(std::make_unique<YXMLItem>(subItem)); }

void YXMLItem::RemoveSubItems(const YString& subItem)
{
    // Backwards, because a removal moves later items down: going up, the second of two matching
    // neighbours would be skipped.
    for (int32_t i = subItems.GetCount() - 1; i >= 0; --i) {
        if (CompareNoCase(subItems[i]->name, subItem) == 0) {
            RemoveSubItem(i);
        }
    }
}

// Deletes everything below in one line instead of level by level, so that no tree is too deep for the stack.
void YXMLItem::ReleaseSubItems()
{
    if (subItems.IsEmpty()) {
        return;
    }
    YXMLItem* last = subItems[subItems.GetCount() - 1];
    // Each item's sub-items are hung behind the last one in line before the item is deleted. With
    // A holding A1 and A2, and B next to A, the order is A, B, A1, A2. The loop ends because the
    // last item of a list has a null next.
    for (YXMLItem* item = subItems[0]; item;) {
        if (!item->subItems.IsEmpty()) {
            last->next = item->subItems[0];
            last = item->subItems[item->subItems.GetCount() - 1];
            // The sub-items now belong to the line; left in this list, they would be deleted again
            // by the item's destructor.
            item->subItems.Clear(YListItem::Keep);
        }
        delete std::exchange(item, item->next);
    }
    subItems.Clear(YListItem::Keep);
}

void YXMLItem::CopySubItems(const YXMLItem& source)
{
    YXMLItem copy(source);
    TakeSubItems(copy);
}

int32_t YXMLItem::GetDepth() const
{
    int32_t depth = 0;
    for (const YXMLItem* item = parent; item; item = item->parent) {
        ++depth;
    }
    return depth;
}

// An item inside a tree must be removed through its parent, so that the list and the sibling links
// stay right; one without a parent is simply deleted. The pointer is invalid afterwards.
void YXMLItem::Delete(YXMLItem* item)
{
    YXMLItem* parent = item->parent;
    if (!parent) {
        delete item;
        return;
    }
    const auto place = std::find(parent->subItems.begin(), parent->subItems.end(), item);
    parent->RemoveSubItem(static_cast<int32_t>(place - parent->subItems.begin()));
}

YXMLItem& YXMLItem::Append(std::unique_ptr<YXMLItem> subItem)
{
    YXMLItem* item = subItems.Add(std::move(subItem));
    Link(subItems.GetCount() - 1);
    return *item;
}

void YXMLItem::TakeSubItems(YXMLItem& source)
{
    const int32_t first = subItems.GetCount();
    source.subItems.MoveAllTo(subItems);
    // The moved items still point to their old parent. Linking upward from the first one also
    // joins it to the last item that was here before.
    for (int32_t i = first; i < subItems.GetCount(); ++i) {
        Link(i);
    }
}

// Leaves the item's own next alone: that is right for an item at the end, and in a moved run it is
// set when the following one is linked.
void YXMLItem::Link(int32_t index)
{
    YXMLItem* item = subItems[index];
    item->parent = this;
    item->previous = index > 0 ? subItems[index - 1] : nullptr;
    if (item->previous) {
        item->previous->next = item;
    }
}

void YXMLItem::RemoveSubItem(int32_t index)
{
    const YXMLItem* item = subItems[index];
    if (item->previous) {
        item->previous->next = item->next;
    }
    if (item->next) {
        item->next->previous = item->previous;
    }
    subItems.RemoveAt(index);
}

void YXMLItem::SetCompressedText(const void* bytes, int32_t count, bool compressed)
{
    YMemoryStream block;
    block.Attach(bytes, count);
    SetCompressedTextFromStream(block, compressed);
}

void YXMLItem::SetCompressedTextFromStream(YStream& stream, bool compressed)
{
    if (!compressed) {
        text = ReadStreamAsHexText(stream, true);
        return;
    }
    YMemoryStream packed;
    YZLibStream packer;
    packer.Open(packed, YZLibMode::Compress);
    stream.Seek(0, YSeekOrigin::Start);
    stream.CopyTo(packer);
    // Must come before packed is read, since zlib holds back output until its stream is finished.
    packer.Terminate();
    text = ReadStreamAsHexText(packed, true);
}

// Nothing in the text tells whether it was packed, so the flag must be the one it was stored with.
// Packed data that gives fewer than size bytes throws; what goes beyond size is not read.
void YXMLItem::GetCompressedText(void* buffer, int32_t size, bool compressed) const
{
    YMemoryStream digits;
    digits.ShareBuffer(text.ConvertToChars(false));
    YHexaStream bytes(digits);
    if (!compressed) {
        bytes.Read(buffer, size);
        return;
    }
    YZLibStream unpacker;
    unpacker.Open(bytes, YZLibMode::Decompress);
    if (unpacker.Read(buffer, size) < size) {
        throw YException("Value doesn't have correct format.");
    }
}

void YXMLItem::DecompressTextToStream(YStream& stream, bool compressed) const
{
    const int64_t position = stream.GetPosition();
    YMemoryStream digits;
    digits.ShareBuffer(text.ConvertToChars(false));
    YHexaStream bytes(digits);
    if (compressed) {
        YZLibStream unpacker;
        unpacker.Open(bytes, YZLibMode::Decompress);
        unpacker.CopyTo(stream);
    } else {
        bytes.CopyTo(stream);
    }
    stream.Seek(position, YSeekOrigin::Start);
}

void YXMLItem::SetCompressedXML(const YXMLItem& root, bool compressed)
{
    YMemoryStream document;
    WriteXMLDocument(root, document);
    SetCompressedTextFromStream(document, compressed);
}

void YXMLItem::GetCompressedXML(YXMLItem& target, bool compressed) const
{
    YMemoryStream document;
    // Only the hex digits are undone here; the bytes may still be packed. As this is done before
    // target changes, target may be this item.
    DecompressTextToStream(document, false);
    if (!compressed) {
        ReadXMLFromStream(target, document);
        return;
    }

    // Unpacked as it is read, so that the reader's limits hold.
    YZLibStream unpacker;
    unpacker.Open(document, YZLibMode::Decompress);
    ReadXMLFromStream(target, unpacker);
}

// The index stays on the item last looked at, and the count is read anew each time: items appended
// meanwhile are found, but removing the current one makes the item behind it be skipped.
YXMLItem* YXMLItemIterator::Next()
{
    const YList<YXMLItem>& subItems = item.GetSubItems();
    current = nullptr;
    while (!current && index + 1 < subItems.GetCount()) {
        ++index;
        if (CompareNoCase(subItems[index]->GetName(), name) == 0) {
            current = subItems[index];
        }
    }
    return current;
}

static YXMLItem& CheckCurrent(YXMLItem* current)
{
    if (!current) {
        throw YException("XML item iterator has not been initialized.");
    }
    return *current;
}

YXMLItem& YXMLItemIterator::GetCurrent() const { return CheckCurrent(current); }

// The root is the starting point and is not returned by Next: with a holding b, followed by c, the
// calls give a, b, c, then null.
void YXMLTreeIterator::Start(YXMLItem& newRoot)
{
    root = &newRoot;
    current = root;
    behindDeleted = nullptr;
}

YXMLItem* YXMLTreeIterator::Next()
{
    if (current) {
        current = current->GetSubItems().IsEmpty() ? FindBehind(current) : current->GetSubItems()[0];
    } else {
        current = std::exchange(behindDeleted, nullptr);
    }
    return current;
}

YXMLItem& YXMLTreeIterator::GetCurrent() const { return CheckCurrent(current); }

void YXMLTreeIterator::DeleteCurrent()
{
    YXMLItem* item = &GetCurrent();
    // Looked up first, since the links are gone after the deletion. With current null, GetCurrent
    // throws until Next hands out this item.
    behindDeleted = FindBehind(item);
    current = nullptr;
    YXMLItem::Delete(item);
}

// What follows an item and everything below it.
YXMLItem* YXMLTreeIterator::FindBehind(YXMLItem* item) const
{
    while (item != root && !item->GetNextSibling()) {
        item = item->GetParent();
    }
    return item == root ? nullptr : item->GetNextSibling();
}

// Adds to the array without clearing it: first the presets directly in the item, then those of
// each folder in turn, folders within folders included. The pointers still belong to the tree.
void CollectPresetItems(const YXMLItem& item, YArray<YXMLItem*>& presets)
{
    YXMLItemIterator ownPresets(item, "preset");
    while (YXMLItem* preset = ownPresets.Next()) {
        presets.Add(preset);
    }
    YXMLItemIterator folders(item, "Directory");
    while (const YXMLItem* folder = folders.Next()) {
        CollectPresetItems(*folder, presets);
    }
}
