/*
 * Checks an envelope whose settings Update turns into a curve of points, with x counted in samples
 * at 44100 per second. Voices hold a place on that curve: Trigger starts one, GetNextValue reads
 * and moves it, and Release lets it go on past the sustain. Settings changed by hand take effect
 * only with the next Update, while loading through Store rebuilds the curve itself. The tests
 * compare the points, play voices sample by sample, change the curve under sounding notes, and
 * send settings through a document and back.
 */
#include "dsp/envelopes/YADSR.h"

#include "tests/TextPrinting.h"

#include "io/xml/YStoreContext.h"
#include "tests/AllocationCounter.h"

#include <cmath>

using Points = std::vector<std::pair<double, double>>;

static Points GetCurvePoints(const YADSR& adsr)
{
    Points points;
    for (const YEnvelopePoint* point : adsr.GetCurve().points) {
        // Rounding x to six decimals lets the tests compare places exactly although they come from
        // seconds times a sample rate.
        points.emplace_back(std::round(point->x * 1e6) / 1e6, point->y);
    }
    return points;
}

// GetNextValue returns the level at the voice's place and then moves on, so after n samples from
// the trigger this is the level at n - 1.
static double Play(const YADSR& adsr, YADSR::Voice& voice, int samples)
{
    double value = 0;
    for (int i = 0; i < samples; ++i) {
        value = adsr.GetNextValue(voice, 1);
    }
    return value;
}

TEST(YADSR, DrawsItsStages)
{
    YADSR adsr;
    adsr.Update();
    // Attack and decay take 441 samples each, the sustain is drawn 2205 long, and the release
    // takes another 2205. Delay and hold are 0 and get no points.
    EXPECT_EQ(GetCurvePoints(adsr), (Points{{0, 0}, {441, 1}, {882, 0.5}, {3087, 0.5}, {5292, 0}}));

    adsr.delay = adsr.hold = 0.01;
    adsr.sustain = 1;
    adsr.Update();
    // The decay to a sustain of 1 is flat, so no point marks its end at 1764; the sustain still
    // runs from there to 3969.
    EXPECT_EQ(GetCurvePoints(adsr), (Points{{0, 0}, {441, 0}, {882, 1}, {1323, 1}, {3969, 1}, {6174, 0}}));
}

TEST(YADSR, JoinsDrawnShapes)
{
    YADSR adsr;
    adsr.customShape = true;
    adsr.Update();
    EXPECT_EQ(GetCurvePoints(adsr), (Points{{0, 0}, {220.5, 1}, {441, 0.5}, {2646, 0.5}, {4851, 0}}));

    adsr.envelopeRelease.points[1]->y = 0.5; // stretched to the ground
    adsr.Update();
    EXPECT_EQ(GetCurvePoints(adsr).back(), std::pair(4851.0, 0.0));

    adsr.envelopeAttack.points.Clear();
    adsr.Update();
    // Without a drawn attack the curve begins where the release does, at the release's own first
    // level of 1, but the 441 + 2205 samples before it still count.
    EXPECT_EQ(GetCurvePoints(adsr), (Points{{2646, 1}, {4851, 0}}));
}

