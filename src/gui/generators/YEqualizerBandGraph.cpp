/*
 * Draws the bands of an equalizer as points with width handles, and turns the mouse into changes
 * of them. HandleEvent first ends a finished or lost drag, then moves the dragged part or finds
 * with HitTest what lies under the pointer. Changes made by mouse go through Edit, which takes the
 * equalizer's lock, clamps the band and posts OnPointChange. Painting and hit tests work on
 * copies, so the lock is held only while copying. Both rely on the zoom and radius of the last
 * UpdateMapping.
 */
#include "gui/generators/YEqualizerBandGraph.h"

#include "core/Globals.h"
#include "core/text/NumberText.h"
#include "dsp/equalizer/BandTexts.h"
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/generators/YEqualizerPictures.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/help/HelpTexts.h"
#include "gui/style/BandColors.h"
#include "gui/window/YStyle.h"
#include "io/xml/YStoreContext.h"

#include <cmath>

using YAudioFilters::FilterType;

namespace {

constexpr YColorOp kBlend = YColorOp::Alphablend;
constexpr int32_t kBandCount = YEqualizerBase::kBandCount;

// In the style's units.
constexpr int32_t kPlainRadius = 5; // of a point without a picture
constexpr double kShortestArm = 10;
constexpr double kArmTravel = 40;
constexpr int32_t kHandleHeight = 3; // above and below the arm

constexpr uint8_t kSwitchedOffAlpha = 115;
constexpr uint8_t kHandleAlpha = 221;

// What a pixel or a notch moves, of the whole range.
constexpr double kFineStep = 0.0005;
// At 0.005 a pixel, a handle takes 200 pixels for the whole range, and with the fine step 2000. A
// wheel step of 0.025 takes 40 notches.
constexpr double kHandleStep = 0.005;
constexpr double kWheelStep = 0.025;

} // namespace

YGraphRanges GetEqualizerRanges()
{
    return {
        {LogFrequencyMin, LogFrequencyMax}, {-YEqualizerBase::kHighestGain, YEqualizerBase::kHighestGain}};
}

// Relies on the order of the enumerators: a type placed after HighShelf counts as having no gain.
bool HasGain(FilterType type) { return type <= FilterType::HighShelf; }

bool HasQ(FilterType type) { return type != FilterType::LowPass6 && type != FilterType::HighPass6; }

YEqualizerBase::BandPoint CopyBand(const YEqualizerBase& equalizer, int32_t index)
{
    const YLockGuard guard(equalizer.lock);
    // The copy is made before the guard lets go of the lock, so the caller gets a band that is not
    // half changed.
    return equalizer.bands[index];
}

YEqualizerBandGraph::YEqualizerBandGraph(
    YEqualizerBase& equalizer, std::shared_ptr<YEqualizerPictures> pictures)
    : equalizer(equalizer)
    , pictures(std::move(pictures))
{
}

void YEqualizerBandGraph::CollectHelp(YXMLItem& item)
{
    WriteBuiltInHelp(item, YHelpKind::PullPointGraph);
    WriteBuiltInHelp(item, YHelpKind::BandGraph);
}

// ---- The bands

bool YEqualizerBandGraph::Store(YXMLItem& item)
{
    const YLockGuard guard(equalizer.lock);
    equalizer.StoreBandList({YStoreMode::Store, item});
    return true;
}

void YEqualizerBandGraph::Load(YXMLItem& item)
{
    const YLockGuard guard(equalizer.lock);
    equalizer.StoreBandList({YStoreMode::Load, item});
    // Loading posts no OnPointChange, so the filters are updated here, still under the lock.
    equalizer.UpdateFilters();
}

YEqualizerBandGraph::Bands YEqualizerBandGraph::CopyBands() const
{
    const YLockGuard guard(equalizer.lock);
    return std::to_array(equalizer.bands);
}

// The one way for mouse changes into a band. Clamping after each change lets callers add steps
// without checking the range themselves. The change runs with the lock held, so it must not call
// CopyBands or anything else that takes it.
template <typename Change> void YEqualizerBandGraph::Edit(int32_t band, const Change& change)
{
    {
        const YLockGuard guard(equalizer.lock);
        change(equalizer.bands[band]);
        equalizer.bands[band].Clamp();
    }
    // Posted outside the inner block, when the lock has been released.
    OnPointChange.Post({this, band});
}

