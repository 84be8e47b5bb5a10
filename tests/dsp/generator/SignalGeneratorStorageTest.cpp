/*
 * Saves generators to XML, loads them into others and mostly compares the periods they compute,
 * since a lost setting shows there without being looked up by name. Loading computes the period by
 * itself, so several tests read it without calling Compute(). The rest check what a document may
 * leave out, what loading must reset in a generator used before, and that levels and counts stay
 * in range whatever the document says.
 */
#include "dsp/generator/YSignalGenerator.h"

#include "tests/TextPrinting.h"

#include "io/xml/YXMLItem.h"

#include <cmath>

using Period = std::vector<float>;

static Period GetPeriod(const YSignalGenerator& generator)
{
    // The period holds one value more than its length, and that last one is compared as well.
    return Period(generator.GetPeriod(), generator.GetPeriod() + kSignalPeriod + 1);
}

static void ExpectNear(const Period& actual, const Period& expected)
{
    for (int i = 0; i <= kSignalPeriod; ++i) {
        ASSERT_NEAR(actual[i], expected[i], 1e-5) << i;
    }
}

static std::unique_ptr<YSignalGenerator> Load(YXMLItem& item)
{
    auto generator = std::make_unique<YSignalGenerator>();
    generator->LoadFromXml(item);
    return generator;
}

TEST(SignalGeneratorStorage, BringsTheWholePeriodBack)
{
    YSignalGenerator generator;
    generator.shapePosition = 3.3;
    generator.smoothness = 0.2;
    generator.envelopeDepth = 0.4;
    generator.shapeEnvelope.points[1]->y = 0.3;
    generator.steps.depth = 0.3;
    generator.steps.count = 32;
    generator.steps.baseLowest = false;
    // The last of the 32 steps, so a list cut short on the way would change the period.
    generator.steps.types[31] = 36;
    YSampleBuffer sample;
    sample.Setup(1, 44100, 2);
    sample.GetChannel(0)[1] = -1;
    generator.LoadCustomSample(sample);
    generator.customDepth = 0.2;
    generator.operations.phase = 0.1;
    generator.operations.skew = -0.2;
    generator.operations.fullSkew = 0.3;
    generator.operations.halve = 0.4;
    generator.operations.harmonicAmounts[6] = 0.5;
    generator.operations.harmonicPhases[6] = 0.6;
    generator.operations.transformEnabled = generator.operations.amplitudeTransformEnabled = true;
    generator.operations.transform.points[0]->c = 0.5;
    generator.operations.amplitudeTransform.points[0]->c = 0.5;
    generator.currentPresetIndex = -1;
    generator.Compute();

    YXMLItem item("Signal");
    generator.SaveToXml(item);
    generator.SaveToXml(item); // replaces what is there
    const auto loaded = Load(item);
    ExpectNear(GetPeriod(*loaded), GetPeriod(generator));
    // Four points and not eight: the loaded ones replace those that a new generator starts with.
    EXPECT_EQ(loaded->shapeEnvelope.points.GetCount(), 4);
    EXPECT_EQ(loaded->currentPresetIndex, -1);

    // Without the sample in the document, loading must also clear the flag in a generator that had
    // one.
    generator.customSampleLoaded = false;
    generator.SaveToXml(item);
    loaded->LoadFromXml(item);
    EXPECT_FALSE(loaded->customSampleLoaded);
}

