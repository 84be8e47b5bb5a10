/*
 * Reads and writes an archive made of a header, a compressed XML index and one block of data. Both
 * ways of reading clear the old contents, check the lengths and meet in ReadContents, which makes
 * a resource for each fitting element of the index. The resources copy neither their element nor
 * their bytes: they point into the index and the data, so these must stay unchanged while
 * resources exist.
 */
#include "io/module/YResourceArchive.h"

#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "io/xml/XMLDocuments.h"

#include <algorithm>

// The archive's first bytes; then follow the index and the data.
struct ArchiveHeader {
    // The header is read and written as raw memory, 12 bytes in the machine's own byte order. This
    // field is written as 0 and not looked at in reading.
    int32_t reserved;
    int32_t indexLength;
    int32_t dataLength;
};

YResourceArchive::Resource::Resource(const YXMLItem& element, const YCharBuffer& data)
    : element(element)
    , id(element.GetRequiredAttribute("id"))
    , compressed(static_cast<int8_t>(StringToInteger(element.GetAttribute("compressed"))) != 0)
{
    const int64_t size = StringToInteger(element.GetRequiredAttribute("size"));
    const int64_t offset = StringToInteger(element.GetRequiredAttribute("offset"));
    // Comparing the size with what is left after the offset avoids a sum that could overflow. With
    // 100 bytes of data and offset 90, size 10 fits and 11 does not; a resource that does not fit
    // gets no bytes attached.
    if (offset >= 0 && offset <= data.GetSize() && size >= 0 && size <= data.GetSize() - offset) {
        stored.Attach(data.GetBytes() + offset, static_cast<int32_t>(size));
    }
}

YStream& YResourceArchive::Resource::OpenStream()
{
    // Each resource has one stream, so opening it again also moves the position for whoever still
    // reads from the first call.
    stored.Seek(0, YSeekOrigin::Start);
    if (!compressed) {
        return stored;
    }
    // Replaces the unpacker of an earlier call, whose stream must no longer be used.
    unpacker = std::make_unique<YZLibStream>();
    unpacker->Open(stored, YZLibMode::Decompress);
    return *unpacker;
}

YMemoryStream& YResourceArchive::Resource::GetMemoryStream()
{
    if (compressed) {
        throw YException("Attempt to attach compressed resource using memory-stream.");
    }
    stored.Seek(0, YSeekOrigin::Start);
    return stored;
}

static ArchiveHeader ReadHeader(YStream& source)
{
    ArchiveHeader header;
    if (source.Read(&header, sizeof header) < static_cast<int32_t>(sizeof header) || header.indexLength < 0
        || header.dataLength < 0) {
        ThrowStreamReadError();
    }
    return header;
}

// Takes memory only for bytes that are there, whatever the archive claims.
static YCharBuffer ReadBlock(YStream& source, int32_t size)
{
    YMemoryStream block;
    char piece[4096];
    for (int32_t left = size; left > 0;) {
        // A block of 10000 bytes comes in pieces of 4096, 4096 and 1808. A read may also give less
        // than asked for, so only the bytes that came are taken off.
        const int32_t count = source.Read(piece, std::min<int32_t>(left, sizeof piece));
        if (count <= 0) {
            ThrowStreamReadError();
        }
        block.Write(piece, count);
        left -= count;
    }
    block.Compact();
    return block.GetBuffer();
}

void YResourceArchive::Read(YStream& source)
{
    Clear();
    const ArchiveHeader header = ReadHeader(source);
    // Needs a statement of its own: the index lies before the data in the stream, and the order in
    // which two arguments are evaluated is not fixed.
    const YCharBuffer indexText = ReadBlock(source, header.indexLength);
    ReadContents(indexText, ReadBlock(source, header.dataLength));
}

void YResourceArchive::ReadFromMemory(YMemoryStream& source)
{
    Clear();
    const ArchiveHeader header = ReadHeader(source);
    // Added in 64 bits, because two lengths of 2000000000 are each valid but their sum exceeds 32
    // bits.
    if (int64_t{header.indexLength} + header.dataLength > source.GetSize() - source.GetPosition()) {
        ThrowStreamReadError();
    }
    const uint8_t* indexText = source.GetCurrentData();
    ReadContents(YCharBuffer::Borrow(indexText, header.indexLength),
        YCharBuffer::Borrow(indexText + header.indexLength, header.dataLength));
}

void YResourceArchive::ReadContents(const YCharBuffer& indexText, const YCharBuffer& newData)
{
    YMemoryStream document;
    document.ShareBuffer(indexText);
    ReadXMLCompressed(index, document);

    // Kept in the member before any resource is made, since the resources point into these bytes.
    data = newData;
    for (const YXMLItem* element : index.GetOrAddSubItem("resources").GetSubItems()) {
        // What follows the word in an element's name only groups the resources.
        if (CompareNoCase(element->GetName(), 0, "resource", 0, 8) == 0) {
            resources.Add(std::make_unique<Resource>(*element, data));
        }
    }
}

void YResourceArchive::Write(YStream& target) const
{
    YMemoryStream packedIndex;
    // Packed before anything is written, because the header states the packed length.
    WriteXMLCompressed(index, packedIndex);
    packedIndex.Compact();
    const YCharBuffer& indexText = packedIndex.GetBuffer();

    const ArchiveHeader header = {0, indexText.GetSize(), data.GetSize()};
    target.Write(&header, sizeof header);
    target.Write(indexText.GetBytes(), indexText.GetSize());
    target.Write(data.GetBytes(), data.GetSize());
}

void YResourceArchive::Clear()
{
    // The resources go first, as they refer to elements of the index and to bytes of the data.
    resources.Clear();
    index.Clear();
    data = {};
}

YResourceArchive::Resource* YResourceArchive::FindResource(const YString& id)
{
    for (Resource* resource : resources) {
        // Case does not matter, and of several resources with the same id the first in the index
        // is found.
        if (CompareNoCase(resource->GetId(), id) == 0) {
            return resource;
        }
    }
    return nullptr;
}

YResourceArchive::Resource& YResourceArchive::GetResource(const YString& id)
{
    if (Resource* const resource = FindResource(id)) {
        return *resource;
    }
    throw TranslatedError(YErrorKind::General, "Cannot find requested resource ({0}).", id);
}
