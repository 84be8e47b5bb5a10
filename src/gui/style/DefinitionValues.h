#pragma once

#include "core/YColor.h"
#include "core/text/YString.h"
#include "gfx/YVector2DT.h"

#include <array>

class YBitmap;
class YResourceArchive;
class YXMLItem;

// The values that a style definition holds. A missing attribute gives the default, an empty one 0.

// What the user chooses; it stands in the definition's root.
using YMainColors = std::array<YColor, 4>;
using YZoom = YVector2DT<double>;

// A definition is a file from outside: its numbers are kept so small that nothing computed from them
// overflows.
inline constexpr int32_t kLargestStyleNumber = 32767;

int32_t ReadInteger(const YXMLItem& element, const YString& name, int32_t defaultValue = 0);
int32_t ReadRequiredInteger(const YXMLItem& element, const YString& name);
YSize ReadPair(const YXMLItem& element, const YString& name, YSize defaultValue = {});
uint8_t ReadByte(const YXMLItem& element, const YString& name, uint8_t defaultValue = 0); // the low 8 bits
double ReadReal(const YXMLItem& element, const YString& name, double defaultValue);
float ReadFloat(const YXMLItem& element, const YString& name, float defaultValue);
YColor ReadColor(const YXMLItem& element, const YString& name, YColor defaultValue);

YString GetMainColorName(size_t index);
YZoom ReadZoom(const YXMLItem& element); // a factor outside 0.5 to 4 counts as 1
void WriteZoom(YXMLItem& element, YZoom zoom);
int32_t Zoomed(int32_t length, double factor);

// A picture that the definition lacks is one transparent pixel. One that is damaged throws.
void LoadStyleBitmap(YBitmap& bitmap, YResourceArchive& definition, const YString& id);
