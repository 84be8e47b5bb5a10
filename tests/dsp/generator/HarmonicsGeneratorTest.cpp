/*
 * Runs the analysis that fills the magnitudes and phases of the harmonics, either drawn from a
 * seed and settings or taken from one detected period of a sample. AnalyseCustomSample() does this
 * at once, while RequestAnalysis() leaves it to UpdateIfPending(); Compute() then turns the
 * harmonics into the period that GetValue() and GetPeriod() read. Two tests put their own lock
 * into the generator to see what happens while it is held and right after it is released.
 */
#include "dsp/generator/YSignalGenerator.h"
#include "io/xml/YXMLItem.h"

#include "tests/AllocationCounter.h"
#include "tests/TextPrinting.h"

#include <cmath>
#include <functional>
#include <numbers>

using std::numbers::pi;

// The fixed seed lets two generators with equal settings be compared harmonic by harmonic.
static std::unique_ptr<YSignalGenerator> MakeGenerator(uint64_t seed = 1)
{
    auto generator = std::make_unique<YSignalGenerator>();
    generator->harmonics.seed = seed;
    return generator;
}

static void FillSample(YSampleBuffer& sample, int length, const std::function<double(int)>& level)
{
    sample.Setup(1, 44100, length);
    for (int i = 0; i < length; ++i) {
        sample.GetChannel(0)[i] = static_cast<float>(level(i));
    }
}

// The generator owns the sample, so the reference holds only until analysedSample is replaced.
// Callers use it to change single values or the rate after the filling.
static YSampleBuffer& GiveSample(
    YSignalGenerator& generator, int length, const std::function<double(int)>& level)
{
    const auto sample = std::make_shared<YSampleBuffer>();
    FillSample(*sample, length, level);
    generator.analysedSample = sample;
    return *sample;
}

static std::vector<float> GetHarmonics(const YSignalGenerator& generator)
{
    std::vector<float> values(
        std::begin(generator.harmonics.magnitudes), std::end(generator.harmonics.magnitudes));
    values.insert(values.end(), std::begin(generator.harmonics.phases), std::end(generator.harmonics.phases));
    return values;
}

TEST(HarmonicsGenerator, GivesTheSameForASeed)
{
    const auto first = MakeGenerator(0xFEDCBA9876543210);
    first->harmonics.noise = 0.2;
    first->AnalyseCustomSample();
    const auto second = MakeGenerator(0xFEDCBA9876543210);
    second->harmonics.noise = 0.2;
    second->AnalyseCustomSample();
    // A second run must give the same again, so the analysis may neither advance the seed nor
    // build on its last result.
    second->AnalyseCustomSample();
    EXPECT_EQ(GetHarmonics(*first), GetHarmonics(*second));
    EXPECT_EQ(*std::ranges::max_element(first->harmonics.magnitudes), 1);

    // Differs from the first seed in bit 62 alone, which a seed cut to 32 bits would lose.
    second->harmonics.seed = 0xBEDCBA9876543210;
    second->AnalyseCustomSample();
    EXPECT_NE(GetHarmonics(*first), GetHarmonics(*second)) << "the high bits of a seed count";
}

// The mean level of some harmonics over many seeds, against that of all from the second on.
static double GetShare(const std::function<void(YSignalGenerator::HarmonicsPart&)>& change,
    const std::function<bool(int)>& isAmongThem)
{
    const auto generator = MakeGenerator();
    change(generator->harmonics);
    double some = 0, all = 0;
    int someCount = 0;
    for (uint64_t seed = 1; seed <= 50; ++seed) {
        generator->harmonics.seed = seed;
        generator->AnalyseCustomSample();
        for (int i = 2; i <= 256; ++i) {
            const double level = generator->harmonics.magnitudes[i - 1];
            // Harmonics 2 to 256 are 255 values, so this adds up one mean per seed, and dividing
            // by the 50 seeds gives the overall mean. A share of 1 means no preference.
            all += level / 255;
            if (isAmongThem(i)) {
                some += level;
                ++someCount;
            }
        }
    }
    return some / someCount / (all / 50);
}

