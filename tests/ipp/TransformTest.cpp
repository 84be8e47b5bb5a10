#include "tests/ipp/BothPaths.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <numbers>
#include <random>
#include <vector>

namespace {

class TransformTest : public BothPaths { };
INSTANTIATE_TEST_SUITE_P(, TransformTest, testing::Bool(), PathName);

// One transform with its buffer, which starts at an odd address.
class Transform {
public:
    Transform(int order, IppFFTFlag flag)
    {
        ippsFFTInitAlloc_R_32f(&spec, order, flag, ippAlgHintFast);
        int bytes = 0;
        ippsFFTGetBufSize_R_32f(spec, &bytes);
        buffer.resize(bytes + 1);
    }
    ~Transform() { ippsFFTFree_R_32f(spec); }

    void Forward(float* samples) { ippsFFTFwd_RToPerm_32f_I(samples, spec, buffer.data() + 1); }
    void Inverse(float* samples) { ippsFFTInv_PermToR_32f_I(samples, spec, buffer.data() + 1); }

private:
    IppsFFTSpec_R_32f* spec = nullptr;
    std::vector<std::uint8_t> buffer;
};

TEST_P(TransformTest, EveryOrderAgreesWithADirectSumAndComesBack)
{
    std::mt19937 random(1);
    std::uniform_real_distribution<float> level(-1, 1);
    for (int order = 1; order <= 17; ++order) {
        SCOPED_TRACE(order);
        const int size = 1 << order, half = size / 2;
        std::vector<float> memory(size + 2, 7.0f);
        float* const samples = memory.data() + 1; // off any vector's border
        std::generate_n(samples, size, [&] { return level(random); });
        const std::vector<float> original(samples, samples + size);
        std::vector<double> cosines(size);
        for (int i = 0; i < size; ++i)
            cosines[i] = std::cos(2 * std::numbers::pi * i / size);

        Transform transform(order, IPP_FFT_DIV_INV_BY_N);
        transform.Forward(samples);
        const double tolerance = 5e-7 * std::sqrt(size);
        const int step = size <= 1024 ? 1 : size / 128 - 1; // odd, so that every lane has its turn
        for (int bin = 0; bin <= half; bin += step) {
            double re = 0, im = 0;
            for (int i = 0; i < size; ++i) {
                const int turn = static_cast<int>(static_cast<std::int64_t>(i) * bin % size);
                re += original[i] * cosines[turn];
                im -= original[i] * (size < 4 ? 0 : cosines[(turn + size - size / 4) % size]);
            }
            if (bin == 0 || bin == half) {
                EXPECT_NEAR(samples[bin == 0 ? 0 : 1], re, tolerance) << bin;
            } else {
                EXPECT_NEAR(samples[2 * bin], re, tolerance) << bin;
                EXPECT_NEAR(samples[2 * bin + 1], im, tolerance) << bin;
            }
        }

        transform.Inverse(samples);
        for (int i = 0; i < size; ++i)
            ASSERT_NEAR(samples[i], original[i], 1e-6) << i;
        EXPECT_EQ(memory.front(), 7.0f);
        EXPECT_EQ(memory.back(), 7.0f);
    }
}

TEST_P(TransformTest, OnlyTheFlagDividesTheInverse)
{
    for (const int order : {1, 5, 9}) {
        const float size = static_cast<float>(1 << order);
        std::vector<float> samples(1 << order);
        samples[1] = 1;
        Transform transform(order, IPP_FFT_NODIV_BY_ANY);
        transform.Forward(samples.data());
        EXPECT_FLOAT_EQ(samples[0], 1);
        transform.Inverse(samples.data());
        EXPECT_FLOAT_EQ(samples[1], size);
        EXPECT_NEAR(samples[0], 0, 1e-6 * size);
    }
}

} // namespace
