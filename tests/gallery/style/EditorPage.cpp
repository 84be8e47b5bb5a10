/*
 * Puts together a window that looks like the plug-in's editor but has no plug-in behind it. The
 * constructor adds a column of buttons on the right, then rows for the global knobs, a graph, tabs
 * and two panels side by side. Static helpers fill the panels with samples, whose positions and
 * texts are fixed values. The graph paints itself from a formula.
 */
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/style/BandColors.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YStatic.h"
#include "gui/window/YCaptionButton.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gallery/style/Samples.h"

#include <cmath>

namespace {

// Bands, a grid and a curve on a well.
class YGraphSample : public YSample {
public:
    YGraphSample(YControl* parent, const YString& name)
        : YSample(parent, name, YControlType::Control)
    {
        minClientSize = {400, 150};
        // Replaces the 0 set by YSample, so that the graph takes up spare height in the window.
        layoutRatio.y = 100;
    }

    // The order matters, since each step blends over the one before: grid, bands, then the curve
    // on top.
    void Paint(YDrawer& drawer) override
    {
        DrawGrid(drawer);
        DrawBands(drawer);
        // The level falls from 0.62 at the left towards 0.16 at the right, with a ripple of at
        // most 0.1 that gets quicker along the way. A level of 1 is the top edge: at x = 0 and a
        // height of 150, y is 150 * 0.38 = 57.
        const auto pointAt = [&](int32_t x) {
            const double along = static_cast<double>(x) / size.x;
            const double level =
                0.62 - 0.46 * along + 0.1 * std::sin(40 * along * along) * std::sin(5 * along);
            return YVector2DT<double>{static_cast<double>(x), size.y * (1 - level)};
        };
        drawer.MoveToF(pointAt(innerRect.left));
        // Segments are 4 pixels wide, and the curve may end up to 3 pixels before the right edge.
        for (int32_t x = innerRect.left + 4; x <= innerRect.right; x += 4) {
            drawer.LineToF(pointAt(x), drawer.GetColor(YStdColor::Shape), YColorOp::Alphablend);
        }
    }

private:
    void DrawGrid(YDrawer& drawer) const
    {
        const YColor shape = drawer.GetColor(YStdColor::Shape);
        int32_t y = 0;
        for (const char* label : {"-12 dB", "-24 dB", "-36 dB"}) {
            // The step is rounded down: a height of 150 gives lines at 37, 74 and 111.
            y += size.y / 4;
            // Rectangles include their last row, so equal top and bottom give a line one pixel
            // high.
            drawer.FillRectangle(
                {innerRect.left, y, innerRect.right, y}, ScaleAlpha(shape, 24), YColorOp::Alphablend);
            // The text is aligned to the bottom right of a rectangle that ends just above the
            // line, so the label sits on it.
            drawer.AlignedTextOut(*drawer.GetStdFont(YStdFont::Small), {0, 0, innerRect.right - 4, y - 1},
                label, TextRight | TextBottom | TextSingleLine, ScaleAlpha(shape, 170), YColorOp::Alphablend);
        }
    }

    void DrawBands(YDrawer& drawer) const
    {
        const int32_t count = BandColors.size();
        for (int32_t i = 0; i < count; ++i) {
            YRect band = innerRect;
            band.left += innerRect.GetWidth() * i / count;
            // Both edges are computed from the full width, so rounding does not add up from band
            // to band. Taking off 2 leaves one free pixel column: if the width were 400 with 6
            // bands, the first would end at 64 and the second start at 66.
            band.right = innerRect.left + innerRect.GetWidth() * (i + 1) / count - 2;
            // The second band is filled more strongly, so that it stands out from the others.
            drawer.FillRectangle(band, ScaleAlpha(BandColors[i], i == 1 ? 40 : 14), YColorOp::Alphablend);
            // A strip two pixels high along the top, in the band's unscaled colour.
            drawer.FillRectangle(
                {band.left, band.top, band.right, band.top + 1}, BandColors[i], YColorOp::Alphablend);
            drawer.AlignedTextOut(*drawer.GetStdFont(YStdFont::Bold), band.ShrunkBy({6, 6}),
                YString::FromPrintf("%d", i + 1), TextSingleLine, BandColors[i], YColorOp::Alphablend);
        }
    }
};

// What a knob or slider sample shows. The value is its position from 0 to 1, and the text is
// written out separately, not computed from it, so the two have to be kept in step by hand.
struct Setting {
    const char* name;
    double value;
    const char* text;
};

// The controls together, as the plug-in's editor has them.
class YEditorWindow : public YWindow {
public:
    YEditorWindow()
        : YWindow({}, "Brisalto")
    {
        AddCaptionButton(std::make_unique<YCaptionButton>(
            "presets", YContentData::CreateWithTextAndIcon("Presets", YStdIcon::Process)));
        AddColumn(AddLayout<YLayoutRight>().Add<YPanel>("column"));

        auto& rows = AddLayout<YLayoutVertical>();
        AddGlobals(AddPanel(rows, "Globals"));
        rows.Add<YGraphSample>("graph");
        rows.Add<YTitlesSample>(
            "tabs", YControlType::TabSet, std::vector<YString>{"Harmony", "Scale", "Formants", "Advanced"});

        auto& page = rows.Add<YPanel>("page", YBackground::None);
        // The globals, the tabs and this page all have a ratio of 0, which leaves spare height to
        // the graph.
        page.layoutRatio.y = 0;
        auto& panels = page.AddLayout<YLayoutHorizontal>();
        AddVoice(AddPanel(panels, "Voice 1"));
        AddDetector(AddPanel(panels, "Pitch detector"));
    }

private:
    // The title serves as both the control's name and its caption.
    static YPanel& AddPanel(YLayout& layout, const char* title)
    {
        auto& panel = layout.Add<YPanel>(title);
        panel.SetCaption(title);
        panel.collapsable = true;
        return panel;
    }

