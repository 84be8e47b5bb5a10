// How a base style fills its tables from its definition.

#include "core/YException.h"
#include "core/text/ColorText.h"
#include "gfx/BitmapTransforms.h"
#include "gfx/ColorOperations.h"
#include "gui/style/YBaseStyle.h"
#include "gui/style/ZoomedPictures.h"
#include "io/module/YResourceArchive.h"

namespace {

constexpr YSize kUsualControlSize{12, 12};
constexpr float kUsualFontHeight = 12;
constexpr float kLargestFontSize = 500; // each glyph is kept as a picture
constexpr int kMostFontSizesTried = 100;

// Metrics in these two lists follow the zoom of their axis. The others stay as the definition
// gives them, except for CheckBoxIconSize, which LoadSizesAndMetrics treats by itself.
constexpr YStdMetric kHorizontalMetrics[] = {YStdMetric::ContentSpaceX, YStdMetric::ContentBorderX,
    YStdMetric::MaxStdIconSizeX, YStdMetric::MaxStdBitmapSizeX, YStdMetric::VSplitterSize,
    YStdMetric::WindowBorderSizeX};
constexpr YStdMetric kVerticalMetrics[] = {YStdMetric::ListBoxItemHeight, YStdMetric::TreeItemHeight,
    YStdMetric::MaxStdIconSizeY, YStdMetric::MaxStdBitmapSizeY, YStdMetric::HSplitterSize};

// Calls action(entry, its name in the definition).
template <auto kLast, typename T, typename Action>
void ForEachNamed(YStyleTable<kLast, T>& table, const Action& action)
{
    // Names are matched by position, so the table must run in the order of its identifiers.
    int32_t index = 0;
    for (T& entry : table) {
        action(entry, IdentifiersOf(kLast).GetName(index++));
    }
}

YFontStyle ReadFontStyle(const YXMLItem& element)
{
    return {.bold = ReadInteger(element, "bold") != 0, .italic = ReadInteger(element, "italic") != 0};
}

// The element of the first face that this machine has, or null.
const YXMLItem* LoadFirstFace(YFont& font, const YXMLItem& element)
{
    // Faces are tried in the order of the definition. One without a name is skipped, and one that
    // fails to load gives way to the next; null tells LoadFont to use the font file inside the
    // definition.
    YXMLItemIterator faces(element, "face");
    while (const YXMLItem* const face = faces.Next()) {
        if (const YString name = face->GetAttribute("name"); !name.IsEmpty()) {
            try {
                font.LoadByName(name, ReadFontStyle(*face), YFontMatch::AnyStyle);
                return face;
            } catch (const YException&) {
                // It is not installed.
            }
        }
    }
    return nullptr;
}

// A font of fixed sizes takes the next smaller one that it has.
void SetNearestSize(YFont& font, float height, float width)
{
    height = std::clamp(height, -kLargestFontSize, kLargestFontSize);
    width = std::clamp(width, -kLargestFontSize, kLargestFontSize);
    // Each failure takes a tenth off the height while the width stays. A height of 12 with width 0
    // is tried as 12, 10.8, 9.72 and so on, 24 times, until it falls below 1. With a width of 1 or
    // more that test never ends the loop, so the number of tries does. When both are below 1 from
    // the start, no size is set.
    for (int tries = 0; tries < kMostFontSizesTried && (height >= 1 || width >= 1); ++tries, height *= 0.9f) {
        try {
            return font.SetSize(height, width);
        } catch (const YException&) {
        }
    }
}

} // namespace

