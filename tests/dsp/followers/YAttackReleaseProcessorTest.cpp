/*
 * Feeds squared amplitudes to the attack and release processor and checks the envelope it leaves
 * in the channel against values worked out by hand. Settings enter through Setup(), the running
 * state lives in the channel, and ResetState() prepares that channel before the first Process().
 * Further cases check that the state survives block borders and moving settings, and that settings
 * pass through a stored document, even with senseless values.
 */
#include "dsp/followers/YAttackReleaseProcessor.h"

#include "tests/AllocationCounter.h"
#include "tests/TextPrinting.h"
#include "tests/dsp/Signals.h"

#include "io/xml/YStoreContext.h"

using YDynamicsProcessorFollower::YAttackReleaseProcessor;

namespace {

constexpr double kRate = 48000;

YAttackReleaseSettings Settings()
{
    YAttackReleaseSettings settings;
    settings.sampleRate = kRate;
    return settings;
}

struct Follower {
    explicit Follower(const YAttackReleaseSettings& settings)
    {
        // The settings must be in place first: ResetState() is given only the channel and has to
        // take the rest from the processor.
        processor.Setup(settings);
        processor.ResetState(channel);
    }

    // The envelope at the end of a steady amplitude.
    double Follow(double amplitude, int count)
    {
        // The processor takes power while its envelope is an amplitude: 0.5 goes in as 0.25 and
        // comes out as 0.5. The channel is not reset, so each call goes on where the last one
        // ended.
        std::vector<float> power(count, static_cast<float>(amplitude * amplitude));
        processor.Process(channel, power.data(), count);
        return channel.envelope;
    }

    YAttackReleaseProcessor processor;
    YAttackReleaseChannel channel;
};

} // namespace

TEST(YAttackReleaseProcessor, RisesAndFallsAsItsModesSay)
{
    // From 0.2 to 0.8 and back for one time constant. A part of 1/e remains of the distance, or of that of
    // the logarithms, roots or squares; 0 stands for a speed that changes on the way.
    static constexpr struct {
        // Logarithms: 0.8 * (0.2 / 0.8)^(1/e) = 0.4804. Squares: the root of 0.04 + 0.6 / e is
        // 0.5106. Roots: (0.8944 - 0.4472 / e)^2 = 0.5328. Plain distance: 0.8 - 0.6 / e = 0.5793.
        double risen, fallen;
    } cases[] = {
        {0.4804, 0.5106},
        {0.5328, 0.4207},
        {0, 0.3742},
        {0.5793, 0.3330},
        {0.6475, 0},
        {0, 0},
        {0.5793, 0.4207}, // shapes that nobody drew are flat
        {0.4804, 0.3330},
    };
    double lastRisen = 0, lastFallen = 1;
    for (int mode = 0; mode < 8; ++mode) {
        SCOPED_TRACE(mode);
        YAttackReleaseSettings settings = Settings();
        settings.attack = settings.release = 0.01;
        settings.attackMode = settings.releaseMode = static_cast<YAttackReleaseMode>(mode);
        Follower follower(settings);
        follower.channel.envelope = 0.2;
        const double risen = follower.Follow(0.8, 480);
        follower.channel.envelope = 0.8;
        follower.channel.level = 0;
        const double fallen = follower.Follow(0.2, 480);

        // An entry of 0 compares the result with itself and passes; such a speed is checked only
        // by its order among the modes.
        EXPECT_NEAR(risen, cases[mode].risen > 0 ? cases[mode].risen : risen, 0.0002);
        EXPECT_NEAR(fallen, cases[mode].fallen > 0 ? cases[mode].fallen : fallen, 0.0002);
        if (mode <= 5) { // from "Slowest" to "Extreme"
            EXPECT_GT(risen, lastRisen);
            EXPECT_LT(fallen, lastFallen);
        }
        lastRisen = risen;
        lastFallen = fallen;
    }
}

