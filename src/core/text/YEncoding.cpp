#include "core/text/YEncoding.h"

#include "core/YException.h"
#include "core/YStream.h"
#include "core/containers/Sorting.h"
#include "core/text/CodePages.h"
#include "core/text/Surrogates.h"
#include "core/text/TextComparison.h"
#include "core/text/UTF8.h"
#include "core/text/YFormatter.h"

#include <algorithm>
#include <utility>

YTextReader::YTextReader(YStream& source, int32_t capacity)
    : source(source)
    , buffer(std::make_unique<uint8_t[]>(capacity))
    , capacity(capacity)
{
}

bool YTextReader::FillBuffer()
{
    position = filled = 0;
    try {
        filled = source.Read(buffer.get(), capacity);
    } catch (const YException&) {
        // What came before the failure is still a text. The source tells whoever asks it.
    }
    return filled > 0;
}

YTextWriter::YTextWriter(YStream& target, int32_t capacity)
    : target(target)
    , buffer(std::make_unique<uint8_t[]>(capacity))
    , capacity(capacity)
{
}

void YTextWriter::Flush()
{
    if (filled > 0) {
        target.Write(buffer.get(), std::exchange(filled, 0));
    }
}

namespace YEncoding {
namespace {

constexpr char16_t kByteOrderMark = 0xFEFF;

// Collects decoded units, so that their text grows once for a whole block of them.
class UnitBlock {
public:
    explicit UnitBlock(YString& text)
        : text(text)
    {
    }

    void Add(char16_t unit)
    {
        if (count == std::size(units)) {
            Flush();
        }
        units[count++] = unit;
    }

    // False at a unit that ends the line. Carriage returns vanish.
    bool AddToLine(char16_t unit)
    {
        if (unit == u'\n' || unit == 0) {
            return false;
        }
        if (unit != u'\r') {
            Add(unit);
        }
        return true;
    }

    void Flush() { text.AppendUnits(units, static_cast<int>(std::exchange(count, 0))); }

private:
    YString& text;
    size_t count = 0;
    char16_t units[64];
};

// Reads one line. `decode` takes a byte and the block, and answers false when the byte ended the line.
template <typename Decode> bool ReadLine(YTextReader& reader, YString& line, Decode decode)
{
    line.Clear();
    UnitBlock block(line);
    bool ended = false;
    for (int byte = 0; !ended && (byte = reader.ReadByte()) >= 0;) {
        ended = !decode(static_cast<uint8_t>(byte), block);
    }
    block.Flush();
    return ended || !line.IsEmpty();
}

// Decodes bytes up to the first zero, each to one unit.
template <typename ToUnit> YString DecodeBytes(const YCharBuffer& bytes, ToUnit toUnit)
{
    YString text;
    text.Reserve(bytes.GetSize() + 1);
    UnitBlock block(text);
    for (int i = 0; i < bytes.GetSize() && bytes.GetBytes()[i] != 0; ++i) {
        block.Add(toUnit(bytes.GetBytes()[i]));
    }
    block.Flush();
    return text;
}

// The codecs without a byte-order mark of their own.
class PlainCodec : public Codec {
public:
    void ReadHeader(YStream&) const final { }
    void WriteHeader(YStream&) const final { }

protected:
    ~PlainCodec() = default;
};

class ASCIICodec final : public PlainCodec {
public:
    YString GetName() const override { return "ascii"; }

    YString Decode(const YCharBuffer& bytes) const override { return DecodeBytes(bytes, Widen); }

    YCharBuffer Encode(const YString& text, bool terminated) const override
    {
        return text.ConvertToChars(terminated);
    }

    bool ReadText(YTextReader& reader, YString& line) const override
    {
        return ReadLine(
            reader, line, [](uint8_t byte, UnitBlock& block) { return block.AddToLine(Widen(byte)); });
    }

    void WriteText(YTextWriter& writer, const YString& text) const override
    {
        for (int i = 0; i < text.GetLength(); ++i) {
            writer.WriteByte(static_cast<uint8_t>(text[i]));
        }
    }

private:
    // With its sign, as all 8-bit text does.
    static char16_t Widen(uint8_t byte) { return static_cast<char16_t>(static_cast<int8_t>(byte)); }
};

// Puts the units of UTF-8 text together, byte by byte. Values are taken as they come: overlong forms and
// encoded surrogates are no error. A broken sequence gives the unit 1 and swallows the byte that broke it.
class UTF8Decoder {
public:
    bool IsInsideSequence() const { return missing > 0; }

