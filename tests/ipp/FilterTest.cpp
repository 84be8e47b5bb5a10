#include "tests/ipp/BothPaths.h"

#include <gtest/gtest.h>
#include <memory>
#include <random>
#include <vector>

namespace {

// The same calls for float and double samples.
struct FloatFilter {
    using Sample = float;
    IppsIIRState64f_32f* state = nullptr;

    explicit FloatFilter(const double* taps, const double* delay = nullptr)
    {
        ippsIIRInitAlloc64f_BiQuad_32f(&state, taps, 1, delay);
    }
    ~FloatFilter() { ippsIIRFree64f_32f(state); }
    void SetTaps(const double* taps) { ippsIIRSetTaps64f_32f(taps, state); }
    void Run(const float* source, float* target, int count) { ippsIIR64f_32f(source, target, count, state); }
    void Run(float* samples, int count) { ippsIIR64f_32f_I(samples, count, state); }
};

struct DoubleFilter {
    using Sample = double;
    IppsIIRState_64f* state = nullptr;

    explicit DoubleFilter(const double* taps, const double* delay = nullptr)
    {
        ippsIIRInitAlloc_BiQuad_64f(&state, taps, 1, delay);
    }
    ~DoubleFilter() { ippsIIRFree_64f(state); }
    void SetTaps(const double* taps) { ippsIIRSetTaps_64f(taps, state); }
    void Run(const double* source, double* target, int count) { ippsIIR_64f(source, target, count, state); }
    void Run(double* samples, int count) { ippsIIR_64f_I(samples, count, state); }
};

template <class Filter> class FilterTest : public testing::Test {
protected:
    using Sample = typename Filter::Sample;

    ~FilterTest() override { AllowFastPaths(true); }

    static std::vector<Sample> Noise(int count)
    {
        std::mt19937 random(2);
        std::uniform_real_distribution<Sample> level(-1, 1);
        std::vector<Sample> samples(count);
        for (Sample& sample : samples)
            sample = level(random);
        return samples;
    }
};
using SampleKinds = testing::Types<FloatFilter, DoubleFilter>;
TYPED_TEST_SUITE(FilterTest, SampleKinds);

constexpr double kLowPass[] = {0.02, 0.04, 0.02, 1, -1.56, 0.64};
constexpr double kPeakTwice[] = {2.2, -3.6, 1.7, 2, -3.6, 1.9}; // every tap times two
constexpr double kBassCut[] = {0.9999, -1.9998, 0.9999, 1, -1.9998, 0.9998};

TYPED_TEST(FilterTest, FollowsTheDifferenceEquation)
{
    const auto noise = this->Noise(2000);
    for (const bool fast : {false, true})
        for (const double* taps : {kLowPass, kPeakTwice, kBassCut}) {
            AllowFastPaths(fast);
            TypeParam filter(taps);
            auto samples = noise;
            filter.Run(samples.data(), 0);
            filter.Run(samples.data(), 2000);
            double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
            for (int i = 0; i < 2000; ++i) {
                const double x = noise[i];
                const double y =
                    (taps[0] * x + taps[1] * x1 + taps[2] * x2 - taps[4] * y1 - taps[5] * y2) / taps[3];
                ASSERT_NEAR(samples[i], y, sizeof(noise[0]) == 4 ? 1e-6 : 1e-10) << i;
                x2 = x1, x1 = x, y2 = y1, y1 = y;
            }
        }
}

TYPED_TEST(FilterTest, NewTapsKeepTheMemory)
{
    constexpr double kSilent[] = {0, 0, 0, 1, -0.5, 0};
    constexpr double kMemory[] = {0.5, 0};
    TypeParam filter(kLowPass, kMemory);
    typename TypeParam::Sample samples[] = {0, 0, 0};
    filter.Run(samples, 0);
    filter.SetTaps(kSilent);
    filter.Run(samples, 3);
    EXPECT_EQ(samples[0], 0.5);
    EXPECT_EQ(samples[1], 0.25);
    EXPECT_EQ(samples[2], 0.125);
}

// Any chain, in blocks of any size, gives the very bits of its sections run one by one over the whole signal.
TYPED_TEST(FilterTest, ChainsAndBlocksChangeNoBit)
{
    using Sample = typename TypeParam::Sample;
    const Sample offset = static_cast<Sample>(1e-3f);
    const int count = 150;
    const auto noise = this->Noise(count);
    for (const bool fast : {false, true})
        for (const int sectionCount : {0, 1, 2, 3, 4, 5, 8, 9, 10, 13, 16, 17, 44}) {
            SCOPED_TRACE(testing::Message() << (fast ? "fast, " : "plain, ") << sectionCount << " sections");
            AllowFastPaths(fast);
            const double* const taps[] = {kLowPass, kPeakTwice, kBassCut};
            auto expected = noise;
            std::vector<std::unique_ptr<TypeParam>> filters;
            std::vector<decltype(TypeParam::state)> sections;
            for (int k = 0; k < sectionCount; ++k) {
                TypeParam alone(taps[k % 3]);
                alone.Run(expected.data(), count);
                for (Sample& sample : expected)
                    sample += offset;
                filters.push_back(std::make_unique<TypeParam>(taps[k % 3]));
                sections.push_back(filters.back()->state);
            }

            std::vector<Sample> target = noise;
            int done = 0;
            for (const int block : {1, 2, 0, 7, 40, 100}) {
                // The last block runs from one array to another, the rest in place.
                const Sample* source = block == 100 ? noise.data() : target.data();
                FilterChain(
                    source + done, target.data() + done, block, sections.data(), sectionCount, offset);
                done += block;
            }
            EXPECT_EQ(target, expected);
        }
}

} // namespace
