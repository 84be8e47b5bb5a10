#pragma once

#include "windows/user/BackEnd.h"
#include "windows/user/x11/X11Connection.h"

// The selection CLIPBOARD: it serves what we copied to other programs, and fetches what they copied.
class X11Clipboard {
public:
    explicit X11Clipboard(X11Connection& connection);

    void Offer(const std::vector<ClipboardEntry>& entries);
    void Handle(const xcb_generic_event_t& event);

    bool IsForeign();
    // Waits at most a second for each answer, and keeps all other events for later: the owner may be the
    // host, waiting for us.
    std::optional<std::string> Fetch(const ClipboardFormat& format);

private:
    using Bytes = std::shared_ptr<const std::string>;

    // What goes to another program in pieces.
    struct Delivery {
        xcb_window_t window;
        xcb_atom_t property;
        xcb_atom_t type;
        Bytes bytes;
        size_t sent = 0;
    };

    xcb_atom_t GetTarget(const ClipboardFormat& format);
    xcb_window_t GetOwner();
    bool Answer(xcb_window_t window, xcb_atom_t property, xcb_atom_t target);
    void SendNextPiece(xcb_window_t window, xcb_atom_t property);
    size_t GetPieceBytes() const;

    X11Connection& connection;
    xcb_window_t window = XCB_NONE; // from the first offer on
    std::map<xcb_atom_t, Bytes> offered;
    std::vector<Delivery> deliveries;
    xcb_window_t silentOwner = XCB_NONE;
    X11Clock::time_point silentUntil;
};
