/*
 * Draws small waveforms into white bitmaps and compares the outcome with pictures made of
 * characters, with single pixels or with the message of an exception. A test fills a bitmap, hands
 * it to Render together with its samples and reads the pixels back. Render turns the sample
 * vectors into the pointers that RenderWaveform takes and returns the message of what was thrown.
 * A test that ignores this message notices a refusal only by its pixels.
 */
#include "gfx/WaveformImage.h"

#include "gfx/YBitmap.h"
#include "tests/TextPrinting.h"
#include "tests/gfx/Pictures.h"

#include <limits>
#include <vector>

namespace {

using Samples = std::vector<float>;

std::string Render(const std::vector<Samples>& samples, YBitmap& bitmap, YWaveformView view)
{
    std::vector<const float*> channels;
    for (const Samples& channel : samples) {
        channels.push_back(channel.data());
    }
    // The first channel sets the length for all, so there must be one, and the others must not be
    // shorter.
    const auto count = static_cast<int32_t>(samples[0].size());
    // Replaces whatever the caller set, which is why the views below leave it out.
    view.lastSample = count - 1;
    const YWaveform waveform{channels.data(), static_cast<int32_t>(samples.size()), count};
    return MessageOf([&] { RenderWaveform(waveform, bitmap, view); });
}

void FillWhite(YBitmap& bitmap, const YVector2DT<int>& size)
{
    bitmap.SetSize(size, YBitmapMemory::Plain);
    // Counts on rows that follow each other without gaps.
    std::fill_n(bitmap.GetPixels(), size.x * size.y, YColor{255, 255, 255, 255});
}

} // namespace

TEST(WaveformImage, ShowsLinesOrRangesAlongEitherAxis)
{
    // In "ranges" two samples share each of the 4 columns. The first two columns see only 0 and
    // mark row 4; the others span 0.5 to -0.5, which is rows 2 to 6 of 8.
    const Samples kSilenceThenNoise{0, 0, 0, 0, 0.5f, -0.5f, 0.5f, -0.5f};
    const struct {
        const char* name;
        Samples samples;
        YVector2DT<int> size;
        YWaveformView view;
        const char* picture;
    } kCases[] = {
        {"ranges", kSilenceThenNoise, {4, 8}, {}, "....\n....\n..##\n..##\n####\n..##\n..##\n....\n"},
        {"ranges upwards", kSilenceThenNoise, {8, 4}, {.axis = YTimeAxis::BottomToTop},
            "..#####.\n..#####.\n....#...\n....#...\n"},
        {"absolute ranges stand on the far edge", {0.5f, -0.5f, 0.5f, -0.5f}, {2, 4},
            {.low = 0, .scale = YAmplitudeScale::Absolute}, "..\n..\n##\n##\n"},
        {"lines", {0.5f, 0.5f}, {4, 4}, {}, "....\n####\n#...\n....\n"}, // they start in the middle
        {"a single sample", {0.5f}, {4, 4}, {}, "....\n####\n....\n....\n"},
        {"a single sample upwards", {0.5f}, {4, 4}, {.axis = YTimeAxis::BottomToTop},
            ".#..\n.#..\n.#..\n.#..\n"},
        {"decibels", {0.001f}, {4, 6}, {.low = 0, .scale = YAmplitudeScale::Decibels90},
            "....\n....\n....\n####\n....\n....\n"}, // -60 dB of 90 is a third
    };
    for (const auto& item : kCases) {
        YBitmap bitmap;
        FillWhite(bitmap, item.size);
        Render({item.samples}, bitmap, item.view);
        std::string picture;
        for (int y = 0; y < item.size.y; ++y) {
            for (int x = 0; x < item.size.x; ++x) {
                // The ground has a blue of 255, so a pixel counts as drawn once it falls below
                // half of that.
                picture += bitmap.GetRow(y)[x].blue < 128 ? '#' : '.';
            }
            picture += '\n';
        }
        EXPECT_EQ(picture, item.picture) << item.name;
    }
}

TEST(WaveformImage, ChannelsAlternateTheirColors)
{
    YBitmap bitmap;
    FillWhite(bitmap, {4, 8});
    // Around the middle of 8 rows, 0.5, -0.5 and 0.75 lie at rows 2, 6 and 1. The third channel
    // takes the even color again.
    Render({{0.5f}, {-0.5f}, {0.75f}}, bitmap, {.evenColor = {1, 2, 3, 255}, .oddColor = {4, 5, 6, 255}});
    EXPECT_EQ(bitmap.GetRow(2)[0], (YColor{1, 2, 3, 240}));
    EXPECT_EQ(bitmap.GetRow(6)[0], (YColor{4, 5, 6, 240}));
    EXPECT_EQ(bitmap.GetRow(1)[0], (YColor{1, 2, 3, 240}));
}

TEST(WaveformImage, ShowsWhereTwoChannelsMeetInTheColorOfOne)
{
    YBitmap bitmap;
    FillWhite(bitmap, {1, 8});
    const YColor even{0, 0, 100, 255}, odd{0, 0, 150, 255}, single{200, 200, 200, 255};
    // In the only column the first channel spans rows 1 to 5 and the second one rows 3 to 7, so
    // they share row 4. Red alone is compared, as it differs between all three colors.
    Render({{0.75f, 0, -0.25f}, {0.25f, 0, -0.75f}}, bitmap,
        {.evenColor = even, .oddColor = odd, .singleColor = single});
    EXPECT_NEAR(bitmap.GetRow(1)[0].red, even.red, 1);
    EXPECT_EQ(bitmap.GetRow(4)[0].red, single.red);
    EXPECT_NEAR(bitmap.GetRow(6)[0].red, odd.red, 1);
}

TEST(WaveformImage, BearsAnySample)
{
    constexpr float kInfinity = std::numeric_limits<float>::infinity();
    const Samples samples{1e30f, -kInfinity, std::numeric_limits<float>::quiet_NaN(), kInfinity, -1e30f, 0};
    for (const int length : {3, 10}) { // ranges and lines
        for (int scale = 0; scale < 5; ++scale) {
            YBitmap bitmap;
            FillWhite(bitmap, {length, 8});
            EXPECT_EQ(Render({samples}, bitmap, {.scale = static_cast<YAmplitudeScale>(scale)}),
                "(nothing thrown)");
        }
    }
    YBitmap empty;
    EXPECT_EQ(Render({samples}, empty, {}), "Bitmap is not initialized.");
}