// ---- What lies where

void YEqualizerBandGraph::UpdateMapping(YGraphEditor& editor)
{
    constexpr int32_t kLongLength = 1000;
    YGraphWithRanges::UpdateMapping(editor);
    // Scaling a long length keeps the fraction that scaling a single unit could lose to rounding:
    // 1000 becoming 1250 gives 1.25.
    zoom = 1.0 * editor.GetStyle().ScaleX(kLongLength) / kLongLength;
    const int32_t pictureWidth = pictures->points[0].GetWidth();
    // The first picture's size stands for all points. A width of 20 at zoom 1.5 gives a radius of
    // 15; a width of 0 means no picture, and kPlainRadius is scaled instead.
    radius = RoundPixel(zoom * (pictureWidth > 0 ? pictureWidth / 2 : kPlainRadius));
}

// From the middle of the point to the end of an arm, in pixels. At zoom 1 and radius 5, a width of
// 0.5 gives 5 + 10 + 20 = 35.
int32_t YEqualizerBandGraph::GetHandleDistance(double width) const
{
    return radius + RoundPixel(zoom * (kShortestArm + kArmTravel * width));
}

// Points go before handles, and those that are on before the others.
std::optional<YEqualizerBandGraph::Hit> YEqualizerBandGraph::HitTest(YPoint place) const
{
    const Bands bands = CopyBands();
    std::optional<Hit> point, handle;
    for (int32_t i = 0; i < kBandCount; ++i) {
        const BandPoint& band = bands[i];
        const YPoint offset =
            place - YPoint{TruncatePixel(xMapping.ToPixel(band.x)), TruncatePixel(yMapping.ToPixel(band.y))};
        if (std::abs(offset.y) > radius) {
            continue;
        }
        if (std::abs(offset.x) <= radius) {
            // An enabled band ends the search, so of overlapping ones the lowest index wins, which
            // is also the one painted on top. A band that is off is only remembered, as a later
            // one may be on.
            point = {i, Part::Point};
            if (band.enabled) {
                break;
            }
        } else if (!handle && band.enabled && HasQ(band.type) && std::abs(offset.x) <= GetHandleDistance(1)) {
            handle = {i, offset.x < 0 ? Part::LeftHandle : Part::RightHandle};
        }
    }
    return point ? point : handle;
}

std::optional<YStdCursor> YEqualizerBandGraph::GetCursor(YGraphEditor& editor, YPoint place, YCursor*&)
{
    // While dragging, the part held decides, even when the pointer has left the point or the graph
    // area.
    if (drag) {
        return drag->part == Part::Point ? YStdCursor::Move : YStdCursor::Hollow;
    }
    const std::optional<Hit> hit = HitTest(place);
    if (!hit || !editor.GetGraphArea().Contains(place)) {
        return {};
    }
    return hit->part == Part::Point ? YStdCursor::Move : YStdCursor::ArrowLeftRight;
}

// ---- The mouse

bool YEqualizerBandGraph::HandleEvent(YGraphEditor& editor, const YSystemEvent& event)
{
    using enum YEventType;
    // A press or double click during a drag means that its release never came here.
    const bool endsDrag = event.type == LeftUp || event.type == LeftDown || event.type == LeftDoubleClick
        || IsLeftDragLost(event);
    if (endsDrag && EndDrag()) {
        editor.Repaint();
        // Only the release is used up by ending the drag. A press goes on below and may begin the
        // next one.
        if (event.type == LeftUp) {
            return true;
        }
    }

    const YPoint place = editor.GetPoint(event);
    // Comes before the test of the graph area, so that a drag goes on outside it.
    if (event.type == MouseMove && drag) {
        drag->part == Part::Point ? DragPoint(event, place) : DragHandle(editor, event, place);
        editor.Repaint();
        return true;
    }
    if (!event.IsMouse() || !editor.GetGraphArea().Contains(place)) {
        return false;
    }

    bool isTaken = false;
    switch (event.type) {
    case LeftDown:
        if (const std::optional<Hit> hit = HitTest(place)) {
            BeginDrag(*hit, place);
            isTaken = true;
        }
        break;
    case RightDown: {
        const std::optional<Hit> hit = HitTest(place);
        // Kept for OnRightUp, which acts only if the button is released over the same band. A
        // press beside all bands clears it.
        rightPressedBand = hit ? std::optional(hit->band) : std::nullopt;
        return hit.has_value();
    }
    case RightUp: isTaken = OnRightUp(place); break;
    case LeftDoubleClick: isTaken = OnDoubleClick(place); break;
    case MouseWheel: isTaken = OnWheel(event, place); break;
    default: break;
    }
    if (isTaken) {
        editor.Repaint();
    }
    return isTaken;
}

