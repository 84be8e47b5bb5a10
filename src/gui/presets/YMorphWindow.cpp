/*
 * Lets the user blend presets by moving a marker over a pad, and decides what becomes of the
 * result. OnPresetMorph begins the morph in the target, shows the window as a modal dialog and
 * ends the morph by keeping the result, putting it into slot E or restoring. In the window, blend
 * holds the position as two shares from 0 to 1. Painting and hit tests derive pixels from it,
 * while MoveMarkerTo turns pixels back into shares and passes them to the target at once, so the
 * morph follows the drag.
 */
#include "gui/presets/YMorphWindow.h"

#include "core/YException.h"
#include "core/text/Translation.h"
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/dialogs/Messages.h"
#include "gui/richtext/YDORUContent.h"
#include "gui/window/YStyle.h"
#include "gui/window/YSystemEvent.h"
#include "presets/YMorphTarget.h"

#include <algorithm>

namespace {

constexpr int32_t kMarkerRadius = 8; // in the style's units
constexpr YColorOp kBlend = YColorOp::Alphablend;
constexpr const char* kSlotLetters[YMorphTarget::kCornerCount] = {"A", "B", "C", "D"};

// The slot has to be one of the corners, since it picks the letter from kSlotLetters.
bool AskForSlotE(int32_t slot, YControl* owner)
{
    auto question = std::make_unique<YDORUContent>();
    question->text.SetText(FormatText(
        TranslateText(
            "Preset {0} is selected, so what you have morphed replaces it, and the next morphing starts from "
            "other presets than this one.<p><p><b>Would you like to put the result into preset E instead? "
            "This overwrites the settings of E, and leaves A to D as they were."),
        YString(kSlotLetters[slot])));
    return AskYesNoQuestion(YContentData::CreateWithDocument(std::move(question)), owner);
}

// Anything but OK restores. The window is a temporary and is destroyed before the question is
// asked, and the owner is watched because it may go while the window is open. The question comes
// up only for a corner slot, whose preset the result would replace; for a later slot the result is
// simply kept.
YMorphEnd LetUserMorph(YMorphTarget& target, int32_t slot, YControl* ownerControl)
{
    const YControlWatch owner(ownerControl);
    if (YMorphWindow(target, slot, ownerControl).ShowModal(ownerControl) != YModalValue::OK) {
        return YMorphEnd::Restore;
    }
    const bool replacesCorner = slot < YMorphTarget::kCornerCount;
    return replacesCorner && AskForSlotE(slot, owner.Get()) ? YMorphEnd::KeepAsSlotE : YMorphEnd::Keep;
}

} // namespace

YMorphWindow::YMorphWindow(YMorphTarget& target, int32_t activeSlot, YControl* ownerControl)
    : YWindow("ABCDEditor", TranslateText("ABCD morphing"))
    , target(target)
{
    SetOwner(ownerControl);
    CreateOkCancelButtonRow(*this);
    minClientSize = {300, 300};
    paintsWhole = true;
    if (activeSlot < YMorphTarget::kCornerCount) {
        // Slots 0 to 3 give (0, 0), (1, 0), (0, 1) and (1, 1), the order in which PaintCorners
        // places the letters. Another slot leaves the marker in the middle. The target is not
        // told, so nothing changes before the first move.
        blend = {static_cast<double>(activeSlot % 2), static_cast<double>(activeSlot / 2)};
    }
}

int32_t YMorphWindow::GetMarkerRadius() const { return GetStyle().ScaleX(kMarkerRadius); }

YRect YMorphWindow::GetTravelRect() const
{
    // The margin of one radius keeps the whole circle inside the pad when its centre is at an end:
    // with a radius of 8, a pad 300 wide leaves 284 to travel.
    const int32_t radius = GetMarkerRadius();
    return {clientRect.left + radius, clientRect.top + radius, clientRect.right - radius,
        clientRect.bottom - radius};
}

YPoint YMorphWindow::GetMarkerCenter() const
{
    const YRect travel = GetTravelRect();
    return {travel.left + static_cast<int32_t>(travel.GetWidth() * blend.x),
        travel.top + static_cast<int32_t>(travel.GetHeight() * blend.y)};
}

bool YMorphWindow::IsOnMarker(YPoint point) const
{
    // The larger of the two distances counts, so the marker is grabbed by the square around its
    // circle: with a radius of 8, a point 8 right of and 8 below the centre still hits.
    const YPoint distance = point - GetMarkerCenter();
    return std::max(std::abs(distance.x), std::abs(distance.y)) <= GetMarkerRadius();
}

