#pragma once

#include "windows/graphics/GraphicsRecords.h"

#include <chrono>
#include <deque>
#include <span>
#include <string>

#include <xcb/xcb.h>

template <typename Record> using X11Reply = std::unique_ptr<Record, FreeMemory>;
using X11Event = X11Reply<xcb_generic_event_t>;
using X11Clock = std::chrono::steady_clock;

inline int TypeOf(const xcb_generic_event_t& event) { return event.response_type & 0x7F; }
inline bool WasSentByAProgram(const xcb_generic_event_t& event) { return event.response_type & 0x80; }

template <typename Event> const Event& As(const xcb_generic_event_t& event)
{
    return reinterpret_cast<const Event&>(event);
}

struct X11Property {
    std::vector<uint32_t> GetWords() const;

    xcb_atom_t type = XCB_NONE; // none when it is missing
    std::string bytes;
};

// A connection to an X server, with the requests that several of its users make. Errors are ignored, and once
// the connection is lost every question is answered with nothing.
class X11Connection {
public:
    X11Connection(); // to the server that DISPLAY names
    X11Connection(const X11Connection&) = delete;
    X11Connection& operator=(const X11Connection&) = delete;
    ~X11Connection() { xcb_disconnect(connection); }

    operator xcb_connection_t*() const { return connection; }
    bool IsLost() const { return xcb_connection_has_error(connection) != 0; }
    const xcb_screen_t& GetScreen() const { return *screen; } // once connected
    xcb_window_t GetRoot() const { return screen->root; }
    bool Has(xcb_extension_t& extension) const; // using one that the server lacks closes the connection
    size_t GetMostRequestBytes() const; // of data, behind the request's head

    template <typename Record, typename Cookie>
    X11Reply<Record> Await(
        Record* (*getReply)(xcb_connection_t*, Cookie, xcb_generic_error_t**), Cookie cookie) const
    {
        return X11Reply<Record>(getReply(connection, cookie, nullptr));
    }
    void Synchronize() const { GetFocus(); }
    xcb_window_t GetFocus() const;

    xcb_atom_t GetAtom(const std::string& name);
    X11Property GetProperty(xcb_window_t window, xcb_atom_t name) const;
    void SetBytes(xcb_window_t window, xcb_atom_t name, xcb_atom_t type, std::string_view bytes) const;
    void SetWords(
        xcb_window_t window, xcb_atom_t name, xcb_atom_t type, const std::vector<uint32_t>& words) const;

    xcb_window_t CreateUnseenWindow() const; // hears of changes of its properties

    template <typename Event> void Send(xcb_window_t target, const Event& event, uint32_t mask = 0) const
    {
        char wire[32] = {};
        std::copy_n(reinterpret_cast<const char*>(&event), sizeof event, wire);
        xcb_send_event(connection, mask & (XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE) ? 1 : 0,
            target, mask, wire);
    }
    xcb_client_message_event_t MakeMessage(
        xcb_window_t window, const std::string& type, const std::vector<uint32_t>& words);

    X11Event TakeEvent(); // null when none waits
    X11Event AwaitNewEvent(X11Clock::time_point limit) const;
    void Defer(X11Event event) { deferred.push_back(std::move(event)); }

private:
    xcb_connection_t* connection;
    const xcb_screen_t* screen = nullptr;
    std::map<std::string, xcb_atom_t> atoms;
    std::deque<X11Event> deferred;
};

int MillisecondsUntil(X11Clock::time_point time); // at least 0
