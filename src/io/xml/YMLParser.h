#pragma once

#include "core/text/YString.h"

#include <string_view>

class YAttributeList;
class YTextReader;

namespace YEncoding {
class Codec;
}

// The characters that documents write as references: an ampersand, the name and a semicolon.
struct YEntity {
    char16_t unit;
    const char* name;
};
inline constexpr YEntity kEntities[] = {
    {u'&', "amp"}, {u'<', "lt"}, {u'>', "gt"}, {u'\'', "apos"}, {u'"', "quot"}, {u'\n', "#10"}};

// Where a parse stands in its input: the lines of a reader, or one text in memory.
class YMLParserState {
public:
    explicit YMLParserState(const YString& text);
    YMLParserState(YTextReader& reader, const YEncoding::Codec& codec);

    // Governs the lines after the current one; a text in memory has none to change.
    void SetEncoding(const YString& encoding);

    // Whether a reading operation needed more input and found none.
    bool IsEnd() const { return end; }

    char16_t PeekNonBlank(); // 0 at the end
    char16_t ReadNonBlank();
    char16_t ReadSpecialChar(); // 0 before any other character
    YString ReadToken(); // up to a blank or a special character; one that stands first is given but not read

    // The words up to the delimiter, parted by single blanks.
    YString ReadText(char16_t delimiter);
    YString ReadUntilText(std::u16string_view delimiter);

    // Everything up to the delimiter; lines are joined with nothing between them.
    YString ReadUntilChar(char16_t delimiter);

private:
    bool Refill();
    bool SkipBlanks();
    std::u16string_view GetRest() const;

    YTextReader* reader = nullptr;
    const YEncoding::Codec* codec = nullptr;
    YString line;
    const char16_t* units = nullptr;
    int32_t length = 0;
    int32_t position = 0;
    bool end = false;
};

// Reads XML documents and the markup of rich texts, which look alike: values may stand without quotes, blanks
// are joined, elements may stay open.
class YMLParser {
public:
    // True when the input held any markup.
    bool Parse(YMLParserState& state);

protected:
    ~YMLParser() = default;

    // Both answer true to end the parse. An element without content is reported twice, opening and closing,
    // the second time with the attributes that the first call left in the list.
    virtual bool OnElement(const YString& name, YAttributeList& attributes, bool closing) = 0;
    virtual bool OnText(YString text) = 0;
    virtual void OnAttribute() { } // for each one, before its element is complete

private:
    bool ParseMarkup(YMLParserState& state);
    bool ParseClosingElement(YMLParserState& state);
    bool ParseDeclaration(YMLParserState& state);
    bool ParseElement(YMLParserState& state);
};