TEST(SignalGeneratorStorage, BringsHarmonicsBackInPresetsThatLeaveTheOtherModeAlone)
{
    YSignalGenerator generator;
    generator.mode = YSignalGeneratorMode::Harmonics;
    // The highest 64-bit value would not survive a detour through a signed number or a double. The
    // analyses at the end draw from this seed again and would then differ.
    generator.harmonics.seed = 0xFFFFFFFFFFFFFFFF;
    generator.harmonics.count = 200;
    generator.harmonics.harmonicity = -0.25;
    generator.harmonics.sharpen = -0.5;
    generator.harmonics.noise = 0.25;
    generator.sampleFilePath = "C:\\Sounds\\Bell.wav";
    generator.AnalyseCustomSample();
    generator.Compute();

    YXMLItem item("Signal");
    generator.SaveToXml(item, YSignalSettings::ModeInUse);
    YSignalGenerator loaded;
    loaded.shapePosition = 2;
    // Stands for a sample loaded earlier; the document names another path, so loading has to let
    // go of it.
    loaded.analysedSample = std::make_shared<YSampleBuffer>();
    loaded.LoadFromXml(item, YSignalSettings::ModeInUse);
    EXPECT_EQ(GetPeriod(loaded), GetPeriod(generator));
    EXPECT_EQ(loaded.sampleFilePath, generator.sampleFilePath);
    EXPECT_FALSE(loaded.analysedSample) << "it came from another file";
    // The shape belongs to the other mode, which a document with only the mode in use does not
    // touch.
    EXPECT_EQ(loaded.shapePosition, 2);

    loaded.AnalyseCustomSample();
    generator.AnalyseCustomSample();
    EXPECT_TRUE(std::ranges::equal(loaded.harmonics.magnitudes, generator.harmonics.magnitudes));
}

// Both modes, and what a lower number of steps or harmonics hides for now.
TEST(SignalGeneratorStorage, BringsBackWhatIsNotInUse)
{
    using Mode = YSignalGeneratorMode;
    const auto reduce = [](YSignalGenerator& generator) {
        generator.steps.count = generator.harmonics.count = 2;
    };
    const auto getPeriods = [](YSignalGenerator& generator) {
        // Raising both counts to their limits brings out the steps 20 and 21 and the harmonic 100
        // set below, which a count of 2 keeps out of the period.
        generator.steps.count = YSignalGenerator::kMostSteps;
        generator.harmonics.count = YSignalGenerator::kMostHarmonics;
        std::vector<Period> periods;
        for (const Mode mode : {Mode::Normal, Mode::Harmonics}) {
            generator.mode = mode;
            generator.Compute();
            periods.push_back(GetPeriod(generator));
        }
        return periods;
    };
    for (const Mode mode : {Mode::Normal, Mode::Harmonics}) {
        YSignalGenerator changed, reloaded, untouched;
        changed.shapeEnvelope.points[1]->y = 0.3;
        changed.envelopeDepth = 0.4;
        changed.steps.depth = 0.5;
        changed.steps.values[20] = 0.25;
        changed.steps.types[21] = 3;
        changed.harmonics.magnitudes[100] = 0.5;
        changed.harmonics.phases[100] = 0.25;
        reduce(changed);
        changed.mode = mode;

        YXMLItem item("Signal"), newItem("Signal");
        changed.SaveToXml(item);
        reloaded.LoadFromXml(item);
        EXPECT_EQ(reloaded.mode, mode);
        const std::vector<Period> periods = getPeriods(changed), reloadedPeriods = getPeriods(reloaded);
        ExpectNear(reloadedPeriods[0], periods[0]);
        ExpectNear(reloadedPeriods[1], periods[1]);

        untouched.mode = mode;
        untouched.SaveToXml(newItem);
        // At defaults only the part of the current mode is written. Loading must therefore reset
        // the other mode as well, although the document says nothing about it.
        EXPECT_EQ(newItem.HasSubItem("Harmonics"), mode == Mode::Harmonics);
        EXPECT_EQ(newItem.HasSubItem("Operations"), mode == Mode::Normal);
        reloaded.LoadFromXml(newItem);
        EXPECT_EQ(getPeriods(reloaded), getPeriods(untouched)) << "nothing of the old settings is left";
        // Compared directly, because step values reach the period only as far as the depth of the
        // steps lets them.
        EXPECT_TRUE(std::ranges::equal(reloaded.steps.values, untouched.steps.values));
    }
}

TEST(SignalGeneratorStorage, LeavesDefaultsOut)
{
    YSignalGenerator generator;
    YXMLItem item("Signal");
    generator.operations.phase = 0.5;
    generator.steps.baseLowest = false;
    generator.SaveToXml(item);
    EXPECT_EQ(ToStd(item.GetRequiredSubItem("Operations").GetAttribute("Phase")), "0.5");
    EXPECT_EQ(ToStd(item.GetRequiredSubItem("Step").GetAttribute("StepBaseLowest")), "0");

    generator.SetDefaults();
    // Saved over the same item, so attributes from the first save must go once their values are
    // back at the defaults.
    generator.SaveToXml(item);
    EXPECT_TRUE(item.GetRequiredSubItem("Operations").GetAttributes().IsEmpty());
    EXPECT_FALSE(item.GetRequiredSubItem("Step").HasAttribute("StepBaseLowest"));
    EXPECT_EQ(item.FindSubItem("CustomSample"), nullptr);
    // These two are written even at their defaults.
    EXPECT_EQ(ToStd(item.GetAttribute("Mode")), "0");
    EXPECT_EQ(ToStd(item.GetAttribute("EnvelopeDepth")), "0");
}

