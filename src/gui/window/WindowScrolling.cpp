/*
 * Lets a window that needs more room than its monitor offers scroll its client area. FitToMonitor
 * records the needed size and returns the size the window can have. During layout ScrollClientArea
 * compares the two, shows the bars that are needed, and moves clientRect by their positions, while
 * styleClientRect becomes the visible part. ScrollIntoView works the other way and sets the bars
 * so that a control shows. The needed size and the bars live in a YWindowScrolling attached to the
 * window, so FitToMonitor must have run before anything here can scroll.
 */
#include "gui/widgets/YScrollBar.h"
#include "gui/widgets/YScroller.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YWindowFrame.h"

// A window never gets larger than its monitor, and a window manager may make it smaller yet. One that needs
// more room scrolls its whole client area. The wheel does that over the bars alone: elsewhere a value that
// comes under the pointer would take its next turn.

namespace {

constexpr int32_t kScrollingTag = MakeTag("WSCR"); // on the window
constexpr int32_t kScrollStep = 32; // pixels
constexpr YSize kLikelyHostFrame = {16, 76}; // until the host's window shows

// Hangs on a window that was measured. The bars are children of the window, made when they are needed.
struct YWindowScrolling : YObject {
    YSize needed; // by the whole window
    // Indexed by the value of YAxis. The window owns the bars; a watch whose bar was deleted is
    // empty, and GetOrAddBar then makes a new one.
    YControlWatch bars[2];
};

YWindowScrolling* FindScrolling(const YControl& window)
{
    const AttachmentSlot* const slot = window.attachments.Find(kScrollingTag);
    return slot ? slot->GetObject<YWindowScrolling>() : nullptr;
}

YWindowScrolling& GetOrAddScrolling(YControl& window)
{
    if (YWindowScrolling* const made = FindScrolling(window)) {
        return *made;
    }
    auto scrolling = std::make_unique<YWindowScrolling>();
    // Taken before the pointer is moved away. The object itself stays where it is on the heap, so
    // the reference holds while it is attached.
    YWindowScrolling& added = *scrolling;
    window.attachments.Attach(kScrollingTag, AttachmentSlot(std::unique_ptr<YObject>(std::move(scrolling))));
    return added;
}

YScrollBar& GetOrAddBar(YControl& window, YWindowScrolling& scrolling, YAxis axis)
{
    YControlWatch& watch = scrolling.bars[static_cast<int32_t>(axis)];
    if (!watch) {
        auto& bar = window.Add<YScrollBar>(axis == YAxis::Horizontal ? "hscrollbar" : "vscrollbar", axis);
        bar.overlay = bar.keepOnDeleteChildren = true;
        // Starts hidden: ScrollClientArea decides at each layout which bar shows.
        bar.enableSaveState = bar.visible = false;
        bar.step = kScrollStep;
        bar.OnChange.AddHandler<&YControl::Invalidate>(&window);
        watch = &bar;
    }
    watch->SetDefaultSize(); // the zoom may have changed
    // The cast holds because nothing but a YScrollBar is ever put into these watches.
    return static_cast<YScrollBar&>(*watch);
}

// Moves the page of whoever scrolls so that the view, which counts from the window's corner, shows the
// control.
void Reveal(const YControl& control, const YRect& view, YControl& scrolled, YScrollBar& bar)
{
    const YAxis axis = bar.GetOrientation();
    const int32_t start = Along(control.windowPosition, axis);
    const int32_t before = start - StartOf(view, axis);
    const int32_t after = start + Along(control.GetEffectiveSize(), axis) - 1 - EndOf(view, axis);
    // Negative "before" means that the control starts ahead of the view, which then goes back to
    // its start. Otherwise the view goes forward as far as the end needs, but not past the start.
    // With a view of 0 to 99, a control at 90 of length 30 has an "after" of 20 and moves it by
    // 20; one at 30 of length 150 would need 80 but moves it by 30.
    if (const int32_t way = before < 0 ? before : std::clamp(after, 0, before); bar.visible && way != 0) {
        bar.SetPosition(int64_t{bar.GetPosition()} + way);
        scrolled.Invalidate();
    }
}

} // namespace

YSize GetRoomOnMonitor(const YControl& window)
{
    const YRect area = YControl::GetScreenWorkArea(&window);
    const YSize frame = WindowSystem().GetHostFrame(window);
    // An editor whose frame is reported as zero has no host window to measure yet, so the likely
    // frame is taken. A work area of 1920 by 1040 then leaves 1904 by 964.
    const bool isUnknown = window.pluginEditorWindow && frame == YSize{};
    return Larger(YSize{area.GetWidth(), area.GetHeight()} - (isUnknown ? kLikelyHostFrame : frame), {1, 1});
}

