/*
 * Confines reads, peeks and seeks to a window of another source. It keeps no position of its own
 * but derives it from the wrapped source, so moving that source moves this one too.
 */
#include "mpeg/YMPEGSubSource.h"

#include <algorithm>

YMPEGSubSource::YMPEGSubSource(YMPEGSource& source, int64_t start, int64_t length)
    : source(source)
    , start(start)
    , length(std::max<int64_t>(length, 0))
{
    if (source.GetPosition() != start) {
        source.Seek(start);
    }
}

int YMPEGSubSource::Read(void* buffer, int count) { return source.Read(buffer, LimitToRange(count)); }

int YMPEGSubSource::Peek(void* buffer, int count) { return source.Peek(buffer, LimitToRange(count)); }

int64_t YMPEGSubSource::Seek(int64_t position)
{
    return source.Seek(start + std::clamp<int64_t>(position, 0, length)) - start;
}

int64_t YMPEGSubSource::GetPosition() { return source.GetPosition() - start; }

int YMPEGSubSource::LimitToRange(int count)
{
    // With start 100, length 50 and the source at 140, a request for 20 bytes is cut to 10.
    const int64_t position = GetPosition();
    const bool isInside = position >= 0 && position < length;
    return isInside ? static_cast<int>(std::min<int64_t>(count, length - position)) : 0;
}