TEST(SignalGeneratorStorage, ReadsHarmonicsOfOlderDocuments)
{
    YXMLItem item("Signal");
    item.SetAttribute("Mode", "1");
    YXMLItem& harmonics = item.AddSubItem("Harmonics");
    harmonics.SetAttribute("Count", "2");
    // The numbers count from 0, so this is the second harmonic, with level 1 and a phase of a
    // quarter turn: sin(2 * pi * (2 * x + 0.25)). It gives 1 at 0 and -1 at 0.25. The first
    // harmonic is not mentioned and stays silent.
    harmonics.SetAttribute("X1", "1");
    harmonics.SetAttribute("Y1", "0.25");
    const auto generator = Load(item);
    EXPECT_NEAR(generator->GetValue(0), 1, 1e-5);
    EXPECT_NEAR(generator->GetValue(0.25), -1, 1e-5);
}

TEST(SignalGeneratorStorage, LoadsHostileDocumentsInRange)
{
    for (const char* hostile : {"", "nan", "-1e999", "1e999", "99999999999", "-3"}) {
        YSignalGenerator source;
        YSampleBuffer sample;
        sample.Setup(1, 44100, 1);
        source.LoadCustomSample(sample);
        // These go into the packed lists, which the loop over the attributes below does not reach.
        source.harmonics.magnitudes[0] = INFINITY;
        source.harmonics.phases[1] = -1e30f;
        YXMLItem item("Signal");
        source.mode = YSignalGeneratorMode::Harmonics;
        source.SaveToXml(item);
        // Replaces the stored waveform with one huge value followed by NaNs, none of which may
        // come through as a level.
        std::vector<float> waveform(kSignalPeriod, NAN);
        waveform[0] = 1e30f;
        item.GetRequiredSubItem("CustomSample").SetCompressedText(waveform.data(), 4 * kSignalPeriod, true);

        YXMLTreeIterator items(item);
        do {
            for (const YAttribute* attribute : items.GetCurrent().GetAttributes()) {
                if (attribute->name != YString("Count")) { // which the packed lists must match
                    items.GetCurrent().SetAttribute(attribute->name, hostile);
                }
            }
        } while (items.Next());
        for (const char* mode : {"0", "1", "7"}) {
            item.SetAttribute("Mode", mode);
            const auto loaded = Load(item);
            loaded->AnalyseCustomSample();
            // The first round checks the period as loading and analysis left it, the second one
            // after another Compute().
            for (int round = 0; round < 2; ++round) {
                for (const float level : GetPeriod(*loaded)) {
                    ASSERT_LE(std::abs(level), 1.0001f) << hostile << " in mode " << mode;
                }
                loaded->Compute();
            }
        }
        // Without the packed magnitudes the count has no list to match, so it can now be hostile
        // too and must end between 1 and 256.
        item.GetRequiredSubItem("Harmonics").RemoveSubItems("Magnitudes");
        item.GetRequiredSubItem("Harmonics").SetAttribute("Count", hostile);
        item.SetAttribute("Mode", "1");
        const int32_t count = Load(item)->harmonics.count;
        EXPECT_TRUE(count >= 1 && count <= 256) << hostile;
    }
}

TEST(SignalGeneratorStorage, TakesADamagedSampleForAMissingOne)
{
    YSignalGenerator generator;
    YXMLItem item("Signal");
    item.AddSubItem("CustomSample").SetText("0123XYZ");
    // The unreadable text must not make loading throw; the generator ends up as if no sample had
    // been stored.
    generator.LoadFromXml(item);
    EXPECT_FALSE(generator.customSampleLoaded);
    EXPECT_EQ(generator.customWaveform[0], 0);
}