void YEqualizerBandGraph::BeginDrag(Hit hit, YPoint place)
{
    drag = hit;
    lastPlace = place;
    const YLockGuard guard(equalizer.lock);
    equalizer.selectedBand = hit.band;
}

bool YEqualizerBandGraph::EndDrag()
{
    if (!drag) {
        return false;
    }
    // The drag is cleared before Edit runs. The band itself stays as it is: Edit is used to
    // deselect under the lock and to post the change.
    Edit(std::exchange(drag, {})->band, [this](BandPoint&) { equalizer.selectedBand = -1; });
    return true;
}

void YEqualizerBandGraph::DragPoint(const YSystemEvent& event, YPoint place)
{
    const YPoint step = place - std::exchange(lastPlace, place);
    const bool isFine = event.IsHeld(YKey::Ctrl);
    Edit(drag->band, [&](BandPoint& band) {
        if (!event.IsHeld(YKey::Shift)) {
            // With Ctrl the point moves by steps from where it is, 10 pixels being 0.5% of the
            // range; otherwise it jumps to the pointer. Shift holds the frequency, Alt the gain.
            band.x = isFine ? band.x + step.x * kFineStep * ranges.x.GetLength() : xMapping.ToValue(place.x);
        }
        if (!event.IsHeld(YKey::Alt)) {
            // Pixels grow downwards and gains upwards, hence the minus.
            band.y = isFine ? band.y - step.y * kFineStep * ranges.y.GetLength() : yMapping.ToValue(place.y);
        }
    });
}

void YEqualizerBandGraph::DragHandle(YGraphEditor& editor, const YSystemEvent& event, YPoint place)
{
    if (place == lastPlace) { // as after the pointer was put back
        return;
    }
    // Positive when pulled away from the point, on either side. The left handle going from x = 100
    // to 96 gives 4, which widens the band by 0.02.
    const int32_t outward = drag->part == Part::LeftHandle ? lastPlace.x - place.x : place.x - lastPlace.x;
    const double step = event.IsHeld(YKey::Ctrl) ? kFineStep : kHandleStep;
    Edit(drag->band, [&](BandPoint& band) { band.width += outward * step; });
    // Putting the pointer back keeps the screen's edge from ending the pull. Where that fails, the
    // next step is counted from the new place.
    if (!editor.SetCursorPosition(lastPlace)) {
        lastPlace = place;
    }
}

bool YEqualizerBandGraph::OnRightUp(YPoint place)
{
    const std::optional<int32_t> pressed = std::exchange(rightPressedBand, {});
    // Without a remembered press the optional is empty and equals no band, so a stray release does
    // nothing.
    if (const std::optional<Hit> hit = HitTest(place); hit && hit->band == pressed) {
        if (hit->part == Part::Point) {
            OnPointRightClick.Post({this, hit->band});
        } else {
            ResetWidth(hit->band);
        }
    }
    return pressed.has_value();
}

bool YEqualizerBandGraph::OnDoubleClick(YPoint place)
{
    const std::optional<Hit> hit = HitTest(place);
    if (!hit) {
        return PlaceUnusedBand(place);
    }
    if (hit->part == Part::Point) {
        Edit(hit->band, [](BandPoint& band) { band.enabled = !band.enabled; });
    } else {
        ResetWidth(hit->band);
    }
    return true;
}

