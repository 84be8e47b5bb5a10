/*
 * Takes the server's events one by one and queues what they mean in `books.input`. Read is the
 * entry: it empties the connection, then settles doubts about focus and places, whose answers may
 * bring more events. Handle sends pointer, key and focus events to their own methods and offers
 * the rest to the windows, the keyboard, the clipboard and the drops in turn. SendKey goes the
 * other way and passes a key to the host, remembering it in `sentKeys` so that HandleKey can drop
 * it when it comes back.
 */
#include "windows/user/Books.h"
#include "windows/user/x11/X11BackEnd.h"
#include "windows/user/x11/X11Screen.h"

#include <utility>

// How X11BackEnd turns the server's events into input.

namespace {

using Kind = Input::Kind;

constexpr size_t kSentKeysKept = 8;
constexpr std::chrono::milliseconds kLongestEcho{100};

// Translates the mask of X11 into MK_ flags: button 1 with Shift gives MK_LBUTTON | MK_SHIFT. Mod1
// has no such flag and is kept apart.
InputState MakeState(POINT pointer, uint16_t modifiers)
{
    constexpr struct {
        uint16_t modifier;
        uint32_t held;
    } kMasks[] = {{XCB_KEY_BUT_MASK_BUTTON_1, MK_LBUTTON}, {XCB_KEY_BUT_MASK_BUTTON_2, MK_MBUTTON},
        {XCB_KEY_BUT_MASK_BUTTON_3, MK_RBUTTON}, {XCB_KEY_BUT_MASK_SHIFT, MK_SHIFT},
        {XCB_KEY_BUT_MASK_CONTROL, MK_CONTROL}};
    InputState state{pointer, 0, (modifiers & XCB_KEY_BUT_MASK_MOD_1) != 0};
    for (const auto& mask : kMasks) {
        state.held |= modifiers & mask.modifier ? mask.held : 0;
    }
    return state;
}

} // namespace

void X11BackEnd::Read()
{
    // GetInputState asks the server afresh after this, at most once until the next Read.
    inputState.reset();
    if (books.input.empty()) {
        for (Native& native : natives) {
            native.corner.reset();
        }
    }
    do {
        while (const X11Event event = connection.TakeEvent()) {
            Handle(*event);
        }
    } while (SettleDoubts()); // events may have come in with the answers
    if (IsLost()) {
        // Runs again on each Read after the loss; ReportGone sees to it that a window is reported
        // once.
        std::ranges::for_each(natives, [&](Native& native) { ReportGone(native); });
    }
}

int X11BackEnd::LimitSleep(int milliseconds) const
{
    // A negative time means no limit, so the first deadline replaces it and later ones can only
    // shorten it: from -1, deadlines in 50 and 20 ms give 50 and then 20.
    const auto wakeAt = [&](X11Clock::time_point time) {
        milliseconds =
            milliseconds < 0 ? MillisecondsUntil(time) : std::min(milliseconds, MillisecondsUntil(time));
    };
    if (focusCheckAt) {
        wakeAt(*focusCheckAt);
    }
    for (const Native& native : natives) {
        if (native.isPlaceInDoubt) {
            wakeAt(native.placeSettlesAt);
        }
    }
    return milliseconds;
}

// Settles at most one doubt and returns true, so that Read takes the events which came in
// meanwhile before it looks at the next one.
bool X11BackEnd::SettleDoubts()
{
    if (!books.input.empty()) { // that may change the books yet
        return false;
    }
    const auto now = X11Clock::now();
    if (focusCheckAt && now >= *focusCheckAt) {
        CheckFocus();
        return true;
    }
    for (Native& native : natives) {
        if (native.isPlaceInDoubt && now >= native.placeSettlesAt) {
            CheckPlace(native);
            return true;
        }
    }
    return false;
}

void X11BackEnd::Handle(const xcb_generic_event_t& event)
{
    switch (TypeOf(event)) {
    case XCB_MOTION_NOTIFY: return HandleMove(event);
    case XCB_ENTER_NOTIFY:
    case XCB_LEAVE_NOTIFY:
        // Grabs and their ends cause crossings of other modes, without any move of the pointer.
        if (As<xcb_enter_notify_event_t>(event).mode == XCB_NOTIFY_MODE_NORMAL) {
            HandleMove(event);
        }
        return;
    case XCB_BUTTON_PRESS:
    case XCB_BUTTON_RELEASE: return HandleButton(event);
    case XCB_KEY_PRESS:
    case XCB_KEY_RELEASE: return HandleKey(event);
    case XCB_FOCUS_IN:
    case XCB_FOCUS_OUT: return DoubtFocus();
    }
    HandleChange(event);
    keyboard.Handle(event);
    clipboard.Handle(event);
    // The window may have gone while the files were on their way. The buttons and modifiers are
    // asked for now, but the position is the one that the drag last told.
    if (auto drop = drops.Handle(event); drop && Find(drop->window)) {
        Input input{
            .kind = Kind::Drop, .window = Find(drop->window)->window->handle, .state = GetInputState()};
        input.state.pointer = drop->position;
        input.files = std::move(drop->files);
        books.AddInput(std::move(input));
    }
}

