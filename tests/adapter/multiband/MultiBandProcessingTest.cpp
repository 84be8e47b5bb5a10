/*
 * Plays impulses, tones and steady sounds through the plugin and measures what comes out: levels
 * per band, delays, ramps and ringing. A test usually sets fields of TestBands, has the plugin
 * take them over with InitProcessing, ChooseCrossover or OnGlobalChange where needed, and then
 * calls Play. GetLevel gives the level of one frequency, so tones placed in different bands or
 * channels can be told apart in one result. With two bands the limit starts at 1000 Hz, with three
 * at 200 and 2000 Hz.
 */
#include "io/Configuration.h"
#include "tests/adapter/multiband/TestBands.h"

using Kind = YBandCrossover::Kind;
using Slope = YBandCrossover::Slope;

class MultiBandProcessing : public WithoutUserFiles { };

static Sound MakeImpulse(size_t length)
{
    Sound sound;
    sound[0].assign(length, 0.0f);
    // The impulse stands at sample 100, so after a delay of n samples it is expected at 100 + n.
    // The length has to be greater than 100.
    sound[0][100] = 1;
    sound[1] = sound[0];
    return sound;
}

// Whatever way the sound takes, and however long the effects need, all of it comes out at the same time.
TEST_F(MultiBandProcessing, AddsNeutralBandsUpToTheInput)
{
    static constexpr struct {
        const char* name;
        void (*change)(TestBands& plugin);
    } ways[] = {
        {"processed", [](TestBands&) {}},
        {"late", [](TestBands& p) { p.SetEffectLatency(0, 300); }},
        {"late in different ways",
            [](TestBands& p) {
                for (int32_t i = 0; i < kMaxBands; ++i) {
                    // The latencies are 0, 130, 260, 390, 120 and 250 samples. The faster bands,
                    // the bypassed one and the dry part all have to wait for the slowest, or their
                    // sum would cancel at some frequencies.
                    p.SetEffectLatency(i, i * 130 % 400);
                }
                // Both values are set, so that the mix doesn't ramp from its former value during
                // the impulse.
                p.dryWet.asFloat.value = p.dryWet.asFloat.blockStartValue = 0.6;
                p.bands[1].bypass = true;
            }},
        {"dry",
            [](TestBands& p) {
                p.SetEffectLatency(0, 300);
                p.dryWet0 = true;
            }},
        {"expanded",
            [](TestBands& p) {
                p.SetEffectLatency(0, 300);
                p.OnBandMenu(YMultiBandAdapter::BandCommand::Expand, 1, 0);
            }},
    };
    struct Case {
        Kind kind;
        Slope slope;
        int32_t bands;
        double tolerance; // in decibels
    };
    // The tolerance is wider where the sum of the bands is less exactly flat, most of all with the
    // gentlest analog slope.
    for (const Case& c : {Case{Kind::Analog, Slope::Slope24, 6, 0.001},
             {Kind::Analog, Slope::Slope120, 4, 0.001}, {Kind::Analog, Slope::Slope12, 4, 0.05},
             {Kind::LinearPhase, Slope::Slope24, 6, 0.01}, {Kind::Hybrid, Slope::Slope24, 3, 0.01}}) {
        for (const auto& [name, change] : ways) {
            SCOPED_TRACE(testing::Message() << name << ", " << c.bands << " bands, kind " << int(c.kind));
            TestBands plugin(c.bands);
            plugin.crossoverSlope = c.slope;
            change(plugin);
            plugin.ChooseCrossover(c.kind);
            // The block must be long enough for the latency and the ringing, since what falls
            // behind its end is missing from the sums below.
            const Sound result = plugin.Play(MakeImpulse(16384));
            for (const double frequency : {30.0, 100.0, 300.0, 1000.0, 3000.0, 15000.0}) {
                // This is one term of a Fourier transform. An impulse of height 1 has the
                // magnitude 1, thus 0 dB, at every frequency, and a delay turns only its phase, so
                // the latency needn't be known here.
                double real = 0, imaginary = 0;
                for (size_t i = 0; i < result[0].size(); ++i) {
                    const double angle = 2 * std::numbers::pi * frequency * static_cast<double>(i) / 44100;
                    real += result[0][i] * std::cos(angle);
                    imaginary += result[0][i] * std::sin(angle);
                }
                EXPECT_NEAR(20 * std::log10(std::hypot(real, imaginary)), 0, c.tolerance) << frequency;
            }
            // An analog crossover may shift phases and so smear the impulse even though its levels
            // are flat. The other two kinds have to give back the impulse in its shape.
            if (c.kind != Kind::Analog) {
                EXPECT_GE(plugin.ComputeLatency(), 3072);
                EXPECT_NEAR(result[0][static_cast<size_t>(100 + plugin.ComputeLatency())], 1, 0.001)
                    << "it is the impulse itself, as late as reported";
            }
        }
    }
}

