#pragma once

#include "windows/user/x11/X11Connection.h"

#include <array>

#include <xkbcommon/xkbcommon-compose.h>

// Tells what a key of the server's keyboard is and what it types, with dead keys and compose sequences.
class X11Keyboard {
public:
    struct Stroke {
        int key = 0; // the virtual one; 0 when it has none
        std::u16string text;
    };

    explicit X11Keyboard(X11Connection& connection);

    void Handle(const xcb_generic_event_t& event); // follows changes of the layout

    // `modifiers` is the state that X11 gives with the key.
    Stroke Press(xcb_keycode_t code, uint16_t modifiers);
    int Release(xcb_keycode_t code);

private:
    struct Unreference {
        void operator()(xkb_context* context) const { xkb_context_unref(context); }
        void operator()(xkb_keymap* keymap) const { xkb_keymap_unref(keymap); }
        void operator()(xkb_state* state) const { xkb_state_unref(state); }
        void operator()(xkb_compose_table* table) const { xkb_compose_table_unref(table); }
        void operator()(xkb_compose_state* state) const { xkb_compose_state_unref(state); }
    };
    template <typename Object> using Held = std::unique_ptr<Object, Unreference>;

    void LoadLayout();
    void LoadSequences();
    int FindKey(xcb_keycode_t code, xkb_keysym_t symbol) const;
    std::optional<std::u16string> Type(xkb_keysym_t symbol); // none when it only begins a character

    X11Connection& connection;
    uint8_t layoutEvent = 0;
    Held<xkb_context> context;
    Held<xkb_state> state; // these two are loaded by the first key: most editors never get one
    std::optional<Held<xkb_compose_state>> sequence;
    std::array<uint8_t, 256> pressedAs{};
};
