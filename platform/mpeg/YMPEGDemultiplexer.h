#pragma once

#include "mpeg/YMPEGSource.h"

#include <cstddef>
#include <vector>

// One elementary stream out of an MPEG-1 or MPEG-2 program stream.
class YMPEGDemultiplexer : public YMPEGSource {
public:
    YMPEGDemultiplexer(YMPEGSource& source, uint8_t streamIdentifier);

    // Finds the first packet; false when the source holds none of this stream.
    bool Open();

    int Read(void* buffer, int count) override;
    int Peek(void* buffer, int count) override;
    int64_t GetPosition() override { return position; }

private:
    bool LoadPacket();
    int FindStartCode();

    YMPEGSource& source;
    uint8_t streamIdentifier;
    std::vector<uint8_t> payload;
    size_t payloadUsed = 0;
    int64_t position = 0;
};
