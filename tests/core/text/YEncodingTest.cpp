/*
 * Checks how codecs are found by name and how they turn bytes into text and back, both for whole
 * buffers and through readers and writers. PieceStream stands at the far end: it hands out a given
 * source and records each write separately, which makes the buffering visible. The helpers turn
 * results into standard strings, so zero bytes and unusual units are compared too.
 */
#include "core/text/YEncoding.h"

#include "core/YStream.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

namespace {

// Delivers a text, and keeps each written piece as one entry.
class PieceStream : public YStream {
public:
    explicit PieceStream(std::string source = {})
        : source(std::move(source))
    {
    }

    int32_t Read(void* buffer, int32_t count) override
    {
        // Hands out at most what is left, so an empty source gives 0, the sign of the end.
        const size_t taken = source.copy(static_cast<char*>(buffer), count);
        source.erase(0, taken);
        return static_cast<int32_t>(taken);
    }
    void Write(const void* bytes, int32_t count) override
    {
        pieces.emplace_back(static_cast<const char*>(bytes), count);
    }

    std::string source;
    std::vector<std::string> pieces;
};

std::u16string UnitsOf(const YString& text)
{
    std::u16string units;
    for (int i = 0; i < text.GetLength(); ++i) {
        units += text[i];
    }
    return units;
}

// Passes the size along, as UTF-16 text is full of zero bytes.
std::string Bytes(const YCharBuffer& buffer) { return std::string(buffer.GetChars(), buffer.GetSize()); }

// Collects lines until ReadText reports the end. The capacity sets where the reader's buffer
// breaks the source.
std::vector<std::u16string> LinesOf(const char* encoding, const std::string& source, int32_t capacity)
{
    PieceStream stream(source);
    YTextReader reader(stream, capacity);
    std::vector<std::u16string> lines;
    for (YString line; YEncoding::GetCodec(encoding).ReadText(reader, line);) {
        lines.push_back(UnitsOf(line));
    }
    return lines;
}

} // namespace

TEST(YEncoding, FindsCodecsByAllTheirNames)
{
    // Case does not matter, and a year or "-i" at the end is ignored. The empty name means ASCII,
    // and Latin-1 is served by the larger windows-1252.
    const struct {
        const char* name;
        const char* codec;
    } cases[] = {
        {"", "ascii"},
        {"US-ASCII", "ascii"},
        {"UTF-8", "utf8"},
        {"Utf16", "utf16"},
        {"koi8-r", "KOI8-R"},
        {"iso-8859-1", "windows-1252"},
        {"cp1252", "windows-1252"},
        {"ISO-8859-10:1992", "ISO-8859-10"},
        {"iso 8859-8-i", "ISO-8859-8"},
        {"HP-ROMAN8", "roman8"},
    };
    for (const auto& [name, codec] : cases) {
        EXPECT_EQ(ToStd(YEncoding::GetCodec(name).GetName()), codec) << name;
    }
    // Not each likely spelling is known: the underscore does not stand for the hyphen.
    for (const char* unknown : {"latin1", "utf_8"}) {
        EXPECT_EQ(MessageOf([&] { YEncoding::GetCodec(unknown); }),
            "No codec found for encoding "s + unknown + ".");
    }
}

TEST(YEncoding, ReadsLinesAcrossBufferEnds)
{
    const std::u16string longLine(130, u'x');
    std::string longSource(130, 'x');
    longSource.append("\ny");
    // A zero ends a line just as a line feed does, and a carriage return is dropped. In UTF-8 a
    // lead byte takes the next byte with it, even a line feed, and a broken pair becomes \1. Stray
    // bytes and a cut-off end vanish. In UTF-16 the byte 0x0A inside \x010A must not end the line.
    const struct {
        const char* encoding;
        std::string source;
        std::vector<std::u16string> lines;
    } cases[] = {
        {"utf-8", "a\r\nb", {u"a", u"b"}},
        {"utf-8", "a\n", {u"a"}},
        {"utf-8", "\n\nb\0c"s, {u"", u"", u"b", u"c"}},
        {"utf-8", longSource, {longLine, u"y"}},
        {"utf-8", "\xEF\xBB\xBF\x41\n", {u"A"}},
        {"utf-8", "\xF0\x9D\x84\x9E\n", {u"\xD834\xDD1E"}},
        {"utf-8", "\xC3\x41\n", {u"\1"}},
        {"utf-8", "\xC3\nB\n", {u"\1B"}},
        {"utf-8",
            "\x80\xFF"
            "A\xE2\x82",
            {u"A"}},
        {"utf-16", "\x16\x04\r\0\x0A\x01\n\0B\0C"s, {u"\x0416\x010A", u"B"}},
        {"koi8-r", "\xC1\r\nb", {u"\x0430", u"b"}},
        {"", "a\r\nb", {u"a", u"b"}},
    };
    for (const auto& [encoding, source, lines] : cases) {
        // A capacity of 1 splits each longer sequence and 3 splits some of them, while 1024 takes
        // a source whole. The lines must not depend on it.
        for (const int32_t capacity : {1, 3, 1024}) {
            EXPECT_EQ(LinesOf(encoding, source, capacity), lines) << encoding << ' ' << source;
        }
    }
}

TEST(YEncoding, EndsTheTextWhereTheSourceFails)
{
    class FailingStream : public PieceStream {
    public:
        using PieceStream::PieceStream;
        // Falls through to the base class once the source is used up, so the reader meets a
        // failure instead of an end.
        int32_t Read(void* buffer, int32_t count) override
        {
            return source.empty() ? YStream::Read(buffer, count) : PieceStream::Read(buffer, count);
        }
    };
    FailingStream stream("ab");
    YTextReader reader(stream, 16);
    YString line;
    // The text read before the failure still counts as a line. The next call returns false and
    // clears the line, and no exception gets out.
    EXPECT_TRUE(YEncoding::GetCodec("utf-8").ReadText(reader, line));
    EXPECT_EQ(UnitsOf(line), u"ab");
    EXPECT_FALSE(YEncoding::GetCodec("utf-8").ReadText(reader, line));
    EXPECT_TRUE(line.IsEmpty());
}

