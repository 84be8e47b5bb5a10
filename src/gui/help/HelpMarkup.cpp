/*
 * Turns help markup into two other forms: tag definitions that a rich text reads, and spans, line
 * breaks and headings for a web page. One table of names drives the definitions, the test for a
 * known tag and the conversion to spans, so a tag added there reaches all three. Text from outside
 * has to be restricted before it is converted, because the conversion finds only tags without
 * attributes.
 */
#include "gui/help/HelpMarkup.h"

#include "core/text/TextComparison.h"
#include "core/text/YFormatter.h"
#include "gui/richtext/YDORUParser.h"

namespace {

struct HelpTag {
    const char* name;
    const char* standsFor;
};

// The name also becomes the class of a span on the web page, so renaming a tag renames its class
// too.
constexpr HelpTag kHelpTags[] = {{"name", "<b><cred>"}, {"shortcut", "<p><cgreen>"},
    {"shortcutnop", "<cgreen>"}, {"control", "<cgreen>"}, {"value", "<cgreen>"}, {"reference", "<cred><i>"},
    {"symbol", "<cgreen>"}, {"example", "<i>"}, {"range", "<cgreen>"}};

// What stands between "<" and ">" without its attributes; nothing unless it is a known tag.
std::optional<YString> StripAttributes(const YString& tag)
{
    const int length = tag.GetLength();
    const int start = length > 0 && tag[0] == u'/' ? 1 : 0;
    int end = start;
    while (end < length && tag[end] > u' ' && tag[end] != u'/') {
        ++end;
    }
    if (!IsHelpMarkupTag(tag.SubString(start, end - start))) {
        return std::nullopt;
    }
    // A slash at the end survives while the attributes before it go: from "name x=1 /" comes
    // "name/", and "/name" stays as it is.
    return tag.SubString(0, end) + (tag[length - 1] == u'/' ? "/" : "");
}

// One piece of a text: from behind a "<" up to the next one.
YString RestrictPiece(const YString& piece)
{
    const YString whole = "<" + piece;
    if (whole.FindNoCase(kIconTagStart) == 0) {
        return whole;
    }
    const int end = piece.Find(u'>');
    const std::optional<YString> tag = end < 0 ? std::nullopt : StripAttributes(piece.SubString(0, end));
    // The bracket that closes the tag and the text behind it are copied unchanged. A piece such as
    // "3 dB" has no closing bracket, so only its opening one is escaped.
    return tag ? "<" + *tag + piece.SubString(end, piece.GetLength() - end) : "&lt;" + piece;
}

void ReplaceElement(YString& text, const char* tag, const YString& opening, const YString& closing)
{
    text.ReplaceNoCase(FormatText("<{0}>", tag), opening);
    text.ReplaceNoCase(FormatText("</{0}>", tag), closing);
}

void ReplaceBySpan(YString& text, const char* tag)
{
    ReplaceElement(text, tag, FormatText("<span class=\"{0}\">", tag), "</span>");
}

} // namespace

YString DefineHelpTags()
{
    YString markup;
    for (const HelpTag& tag : kHelpTags) {
        markup.Append(FormatText("<tagset name=\"{0}\">{1}</tagset>", tag.name, tag.standsFor));
    }
    return markup;
}

bool IsHelpMarkupTag(const YString& name)
{
    return YDORUParser::IsBuiltInTag(name) || std::ranges::any_of(kHelpTags, [&](const HelpTag& tag) {
        return CompareNoCase(name, tag.name) == 0;
    });
}

YString RestrictToHelpMarkup(const YString& text)
{
    const auto findNextTag = [&](int start) {
        const int found = text.Find(u'<', start);
        return found < 0 ? text.GetLength() : found;
    };
    // The text before the first bracket needs no check. Without a bracket this is the whole text,
    // and the loop does not run.
    int end = findNextTag(0);
    YString restricted = text.SubString(0, end);
    while (end < text.GetLength()) {
        const int start = end + 1;
        end = findNextTag(start);
        restricted.Append(RestrictPiece(text.SubString(start, end - start)));
    }
    return restricted;
}

void ConvertDORUToXHTML(YString& text)
{
    for (const HelpTag& tag : kHelpTags) {
        ReplaceBySpan(text, tag.name);
    }
    for (const char* color : {"cred", "cblue", "cgreen"}) {
        ReplaceBySpan(text, color);
    }
    // The end tag is dropped because a line break has none. The spans made above are not matched
    // here, since their opening tags carry an attribute.
    ReplaceElement(text, "p", "<br />", "");
    ReplaceElement(text, "l1", "<h2>", "</h2>");
    ReplaceElement(text, "l2", "<h1>", "</h1>");
    ReplaceElement(text, "l3", "<h1>", "</h1>");
}
