#pragma once

#include "core/threads/YERWLock.h"
#include "gui/window/YControl.h"

// The condition of a window. The control without a parent owns it, and all below borrow it. Other folders ask
// the control, as by IsEmbedded.
struct YWindowFrame {
    // A move of the window when no edge is held, else a resize.
    struct Drag {
        YEdges edges;
        YPoint grab;
        YRect target; // of a resize, on the screen
    };

    struct Place {
        YPoint corner; // on the screen
        YSize size;
    };

    std::shared_ptr<YERWLock> lock; // there is none before it is a window
    bool hasNativeWindow = false;
    bool isEmbedded = false; // in a host's window

    // Other windows
    YControl* owner = nullptr;
    YArray<YControl*> ownedWindows; // they close with it, but are deleted by whoever made them
    YControlWatch opener; // of one that was shown beside it

    // Showing and closing
    bool isShown = false; // until it is closed, also while it is hidden with its owner
    bool isOpen = false; // by Show or ShowModal
    bool isModeless = false;
    YModalValue modalResult = YModalValue::None;

    // Input
    bool isFocused = false;
    YControl* focusedControl = nullptr;
    bool focusCameByKey = false; // and no press has followed
    YArray<YControl*> inputList;
    std::optional<Drag> drag;

    // The steps of Realize
    bool updatesEnabled = false; // nothing is laid out or painted before it is realised
    bool stateLoaded = false;
    bool positionRestored = false;
    Place home, appeared; // where the window belongs, and where it had to appear instead
    bool minimalSizeComputed = false;
    YSize sizeZoom; // for which its size was chosen, in percent
};
