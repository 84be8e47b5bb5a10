#pragma once

#include <cstdint>

// What the processor can do; read once when the library is loaded.
struct YProcessorFeatures {
    bool sse, sse2, sse3, ssse3, sse41, sse42;
};

// The two feature words of the processor, and what they tell.
uint32_t ReadCpuidFeaturesECX();
uint32_t ReadCpuidFeaturesEDX();
YProcessorFeatures GetProcessorFeatures(uint32_t ecx, uint32_t edx);