bool ScrollsOnMonitor(const YControl& window)
{
    const YWindowScrolling* const scrolling = FindScrolling(window);
    // True once the recorded need exceeds the minimal size in either direction; false for a window
    // that was never measured.
    return scrolling && Larger(scrolling->needed, window.minimalSize) != window.minimalSize;
}

YSize FitToMonitor(YControl& window, YSize needed)
{
    // These get the size they ask for, and nothing is recorded for them.
    if (!window.frame->hasNativeWindow || window.controlType == YControlType::Menu) {
        return needed;
    }
    YWindowScrolling& scrolling = GetOrAddScrolling(window);
    scrolling.needed = needed;
    const YSize room = GetRoomOnMonitor(window);
    const bool tooWide = needed.x > room.x, tooHigh = needed.y > room.y;
    // The bars cross: too much height calls for the vertical bar, which takes width. With room for
    // 1000 by 700, a bar 16 wide and a need of 990 by 800, the width of 1006 is cut to 1000.
    const YSize withBars{needed.x + (tooHigh ? GetOrAddBar(window, scrolling, YAxis::Vertical).size.x : 0),
        needed.y + (tooWide ? GetOrAddBar(window, scrolling, YAxis::Horizontal).size.y : 0)};
    return {std::min(withBars.x, room.x), std::min(withBars.y, room.y)};
}

void ScrollClientArea(YControl& window)
{
    YWindowScrolling* const scrolling = FindScrolling(window);
    const YSize lack = scrolling ? scrolling->needed - window.size : YSize{};
    const bool hasBars = scrolling && (scrolling->bars[0] || scrolling->bars[1]);
    // Once bars exist the work goes on even without a lack, since they may have to be hidden
    // again. Without a YWindowScrolling it always ends here, so the pointer may be used below.
    if (lack.x <= 0 && lack.y <= 0 && !hasBars) {
        return;
    }
    const YSuspendedUpdates suspended(window); // the window is being laid out
    YScrollBar& horizontal = GetOrAddBar(window, *scrolling, YAxis::Horizontal);
    YScrollBar& vertical = GetOrAddBar(window, *scrolling, YAxis::Vertical);
    // Each bar takes room that may make the other one necessary. A need of 990 by 800 in 1000 by
    // 700 lacks -10 and 100: the vertical bar shows, its 16 pixels turn -10 into 6, and so the
    // horizontal one shows too. No further round is needed, as this last step adds a bar only
    // where the vertical one shows already.
    horizontal.visible = lack.x > 0;
    vertical.visible = lack.y + (horizontal.visible ? horizontal.size.y : 0) > 0;
    horizontal.visible = lack.x + (vertical.visible ? vertical.size.x : 0) > 0;

    const YRect client = window.clientRect;
    YRect& view = window.styleClientRect;
    view.right -= vertical.visible ? vertical.size.x : 0;
    view.bottom -= horizontal.visible ? horizontal.size.y : 0;
    // Edges are inclusive, so the bar begins one pixel after the view.
    horizontal.position = {view.left, view.bottom + 1};
    horizontal.size.x = view.GetWidth();
    vertical.position = {view.right + 1, view.top};
    vertical.size.y = view.GetHeight();

    window.clientRect = view;
    for (YScrollBar* const bar : {&horizontal, &vertical}) {
        if (bar->visible) {
            const YAxis axis = bar->GetOrientation();
            // The length of the whole content. With a need of 1200 in a window of 1000 and a
            // client area of 980 it is 1180. At position 100 a view that starts at 10 gives a
            // clientRect from -90 to 1089.
            const int32_t extent = LengthOf(client, axis) + Along(lack, axis);
            bar->SetRange(0, extent - 1, bar->GetPosition(), LengthOf(view, axis));
            // The position is read again, since the new range may have changed it.
            StartOf(window.clientRect, axis) -= bar->GetPosition();
            EndOf(window.clientRect, axis) = StartOf(window.clientRect, axis) + extent - 1;
        }
    }
}

void ScrollIntoView(const YControl& control)
{
    // Goes from the inside out, so each scroller around the control gets its turn, and the window
    // comes last.
    for (YControl* holder = control.parent; holder; holder = holder->parent) {
        if (auto* const scroller = dynamic_cast<YScroller*>(holder)) {
            for (YScrollBar* const bar : {&scroller->horizontalBar, &scroller->verticalBar}) {
                // The scroller's client area is moved into window coordinates, in which the
                // control's windowPosition counts.
                Reveal(control, scroller->clientRect.MovedBy(scroller->windowPosition), *scroller, *bar);
            }
        }
    }
    if (const YWindowScrolling* const scrolling = FindScrolling(*control.root)) {
        for (const YControlWatch& bar : scrolling->bars) {
            if (bar) {
                // The view is styleClientRect; clientRect spans the whole content, shown or not.
                Reveal(control, control.root->styleClientRect, *control.root, static_cast<YScrollBar&>(*bar));
            }
        }
    }
}
