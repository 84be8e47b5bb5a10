/*
 * Scrolls a container behind a smaller view, and builds on that a viewer for one wrapping text.
 * The two bars hold the scroll position: a change of either only invalidates the control, and
 * UpdateWindowRect is where the container is measured, the bars get their ranges, and the
 * container gets its size and offset. When the contents change, Actualise renews the container's
 * minimal size first. The viewer keeps this path and replaces just the two methods that measure.
 */
#include "gui/widgets/YScroller.h"

#include "gui/layout/YLayoutCorner.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YScrollBar.h"
#include "gui/widgets/YStatic.h"
#include "gui/window/XMLAttributes.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YStyle.h"

#include <cmath>

namespace {

constexpr int32_t kScrollStep = 16; // pixels
constexpr int32_t kViewerMargin = 10;
constexpr int32_t kNarrowestText = 200; // in the style's units
constexpr int32_t kWidestText = 640; // about 100 letters in a line

// A block of about the text's area with the proportions of the frame, and no larger than that.
YSize FitText(const YContentPainter& text, YSize frame)
{
    // The wrapped size must come first, since a single long line would otherwise overstate the
    // width. The caller keeps both sides of the frame at 1 or more, as they are divided by below.
    YSize natural = text.ComputeSize();
    if (natural.x > frame.x) {
        natural = {frame.x, text.ComputeHeightForWidth(frame.x)};
    }
    // Solves width * height = area for width / height = frame.x / frame.y. A text of 400 x 100 in
    // a frame of 640 x 400 gives sqrt(40000 * 1.6), about 253, which lies within the limits 160
    // and 640.
    const double shaped = std::sqrt(static_cast<double>(natural.x) * natural.y * frame.x / frame.y);
    const auto width = static_cast<int32_t>(std::clamp<double>(shaped, frame.x / 4, frame.x));
    return {width, std::min(text.ComputeHeightForWidth(width), frame.y)};
}

} // namespace

YScroller::YScroller(YControl* parent, const YString& name, YScrollBars bars, YControlType type)
    : YControl(parent, name)
    , horizontalBar(Add<YScrollBar>("hscrollbar", YAxis::Horizontal))
    , verticalBar(Add<YScrollBar>("vscrollbar", YAxis::Vertical))
    , container(Add<YContainer>("container"))
{
    tabStop = false;
    controlType = type;
    sizeToChildren = false;
    container.controlType = YControlType::Empty;

    auto& frame = AddLayout<YLayoutCorner>();
    frame.layoutSpace = GetStyle().GetStdMetric(YStdMetric::ScrollerLayoutSpace);
    // The bars belong to the frame and not to the container, so they stay in place while the
    // contents move.
    frame.bottomRow.PlaceControl(horizontalBar);
    frame.rightColumn.PlaceControl(verticalBar);
    horizontalBar.visible = bars.horizontal;
    verticalBar.visible = bars.vertical;
    for (const YAxis axis : kAxes) {
        GetBar(axis).step = kScrollStep;
        GetBar(axis).OnChange.AddHandler<&YScroller::Invalidate>(this);
    }
    SetDefaultSize();
}

void YScroller::Actualise()
{
    const YWindowLock lock(*this);
    {
        const YSuspendedUpdates suspended(*this); // else each control that grows would lay out its parent
        container.UpdateMinimalSize();
    }
    Invalidate();
}

YSize YScroller::GetMinimalContentSize()
{
    // An axis with a bar asks for nothing, because whatever does not fit there can be scrolled to.
    return {horizontalBar.visible ? 0 : container.minimalSize.x,
        verticalBar.visible ? 0 : container.minimalSize.y};
}

YSize YScroller::MeasureContainer(int32_t) { return container.minimalSize; }

void YScroller::UpdateWindowRect()
{
    YControl::UpdateWindowRect();
    // Needs the client rectangle that the base class has just updated, as the viewer's height
    // depends on its width.
    const YSize needed = MeasureContainer(clientRect.GetWidth());
    for (const YAxis axis : kAxes) {
        YScrollBar& bar = GetBar(axis);
        const int32_t view = std::max(0, LengthOf(clientRect, axis));
        // Without a bar the container gets exactly the view. With one it is at least as large:
        // contents of 500 in a view of 300 give 500, contents of 200 give 300.
        const int32_t extent = bar.visible ? std::max(Along(needed, axis), view) : view;
        if (extent > view) {
            bar.SetRange(0, extent, bar.GetPosition(), view);
        } else {
            bar.SetRange(0, 0, 0, 1);
        }
        // Read back only after SetRange, so that the offset agrees with what the bar holds under
        // its new range. It is negative because scrolling forward moves the contents back.
        Along(container.offset, axis) = -bar.GetPosition();
        Along(container.size, axis) = extent;
    }
}

bool YScroller::HandleEvent(const YSystemEvent& event)
{
    return event.type == YEventType::MouseWheel ? verticalBar.HandleEvent(event)
                                                : YControl::HandleEvent(event);
}

void YScroller::LoadFromXml(const YXMLItem& item)
{
    YControl::LoadFromXml(item);
    for (YScrollBar* bar : {&horizontalBar, &verticalBar}) {
        // The attributes are called like the bars, "hscrollbar" and "vscrollbar". One that is
        // absent leaves its bar as the constructor set it.
        bar->SetVisible(FindIntAttribute(item, bar->name).value_or(bar->visible) != 0);
    }
}

// ---- The viewer

YViewer::YViewer(YControl* parent, const YString& name, YContentRef shown, YViewerSize sizing)
    : YScroller(parent, name, {.vertical = true}, YControlType::Panel)
    , sizing(sizing)
{
    AddLayout<YLayoutOccupyBorder>(kViewerMargin);
    auto& text = container.Add<YStaticMultiLine>("static");
    text.SetContent(std::move(shown));
    text.plastic = true;
    text.minClientSize.x = kNarrowestText;
    // GetMinimalContentSize casts this client control to YStatic, so it has to stay a control of
    // that kind.
    container.SetClientControl(&text);
}

// Measured each time, and in pixels, so that it follows the zoom.
YSize YViewer::GetMinimalContentSize()
{
    const auto& text = static_cast<const YStatic&>(*container.clientControl);
    if (sizing == YViewerSize::Small) {
        return {text.minimalSize.x, 0};
    }
    const YRect screen = GetScreenWorkArea(root);
    YDrawerUsingStyle drawer(text);
    // On a work area 1920 wide and at a scale of 1 the frame is min(960, 640) = 640 wide.
    return FitText(YContentPainter(*text.GetContent(), drawer),
        {std::max(1, std::min(screen.GetWidth() / 2, GetStyle().ScaleX(kWidestText))),
            std::max(1, screen.GetHeight() / 2)});
}

YSize YViewer::MeasureContainer(int32_t viewWidth)
{
    // Takes the view's own width, so there is never anything to scroll sideways, and derives the
    // height from the wrapping at that width.
    return {
        viewWidth, container.clientControl->ComputePlasticExtent(YAxis::Horizontal, std::max(1, viewWidth))};
}
