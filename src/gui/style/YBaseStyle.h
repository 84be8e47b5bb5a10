#pragma once

#include "gfx/YFont.h"
#include "gui/style/DefinitionValues.h"
#include "gui/window/YCursor.h"
#include "gui/window/YStyle.h"

#include <functional>
#include <optional>

// A table with one entry for each member of an enumeration.
template <auto kLast, typename T> struct YStyleTable : std::array<T, static_cast<size_t>(kLast) + 1> {
    T& operator[](decltype(kLast) member) { return this->data()[static_cast<size_t>(member)]; }
    const T& operator[](decltype(kLast) member) const { return this->data()[static_cast<size_t>(member)]; }
};

// The part of a style that is tables: colours, fonts, icons, pointers, metrics and sizes. A definition, which
// is a resource archive, fills them in place, so pointers to their entries stay good.
//
// The definition's root also holds what the user has chosen: the main colours and the zoom.
class YBaseStyle : public YStyle {
public:
    // ---- Changing the look while windows are open. On any failure all stays as it was, and it is thrown on.

    void ApplyConfiguration(YXMLItem& configuration);
    void ApplyColorsAndZoom(YXMLItem& configuration); // to the present definition
    void ApplyDefinitionFile(const YString& path);
    void SaveDefinitionFile(const YString& path); // with the present colours and zoom

    // ---- Definition and configuration (BaseStyleDefinition.cpp)

    void LoadDefinition(YStream& stream) override;
    void LoadBuiltInDefinition();
    void FindStyleDefinition(); // the module's resource "ystyle", a file beside it, or the built-in one
    void StoreDefinition(YStream& stream) override;
    YResourceArchive& GetStyleDefinition() const; // throws before one is loaded

    // A configuration without colours keeps them; one without a zoom resets it.
    void LoadConfiguration(YXMLItem& configuration) override;
    void StoreConfiguration(YXMLItem& configuration) override;
    void LoadFromXml(YWindows* served) override;
    bool ShowConfigurationWindow(YControl* owner) override;

    const YString& GetStyleName() const { return styleName; }
    YMainColors& GetMainColors() { return mainColors; } // a change shows once it is applied
    YZoom GetZoom() const { return zoom; }

    // ---- Standard resources

    YBitmap& GetStdIcon(YStdIcon icon) override { return icons[icon]; }
    YBitmap& GetStdBitmap(YStdBitmap bitmap) override { return bitmaps[bitmap]; }
    YFont& GetStdFont(YStdFont font) override { return fonts[font].font; }
    YCursor& GetStdCursor(YStdCursor cursor) override { return cursors[cursor]; }
    YColor GetColor(YStdColor color, const YControl* control, YVisualState state) const override;
    int32_t GetStdMetric(YStdMetric metric) const override { return metrics[metric]; }
    uint8_t GetContentRendering(const YControl& control) const override;
    int32_t ScaleX(int32_t length) const override { return Zoomed(length, zoom.x); }
    int32_t ScaleY(int32_t length) const override { return Zoomed(length, zoom.y); }

    // ---- Borders, captions and sizes

    virtual YSize GetBorderSize(YControlType type, YBorderKind border) const = 0;
    virtual int32_t GetCaptionMetric(
        YControlType type, YCaptionType caption, bool hasWindowBorders) const = 0;

    void AddCaptionOffset(const YControl& control, YRect& rectangle) const override;
    int32_t AddBorderSize(const YControl& control, YAxis axis, int32_t length) const override;
    int32_t SubtractBorderSize(const YControl& control, YAxis axis, int32_t length) const override;
    void ComputeClientRect(const YControl& control, YRect& innerRect, YRect& clientRect) const override;
    YSize ClientToWindowSize(const YControl& control, YSize clientSize, YBorderKind border) const override;
    bool IsPointInside(const YControl& control, YPoint point) const override;
    bool IsInCaption(const YControl& control, YPoint point) const override;
    YSize GetMinimalControlSize(const YControl& control) const override;
    YSize GetDefaultControlSize(const YControl& control) const override;
    YSize GetCaptionSize(const YControl& control) const override;

    // ---- The life of a control

    YControl* GetSpecialCaptionButtons(YCaptionButton&) override { return nullptr; }
    void PrepareControl(YControl& control) override;
    void ReleaseControl(YControl&) override { }
    bool PreviewInput(YControl&, const YSystemEvent&) override { return false; }

protected:
    struct ControlSizes {
        void Raise(YSize needed);

        YSize usual;
        YSize minimal;
    };

    static YRect GetControlRect(const YControl& control);
    YColor ScaleByState(YColor color, YVisualState state) const; // its alpha

    YString styleName; // of the definition's file
    YMainColors mainColors{};
    YZoom zoom{1, 1};
    YStyleTable<YControlType::MenuBar, ControlSizes> controlSizes{};

private:
    struct Font {
        std::shared_ptr<YResourceArchive> source; // whose bytes it reads, also after the next one has come
        YFont font;
    };

    struct ContentRendering {
        std::optional<bool> inverted; // else like the parent
        uint8_t textShadowAlpha = 0;
    };

    struct StateAlphaFactors {
        float disabled = 1, focused = 1, hot = 1, pressed = 1;
    };

    void Apply(const std::function<void()>& change);

    void LoadSizesAndMetrics(const YXMLItem& root);
    void LoadPictures(const YXMLItem& root);
    void LoadFonts(const YXMLItem& element);
    void LoadFont(Font& entry, const YXMLItem& element, float factor);
    void LoadCursors();
    void LoadColors(const YXMLItem& element);
    void LoadContentRendering(YXMLItem& element);

    YSize GetBorder(const YControl& control, YBorderKind border) const;
    int32_t GetCaptionHeight(const YControl& control) const;

    std::shared_ptr<YResourceArchive> definition;
    YStyleTable<YStdCursor::Hollow, YCursor> cursors;
    YStyleTable<YStdFont::Large4, Font> fonts;
    YStyleTable<YStdIcon::Phone, YBitmap> icons;
    YStyleTable<YStdBitmap::Exclamation, YBitmap> bitmaps;
    YStyleTable<YStdColor::Blue, YColor> colors{};
    YStyleTable<YStdMetric::WindowBorderSizeY, int32_t> metrics{};
    YStyleTable<YControlType::MenuBar, ContentRendering> contentRendering{};
    StateAlphaFactors stateAlpha;
};

// Lays out and repaints every window that has the style.
void PropagateStyleChange(YWindows& windows, const YStyle& style);
