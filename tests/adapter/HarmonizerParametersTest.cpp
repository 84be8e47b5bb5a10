/*
 * Runs the adapter around the harmonizer's entry point instead of TestEffect and goes through its
 * whole host parameter list, once in order of creation and once sorted by key. GetTestEffect must
 * not be called on these adapters, as the effect inside is of another class.
 */
#include "effect/YPitchAudioEffectPlugin.h"
#include "tests/TextPrinting.h"
#include "tests/adapter/TestEffect.h"

#include <set>

// All host parameters of a plug-in around the harmonizer.

TEST(HarmonizerParameters, HaveNamesOfTheirOwn)
{
    const TestAdapter plugin(TestAdapter::Order::OfCreation, YPitchAudioEffectPluginInterface);
    std::set<std::string> identifiers;
    for (int32_t i = 0; i < plugin.GetParameterCount(); ++i) {
        EXPECT_TRUE(identifiers.insert(ToStd(plugin.GetParameterID(i))).second)
            << ToStd(plugin.GetParameterID(i));
    }
    // Adds up to 949: 15 + 60 + 560 + 56 + 256 + 2.
    EXPECT_EQ(plugin.GetParameterCount(), 15 + 60 + 4 * 140 + 4 * 14 + 32 * 8 + 2);
}

TEST(HarmonizerParameters, ReadBackWhatWasSetAndTheirOwnTexts)
{
    TestAdapter plugin(TestAdapter::Order::ByKey, YPitchAudioEffectPluginInterface);
    for (int32_t i = 0; i < plugin.GetParameterCount(); ++i) {
        for (const double position : {0.0, 0.3, 1.0}) {
            SCOPED_TRACE(ToStd(plugin.GetParameterID(i)));
            plugin.SetParameter(i, position, YParameterChange::Notify);
            const double stored = plugin.GetParameter(i);
            // Wide on purpose: a switch or a short list can only store the nearest of its few
            // steps.
            EXPECT_NEAR(stored, position, 0.5);
            const YString text = plugin.GetParameterValueName(i);
            // Texts are compared rather than positions, since a rounded text cannot give back each
            // digit.
            EXPECT_EQ(plugin.GetParameterValueNameFrom01(i, stored), text);
            const double parsed = plugin.ParseParameterValueName(i, text);
            EXPECT_EQ(plugin.GetParameterValueNameFrom01(i, parsed), text);
        }
    }
}
