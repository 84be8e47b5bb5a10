// How a textured style paints backgrounds and the parts of widgets.

#include "gfx/Shading.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YControlValue.h"
#include "gui/widgets/YProgressBar.h"
#include "gui/widgets/YScrollBar.h"

#include <cmath>
#include <numbers>

namespace {

constexpr uint8_t kSizeGripAlpha = 180;
constexpr uint8_t kAlphaBetweenDots = 128; // of a tree's lines

// A value without a number counts as 0.
double ClampFraction(double fraction) { return fraction > 0 ? std::min(fraction, 1.0) : 0; }

// A description may give any control the type of a value control.
double GetValuePosition(const YControl& control)
{
    const auto* const editor = dynamic_cast<const YControlValue*>(&control);
    return editor ? editor->GetNormalized() : 0;
}

double GetProgress(const YControl& control)
{
    const auto* const bar = dynamic_cast<const YProgressBar*>(&control);
    return bar ? bar->GetNormalizedValue() : 0;
}

YCheckMark GetCheckMark(YControl& control)
{
    auto* const box = dynamic_cast<YCheckBox*>(&control);
    // A control that has the type but not the class gets a default mark, so it is still painted.
    if (!box) {
        return {};
    }
    const YCheckBoxState state = box->GetCheck();
    const YCheckBox::StateImage& own = box->GetStateImage(state);
    return {state, box->IsInGroup(), own.bitmap, own.alpha};
}

// The value button has room for each value that a tracker shows.
int32_t CountValues(const YControl& tracker)
{
    const auto* const editor = dynamic_cast<const YControlValue*>(&tracker);
    // An editor with a maximum edits a range and shows two numbers.
    return editor && editor->GetValue(YValueEnd::Maximum) ? 2 : 1;
}

int32_t GetTextRoom(const YControl& tracker)
{
    const auto* const editor = dynamic_cast<const YControlValue*>(&tracker);
    return editor ? editor->GetTextRoom() : 0;
}

std::pair<double, double> GetCoveredRange(const YControl& tracker)
{
    const auto* const editor = dynamic_cast<const YControlValue*>(&tracker);
    // A range is covered from its lower value to its upper one; a single value is covered from the
    // start of the track.
    if (editor && editor->GetValue(YValueEnd::Maximum)) {
        return {editor->GetNormalized(), editor->GetNormalized(YValueEnd::Maximum)};
    }
    return {0, GetValuePosition(tracker)};
}

// None where it would leave too little of the track.
std::optional<int32_t> GetValueButtonWidth(
    const YValueBarImages& bar, int32_t controlWidth, int32_t valueCount, int32_t textRoom)
{
    if (!bar.valueButton) {
        return std::nullopt;
    }
    // The button takes the larger of its pictures' width, once per value, and the room its text
    // asks for. With 50 per value, two values and a text room of 80 that is 100, and the control
    // must be at least 130 wide to get it. Painting, mouse positions and the button's rectangle
    // all ask here, so they agree on whether there is a button.
    const int32_t width = std::max(valueCount * bar.valueButton->GetNormal().GetNeededSize().x, textRoom);
    return controlWidth >= 1.3 * width ? std::optional(width) : std::nullopt;
}

void DrawValueBar(const YValueBarImages& bar, YDrawer& drawer, const YRect& track, YVisualState state,
    double from, double to)
{
    // Positions are pixels, with the right edge included. A track from 0 to 99 with an end border
    // of 5 has a length of 89: fraction 0 falls on 5, 0.5 on 49 and 1 on 94.
    const double length = track.right - track.left - 2 * bar.endBorder;
    const auto place = [&](double fraction) {
        return track.left + bar.endBorder + static_cast<int32_t>(length * ClampFraction(fraction));
    };
    const auto drawBetween = [&](const YImageSet& set, int32_t left, int32_t right) {
        // The set is laid out over the whole track and only clipped to the part, so its picture
        // stays in place while the value moves.
        DrawImageSetClipped(set, drawer, track, {left, track.top, right, track.bottom}, state);
    };
    // An overlaying selector needs the complete bar beneath it. Otherwise the bar is drawn only on
    // both sides of the selector, one pixel away from its ends, and does not show through it.
    if (bar.selectorOverlays) {
        DrawImageSet(bar.image, drawer, track, state);
    } else {
        drawBetween(bar.image, track.left, place(from) - 1);
        drawBetween(bar.image, place(to) + 1, track.right);
    }
    drawBetween(bar.selector, place(from), place(to));
}

// It runs clockwise, from the lower left over the top.
void DrawRotarySelector(const YRotaryImages& rotary, YDrawer& drawer, YPoint centre, YSize radius,
    YVisualState state, double value)
{
    using std::numbers::pi;
    // The angle is measured from the left, and a growing one turns over the top to the right. With
    // a base angle of pi / 4, value 0 gives -pi / 4, the lower left; 0.5 gives pi / 2, straight
    // up; and 1 gives 5 pi / 4, the lower right. The base angle is thus the gap on each side of
    // the bottom.
    const double angle = 2 * (pi - rotary.baseAngle) * ClampFraction(value) + rotary.baseAngle - pi / 2;
    const auto reach = [&](int32_t length, double direction) {
        // Both steps cut to whole pixels. At the top, a radius of 20 with a ratio of 0.8 gives -20
        // and then -16.
        return Zoomed(Zoomed(length, direction), rotary.selectorRatio);
    };
    const YSize size = rotary.selector.GetNormal().GetFirstImageSize();
    // Half the picture's size is taken off so that its middle, not its corner, lies on the circle.
    const YPoint corner = centre
        + YPoint{
            reach(radius.x, -std::cos(angle)) - size.x / 2, reach(radius.y, -std::sin(angle)) - size.y / 2};
    DrawImageSet(rotary.selector, drawer, YRect{0, 0, size.x - 1, size.y - 1}.MovedTo(corner), state);
}

// The largest size of the picture's shape that fits.
YSize FitInto(YSize picture, YSize room)
{
    // Keeps the divisions below away from zero; a picture or room without an area leaves the size
    // as it is.
    if (picture.x <= 0 || picture.y <= 0 || room.x <= 0 || room.y <= 0) {
        return picture;
    }
    // The axis that is tighter decides. A picture of 100 by 50 in a room of 50 by 50 has the
    // ratios 2 and 1, so it is halved to 50 by 25. Small pictures grow by the same rule.
    const double factor =
        1 / std::max(static_cast<double>(picture.x) / room.x, static_cast<double>(picture.y) / room.y);
    return {Zoomed(picture.x, factor), Zoomed(picture.y, factor)};
}

void DrawSizeGrip(YDrawer& drawer, const YRect& window)
{
    YArray<YPoint> corners;
    // The corners of a small triangle whose right angle lies two pixels in from the window's lower
    // right corner, with sides of four pixels.
    for (const YPoint fromCorner : {YPoint{6, 2}, YPoint{2, 2}, YPoint{2, 6}}) {
        corners.Add(YPoint{window.right, window.bottom} - fromCorner);
    }
    drawer.FillPolygon(
        corners, ScaleAlpha(drawer.GetColor(YStdColor::Shape), kSizeGripAlpha), YColorOp::Alphablend);
}

template <typename Marks> auto& ForCheckState(const Marks& marks, YCheckBoxState state)
{
    // A state that is neither off nor grayed counts as on.
    return state == YCheckBoxState::Off   ? marks.off
        : state == YCheckBoxState::Grayed ? marks.grayed
                                          : marks.on;
}

YVisualState GetItemState(YDrawer& drawer, YItemLook look)
{
    YVisualState state = drawer.GetState();
    // An item looks enabled only if both the drawer's state and the item itself are.
    state.enabled &= look.enabled;
    return state;
}

} // namespace

