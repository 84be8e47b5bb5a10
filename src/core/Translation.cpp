#include "core/Translation.h"

YString TranslateText(const YString& text, const YString&) { return text; }
