/*
 * Keeps a visible section of a numeric range and offers a scroll bar and zoom buttons to move and
 * resize it. Changes to the view end in Update, which limits the view, brings the scroll bar,
 * buttons and bound variables into line, and then notifies. The scroll bar works in whole units,
 * so positions are converted on the way in and out.
 */
#include "gui/widgets/YZoomer.h"

#include "gui/help/HelpTexts.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/window/XMLAttributes.h"
#include "values/ValueText.h"

#include <cmath>

namespace {

// One below a power of two, so that kScrollMaximum + 1, the page for a full view, still fits an
// int32_t.
constexpr int32_t kScrollMaximum = (1 << 30) - 1; // stands for the whole range

// What is no number counts as 0.
double ToScrollUnits(double length, double range)
{
    // A range of practically 0 is not divided by. A length of 25 in a range of 100 gives a quarter
    // of kScrollMaximum.
    const double units = (std::fabs(range) < 1e-50 ? length : length / range) * kScrollMaximum;
    // A comparison with NaN is false, so NaN becomes 0 here along with negative results. The upper
    // limit keeps the later casts to int32_t in range.
    return units > 0 ? std::min(units, kScrollMaximum + 1.0) : 0;
}

} // namespace

YZoomer::YZoomer(YControl* parent, const YString& name)
    : YControl(parent, name)
{
    tabStop = false;
    controlType = YControlType::Empty;
    SetDefaultSize();
}

YZoomer::YZoomer(YControl* parent, const YString& name, YAxis axis, double minimum, double maximum,
    YZoomButtons buttons, double minPageLength)
    : YZoomer(parent, name)
{
    this->minPageLength = minPageLength;
    // The parts must exist before the range is set, as that call also sets up the scroll bar and
    // the buttons.
    CreateParts(axis, buttons);
    SetRangeAndView(minimum, maximum, minimum, maximum - minimum);
}

// Runs once per zoomer, from the constructor or from LoadFromXml. Buttons that are not wanted stay
// null, and Update skips them.
void YZoomer::CreateParts(YAxis axis, YZoomButtons buttons)
{
    scrollBar = &Add<YScrollBar>("ScrollBar", axis);
    scrollBar->enableSaveState = false; // it follows from the view
    scrollBar->OnChange.AddHandler<&YZoomer::OnScrollBarChange>(this);
    SetClientControl(scrollBar);

    const auto addButton = [&](const char* name, YStdIcon icon, YHandler<YOnClickParams> handler) {
        YLayout& end = AddLayout<YLayoutSide>(axis == YAxis::Horizontal ? YSide::Right : YSide::Bottom);
        YButton& button = end.Add<YButton>(name, YContentData::CreateWithStdIcon(icon));
        button.controlType = YControlType::NoBackground;
        button.useParentHelp = true;
        button.tabStop = false;
        button.layoutPlacement = YAlignment::Center;
        button.OnClick.AddHandler(handler);
        return &button;
    };
    using Handler = YHandler<YOnClickParams>;
    if (buttons.zoomDefault) {
        zoomDefaultButton =
            addButton("ZoomDefault", YStdIcon::ZoomDefault, Handler::To<&YZoomer::OnZoomDefault>(this));
    }
    if (buttons.zoomOut) {
        zoomOutButton = addButton("ZoomOut", YStdIcon::ZoomOut, Handler::To<&YZoomer::OnZoomOut>(this));
    }
    if (buttons.zoomIn) {
        zoomInButton = addButton("ZoomIn", YStdIcon::ZoomIn, Handler::To<&YZoomer::OnZoomIn>(this));
    }
}

void YZoomer::Update(YNotify notify)
{
    const YWindowLock lock(*this);
    const double range = maximum - minimum;
    // The length is settled first because the last possible start depends on it. The minimum page
    // wins over the range: with 0 to 10 and a minimum of 20, the view is 20 long and starts at 0.
    viewLength = std::max(minPageLength, std::min(viewLength, range));
    viewStart = std::max(minimum, std::min(viewStart, maximum - viewLength));

    // The whole view leaves nothing to scroll.
    const bool showsAll = viewLength >= range;
    if (scrollBar) {
        // Even a tiny view gets a page of at least 1 unit.
        const double page =
            showsAll ? kScrollMaximum + 1 : std::max(1.0, RoundHalfUp(ToScrollUnits(viewLength, range)));
        scrollBar->SetRange(0, kScrollMaximum,
            static_cast<int32_t>(ToScrollUnits(viewStart - minimum, range)), static_cast<int32_t>(page));
        scrollBar->step = static_cast<int32_t>(ToScrollUnits(viewLength * stepFraction, range));
    }
    for (YButton* button : {zoomInButton, zoomOutButton, zoomDefaultButton}) {
        if (button) {
            button->SetEnabled(button == zoomInButton ? viewLength > minPageLength : !showsAll);
        }
    }

    // The bound variables receive the limited view before anyone is notified, so listeners read
    // current values.
    if (boundStart) {
        *boundStart = viewStart;
    }
    if (boundEnd) {
        *boundEnd = viewStart + viewLength;
    }
    if (notify == YNotify::Yes) {
        PostChange();
        if (viewControl) {
            viewControl->Repaint();
        }
    }
}

