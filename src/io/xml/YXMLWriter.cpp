/*
 * Turns an item tree into XML text and hands it to a stream through a codec. WriteDocument puts
 * the declaration first and then lets WriteElement call itself for each sub-item. Every piece
 * passes through Append into one run of UTF-16 units, which EncodeRun gives to the codec when it
 * is full and once more at the end. The writer keeps only a reference to the codec, which must
 * therefore outlive it.
 */
#include "io/xml/YXMLWriter.h"

#include "core/text/Surrogates.h"
#include "core/text/Translation.h"
#include "io/xml/YMLParser.h"
#include "io/xml/YXMLItem.h"

#include <algorithm>

static constexpr int32_t kDeepestIndentation = 32;
static constexpr int32_t kLineLength = 60;

// One bit for each unit that needs an entity, so that plain characters pass with a single test. It
// works only for units below 64; a larger one in the table would not compile, as the shift is then
// no constant expression.
static constexpr uint64_t kEscapedUnits = [] {
    uint64_t units = 0;
    for (const YEntity& entity : kEntities) {
        units |= uint64_t{1} << entity.unit;
    }
    return units;
}();

YXMLWriter::YXMLWriter(YStream& target, const YEncoding::Codec& codec, YXMLForm form)
    : codec(codec)
    , form(form)
    , writer(target, 1024)
{
}

void YXMLWriter::WriteDocument(const YXMLItem& root, const YString& encoding)
{
    // The encoding is only named here, while the codec makes the bytes, so the caller must pass
    // two that match.
    Append("<?xml version=\"1.0\" encoding=\"");
    Append(encoding);
    Append("\"?>\n");
    WriteElement(root, 0);
    // The last units are still in the run and must reach the writer before it is flushed.
    EncodeRun();
    writer.Flush();
}

void YXMLWriter::WriteElement(const YXMLItem& item, int32_t level)
{
    const YString& name = item.GetName();
    if (name.IsEmpty()) {
        // What stands before the nameless element still reaches the target.
        EncodeRun();
        writer.Flush();
        throw TranslatedError(YErrorKind::General, "XML entity cannot have empty name.");
    }

    const bool indented = form == YXMLForm::Indented;
    // Only the indentation is capped, not the nesting: an element at level 40 gets 32 tabs.
    const int32_t tabs = indented ? std::min(level, kDeepestIndentation) : 0;
    AppendTabs(tabs);
    Append(u'<');
    Append(name);
    for (const YAttribute* attribute : item.GetAttributes()) {
        Append(u' ');
        Append(attribute->name);
        Append("=\"");
        AppendEscaped(attribute->value);
        Append(u'"');
    }

    const YString& text = item.GetText();
    if (text.IsEmpty() && item.GetSubItems().IsEmpty()) {
        Append("/>");
    } else {
        Append(u'>');
        if (!indented) {
            AppendEscaped(text);
        } else {
            Append(u'\n');
            if (!text.IsEmpty()) {
                WriteWrappedText(text, tabs + 1);
            }
        }
        for (const YXMLItem* subItem : item.GetSubItems()) {
            WriteElement(*subItem, level + 1);
        }
        AppendTabs(tabs);
        Append("</");
        Append(name);
        Append(u'>');
    }
    // In the compact form only the root and its direct sub-items end a line.
    if (indented || level <= 1) {
        Append(u'\n');
    }
}

// Lines end at the first blank behind kLineLength characters, which is dropped.
void YXMLWriter::WriteWrappedText(const YString& text, int32_t tabs)
{
    AppendTabs(tabs);
    // The position in the whole output, which EncodeRun leaves unchanged because it moves units
    // from one summand to the other.
    int64_t lineStart = encoded + filled;
    for (int32_t i = 0; i < text.GetLength();) {
        // Counted as written, entities in full: a blank behind 59 units stays, one behind 60 ends
        // the line. Longer words are not cut, and a dropped blank at the end of the text starts no
        // empty line.
        if (text[i] != u' ' || encoded + filled - lineStart < kLineLength) {
            i = AppendEscapedCharacter(text, i);
        } else if (++i < text.GetLength()) {
            Append(u'\n');
            AppendTabs(tabs);
            lineStart = encoded + filled;
        }
    }
    Append(u'\n');
}

// Names may have half a pair, which would take the next character with it in the codec.
void YXMLWriter::Append(const YString& text)
{
    constexpr char16_t kUnknownCharacter = 0xFFFD;

    for (int32_t i = 0; i < text.GetLength(); ++i) {
        Append(IsHalfPair(text, i) ? kUnknownCharacter : text[i]);
    }
}

void YXMLWriter::AppendTabs(int32_t count)
{
    for (int32_t i = 0; i < count; ++i) {
        Append(u'\t');
    }
}

void YXMLWriter::AppendEscaped(const YString& text)
{
    for (int32_t i = 0; i < text.GetLength();) {
        i = AppendEscapedCharacter(text, i);
    }
}

int32_t YXMLWriter::AppendEscapedCharacter(const YString& text, int32_t index)
{
    const char16_t unit = text[index];
    // The bound keeps the shift valid, and a set bit guarantees that the search below finds its
    // entity.
    if (unit < 64 && ((kEscapedUnits >> unit) & 1) != 0) {
        const YEntity* entity = kEntities;
        while (entity->unit != unit) {
            ++entity;
        }
        Append(u'&');
        Append(entity->name);
        Append(u';');
    } else if (IsHighSurrogate(unit)) {
        // Half a pair is left out: the codec would take the next character with it, be it the closing quote.
        if (index + 1 < text.GetLength() && IsLowSurrogate(text[index + 1])) {
            Append(unit);
            Append(text[index + 1]);
            return index + 2;
        }
    } else {
        Append(unit);
    }
    return index + 1;
}

void YXMLWriter::EncodeRun()
{
    // Both halves of a pair must reach the codec in one text.
    const int32_t count = filled > 0 && IsHighSurrogate(run[filled - 1]) ? filled - 1 : filled;
    codec.WriteText(writer, YString::CopyFromUnits(run, count));
    // If 1024 units end in a high surrogate, 1023 go out and the last one moves to the front,
    // where Append puts its other half beside it.
    std::copy(run + count, run + filled, run);
    encoded += count;
    filled -= count;
}
