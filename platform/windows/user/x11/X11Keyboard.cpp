/*
 * Turns keycodes of the X server into virtual keys and text with libxkbcommon. The first Press
 * loads the layout into `state`, and a layout event discards it, so that the next Press loads it
 * anew. Press finds the key and, where needed, runs its symbol through the compose state, which
 * lives on from one key to the next. It notes the key in `pressedAs`, from which Release answers.
 * Without the XKB extension no layout is loaded, and Press returns empty strokes.
 */
#include "windows/user/x11/X11Keyboard.h"

#include "windows/kernel/NativeText.h"
#include "windows/user/Messages.h"

#include <utility>

#include <xkbcommon/xkbcommon-x11.h>

// This header of XCB has a field of that name.
#pragma push_macro("explicit")
#define explicit isExplicit
#include <xcb/xkb.h>
#pragma pop_macro("explicit")

namespace {

// A run of symbols, and the virtual key of its first.
struct NamedKeys {
    int key;
    xkb_keysym_t first;
    xkb_keysym_t last = first;
};

// A run works only where symbols and virtual keys ascend in step: Left, Up, Right, Down do in
// both. Home stands alone because its symbol comes before Left, but its virtual key after End.
constexpr NamedKeys kNamedKeys[] = {{VK_BACK, XKB_KEY_BackSpace}, {VK_TAB, XKB_KEY_Tab},
    {VK_TAB, XKB_KEY_ISO_Left_Tab}, {VK_RETURN, XKB_KEY_Return}, {VK_RETURN, XKB_KEY_KP_Enter},
    {VK_ESCAPE, XKB_KEY_Escape}, {VK_SPACE, XKB_KEY_space}, {VK_SHIFT, XKB_KEY_Shift_L},
    {VK_SHIFT, XKB_KEY_Shift_R}, {VK_CONTROL, XKB_KEY_Control_L}, {VK_CONTROL, XKB_KEY_Control_R},
    {VK_MENU, XKB_KEY_Alt_L}, {VK_MENU, XKB_KEY_Alt_R}, {VK_MENU, XKB_KEY_Meta_L}, {VK_MENU, XKB_KEY_Meta_R},
    {VK_LWIN, XKB_KEY_Super_L}, {VK_APPS, XKB_KEY_Menu}, {VK_CAPITAL, XKB_KEY_Caps_Lock},
    {VK_PAUSE, XKB_KEY_Pause}, {VK_PRINT, XKB_KEY_Print}, {VK_HELP, XKB_KEY_Help},
    {VK_CLEAR, XKB_KEY_KP_Begin}, {VK_LEFT, XKB_KEY_Left, XKB_KEY_Down},
    {VK_LEFT, XKB_KEY_KP_Left, XKB_KEY_KP_Down}, {VK_PRIOR, XKB_KEY_Prior, XKB_KEY_End},
    {VK_PRIOR, XKB_KEY_KP_Prior, XKB_KEY_KP_End}, {VK_HOME, XKB_KEY_Home}, {VK_HOME, XKB_KEY_KP_Home},
    {VK_INSERT, XKB_KEY_Insert}, {VK_INSERT, XKB_KEY_KP_Insert}, {VK_DELETE, XKB_KEY_Delete},
    {VK_DELETE, XKB_KEY_KP_Delete}, {VK_NUMPAD0, XKB_KEY_KP_0, XKB_KEY_KP_9},
    {VK_MULTIPLY, XKB_KEY_KP_Multiply, XKB_KEY_KP_Divide}, {VK_F1, XKB_KEY_F1, XKB_KEY_F24}};

// Small letters are enough, since FindKey looks at the unshifted level too. Digits and letters
// have lower codes than the signs, and FindKey relies on that.
constexpr NamedKeys kPrintedKeys[] = {
    {'A', XKB_KEY_a, XKB_KEY_z}, {'0', XKB_KEY_0, XKB_KEY_9}, {VK_OEM_PLUS, XKB_KEY_plus, XKB_KEY_period}};

constexpr uint32_t kLastLatinLetter = 0x24F;

int LookUp(std::span<const NamedKeys> table, xkb_keysym_t symbol)
{
    const auto run =
        std::ranges::find_if(table, [&](auto& run) { return symbol >= run.first && symbol <= run.last; });
    // XKB_KEY_Right is 2 after the first of its run, so it gives VK_LEFT + 2, which is VK_RIGHT. 0
    // stands for no match.
    return run == table.end() ? 0 : run->key + static_cast<int>(symbol - run->first);
}

// The letter that an American keyboard has in this place.
int FindLetterByPlace(xkb_keymap* keymap, xcb_keycode_t code)
{
    constexpr std::pair<std::string_view, std::string_view> kRows[] = {
        {"AD", "QWERTYUIOP"}, {"AC", "ASDFGHJKL"}, {"AB", "ZXCVBNM"}};
    const char* const name =
        xkb_keymap_key_get_name(keymap, code); // as "AB03" for the third of the lowest row
    for (const auto& [row, letters] : kRows) {
        // "AB03" gives place 3 and so 'C'. "AD11" lies beyond the ten letters of its row and gives
        // 0, as does a key without a name.
        const size_t place =
            name && std::string_view(name).starts_with(row) ? std::atoi(name + row.size()) : 0;
        if (place > 0 && place <= letters.size()) {
            return letters[place - 1];
        }
    }
    return 0;
}

// As setlocale would find it; the locale itself belongs to the host.
const char* FindLocale()
{
    for (const char* name : {"LC_ALL", "LC_CTYPE", "LANG"}) {
        if (const char* value = std::getenv(name); value && *value) {
            return value;
        }
    }
    return "C";
}

} // namespace