// The order matters: main colours and zoom come first, since sizes, pictures and fonts are scaled
// by the zoom and LoadColors may take its highlight from a main colour. The tables are overwritten
// in place, so an exception can leave them half new; Apply deals with that by loading the former
// definition again.
void YBaseStyle::LoadFromXml(YWindows* served)
{
    YStyle::LoadFromXml(served);
    // A definition that is already there is kept. That is how Apply gets a changed one into the
    // tables without a new search.
    if (!definition) {
        FindStyleDefinition();
    }
    YXMLItem& root = definition->GetIndex();
    for (size_t i = 0; i < mainColors.size(); ++i) {
        mainColors[i] = ReadColor(root, GetMainColorName(i), {255, 255, 255, 255});
    }
    root.GetRequiredAttribute("iconcolor"); // the format has it, though icons keep their own colours
    zoom = ReadZoom(root);

    LoadSizesAndMetrics(root);
    LoadPictures(root);
    LoadFonts(root.GetRequiredSubItem("fonts"));
    LoadCursors();
    LoadColors(root.GetOrAddSubItem("colors"));
    // Without this element an empty one is added, and its entries get the defaults.
    LoadContentRendering(root.GetOrAddSubItem("contentrendering"));
}

void YBaseStyle::LoadSizesAndMetrics(const YXMLItem& root)
{
    const YXMLItem& usual = root.GetRequiredSubItem("defaultcontrolsizes");
    const YXMLItem& minimal = root.GetRequiredSubItem("minimalcontrolsizes");
    // With an empty name ReadPair reads the plain attributes "x" and "y", the common size.
    const YSize commonUsual = ReadPair(usual, "", kUsualControlSize);
    const YSize commonMinimal = ReadPair(minimal, "", kUsualControlSize);
    ForEachNamed(controlSizes, [&](ControlSizes& sizes, const YString& name) {
        // The format has each of the two fall back on the other's common size.
        sizes.minimal = ReadPair(minimal, name, commonUsual);
        // Say the common sizes are 75 by 20 usual and 20 by 10 minimal. A control named in neither
        // element then gets 75 by 20 as its minimal size, and the larger of that and 20 by 10,
        // again 75 by 20, as its usual one. Only the usual size is zoomed here.
        const YSize size = ReadPair(usual, name, Larger(sizes.minimal, commonMinimal));
        sizes.usual = {ScaleX(size.x), ScaleY(size.y)};
    });
    // These types have no size of their own, so whatever the common sizes gave them in the loop is
    // cleared again.
    for (const YControlType type : {YControlType::Empty, YControlType::NoBackground, YControlType::Window}) {
        controlSizes[type] = {};
    }

    ForEachNamed(metrics, [&](int32_t& metric, const YString& name) { metric = ReadInteger(root, name); });
    // Only a zoom above 1 enlarges the check mark's size, and only if the definition asks for it;
    // at 0.75 the size stays as given.
    if (ReadInteger(root, "zoomcheckboxiconsize") != 0 && zoom.x > 1) { // for marks that grow
        metrics[YStdMetric::CheckBoxIconSize] = ScaleX(metrics[YStdMetric::CheckBoxIconSize]);
    }
    // This has to wait until the loop above has filled the table and the icon size has its final
    // value. The height of 0 asks for nothing on that axis.
    controlSizes[YControlType::CheckBox].Raise({metrics[YStdMetric::CheckBoxIconSize], 0});
    for (const YStdMetric metric : kHorizontalMetrics) {
        metrics[metric] = ScaleX(metrics[metric]);
    }
    for (const YStdMetric metric : kVerticalMetrics) {
        metrics[metric] = ScaleY(metrics[metric]);
    }
}

void YBaseStyle::LoadPictures(const YXMLItem& root)
{
    // Generic because icons and bitmaps are tables with different identifiers. The prefix and the
    // entry's name together make the picture's id in the definition.
    const auto load = [&](auto& table, const char* prefix, const char* inversion) {
        const bool isInverted = ReadInteger(root, inversion) != 0;
        ForEachNamed(table, [&](YBitmap& picture, const YString& name) {
            LoadZoomedPicture(picture, *definition, prefix + name, zoom);
            if (isInverted) {
                InvertColors(picture);
            }
        });
    };
    load(icons, "icon", "inverticons");
    load(bitmaps, "bitmap", "invertbitmaps");
}