void X11BackEnd::HandleChange(const xcb_generic_event_t& event)
{
    // All of these name their window in the same place.
    Native* native = Find(As<xcb_expose_event_t>(event).window);
    // An event for a window that is not ours becomes type 0, which no case takes.
    switch (native ? TypeOf(event) : 0) {
    case XCB_EXPOSE:
        if (const BitmapObject* surface = native->window->surface.get()) {
            const auto& lost = As<xcb_expose_event_t>(event);
            // The window can be larger than its surface: if 20 columns from x = 90 are lost and
            // the surface is 100 wide, only 90 to 100 are presented.
            const RECT area = Intersection(RectangleAt({lost.x, lost.y}, lost.width, lost.height),
                {0, 0, surface->width, surface->height});
            if (!IsEmpty(area)) {
                Present(*native->window, area);
            }
        }
        break;
    case XCB_VISIBILITY_NOTIFY:
        // Focus leaves out the raising and the server's focus while a window is not viewable. Both
        // are made up for here, at its first sight.
        if (!std::exchange(native->isViewable, true) && native->id == focused) {
            Focus(native->window); // Mutter also puts a dialog below the one that opened it
        }
        break;
    case XCB_UNMAP_NOTIFY: // by the window manager: it is minimized, or on another desktop
        // The focused window stays viewable, else CheckFocus would return early and not report
        // that the focus has gone.
        if (native->role == Role::Managed && native->id != focused) {
            native->isViewable = false;
        }
        break;
    // Only noted here; CheckPlace follows when `placeSettlesAt` has passed.
    case XCB_CONFIGURE_NOTIFY: native->isPlaceInDoubt = true; break;
    case XCB_DESTROY_NOTIFY: ReportGone(*native); break;
    case XCB_CLIENT_MESSAGE:
        if (const auto& message = As<xcb_client_message_event_t>(event);
            message.type == connection.GetAtom("WM_PROTOCOLS")
            && message.data.data32[0] == connection.GetAtom("WM_DELETE_WINDOW")) {
            books.AddInput({Kind::Close, native->window->handle});
        }
        break;
    }
}

void X11BackEnd::ReportGone(Native& native)
{
    // A destroyed window and a lost connection can both lead here for the same window.
    if (!std::exchange(native.isGone, true)) {
        books.AddInput({Kind::Gone, native.window->handle});
    }
}

// ---- The pointer

InputState X11BackEnd::GetInputState()
{
    if (!inputState) {
        const auto answer =
            connection.Await(xcb_query_pointer_reply, xcb_query_pointer(connection, connection.GetRoot()));
        // A failed query is kept as a blank state too, with no button held.
        inputState = answer ? MakeState({answer->root_x, answer->root_y}, answer->mask) : InputState{};
    }
    return *inputState;
}

// Buttons, moves and crossings all begin alike. Under a grab they also come from outside their window.
Input X11BackEnd::ReadPointer(Kind kind, const xcb_motion_notify_event_t& event)
{
    const POINT pointer{event.root_x, event.root_y};
    const POINT inWindow{event.event_x, event.event_y};
    Input input{.kind = kind, .state = MakeState(pointer, event.state), .time = event.time};
    if (Native* native = Find(event.event)) {
        // The window's corner as the pointer tells it: at 500,300 on the screen and 20,10 in the
        // window, it is 480,290.
        native->corner = pointer - inWindow;
        if (native->role == Role::Managed && !(*native->corner == CornerOf(native->place))) {
            native->isPlaceInDoubt = true; // Weston moves a window without telling it
        }
        // Under a grab the position may lie outside, and then the input names no window.
        if (Contains(MovedTo(native->place, {0, 0}), inWindow)) {
            input.window = native->window->handle;
        }
    }
    return input;
}

void X11BackEnd::HandleMove(const xcb_generic_event_t& event)
{
    Input move = ReadPointer(Kind::Move, As<xcb_motion_notify_event_t>(event));
    // The position of a leave may still be inside, as when another window comes on top, so
    // ReadPointer may have named the window.
    if (TypeOf(event) == XCB_LEAVE_NOTIFY) {
        move.window = nullptr;
    }
    if (warp) {
        // The signed difference outlasts the wrap of the numbers: event 0xFFFFFFFE against request
        // 2 gives -4, so it is older. Such moves tell where the pointer was before the warp, and
        // one that only repeats the target brings nothing new. The first other move ends the warp.
        const bool isOlder = static_cast<int32_t>(event.full_sequence - warp->request) < 0;
        if (isOlder || (move.state.pointer == warp->target && move.window == books.underPointer)) {
            return;
        }
        warp.reset();
    }
    books.AddInput(std::move(move));
}