X11Keyboard::X11Keyboard(X11Connection& connection)
    : connection(connection)
    , context(xkb_context_new(XKB_CONTEXT_NO_DEFAULT_INCLUDES))
{
    // On failure `layoutEvent` stays 0, by which Handle and LoadLayout know that there is no XKB
    // to work with.
    if (!context
        || !xkb_x11_setup_xkb_extension(connection, XKB_X11_MIN_MAJOR_XKB_VERSION,
            XKB_X11_MIN_MINOR_XKB_VERSION, XKB_X11_SETUP_XKB_EXTENSION_NO_FLAGS, nullptr, nullptr,
            &layoutEvent, nullptr)) {
        return;
    }
    xkb_context_set_log_level(context.get(), XKB_LOG_LEVEL_CRITICAL);

    constexpr uint32_t kRepeat =
        XCB_XKB_PER_CLIENT_FLAG_DETECTABLE_AUTO_REPEAT; // no release between the repeats
    connection.Await(xcb_xkb_per_client_flags_reply,
        xcb_xkb_per_client_flags(connection, XCB_XKB_ID_USE_CORE_KBD, kRepeat, kRepeat, 0, 0, 0));

    constexpr uint16_t kEvents = XCB_XKB_EVENT_TYPE_NEW_KEYBOARD_NOTIFY | XCB_XKB_EVENT_TYPE_MAP_NOTIFY;
    constexpr uint16_t kParts =
        XCB_XKB_MAP_PART_KEY_TYPES | XCB_XKB_MAP_PART_KEY_SYMS | XCB_XKB_MAP_PART_MODIFIER_MAP;
    const xcb_xkb_select_events_details_t details{};
    xcb_xkb_select_events_aux(
        connection, XCB_XKB_ID_USE_CORE_KBD, kEvents, 0, kEvents, kParts, kParts, &details);
}

void X11Keyboard::Handle(const xcb_generic_event_t& event)
{
    if (layoutEvent && TypeOf(event) == layoutEvent) {
        // `pressedAs` is kept, so a key held during the change is still released as what it was
        // pressed.
        state.reset();
    }
}

X11Keyboard::Stroke X11Keyboard::Press(xcb_keycode_t code, uint16_t modifiers)
{
    if (!state) {
        LoadLayout();
    }
    if (!state) {
        return {};
    }
    // From the event and not from the keyboard, so that keys which a host sends are right too.
    constexpr int kGroupShift = 13;
    // The low eight bits are the modifiers, bits 13 and 14 the layout: 0x2001 is Shift in the
    // second one.
    xkb_state_update_mask(state.get(), modifiers & 0xFF, 0, 0, 0, 0, modifiers >> kGroupShift & 3);
    const xkb_keysym_t symbol = xkb_state_key_get_one_sym(state.get(), code);
    Stroke stroke{FindKey(code, symbol), {}};
    if (modifiers & XCB_MOD_MASK_CONTROL) {
        // Ctrl with a letter types its control character: C gives 3. With Alt as well, or with
        // another key, Ctrl types nothing, and the compose state does not see the symbol.
        if (stroke.key >= 'A' && stroke.key <= 'Z' && !(modifiers & XCB_MOD_MASK_1)) {
            stroke.text = static_cast<char16_t>(stroke.key - 'A' + 1);
        }
    } else if (stroke.key == VK_TAB) {
        stroke.text = u"\t";
    } else if (stroke.key != VK_DELETE) {
        std::optional<std::u16string> typed = Type(symbol);
        if (!typed) {
            return {}; // else the host would take the comma of a composed cedilla
        }
        stroke.text = std::move(*typed);
    }
    // Text without a virtual key, such as a letter with an accent, needs some code, for HandleKey
    // drops a stroke whose key is 0.
    if (!stroke.key && !stroke.text.empty()) {
        stroke.key = VK_PACKET;
    }
    pressedAs[code] = static_cast<uint8_t>(stroke.key);
    return stroke;
}

