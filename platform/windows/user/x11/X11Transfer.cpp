/*
 * Receives a selection by a small state machine driven by events. The constructor asks for the
 * conversion, and the caller then passes events to Handle until IsOver, after which TakeBytes
 * gives the result. A short value arrives with the first answer; a long one comes piece by piece,
 * each fetched when the property gets a new value.
 */
#include "windows/user/x11/X11Transfer.h"

namespace {

constexpr size_t kMostBytes = size_t{256} << 20; // an owner that never ends must not fill the host's memory

} // namespace

X11Transfer::X11Transfer(
    X11Connection& connection, xcb_atom_t selection, xcb_atom_t target, xcb_timestamp_t time)
    : connection(connection)
    , window(connection.CreateUnseenWindow())
    , property(selection)
{
    xcb_convert_selection(connection, window, selection, target, property, time);
}

bool X11Transfer::Handle(const xcb_generic_event_t& event)
{
    if (TypeOf(event) == XCB_SELECTION_NOTIFY) {
        const auto& answer = As<xcb_selection_notify_event_t>(event);
        // A second answer is still claimed as ours but changes nothing.
        if (answer.requestor == window && stage == Stage::Asked) {
            TakeAnswer(answer.property);
        }
        return answer.requestor == window;
    }
    if (TypeOf(event) == XCB_PROPERTY_NOTIFY) {
        const auto& change = As<xcb_property_notify_event_t>(event);
        // Our own deletions raise this event too, with another state, and must not count as
        // pieces.
        if (change.window == window && stage == Stage::InPieces && change.state == XCB_PROPERTY_NEW_VALUE) {
            TakePiece();
        }
        return change.window == window;
    }
    return false;
}

// Deleting it asks for the next piece.
X11Property X11Transfer::TakeProperty()
{
    X11Property value = connection.GetProperty(window, property);
    xcb_delete_property(connection, window, property);
    return value;
}

void X11Transfer::TakeAnswer(xcb_atom_t answeredProperty)
{
    stage = Stage::Over;
    X11Property value = answeredProperty ? TakeProperty() : X11Property{};
    if (value.type == XCB_NONE) {
        return;
    }
    if (value.type == connection.GetAtom("INCR")) {
        stage = Stage::InPieces;
        // With INCR the value is only a size, not content. The bytes start as an empty string, to
        // which TakePiece can append.
        value.bytes.clear();
    }
    bytes = std::move(value.bytes);
}

void X11Transfer::TakePiece()
{
    const X11Property piece = TakeProperty();
    *bytes += piece.bytes;
    if (piece.type == XCB_NONE || bytes->size() > kMostBytes) {
        bytes.reset();
    }
    // An empty piece is the owner's sign for the end.
    if (!bytes || piece.bytes.empty()) {
        stage = Stage::Over;
    }
}