void X11BackEnd::HandleButton(const xcb_generic_event_t& event)
{
    const auto& button = As<xcb_button_press_event_t>(event);
    const bool isPress = TypeOf(event) == XCB_BUTTON_PRESS;
    Input input = ReadPointer(isPress ? Kind::Press : Kind::Release, As<xcb_motion_notify_event_t>(event));
    lastUserTime = button.time;
    switch (button.detail) {
    case XCB_BUTTON_INDEX_1: input.code = MK_LBUTTON; break;
    case XCB_BUTTON_INDEX_2: input.code = MK_MBUTTON; break;
    case XCB_BUTTON_INDEX_3: input.code = MK_RBUTTON; break;
    case XCB_BUTTON_INDEX_4:
    case XCB_BUTTON_INDEX_5:
        // X11 sends a press and a release for each notch of the wheel; the press alone counts.
        if (isPress) {
            input.kind = Kind::Wheel;
            input.code = button.detail == XCB_BUTTON_INDEX_4 ? WHEEL_DELTA : -WHEEL_DELTA;
            books.AddInput(std::move(input));
        }
        return;
    default: return;
    }
    // A first press outside our windows, known only through the grab, is queued as a loss of the
    // focus and not as a press.
    if (isPress && grabbing && !input.window && !(input.state.held & kMouseButtons)) {
        return books.AddInput({Kind::Focus});
    }
    // X11 gives the state from before the event. A left press with Shift arrives with Shift alone
    // and gets MK_LBUTTON added; its release arrives with both and loses it.
    input.state.held = isPress ? input.state.held | input.code : input.state.held & ~input.code;

    const Native* native = Find(button.event);
    // Starts with a click into a child window and lasts until no button is held, even if the
    // release falls elsewhere. The focus is taken at each button event in between, and CheckFocus
    // waits meanwhile.
    if (isClickInHost || (native && native->role == Role::Child)) {
        isClickInHost = input.state.held & kMouseButtons;
        TakeFocus();
    }
    books.AddInput(std::move(input));
}

// ---- Keys

void X11BackEnd::HandleKey(const xcb_generic_event_t& event)
{
    const auto& key = As<xcb_key_press_event_t>(event);
    if (WasSentByAProgram(event) && IsEcho(key)) {
        return;
    }
    const bool isDown = TypeOf(event) == XCB_KEY_PRESS;
    const Native* native = Find(key.event);
    Input input{isDown ? Kind::KeyDown : Kind::KeyUp, native ? native->window->handle : nullptr};
    if (isDown) {
        X11Keyboard::Stroke stroke = keyboard.Press(key.detail, key.state);
        input.code = stroke.key;
        input.text = std::move(stroke.text);
    } else {
        input.code = keyboard.Release(key.detail);
    }
    if (WasSentByAProgram(event)) { // with any position
        input.state = MakeState(GetInputState().pointer, key.state);
    } else {
        // Only keys that come from the server move `lastUserTime` on; the time in a sent one is
        // whatever its sender wrote.
        input.state = MakeState({key.root_x, key.root_y}, key.state);
        lastUserTime = key.time;
    }
    input.state.SetKey(input.code, isDown);
    input.time = key.time;
    // Keycode in the low word and state in the high one, as SendKey takes them apart again:
    // keycode 38 with Shift is 0x00010026.
    input.nativeKey = MAKELONG(key.detail, key.state);
    // Press gives 0 for a key that only begins a composed character, and for one with neither a
    // virtual key nor text.
    if (input.code) {
        books.AddInput(std::move(input));
    }
}

void X11BackEnd::SendKey(HWND host, const Input& key)
{
    const bool isDown = key.kind == Kind::KeyDown;
    xcb_key_press_event_t event{};
    event.response_type = isDown ? XCB_KEY_PRESS : XCB_KEY_RELEASE;
    event.detail = static_cast<xcb_keycode_t>(LOWORD(key.nativeKey));
    event.state = HIWORD(key.nativeKey);
    event.time = key.time;
    event.root = connection.GetRoot();
    // The server would pass it upwards, but toolkits drop a key that names a window which they do not know.
    event.event = X11Screen::FindKeyListener(connection, static_cast<xcb_window_t>(NumberOf(host)));
    event.root_x = static_cast<int16_t>(key.state.pointer.x);
    event.root_y = static_cast<int16_t>(key.state.pointer.y);
    event.same_screen = true;
    connection.Send(event.event, event, isDown ? XCB_EVENT_MASK_KEY_PRESS : XCB_EVENT_MASK_KEY_RELEASE);
    xcb_flush(connection);

    // Kept for IsEcho, with the moment of sending, for hosts that drop the event's own time.
    sentKeys.push_back({event, X11Clock::now()});
    if (sentKeys.size() > kSentKeysKept) {
        sentKeys.pop_front();
    }
}

// Some hosts send their keys to the editor, also those that came from it; that would go on for ever.
bool X11BackEnd::IsEcho(const xcb_key_press_event_t& key) const
{
    return std::ranges::any_of(sentKeys, [&](const SentKey& sent) {
        // The mask takes off the bit that marks sent events, which the stored copy lacks. A copy
        // with a time must match it exactly; one with time 0 counts only within kLongestEcho. The
        // entry stays, so a second echo is caught as well.
        return sent.event.response_type == (key.response_type & 0x7F) && sent.event.detail == key.detail
            && (key.time ? key.time == sent.event.time : X11Clock::now() < sent.time + kLongestEcho);
    });
}