TEST(HarmonicsGenerator, PrefersWhatItsSettingsSay)
{
    using Part = YSignalGenerator::HarmonicsPart;
    // A power of two has a single bit set: 64 & 63 is 0, while 96 & 95 leaves 64.
    const auto isOctave = [](int harmonic) { return (harmonic & (harmonic - 1)) == 0; };
    const auto isLow = [](int harmonic) { return harmonic <= 64; };
    const auto set = [](double harmonicity, double slope) {
        return [=](Part& part) {
            part.harmonicity = harmonicity;
            part.slope = slope;
            part.fullness = 1;
        };
    };
    EXPECT_GT(GetShare(set(1, 0), isOctave), 5);
    EXPECT_NEAR(GetShare(set(0, 0), isOctave), 1, 0.2);
    EXPECT_LT(GetShare(set(-1, 0), isOctave), 0.001);
    // Harmonics 2 to 64 are 63 of the 255, so their share could be at most 255 / 63 = 4.05, when
    // the others are silent.
    EXPECT_GT(GetShare(set(0, -1), isLow), 3.5);
    EXPECT_NEAR(GetShare(set(0, 0), isLow), 1, 0.1);
    EXPECT_LT(GetShare(set(0, 1), isLow), 0.001);
}

TEST(HarmonicsGenerator, FinishesTheLevels)
{
    using Part = YSignalGenerator::HarmonicsPart;
    const auto generator = MakeGenerator();
    // A pulse wave with a mean of 0.3 * 0.7 - 0.7 * 0.3 = 0. It rises through 0 once in 100
    // samples, and its harmonics have many different levels to try the changes on.
    GiveSample(*generator, 44100, [](int i) { return i % 100 < 30 ? 0.7 : -0.3; });
    generator->AnalyseCustomSample();
    const Part plain = generator->harmonics;
    ASSERT_EQ(plain.magnitudes[0], 1);

    const struct {
        const char* name;
        YSharedValue<double> Part::*setting;
        double amount;
        std::function<double(double)> change;
    } cases[] = {
        {"sharpen", &Part::sharpen, 0.5, [](double level) { return level * level; }},
        {"soften", &Part::sharpen, -0.5, [](double level) { return std::sqrt(level); }},
        {"clean", &Part::clean, 0.5,
            [](double level) { return level < 0.45 ? 0
                                   : level < 0.5   ? 10 * (level - 0.45)
                                                   : level; }},
        {"compress", &Part::compress, 0.5,
            [](double level) {
                // Two straight lines that meet at 0.2505, which becomes 0.7495. A level of 0.1 is
                // raised to 0.2992, and 1 stays 1.
                return level < 0.2505 ? level * 0.7495 / 0.2505 : 0.7495 + (level - 0.2505) * 0.2505 / 0.7495;
            }},
    };
    for (const auto& [name, setting, amount, change] : cases) {
        generator->harmonics.*setting = amount;
        generator->AnalyseCustomSample();
        // Back to 0, so that the next case changes one setting only. Each analysis starts from the
        // sample again, so the changes do not pile up.
        generator->harmonics.*setting = 0;
        for (const int i : {0, 1, 2, 3, 4, 9, 50}) {
            EXPECT_NEAR(generator->harmonics.magnitudes[i], change(plain.magnitudes[i]), 1e-5) << name << i;
        }
    }

    // A harmonic passes a tenth of its level on to its octave, and that one does the same. The
    // fourth so gets 0.1 of the second and 0.01 of the first; the third is nobody's octave and
    // stays.
    generator->harmonics.harmonize = 0.1;
    generator->AnalyseCustomSample();
    const YSharedValue<float>* const levels = plain.magnitudes;
    EXPECT_NEAR(generator->harmonics.magnitudes[2], levels[2], 1e-6);
    EXPECT_NEAR(generator->harmonics.magnitudes[3], levels[3] + 0.1 * levels[1] + 0.01 * levels[0], 1e-6);
}

