/*
 * Shows two HSV channels as a square plane and the third as a strip beside it, and lets the user
 * pick in both with the mouse. `picked` is the state behind everything: Pick works out a new
 * colour from a point, and SetPicked stores it and redraws only the bitmap that depends on what
 * changed. Both bitmaps have one row for each of the 256 levels, so positions and levels convert
 * without scaling. Paint copies the finished bitmaps and sets the marks on top.
 */
#include "gui/dialogs/YColorEditorField.h"

#include "gfx/ColorOperations.h"
#include "gfx/YDrawer.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YRenderer.h"
#include "gui/window/YStyle.h"

namespace {

constexpr int32_t kSteps = 256;
constexpr int32_t kStripWidth = 24;
constexpr int32_t kGap = 16; // on both sides of the strip
constexpr int32_t kIndicatorLength = 8;
constexpr int32_t kMarkerRadius = 4;

// Clamping lets a drag go on outside the plane: column -5 gives 0, and column 300 gives 255.
uint8_t LevelOfColumn(int32_t column) { return static_cast<uint8_t>(std::clamp(column, 0, kSteps - 1)); }
// The highest level is at the top, so row 0 gives 255 and row 55 gives 200.
uint8_t LevelOfRow(int32_t row) { return LevelOfColumn(kSteps - 1 - row); }
int32_t RowOfLevel(uint8_t level) { return kSteps - 1 - level; }

YColor GetMarkerColorOn(YColor ground)
{
    // The weights are parts of 65536 and add up to 65535, so the result stays below 255. Pure red
    // gives 76 and a white marker, pure green 149 and a black one.
    const int32_t luminance = (19595 * ground.red + 38469 * ground.green + 7471 * ground.blue) >> 16;
    return luminance < 128 ? YColor{255, 255, 255, 255} : YColor{0, 0, 0, 255};
}

} // namespace

uint8_t& YHSVColor::operator[](YHSVChannel channel)
{
    return channel == YHSVChannel::Hue ? hue : channel == YHSVChannel::Saturation ? saturation : value;
}

void YHSVColor::Follow(YColor color)
{
    value = static_cast<uint8_t>(GetValue(color));
    // Black has neither hue nor saturation, and a grey has no hue, so the former ones stay. A
    // value taken down to 0 and up again thus returns to the same tint.
    if (value != 0) {
        saturation = GetSaturation(color);
        hue = saturation != 0 ? GetHue(color) : hue;
    }
}

YColor YHSVColor::ToColor(uint8_t alpha) const
{
    YColor color{.alpha = alpha};
    HSVToColor(color, hue, saturation, value);
    return color;
}

YColorEditorField::YColorEditorField(YControl* parent, const YString& name)
    : YControl(parent, name)
    , plane({kSteps, kSteps}, YBitmapMemory::Plain)
    , strip({kStripWidth, kSteps}, YBitmapMemory::Plain)
{
    controlType = YControlType::NoBackground;
    tabStop = false;
    // SetPicked and SetStripChannel skip the drawing when nothing changes, so the first images are
    // made here.
    DrawPlane();
    DrawStrip();
}

// The plane depends on the strip's channel alone, and the strip on the other two.
void YColorEditorField::SetPicked(YHSVColor color)
{
    const YWindowLock lock(*this);
    YHSVColor former = std::exchange(picked, color);
    if (former == picked) {
        return;
    }
    // The exchange also levels out the strip's channel in `former`, so that the next comparison
    // sees the other two alone. With hue on the strip, going from hue 10 to 20 redraws the plane
    // and not the strip.
    if (std::exchange(former[stripChannel], picked[stripChannel]) != picked[stripChannel]) {
        DrawPlane();
    }
    if (former != picked) {
        DrawStrip();
    }
    Repaint();
}

void YColorEditorField::SetStripChannel(YHSVChannel channel)
{
    const YWindowLock lock(*this);
    if (std::exchange(stripChannel, channel) != channel) {
        DrawPlane();
        DrawStrip();
        Repaint();
    }
}

// This comes to 312 by 256. The second gap leaves room for the indicator at the right.
YSize YColorEditorField::GetMinimalContentSize() { return {kSteps + kGap + kStripWidth + kGap, kSteps}; }

