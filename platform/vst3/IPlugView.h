/*
 * Lets a host and a plug-in's editor talk to each other through abstract classes only. The view
 * takes its parent window, input and sizes; setFrame gives it the frame, whose resizeView carries
 * a size the other way. The order of the virtual methods fixes their slots in the call table, so
 * changing it breaks callers built against the old one.
 */
#pragma once

#include "vst3/FUnknown.h"

namespace Steinberg {

struct ViewRect {
    int32_t left;
    int32_t top;
    int32_t right;
    int32_t bottom;
};
// Four 32-bit fields without padding, because both sides read the same memory.
static_assert(sizeof(ViewRect) == 16);

class IPlugFrame;

// The plug-in's editor inside a window of the host.
class IPlugView : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0x5BC32507, 0xD06049EA, 0xA6151B52, 0x2B755B29);

    virtual Result isPlatformTypeSupported(const char* type) = 0;
    virtual Result attached(void* parent, const char* type) = 0;
    virtual Result removed() = 0;
    virtual Result onWheel(float distance) = 0;
    virtual Result onKeyDown(char16_t character, int16_t virtualKey, int16_t modifiers) = 0;
    virtual Result onKeyUp(char16_t character, int16_t virtualKey, int16_t modifiers) = 0;
    virtual Result getSize(ViewRect* size) = 0;
    virtual Result onSize(ViewRect* newSize) = 0;
    virtual Result onFocus(uint8_t state) = 0;
    virtual Result setFrame(IPlugFrame* frame) = 0;
    virtual Result canResize() = 0;
    virtual Result checkSizeConstraint(ViewRect* rect) = 0;
};

// The host's side of a view.
class IPlugFrame : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0x367FAF01, 0xAFA94693, 0x8D4DA2A0, 0xED0882A3);

    virtual Result resizeView(IPlugView* view, ViewRect* newSize) = 0;
};

} // namespace Steinberg