TEST(YADSR, PlaysANoteFromKeyToKey)
{
    YADSR adsr;
    adsr.Update();
    YADSR::Voice voice;
    EXPECT_EQ(Play(adsr, voice, 10), 0) << "idle";

    // Counts from here through the Update below: neither playing nor rebuilding the curve may
    // allocate.
    const AllocationCounter allocations;
    adsr.Trigger(voice);
    EXPECT_EQ(Play(adsr, voice, 1), 0);
    EXPECT_NEAR(Play(adsr, voice, 100), 100 / 441.0, 1e-12);
    EXPECT_NEAR(Play(adsr, voice, 341), 1, 1e-12);
    EXPECT_NEAR(Play(adsr, voice, 1000000), 0.5, 1e-12) << "held";
    EXPECT_EQ(voice.position, 882);

    EXPECT_EQ(adsr.Release(voice), 0);
    Play(adsr, voice, 1);
    // The first sample after the release was still read at 882 and sent the voice to 3087. The 1
    // reads that place, and 441 samples on the level is 0.5 * (1 - 441 / 2205) = 0.4.
    EXPECT_NEAR(Play(adsr, voice, 1 + 441), 0.4, 1e-12);
    EXPECT_NEAR(Play(adsr, voice, 2205 - 442), 0, 1e-3);
    EXPECT_EQ(voice.position, YADSR::Voice::kIdle);

    adsr.release = 10;
    adsr.Update();
    EXPECT_EQ(allocations.GetCount(), 0);
    EXPECT_EQ(Play(adsr, voice, 1), 0) << "a longer release does not wake an ended note";
}

TEST(YADSR, FinishesTheAttackOfAShortNote)
{
    YADSR adsr;
    adsr.Update();
    YADSR::Voice voice;
    adsr.Trigger(voice);
    Play(adsr, voice, 100);
    // Release returns the samples left until the sustain begins, 882 - 100. The voice plays them
    // to the end and then skips the drawn sustain to 3087.
    EXPECT_EQ(adsr.Release(voice), 782);
    EXPECT_NEAR(Play(adsr, voice, 342), 1, 1e-12);
    EXPECT_NEAR(Play(adsr, voice, 441), 0.5, 1e-12);
    EXPECT_EQ(voice.position, 3087);
}

TEST(YADSR, GoesOnFromItsLevelWhenTriggeredAgain)
{
    for (const double shape : {0.0, 0.5, -1.0}) {
        YADSR adsr;
        adsr.attackShape = shape;
        adsr.Update();
        YADSR::Voice voice;
        adsr.Trigger(voice);
        Play(adsr, voice, 1000);
        adsr.Release(voice);
        const double level = Play(adsr, voice, 500);
        adsr.Trigger(voice);
        // The voice enters the attack where the curve already has its level. With shape 0, a level
        // of about 0.387 is found near sample 171.
        EXPECT_LT(voice.position, 441);
        EXPECT_NEAR(Play(adsr, voice, 1), level, 1e-3) << shape;
        EXPECT_GT(Play(adsr, voice, 1), level);
    }
}

// The largest step between two values that follow each other.
static double PlaySmoothly(const YADSR& adsr, YADSR::Voice& voice, int samples, double& value)
{
    double largestStep = 0;
    for (int i = 0; i < samples; ++i) {
        const double previous = std::exchange(value, adsr.GetNextValue(voice, 1));
        largestStep = std::max(largestStep, std::abs(value - previous));
    }
    return largestStep;
}

TEST(YADSR, RoundsItsCornersWithoutAStepInTheSound)
{
    static constexpr struct {
        double delay, decay, sustain;
        bool customShape;
    } cases[] = {{0, 0, 1, false}, {0, 0.001, 1, false}, {0.02, 0.02, 0.5, false}, {0, 0, 0.5, true}};
    for (const auto& [delay, decay, sustain, customShape] : cases) {
        SCOPED_TRACE(testing::Message() << delay << ", " << decay << ", " << sustain << ", " << customShape);
        YADSR adsr;
        adsr.delay = delay;
        adsr.decay = decay;
        adsr.sustain = sustain;
        adsr.smoothing = 0.8;
        adsr.customShape = customShape;
        adsr.envelopeAttack.points[2]->smoothX1 = 0.8;
        adsr.Update();
        YADSR::Voice voice;
        adsr.Trigger(voice);
        double value = 0;
        // A straight attack climbs 1 / 441 = 0.0023 per sample and the drawn one 1 / 220.5 =
        // 0.0045, so the limit leaves little room for a jump.
        constexpr double kLargestStep = 0.006;
        EXPECT_LT(PlaySmoothly(adsr, voice, 5000, value), kLargestStep);
        EXPECT_NEAR(value, sustain, 1e-9) << "held";
        adsr.Release(voice);
        EXPECT_LT(PlaySmoothly(adsr, voice, 2000, value), kLargestStep) << "released";
        adsr.Trigger(voice);
        EXPECT_LT(PlaySmoothly(adsr, voice, 1000, value), kLargestStep) << "triggered again";
    }
}

