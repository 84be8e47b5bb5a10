/*
 * Checks the values, sums and error handling of YSignalWindow. The expected shapes come from the
 * window formulas, evaluated at five points from -1 to 1, and the longer windows are checked by
 * their sums.
 */
#include "dsp/spectra/YSignalWindow.h"

#include "tests/TextPrinting.h"

namespace {

TEST(YSignalWindow, HasTheShapeOfItsType)
{
    struct Case {
        YWindowType type;
        float values[5];
    };
    // The Lanczos window is sin(x) / x without a factor of pi, so its edge is sin(1) = 0.84147.
    // The Gauss window is exp(-3.125 * x * x), which gives 0.45783 at x = 0.5.
    const Case cases[] = {
        {YWindowType::Rectangular, {1, 1, 1, 1, 1}},
        {YWindowType::Hamming, {0.07672f, 0.53836f, 1, 0.53836f, 0.07672f}},
        {YWindowType::Hann, {0, 0.5f, 1, 0.5f, 0}},
        {YWindowType::Blackman, {0, 0.34f, 1, 0.34f, 0}},
        {YWindowType::Cosine, {0, 0.70711f, 1, 0.70711f, 0}},
        {YWindowType::Lanczos, {0.84147f, 0.95885f, 1, 0.95885f, 0.84147f}},
        {YWindowType::Bartlett, {0, 0.5f, 1, 0.5f, 0}},
        {YWindowType::Gauss, {0.04394f, 0.45783f, 1, 0.45783f, 0.04394f}},
    };
    for (const Case& c : cases) {
        YSignalWindow window;
        window.Build(5, c.type);
        for (int i = 0; i < 5; ++i) {
            EXPECT_NEAR(window.GetValues()[i], c.values[i], 1e-5) << static_cast<int>(c.type) << " at " << i;
        }
    }
}

TEST(YSignalWindow, KaiserFollowsItsAttenuation)
{
    YSignalWindow window;
    window.Build(1025, YWindowType::Kaiser);
    // A Kaiser window ends at 1 / I0(beta), so the product is 1 if the default attenuation leads
    // to this beta.
    EXPECT_NEAR(window.GetValues()[0] * BesselI0(17.77526), 1, 1e-5);
    EXPECT_NEAR(window.GetValues()[512], 1, 1e-4);
    window.kaiserAttenuation = 19;
    window.Build(1025, YWindowType::Kaiser);
    // With so low an attenuation beta is 0 and the window is all ones.
    EXPECT_EQ(window.GetSum(), 1025) << "no side lobes to press down";
    EXPECT_NEAR(BesselI0(2), 2.2795853, 1e-7);
}

TEST(YSignalWindow, ComplementaryHalvesAddUpToOne)
{
    YSignalWindow window;
    window.Build(1024, YWindowType::Hann, YWindowForm::Complementary);
    for (int i = 0; i < 512; ++i) {
        // This lets frames that overlap by half add up to a constant level.
        ASSERT_FLOAT_EQ(window.GetValues()[i] + window.GetValues()[i + 512], 1);
    }
    EXPECT_FLOAT_EQ(window.GetSum(), 512);
    // The mean square of a Hann window is 3/8, and 1024 * 3 / 8 = 384.
    EXPECT_NEAR(window.GetSumOfSquares(), 384, 0.2);
}

TEST(YSignalWindow, UnknownTypesChangeNothing)
{
    YSignalWindow window;
    window.Build(4, YWindowType::Hann);
    // The type has to be refused before the size changes, or the old window would be left half
    // replaced.
    EXPECT_EQ(
        MessageOf([&] { window.Build(8, static_cast<YWindowType>(9)); }), "Unknown signal window type.");
    EXPECT_EQ(window.GetSize(), 4);
    EXPECT_EQ(window.GetType(), YWindowType::Hann);
}

} // namespace