int X11Keyboard::Release(xcb_keycode_t code)
{
    // Modifiers or layout may have changed since the press, and looking the symbol up again could
    // name another key. VK_PACKET could not be found that way at all.
    if (const int key = std::exchange(pressedAs[code], 0); key || !state) {
        return key;
    }
    return FindKey(code, xkb_state_key_get_one_sym(state.get(), code)); // pressed before the focus came
}

void X11Keyboard::LoadLayout()
{
    const int32_t device = layoutEvent ? xkb_x11_get_core_keyboard_device_id(connection) : -1;
    // On failure `state` stays empty and the next Press tries again.
    if (device >= 0) {
        const Held<xkb_keymap> keymap(
            xkb_x11_keymap_new_from_device(context.get(), connection, device, XKB_KEYMAP_COMPILE_NO_FLAGS));
        // The new state holds its own reference to the keymap, so the local one may go.
        state.reset(keymap ? xkb_state_new(keymap.get()) : nullptr);
    }
}

void X11Keyboard::LoadSequences()
{
    // Set before the search, so that a failure leaves an empty pointer and Type does not search
    // again at every key.
    sequence.emplace();
    for (const char* locale : {FindLocale(), "en_US.UTF-8"}) {
        if (const Held<xkb_compose_table> table{
                xkb_compose_table_new_from_locale(context.get(), locale, XKB_COMPOSE_COMPILE_NO_FLAGS)}) {
            sequence->reset(xkb_compose_state_new(table.get(), XKB_COMPOSE_STATE_NO_FLAGS));
            return;
        }
    }
}

// A letter or a digit counts on either level and in any layout of the key: French keyboards shift their
// digits, and Ctrl+C must copy in Cyrillic too, also when that is the only layout.
int X11Keyboard::FindKey(xcb_keycode_t code, xkb_keysym_t symbol) const
{
    // Goes by the symbol and thus by Num Lock: one key of the number pad is VK_HOME or VK_NUMPAD7.
    if (const int key = LookUp(kNamedKeys, symbol)) {
        return key;
    }
    xkb_keymap* keymap = xkb_state_get_keymap(state.get());
    const xkb_layout_index_t layouts = xkb_keymap_num_layouts_for_key(keymap, code);
    const xkb_layout_index_t current = xkb_state_key_get_layout(state.get(), code);
    // Begins with the current layout and wraps around: with three layouts and the second in use,
    // the order is 1, 2, 0.
    for (xkb_layout_index_t tried = 0; tried < layouts; ++tried) {
        int found = 0;
        for (const xkb_level_index_t level : {0, 1}) {
            const xkb_keysym_t* symbols = nullptr;
            if (xkb_keymap_key_get_syms_by_level(keymap, code, (current + tried) % layouts, level, &symbols)
                > 0) {
                const int key = LookUp(kPrintedKeys, symbols[0]);
                // The French key with "-" and "6" gives VK_OEM_MINUS on the first level and '6' on
                // the second; the lower code, '6', wins.
                found = key && (!found || key < found) ? key : found; // digits and letters before signs
            }
        }
        if (found) {
            return found;
        }
    }
    const xkb_keysym_t* symbols = nullptr;
    const bool hasSymbol = xkb_keymap_key_get_syms_by_level(keymap, code, current, 0, &symbols) > 0;
    // Only for scripts beyond Latin: the Cyrillic letter U+0441 sits at "AB03" and gives 'C'. An
    // accented Latin letter gives 0, and Press makes it VK_PACKET.
    return hasSymbol && xkb_keysym_to_utf32(symbols[0]) > kLastLatinLetter ? FindLetterByPlace(keymap, code)
                                                                           : 0;
}

std::optional<std::u16string> X11Keyboard::Type(xkb_keysym_t symbol)
{
    if (!sequence) {
        LoadSequences();
    }
    xkb_compose_state* composing = sequence->get();
    // The feed ignores modifiers. If Shift comes amid a sequence, the status would still say
    // "composing", so it is not asked, and Shift counts as a key of its own.
    const bool isFed = composing && xkb_compose_state_feed(composing, symbol) == XKB_COMPOSE_FEED_ACCEPTED;
    char text[64] = {};
    switch (isFed ? xkb_compose_state_get_status(composing) : XKB_COMPOSE_NOTHING) {
    case XKB_COMPOSE_COMPOSING: return std::nullopt;
    case XKB_COMPOSE_COMPOSED: xkb_compose_state_get_utf8(composing, text, sizeof text); break;
    // Also reached when a sequence is broken off: a dead accent followed by a letter that does not
    // fit it types that letter alone.
    default: xkb_keysym_to_utf8(symbol, text, sizeof text);
    }
    return FromUtf8Text(text);
}