TEST(YAttackReleaseProcessor, DetectsPeaksAndAverages)
{
    const auto levelAfterBurst = [](double rmsLength, bool trueRMS, double peakHold) {
        YAttackReleaseSettings settings = Settings();
        // With attack and release at 0 the envelope shows the level detector alone, after 240
        // samples at full level and 120 of silence.
        settings.attack = settings.release = 0;
        settings.rmsLength = rmsLength;
        settings.trueRMS = trueRMS;
        settings.peakHold = peakHold;
        Follower follower(settings);
        follower.Follow(1, 240);
        return follower.Follow(0, 120);
    };
    EXPECT_NEAR(levelAfterBurst(0, true, 0), 0, 1e-6);
    EXPECT_NEAR(
        levelAfterBurst(0.01, true, 0), std::sqrt(240 / 480.0), 1e-4); // the burst fills half the window
    // The averaged power climbs to 1 - exp(-240 / 480) = 0.3935 and then falls by the factor
    // exp(-120 / 480) = 0.7788 to 0.3064, whose root is 0.5536.
    EXPECT_NEAR(levelAfterBurst(0.01, false, 0), std::sqrt((1 - std::exp(-0.5)) * std::exp(-0.25)), 1e-4);
    EXPECT_NEAR(levelAfterBurst(0, true, 0.01), std::sqrt(std::exp(-0.25)), 1e-4);
}

TEST(YAttackReleaseProcessor, AdaptsTheReleaseTimeToTheLevel)
{
    // The release time in seconds after a long steady level.
    static constexpr struct {
        YReleaseTimeMode mode;
        // Linear2 goes from the attack time to the release time as the level goes from the
        // threshold to 1: 0.75 is half way from 0.5, so 0.02 + 0.08 * 0.5 = 0.06. Linear1 takes
        // the root of that share, 0.7071, and Opto runs the other way.
        double threshold, quiet, middle, loud;
    } cases[] = {
        {YReleaseTimeMode::Manual, 0.5, 0.1, 0.1, 0.1},
        {YReleaseTimeMode::Automatic, 0.5, 0.02, 0.1, 0.1},
        {YReleaseTimeMode::AutomaticFast, 0.5, 0.02, 0.1, 0.1},
        {YReleaseTimeMode::Linear1, 0.5, 0.02, 0.02 + 0.08 * 0.7071, 0.1},
        {YReleaseTimeMode::Linear2, 0.5, 0.02, 0.06, 0.1},
        {YReleaseTimeMode::Linear2, 0, 0.036, 0.08, 0.1},
        {YReleaseTimeMode::Opto, 0.5, 0.1, 0.06, 0.02},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(testing::Message() << static_cast<int>(expected.mode) << " from " << expected.threshold);
        YAttackReleaseSettings settings = Settings();
        settings.attack = 0.02;
        settings.release = 0.1;
        settings.autoReleaseSpeed = 10;
        settings.threshold = expected.threshold;
        settings.releaseTimeMode = expected.mode;
        Follower follower(settings);
        const auto releaseTimeAt = [&](double amplitude) {
            follower.Follow(amplitude, 96000);
            // Turns the coefficient exp(-1 / (time * rate)) back into a time: for 0.1 s it is
            // exp(-1 / 4800), which leads back to 4800 samples.
            return -1 / std::log(follower.channel.releaseCoefficient) / kRate;
        };
        EXPECT_NEAR(releaseTimeAt(0.2), expected.quiet, 0.001);
        EXPECT_NEAR(releaseTimeAt(0.75), expected.middle, 0.001);
        EXPECT_NEAR(releaseTimeAt(1), expected.loud, 0.001);
    }
}

TEST(YAttackReleaseProcessor, GoesOnAcrossBlocks)
{
    YAttackReleaseSettings settings = Settings();
    // The averaging window and a release time that depends on the level both carry state between
    // blocks, so any loss at a border would change the output.
    settings.rmsLength = 0.002;
    settings.releaseTimeMode = YReleaseTimeMode::Linear1;
    settings.attackMode = YAttackReleaseMode::Custom;
    std::vector<float> input = Noise<float>(8000);
    std::transform(input.begin(), input.end(), input.begin(), [](float sample) { return sample * sample; });
    std::vector<float> whole = input, cut = input;
    Follower first(settings), second(settings);
    first.processor.Process(first.channel, whole.data(), whole.size());

    const AllocationCounter allocations;
    InUnevenBlocks(input.size(),
        [&](int offset, int count) { second.processor.Process(second.channel, cut.data() + offset, count); });
    EXPECT_EQ(allocations.GetCount(), 0);
    EXPECT_EQ(cut, whole);
}