void YTexturedStyle::DrawControlBackground(YControl& control, YDrawer& drawer)
{
    const YControlType type = control.controlType;
    const YImageSet* const background = images.GetBackground(type);
    // A type without a background draws nothing at all, not even its caption.
    if (!background) {
        return;
    }
    const YRect rectangle = GetControlRect(control);
    const YVisualState state = control.GetVisualState();
    // Types that show a value return from here with their own drawing. The rest leave the switch
    // and get a caption frame or a plain background.
    switch (type) {
    case YControlType::CheckBox: return DrawCheckBox(drawer, rectangle, state, GetCheckMark(control));
    case YControlType::Tracker: {
        const auto [from, to] = GetCoveredRange(control);
        return DrawTracker(drawer, rectangle, state, from, to, CountValues(control), GetTextRoom(control));
    }
    case YControlType::ProgressBar: return DrawProgressBar(drawer, rectangle, state, GetProgress(control));
    case YControlType::Rotator: return DrawRotator(drawer, rectangle, state, GetValuePosition(control));
    case YControlType::Knob: return DrawKnob(drawer, rectangle, state, GetValuePosition(control));
    case YControlType::HScrollBar:
    case YControlType::VScrollBar:
        // Any control may carry a scroll bar's type. One that is no YScrollBar has no thumb to
        // compute and gets the plain background.
        if (auto* const bar = dynamic_cast<YScrollBar*>(&control)) {
            const YScrollBarImages& parts = GetScrollBarImages(bar->GetOrientation());
            // The arrow size is the one that HandleScrollBarMouse passes on, so the thumb is drawn
            // where the mouse finds it.
            const YScrollBar::Thumb thumb = bar->ComputeThumb(parts.arrowSize, parts.GetLeastThumbLength());
            return DrawScrollBar(drawer, rectangle, state, bar->GetOrientation(), thumb.start, thumb.end);
        }
        break;
    default: break;
    }
    if (const YCaptionImages* const caption = images.GetCaptionImages(type, control.captionType)) {
        DrawFramedBackground(*background, *caption, control, drawer);
    } else {
        DrawImageSet(*background, drawer, rectangle, state);
    }
    // Drawn last, on top of the frame, and for a window that can be resized on at least one axis.
    if (type == YControlType::Window && (control.resizableX || control.resizableY)) {
        DrawSizeGrip(drawer, rectangle);
    }
}

