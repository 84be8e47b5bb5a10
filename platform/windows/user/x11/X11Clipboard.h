#pragma once

#include "windows/user/BackEnd.h"
#include "windows/user/x11/X11ClipboardFile.h"
#include "windows/user/x11/X11Connection.h"

// The selection CLIPBOARD: it serves what we copied to other programs, and fetches what they copied. What was
// copied here also stays in a file, until another program copies. A clipboard manager that only puts the last
// text back, since the program that copied has ended, does not count.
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
    void NoteOwner();
    int FindLastText(const X11ClipboardFile::Entries& copied);
    bool HasPutBackLastText(xcb_window_t owner);
    std::optional<std::string> Ask(xcb_window_t owner, const std::string& target,
        X11Clock::time_point end = X11Clock::time_point::max());
    bool Answer(xcb_window_t window, xcb_atom_t property, xcb_atom_t target);
    void SendNextPiece(xcb_window_t window, xcb_atom_t property);
    size_t GetPieceBytes() const;

    X11Connection& connection;
    int ownerEvent = 0; // by which the server tells of a new owner; 0: it does not
    xcb_window_t window = XCB_NONE; // from the first offer on
    std::map<xcb_atom_t, Bytes> offered;
    std::vector<Delivery> deliveries;
    xcb_window_t successor = XCB_NONE; // the first owner after a program that copied; perhaps such a manager
    xcb_window_t silentOwner = XCB_NONE;
    X11Clock::time_point silentUntil;
};
