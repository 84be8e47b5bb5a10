#pragma once

#include "core/text/YString.h"

class YStream;

// The rest of a stream, or all of it, as UTF-8 text. Zero bytes become line feeds; other control characters
// than tabs and line feeds vanish.
YString ReadStreamText(YStream& stream, bool fromStart);