// The nearest of those that are off starts anew under the pointer.
bool YEqualizerBandGraph::PlaceUnusedBand(YPoint place)
{
    const BandPoint placed{.x = xMapping.ToValue(place.x), .y = yMapping.ToValue(place.y)};
    const Bands bands = CopyBands();
    // Bands that are on count as infinitely far, so one of them is found only if none is off.
    // Distances are in the graph's values, not in pixels.
    const auto nearest = std::ranges::min_element(bands, {}, [&](const BandPoint& band) {
        return band.enabled ? HUGE_VAL : std::hypot(band.x - placed.x, band.y - placed.y);
    });
    if (nearest->enabled) {
        return false;
    }
    // The iterator points into the local copy, so only its index can be used for the equalizer's
    // own band.
    const auto index = static_cast<int32_t>(nearest - bands.begin());
    Edit(index, [&](BandPoint& band) { band = placed; });
    // The button is still down, so the new point follows the pointer until the release.
    BeginDrag({index, Part::Point}, place);
    return true;
}

bool YEqualizerBandGraph::OnWheel(const YSystemEvent& event, YPoint place)
{
    const std::optional<Hit> hit = HitTest(place);
    if (!hit || hit->part != Part::Point || !HasQ(CopyBand(equalizer, hit->band).type)) {
        return false;
    }
    const double step = event.IsHeld(YKey::Ctrl) ? kFineStep : kWheelStep;
    Edit(hit->band, [&](BandPoint& band) { band.width += GetWheelSteps(event) * step; });
    return true;
}

void YEqualizerBandGraph::ResetWidth(int32_t index)
{
    Edit(index, [](BandPoint& band) { band.width = BandPoint().width; });
}

// ---- Painting

void YEqualizerBandGraph::Paint(YGraphEditor& editor, YDrawer& drawer)
{
    const Bands bands = CopyBands();
    const RestoreDrawerClip clip(drawer);
    drawer.SetClipRect(drawer.GetClipRect().ClippedTo(editor.GetGraphArea()));
    // Backwards, so that the first band is painted last and lies on top, as HitTest expects.
    for (int32_t i = kBandCount; i-- > 0;) {
        PaintBand(drawer, i, bands[i]);
    }
    if (drag) {
        const BandPoint& band = bands[drag->band];
        editor.SetHoverText(drag->part != Part::Point ? "Q\n" + FormatBandQ(band.width)
                : pointText                           ? pointText(*this, band)
                                                      : editor.FormatPoint(band.x, band.y));
    }
}

void YEqualizerBandGraph::PaintBand(YDrawer& drawer, int32_t index, const BandPoint& band)
{
    const int32_t x = RoundPixel(xMapping.ToPixel(band.x)), y = RoundPixel(yMapping.ToPixel(band.y));
    // Both factors multiply: in a fully opaque drawer a band that is off gets an alpha of 115 out
    // of 255.
    const YColor color =
        ScaleAlpha(ScaleAlpha(BandColors[index], static_cast<uint8_t>(drawer.GetContentAlpha())),
            band.enabled ? 255 : kSwitchedOffAlpha);

    if (band.enabled && HasQ(band.type)) {
        const YColor armColor = ScaleAlpha(color, kHandleAlpha);
        const int32_t distance = GetHandleDistance(band.width), height = drawer.ScaleY(kHandleHeight);
        // The arms stop short of the end pieces and begin at the point's edge, since translucent
        // fills would show denser where they overlap.
        drawer.FillRectangle({x - distance + 2, y - 1, x - radius, y + 1}, armColor, kBlend);
        drawer.FillRectangle({x + radius, y - 1, x + distance - 2, y + 1}, armColor, kBlend);
        for (const int32_t end : {x - distance, x + distance}) {
            drawer.FillRectangle({end - 1, y - height, end + 1, y + height}, armColor, kBlend);
        }
    }

    // In another zoom the picture would be blurred.
    const YRect square{x - radius, y - radius, x + radius, y + radius};
    // The picture is used only if its half width equals the radius in pixels; otherwise a circle
    // with the band's number, counted from 1, takes its place.
    if (YBitmap& picture = pictures->points[index]; picture.GetWidth() / 2 == radius) {
        drawer.BitBlt(square, picture, {}, color.alpha, kBlend);
    } else {
        drawer.FillCircle({x, y}, radius, color, kBlend);
        drawer.AlignedTextOut(*drawer.GetStdFont(YStdFont::Bold), square, IntegerToString(index + 1),
            TextHCenter | TextVCenter | TextSingleLine, drawer.GetColor(YStdColor::Dark), kBlend);
    }
}
