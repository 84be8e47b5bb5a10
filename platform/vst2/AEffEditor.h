#pragma once

#include "vst2/AEffect.h"

namespace Vst2 {

// The editor of an effect, inside a window that the host owns.
class AEffEditor {
public:
    virtual ~AEffEditor() = default;

    // Points rect at a record that stays valid until the next call.
    virtual bool getRect(ERect** rect) = 0;
    virtual bool open(void* parentWindow) = 0;
    virtual void close() = 0;
    virtual void idle() { }

    // Answer whether the editor used the key.
    virtual bool onKeyDown(const VstKeyCode& /*key*/) { return false; }
    virtual bool onKeyUp(const VstKeyCode& /*key*/) { return false; }
};

} // namespace Vst2
