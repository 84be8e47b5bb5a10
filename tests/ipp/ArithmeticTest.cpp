#include "ipp/ipp.h"

#include <cmath>
#include <gtest/gtest.h>
#include <vector>

namespace {

using Array = const float*;

TEST(Arithmetic, EachFunctionAtAnyPlaceAndCount)
{
    struct Case {
        const char* name;
        void (*run)(float* x, Array a, Array b, int count);
        float (*expected)(float x, float a, float b);
    };
    const Case cases[] = {
        {"Set", [](float* x, Array, Array, int n) { ippsSet_32f(3, x, n); },
            [](float, float, float) { return 3.0f; }},
        {"Zero", [](float* x, Array, Array, int n) { ippsZero_32f(x, n); },
            [](float, float, float) { return 0.0f; }},
        {"Copy", [](float* x, Array a, Array, int n) { ippsCopy_32f(a, x, n); },
            [](float, float a, float) { return a; }},
        {"AddC", [](float* x, Array, Array, int n) { ippsAddC_32f_I(3, x, n); },
            [](float x, float, float) { return x + 3; }},
        {"MulC in place", [](float* x, Array, Array, int n) { ippsMulC_32f_I(3, x, n); },
            [](float x, float, float) { return x * 3; }},
        {"MulC", [](float* x, Array a, Array, int n) { ippsMulC_32f(a, 3, x, n); },
            [](float, float a, float) { return a * 3; }},
        {"Add", [](float* x, Array a, Array, int n) { ippsAdd_32f_I(a, x, n); },
            [](float x, float a, float) { return x + a; }},
        {"Mul", [](float* x, Array a, Array, int n) { ippsMul_32f_I(a, x, n); },
            [](float x, float a, float) { return x * a; }},
        {"Abs", [](float* x, Array, Array, int n) { ippsAbs_32f_I(x, n); },
            [](float x, float, float) { return std::abs(x); }},
        {"Sqr in place", [](float* x, Array, Array, int n) { ippsSqr_32f_I(x, n); },
            [](float x, float, float) { return x * x; }},
        {"Sqr, then Sqrt",
            [](float* x, Array a, Array, int n) { ippsSqr_32f(a, x, n), ippsSqrt_32f_I(x, n); },
            [](float, float a, float) { return std::abs(a); }},
        {"AddProduct", [](float* x, Array a, Array b, int n) { ippsAddProduct_32f(a, b, x, n); },
            [](float x, float a, float b) { return x + a * b; }},
    };
    for (const Case& c : cases)
        for (int start = 0; start < 4; ++start)
            for (int count = -1; count <= 11; ++count) {
                std::vector<float> x(16), a(16), b(16);
                for (int i = 0; i < 16; ++i) {
                    x[i] = static_cast<float>(i - 6);
                    a[i] = static_cast<float>(5 - i);
                    b[i] = static_cast<float>(i % 3);
                }
                auto expected = x;
                for (int i = start; i < start + count; ++i)
                    expected[i] = c.expected(x[i], a[i], b[i]);
                c.run(x.data() + start, a.data() + start, b.data() + start, count);
                ASSERT_EQ(x, expected) << c.name << " of " << count << " from " << start;
            }
}

TEST(Arithmetic, DoublesAndConversions)
{
    std::vector<double> doubles(5);
    ippsSet_64f(0.5, doubles.data(), 5);
    ippsAddC_64f_I(1, doubles.data(), 4);
    ippsMulC_64f_I(2, doubles.data(), 3);
    ippsZero_64f(doubles.data(), 1);
    EXPECT_EQ(doubles, (std::vector<double>{0, 3, 3, 1.5, 0.5}));

    std::vector<double> copy(5, 9);
    ippsCopy_64f(doubles.data(), copy.data(), 4);
    EXPECT_EQ(copy, (std::vector<double>{0, 3, 3, 1.5, 9}));

    const std::int16_t shorts[] = {-32768, 32767, 1, 0, -1};
    const std::int32_t longs[] = {INT32_MIN, INT32_MAX, 1, 0, -1};
    std::vector<float> floats(5);
    ippsConvert_16s32f(shorts, floats.data(), 5);
    EXPECT_EQ(floats, (std::vector<float>{-32768, 32767, 1, 0, -1}));
    ippsConvert_32s32f(longs, floats.data(), 5);
    EXPECT_EQ(floats, (std::vector<float>{-0x1p31f, 0x1p31f, 1, 0, -1}));
    ippsConvert_32f64f(floats.data(), doubles.data(), 5);
    EXPECT_EQ(doubles, (std::vector<double>{-0x1p31, 0x1p31, 1, 0, -1}));
    ippsConvert_64f32f(copy.data(), floats.data(), 5);
    EXPECT_EQ(floats, (std::vector<float>{0, 3, 3, 1.5f, 9}));
}

TEST(Arithmetic, MoveAllowsOverlap)
{
    std::vector<float> samples = {1, 2, 3, 4, 5, 6};
    ippsMove_32f(samples.data(), samples.data() + 1, 5);
    EXPECT_EQ(samples, (std::vector<float>{1, 1, 2, 3, 4, 5}));
    ippsMove_32f(samples.data() + 2, samples.data(), 4);
    EXPECT_EQ(samples, (std::vector<float>{2, 3, 4, 5, 4, 5}));
    ippsMove_32f(samples.data() + 2, samples.data(), -1);
    EXPECT_EQ(samples[0], 2);
}

TEST(Arithmetic, ComplexProductOfPairs)
{
    const Ipp32fc factors[] = {{1, 2}, {0, 1}, {-3, 0.5f}};
    Ipp32fc samples[] = {{3, 4}, {5, 6}, {2, -4}};
    ippsMul_32fc_I(factors, samples, 3);
    const Ipp32fc expected[] = {{-5, 10}, {-6, 5}, {-4, 13}};
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(samples[i].re, expected[i].re) << i;
        EXPECT_EQ(samples[i].im, expected[i].im) << i;
    }
}

