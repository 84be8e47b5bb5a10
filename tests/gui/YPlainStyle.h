#pragma once

#include "gfx/YFont.h"
#include "gui/window/YCursor.h"
#include "gui/window/YStyle.h"

#include <array>

// A style of flat colours and fixed numbers, on which tests may rest. It draws no caption buttons and no
// parts of widgets. Like every style it lives while the module does.
class YPlainStyle : public YStyle {
public:
    // On each side. "empty", "nobackground" and "static" have none; only an edit field has more inside its
    // frame.
    static constexpr int32_t kWindowBorder = 4;
    static constexpr int32_t kBorder = 2;
    static constexpr int32_t kEditContentBorder = 5;

    // In place of the top border.
    static constexpr int32_t kSmallCaption = 16;
    static constexpr int32_t kNormalCaption = 20;
    static constexpr int32_t kLargeCaption = 26;

    static constexpr int32_t kLayoutSpace = 4;
    static constexpr YSize kContentBorder{3, 1};
    static constexpr YSize kContentSpace{5, 2}; // between text and image
    static constexpr int32_t kIconSize = 12;
    static constexpr int32_t kBitmapSize = 32;
    static constexpr YPoint kPressedOffset{1, 1}; // of buttons

    // With the frame. All other types may be as small as their borders.
    static constexpr YSize kMinimalWindow{40, 30};
    static constexpr YSize kMinimalButton{16, 16};
    static constexpr YSize kDefaultButton{60, 24};

    static constexpr YColor kTextColor{235, 235, 235, 255};
    static constexpr YColor kIconColor{60, 190, 250, 255};

    YPlainStyle();

    YStyleDescription GetDescription() const override;
    void LoadDefinition(YStream&) override { }
    void StoreDefinition(YStream&) override { }

    YBitmap& GetStdIcon(YStdIcon) override { return icon; } // one filled square for all
    YBitmap& GetStdBitmap(YStdBitmap) override { return picture; }
    YFont& GetStdFont(YStdFont font) override { return fonts[static_cast<size_t>(font)]; }
    YCursor& GetStdCursor(YStdCursor cursor) override { return cursors[static_cast<size_t>(cursor)]; }
    YColor GetColor(YStdColor color, const YControl* control, YVisualState state) const override;
    int32_t GetStdMetric(YStdMetric metric) const override;
    uint8_t GetContentRendering(const YControl&) const override { return 0; }

    void AddCaptionOffset(const YControl& control, YRect& rectangle) const override;
    int32_t AddBorderSize(const YControl& control, YAxis, int32_t length) const override;
    int32_t SubtractBorderSize(const YControl& control, YAxis, int32_t length) const override;
    void ComputeClientRect(const YControl& control, YRect& innerRect, YRect& clientRect) const override;
    YSize ClientToWindowSize(const YControl& control, YSize clientSize, YBorderKind kind) const override;
    bool IsPointInside(const YControl& control, YPoint point) const override;
    bool IsInCaption(const YControl& control, YPoint point) const override;
    YSize GetMinimalControlSize(const YControl& control) const override;
    YSize GetDefaultControlSize(const YControl& control) const override;
    YSize GetCaptionSize(const YControl& control) const override;
    YControl* GetSpecialCaptionButtons(YCaptionButton&) override { return nullptr; }

    void PrepareControl(YControl&) override { }
    void ReleaseControl(YControl&) override { }
    bool PreviewInput(YControl&, const YSystemEvent&) override { return false; }

    void DrawControlBackground(YControl& control, YDrawer& drawer) override;
    YPoint GetPressedOffset(const YControl& control) const override;

    double GetTrackerFraction(const YControl&, int32_t) const override { return 0; }
    YRect GetTrackerValueButtonRect(const YControl&) const override { return {}; }
    void HandleScrollBarMouse(YControl&, const YSystemEvent&) override { }
    YStdCursor GetScrollBarCursor(const YControl&, YPoint) const override { return YStdCursor::Arrow; }
    void DrawItemCheckBox(YDrawer&, YCheckBoxState, const YRect&) override { }
    void DrawItemBackground(YControl&, YDrawer&, const YRect&, YItemLook) override { }
    void DrawTreeExpander(YControl&, YDrawer&, const YRect&, YPoint, bool) override { }
    void DrawTreeLine(YControl&, YDrawer&, YPoint, YPoint) override { }
    void DrawTabSetItem(YControl&, YDrawer&, const YRect&, bool) override { }
    void DrawMenuBarItem(YControl&, YDrawer&, const YRect&, YItemLook) override { }
    void DrawSplitter(YControl&, YDrawer&, const YRect&, YAxis, bool) override { }

private:
    std::array<YFont, 8> fonts;
    std::array<YCursor, 14> cursors;
    YBitmap icon, picture;
};