    // Hands the units that this byte completes to `take`, and returns its answer.
    template <typename Take> bool Decode(uint8_t byte, Take take)
    {
        if (missing == 0) {
            if (byte < 0x80) {
                return take(byte);
            }
            if ((byte & 0xE0) == 0xC0) {
                Start(1, byte & 0x1F);
            } else if ((byte & 0xF0) == 0xE0) {
                Start(2, byte & 0x0F);
            } else if ((byte & 0xF8) == 0xF0) {
                Start(3, byte & 0x07);
            }
            return true;
        }
        if ((byte & 0xC0) != 0x80) {
            missing = 0;
            return take(u'\1');
        }
        value = value << 6 | (byte & 0x3F);
        if (--missing > 0 || value == kByteOrderMark) {
            return true;
        }
        if (value > 0xFFFF) {
            take(HighSurrogateOf(value));
            return take(LowSurrogateOf(value));
        }
        return take(static_cast<char16_t>(value));
    }

private:
    void Start(int following, uint32_t bits)
    {
        missing = following;
        value = bits;
    }

    int missing = 0;
    uint32_t value = 0;
};

class UTF8Codec final : public PlainCodec {
public:
    YString GetName() const override { return "utf8"; }

    YString Decode(const YCharBuffer& bytes) const override
    {
        YString text;
        text.Reserve(bytes.GetSize() + 1);
        UnitBlock block(text);
        UTF8Decoder decoder;
        for (int i = 0; i < bytes.GetSize(); ++i) {
            const uint8_t byte = bytes.GetBytes()[i];
            if (byte == 0 && !decoder.IsInsideSequence()) {
                break;
            }
            decoder.Decode(byte, [&](char16_t unit) {
                block.Add(unit);
                return true;
            });
        }
        block.Flush();
        return text;
    }

    YCharBuffer Encode(const YString& text, bool terminated) const override
    {
        return EncodeUTF8(text, terminated);
    }

    bool ReadText(YTextReader& reader, YString& line) const override
    {
        return ReadLine(reader, line, [decoder = UTF8Decoder()](uint8_t byte, UnitBlock& block) mutable {
            return decoder.Decode(byte, [&](char16_t unit) { return block.AddToLine(unit); });
        });
    }

    void WriteText(YTextWriter& writer, const YString& text) const override
    {
        YUTF8Encoder encoder;
        uint8_t bytes[YUTF8Encoder::kMaxBytes];
        for (int i = 0; i < text.GetLength(); ++i) {
            const int count = encoder.Encode(text[i], bytes);
            for (int k = 0; k < count; ++k) {
                writer.WriteByte(bytes[k]);
            }
        }
    }
};

// Low byte first, in both directions.
class UTF16Codec final : public Codec {
public:
    YString GetName() const override { return "utf16"; }

    YString Decode(const YCharBuffer& bytes) const override
    {
        YString text;
        text.Reserve(bytes.GetSize() / 2 + 1);
        UnitBlock block(text);
        for (int i = 0; i + 1 < bytes.GetSize(); i += 2) {
            const char16_t unit = Join(bytes.GetBytes()[i], bytes.GetBytes()[i + 1]);
            if (unit == 0) {
                break;
            }
            block.Add(unit);
        }
        block.Flush();
        return text;
    }

    YCharBuffer Encode(const YString& text, bool terminated) const override
    {
        return text.WidenToBuffer(terminated);
    }

    void ReadHeader(YStream& source) const override
    {
        uint8_t mark[2];
        for (uint8_t& byte : mark) {
            if (source.Read(&byte, 1) < 1) {
                ThrowStreamReadError();
            }
        }
        if (Join(mark[0], mark[1]) != kByteOrderMark) {
            throw YException("The text is not in UTF-16 with its low bytes first.");
        }
    }

    void WriteHeader(YStream& target) const override { target.Write("\xFF\xFE", 2); }

    bool ReadText(YTextReader& reader, YString& line) const override
    {
        return ReadLine(reader, line, [low = -1](uint8_t byte, UnitBlock& block) mutable {
            if (low < 0) {
                low = byte;
                return true;
            }
            return block.AddToLine(Join(static_cast<uint8_t>(std::exchange(low, -1)), byte));
        });
    }

