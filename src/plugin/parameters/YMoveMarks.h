#pragma once

#include "core/text/YString.h"

#include <utility>

class YSharedFlags;
struct YStoreContext;

// Tells what the user changes from what modulators, MIDI and the host move, for those who store settings only
// to compare them. While one of these stands on a thread's stack, `Forget` clears the flags of all parameters
// that are stored, and `Store` writes a mark in place of the values that were moved since.
class YMoveMarks {
public:
    static constexpr char kMark[] = "moved";

    enum class Mode { None, Forget, Store };

    explicit YMoveMarks(Mode mode)
        : before(std::exchange(present, mode))
    {
    }
    YMoveMarks(const YMoveMarks&) = delete;
    YMoveMarks& operator=(const YMoveMarks&) = delete;
    ~YMoveMarks() { present = before; }

    // For all that store values of parameters: whether a mark has taken the place of the attribute. Whoever
    // moves them sets YParameterDescriptor::Moved.
    static bool TakePlace(YSharedFlags& flags, const YStoreContext& context, const YString& name);

private:
    static inline constinit thread_local Mode present = Mode::None;
    const Mode before;
};