void YColorEditorField::Paint(YDrawer& drawer)
{
    const YRect planeRect = GetPlaneRect();
    drawer.BitBlt(planeRect, plane, {}, 255, YColorOp::Copy);
    // Both coordinates come from bytes, so the pixel read for the marker's contrast lies within
    // the plane.
    const YPoint marker{
        picked[GetChannelAlong(YAxis::Horizontal)], RowOfLevel(picked[GetChannelAlong(YAxis::Vertical)])};
    drawer.Circle(marker + YPoint{planeRect.left, planeRect.top}, kMarkerRadius,
        GetMarkerColorOn(plane.GetRow(marker.y)[marker.x]), YColorOp::Alphablend);

    const YRect stripRect = GetStripRect();
    drawer.BitBlt(stripRect, strip, {}, 255, YColorOp::Copy);
    const int32_t y = stripRect.top + RowOfLevel(picked[stripChannel]);
    for (const int32_t x : {stripRect.left - kIndicatorLength, stripRect.right + 1}) {
        drawer.FillRectangle(
            {x, y, x + kIndicatorLength - 1, y}, drawer.GetColor(YStdColor::Shape), YColorOp::Alphablend);
    }
}

bool YColorEditorField::HandleEvent(const YSystemEvent& event)
{
    if (event.type != YEventType::LeftDown && event.type != YEventType::MouseMove) {
        return YControl::HandleEvent(event);
    }
    // Moves without the button pressed are consumed but pick nothing.
    if (leftPressed) {
        Pick(PointOf(event) - windowPosition);
        PostChange();
    }
    return true;
}

YHSVChannel YColorEditorField::GetChannelAlong(YAxis axis) const
{
    using enum YHSVChannel;
    // Never returns the strip's own channel. Hue on the strip leaves saturation across and value
    // upwards, saturation leaves hue and value, and value leaves hue and saturation.
    if (axis == YAxis::Horizontal) {
        return stripChannel == Hue ? Saturation : Hue;
    }
    return stripChannel == Value ? Saturation : Value;
}

YRect YColorEditorField::GetPlaneRect() const
{
    return YRect{0, 0, kSteps - 1, kSteps - 1}.MovedBy({innerRect.left, innerRect.top});
}

YRect YColorEditorField::GetStripRect() const
{
    const YRect left = GetPlaneRect();
    // Edges are inclusive. With the plane at 0 to 255, the strip runs from 272 to 295, which is 24
    // columns.
    return {left.right + 1 + kGap, left.top, left.right + kGap + kStripWidth, left.bottom};
}

void YColorEditorField::Pick(YPoint point)
{
    const YRect planeRect = GetPlaneRect();
    const uint8_t level = LevelOfRow(point.y - planeRect.top);
    YHSVColor color = picked;
    // The strip's area begins at its left indicator. Points in the rest of the gap belong to the
    // plane and are clamped to its last column.
    if (point.x >= GetStripRect().left - kIndicatorLength) {
        color[stripChannel] = level;
    } else {
        color[GetChannelAlong(YAxis::Horizontal)] = LevelOfColumn(point.x - planeRect.left);
        color[GetChannelAlong(YAxis::Vertical)] = level;
    }
    SetPicked(color);
}

void YColorEditorField::DrawPlane()
{
    YHSVColor color = picked;
    // Both references point into `color`, so the loops change two channels while the strip's one
    // stays as picked.
    uint8_t& across = color[GetChannelAlong(YAxis::Horizontal)];
    uint8_t& down = color[GetChannelAlong(YAxis::Vertical)];
    for (int32_t y = 0; y < kSteps; ++y) {
        down = LevelOfRow(y);
        YColor* const row = plane.GetRow(y);
        for (int32_t x = 0; x < kSteps; ++x) {
            across = static_cast<uint8_t>(x);
            row[x].alpha = 255;
            HSVToColor(row[x], color.hue, color.saturation, color.value);
        }
    }
    GetStyle().GetRenderer().UpdateBitmap(plane);
}

void YColorEditorField::DrawStrip()
{
    // Hues are drawn at full saturation and value, or the strip would be a single colour whenever
    // a grey or black is picked.
    YHSVColor color = stripChannel == YHSVChannel::Hue ? YHSVColor{0, 255, 255} : picked;
    for (int32_t y = 0; y < kSteps; ++y) {
        color[stripChannel] = LevelOfRow(y);
        std::fill_n(strip.GetRow(y), kStripWidth, color.ToColor());
    }
    GetStyle().GetRenderer().UpdateBitmap(strip);
}