TEST(YEncoding, EncodesAndDecodesWholeTexts)
{
    // Units that a set lacks are left out, so the euro sign is missing in ISO-8859-2, but ASCII
    // reduces \x00E9 to e. A lone high surrogate takes the next unit with it: of \xD834, A and B
    // just B remains. Some literals are split so that a following letter does not become part of
    // the escape.
    const struct {
        const char* encoding;
        const char16_t* text;
        std::string bytes;
        const char16_t* back;
    } cases[] = {
        {"utf-8",
            u"\xD834\xDD1E"
            "A\x00E9\x20AC",
            "\xF0\x9D\x84\x9E"
            "A\xC3\xA9\xE2\x82\xAC",
            u"\xD834\xDD1E"
            "A\x00E9\x20AC"},
        {"utf-8",
            u"\xD834"
            "AB",
            "B", u"B"},
        {"utf-16", u"A\x20AC", "A\0\xAC\x20"s, u"A\x20AC"},
        {"koi8-r", u"\x0430z", "\xC1z", u"\x0430z"},
        {"ISO-8859-2", u"a\x00E9\x20AC", "a\xE9", u"a\x00E9"},
        {"windows-1252", u"\x20AC\x0080", "\x80", u"\x20AC"},
        {"ISO-8859-7", u"\x20AC\x03B1", "\xE1", u"\x03B1"},
        {"ISO-8859-8", u"\x203E\x00AF", "\xAF", u"\x203E"},
        {"", u"Caf\x00E9", "Cafe", u"Cafe"},
    };
    for (const auto& [encoding, text, bytes, back] : cases) {
        const YEncoding::Codec& codec = YEncoding::GetCodec(encoding);
        // The terminator is one unit wide, so UTF-16 needs two zero bytes.
        const std::string end(encoding == "utf-16"s ? 2 : 1, '\0');
        EXPECT_EQ(Bytes(codec.Encode(YString(text), false)), bytes) << encoding;
        EXPECT_EQ(Bytes(codec.Encode(YString(text), true)), bytes + end) << encoding;
        // Decoding must stop at the terminator and not return it as a character.
        EXPECT_EQ(UnitsOf(codec.Decode(codec.Encode(YString(text), true))), back) << encoding;
    }
    // A byte without a character gives the replacement character, which the next test uses to skip
    // such bytes.
    EXPECT_EQ(UnitsOf(YEncoding::GetCodec("hp-roman8").Decode(YCharBuffer::Borrow("\x85", 1))), u"\xFFFD");
}

// Every character set must give back each character that it defines.
TEST(YEncoding, CodePagesMapBothWays)
{
    for (const char* name : {"KOI8-U", "latin3", "arabic", "greek", "latin10", "CP850", "CP874", "CP866",
             "CP1255", "CP1258", "Apple Roman", "roman8"}) {
        const YEncoding::Codec& codec = YEncoding::GetCodec(name);
        // Starts at 1, as a zero byte would end the text and leave no unit to look at.
        for (int value = 1; value < 256; ++value) {
            const char byte = static_cast<char>(value);
            const YString unit = codec.Decode(YCharBuffer::Borrow(&byte, 1));
            if (unit[0] != 0xFFFD) {
                EXPECT_EQ(Bytes(codec.Encode(unit, false)), std::string(1, byte)) << name << ' ' << value;
            }
        }
    }
}

TEST(YEncoding, WritersFillTheirBufferBeforeTheyWrite)
{
    PieceStream stream;
    YTextWriter writer(stream, 4);
    YEncoding::GetCodec("").WriteText(writer, "0123456789");
    // Ten bytes fill the buffer of four twice; the last two wait for Flush.
    EXPECT_EQ(stream.pieces, (std::vector<std::string>{"0123", "4567"}));
    writer.Flush();
    EXPECT_EQ(stream.pieces.back(), "89");

    const struct {
        const char* encoding;
        std::string line;
    } cases[] = {{"utf-8", "\xC3\xA9\n"}, {"utf-16", "\xE9\0\n\0"s}, {"latin2", "\xE9\n"}};
    // One writer serves all three codecs, so each line is flushed before the last piece is
    // checked. The UTF-16 line has four bytes, for its line feed takes two as well, and just fits
    // the buffer.
    for (const auto& [encoding, line] : cases) {
        YEncoding::GetCodec(encoding).WriteLine(writer, YString(u"\x00E9"));
        writer.Flush();
        EXPECT_EQ(stream.pieces.back(), line) << encoding;
    }
}

TEST(YEncoding, UTF16StartsWithItsByteOrderMark)
{
    const YEncoding::Codec& codec = YEncoding::GetCodec("utf-16");
    PieceStream written;
    codec.WriteHeader(written);
    // Reading must take the mark and nothing more, so the A behind it stays in the stream.
    PieceStream read(written.pieces.at(0) + "A");
    codec.ReadHeader(read);
    EXPECT_EQ(read.source, "A");

    // The reversed mark is refused; the bytes are not swapped to suit it.
    PieceStream wrongOrder("\xFE\xFF");
    EXPECT_THROW(codec.ReadHeader(wrongOrder), YException);
    PieceStream tooShort("\xFF");
    EXPECT_EQ(MessageOf([&] { codec.ReadHeader(tooShort); }), "Could not read required data from stream.");
}
