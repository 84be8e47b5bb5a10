#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

// Plays a signal in stereo blocks of changing size, every other one in place, and expects it delayed and
// scaled. The function gets the channels of one block: process(inputs, outputs, count).
template <typename Process> void ExpectPlays(const Process& process, int32_t latency, float gain)
{
    constexpr int kBlocks[] = {1, 64, 3, 8192, 256, 1, 500};
    constexpr int kTotal = 9017;
    std::vector<float> input[2], output[2];
    for (int channel = 0; channel < 2; ++channel) {
        for (int i = 0; i < kTotal; ++i) {
            input[channel].push_back(static_cast<float>((i * 37 + channel * 11) % 101) / 101);
        }
        output[channel].assign(kTotal, 99.0f);
    }

    int position = 0;
    for (const int count : kBlocks) {
        float* inputs[] = {&input[0][position], &input[1][position]};
        float* outputs[] = {&output[0][position], &output[1][position]};
        if (count % 2 == 0) {
            for (int channel = 0; channel < 2; ++channel) {
                std::copy_n(inputs[channel], count, outputs[channel]);
            }
            process(outputs, outputs, count);
        } else {
            process(inputs, outputs, count);
        }
        position += count;
    }

    for (int channel = 0; channel < 2; ++channel) {
        for (int i = 0; i < kTotal; ++i) {
            const float expected = i < latency ? 0 : input[channel][i - latency] * gain;
            ASSERT_NEAR(output[channel][i], expected, 1e-6) << "channel " << channel << ", sample " << i;
        }
    }
}
