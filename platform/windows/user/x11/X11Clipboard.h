#pragma once

#include "windows/user/BackEnd.h"
#include "windows/user/x11/X11Connection.h"

// The selection CLIPBOARD: it serves what we copied to other programs, and fetches what they copied. What was
// copied here also stays in a file, until another program takes the selection.
class X11Clipboard {
public:
    explicit X11Clipboard(X11Connection& connection);

    void WatchOwner(); // once the server knows that we use XFixes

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

    xcb_window_t GetOwner();
    void NoteOwner(xcb_window_t owner);
    bool Answer(xcb_window_t window, xcb_atom_t property, xcb_atom_t target);
    void SendNextPiece(xcb_window_t window, xcb_atom_t property);
    size_t GetPieceBytes() const;

    X11Connection& connection;
    int ownerEvent = 0; // by which the server tells of a new owner; 0: it does not
    xcb_window_t window = XCB_NONE; // from the first offer on
    std::map<xcb_atom_t, Bytes> offered;
    std::vector<Delivery> deliveries;
    xcb_window_t silentOwner = XCB_NONE;
    X11Clock::time_point silentUntil;
};
