#include "io/xml/YMLParser.h"

#include "core/YStream.h"
#include "core/text/TextComparison.h"
#include "core/text/YEncoding.h"
#include "io/xml/YXMLItem.h"

#include <algorithm>
#include <cstring>
#include <functional>
#include <span>

static constexpr char kNoDelimiter[] = "No ending delimiter found.";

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

YString YMLParserState::ReadText(char16_t delimiter)
{
    collected.clear();
    for (;;) {
        const bool blankBefore = SkipBlanks();
        if (end) {
            break;
        }
        const std::u16string_view rest = GetRest();
        if (blankBefore || (!collected.empty() && rest[0] != delimiter)) {
            collected += u' ';
        }
        const auto wordEnd = std::find_if(
            rest.begin(), rest.end(), [=](char16_t unit) { return IsBlank(unit) || unit == delimiter; });
        collected.append(rest.begin(), wordEnd);
        position += static_cast<int32_t>(wordEnd - rest.begin());
        if (wordEnd != rest.end() && *wordEnd == delimiter) {
            ++position;
            break;
        }
    }
    return YString::CopyFromUnits(collected.data(), static_cast<int>(collected.size()));
}

YString YMLParserState::ReadUntilText(std::u16string_view delimiter)
{
    collected.clear();
    if (position == length && !Refill()) {
        return {};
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
        if (!collected.empty()) {
            collected += u' ';
        }
        collected += rest.substr(0, count);
        position += static_cast<int32_t>(count);
        if (rest.substr(count).starts_with(delimiter)) {
            position += static_cast<int32_t>(delimiter.size());
            return YString::CopyFromUnits(collected.data(), static_cast<int>(collected.size()));
        }
    }
}

YString YMLParserState::ReadUntilChar(char16_t delimiter)
{
    collected.clear();
    if (position == length && !Refill()) {
        return {};
    }
    for (;;) {
        const std::u16string_view rest = GetRest();
        const size_t count = std::min(rest.find(delimiter), rest.size());
        collected += rest.substr(0, count);
        position += static_cast<int32_t>(count);
        if (count < rest.size()) {
            ++position;
            return YString::CopyFromUnits(collected.data(), static_cast<int>(collected.size()));
        }
        if (!Refill()) {
            ThrowInvalidContents(kNoDelimiter);
        }
    }
}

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

// Decoded characters never begin a new reference, and an ampersand without a known name stays.
static YString DecodeEntities(const YString& text)
{
    int ampersand = text.Find(u'&');
    if (ampersand < 0) {
        return text;
    }
    YString decoded;
    int copied = 0;
    for (; ampersand >= 0; ampersand = text.Find(u'&', ampersand)) {
        const int name = ampersand + 1;
        const auto entity =
            std::find_if(std::begin(kEntities), std::end(kEntities), [&](const YEntity& candidate) {
                const auto nameLength = static_cast<int>(std::strlen(candidate.name));
                return text.GetLength() - name >= nameLength
                    && CompareNoCase(text, name, candidate.name, 0, nameLength) == 0;
            });
        if (entity == std::end(kEntities)) {
            ++ampersand;
            continue;
        }
        decoded.AppendUnits(text.GetUnits() + copied, ampersand - copied);
        decoded.Append(entity->unit);
        copied = std::min(name + static_cast<int>(std::strlen(entity->name)) + 1, text.GetLength());
        ampersand = copied;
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
    if (std::ranges::adjacent_find(all, std::not_fn(isBefore)) != all.end()) {
        std::ranges::reverse(all);
        std::ranges::stable_sort(all, isBefore);
    }
}

bool YMLParser::Parse(YMLParserState& state)
{
    for (bool found = false;; found = true) {
        const YString text = DecodeEntities(state.ReadText(u'<'));
        if ((!text.IsEmpty() && OnText(text)) || state.IsEnd()) {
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
        const YString value = state.ReadSpecialChar() == u'"' ? state.ReadUntilChar(u'"') : state.ReadToken();
        OnAttribute();
        attributes.Add(std::make_unique<YAttribute>(YAttribute{attribute, DecodeEntities(value)}));
    }
    SortAsRead(attributes);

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