void YMorphWindow::MoveMarkerTo(YPoint center)
{
    // A pointer outside the pad is held at 0 or 1, and a pad too small for any travel divides by 1
    // instead of 0. For example, 71 of 284 gives 0.25.
    const auto share = [](double distance, int32_t span) {
        return std::clamp(distance / std::max(span, 1), 0.0, 1.0);
    };
    const YRect travel = GetTravelRect();
    blend = {
        share(center.x - travel.left, travel.GetWidth()), share(center.y - travel.top, travel.GetHeight())};
    Repaint();
    target.ApplyMorph(blend.x, blend.y);
}

void YMorphWindow::Paint(YDrawer& drawer)
{
    const YRect& pad = clientRect;
    const YPoint center{(pad.left + pad.right) / 2, (pad.top + pad.bottom) / 2};
    const YColor blue = drawer.GetColor(YStdColor::Blue);
    const auto line = [&](YPoint from, YPoint to) {
        drawer.MoveTo(from);
        drawer.LineTo(to, ScaleAlpha(blue, 80), kBlend);
    };
    line({pad.left, pad.top}, {pad.right, pad.bottom});
    line({pad.left, pad.bottom}, {pad.right, pad.top});
    line({center.x, pad.top}, {center.x, pad.bottom});
    line({pad.left, center.y}, {pad.right, center.y});
    drawer.FillCircle(center, drawer.ScaleX(3), blue, kBlend);
    // The marker is drawn after the corners, so it stays visible on top of a letter.
    PaintCorners(drawer);

    const YColor shape = drawer.GetColor(YStdColor::Shape);
    const YPoint marker = GetMarkerCenter();
    drawer.FillCircle(marker, GetMarkerRadius(), ScaleAlpha(shape, 60), kBlend);
    drawer.Circle(marker, GetMarkerRadius(), shape, kBlend);
    drawer.FillCircle(marker, drawer.ScaleX(2), shape, kBlend);
}

void YMorphWindow::PaintCorners(YDrawer& drawer) const
{
    const int32_t side = 2 * GetMarkerRadius();
    // The remainder of the slot picks left or right and the quotient top or bottom. A box is as
    // wide as the marker, so a marker at the end of its travel covers it exactly.
    for (int32_t slot = 0; slot < YMorphTarget::kCornerCount; ++slot) {
        const int32_t left = slot % 2 ? clientRect.right - side : clientRect.left;
        const int32_t top = slot / 2 ? clientRect.bottom - side : clientRect.top;
        const YRect box{left, top, left + side, top + side};
        drawer.FillRectangle(box, drawer.GetColor(YStdColor::Blue), kBlend);
        drawer.AlignedTextOut(
            *GetFont(), box, kSlotLetters[slot], TextHCenter | TextVCenter, YColor{0, 0, 0, 255}, kBlend);
    }
}

bool YMorphWindow::HandleEvent(const YSystemEvent& event)
{
    const YPoint point = YPoint{event.x, event.y} - windowPosition;
    if (event.type == YEventType::LeftDown && clientRect.Contains(point)) {
        // A press beside the marker brings it there first; a press on it moves nothing until the
        // pointer moves.
        if (!IsOnMarker(point)) {
            MoveMarkerTo(point);
        }
        // Keeps the marker from jumping under the pointer: grabbed 5 to the right of its centre,
        // it stays 5 to the left of the pointer throughout the drag.
        grabOffset = point - GetMarkerCenter();
        return true;
    }
    if (grabOffset && event.type == YEventType::MouseMove) {
        MoveMarkerTo(point - *grabOffset);
        return true;
    }
    if (grabOffset && event.type == YEventType::LeftUp) {
        grabOffset.reset();
        return true;
    }
    return YWindow::HandleEvent(event);
}

void YMorphWindow::OnCaptureLost()
{
    // No button release may follow, and without this the marker would go on following the pointer.
    grabOffset.reset();
    YWindow::OnCaptureLost();
}

YStdCursor YMorphWindow::NonClientHitTest(YPoint point, YCursor*& ownCursor)
{
    if (grabOffset) {
        return YStdCursor::Hollow;
    }
    return IsOnMarker(point) ? YStdCursor::Move : YWindow::NonClientHitTest(point, ownCursor);
}

void OnPresetMorph(YMorphTarget& target, YControl* owner)
{
    RunGuarded("OnPresetMorph", [&] {
        const int32_t slot = target.BeginMorph();
        YMorphEnd end = YMorphEnd::Restore;
        // The inner guard catches a failure of the window or the question, so that EndMorph still
        // runs, with end left at Restore. The outer one covers BeginMorph and EndMorph; if
        // BeginMorph fails, there is no morph to end.
        RunGuarded("OnPresetMorph", [&] { end = LetUserMorph(target, slot, owner); });
        target.EndMorph(end);
    });
}
