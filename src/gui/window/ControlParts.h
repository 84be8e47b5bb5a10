#pragma once

#include "gui/window/YControl.h"
#include "gui/window/YWindowFrame.h"
#include "gui/window/YWindows.h"

#include <vector>

// What the files of YControl share.

inline YWindowSystem& WindowSystem() { return YWindows::Get().GetWindowSystem(); }

inline YPoint PointOf(const YSystemEvent& event) { return {event.x, event.y}; }

enum class ShortcutPass { Preview, Ordinary };

// Tells whether one of them took the event. The release of a shortcut's key is taken too.
bool OfferToShortcuts(
    YOnKeyboardShortcut& shortcuts, YControl& sender, const YSystemEvent& event, ShortcutPass pass);

// Writes place and size into the window's state file, and leaves the rest of the file as it is.
void SaveWindowPlace(const YControl& window);

void CenterWindow(YControl& window, const YRect& workArea);
void MoveIntoWorkArea(YControl& window); // one that has grown

// A window that is about to appear leaves its home for the monitor of the owner that it blocks, and for a
// place where it lies right on top of no other. What the user then changes of place or size is its new home.
void FindPlaceToAppear(YControl& window);
YWindowFrame::Place GetHome(const YControl& window);

const YControl* FindEditorWindow(const YControl& window); // to which it belongs, also by way of others
const YControl* FindOpener(const YControl& window); // its owner, or that editor

// The zoom of a window in percent, and a size from another zoom in the present one.
YSize GetZoom(const YControl& window);
YSize FollowZoom(const YControl& window, YSize size, YSize sizeZoom);

// What a window of this size needs on its monitor: no more than that has, since the rest scrolls.
YSize FitToMonitor(YControl& window, YSize needed);
YSize GetRoomOnMonitor(const YControl& window);
bool ScrollsOnMonitor(const YControl& window);
void ScrollClientArea(YControl& window); // before the layouts share it
void ScrollIntoView(const YControl& control);

// -1 when it is not there.
inline int32_t IndexIn(const YArray<YControl*>& controls, const YControl* control)
{
    const auto found = std::find(controls.begin(), controls.end(), control);
    return found == controls.end() ? -1 : static_cast<int32_t>(found - controls.begin());
}

inline void RemoveFrom(YArray<YControl*>& controls, const YControl* control)
{
    if (const int32_t index = IndexIn(controls, control); index >= 0) {
        controls.RemoveAt(index);
    }
}

// Visits those of the controls that still exist when it is their turn, for visits that run handlers.
template <typename Visit> void ForEachRemaining(const YArray<YControl*>& controls, const Visit& visit)
{
    const std::vector<YControlWatch> watches(controls.begin(), controls.end());
    for (const YControlWatch& control : watches) {
        if (control) {
            visit(*control);
        }
    }
}
