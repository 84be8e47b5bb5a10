#include "gfx/YRect.h"

namespace {

// One direction of the rectangles, in 64 bits so that no position is too far away.
void ClipRange(
    int32_t& first, int32_t& last, int& position, int32_t clipFirst, int32_t clipLast, int sourceSize)
{
    int64_t start = std::max(first, clipFirst);
    int64_t sourceStart = position + (start - first);
    if (sourceStart < 0) {
        start -= sourceStart;
        sourceStart = 0;
    }
    const int64_t end = std::min<int64_t>({last, clipLast, start + sourceSize - sourceStart - 1});

    const auto narrow = [](int64_t value) {
        return static_cast<int32_t>(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX));
    };
    first = narrow(start);
    last = narrow(end);
    position = narrow(sourceStart);
}

} // namespace

void ClipToSource(
    YRect& destination, YVector2DT<int>& sourcePosition, const YRect& clip, const YVector2DT<int>& sourceSize)
{
    ClipRange(destination.left, destination.right, sourcePosition.x, clip.left, clip.right, sourceSize.x);
    ClipRange(destination.top, destination.bottom, sourcePosition.y, clip.top, clip.bottom, sourceSize.y);
}
