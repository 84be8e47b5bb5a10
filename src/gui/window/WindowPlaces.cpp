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
// is taken, the window stays.
YPoint FindFreeCorner(const YControl& window)
{
    constexpr int kMostSteps = 200;

    const std::vector<YPoint> taken = FindCornersBeside(window);
    const int32_t step = std::max(window.GetStyle().GetCaptionSize(window).y, 1);
    const YRect area = YControl::GetScreenWorkArea(&window);
    const YSize extent = window.GetEffectiveSize();
    const YPoint present = window.GetScreenPosition();
    YPoint corner = present;
    for (int steps = 0; steps < kMostSteps; ++steps) {
        const bool isFree = std::ranges::none_of(taken, [&](YPoint other) {
            return std::abs(other.x - corner.x) < step && std::abs(other.y - corner.y) < step;
        });
        if (isFree) {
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
    window.frame->minimalSizeComputed = false; // there may be less room
    window.Realize();
    CenterWindow(window, workArea);
    if (isMaximized) {
        WindowSystem().Maximize(window);
    }
}

} // namespace

const YControl* FindOpener(const YControl& window)
{
    if (window.frame->owner) {
        return window.frame->owner;
    }
    const YEditorLink* const editor = window.FindPluginEditor();
    const YArray<YControl*>& windows = YWindows::Get().windows;
    const auto found = std::ranges::find_if(windows, [&](const YControl* other) {
        return editor && other->pluginEditorWindow && other->FindPluginEditor() == editor;
    });
    return found == windows.end() ? nullptr : *found;
}

void FindPlaceToAppear(YControl& window)
{
    const YPoint home = GetHome(window);
    WindowSystem().SetPosition(window, home);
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
    const YPoint shown = window.GetScreenPosition();
    window.frame->detour.reset();
    if (shown != home) {
        window.frame->detour = {home, shown};
    }
}

// A host or the window manager may have moved the window, too.
YPoint GetHome(const YControl& window)
{
    const YPoint present = window.GetScreenPosition();
    const std::optional<YWindowFrame::Detour>& detour = window.frame->detour;
    return detour && detour->shown == present ? detour->home : present;
}