void YTexturedStyle::DrawCheckBox(
    YDrawer& drawer, const YRect& rectangle, YVisualState state, const YCheckMark& mark) const
{
    const YCheckBoxImages& box = mark.isRadio ? images.radioButton : images.checkBox;
    // The box's image covers the whole control, but the mark goes into a strip at its left that is
    // as wide as the icon size.
    DrawImageSet(box.image, drawer, rectangle, state);

    YRect area = rectangle;
    area.right = area.left + GetStdMetric(YStdMetric::CheckBoxIconSize);
    // A bitmap set on the control for this state replaces the style's mark.
    if (mark.ownBitmap) {
        drawer.AlignedBlt(
            area, *mark.ownBitmap, mark.ownBitmap->GetBounds(), {}, mark.ownAlpha, YColorOp::Alphablend);
    } else {
        DrawImageSetAligned(ForCheckState(box, mark.state), drawer, area, state);
    }
}

void YTexturedStyle::DrawTracker(YDrawer& drawer, const YRect& rectangle, YVisualState state, double from,
    double to, int32_t valueCount, int32_t textRoom) const
{
    YRect track = rectangle;
    if (const std::optional<int32_t> width =
            GetValueButtonWidth(images.tracker, rectangle.GetWidth(), valueCount, textRoom)) {
        YRect button = rectangle;
        // Both edges belong to the button, so it covers one pixel more than the width. In a
        // control from 0 to 199 with a width of 50, the button runs from 149 to 199 and the track
        // from 0 to 148. GetTrackerFraction subtracts the same 51.
        button.left = rectangle.right - *width;
        DrawImageSet(*images.tracker.valueButton, drawer, button, state);
        track.right = button.left - 1;
    }
    DrawValueBar(images.tracker, drawer, track, state, from, to);
}

void YTexturedStyle::DrawProgressBar(
    YDrawer& drawer, const YRect& rectangle, YVisualState state, double progress) const
{
    // At zero the selector is left out altogether; DrawValueBar would still draw it one pixel
    // wide.
    if (progress > 0) {
        DrawValueBar(images.progressBar, drawer, rectangle, state, 0, progress);
    } else {
        DrawImageSet(images.progressBar.image, drawer, rectangle, state);
    }
}

void YTexturedStyle::DrawRotator(
    YDrawer& drawer, const YRect& rectangle, YVisualState state, double value) const
{
    const YRotaryImages& rotator = images.rotator;
    const YSize room{rectangle.GetWidth(), rectangle.GetHeight()};
    const YSize size = FitInto(rotator.image.GetNormal().GetFirstImageSize(), room);
    // The centre moves up by half the height of the value button, which leaves room for it below.
    // In a room 80 high with a button of 20, the centre is 30 from the top.
    const YPoint centre{
        rectangle.left + room.x / 2, rectangle.top + (room.y - rotator.valueButton.GetNormal().size.y) / 2};
    const YSize radius{size.x / 2, size.y / 2};
    // Built around the origin and then moved, so that the picture and the selector turn about the
    // same point.
    DrawImageSet(
        rotator.image, drawer, YRect{-radius.x, -radius.y, radius.x, radius.y}.MovedBy(centre), state);
    DrawRotarySelector(rotator, drawer, centre, radius, state, value);
}

