/*
 * Answers questions about monitors from the back end's list, fetched anew for each call. Without a
 * back end the list is empty and every question fails.
 */
#include "windows/user/Books.h"

// A monitor's handle is its place in the list, counted from 1.

namespace {

std::vector<MONITORINFO> GetMonitors()
{
    const BooksLock lock;
    return books.backEnd ? books.backEnd->GetMonitors() : std::vector<MONITORINFO>();
}

// 0 inside. The right and bottom edges are exclusive: x = 1925 is 6 away from an area that ends at
// 1920. Doubles keep the squares from overflowing.
double SquaredDistance(const RECT& area, POINT point)
{
    const auto outside = [](double value, double first, double end) {
        return std::max({first - value, value - (end - 1), 0.0});
    };
    const double x = outside(point.x, area.left, area.right);
    const double y = outside(point.y, area.top, area.bottom);
    return x * x + y * y;
}

} // namespace

HMONITOR MonitorFromPoint(POINT point, uint32_t)
{
    // A point outside every monitor still gets the nearest; the flags are ignored.
    const auto monitors = GetMonitors();
    const auto nearest = std::ranges::min_element(
        monitors, {}, [&](const MONITORINFO& monitor) { return SquaredDistance(monitor.rcMonitor, point); });
    return monitors.empty() ? nullptr : HandleOf(nearest - monitors.begin() + 1);
}

int GetMonitorInfoW(HMONITOR monitor, MONITORINFO* info)
{
    const auto monitors = GetMonitors();
    // A null handle wraps to the largest index, so the one check below rejects it too.
    const uintptr_t index = NumberOf(monitor) - 1;
    if (index >= monitors.size()) {
        return 0;
    }
    info->rcMonitor = monitors[index].rcMonitor;
    info->rcWork = monitors[index].rcWork;
    return 1;
}

int SystemParametersInfoW(uint32_t action, uint32_t, void* rectangle, uint32_t)
{
    const auto monitors = GetMonitors();
    // The first monitor in the list stands for the desktop.
    if (action != SPI_GETWORKAREA || monitors.empty()) {
        return 0;
    }
    *static_cast<RECT*>(rectangle) = monitors.front().rcWork;
    return 1;
}