// Exports end with the tail.
TEST_F(MultiBandProcessing, RingsNoLongerThanItSays)
{
    for (const Kind kind : {Kind::Analog, Kind::LinearPhase, Kind::Hybrid}) {
        TestBands plugin(3);
        plugin.bands[1].mute = true; // else the bands add up to the impulse itself
        plugin.ChooseCrossover(kind);
        const Sound result = plugin.Play(MakeImpulse(30000));
        // The tail counts from the moment at which the delayed impulse comes out. This end must
        // lie within the 30000 samples, or the range searched below would be invalid.
        const int32_t end = 100 + plugin.ComputeLatency() + plugin.GetHostTailSize();
        EXPECT_LT(*std::max_element(result[0].begin() + end, result[0].end()), 1e-6) << int(kind);
    }
}

TEST_F(MultiBandProcessing, TreatsEachBandByItself)
{
    struct Case {
        const char* name;
        void (*change)(TestBands& plugin);
        double low, high; // of two tones, one in each band
    };
    // The tones of 100 and 10000 Hz lie far from the limit, so each stands for one band. A gain of
    // 12 dB is a factor of 10 to the power 12/20, about 3.98. A quarter wet with a silent effect
    // leaves 0.75 of the dry tone. The global gains multiply to 2 * 3 = 6. An expanded band gets
    // the whole sound, so its effect halves both tones.
    const Case cases[] = {
        {"neutral", [](TestBands&) {}, 1, 1},
        {"mute", [](TestBands& p) { p.bands[0].mute = true; }, 0, 1},
        {"solo", [](TestBands& p) { p.SetSolo(0, true); }, 1, 0},
        {"effect", [](TestBands& p) { p.SetEffectGain(1, 0.5); }, 1, 0.5},
        {"bypass",
            [](TestBands& p) {
                p.SetEffectGain(0, 0.5);
                p.SetEffectGain(1, 0.5);
                p.bands[1].bypass = true;
            },
            0.5, 1},
        {"band gain",
            [](TestBands& p) {
                p.SetParameter(p.FindParameterIndex("Band gain 2"), 0.75, YParameterChange::Notify); // 12 dB
            },
            1, std::pow(10, 0.6)},
        {"dry",
            [](TestBands& p) {
                p.SetEffectGain(0, 0);
                p.bands[1].gain.asFloat.value = 12;
                p.dryWet0 = true;
            },
            1, 1},
        {"dry with band gains",
            [](TestBands& p) {
                // With this switch off the dry sound gets the band gains too, so the high tone
                // doubles although nothing is wet.
                p.dryWetAffectsInputGain = false;
                p.bands[1].gain.asFloat.value = 20 * std::log10(2);
                p.dryWet.asFloat.value = 0;
            },
            1, 2},
        {"a quarter wet",
            [](TestBands& p) {
                p.SetEffectGain(0, 0);
                p.dryWet.asFloat.value = 0.25;
            },
            0.75, 1},
        {"global gains",
            [](TestBands& p) {
                p.inputGain.asFloat.value = 20 * std::log10(2);
                p.outputGain.asFloat.value = 20 * std::log10(3);
            },
            6, 6},
        {"expanded",
            [](TestBands& p) {
                p.SetEffectGain(1, 0.5);
                p.OnBandMenu(YMultiBandAdapter::BandCommand::Expand, 1, 0);
            },
            0.5, 0.5},
    };
    Sound tones{MakeTone(100)};
    const std::vector<float> high = MakeTone(10000);
    std::transform(high.begin(), high.end(), tones[0].begin(), tones[0].begin(), std::plus());
    tones[1] = tones[0];
    for (const Case& c : cases) {
        TestBands plugin(2);
        c.change(plugin);
        // Most cases write straight into the fields, so the plugin is told here that values have
        // changed.
        plugin.OnGlobalChange(YMultiBandAdapter::BandChange::Values);
        const Sound result = plugin.Play(tones);
        EXPECT_NEAR(GetLevel(result[0], 100), c.low, 0.003) << c.name;
        EXPECT_NEAR(GetLevel(result[0], 10000), c.high, 0.003) << c.name;
        EXPECT_EQ(result[0], result[1]) << c.name;
    }
}

