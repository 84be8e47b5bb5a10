/*
 * Gives the MPEG tests a source that lies in memory, with helpers to join byte strings and to read
 * a source to its end. Reads hand out what is left and come up short only at the end, which is the
 * sign that ReadToEnd stops at.
 */
#pragma once

#include "mpeg/YMPEGSource.h"

#include <algorithm>
#include <utility>
#include <vector>

using YBytes = std::vector<uint8_t>;

// Bytes in memory as a source for the decoder.
class YMemorySource : public YMPEGSource {
public:
    explicit YMemorySource(YBytes bytes)
        : bytes(std::move(bytes))
    {
    }

    int Read(void* buffer, int count) override
    {
        const int taken = Peek(buffer, count);
        position += taken;
        return taken;
    }

    int Peek(void* buffer, int count) override
    {
        // The subtraction is unsigned, so position must not pass the size. Read adds no more than
        // is left, and Seek clamps.
        const int taken = std::min(count, static_cast<int>(bytes.size() - position));
        std::copy_n(bytes.begin() + position, taken, static_cast<uint8_t*>(buffer));
        return taken;
    }

    int64_t Seek(int64_t newPosition) override
    {
        position = std::clamp<int64_t>(newPosition, 0, bytes.size());
        return position;
    }

    int64_t GetPosition() override { return position; }

private:
    YBytes bytes;
    int64_t position = 0;
};

// The left side is a copy, so adding a string to itself works too.
inline YBytes operator+(YBytes left, const YBytes& right)
{
    left.insert(left.end(), right.begin(), right.end());
    return left;
}

// All that is left in the source, read in pieces of the given size.
inline YBytes ReadToEnd(YMPEGSource& source, int pieceSize)
{
    YBytes all, piece(pieceSize);
    // A short piece ends the loop, so the source has to fill each request while it can. The piece
    // size must be above 0, or an empty read would count as a full one.
    for (int size = pieceSize; size == pieceSize;) {
        size = source.Read(piece.data(), pieceSize);
        all.insert(all.end(), piece.begin(), piece.begin() + size);
    }
    return all;
}
