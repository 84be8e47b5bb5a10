#pragma once

#include "mpeg/YMPEGSource.h"

// A range of another source's bytes. Positions count from the start of the range.
class YMPEGSubSource : public YMPEGSource {
public:
    // Moves the source to the start unless it stands there already.
    YMPEGSubSource(YMPEGSource& source, int64_t start, int64_t length);

    int Read(void* buffer, int count) override;
    int Peek(void* buffer, int count) override;
    int64_t Seek(int64_t position) override;
    int64_t GetPosition() override;

private:
    int LimitToRange(int count);

    YMPEGSource& source;
    int64_t start;
    int64_t length;
};