void YTexturedStyle::DrawKnob(YDrawer& drawer, const YRect& rectangle, YVisualState state, double value) const
{
    const YRotaryImages& knob = images.knob;
    YRect face = rectangle;
    // The width follows the vertical zoom, not the horizontal one, so unequal factors do not
    // flatten the knob.
    face.right = face.left + ScaleY(knob.image.GetNormal().GetFirstImageSize().x) - 1; // it stays round
    DrawImageSet(knob.image, drawer, face, state);
    // The value button is laid over the whole control, beside the face as well, and the selector
    // comes last so that nothing hides it.
    DrawImageSet(knob.valueButton, drawer, rectangle, state);
    const YSize radius{face.GetWidth() / 2, face.GetHeight() / 2};
    DrawRotarySelector(knob, drawer, YPoint{face.left, face.top} + radius, radius, state, value);
}

void YTexturedStyle::DrawScrollBar(YDrawer& drawer, const YRect& rectangle, YVisualState state, YAxis axis,
    int32_t thumbStart, int32_t thumbEnd) const
{
    const auto [left, top, right, bottom] = rectangle;
    // The thumb's start and end count from the beginning of the bar, so they are added to its left
    // or top edge; across the bar the thumb fills it.
    const YRect thumb = axis == YAxis::Horizontal ? YRect{left + thumbStart, top, left + thumbEnd, bottom}
                                                  : YRect{left, top + thumbStart, right, top + thumbEnd};
    DrawImageSet(GetScrollBarImages(axis).image, drawer, rectangle, state);
    DrawImageSet(GetScrollBarImages(axis).locator, drawer, thumb, state);
}

const YScrollBarImages& YTexturedStyle::GetScrollBarImages(YAxis axis) const
{
    return axis == YAxis::Horizontal ? images.horizontalScrollBar : images.verticalScrollBar;
}

// Works back from a mouse position to a value. It leaves out the value button and the end borders,
// as painting does. At a width of 200 with no button and a border of 5, 190 pixels are usable and
// x = 100 gives 95 / 190, or 0.5. Positions beyond the borders give results below 0 or above 1, so
// the caller has to limit them.
double YTexturedStyle::GetTrackerFraction(const YControl& tracker, int32_t x) const
{
    int32_t width = tracker.GetEffectiveSize().x;
    if (const std::optional<int32_t> button =
            GetValueButtonWidth(images.tracker, width, CountValues(tracker), GetTextRoom(tracker))) {
        width -= *button + 1;
    }
    const int32_t usable = width - 2 * images.tracker.endBorder;
    // A track that its borders use up gives 0 instead of a division by zero.
    return usable > 0 ? (static_cast<double>(x) - images.tracker.endBorder) / usable : 0;
}

YRect YTexturedStyle::GetTrackerValueButtonRect(const YControl& tracker) const
{
    YRect rectangle = GetControlRect(tracker);
    const std::optional<int32_t> width =
        GetValueButtonWidth(images.tracker, rectangle.GetWidth(), CountValues(tracker), GetTextRoom(tracker));
    // The empty rectangle stands for no button: the style has none, the control is too narrow for
    // it, or it is not a tracker.
    if (!width || tracker.controlType != YControlType::Tracker) {
        return {};
    }
    rectangle.left = std::max(rectangle.GetWidth() - *width, 0);
    return rectangle;
}

void YTexturedStyle::HandleScrollBarMouse(YControl& scrollBar, const YSystemEvent& event)
{
    // The cast to a reference throws for a control that is no YScrollBar. Callers must pass a real
    // one here and to GetScrollBarCursor, while painting puts up with others.
    auto& bar = dynamic_cast<YScrollBar&>(scrollBar);
    bar.HandleMouse(GetScrollBarImages(bar.GetOrientation()).arrowSize, event);
}

YStdCursor YTexturedStyle::GetScrollBarCursor(const YControl& scrollBar, YPoint point) const
{
    const auto& bar = dynamic_cast<const YScrollBar&>(scrollBar);
    return bar.GetCursor(GetScrollBarImages(bar.GetOrientation()).arrowSize, point);
}