TEST(HarmonicsGenerator, AnalysesWithoutTheLockOfTheAudioThread)
{
    // Looking for the pitch takes memory, so whoever allocates nothing under the lock does not look there.
    class WatchedLock : public YSynchronizer {
    public:
        int Lock(int) override
        {
            // Locks can be nested: counting starts with the outermost one and ends when that is
            // released.
            if (holds++ == 0) {
                allocations = AllocationCounter();
            }
            return 0;
        }
        void Unlock() override
        {
            if (--holds == 0) {
                allocationsUnderLock += allocations.GetCount();
            }
        }
        int allocationsUnderLock = 0;

    private:
        int holds = 0;
        AllocationCounter allocations;
    } lock;
    const auto generator = MakeGenerator();
    GiveSample(*generator, 44100, [](int i) { return std::sin(2 * pi * 441 * i / 44100); });
    // One run before the lock is attached, so that memory taken only by a first analysis is not
    // counted.
    generator->AnalyseCustomSample();
    generator->lock = &lock;
    generator->AnalyseCustomSample();
    generator->RequestAnalysis();
    const AllocationCounter allocations;
    generator->UpdateIfPending();
    // Shows that the analysis did run in UpdateIfPending(); without it, no allocations under the
    // lock would prove nothing.
    EXPECT_GT(allocations.GetCount(), 0);
    EXPECT_EQ(lock.allocationsUnderLock, 0);
}

// A host loads a state on its own thread, also while the editor's thread looks for the pitch.
TEST(HarmonicsGenerator, LeavesHarmonicsAloneThatAreLoadedBeforeItsAnalysisEnds)
{
    class InterruptedLock : public YSynchronizer {
    public:
        int Lock(int) override { return 0; }
        void Unlock() override
        {
            // Emptied before it is called, because the load inside it may release this same lock
            // and would otherwise start itself again. So the load happens once, at the first
            // release within the analysis, and the result found after that must be dropped.
            if (const auto interruption = std::exchange(next, {})) {
                interruption();
            }
        }
        std::function<void()> next;
    } lock;
    YXMLItem state("Signal");
    const auto drawn = MakeGenerator();
    drawn->mode = YSignalGeneratorMode::Harmonics;
    drawn->harmonics.magnitudes[6] = 0.5;
    drawn->SaveToXml(state);

    for (const bool hasSample : {false, true}) {
        const auto generator = MakeGenerator();
        if (hasSample) {
            GiveSample(*generator, 44100, [](int i) { return std::sin(2 * pi * 441 * i / 44100); });
        }
        generator->lock = &lock;
        lock.next = [&] { generator->LoadFromXml(state); };
        generator->AnalyseCustomSample();
        EXPECT_EQ(GetHarmonics(*generator), GetHarmonics(*drawn)) << hasSample;

        // Loading must also cancel an analysis that was requested but has not begun.
        generator->RequestAnalysis();
        generator->LoadFromXml(state);
        generator->UpdateIfPending();
        EXPECT_EQ(GetHarmonics(*generator), GetHarmonics(*drawn)) << "asked for before";

        // An analysis asked for after the load does replace the harmonics, so loading has not
        // blocked it for good.
        generator->AnalyseCustomSample();
        EXPECT_NE(GetHarmonics(*generator), GetHarmonics(*drawn)) << "asked for anew";
    }
}

