#pragma once

#include "core/YColor.h"
#include "gfx/YVector2DT.h"
#include "values/YContentData.h"

#include <span>

class YControl;
class YXMLItem;

// What the toolkit's own editors share for their presets.

// A caption of colours side by side. The size of each is in the units of the control's style.
YContentRef CreateColorsCaption(std::span<const YColor> colors, YSize styleSize, const YControl& control);

// The types, as many as there are steps, are null for an editor without a generator.
void StoreStepPreset(YXMLItem& preset, int32_t count, float (&values)[32], int8_t* types);
