#pragma once

#include "io/streams/YMemoryStream.h"
#include "io/streams/YZLibStream.h"
#include "io/xml/YXMLItem.h"

// Named resources behind an XML index: the pictures inside the library, and style definitions with their
// pictures and fonts.
class YResourceArchive {
public:
    class Resource {
    public:
        Resource(const YXMLItem& element, const YCharBuffer& data);

        const YString& GetId() const { return id; }
        const YXMLItem& GetElement() const { return element; } // the one of the index that describes it

        // The plain bytes from their start, inflated when they are stored compressed.
        YStream& OpenStream();

        // The bytes as they lie in memory, from their start; throws for a compressed resource.
        YMemoryStream& GetMemoryStream();

    private:
        const YXMLItem& element;
        YString id;
        bool compressed;
        YMemoryStream stored;
        std::unique_ptr<YZLibStream> unpacker;
    };

    // Both replace what the archive held. Memory is read in place: it must outlive the archive.
    void Read(YStream& source);
    void ReadFromMemory(YMemoryStream& source);
    void Write(YStream& target) const;
    void Clear();

    YXMLItem& GetIndex() { return index; }
    const YXMLItem& GetIndex() const { return index; }
    Resource* FindResource(const YString& id); // null when there is none
    Resource& GetResource(const YString& id); // throws when there is none

private:
    void ReadContents(const YCharBuffer& indexText, const YCharBuffer& newData);

    YXMLItem index;
    YCharBuffer data;
    YList<Resource> resources;
};
