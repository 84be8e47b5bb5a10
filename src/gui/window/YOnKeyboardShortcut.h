#pragma once

#include "core/threads/YEvent.h"
#include "gui/window/YSystemEvent.h"

struct YOnKeyboardShortcutParams {
    YObject* sender = nullptr;
    YKeyCode key = YKeyCode::None;
    uint32_t modifiers = 0;
    int32_t x = 0, y = 0; // the pointer, in the window
    bool preview = false;
    int32_t id = 0; // these two are the shortcut's own
    void* userData = nullptr;
    YEventProcessor* processor = nullptr;
};

// The keys that a handler waits for: OnKeyboardShortcut.AddHandler<&Class::Method>(this, {YKeyCode::F2}).
struct YKeyboardShortcut {
    bool Accepts(YOnKeyboardShortcutParams& press) const
    {
        const uint32_t held = matchSubset ? press.modifiers & modifiers : press.modifiers;
        if (press.preview != preview || press.key != key || held != modifiers) {
            return false;
        }
        press.id = id;
        press.userData = userData;
        return true;
    }

    YKeyCode key = YKeyCode::None;
    uint32_t modifiers = 0;
    bool matchSubset = false; // further modifiers may be held
    bool preview = false; // is tried before the focused control sees the key
    int32_t id = 0;
    void* userData = nullptr;
};

using YOnKeyboardShortcut = YEvent<YOnKeyboardShortcutParams, YKeyboardShortcut>;
