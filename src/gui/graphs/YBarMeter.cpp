/*
 * Paints a scale as segments with gaps between them. The track comes first, then the enabled
 * ranges in the order they were added, each of which reads its bounds and calls back into
 * PaintRange. That turns values into segment numbers, and PaintSegment turns those into pixels.
 * The optional text is a button whose clicks are passed on as the meter's own event.
 */
#include "gui/graphs/YBarMeter.h"

#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/window/YStyle.h"
#include "values/ValueText.h"

namespace {

constexpr uint8_t kTrackAlpha = 32;
constexpr int kShadeAmount = 64;
constexpr int32_t kLinePitch = 2; // segments are lines
constexpr int32_t kRoundedPitch = 4; // in a column, a line between two shaded ones

} // namespace

void YBarMeter::RangeColor::Paint(const YBarMeter& meter, YDrawer& drawer) const
{
    meter.PaintRange(drawer, from.Get(), to.Get(), color.Resolve(drawer));
}

void YBarMeter::Range2Colors::Paint(const YBarMeter& meter, YDrawer& drawer) const
{
    // Read once, so that both parts use the same bounds even if a value changes meanwhile.
    const double start = from.Get(), end = to.Get();
    // A range wholly above the threshold paints nothing here: from 0.7 to 0.9 with a threshold of
    // 0.5, this call gets 0.7 to 0.5, which PaintRange rejects.
    meter.PaintRange(drawer, start, std::min(end, threshold), lowColor.Resolve(drawer));
    if (end > threshold) {
        meter.PaintRange(drawer, std::max(start, threshold), end, highColor.Resolve(drawer));
    }
}

YBarMeter::YBarMeter(YControl* parent, const YString& name)
    : YControl(parent, name)
{
    controlType = YControlType::NoBackground;
    tabStop = false;
}

YBarMeter::YBarMeter(
    YControl* parent, const YString& name, TextPlace place, YStdFont textFont, int32_t textExtent)
    : YBarMeter(parent, name)
{
    const YSide side = place == TextPlace::Right ? YSide::Right : YSide::Bottom;
    text = &AddLayout<YLayoutSide>(side).Add<YButton>("text", YString());
    text->SetStyleElementKind(false);
    text->SetFont(textFont);
    text->layoutRatio = {0, 0};
    Along(text->minClientSize, AxisAcross(side)) = textExtent;
    text->OnClick.AddHandler<&YBarMeter::PassOnTextClick>(this);
}

YSize YBarMeter::GetMinimalContentSize()
{
    return {GetStyle().ScaleX(leastExtent), GetStyle().ScaleY(leastExtent)};
}

void YBarMeter::Paint(YDrawer& drawer)
{
    PaintRange(drawer, minimum, maximum, ScaleAlpha(drawer.GetColor(YStdColor::Shape), kTrackAlpha));
    for (const auto& range : ranges) {
        if (range->enabled) {
            range->Paint(*this, drawer);
        }
    }
}

void YBarMeter::PaintRange(YDrawer& drawer, double from, double to, YColor color) const
{
    const double start = (from - minimum) / (maximum - minimum);
    const double end = (to - minimum) / (maximum - minimum);
    // Comparisons with NaN are false, so such bounds paint nothing. An end at the minimum doesn't
    // count either, which leaves a meter at rest without a lit segment.
    const bool isOnScale = from <= to && start <= 1 && end > 0; // and a number
    if (!isOnScale || clientRect.IsEmpty() || segmentPitch < 1) {
        return;
    }
    const YAxis along = clientRect.GetHeight() < clientRect.GetWidth() ? YAxis::Horizontal : YAxis::Vertical;
    // Segments count from 0: 100 pixels with a pitch of 4 have 0 to 24, and the fraction 0.5 falls
    // on segment 12.
    const int32_t lastSegment = (LengthOf(clientRect, along) - 1) / segmentPitch;
    const auto findSegment = [&](double fraction) {
        return static_cast<int32_t>(RoundHalfUp(lastSegment * std::clamp(fraction, 0.0, 1.0)));
    };
    // The last segment is included, so even a range with equal bounds shows one.
    for (int32_t index = findSegment(start), last = findSegment(end); index <= last; ++index) {
        PaintSegment(drawer, along, index, color);
    }
}

void YBarMeter::PaintSegment(YDrawer& drawer, YAxis along, int32_t index, YColor color) const
{
    constexpr YColorOp kBlend = YColorOp::Alphablend;
    // A pitch of 4 gives three pixels and a gap, a pitch of 2 one pixel and a gap. With a pitch of
    // 1 the limit of 0 keeps the one pixel, and there is no gap.
    const int32_t rest = std::max(0, segmentPitch - 2); // after its first pixel, up to the gap
    YRect segment = clientRect;
    if (along == YAxis::Horizontal) {
        segment.left += index * segmentPitch;
        segment.right = segment.left + rest;
    } else {
        // Columns grow upwards, so segment 0 is at the bottom.
        segment.bottom -= index * segmentPitch;
        segment.top = segment.bottom - rest;
    }

    if (segmentPitch <= kLinePitch) {
        drawer.FillRectangle(segment, color, kBlend);
    } else if (segmentPitch == kRoundedPitch && along == YAxis::Vertical) {
        for (int32_t y = segment.top; y <= segment.bottom; ++y) {
            // The middle one of the three lines has the plain colour, and the two around it are
            // shaded.
            drawer.FillRectangle({segment.left, y, segment.right, y},
                y == segment.top + 1 ? color : GetShade(color, kShadeAmount), kBlend);
        }
    } else {
        drawer.FillRectangleGradient(segment, color, GetShade(color, kShadeAmount),
            along == YAxis::Horizontal ? YGradientDirection::LeftToRight : YGradientDirection::TopToBottom,
            kBlend);
    }
}

void YBarMeter::PassOnTextClick() { OnTextClick.Fire({text}); }
