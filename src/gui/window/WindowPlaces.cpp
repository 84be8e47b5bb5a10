#include "gui/window/ControlParts.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindowFrame.h"

namespace {

// The corners of the windows that another one could hide, of all instances in the process.
std::vector<YPoint> FindCornersBeside(const YControl& window)
{
    std::vector<YPoint> corners;
    for (const YControl* other : YWindows::Get().windows) {
        if (other != &window && other->controlType != YControlType::Menu && !other->IsEmbedded()
            && other->IsWindowVisible() && !WindowSystem().IsMinimized(*other)) {
            corners.push_back(other->GetScreenPosition());
        }
    }
    return corners;
}

// Goes right and down by a caption's height at a time, and on from the other end of the work area. Where all
// is taken, the window stays. The windows of instances in other processes count where they can be seen.
YPoint FindFreeCorner(const YControl& window)
{
    constexpr int kMostSteps = 200;
    constexpr int32_t kLeastStep = 24; // in the style's units, for a window without a caption

    const std::vector<YPoint> taken = FindCornersBeside(window);
    const YStyle& style = window.GetStyle();
    const int32_t step = std::max(style.GetCaptionSize(window).y, style.ScaleY(kLeastStep));
    const YRect area = YControl::GetScreenWorkArea(&window);
    const YSize extent = window.GetEffectiveSize();
    const YPoint present = window.GetScreenPosition();
    YPoint corner = present;
    for (int steps = 0; steps < kMostSteps; ++steps) {
        const auto isNear = [&](YPoint other) {
            return std::abs(other.x - corner.x) < step && std::abs(other.y - corner.y) < step;
        };
        const std::optional<YPoint> namesake = WindowSystem().FindNamesake(window, corner);
        if (std::ranges::none_of(taken, isNear) && !(namesake && isNear(*namesake))) {
            return corner;
        }
        for (const YAxis axis : kAxes) {
            int32_t& start = Along(corner, axis);
            start += step;
            if (start + Along(extent, axis) - 1 > EndOf(area, axis)) {
                start = StartOf(area, axis);
            }
        }
    }
    return present;
}

void MoveToMonitor(YControl& window, const YRect& workArea)
{
    const bool isMaximized = window.IsMaximized();
    if (isMaximized) {
        WindowSystem().Restore(window);
    }
    CenterWindow(window, workArea);
    window.SetSize(Smaller(window.size, GetRoomOnMonitor(window)));
    window.frame->minimalSizeComputed = false; // what has no room scrolls
    window.Realize();
    CenterWindow(window, workArea);
    if (isMaximized) {
        WindowSystem().Maximize(window);
    }
}

} // namespace

const YControl* FindEditorWindow(const YControl& window)
{
    const YEditorLink* const editor = window.FindPluginEditor();
    const YArray<YControl*>& windows = YWindows::Get().windows;
    const auto found = std::ranges::find_if(windows, [&](const YControl* other) {
        return editor && other->pluginEditorWindow && other->FindPluginEditor() == editor;
    });
    return found == windows.end() ? nullptr : *found;
}

const YControl* FindOpener(const YControl& window)
{
    return window.frame->owner ? window.frame->owner : FindEditorWindow(window);
}

void FindPlaceToAppear(YControl& window)
{
    const YWindowFrame::Place home = GetHome(window);
    window.SetSize(home.size);
    WindowSystem().SetPosition(window, home.corner);
    if (const YControl* const owner = window.frame->owner;
        owner && window.frame->isOpen && owner->IsWindowVisible()) {
        const YRect workArea = YControl::GetScreenWorkArea(owner);
        if (YControl::GetScreenWorkArea(&window) != workArea) {
            MoveToMonitor(window, workArea);
        }
    }
    if (!window.IsMaximized()) {
        WindowSystem().SetPosition(window, FindFreeCorner(window));
    }
    window.frame->home = home;
    window.frame->appeared = {window.GetScreenPosition(), window.size};
}

YWindowFrame::Place GetHome(const YControl& window)
{
    const YWindowFrame::Place &home = window.frame->home, &appeared = window.frame->appeared;
    const YPoint corner = window.GetScreenPosition(); // the window manager may have moved it, too
    return {corner == appeared.corner ? home.corner : corner,
        window.size == appeared.size ? home.size : window.size};
}