TEST_F(MultiBandProcessing, MutesAndBypassesAnOnlyBandToo)
{
    TestBands plugin;
    plugin.SetEffectGain(0, 0.5);
    const Sound tones{MakeTone(300), MakeTone(300)};
    plugin.bands[0].bypass = true;
    EXPECT_NEAR(GetLevel(plugin.Play(tones)[0], 300), 1, 0.001);
    // The bypass is still on, so this also shows that mute wins over bypass.
    plugin.bands[0].mute = true;
    EXPECT_NEAR(GetLevel(plugin.Play(tones)[0], 300), 0, 0.001);
}

TEST_F(MultiBandProcessing, MovesTheFarChannelIntoTheNearOne)
{
    for (const int32_t bands : {1, 2}) {
        TestBands plugin(bands);
        for (YMultiBandAdapter::Band& band : plugin.bands) {
            // Positive values pan to the right. A quarter of the left channel moves over, leaving
            // 0.75 there and adding 0.25 on the right, while the right channel's own tone keeps
            // its level and none of it goes left.
            band.panorama.asFloat.value = 0.25;
        }
        plugin.InitProcessing();
        Sound sound{MakeTone(300), MakeTone(5000)};
        const Sound result = plugin.Play(sound);
        EXPECT_NEAR(GetLevel(result[0], 300), 0.75, 0.001);
        EXPECT_NEAR(GetLevel(result[1], 300), 0.25, 0.001);
        EXPECT_NEAR(GetLevel(result[0], 5000), 0, 0.001);
        EXPECT_NEAR(GetLevel(result[1], 5000), 1, 0.001);
    }
}

TEST_F(MultiBandProcessing, RampsToNewSettingsAcrossOneBlock)
{
    static constexpr struct {
        const char* name;
        void (*change)(TestBands& plugin);
        double target; // from 2 on, the gain of the effect
    } cases[] = {
        {"output gain", [](TestBands& p) { p.outputGain.asFloat.value = 20 * std::log10(0.25); }, 0.5},
        {"dry/wet", [](TestBands& p) { p.dryWet.asFloat.value = 0; }, 1},
        {"mute", [](TestBands& p) { p.bands[0].mute = true; }, 0},
        {"solo of another band", [](TestBands& p) { p.SetSolo(1, true); }, 0},
        {"bypass", [](TestBands& p) { p.bands[0].bypass = true; }, 1},
    };
    // A steady sound makes the output equal to the momentary gain, so single samples can be read
    // as points of the ramp.
    const Sound steady{std::vector<float>(500, 1.0f), std::vector<float>(500, 1.0f)};
    for (const int32_t bands : {1, 2}) { // the low one of two has all of a steady sound
        for (const auto& [name, change, target] : cases) {
            SCOPED_TRACE(testing::Message() << name << ", " << bands << " bands");
            TestBands plugin(bands);
            plugin.SetEffectGain(0, 2);
            // The crossover needs some time to settle on a steady sound; 20 blocks are 10000
            // samples.
            for (int i = 0; i < 20; ++i) {
                plugin.Play(steady);
            }
            // With one band in use, the solo goes to a band that isn't in use, and the sound must
            // fade out all the same.
            change(plugin);
            const std::vector<float> ramp = plugin.Play(steady)[0];
            EXPECT_NEAR(ramp[0], 2, 0.001);
            // The ramp is linear in amplitude, not in decibels: from 2 to 0.5 it passes 1.25 in
            // the middle.
            EXPECT_NEAR(ramp[250], (2 + target) / 2, 0.001);
            // The last sample is one step short of the target. From 2 to 0 a step is 2/500 =
            // 0.004, hence the wider tolerance.
            EXPECT_NEAR(ramp[499], target, 0.005);
            EXPECT_NEAR(plugin.Play(steady)[0][0], target, 0.001);
        }
    }
}