void YBaseStyle::LoadFonts(const YXMLItem& element)
{
    ForEachNamed(fonts, [&](Font& font, const YString& name) {
        // A definition may leave out this one font. It is then made from "large3" at three times
        // the size, so a height of 20 there becomes 60; a missing element for another font is an
        // error.
        if (&font == &fonts[YStdFont::Large4] && !element.FindSubItem(name)) {
            LoadFont(font, element.GetRequiredSubItem("large3"), 3);
        } else {
            LoadFont(font, element.GetRequiredSubItem(name), 1);
        }
    });
}

void YBaseStyle::LoadFont(Font& entry, const YXMLItem& element, float factor)
{
    YFont& font = entry.font;
    // The font is unloaded before source changes, so the archive it was loaded from is not let go
    // while it is still in use. Source then holds the new archive, whose bytes LoadFromMemory is
    // given below, even after the style has moved on to another definition.
    font.Unload();
    entry.source = definition;

    float height = ReadFloat(element, "height", kUsualFontHeight * factor);
    float width = ReadFloat(element, "width", 0);
    if (const YXMLItem* const face = LoadFirstFace(font, element)) {
        // Sizes given with the face win over those of the whole element, since the same height can
        // look different from one face to another.
        height = ReadFloat(*face, "height", height);
        width = ReadFloat(*face, "width", width);
    } else {
        YMemoryStream& file = definition->GetResource(element.GetRequiredAttribute("id")).GetMemoryStream();
        font.LoadFromMemory(file.GetCurrentData(), static_cast<int32_t>(file.GetSize()));
        // An installed face got its bold and italic through LoadByName; the font from the archive
        // gets them here.
        font.SetStyle(ReadFontStyle(element));
    }
    SetNearestSize(
        font, height * factor * static_cast<float>(zoom.y), width * factor * static_cast<float>(zoom.x));
    font.SetCharacterSpacing(ReadInteger(element, "spacebetweenchars"));
}

void YBaseStyle::LoadCursors()
{
    ForEachNamed(cursors, [&](YCursor& cursor, const YString& name) {
        const YResourceArchive::Resource& resource = definition->GetResource("cursor" + name);
        // The new image is loaded completely before the cursor is touched, so a damaged picture
        // leaves the former cursor whole.
        auto image = std::make_unique<YBitmap>();
        LoadStyleBitmap(*image, *definition, resource.GetId());
        const YPoint hotSpot = ReadPair(resource.GetElement(), "hot");
        cursor.attachments = {}; // what the window system made of the former image
        cursor.image = std::move(image);
        cursor.hotX = static_cast<int16_t>(hotSpot.x);
        cursor.hotY = static_cast<int16_t>(hotSpot.y);
        cursor.minAlpha = ReadByte(resource.GetElement(), "minalpha", 50);
    });
}

void YBaseStyle::LoadColors(const YXMLItem& element)
{
    ForEachNamed(colors, [&](YColor& color, const YString& name) {
        color = ColorFromHexText(element.GetRequiredAttribute(name));
    });
    // Selectors and keys paint with it themselves, and would not follow the user's accent otherwise.
    if (const size_t main = ReadInteger(element, "highlightmaincolor", -1); main < mainColors.size()) {
        YColor& highlight = colors[YStdColor::Highlight];
        HSVToColor(highlight, GetHue(mainColors[main]), GetSaturation(mainColors[main]), GetValue(highlight));
    }
    stateAlpha = {ReadFloat(element, "disabledalpha", 1), ReadFloat(element, "focusedalpha", 1),
        ReadFloat(element, "highlightedalpha", 1), ReadFloat(element, "clickedalpha", 1)};
}

void YBaseStyle::LoadContentRendering(YXMLItem& element)
{
    ForEachNamed(contentRendering, [&](ContentRendering& entry, const YString& name) {
        const YXMLItem& type = element.GetOrAddSubItem(name);
        // 0 and 1 give a definite no or yes. Anything else, with 255 for a missing attribute,
        // leaves the choice open as an empty optional.
        const uint8_t mode = ReadByte(type, "invert", 255);
        entry = {mode <= 1 ? std::optional(mode == 1) : std::nullopt, ReadByte(type, "textshadowalpha", 100)};
    });
}