TEST(YAttackReleaseProcessor, KeepsItsLevelWhileSettingsMove)
{
    YAttackReleaseSettings settings = Settings();
    Follower follower(settings);
    follower.Follow(0.5, 4800);
    for (int i = 1; i <= 100; ++i) {
        settings.release = settings.attack = i * 0.0001;
        // The window grows to 10 ms. From the seventh round on (1.4 ms, 67 samples) it is longer
        // than the 64 samples fed, so an average begun anew would show as a drop.
        settings.rmsLength = std::min(i, 50) * 0.0002;
        const AllocationCounter allocations;
        follower.processor.Setup(settings);
        follower.processor.ResetState(follower.channel);
        // Read before Follow(), which allocates its own input.
        ASSERT_EQ(allocations.GetCount(), 0) << i;
        ASSERT_NEAR(follower.Follow(0.5, 64), 0.5, 1e-4) << i;
    }
}

TEST(YAttackReleaseSettings, StoresEverythingButTheRate)
{
    YStoreDocument stored(YStoreMode::Store, "Advanced");
    YAttackReleaseSettings().Store(stored);
    const char* const expected[][2] = {{"Attack", "0.001"}, {"AttackMode", "Fast"},
        {"AutoReleaseSpeed", "0.1"}, {"PeakHold", "0"}, {"Release", "0.01"}, {"ReleaseMode", "Fast"},
        {"ReleaseTimeMode", "Manual"}, {"RMSLength", "0"}, {"Threshold", "0.3"}, {"TrueRMS", "1"}};
    ASSERT_EQ(stored.root.GetAttributes().GetCount(), std::size(expected));
    for (const auto& [name, value] : expected) {
        EXPECT_EQ(ToStd(stored.root.GetAttribute(name)), value) << name;
    }
}

TEST(YAttackReleaseSettings, LoadsAnythingSafely)
{
    YAttackReleaseSettings settings = Settings();
    settings.threshold = 0.7;
    YStoreDocument stored(YStoreMode::Load, "Advanced");
    for (const auto& [name, value] :
        std::initializer_list<std::pair<const char*, const char*>>{{"Attack", "-1"}, {"Release", "nan"},
            {"RMSLength", "1e300"}, {"PeakHold", "-5"}, {"AutoReleaseSpeed", "1e999"},
            {"AttackMode", "CUSTOM (Logarithmic)"}, {"ReleaseMode", "Unheard of"}, {"ReleaseTimeMode", ""}}) {
        stored.root.SetAttribute(name, value);
    }
    settings.Store(stored);
    // A negative time is loaded as it stands, and the processor has to cope with it below.
    // Threshold was not in the document, so it keeps its 0.7.
    EXPECT_EQ(settings.attack, -1);
    EXPECT_EQ(settings.threshold, 0.7);
    EXPECT_EQ(settings.attackMode, YAttackReleaseMode::CustomLogarithmic);
    EXPECT_EQ(settings.releaseMode, YAttackReleaseMode::Fast);
    EXPECT_EQ(settings.releaseTimeMode, YReleaseTimeMode::Manual);

    for (int mode = 0; mode < 6; ++mode) {
        settings.releaseTimeMode = static_cast<YReleaseTimeMode>(mode);
        // Alternates between 0 and 1; at 1 no range is left above the threshold for the release
        // time to depend on.
        settings.threshold = mode % 2;
        Follower follower(settings);
        follower.Follow(1, 5000);
        const double envelope = follower.Follow(0.5, 5000);
        EXPECT_TRUE(envelope >= 0 && envelope <= 1) << mode << ": " << envelope;
    }
}
