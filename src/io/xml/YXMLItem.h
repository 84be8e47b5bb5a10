#pragma once

#include "core/containers/YList.h"
#include "core/text/YString.h"

#include <memory>

class YStream;

struct YAttribute {
    YString name;
    YString value;
};

// Attributes and reply headers: pairs in ascending order of their names, without regard to case and accents.
class YAttributeList : public YList<YAttribute> {
public:
    // Before the first pair whose name is not smaller.
    int32_t InsertSorted(const YString& name, const YString& value);
    int32_t FindAttributeIndex(const YString& name) const; // -1 when absent
    void Sort();
};

// One element of an XML document with everything below it. Names are looked up without regard to case and
// accents.
class YXMLItem {
public:
    // Documents nest no deeper, so whoever walks them may call itself for each level.
    static constexpr int32_t kDeepestNesting = 1000;

    explicit YXMLItem(const YString& name = {})
        : name(name)
    {
    }
    YXMLItem(const YXMLItem& source);
    ~YXMLItem();

    // Takes the source's name and everything inside it; the place in the tree stays.
    YXMLItem& operator=(const YXMLItem& source) { return Assign(source); }
    YXMLItem& Assign(const YXMLItem& source); // the source may stand in the same tree

    const YString& GetName() const { return name; }
    const YString& GetText() const { return text; }
    void SetName(const YString& newName) { name = newName; }
    void SetText(const YString& newText) { text = newText; }
    void AppendText(const YString& added); // a blank parts it from the text before
    void Clear(); // attributes, text and sub-items; the name stays
    bool HasSameContents(const YXMLItem& other) const; // whatever their names

    void SetAttribute(const YString& attribute, const YString& value);
    void SetDoubleAttribute(const YString& attribute, double value); // 12 significant digits
    void SetIntAttribute(const YString& attribute, int32_t value);
    void SetUInt64Attribute(const YString& attribute, uint64_t value);
    const YString* FindAttribute(const YString& attribute) const; // its value, or null
    bool HasAttribute(const YString& attribute) const { return FindAttribute(attribute) != nullptr; }
    YString GetAttribute(const YString& attribute, const YString& defaultValue = {}) const;
    YString GetRequiredAttribute(const YString& attribute) const;
    void RemoveAttribute(const YString& attribute);

    YAttributeList& GetAttributes() { return attributes; }
    const YAttributeList& GetAttributes() const { return attributes; }

    const YList<YXMLItem>& GetSubItems() const { return subItems; }
    YXMLItem* FindSubItem(const YString& subItem) const; // the first, or null
    YXMLItem* FindSubItemWithAttribute(
        const YString& subItem, const YString& attribute, const YString& value) const;
    YXMLItem& GetRequiredSubItem(const YString& subItem) const;
    YXMLItem& GetOrAddSubItem(const YString& subItem);
    YXMLItem& AddSubItem(const YString& subItem); // without looking for one of that name
    bool HasSubItem(const YString& subItem) const { return FindSubItem(subItem) != nullptr; }
    void RemoveSubItems(const YString& subItem);
    void ReleaseSubItems();

    // Appends copies of the source's sub-items; the source may be this item or any other of its tree.
    void CopySubItems(const YXMLItem& source);

    YXMLItem* GetParent() const { return parent; }
    YXMLItem* GetNextSibling() const { return next; }
    YXMLItem* GetPreviousSibling() const { return previous; }
    int32_t GetDepth() const; // 0 for a root

    // Takes an item out of its tree and destroys it with everything below.
    static void Delete(YXMLItem* item);

    // Byte blocks as text: hexadecimal digits of the bytes, or of their zlib stream. The reader must know
    // which.
    void SetCompressedText(const void* bytes, int32_t count, bool compressed);
    void GetCompressedText(void* buffer, int32_t size, bool compressed) const;
    void SetCompressedTextFromStream(YStream& stream, bool compressed);
    void DecompressTextToStream(YStream& stream, bool compressed) const; // leaves the position where it was
    void SetCompressedXML(const YXMLItem& root, bool compressed);
    void GetCompressedXML(YXMLItem& target, bool compressed) const;

private:
    YXMLItem& Append(std::unique_ptr<YXMLItem> subItem);
    void TakeSubItems(YXMLItem& source);
    void Link(int32_t index);
    void RemoveSubItem(int32_t index);

    YXMLItem* parent = nullptr;
    YXMLItem* next = nullptr;
    YXMLItem* previous = nullptr;
    YList<YXMLItem> subItems;
    YString name;
    YString text;
    YAttributeList attributes;
};

// Walks the sub-items that bear one name.
class YXMLItemIterator {
public:
    YXMLItemIterator(const YXMLItem& item, const YString& name)
        : item(item)
        , name(name)
    {
    }

    YXMLItem* Next(); // null at the end
    YXMLItem& GetCurrent() const;

private:
    const YXMLItem& item;
    YString name;
    YXMLItem* current = nullptr;
    int32_t index = -1;
};

// Walks everything below a root, parents before children.
class YXMLTreeIterator {
public:
    explicit YXMLTreeIterator(YXMLItem& root) { Start(root); }

    void Start(YXMLItem& root); // the root itself is current until the first step
    YXMLItem* Next(); // null at the end
    YXMLItem& GetCurrent() const;
    void DeleteCurrent(); // the walk goes on behind it

private:
    YXMLItem* FindBehind(YXMLItem* item) const;

    YXMLItem* root = nullptr;
    YXMLItem* current = nullptr;
    YXMLItem* behindDeleted = nullptr;
};

// Every "preset" of a library, those of a folder before those of its sub-folders.
void CollectPresetItems(const YXMLItem& item, YArray<YXMLItem*>& presets);