TEST(YADSR, HoldsANoteWhileItsCurveGetsShorterOrLonger)
{
    for (const auto& [oldAttack, newAttack] : {std::pair(1.0, 0.01), std::pair(0.01, 1.0)}) {
        SCOPED_TRACE(newAttack);
        YADSR adsr;
        adsr.attack = oldAttack;
        adsr.Update();
        YADSR::Voice held, released, retriggered;
        for (YADSR::Voice* voice : {&held, &released, &retriggered}) {
            adsr.Trigger(*voice);
            // Even the long attack and its decay end at 44541, so the three voices are in their
            // sustain when the curve changes under them.
            Play(adsr, *voice, 50000);
        }
        adsr.attack = newAttack;
        adsr.Update();
        EXPECT_TRUE(adsr.IsSounding(held));
        EXPECT_EQ(Play(adsr, held, 1), 0.5);
        EXPECT_EQ(Play(adsr, held, 1000), 0.5);

        adsr.Release(released);
        EXPECT_EQ(Play(adsr, released, 1), 0.5);
        EXPECT_NEAR(Play(adsr, released, 1 + 441), 0.4, 1e-12);

        adsr.Trigger(retriggered);
        EXPECT_EQ(Play(adsr, retriggered, 1), 0.5) << "goes on from its level";
    }
}

TEST(YADSR, RisesEarlyWithAPositiveAttackShape)
{
    YADSR adsr;
    adsr.attackShape = 0.5;
    adsr.Update();
    YADSR::Voice voice;
    adsr.Trigger(voice);
    // The sample read is at 220, where a straight attack would have reached only 0.499.
    EXPECT_GT(Play(adsr, voice, 221), 0.7);
}

// A short attack's slope, carried into the long corner behind it, would make a gain of many times 1.
TEST(YADSR, StaysWithinItsLevelsWhereCornersAreRound)
{
    YADSR adsr;
    adsr.attack = 0.0002;
    adsr.decay = 1;
    adsr.sustain = 0.1;
    adsr.smoothing = 1;
    adsr.decayShape = -1;
    adsr.Update();
    YADSR::Voice voice;
    adsr.Trigger(voice);
    double highest = 0;
    for (int i = 0; i < 44100; ++i) {
        highest = std::max(highest, adsr.GetNextValue(voice, 1));
    }
    // The corner may lower the peak but not lift it above 1, and the bound below keeps it from
    // being rounded away towards the sustain of 0.1.
    EXPECT_LE(highest, 1);
    EXPECT_GT(highest, 0.4);
}

