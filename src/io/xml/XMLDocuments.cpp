/*
 * Writes item trees as XML to streams, files and the clipboard, plain or compressed, and reads
 * them back. Each reading function goes through ReadDocument, which counts the bytes, lets a
 * parser build the tree and reports how the document ended; the callers differ in which endings
 * they accept. Limits on bytes, elements and attributes are raised as LimitPassed, which crosses
 * the text readers and leaves ReadDocument as TooLarge.
 */
#include "io/xml/XMLDocuments.h"

#include "core/Clipboard.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "io/streams/YMemoryStream.h"
#include "io/streams/YStdFileStream.h"
#include "io/streams/YZLibStream.h"
#include "io/xml/XMLLimits.h"
#include "io/xml/YMLParser.h"
#include "io/xml/YXMLItem.h"
#include "io/xml/YXMLWriter.h"

void WriteXMLDocument(const YXMLItem& item, YStream& stream, YXMLForm form, const YString& encoding)
{
    const YEncoding::Codec& codec = YEncoding::GetCodec(encoding);
    codec.WriteHeader(stream);
    YXMLWriter(stream, codec, form).WriteDocument(item, encoding);
}

void WriteXMLFile(const YXMLItem& item, const YString& path)
{
    YStdFileStream file(path, YFileMode::Create);
    WriteXMLDocument(item, file);
    // Closing puts the new file in place and throws if that fails; left to the destructor, a
    // failure would go unnoticed.
    file.Close();
}

void WriteXMLCompressed(const YXMLItem& item, YStream& target)
{
    YZLibStream packer;
    packer.Open(target, YZLibMode::Compress);
    WriteXMLDocument(item, packer, YXMLForm::Compact);
    // Needed before the target is closed, since the last compressed bytes go out here. If the
    // writing throws, the packer is destroyed without it and keeps quiet, as an exception is
    // passing.
    packer.Terminate();
}

void WriteXMLCompressedFile(const YXMLItem& item, const YString& path)
{
    YStdFileStream file(path, YFileMode::Create);
    WriteXMLCompressed(item, file);
    file.Close();
}

void CopyXMLToClipboard(int32_t format, const YXMLItem& item)
{
    YMemoryStream document;
    WriteXMLDocument(item, document);
    // The stream grows by doubling, so its buffer may be longer than the document; without this
    // the spare bytes would go to the clipboard too.
    document.Compact();
    WriteClipboard(format, document.GetBuffer());
}

namespace {

// No YException, which text readers would take for the end of the text.
struct LimitPassed { };

// A type of its own, so that ReadXMLCompressed can tell it from the errors that mean "not
// compressed".
struct TooLarge : YException {
    TooLarge()
        : YException(TranslateText("The XML document is too large."), YErrorKind::StreamData)
    {
    }
};

// Counts the bytes as the parser gets them. Around an unpacking stream that is the unpacked size,
// so a small compressed source cannot grow without limit.
class LimitedSource : public YStream {
public:
    explicit LimitedSource(YStream& source)
        : source(source)
    {
    }

    int32_t Read(void* buffer, int32_t count) override
    {
        const int32_t got = source.Read(buffer, count);
        if ((total += got) > kMostXMLBytes) {
            throw LimitPassed();
        }
        return got;
    }

private:
    YStream& source;
    int64_t total = 0;
};

// Builds the item tree of a document and stops at the end of its root element.
class YXMLParser : public YMLParser {
public:
    explicit YXMLParser(YXMLItem& root)
        : root(root)
    {
    }

    // Still true after parsing if the text ended before the root was closed.
    bool IsInsideRoot() const { return current != nullptr; }

private:
    bool OnElement(const YString& name, YAttributeList& attributes, bool closing) override
    {
        if (closing) {
            // Case does not matter: "</part>" closes "<Part>".
            if (!current || CompareNoCase(current->GetName(), name) != 0) {
                ThrowInvalidContents("Invalid closing element name.");
            }
            --depth;
            // The depth decides where the root ends, not a missing parent, so the item to fill may
            // itself belong to a larger tree. Returning true stops the parser there.
            current = depth > 0 ? current->GetParent() : nullptr;
            return !current;
        }
        // Also bounds the recursion of functions that walk the tree, such as CountContents.
        if (++depth > YXMLItem::kDeepestNesting) {
            ThrowInvalidContents("Elements are nested too deeply.");
        }
        if (++elementCount > kMostXMLElements) {
            throw LimitPassed();
        }
        if (current) {
            current = &current->AddSubItem(name);
        } else {
            // The first element fills the item that was passed in; later ones become sub-items of
            // the one that is open.
            current = &root;
            root.SetName(name);
        }
        attributes.MoveAllTo(current->GetAttributes());
        return false;
    }

    bool OnText(YString text) override
    {
        // Blanks that merely indent the elements vanish here, and so do those around real text.
        text.Trim();
        if (!text.IsEmpty()) {
            if (!current) {
                throw TranslatedError(YErrorKind::General, "Text outside of any element.");
            }
            current->AppendText(text);
        }
        return false;
    }

    void OnAttribute() override
    {
        if (++attributeCount > kMostXMLAttributes) {
            throw LimitPassed();
        }
    }

