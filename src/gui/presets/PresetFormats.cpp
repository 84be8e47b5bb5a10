/*
 * Draws the colour captions of presets and writes step sequences into preset items, for editors
 * that share these formats.
 */
#include "gui/presets/PresetFormats.h"

#include "core/text/NumberText.h"
#include "gfx/YBitmap.h"
#include "gui/window/YControl.h"
#include "gui/window/YStyle.h"
#include "io/xml/ValueLists.h"
#include "io/xml/YXMLItem.h"

#include <algorithm>

YContentRef CreateColorsCaption(std::span<const YColor> colors, YSize styleSize, const YControl& control)
{
    const int32_t width = control.GetStyle().ScaleX(styleSize.x);
    const int32_t height = control.GetStyle().ScaleY(styleSize.y);
    const auto picture = std::make_shared<YBitmap>(
        YSize{width * static_cast<int32_t>(colors.size()), height}, YBitmapMemory::Plain);
    for (int32_t y = 0; y < height; ++y) {
        YColor* pixel = picture->GetRow(y);
        for (const YColor color : colors) {
            // fill_n returns the position after the last pixel written, where the next colour
            // starts. Three colours of width 10 fill pixels 0 to 9, 10 to 19 and 20 to 29 of each
            // row.
            pixel = std::fill_n(pixel, width, color);
        }
    }
    YContentRef caption = YContentData::CreateWithBitmap(picture.get());
    // The content was created from a bare pointer. Attaching the shared pointer keeps the bitmap
    // alive after this function returns.
    caption.MakeWritable().attachment = picture;
    return caption;
}

void StoreStepPreset(YXMLItem& preset, int32_t count, float (&values)[32], int8_t* types)
{
    const YStoreContext context(YStoreMode::Store, preset);
    preset.SetAttribute("Count", IntegerToString(count));
    // The whole array is handed over whatever the count is, while the types below are limited to
    // it.
    StoreFloatArray32(context, values, "Item");
    if (types) {
        StoreByteArray(context, types, count, "Types");
    }
}
