#pragma once

#include "gui/style/DefinitionValues.h"
#include "gui/style/YImageSet.h"

// Reads image sets from a definition, with pictures and colours tinted by the user's main colours.
// Parameters pass from a set to its states, and from a state to its pictures.
class YImageSetLoader {
public:
    YImageSetLoader(YResourceArchive& definition, const YMainColors& mainColors, YZoom zoom)
        : definition(definition)
        , mainColors(mainColors)
        , zoom(zoom)
    {
    }

    YImageSet LoadImageSet(const YXMLItem& element) const;

    void TintPicture(YBitmap& picture, const YXMLItem& element) const;

private:
    struct FillParams;

    static FillParams LoadFillParams(const YXMLItem& element, const FillParams& inherited);
    YStateImages LoadStateImages(
        const YXMLItem& element, const FillParams& setFill, const YDrawParams& setDraw) const;
    void LoadImage(YStyleImage& image, const YXMLItem& element, const FillParams& stateFill) const;
    void TintPicture(YBitmap& picture, const FillParams& params) const;
    template <typename Action> void ForEachTint(const FillParams& params, const Action& action) const;

    YResourceArchive& definition;
    const YMainColors mainColors;
    const YZoom zoom;
};