void YZoomer::SetRangeAndView(
    double newMinimum, double newMaximum, double start, double length, YNotify notify)
{
    minimum = newMinimum;
    maximum = newMaximum;
    viewStart = start;
    viewLength = length;
    Update(notify);
}

void YZoomer::SetViewStart(double start, YNotify notify)
{
    if (std::exchange(viewStart, start) != start) {
        Update(notify);
    }
}

void YZoomer::SetZoomFraction(double fraction, YNotify notify)
{
    const double length = fraction * (maximum - minimum);
    // Keeps the middle of the view. In a range of 0 to 100, a view from 20 to 60 set to 0.2
    // becomes 30 to 50.
    SetRangeAndView(minimum, maximum, viewStart + (viewLength - length) / 2, length, notify);
}

// The place stays where it is in the view, also once the view can shrink no further.
void YZoomer::ZoomAt(double place, double factor, YNotify notify)
{
    // The length is limited before the start is derived from it. With a view of 0 to 100, place 25
    // and factor 0.5, the new view starts at 12.5 and is 50 long, so the place is still a quarter
    // of the way in. Update may then shift the view at the ends of the range.
    const double length = std::max(minPageLength, viewLength * factor);
    const double start = viewLength > 0 ? place - (place - viewStart) * length / viewLength : viewStart;
    SetRangeAndView(minimum, maximum, start, length, notify);
}

// Both line steps use the scroll bar unchecked, so CreateParts must have run.
void YZoomer::ScrollLineBack() { scrollBar->StepBack(YNotify::Yes); }

void YZoomer::ScrollLineForward() { scrollBar->StepForward(YNotify::Yes); }

void YZoomer::OnScrollBarChange()
{
    // The reverse of ToScrollUnits: half of kScrollMaximum in a range of 0 to 200 gives 100 above
    // the minimum.
    viewStart = minimum + (maximum - minimum) * scrollBar->GetPosition() / kScrollMaximum;
    Update(YNotify::Yes);
}

// ---- Help

void YZoomer::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YControl::CollectHelp(item);
    WriteBuiltInHelp(item, YHelpKind::Zoomer);
}

// ---- Description and state

void YZoomer::LoadFromXml(const YXMLItem& item)
{
    YControl::LoadFromXml(item);
    ReadAttribute(item, "mmin", minimum);
    ReadAttribute(item, "mmax", maximum);
    ReadAttribute(item, "minpagesize", minPageLength);
    ReadAttribute(item, "pagesize", viewLength);
    ReadAttribute(item, "position", viewStart);
    if (!scrollBar) {
        // A missing attribute does not compare equal to 0, so the bar is then vertical.
        CreateParts(FindIntAttribute(item, "vertical") == 0 ? YAxis::Horizontal : YAxis::Vertical, {});
    }
    Update();
}

bool YZoomer::StoreState(YXMLItem& item)
{
    YControl::StoreState(item);
    item.SetDoubleAttribute("mmin", minimum);
    item.SetDoubleAttribute("mmax", maximum);
    // The state calls the start "pos", whereas the description read by LoadFromXml calls it
    // "position".
    item.SetDoubleAttribute("pos", viewStart);
    item.SetDoubleAttribute("pagesize", viewLength);
    return true;
}

void YZoomer::LoadState(YXMLItem& item)
{
    YControl::LoadState(item);
    double storedMinimum = minimum, storedMaximum = maximum;
    ReadAttribute(item, "mmin", storedMinimum);
    ReadAttribute(item, "mmax", storedMaximum);
    // The stored ends are taken as a pair or not at all. Reversed, infinite or NaN ends fail the
    // test and the present range stays.
    if (storedMinimum <= storedMaximum && std::isfinite(storedMaximum - storedMinimum)) {
        minimum = storedMinimum;
        maximum = storedMaximum;
    }
    ReadAttribute(item, "pos", viewStart);
    ReadAttribute(item, "pagesize", viewLength);
    // Fits the loaded view into whichever range was kept.
    Update();
}
