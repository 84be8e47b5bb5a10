/*
 * Turns XML or rich-text markup into calls of OnText, OnAttribute and OnElement, without building
 * a tree or checking that elements nest. Parse alternates between the text up to the next opening
 * bracket and the markup behind it. Both draw on one YMLParserState, which holds the current line
 * and the position in it and fetches the next line when that one is used up, so an element may
 * stretch over several lines. Malformed markup throws, while running out of input in a text is the
 * normal end.
 */
#include "io/xml/YMLParser.h"

#include "core/YStream.h"
#include "core/text/NumberText.h"
#include "core/text/Surrogates.h"
#include "core/text/TextComparison.h"
#include "core/text/YEncoding.h"
#include "io/xml/YXMLItem.h"

#include <algorithm>
#include <cstring>
#include <functional>
#include <span>
#include <utility>

static constexpr char kNoDelimiter[] = "No ending delimiter found.";

// The question mark and the apostrophe are not among them. So a declaration's name keeps its
// question mark, as in "?xml", by which ParseElement tells it from an element, and ReadValue has
// to treat the apostrophe by itself.
static bool IsSpecial(char16_t unit)
{
    switch (unit) {
    case u'<':
    case u'>':
    case u'"':
    case u'/':
    case u'!':
    case u'=': return true;
    default: return false;
    }
}

static bool IsBlank(char16_t unit) { return unit <= u' '; }

YMLParserState::YMLParserState(const YString& text)
    : line(text)
{
    if (line.GetLiteral()) {
        line.Reserve(line.GetLength() + 1);
    }
    units = line.GetUnits();
    length = line.GetLength();
}

YMLParserState::YMLParserState(YTextReader& reader, const YEncoding::Codec& codec)
    : reader(&reader)
    , codec(&codec)
{
}

void YMLParserState::SetEncoding(const YString& encoding)
{
    if (reader) {
        codec = &YEncoding::GetCodec(encoding);
    }
}

char16_t YMLParserState::PeekNonBlank()
{
    SkipBlanks();
    return end ? u'\0' : units[position];
}

char16_t YMLParserState::ReadNonBlank()
{
    const char16_t unit = PeekNonBlank();
    position += end ? 0 : 1;
    return unit;
}

char16_t YMLParserState::ReadSpecialChar() { return IsSpecial(PeekNonBlank()) ? units[position++] : u'\0'; }

// A special character comes back as a token of its own but stays unread, so that a following
// ReadSpecialChar can still take it. An empty token therefore means the end of the input.
YString YMLParserState::ReadToken()
{
    const char16_t first = PeekNonBlank();
    if (end || IsSpecial(first)) {
        return end ? YString() : YString(first);
    }
    const std::u16string_view rest = GetRest();
    const auto tokenEnd = std::find_if(
        rest.begin(), rest.end(), [](char16_t unit) { return IsBlank(unit) || IsSpecial(unit); });
    const auto count = static_cast<int32_t>(tokenEnd - rest.begin());
    position += count;
    return YString::CopyFromUnits(rest.data(), count);
}

// At the end of the input this returns what it has, where the two methods below throw for a
// missing delimiter. Blanks at either edge shrink to one instead of vanishing: "  a  b " before
// the delimiter gives " a b ".
YString YMLParserState::ReadText(char16_t delimiter)
{
    YString text;
    for (;;) {
        const bool blankBefore = SkipBlanks();
        if (end) {
            break;
        }
        const std::u16string_view rest = GetRest();
        // The second condition stands for a line's end, which SkipBlanks does not report: "a" and
        // "b" on two lines become "a b". Directly before the delimiter no blank is added for it.
        if (blankBefore || (!text.IsEmpty() && rest[0] != delimiter)) {
            text.Append(u' ');
        }
        const auto wordEnd = std::find_if(
            rest.begin(), rest.end(), [=](char16_t unit) { return IsBlank(unit) || unit == delimiter; });
        const auto count = static_cast<int32_t>(wordEnd - rest.begin());
        text.AppendUnits(rest.data(), count);
        position += count;
        if (wordEnd != rest.end() && *wordEnd == delimiter) {
            ++position;
            break;
        }
    }
    return text;
}

// A delimiter is found only within one line. Nothing left at the start gives an empty text, but
// once there is input, a missing delimiter throws.
YString YMLParserState::ReadUntilText(std::u16string_view delimiter)
{
    YString text;
    if (position == length && !Refill()) {
        return text;
    }
    for (;;) {
        SkipBlanks();
        if (end) {
            ThrowInvalidContents(kNoDelimiter);
        }
        const std::u16string_view rest = GetRest();
        size_t count = 0;
        while (count < rest.size() && !IsBlank(rest[count]) && !rest.substr(count).starts_with(delimiter)) {
            ++count;
        }
        if (!text.IsEmpty()) {
            text.Append(u' ');
        }
        text.AppendUnits(rest.data(), static_cast<int>(count));
        position += static_cast<int32_t>(count);
        if (rest.substr(count).starts_with(delimiter)) {
            position += static_cast<int32_t>(delimiter.size());
            return text;
        }
    }
}

