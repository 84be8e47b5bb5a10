#pragma once

#include "io/xml/YXMLItem.h"

// Settings on the clipboard: those of the whole plug-in, or those of one band's effect. Both lie there in the
// same format, and what they hold tells them apart.
enum class YCopiedSettings { OfPlugin, OfBand };

void CopySettings(const YXMLItem& settings);

// False when there are none. Throws when they are of the other kind.
bool ReadCopiedSettings(YCopiedSettings wanted, YXMLItem& settings);
