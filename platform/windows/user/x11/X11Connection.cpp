/*
 * Opens the connection to the X server and turns its requests into plain calls, where a question
 * waits for its reply and a setter returns without one. Events reach the caller by two ways:
 * TakeEvent hands out deferred ones before new ones, while AwaitNewEvent sees new ones only, so
 * code that waits for one answer can defer the rest. Once the connection is lost, questions yield
 * empty results.
 */
#include "windows/user/x11/X11Connection.h"

#include <csignal>

#include <poll.h>

std::vector<uint32_t> X11Property::GetWords() const
{
    // Bytes beyond the last whole word are dropped: ten bytes give two words.
    std::vector<uint32_t> words(bytes.size() / sizeof(uint32_t));
    bytes.copy(reinterpret_cast<char*>(words.data()), words.size() * sizeof(uint32_t));
    return words;
}

X11Connection::X11Connection()
{
    // Else a write to a server that has gone would end the host.
    sigset_t signals;
    // Blocked for the calling thread and those it starts later; the write then fails with an
    // error, which IsLost reports.
    sigemptyset(&signals);
    sigaddset(&signals, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);

    int number = 0;
    connection = xcb_connect(nullptr, &number);
    if (!IsLost()) {
        xcb_screen_iterator_t screens = xcb_setup_roots_iterator(xcb_get_setup(connection));
        // The number is the screen that DISPLAY names: ":0.1" gives 1 and steps once. Without a
        // connection the screen stays null, so IsLost must be asked before GetScreen or GetRoot.
        while (number-- > 0) {
            xcb_screen_next(&screens);
        }
        screen = screens.data;
    }
}

bool X11Connection::Has(xcb_extension_t& extension) const
{
    // The library owns this answer and keeps it, so it must not be freed like other replies.
    const xcb_query_extension_reply_t* answer = xcb_get_extension_data(connection, &extension);
    return answer && answer->present;
}

size_t X11Connection::GetMostRequestBytes() const
{
    constexpr uint32_t kLeastWords = 4096; // that every server takes
    constexpr uint32_t kHeadWords = 8;
    // The library counts in words of four bytes and gives 0 on a lost connection; the lower bound
    // keeps the subtraction from wrapping, and leaves 4 * (4096 - 8) = 16352 bytes.
    return size_t{4} * (std::max(xcb_get_maximum_request_length(connection), kLeastWords) - kHeadWords);
}

xcb_window_t X11Connection::GetFocus() const
{
    // The server handles requests in order, so this reply also proves that all earlier ones are
    // done; Synchronize relies on that.
    const auto answer = Await(xcb_get_input_focus_reply, xcb_get_input_focus(connection));
    return answer && answer->focus != XCB_INPUT_FOCUS_POINTER_ROOT ? answer->focus : 0;
}

xcb_atom_t X11Connection::GetAtom(const std::string& name)
{
    xcb_atom_t& atom = atoms[name];
    if (!atom) {
        const auto answer =
            Await(xcb_intern_atom_reply, xcb_intern_atom(connection, 0, name.size(), name.data()));
        // A failed question leaves 0 in the map, so the next call asks again.
        atom = answer ? answer->atom : 0;
    }
    return atom;
}

X11Property X11Connection::GetProperty(xcb_window_t window, xcb_atom_t name) const
{
    const auto answer = Await(xcb_get_property_reply,
        xcb_get_property(connection, 0, window, name, XCB_GET_PROPERTY_TYPE_ANY, 0, INT32_MAX / 4));
    if (!answer) {
        return {};
    }
    const auto* bytes = static_cast<const char*>(xcb_get_property_value(answer.get()));
    return {answer->type, std::string(bytes, xcb_get_property_value_length(answer.get()))};
}

void X11Connection::SetBytes(
    xcb_window_t window, xcb_atom_t name, xcb_atom_t type, std::string_view bytes) const
{
    xcb_change_property(connection, XCB_PROP_MODE_REPLACE, window, name, type, 8, bytes.size(), bytes.data());
}

void X11Connection::SetWords(
    xcb_window_t window, xcb_atom_t name, xcb_atom_t type, const std::vector<uint32_t>& words) const
{
    xcb_change_property(
        connection, XCB_PROP_MODE_REPLACE, window, name, type, 32, words.size(), words.data());
}

xcb_window_t X11Connection::CreateUnseenWindow() const
{
    const xcb_window_t window = xcb_generate_id(connection);
    const uint32_t events = XCB_EVENT_MASK_PROPERTY_CHANGE;
    xcb_create_window(connection, 0, window, GetRoot(), 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
        XCB_COPY_FROM_PARENT, XCB_CW_EVENT_MASK, &events);
    return window;
}

xcb_client_message_event_t X11Connection::MakeMessage(
    xcb_window_t window, const std::string& type, const std::vector<uint32_t>& words)
{
    xcb_client_message_event_t message{XCB_CLIENT_MESSAGE, 32, 0, window, GetAtom(type), {}};
    // The message has room for five words, so callers may pass no more; those left out stay 0.
    std::ranges::copy(words, message.data.data32);
    return message;
}

X11Event X11Connection::TakeEvent()
{
    if (deferred.empty()) {
        xcb_flush(connection); // first, for it may read as well
        return X11Event(xcb_poll_for_event(connection));
    }
    X11Event event = std::move(deferred.front());
    deferred.pop_front();
    return event;
}

X11Event X11Connection::AwaitNewEvent(X11Clock::time_point limit) const
{
    xcb_flush(connection);
    while (!IsLost() && X11Clock::now() < limit) {
        // Looked for before sleeping, since the library may already have read an event, and the
        // descriptor would then stay quiet.
        if (X11Event event{xcb_poll_for_event(connection)}) {
            return event;
        }
        pollfd source{xcb_get_file_descriptor(connection), POLLIN, 0};
        poll(&source, 1, IsLost() ? 0 : MillisecondsUntil(limit));
    }
    return nullptr;
}

int MillisecondsUntil(X11Clock::time_point time)
{
    // Rounded up, so that 0.3 ms left gives 1 and a waiting loop does not spin through the rest
    // with a timeout of 0.
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(time - X11Clock::now());
    return static_cast<int>(std::max<int64_t>(left.count(), 0));
}
