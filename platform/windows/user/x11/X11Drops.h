#pragma once

#include "windows/user/x11/X11Transfer.h"

// Takes files that another program drags onto a window, by the protocol XDND. It never waits for that
// program.
class X11Drops {
public:
    struct Drop {
        xcb_window_t window;
        POINT position; // on the screen
        std::vector<std::u16string> files;
    };

    explicit X11Drops(X11Connection& connection);

    void Accept(xcb_window_t window, bool accepts);
    std::optional<Drop> Handle(const xcb_generic_event_t& event);

private:
    struct Drag {
        xcb_window_t source;
        xcb_window_t target;
        bool hasFiles;
        POINT position{};
    };

    void HandleMessage(const xcb_client_message_event_t& message);
    bool OffersFiles(const uint32_t* enterWords);
    void Finish(bool wasTaken);

    X11Connection& connection;
    std::optional<Drag> drag;
    std::optional<X11Transfer> transfer;
};
