#include "core/ProcessorFeatures.h"

#include <cpuid.h>

uint32_t ReadCpuidFeaturesECX()
{
    uint32_t eax = 0, ebx = 0, ecx = 0, edx = 0;
    __get_cpuid(1, &eax, &ebx, &ecx, &edx);
    return ecx;
}

uint32_t ReadCpuidFeaturesEDX()
{
    uint32_t eax = 0, ebx = 0, ecx = 0, edx = 0;
    __get_cpuid(1, &eax, &ebx, &ecx, &edx);
    return edx;
}

YProcessorFeatures GetProcessorFeatures(uint32_t ecx, uint32_t edx)
{
    const auto has = [](uint32_t word, int bit) { return (word >> bit & 1) != 0; };
    return {has(edx, 25), has(edx, 26), has(ecx, 0), has(ecx, 9), has(ecx, 19), has(ecx, 20)};
}
