#pragma once

#include <cstdint>

class YString;
class YXMLItem;

// No larger document is read: a few kilobytes of a state may unpack to gigabytes.
inline constexpr int64_t kMostXMLBytes = 64 << 20;
inline constexpr int32_t kMostXMLElements = 1'000'000;
inline constexpr int32_t kMostXMLAttributes = 1'000'000;

// For files that grow. Throws, and leaves the old file, when the new one would be too large to be read again.
void WriteXMLFileWithinLimits(const YXMLItem& item, const YString& path);
