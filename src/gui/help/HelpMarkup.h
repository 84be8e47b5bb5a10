#pragma once

#include "core/text/YString.h"

// Help texts are rich text with nine more tags: name, shortcut, shortcutnop, control, value, reference,
// symbol, example and range.

YString DefineHelpTags(); // the markup that makes them known to a rich text
bool IsHelpMarkupTag(const YString& name); // one of those, or one of rich text itself

// Makes a text from outside fit for a web page: the known tags lose their attributes, and any other "<"
// becomes a reference. Only kIconTagStart stays as it is, so the caller must replace each up to the next ">".
YString RestrictToHelpMarkup(const YString& text);
inline constexpr const char* kIconTagStart = "<img icon";

// The nine tags and three colours become spans of their class, paragraphs line breaks, and large fonts
// headings. Tags with attributes and all else stay.
void ConvertDORUToXHTML(YString& text);