    void WriteText(YTextWriter& writer, const YString& text) const override
    {
        for (int i = 0; i < text.GetLength(); ++i) {
            writer.WriteByte(static_cast<uint8_t>(text[i]));
            writer.WriteByte(static_cast<uint8_t>(text[i] >> 8));
        }
    }

private:
    static char16_t Join(uint8_t low, uint8_t high) { return static_cast<char16_t>(high << 8 | low); }
};

// An 8-bit character set. Characters that it lacks are dropped on writing.
class TableCodec final : public PlainCodec {
public:
    explicit constexpr TableCodec(const CodePage& page)
        : page(page)
    {
        for (int i = 0; i < 128; ++i) {
            bytesByUnit[i] = static_cast<uint8_t>(0x80 + i);
        }
        std::sort(bytesByUnit.begin(), bytesByUnit.end(),
            [&](uint8_t a, uint8_t b) { return ToUnit(a) < ToUnit(b); });
    }

    bool HasName(const YString& name) const
    {
        return std::any_of(page.names.begin(), page.names.end(),
            [&](const char* own) { return own && CompareNoCase(own, name) == 0; });
    }

    YString GetName() const override { return page.names[0]; }

    YString Decode(const YCharBuffer& bytes) const override
    {
        return DecodeBytes(bytes, [this](uint8_t byte) { return ToUnit(byte); });
    }

    YCharBuffer Encode(const YString& text, bool terminated) const override
    {
        YCharBuffer buffer;
        buffer.Resize(text.GetLength() + 1);
        uint8_t* const bytes = buffer.MakeWritable();
        int count = 0;
        for (int i = 0; i < text.GetLength(); ++i) {
            if (const int byte = ToByte(text[i]); byte >= 0) {
                bytes[count++] = static_cast<uint8_t>(byte);
            }
        }
        bytes[count] = 0;
        buffer.Resize(count + terminated);
        return buffer;
    }

    bool ReadText(YTextReader& reader, YString& line) const override
    {
        return ReadLine(
            reader, line, [this](uint8_t byte, UnitBlock& block) { return block.AddToLine(ToUnit(byte)); });
    }

    void WriteText(YTextWriter& writer, const YString& text) const override
    {
        for (int i = 0; i < text.GetLength(); ++i) {
            if (const int byte = ToByte(text[i]); byte >= 0) {
                writer.WriteByte(static_cast<uint8_t>(byte));
            }
        }
    }

private:
    constexpr char16_t ToUnit(uint8_t byte) const { return byte < 0x80 ? byte : page.units[byte - 0x80]; }

    int ToByte(char16_t unit) const // -1 when the set lacks it
    {
        if (unit < 0x80) {
            return unit;
        }
        const int found = FindInSorted(0, 127, [&](int index) { return ToUnit(bytesByUnit[index]) - unit; });
        return found < 0 ? -1 : bytesByUnit[found];
    }

    const CodePage& page;
    std::array<uint8_t, 128> bytesByUnit{}; // those from 0x80 on, in the order of their units
};

template <size_t... kIndexes> constexpr auto CodecsFor(std::index_sequence<kIndexes...>)
{
    return std::array{TableCodec(kCodePages[kIndexes])...};
}

constinit const ASCIICodec kASCII;
constinit const UTF8Codec kUTF8;
constinit const UTF16Codec kUTF16;
constinit const auto kTableCodecs = CodecsFor(std::make_index_sequence<kCodePages.size()>());

} // namespace

void Codec::WriteLine(YTextWriter& writer, const YString& text) const
{
    WriteText(writer, text);
    WriteText(writer, "\n");
}

const Codec& GetCodec(const YString& name)
{
    const auto isNamed = [&](const char* own) { return CompareNoCase(own, name) == 0; };
    if (name.IsEmpty() || isNamed("ascii") || isNamed("us-ascii")) {
        return kASCII;
    }
    if (isNamed("utf-8") || isNamed("utf8")) {
        return kUTF8;
    }
    if (isNamed("utf-16") || isNamed("utf16")) {
        return kUTF16;
    }
    for (const TableCodec& codec : kTableCodecs) {
        if (codec.HasName(name)) {
            return codec;
        }
    }
    throw YException(FormatText("No codec found for encoding {0}.", name));
}

} // namespace YEncoding
