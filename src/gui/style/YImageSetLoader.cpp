/*
 * Reads an image set from its XML element down through three levels: the set, its states and their
 * pictures. At each level LoadFillParams builds a complete set of parameters from the element and
 * those of the level above, and LoadDrawParams does so for the first two. Pictures are then
 * loaded, adjusted and tinted in that order, while a state's fill and outline get the same main
 * colours by a separate calculation.
 */
#include "gui/style/YImageSetLoader.h"

#include "core/text/ColorText.h"
#include "gfx/BitmapTransforms.h"
#include "gfx/ColorOperations.h"
#include "gfx/Shading.h"
#include "gui/style/ZoomedPictures.h"
#include "io/xml/YXMLItem.h"

// What a picture needs for fitting, stretching and tinting. The initial values here are the
// defaults of the whole scheme, because the outermost level inherits from an empty FillParams.
struct YImageSetLoader::FillParams {
    YSize minimalSize;
    YNineParts parts;
    std::array<uint8_t, std::tuple_size_v<YMainColors>> tintStrengths{};
    bool tintsSaturation = true;
};

namespace {

constexpr uint8_t kDefaultGradient = 16;

// Indexed by YImageSet::State, so the rows must keep the order of that enum. The first name is a
// child of the set's element, the second an attribute on the set's element itself.
constexpr struct {
    const char* element;
    const char* alpha;
} kStateNames[YImageSet::kStateCount] = {
    {"normal", "normalalpha"},
    {"focused", "Focusedalpha"},
    {"hl", "HLalpha"},
    {"focusedhl", "FocusedHLalpha"},
    {"clicked", "Clickedalpha"},
    {"clickedhl", "ClickedHLalpha"},
    {"disabled", "Disabledalpha"},
};

// Colours and names are inherited when they are empty, too.
template <typename T>
T Inherit(const YXMLItem& element, const char* name, T inherited, T (*parse)(const YString&))
{
    const YString text = element.GetAttribute(name);
    return text.IsEmpty() ? inherited : parse(text);
}

// Called for the set with plain defaults, and then for each state with the set's result. The size
// read here lasts only for a state without pictures.
YDrawParams LoadDrawParams(const YXMLItem& element, const YDrawParams& inherited)
{
    return {
        .size = {ReadInteger(element, "width", inherited.size.x),
            ReadInteger(element, "height", inherited.size.y)},
        .minimalSizeByCorners =
            ReadByte(element, "minimalsizebycorners", inherited.minimalSizeByCorners) != 0,
        .cornerRadius = ReadInteger(element, "cornersize", inherited.cornerRadius),
        .op = Inherit(element, "op", inherited.op, ParseColorOp),
        .imageAlpha = ReadByte(element, "alpha", inherited.imageAlpha),
        .fill = Inherit(element, "color", inherited.fill, ColorFromHexText),
        .outline = Inherit(element, "rectanglecolor", inherited.outline, ColorFromHexText),
        .inset = ReadPair(element, "rectangleborder", inherited.inset),
        .gradient = ReadByte(element, "Gradient", kDefaultGradient), // never inherited
    };
}

void AdjustImage(YBitmap& bitmap, const YXMLItem& element)
{
    const float contrast = ReadFloat(element, "changecontrast", 1);
    const float brightness = ReadFloat(element, "changebrightness", 0);
    // Neutral values skip the work on the bitmap.
    if (contrast != 1 || brightness != 0) {
        // Both values are passed on in units of 255, with the fraction cut off: a contrast of 1
        // becomes 255 and one of 0.5 becomes 127.
        ChangeContrastBrightness(
            bitmap, static_cast<int32_t>(contrast * 255), static_cast<int32_t>(brightness * 255));
    }
    const float offset = ReadFloat(element, "changesaturation", 0);
    const float factor = ReadFloat(element, "multiplysaturation", 1);
    if (offset != 0 || factor != 1) {
        // Unlike brightness, the offset isn't multiplied by 255; it is just cut to a whole number,
        // so 20.7 becomes 20.
        ChangeSaturation(bitmap, static_cast<int32_t>(offset), factor);
    }
}

} // namespace

YImageSet YImageSetLoader::LoadImageSet(const YXMLItem& element) const
{
    const FillParams fill = LoadFillParams(element, {});
    const YDrawParams draw = LoadDrawParams(element, {});
    YImageSet set;
    for (int state = 0; state < YImageSet::kStateCount; ++state) {
        const char* const name = kStateNames[state].element;
        // Only the normal state is required. GetNormal() and the choice of a state for drawing
        // both rely on its being there.
        const YXMLItem* const child =
            state == YImageSet::Normal ? &element.GetRequiredSubItem(name) : element.FindSubItem(name);
        if (child) {
            set.states[state] = LoadStateImages(*child, fill, draw);
        }
        // Read even for a state that the set lacks, because such a state is drawn with another
        // one's look but with this alpha.
        set.alphas[state] = ReadByte(element, kStateNames[state].alpha, 255);
    }
    set.border = ReadPair(element, "border");
    set.contentOffset = ReadPair(element, "contentoffset");
    return set;
}