TEST(Arithmetic, DotProductOfAnyLength)
{
    std::vector<float> samples(40);
    float expected = 0;
    for (int count = 1; count <= 40; ++count) {
        samples[count - 1] = static_cast<float>(count);
        expected += samples[count - 1] * samples[count - 1];
        float result = 0;
        ippsDotProd_32f(samples.data(), samples.data(), count, &result);
        EXPECT_EQ(result, expected) << count;
    }
}

TEST(Arithmetic, ExtremesNameTheFirstOfEqualValues)
{
    struct Case {
        std::vector<float> samples;
        float minimum;
        int minimumIndex;
        float maximum;
        int maximumIndex;
    };
    const Case cases[] = {
        {{-4}, -4, 0, -4, 0},
        {{1, 2, 1, 2, 0.5f}, 0.5f, 4, 2, 1},
        {{5, -1, 3, 7, 7, -1, 7, 3, 7}, -1, 1, 7, 3},
        {{0, 0, 0, 0, 0, 0, 0, 0, -9, 9}, -9, 8, 9, 9},
    };
    for (const Case& c : cases) {
        const int count = static_cast<int>(c.samples.size());
        float minimum = 0, maximum = 0;
        int minimumIndex = -1, maximumIndex = -1;
        ippsMinIndx_32f(c.samples.data(), count, &minimum, &minimumIndex);
        ippsMaxIndx_32f(c.samples.data(), count, &maximum, &maximumIndex);
        EXPECT_EQ(minimum, c.minimum);
        EXPECT_EQ(maximum, c.maximum);
        EXPECT_EQ(minimumIndex, c.minimumIndex);
        EXPECT_EQ(maximumIndex, c.maximumIndex);
        ippsMinMax_32f(c.samples.data(), count, &minimum, &maximum);
        EXPECT_EQ(minimum, c.minimum);
        EXPECT_EQ(maximum, c.maximum);
    }
    float untouched = 3;
    ippsMinMax_32f(nullptr, 0, &untouched, &untouched);
    EXPECT_EQ(untouched, 3);
}

TEST(Arithmetic, WindowsMultiplyTheSamples)
{
    const auto expectSamples = [](const std::vector<float>& samples, const std::vector<float>& expected) {
        for (std::size_t i = 0; i < expected.size(); ++i)
            EXPECT_NEAR(samples[i], expected[i], 1e-6) << i;
    };
    std::vector<float> samples(4, 2);
    ippsWinHann_32f_I(samples.data(), 4);
    expectSamples(samples, {0, 1.5f, 1.5f, 0});
    samples.assign(5, 1);
    ippsWinBartlett_32f_I(samples.data(), 5);
    expectSamples(samples, {0, 0.5f, 1, 0.5f, 0});
    samples.assign(5, 1);
    ippsWinBlackman_32f_I(samples.data(), 5, -0.16f);
    expectSamples(samples, {0, 0.34f, 1, 0.34f, 0});
}

} // namespace