YString YMLParserState::ReadUntilChar(char16_t delimiter)
{
    YString text;
    if (position == length && !Refill()) {
        return text;
    }
    for (;;) {
        const std::u16string_view rest = GetRest();
        const size_t count = std::min(rest.find(delimiter), rest.size());
        text.AppendUnits(rest.data(), static_cast<int>(count));
        position += static_cast<int32_t>(count);
        if (count < rest.size()) {
            ++position;
            return text;
        }
        if (!Refill()) {
            ThrowInvalidContents(kNoDelimiter);
        }
    }
}

// Overwrites line, so views from GetRest are void after it. An empty line counts as success with
// position equal to length, and callers must therefore loop until they find units or the end.
bool YMLParserState::Refill()
{
    if (!reader || !codec->ReadText(*reader, line)) {
        end = true;
        return false;
    }
    units = line.GetUnits();
    length = line.GetLength();
    position = 0;
    return true;
}

// Whether there were any; a line's end is none.
bool YMLParserState::SkipBlanks()
{
    bool skipped = false;
    for (;;) {
        if (position == length) {
            if (!Refill()) {
                return skipped;
            }
        } else if (IsBlank(units[position])) {
            ++position;
            skipped = true;
        } else {
            return skipped;
        }
    }
}

std::u16string_view YMLParserState::GetRest() const
{
    return {units + position, static_cast<size_t>(length - position)};
}

// A character that a text may name by its number.
static bool IsTextCharacter(uint32_t character)
{
    return character == '\t' || character == '\n' || character == '\r'
        || (character >= ' ' && character < 0xD800) || (character >= 0xE000 && character < 0xFFFE)
        || (character >= 0x10000 && character <= 0x10FFFF);
}

struct Reference {
    uint32_t character = 0;
    int length = 0; // 0 when there is none
};

// Such as "&#233;" or "&#xE9;".
static Reference FindNumber(const YString& text, int ampersand)
{
    constexpr int kMostDigits = 10;
    const auto unitAt = [&](int index) { return index < text.GetLength() ? text[index] : u'\0'; };
    if (unitAt(ampersand + 1) != u'#') {
        return {};
    }
    const bool isHex = unitAt(ampersand + 2) == u'x';
    const int digits = ampersand + (isHex ? 3 : 2);
    int used = 0;
    const auto character = static_cast<uint32_t>(
        StringToLimitedInteger(text.SubString(digits, kMostDigits), 0, INT32_MAX, isHex ? 16 : 10, &used));
    const int end = digits + used;
    return unitAt(end) == u';' && IsTextCharacter(character) ? Reference{character, end + 1 - ampersand}
                                                             : Reference{};
}

// Of a name, any unit may stand in place of the semicolon.
static Reference FindReference(const YString& text, int ampersand)
{
    // Numbers go first because the table holds "#10": with names first, "&#100;" would match it
    // and become a line feed followed by a semicolon.
    if (const Reference number = FindNumber(text, ampersand); number.length > 0) {
        return number;
    }
    const int name = ampersand + 1;
    for (const YEntity& entity : kEntities) {
        const auto length = static_cast<int>(std::strlen(entity.name));
        if (text.GetLength() - name >= length && CompareNoCase(text, name, entity.name, 0, length) == 0) {
            // Counts the ampersand, the name and the unit behind it, but no more than the text
            // has: "&amp;" takes 5 units, "&amp" at the end takes 4.
            return {entity.unit, std::min(length + 2, text.GetLength() - ampersand)};
        }
    }
    return {};
}

// Decoded characters never begin a new reference, and an ampersand that begins none stays.
static YString DecodeEntities(const YString& text)
{
    int ampersand = text.Find(u'&');
    if (ampersand < 0) {
        return text;
    }
    YString decoded;
    int copied = 0;
    for (; ampersand >= 0; ampersand = text.Find(u'&', ampersand)) {
        const Reference reference = FindReference(text, ampersand);
        if (reference.length == 0) {
            ++ampersand;
            continue;
        }
        decoded.AppendUnits(text.GetUnits() + copied, ampersand - copied);
        if (reference.character > 0xFFFF) {
            decoded.Append(HighSurrogateOf(reference.character));
            decoded.Append(LowSurrogateOf(reference.character));
        } else {
            decoded.Append(static_cast<char16_t>(reference.character));
        }
        copied = ampersand += reference.length;
    }
    return decoded.AppendUnits(text.GetUnits() + copied, text.GetLength() - copied);
}