// Each value is the element's own or else the inherited one, so the result can be handed to the
// next level as it is. If a set has an hcorner of 4 and one of its pictures says 6, that picture
// gets 6 and the others keep 4.
YImageSetLoader::FillParams YImageSetLoader::LoadFillParams(
    const YXMLItem& element, const FillParams& inherited)
{
    // Parallel to tintStrengths: the loop below runs over the number of main colours, so another
    // main colour needs another name here.
    constexpr const char* kStrengthNames[] = {
        "changecolortomain0", "changecolortomain1", "changecolortomain2", "changecolortomain3"};

    FillParams params;
    params.minimalSize = {ReadInteger(element, "minw", inherited.minimalSize.x),
        ReadInteger(element, "minh", inherited.minimalSize.y)};
    params.parts = {
        .corner = {ReadInteger(element, "hcorner", inherited.parts.corner.x),
            ReadInteger(element, "vcorner", inherited.parts.corner.y)},
        .centreFill = Inherit(element, "fill", inherited.parts.centreFill, ParseBitmapFill),
        .topAndBottomFill = Inherit(element, "hfill", inherited.parts.topAndBottomFill, ParseBitmapFill),
        .leftAndRightFill = Inherit(element, "vfill", inherited.parts.leftAndRightFill, ParseBitmapFill),
    };
    for (size_t i = 0; i < params.tintStrengths.size(); ++i) {
        params.tintStrengths[i] = ReadByte(element, kStrengthNames[i], inherited.tintStrengths[i]);
    }
    params.tintsSaturation = ReadByte(element, "colorizewithsaturation", inherited.tintsSaturation) != 0;
    return params;
}

YStateImages YImageSetLoader::LoadStateImages(
    const YXMLItem& element, const FillParams& setFill, const YDrawParams& setDraw) const
{
    YStateImages state{LoadDrawParams(element, setDraw), {}};
    const FillParams fill = LoadFillParams(element, setFill);
    YXMLItemIterator children(element, "image");
    while (const YXMLItem* const child = children.Next()) {
        // The entry is added first and filled in place. The pictures keep the order of the
        // document, which decides later which of them is tried first.
        LoadImage(state.images.Add({}), *child, fill);
    }
    // The first picture's real size replaces any width and height from the definition;
    // GetFirstImageSize() depends on this.
    if (!state.images.IsEmpty()) {
        state.size = state.images[0].bitmap.GetSize();
    }
    // Each tint gives its hue, and its saturation if so asked, while the colour keeps its own
    // value, so dark stays dark. The tint's alpha sets how far the colour moves towards the
    // result. Several tints work one after another, each on what the previous one left.
    ForEachTint(fill, [&](YColor tint) {
        for (YColor* const color : {&state.fill, &state.outline}) {
            YColor tinted;
            HSVToColor(tinted, GetHue(tint), GetSaturation(fill.tintsSaturation ? tint : *color),
                static_cast<uint8_t>(GetValue(*color)));
            MixColors(*color, tinted, tint.alpha);
        }
    });
    return state;
}

void YImageSetLoader::LoadImage(
    YStyleImage& image, const YXMLItem& element, const FillParams& stateFill) const
{
    const FillParams fill = LoadFillParams(element, stateFill);
    image.parts = fill.parts;
    // Negative corners count as 0.
    const YSize corner =
        image.parts.corner = {std::max(fill.parts.corner.x, 0), std::max(fill.parts.corner.y, 0)};
    // Leaves at least one pixel between the corners: with corners 5 wide the picture needs a width
    // of 11, even if minw says 8.
    image.minimalSize = {
        std::max(fill.minimalSize.x, 2 * corner.x + 1), std::max(fill.minimalSize.y, 2 * corner.y + 1)};

    LoadControlPicture(image.bitmap, definition, element.GetRequiredAttribute("id"), zoom);
    // Comes before the tint, which would otherwise have its own saturation and brightness changed
    // as well.
    AdjustImage(image.bitmap, element);
    TintPicture(image.bitmap, fill);
}

// For pictures outside an image set, such as check icons; the element has nothing to inherit from.
void YImageSetLoader::TintPicture(YBitmap& picture, const YXMLItem& element) const
{
    TintPicture(picture, LoadFillParams(element, {}));
}

void YImageSetLoader::TintPicture(YBitmap& picture, const FillParams& params) const
{
    ForEachTint(params, [&](YColor tint) {
        params.tintsSaturation ? ColorizeHueSaturation(picture, tint) : ColorizeHue(picture, tint);
    });
}

// A tint is a main colour whose alpha says how far it goes.
template <typename Action>
void YImageSetLoader::ForEachTint(const FillParams& params, const Action& action) const
{
    for (size_t i = 0; i < mainColors.size(); ++i) {
        // The default strength is 0, so a definition that names no tints keeps its own colours.
        if (params.tintStrengths[i] != 0) {
            action(ScaleAlpha(mainColors[i], params.tintStrengths[i]));
        }
    }
}