TEST(HarmonicsGenerator, TakesOnePeriodOfASample)
{
    const auto generator = MakeGenerator();
    // 441 Hz at a rate of 44100 repeats every 100 samples, which the message counts as 101. The
    // phase of 1 makes the sample start away from a zero crossing, so the start of the period has
    // to be searched for.
    GiveSample(*generator, 44100, [](int i) { return 0.3 * std::sin(2 * pi * 441 * i / 44100 + 1); });
    generator->AnalyseCustomSample();
    EXPECT_EQ(generator->mode, YSignalGeneratorMode::Harmonics);
    EXPECT_EQ(generator->analysedPeriod.GetLength(), kSignalPeriod);
    const std::string message = ToStd(generator->analysisMessage);
    EXPECT_TRUE(message.starts_with("Sample analyzed successfully.\nDetected pitch 441.")
        || message.starts_with("Sample analyzed successfully.\nDetected pitch 440."))
        << message;
    EXPECT_TRUE(message.ends_with("Hz, length of a period 101 samples")) << message;
    EXPECT_EQ(generator->harmonics.magnitudes[0], 1);
    EXPECT_LT(
        *std::max_element(generator->harmonics.magnitudes + 1, std::end(generator->harmonics.magnitudes)),
        0.1);

    generator->Compute();
    // A sine has its peak a quarter into the period. The 0.3 of the sample has been scaled up to
    // full level.
    EXPECT_GT(generator->GetValue(0.25), 0.95) << "the period starts where it rises";
}

TEST(HarmonicsGenerator, FindsThePitchOfAShortSampleAtAnyRate)
{
    for (const double sampleRate : {44100.0, 96000.0, 192000.0}) {
        const auto generator = MakeGenerator();
        // The new Setup() keeps the length and the tone and changes the rate alone. The period
        // stays at 400 samples while the pitch goes from 110.25 Hz to 240 and 480.
        GiveSample(*generator, 8192, [](int i) {
            return std::sin(2 * pi * i / 400);
        }).Setup(1, sampleRate, 8192);
        generator->AnalyseCustomSample();
        EXPECT_TRUE(ToStd(generator->analysisMessage).ends_with("length of a period 401 samples"))
            << sampleRate << " " << ToStd(generator->analysisMessage);
    }
}

TEST(HarmonicsGenerator, SaysWhyASampleIsOfNoUse)
{
    const std::string tooShort = "Sample not loaded or too short.";
    const std::string noPitch = "Unable to detect sample pitch.";
    const auto silence = [](int) { return 0.0; };
    const auto tone = [](int i) { return std::sin(2 * pi * i / 100); };
    const struct {
        // 8192 samples are the least that is accepted, so the first two cases lie on either side
        // of that limit.
        int length;
        std::function<double(int)> level;
        double sampleRate;
        std::string message;
    } cases[] = {
        {8191, tone, 44100, tooShort},
        {8192, silence, 44100, noPitch},
        {20000, silence, 44100, noPitch},
        {8192, [](int i) { return 2 + std::sin(2 * pi * i / 100); }, 44100, noPitch}, // never rises through 0
        {10000, [](int) { return NAN; }, 44100, noPitch},
        {10000, tone, 1e-3, noPitch},
    };
    for (const auto& [length, level, sampleRate, message] : cases) {
        const auto generator = MakeGenerator();
        GiveSample(*generator, length, level).Setup(1, sampleRate, length);
        generator->harmonics.samplePosition = 1;
        generator->AnalyseCustomSample();
        EXPECT_EQ(ToStd(generator->analysisMessage), message) << length;
        const auto without = MakeGenerator();
        without->AnalyseCustomSample();
        // A sample of no use leaves the same harmonics as no sample at all, drawn from the same
        // seed.
        EXPECT_EQ(GetHarmonics(*generator), GetHarmonics(*without));
    }
}