TEST_F(MultiBandProcessing, RampsToAllDryAndAllWetAndBack)
{
    const Sound steady{std::vector<float>(500, 1.0f), std::vector<float>(500, 1.0f)};
    TestBands plugin;
    plugin.SetEffectGain(0, 3);
    plugin.dryWet.asFloat.value = 0.5;
    plugin.InitProcessing();
    float level = plugin.Play(steady)[0].back();
    // Half of the dry 1 and half of the wet 3 add up to 2.
    EXPECT_NEAR(level, 2, 0.001);
    // The switches override the mix of 0.5, giving 1 when all is dry and 3 when all is wet, and
    // releasing both returns to 2. The step from 3 to 1 goes from one switch straight to the
    // other.
    for (const auto& [allDry, allWet, target] : {std::tuple(true, false, 1), {false, false, 2},
             {false, true, 3}, {true, false, 1}, {false, false, 2}}) {
        plugin.dryWet0 = allDry;
        plugin.dryWet100 = allWet;
        const std::vector<float> ramp = plugin.Play(steady)[0];
        EXPECT_NEAR(ramp[0], level, 0.005);
        EXPECT_NEAR(ramp[250], (level + static_cast<float>(target)) / 2, 0.005);
        // Each ramp has to start where the one before ended, so the last sample is carried over.
        level = ramp.back();
        EXPECT_NEAR(level, target, 0.005);
    }
}

TEST_F(MultiBandProcessing, ReportsTheLatencyOfTheSlowestBandInUse)
{
    TestBands plugin(3);
    plugin.SetEffectLatency(1, 512);
    plugin.SetEffectLatency(2, 256);
    // Band 4 isn't in use, so its longer latency must not count.
    plugin.SetEffectLatency(4, 1000);
    plugin.InitProcessing();
    EXPECT_EQ(plugin.ComputeLatency(), 512);
    plugin.ChooseCrossover(Kind::LinearPhase);
    // The crossover's own 3072 samples add to the 512 of the slowest effect.
    EXPECT_EQ(plugin.ComputeLatency(), 3584);
    plugin.CreateDefaultBands(1);
    EXPECT_EQ(plugin.ComputeLatency(), 0) << "one band needs no crossover";

    plugin.CreateDefaultBands(2);
    plugin.SetEffectLatency(0, 100);
    plugin.InitProcessing();
    plugin.settings.bypass = true;
    // The impulse arrives at 100 + 3072 + 100 = 3272: its own place, the crossover and the effect
    // of band 0. The linear-phase choice has thus outlasted both changes of the bands, while the
    // former 512 of band 1 no longer counts. Bypassed sound is only delayed, so the sample is
    // exactly 1.
    EXPECT_EQ(plugin.Play(MakeImpulse(4096))[0][3272], 1) << "the bypass waits as long";
}

TEST_F(MultiBandProcessing, ALinearPhaseCrossoverLastsAsLongAtEveryRate)
{
    // The latency in samples doubles with the rate: 3072 at 48000 Hz and 12288 at 192000 Hz are
    // both 64 ms. It goes in doublings, so 88200 and 96000 Hz share one value.
    const std::pair<double, int32_t> latencies[] = {
        {48000, 3072}, {88200, 6144}, {96000, 6144}, {192000, 12288}};
    TestBands plugin(3);
    plugin.ChooseCrossover(Kind::LinearPhase);
    for (const auto& [sampleRate, latency] : latencies) {
        for (const bool bypass : {false, true}) {
            plugin.settings.bypass = bypass;
            plugin.SetHostSampleRate(sampleRate);
            plugin.InitProcessing();
            EXPECT_EQ(plugin.ComputeLatency(), latency);
            // The longest latency puts the impulse at 12288 + 100 = 12388, still within the block.
            const Sound result = plugin.Play(MakeImpulse(16384));
            for (const std::vector<float>& channel : result) {
                EXPECT_NEAR(channel[latency + 100], 1, 0.001) << sampleRate;
            }
        }
    }
}

TEST_F(MultiBandProcessing, KeepsTheOtherChannelInStep)
{
    for (const Slope slope : {Slope::Slope12, Slope::Slope48}) {
        for (const int32_t bands : {2, 3}) {
            TestBands plugin(bands);
            plugin.crossoverSlope = slope;
            // Only the left channel is to be processed, but the right one must get the same phase
            // shift as the sum of the bands, or a sound common to both would drift apart.
            plugin.settings.channelMode = YChannelMode::Left;
            plugin.InitProcessing();
            const Sound result = plugin.Play({MakeTone(1000), MakeTone(1000)});
            // A period of 1000 Hz is 44.1 samples at 44100 Hz, so steps of 97 meet the wave at
            // many different points.
            for (size_t i = 0; i < result[0].size(); i += 97) {
                ASSERT_NEAR(result[0][i], result[1][i], 0.02) << bands << " bands, sample " << i;
            }
        }
    }
}