// Of equal names the later one comes first. Documents mostly hold their attributes in order.
static void SortAsRead(YAttributeList& attributes)
{
    const auto isBefore = [](const YAttribute* a, const YAttribute* b) {
        return CompareNoCase(a->name, b->name) < 0;
    };
    const std::span all(attributes.GetItems(), attributes.GetCount());
    // Looks for neighbours that are not strictly ascending, which covers equal names too; a list
    // without such a pair is left alone. Otherwise, reversing before the stable sort puts later
    // duplicates in front: b=1, a=2, a=3 becomes a=3, a=2, b=1.
    if (std::ranges::adjacent_find(all, std::not_fn(isBefore)) != all.end()) {
        std::ranges::reverse(all);
        std::ranges::stable_sort(all, isBefore);
    }
}

// The result tells whether an earlier round got through some markup, so a text that ends the parse
// at once gives false. A final text is still reported, as the end is looked at after OnText.
bool YMLParser::Parse(YMLParserState& state)
{
    for (bool found = false;; found = true) {
        YString text = DecodeEntities(state.ReadText(u'<'));
        if ((!text.IsEmpty() && OnText(std::move(text))) || state.IsEnd()) {
            return found;
        }
        if (ParseMarkup(state)) {
            return true;
        }
    }
}

bool YMLParser::ParseMarkup(YMLParserState& state)
{
    switch (state.ReadSpecialChar()) {
    case u'\0': return ParseElement(state);
    case u'/': return ParseClosingElement(state);
    case u'!': return ParseDeclaration(state);
    default: return false;
    }
}

bool YMLParser::ParseClosingElement(YMLParserState& state)
{
    const YString name = state.ReadToken();
    if (state.ReadSpecialChar() != u'>') {
        ThrowInvalidContents("Invalid closing element syntax.");
    }
    YAttributeList none;
    return OnElement(name, none, true);
}

// Comments, sections and document types.
bool YMLParser::ParseDeclaration(YMLParserState& state)
{
    switch (state.ReadNonBlank()) {
    case u'-': state.ReadUntilText(u"-->"); break;
    case u'[': {
        const YString keyword = state.ReadText(u'[');
        // A section's content is taken without DecodeEntities, so references in it stay as
        // written; its blanks are joined all the same. Sections with another keyword are read
        // over.
        const YString content = TrimmedCopy(state.ReadUntilText(u"]]>"));
        if (CompareNoCase(keyword, "CDATA") == 0 && !content.IsEmpty()) {
            OnText(content);
        }
        break;
    }
    default: state.ReadUntilChar(u'>');
    }
    return false;
}

static YString ReadValue(YMLParserState& state)
{
    const char16_t first = state.PeekNonBlank();
    if (first == u'"' || first == u'\'') {
        // ReadNonBlank, because the apostrophe is not special and ReadSpecialChar would leave it
        // unread.
        state.ReadNonBlank();
        return state.ReadUntilChar(first);
    }
    state.ReadSpecialChar();
    // Without quotes the value ends at a blank or a special character: in size=12/ the value is 12
    // and the slash is left for ParseElement.
    return state.ReadToken();
}

bool YMLParser::ParseElement(YMLParserState& state)
{
    const YString name = state.ReadToken();
    if (name.IsEmpty()) {
        ThrowInvalidContents("No element name found.");
    }

    YAttributeList attributes;
    bool isEmpty = false, closing = false;
    for (;;) {
        const char16_t next = state.PeekNonBlank();
        if (next == u'>') {
            state.ReadSpecialChar();
            break;
        }
        if (next == u'/') {
            state.ReadSpecialChar();
            if (state.ReadSpecialChar() != u'>') {
                ThrowInvalidContents("Invalid element finishing sequence.");
            }
            isEmpty = closing = true;
            break;
        }
        if (IsSpecial(next)) {
            ThrowInvalidContents("Special character found where attribute expected.");
        }

        const YString attribute = state.ReadToken();
        if (attribute.GetLength() == 1 && attribute[0] == u'?') {
            if (state.ReadSpecialChar() != u'>') {
                ThrowInvalidContents("Invalid special element sequence.");
            }
            closing = true;
            break;
        }
        if (state.ReadSpecialChar() != u'=') {
            ThrowInvalidContents("Invalid character found where attribute expected.");
        }
        // Called before the value is read and stored, so that an override that counts can throw
        // before more memory is taken.
        OnAttribute();
        attributes.Add(std::make_unique<YAttribute>(YAttribute{attribute, DecodeEntities(ReadValue(state))}));
    }
    SortAsRead(attributes);

    // Both calls get the same list; when the first answers true, the closing one is left out.
    if (isEmpty && OnElement(name, attributes, false)) {
        return true;
    }
    if (name[0] == u'?') {
        const int32_t encoding = attributes.FindAttributeIndex("encoding");
        if (encoding >= 0) {
            state.SetEncoding(attributes[encoding]->value);
        }
        return false;
    }
    return OnElement(name, attributes, closing);
}