// The period must end with the sample.
TEST(HarmonicsGenerator, StaysWithinASampleWhosePeriodIsCut)
{
    const auto generator = MakeGenerator();
    YSampleBuffer& sample = GiveSample(*generator, 8192, [](int i) {
        return i < 8150 ? 2 + std::sin(2 * pi * i / 100) : i < 8160 ? -1 : NAN;
    });
    // The step from -1 to this value is the only rise through 0, since the tone before it stays
    // between 1 and 3. From 8160 to the end there are 8192 - 8160 = 32 samples, less than the 100
    // of the tone, so the period is cut there.
    sample.GetChannel(0)[8160] = 1e30f;
    generator->AnalyseCustomSample();
    EXPECT_TRUE(ToStd(generator->analysisMessage).ends_with("length of a period 32 samples"));
    generator->Compute();
    for (int i = 0; i <= kSignalPeriod; ++i) {
        // NaN fails this comparison too, so neither the huge value nor the NaNs behind it may
        // reach the period.
        ASSERT_LE(std::abs(generator->GetPeriod()[i]), 1.0001f);
    }
}

TEST(HarmonicsGenerator, KeepsTheFormOfAWaveform)
{
    const auto generator = MakeGenerator();
    generator->shapePosition = static_cast<double>(YSignalShape::Triangle);
    generator->operations.phase = 0.1;
    generator->Compute();
    const double before[] = {generator->GetValue(0), generator->GetValue(0.2), generator->GetValue(0.7)};
    // The waveform is the generator's own period, so it must have been read completely before the
    // new one is written over it.
    generator->SetFromWaveform(generator->GetPeriod());
    EXPECT_EQ(generator->mode, YSignalGeneratorMode::Harmonics);
    EXPECT_NEAR(generator->GetValue(0), before[0], 0.02);
    EXPECT_NEAR(generator->GetValue(0.2), before[1], 0.02);
    EXPECT_NEAR(generator->GetValue(0.7), before[2], 0.02);
}

TEST(HarmonicsGenerator, SqueezesAWholeSampleIntoThePeriod)
{
    const auto generator = MakeGenerator();
    YSampleBuffer sample;
    EXPECT_EQ(MessageOf([&] { generator->LoadCustomSample(sample); }), "Specified sample is empty");
    EXPECT_FALSE(generator->customSampleLoaded);

    FillSample(sample, 3, [](int i) { return i == 0 ? 0.1 : i == 1 ? -0.4 : INFINITY; });
    generator->LoadCustomSample(sample);
    EXPECT_TRUE(generator->customSampleLoaded);
    // The peak among the finite values is 0.4, so 0.1 becomes 0.25, and infinity becomes 0. Each
    // of the three samples fills a third of the 8192 places without blending: 2730 * 3 / 8192 is
    // just below 1 and 2731 * 3 / 8192 just above.
    EXPECT_EQ(generator->customWaveform[2730], 0.25f);
    EXPECT_EQ(generator->customWaveform[2731], -1);
    EXPECT_EQ(generator->customWaveform[8191], 0);
}

TEST(HarmonicsGenerator, DrawsItsSettingsWithinTheirRanges)
{
    const auto generator = MakeGenerator();
    const YSignalGenerator::HarmonicsPart& part = generator->harmonics;
    for (const double amount : {0.1, 0.99, 1.0}) {
        for (int i = 0; i < 200; ++i) {
            const double before = part.fullness;
            const uint64_t seed = part.seed;
            generator->RandomizeHarmonicsGenerator(amount);
            if (amount < 1) {
                // Below 1 the amount limits how far a setting may move from where it was; at 1 it
                // may land anywhere in its range.
                EXPECT_LE(std::abs(part.fullness - before), amount + 1e-6f);
            }
            // Only the full amount draws a new seed, so 0.99 still keeps the old one.
            EXPECT_EQ(part.seed != seed, amount >= 1);
            for (const double value : {part.harmonicity, part.slope, part.sharpen}) {
                EXPECT_LE(std::abs(value), 1);
            }
            for (const double value : {part.fullness, part.fundamentalMinimum, part.noise, part.clean,
                     part.compress, part.harmonize, part.sampleRatio}) {
                EXPECT_TRUE(value >= 0 && value <= 1);
            }
        }
    }
}