void YTexturedStyle::DrawItemCheckBox(YDrawer& drawer, YCheckBoxState state, const YRect& rectangle)
{
    YBitmap& icon = ForCheckState(images.checkIcons, state);
    // ScaleByState works on colours, so the opacity travels as the alpha of a colour that is
    // otherwise not used.
    const uint8_t opacity = ScaleByState({.alpha = images.checkIcons.alpha}, drawer.GetState()).alpha;
    drawer.StretchBlt(rectangle, icon, icon.GetBounds(), opacity, YColorOp::Alphablend);
}

void YTexturedStyle::DrawItemBackground(
    YControl& control, YDrawer& drawer, const YRect& rectangle, YItemLook look)
{
    const YSelectionImages& selection =
        control.controlType == YControlType::Menu ? images.menuSelection : images.listSelection;
    // An item can be both selected and current. The selector is then drawn over the selection, so
    // the order of the two steps shows.
    if (look.selected) {
        DrawImageSet(selection.selectedItem, drawer, rectangle, GetItemState(drawer, look));
    }
    if (look.current) {
        DrawImageSet(selection.selector, drawer, rectangle, GetItemState(drawer, look));
    }
}

void YTexturedStyle::DrawTreeExpander(
    YControl&, YDrawer& drawer, const YRect& rectangle, YPoint crossing, bool expanded)
{
    const auto [left, top, right, bottom] = rectangle;
    const YColor line = ScaleByState(images.tree.line, drawer.GetState());
    const YPoint centre{(left + right) / 2, (top + bottom) / 2};
    // Two pixels smaller than half the width, so the circle stays clear of the edges: a width of
    // 17 gives 6.
    const int32_t radius = rectangle.GetWidth() / 2 - 2;
    // The fill comes first, or it would cover the inner half of the outline.
    drawer.FillCircle(
        centre, radius, ScaleByState(images.tree.fill, drawer.GetState()), YColorOp::Alphablend);
    drawer.Circle(centre, radius, line, YColorOp::Alphablend);

    const int32_t offset = ScaleX(images.tree.crossOffset);
    // The strokes pass through the crossing, not the circle's centre. The two can differ by
    // rounding, and the caller's point is the one that has to meet the tree's lines.
    drawer.MoveTo({left + offset, crossing.y});
    drawer.LineTo({right - offset - 1, crossing.y}, line, YColorOp::Alphablend);
    // The horizontal stroke alone is a minus, for an open branch; a closed one gets the vertical
    // stroke too and shows a plus.
    if (!expanded) {
        drawer.MoveTo({crossing.x, top + offset});
        drawer.LineTo({crossing.x, bottom - offset - 1}, line, YColorOp::Alphablend);
    }
}

void YTexturedStyle::DrawTreeLine(YControl&, YDrawer& drawer, YPoint from, YPoint to)
{
    const YColor line = ScaleByState(images.tree.line, drawer.GetState());
    // Dots alternate between the full line colour and the same colour at about half its alpha, so
    // the line stays visible on light and dark grounds.
    drawer.AlternatingLine(from, to, line, ScaleAlpha(line, kAlphaBetweenDots));
}

void YTexturedStyle::DrawTabSetItem(YControl&, YDrawer& drawer, const YRect& rectangle, bool selected)
{
    DrawImageSet(
        selected ? images.tabSet.selectedItem : images.tabSet.item, drawer, rectangle, drawer.GetState());
}

void YTexturedStyle::DrawMenuBarItem(YControl&, YDrawer& drawer, const YRect& rectangle, YItemLook look)
{
    const YItemImages& bar = images.menuBar;
    DrawImageSet(look.selected ? bar.selectedItem : bar.item, drawer, rectangle, GetItemState(drawer, look));
}

void YTexturedStyle::DrawSplitter(YControl&, YDrawer& drawer, const YRect& rectangle, YAxis bar, bool pressed)
{
    YVisualState state = drawer.GetState();
    // Whether this bar is held down comes from the caller and replaces what the drawer's state
    // says for the control as a whole.
    state.pressed = pressed;
    DrawImageSet(bar == YAxis::Vertical ? images.verticalSplitter : images.horizontalSplitter, drawer,
        rectangle, state);
}