    YXMLItem& root;
    YXMLItem* current = nullptr;
    int32_t depth = 0;
    int32_t elementCount = 0;
    int32_t attributeCount = 0;
};

// Tells whether anything but blanks and comments is left.
class RestFinder : public YMLParser {
public:
    bool FindsMore(YMLParserState& state)
    {
        try {
            Parse(state);
        } catch (const YException&) {
            // Whatever cannot be parsed is something too. LimitPassed is no YException and goes on
            // to ReadDocument.
            return true;
        }
        return found;
    }

private:
    bool OnElement(const YString&, YAttributeList&, bool) override { return found = true; }
    bool OnText(YString text) override { return found = found || !TrimmedCopy(text).IsEmpty(); }
    void OnAttribute() override { ThrowInvalidContents("Text outside of any element."); }

    bool found = false;
};

enum class Document { None, CutOff, Whole, Followed };

// A stream may go on with other data, a file should not.
enum class Rest { Leave, Examine };

Document Parse(YXMLItem& item, YMLParserState& state, Rest rest)
{
    YXMLParser parser(item);
    if (!parser.Parse(state)) {
        return Document::None;
    }
    if (item.GetName().IsEmpty()) {
        throw TranslatedError(YErrorKind::General, "The XML does not contain any elements.");
    }
    if (parser.IsInsideRoot()) {
        return Document::CutOff;
    }
    // Uses the same state as the first parser, and so starts right behind the root element.
    return rest == Rest::Examine && RestFinder().FindsMore(state) ? Document::Followed : Document::Whole;
}

Document ReadDocument(YXMLItem& item, YStream& source, Rest rest = Rest::Leave)
{
    item.Clear();
    const YEncoding::Codec& codec = YEncoding::GetCodec("utf-8");
    // Taken from the source itself, so these bytes do not count towards the limit.
    codec.ReadHeader(source);
    LimitedSource limited(source);
    YTextReader reader(limited, 1024);
    YMLParserState state(reader, codec);
    try {
        return Parse(item, state, rest);
    } catch (const LimitPassed&) {
        // Leaves the caller an empty item and not half a tree.
        item.Clear();
        throw TooLarge();
    }
}

void CountContents(const YXMLItem& item, int64_t& elements, int64_t& attributes)
{
    ++elements;
    attributes += item.GetAttributes().GetCount();
    for (const YXMLItem* subItem : item.GetSubItems()) {
        CountContents(*subItem, elements, attributes);
    }
}

} // namespace

// Refuses what ReadDocument would refuse to load, by the same limits. Elements and attributes are
// counted before the file is touched.
void WriteXMLFileWithinLimits(const YXMLItem& item, const YString& path)
{
    int64_t elements = 0;
    int64_t attributes = 2; // of the declaration
    CountContents(item, elements, attributes);
    if (elements > kMostXMLElements || attributes > kMostXMLAttributes) {
        throw TooLarge();
    }
    YStdFileStream file(path, YFileMode::Create);
    WriteXMLDocument(item, file);
    // Must stand before Close: the exception makes the stream drop the new file, and the old one
    // stays as it was.
    if (file.GetPosition() > kMostXMLBytes) {
        throw TooLarge();
    }
    file.Close();
}

bool ReadXMLFromStream(YXMLItem& item, YStream& source)
{
    // Takes a document that is cut off or followed by other data as read.
    return ReadDocument(item, source) != Document::None;
}

bool ReadXMLFile(YXMLItem& item, const YString& path)
{
    YStdFileStream file(path, YFileMode::Read);
    Document found = Document::None;
    try {
        found = ReadDocument(item, file, Rest::Examine);
    } catch (const YException&) {
        file.CheckRead(); // the reason why the text ended where the parser did not expect it
        throw;
    }
    // Needed after a success as well, as a failed read may have passed for the end of the text.
    file.CheckRead();
    // False for a document that is cut off or followed by something else. One without a document
    // counts as read and leaves the item empty.
    return found == Document::Whole || found == Document::None;
}

// Tries the source as compressed data first and as plain XML after that, so it must be able to
// seek. A compressed document that is cut off returns false without the second try.
bool ReadXMLCompressed(YXMLItem& item, YStream& source)
{
    const int64_t start = source.GetPosition();
    try {
        YZLibStream unpacker;
        unpacker.Open(source, YZLibMode::Decompress);
        if (const Document found = ReadDocument(item, unpacker); found != Document::None) {
            return found == Document::Whole;
        }
    } catch (const TooLarge&) {
        // Caught ahead of its base class: the second try would otherwise hide the real reason
        // behind an error about plain text.
        throw;
    } catch (const YException&) {
        // Not compressed, then.
    }
    // The unpacker has already taken blocks from the source. What the first try put into the item
    // is cleared by ReadDocument.
    source.Seek(start, YSeekOrigin::Start);
    return ReadDocument(item, source) == Document::Whole;
}

void ReadXMLFromClipboard(int32_t format, YXMLItem& item)
{
    YCharBuffer content;
    ReadClipboard(format, content);
    YMemoryStream document;
    // Shares the clipboard's bytes with the stream, which starts at 0 and takes the whole buffer
    // as its size.
    document.ShareBuffer(content);
    ReadXMLFromStream(item, document);
}