TEST(YADSR, StoresTheSettingsOfItsModeInFull)
{
    YADSR adsr;
    adsr.delay = 0.25;
    adsr.releaseShape = -0.5;
    YStoreDocument document(YStoreMode::Store, "ADSR");
    adsr.Store(document);
    EXPECT_EQ(document.root.GetAttributes().GetCount(), 10);
    EXPECT_TRUE(document.root.GetSubItems().IsEmpty());

    YADSR loaded;
    document.mode = YStoreMode::Load;
    document.root.RemoveAttribute("Sustain");
    loaded.sustain = 0.75;
    // The document's mode decides the direction, so the same call that stored now loads.
    loaded.Store(document);
    EXPECT_EQ(loaded.delay, 0.25);
    EXPECT_EQ(loaded.releaseShape, -0.5);
    EXPECT_EQ(loaded.sustain, 0.75) << "keeps what is not there";
    EXPECT_EQ(loaded.GetReleaseEnd(), 44100 * 0.25 + 5292) << "built anew";

    adsr = YADSR();
    adsr.customShape = true;
    YStoreDocument drawn(YStoreMode::Store, "ADSR");
    adsr.Store(drawn);
    EXPECT_EQ(drawn.root.GetAttributes().GetCount(), 3);
    EXPECT_EQ(drawn.root.GetRequiredSubItem("EnvelopeAttack").GetSubItems().GetCount(), 3);
    drawn.mode = YStoreMode::Load;
    drawn.root.RemoveSubItems("EnvelopeAttack");
    loaded.Store(drawn);
    // A missing shape empties the default three points, whereas a missing number above left the
    // setting alone.
    EXPECT_TRUE(loaded.envelopeAttack.points.IsEmpty());
    EXPECT_EQ(loaded.envelopeRelease.points.GetCount(), 2);
    EXPECT_TRUE(drawn.root.HasSubItem("EnvelopeAttack")) << "looking it up creates it";
}

TEST(YADSR, StoresWhatTheUserSetInTheOtherModeToo)
{
    for (const bool isDrawn : {false, true}) {
        YADSR adsr, loaded;
        adsr.delay = 0.25;
        adsr.sustain = 0;
        adsr.envelopeRelease.points[0]->y = 0.75;
        adsr.customShape = isDrawn;
        YStoreDocument document(YStoreMode::Store, "ADSR");
        adsr.Store(document);
        document.mode = YStoreMode::Load;
        loaded.Store(document);
        EXPECT_EQ(loaded.delay, 0.25);
        EXPECT_EQ(loaded.sustain, 0);
        EXPECT_EQ(loaded.envelopeRelease.points[0]->y, 0.75);

        YADSR newOne;
        newOne.customShape = isDrawn;
        document.mode = YStoreMode::Store;
        // The loaded envelope still holds 0.25, 0 and 0.75, so reading the document again has to
        // replace them with the defaults.
        newOne.Store(document); // over what was there
        document.mode = YStoreMode::Load;
        loaded.Store(document);
        EXPECT_EQ(loaded.delay, 0);
        EXPECT_EQ(loaded.sustain, 0.5);
        EXPECT_EQ(loaded.envelopeRelease.points[0]->y, 1) << "nothing of the old settings is left";
    }
}

TEST(YADSR, LoadsHostileSettingsInRange)
{
    for (const char* value : {"-1e999", "1e999", "nan"}) {
        YStoreDocument document(YStoreMode::Load, "ADSR");
        for (const char* name : {"Attack", "Release", "Delay", "Hold", "Decay", "AttackShape", "DecayShape",
                 "ReleaseShape", "Sustain", "Smoothing"}) {
            document.root.SetAttribute(name, value);
        }
        YADSR adsr;
        adsr.Store(document);
        YADSR::Voice voice;
        adsr.Trigger(voice);
        for (int i = 0; i < 100; ++i) {
            // The step grows with the curve, so the samples reach across it whatever lengths the
            // limits allow. NaN fails the check below, as both comparisons are false for it.
            const double level = adsr.GetNextValue(voice, adsr.GetReleaseEnd() / 90);
            EXPECT_TRUE(level >= 0 && level <= 1) << value << " gives " << level;
        }
    }
}

TEST(YADSR, StopsAHeldNoteAtItsSustainHoweverLongTheStep)
{
    YADSR adsr;
    adsr.attack = adsr.decay = adsr.release = 0.001;
    adsr.sustain = 0.5;
    adsr.Update();
    YADSR::Voice voice;
    adsr.Trigger(voice);
    // The sustain begins at 88.2 samples, so a single step of 8192 passes it by far. Without a
    // release the voice must stop there.
    adsr.GetNextValue(voice, 8192);
    EXPECT_DOUBLE_EQ(adsr.GetNextValue(voice, 8192), 0.5);
}
