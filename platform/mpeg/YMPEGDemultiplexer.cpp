#include "mpeg/YMPEGDemultiplexer.h"

#include <algorithm>
#include <cstring>
#include <span>

namespace {

constexpr int kNoStartCode = -1;
constexpr int kFirstCodeWithLength = 0xBB;

// An MPEG-2 packet header starts with the bits 10 and states its length. An MPEG-1 header is stuffing, then
// perhaps a buffer size, then time stamps or the byte 0x0F in their place.
size_t GetPacketHeaderSize(std::span<const uint8_t> packet)
{
    const auto byteAt = [&](size_t index) { return index < packet.size() ? packet[index] : 0; };

    size_t size = 0;
    if ((byteAt(0) & 0xC0) == 0x80) {
        size = 3 + byteAt(2);
    } else {
        while (byteAt(size) == 0xFF) {
            ++size;
        }
        if ((byteAt(size) & 0xC0) == 0x40) {
            size += 2;
        }
        const int timeStamps = byteAt(size) >> 4;
        size += timeStamps == 2 ? 5 : timeStamps == 3 ? 10 : 1;
    }
    return std::min(size, packet.size());
}

} // namespace

YMPEGDemultiplexer::YMPEGDemultiplexer(YMPEGSource& source, uint8_t streamIdentifier)
    : source(source)
    , streamIdentifier(streamIdentifier)
{
}

bool YMPEGDemultiplexer::Open() { return !IsEnd(); }

int YMPEGDemultiplexer::Read(void* buffer, int count)
{
    const int taken = Peek(buffer, count);
    payloadUsed += taken;
    position += taken;
    return taken;
}

int YMPEGDemultiplexer::Peek(void* buffer, int count)
{
    const size_t wanted = std::max(count, 0);
    if (payload.size() - payloadUsed < wanted) {
        payload.erase(payload.begin(), payload.begin() + payloadUsed);
        payloadUsed = 0;
        while (payload.size() < wanted && LoadPacket()) { }
    }
    const size_t available = std::min(wanted, payload.size() - payloadUsed);
    if (available > 0) {
        std::memcpy(buffer, payload.data() + payloadUsed, available);
    }
    return static_cast<int>(available);
}

// Appends the payload of the stream's next packet.
bool YMPEGDemultiplexer::LoadPacket()
{
    for (int code = FindStartCode(); code != kNoStartCode; code = FindStartCode()) {
        // A pack header or an end code: the search for the next start code passes over its few bytes.
        if (code < kFirstCodeWithLength) {
            continue;
        }
        uint8_t lengthBytes[2];
        if (source.Read(lengthBytes, 2) < 2) {
            return false;
        }
        const int length = lengthBytes[0] << 8 | lengthBytes[1];
        if (code != streamIdentifier) {
            source.Skip(length);
            continue;
        }
        const size_t start = payload.size();
        payload.resize(start + length);
        payload.resize(start + std::max(source.Read(payload.data() + start, length), 0));
        const auto packet = payload.begin() + start;
        payload.erase(packet, packet + GetPacketHeaderSize({packet, payload.end()}));
        return true;
    }
    return false;
}

// Searches byte by byte, so that damaged data costs no more than the packets it hits.
int YMPEGDemultiplexer::FindStartCode()
{
    uint32_t lastBytes = 0xFFFFFFFF;
    uint8_t next;
    while (source.Read(&next, 1) == 1) {
        lastBytes = lastBytes << 8 | next;
        if (lastBytes >> 8 == 0x000001) {
            return next;
        }
    }
    return kNoStartCode;
}