TEST_F(MultiBandProcessing, SplitsAllChannelsOfASurroundSound)
{
    SetSurroundSetting(true);
    TestBands plugin(3);
    plugin.settings.channelMode = YChannelMode::Surround;
    plugin.settings.surroundChannels[3] = false;
    plugin.InitProcessing();
    for (int32_t band = 0; band < 3; ++band) {
        plugin.SetEffectGain(band, 0.5);
    }
    const auto expectAllButOneChannel = [&] {
        std::vector<float> samples[8];
        float* channels[8];
        for (int32_t i = 0; i < 8; ++i) {
            // Every channel has a tone of its own, so an exchange of channels would show. In 8820
            // samples, 0.2 s at 44100 Hz, each of these tones completes whole periods.
            samples[i] = MakeTone(200 * (i + 1), 8820);
            channels[i] = samples[i].data();
        }
        // Input and output are the same buffers, so this covers processing in place.
        plugin.ProcessHostBlock(channels, channels, 8820, YOutputMode::Replace);
        for (int32_t i = 0; i < 8; ++i) {
            EXPECT_NEAR(GetLevel(samples[i], 200 * (i + 1)), i == 3 ? 1 : 0.5, 0.002) << "channel " << i;
        }
    };
    expectAllButOneChannel();

    // The latency may change between a click in the editor and the preparation that it causes.
    plugin.settings.surroundChannels[3] = true;
    // Channel 3 is selected now, but InitProcessing hasn't run again. Until it does, the former
    // selection holds, and the channel still comes out at 1.
    plugin.FitToLatency();
    expectAllButOneChannel();
}

TEST_F(MultiBandProcessing, RecoversFromSamplesThatAreNoNumbers)
{
    TestBands plugin(4);
    Sound damaged{MakeTone(300), MakeTone(300)};
    // A recursive filter that has once taken in a value like this keeps giving such values. The
    // levels below then wouldn't be numbers, and the comparisons would fail.
    damaged[0][700] = NAN;
    damaged[1][900] = INFINITY;
    const Sound result = plugin.Play(damaged);
    EXPECT_NEAR(GetLevel(result[0], 300), 1, 0.001);
    EXPECT_NEAR(GetLevel(result[1], 300), 1, 0.001);
}

TEST_F(MultiBandProcessing, MixesAsItsSwitchesSay)
{
    // Half of the left tone is panned away. Dry, it stays at 1, or falls to 0.5 when the panorama
    // applies to the dry sound too; wet, it has 0.5 * 0.5 = 0.25.
    const struct {
        bool allDry, allWet, affectsPanorama;
        double left; // of a tone on the left, with the effect at half its level, and half of it panned away
    } cases[] = {{false, false, true, 1}, {false, false, false, 0.5}, {false, true, true, 0.25},
        {true, false, true, 1}};
    for (const auto& c : cases) {
        TestBands plugin;
        plugin.SetEffectGain(0, 0.5);
        plugin.bands[0].panorama.asFloat.value = 0.5;
        // The knob stands opposite to each switch that is on, so the switch has to override it.
        plugin.dryWet.asFloat.value = c.allDry ? 1 : 0;
        plugin.dryWet0 = c.allDry;
        plugin.dryWet100 = c.allWet;
        plugin.dryWetAffectsInputPan = c.affectsPanorama;
        plugin.InitProcessing();
        EXPECT_NEAR(GetLevel(plugin.Play({MakeTone(300), MakeTone(5000)})[0], 300), c.left, 0.001)
            << &c - cases;
    }
}

// At a high limit the hybrid crossover is the gentler one, and rings less.
TEST_F(MultiBandProcessing, SplitsWithTheSlopeOfTheChosenCrossover)
{
    const auto getLeakage = [](Kind kind) {
        TestBands plugin(2);
        plugin.ChooseCrossover(kind);
        plugin.SetParameter(
            plugin.FindParameterIndex("Band limit 1"), 2 / 3.0, YParameterChange::Notify); // 2 kHz
        // The upper band is silenced, so what is left of the 2400 Hz tone has leaked into the band
        // below 2 kHz. A steep slope leaves less of it.
        plugin.SetEffectGain(1, 0);
        return GetLevel(plugin.Play({MakeTone(2400), MakeTone(2400)})[0], 2400);
    };
    EXPECT_LT(getLeakage(Kind::LinearPhase), 0.005);
    EXPECT_GT(getLeakage(Kind::Hybrid), 0.02);
}
