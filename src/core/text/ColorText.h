#pragma once

#include "core/YColor.h"
#include "core/text/YString.h"

#include <optional>

// Colours as settings and styles hold them: hexadecimal digits of red, green, blue and alpha.

YString ColorToHexText(YColor color);
YColor ColorFromHexText(const YString& text); // opaque without the digits of alpha

// What a user typed: these digits alone, perhaps behind a "#".
std::optional<YColor> ReadEnteredColor(const YString& text);
