#pragma once

#include "windows/user/x11/X11Connection.h"

// Fetches a selection from its owner, in one piece or in many (INCR). It has a window of its own, so that the
// late answer to an earlier request reaches nobody.
class X11Transfer {
public:
    X11Transfer(X11Connection& connection, xcb_atom_t selection, xcb_atom_t target, xcb_timestamp_t time);
    X11Transfer(const X11Transfer&) = delete;
    X11Transfer& operator=(const X11Transfer&) = delete;
    ~X11Transfer() { xcb_destroy_window(connection, window); }

    bool Handle(const xcb_generic_event_t& event); // whether the event was meant for it

    bool IsOver() const { return stage == Stage::Over; }
    std::optional<std::string> TakeBytes() { return std::move(bytes); } // none when the owner refused

private:
    enum class Stage { Asked, InPieces, Over };

    X11Property TakeProperty();
    void TakeAnswer(xcb_atom_t answeredProperty);
    void TakePiece();

    X11Connection& connection;
    xcb_window_t window;
    xcb_atom_t property;
    Stage stage = Stage::Asked;
    std::optional<std::string> bytes;
};