    static void AddColumn(YPanel& panel)
    {
        // Eleven text buttons and five icons make 16 cells, or eight full rows. "A/B" shares its
        // row with the first icon.
        auto& column = panel.AddLayout<YLayoutGrid>(2);
        for (const char* text : {"AGC", "Set", "A", "B", "C", "D", "E", "F", "G", "H", "A/B"}) {
            auto& button = column.Add<YButton>(text, text);
            button.switchable = true;
            // Shows both states at once: two buttons are switched on and the rest are off.
            button.SetSwitched(button.name == "AGC" || button.name == "C");
        }
        for (const YStdIcon icon : {YStdIcon::Arrow, YStdIcon::ClipboardCopy, YStdIcon::ClipboardPaste,
                 YStdIcon::Load, YStdIcon::Save}) {
            column.Add<YButton>(GetStdIconName(icon), YContentData::CreateWithStdIcon(icon));
        }
    }

    static void AddGlobals(YPanel& panel)
    {
        panel.layoutRatio.y = 0;
        auto& row = panel.AddLayout<YLayoutHorizontal>();
        // The first entry has to name its type, from which the type of the list is deduced. The
        // braced entries after it are then converted to it.
        for (const Setting& knob : {Setting{"Dry/wet", 0.65, "65.0%"}, {"Input", 0.5, "0.00 dB"},
                 {"Output", 0.42, "-3.80 dB"}, {"Width", 1, "200%"}, {"Glide", 0, "off"}}) {
            row.Add<YValueSample>(knob.name, YControlType::Knob, knob.value, knob.text);
        }
    }

    static void AddVoice(YPanel& panel)
    {
        panel.AddCaptionButton(std::make_unique<YCaptionButton>(
            "enabled", YContentData::CreateWithStdIcon(YStdIcon::Enable), YValueStorage<bool>(true)));
        auto& form = panel.AddLayout<YLayoutGrid>(2);
        for (const Setting& slider : {Setting{"Shift", 0.66, "+4.00"}, {"Volume", 0.8, "-6.00 dB"},
                 {"Panorama", 0.3, "40% left"}, {"Delay", 0, "0 ms"}, {"Formants", 1, "100.0%"}}) {
            // The sample is created in the panel, not through the form; AddControlWithLabel then
            // gets it together with the form and its label.
            AddControlWithLabel(form, YContentData::CreateWithText(slider.name),
                panel.Add<YValueSample>(slider.name, YControlType::Tracker, slider.value, slider.text));
        }
    }

    static void AddDetector(YPanel& panel)
    {
        // The rotator gets a layout of its own at the right, outside the two columns of the form.
        panel.AddLayout<YLayoutRight>().Add<YValueSample>("speed", YControlType::Rotator, 0.35, "35%");
        auto& form = panel.AddLayout<YLayoutGrid>(2);
        form.Add<YStatic>({}, "Key");
        form.Add<YSample>("key", YControlType::Switcher, CenteredText("F# minor"));
        form.Add<YStatic>({}, "Name");
        form.Add<YSample>("name", YControlType::Edit, YContentData::CreateWithText("Lead voice"));
        // The span of 2 fills a whole row. Without it the next control would land in the second
        // column beside the check box.
        form.SetHorizontalSpan(
            form.Add<YCheckSample>("Follow MIDI", YMarkKind::CheckBox, YCheckBoxState::On), 2);
        form.SetHorizontalSpan(
            form.Add<YCheckSample>("Hold the last note", YMarkKind::CheckBox, YCheckBoxState::Off), 2);
        form.SetHorizontalSpan(
            form.Add<YButton>("reset", YContentData::CreateWithTextAndIcon("Reset", YStdIcon::Default)), 2);
    }
};

const YGalleryPage page("style-editor", YGalleryPage::Make<YEditorWindow>);

} // namespace
