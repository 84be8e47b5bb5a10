#pragma once

#include "core/text/YStringList.h"
#include "gui/style/YBaseStyle.h"
#include "gui/style/YControlImages.h"

// What a check box shows at its left.
struct YCheckMark {
    YCheckBoxState state = YCheckBoxState::Off;
    bool isRadio = false;
    YBitmap* ownBitmap = nullptr; // in place of the style's mark
    uint8_t ownAlpha = 255;
};

// The style that paints every control from the pictures and colours of its definition.
class YTexturedStyle : public YBaseStyle {
public:
    static constexpr char kDefaultStyleName[] = "Default";

    // ---- Definition and configuration

    YStyleDescription GetDescription() const override;
    YString GetStylesFolder() const override; // the user's if there is one, else the common one
    YStringList ListStyleNames() const; // sorted, always with the default one

    // Loads the definition that the configuration names, or else the default one.
    void LoadConfiguration(YXMLItem& configuration) override;
    void StoreConfiguration(YXMLItem& configuration) override;
    void LoadFromXml(YWindows* served) override;
    bool ShowConfigurationWindow(YControl* owner) override;
    void LoadBuiltInStyle(); // its definition, under the default name

    const YControlImages& GetImages() const { return images; }

    // ---- Borders, captions and sizes

    YSize GetBorderSize(YControlType type, YBorderKind border) const override;
    int32_t GetCaptionMetric(YControlType type, YCaptionType caption, bool hasWindowBorders) const override;
    YSize GetCaptionSize(const YControl& control) const override;
    void ComputeClientRect(const YControl& control, YRect& innerRect, YRect& clientRect) const override;
    YPoint GetPressedOffset(const YControl& control) const override;

    // ---- Backgrounds (TexturedStylePainting.cpp)

    void DrawControlBackground(YControl& control, YDrawer& drawer) override;

    // Values and the ends of ranges run from 0 to 1. The rectangle is the whole control's.
    void DrawCheckBox(
        YDrawer& drawer, const YRect& rectangle, YVisualState state, const YCheckMark& mark) const;
    void DrawTracker(YDrawer& drawer, const YRect& rectangle, YVisualState state, double from, double to,
        int32_t valueCount = 1, int32_t textRoom = 0) const;
    void DrawProgressBar(YDrawer& drawer, const YRect& rectangle, YVisualState state, double progress) const;
    void DrawRotator(YDrawer& drawer, const YRect& rectangle, YVisualState state, double value) const;
    void DrawKnob(YDrawer& drawer, const YRect& rectangle, YVisualState state, double value) const;

    // The thumb's first and last pixel count from the start of the bar.
    void DrawScrollBar(YDrawer& drawer, const YRect& rectangle, YVisualState state, YAxis axis,
        int32_t thumbStart, int32_t thumbEnd) const;
    const YScrollBarImages& GetScrollBarImages(YAxis axis) const; // with the arrows' size and the least thumb

    // ---- The parts of widgets

    double GetTrackerFraction(const YControl& tracker, int32_t x) const override;
    YRect GetTrackerValueButtonRect(const YControl& tracker) const override;
    void HandleScrollBarMouse(YControl& scrollBar, const YSystemEvent& event) override;
    YStdCursor GetScrollBarCursor(const YControl& scrollBar, YPoint point) const override;
    void DrawItemCheckBox(YDrawer& drawer, YCheckBoxState state, const YRect& rectangle) override;
    void DrawItemBackground(
        YControl& control, YDrawer& drawer, const YRect& rectangle, YItemLook look) override;
    void DrawTreeExpander(
        YControl& control, YDrawer& drawer, const YRect& rectangle, YPoint crossing, bool expanded) override;
    void DrawTreeLine(YControl& control, YDrawer& drawer, YPoint from, YPoint to) override;
    void DrawTabSetItem(YControl& control, YDrawer& drawer, const YRect& rectangle, bool selected) override;
    void DrawMenuBarItem(YControl& control, YDrawer& drawer, const YRect& rectangle, YItemLook look) override;
    void DrawSplitter(
        YControl& control, YDrawer& drawer, const YRect& rectangle, YAxis bar, bool pressed) override;

    // ---- Frames and captions (TexturedStyleCaptions.cpp)

    // Where the text and the buttons of a caption stand; empty without one.
    YRect GetCaptionPanelRect(const YControl& control) const;

    YSize GetMinimalControlSize(const YControl& control) const override; // with room for its caption
    void PrepareControl(YControl& control) override;
    void ReleaseControl(YControl& control) override;
    YControl* GetSpecialCaptionButtons(YCaptionButton& button) override;

private:
    YString FindStyleFile(const YString& name) const;
    void RaiseControlSizes();
    void DrawFramedBackground(
        const YImageSet& body, const YCaptionImages& caption, YControl& control, YDrawer& drawer);

    // `free` is what the buttons leave of the panel. The text is centred there if the style wants that and it
    // fits; else it starts at the panel's left.
    void DrawCaptionText(const YCaptionImages& caption, YControl& control, YDrawer& drawer,
        const YRect& panel, const YRect& free);

    YControlImages images;
};

// "Style.cfg" in the product's folder of this user.
YString GetStyleConfigurationPath();

// The style that this file describes, with its tables filled. In place of a damaged one it gives the built-in
// look, since the command that would mend it is inside the editor.
std::unique_ptr<YTexturedStyle> CreateConfiguredStyle();
