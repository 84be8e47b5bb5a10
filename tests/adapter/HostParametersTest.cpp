/*
 * Checks host parameters from the side of the host, which knows them by index, identifier, text
 * and a position from 0 to 1. Most tests build a TestAdapter, find a parameter by its "Group -
 * Name" identifier, change it and read it back through the adapter, the effect or the sound. The
 * SpecialParameters tests instead make a parameter group directly over a signal generator or an
 * envelope and give it the plug-in by hand.
 */
#include "adapter/SpecialParameters.h"
#include "tests/TextPrinting.h"
#include "tests/adapter/TestEffect.h"

#include <cmath>
#include <functional>

// The host parameters of an effect and of the objects in it.

TEST(HostParameters, AreListedWithTheirTexts)
{
    TestAdapter plugin;
    struct Case {
        const char* identifier;
        YParameterType type;
        const char* text; // of the default
        double position; // another one
        const char* otherText;
    };
    // Positions span the whole range of a parameter. Gain runs from 0 to 2, so 0.25 is 0.5 or
    // "50.0%"; Steps runs from -4 to 4, so 0.75 is +2; Latency runs from 0 to 1000, so 0.5 is 500.
    const Case cases[] = {
        {"Tone - Gain", YParameterType::Float, "100.0%", 0.25, "50.0%"},
        {"Tone - Steps", YParameterType::Integer, "0 steps", 0.75, "+2 steps"},
        {"Tone - Colour", YParameterType::Enumeration, "Green", 1, "Blue"},
        {"Tone - Invert", YParameterType::Switch, "Off", 1, "On"},
        {"Delay - Delay", YParameterType::Switch, "On", 0, "Off"},
        {"Delay - Latency", YParameterType::Integer, "0", 0.5, "500"},
        {"Shape - Attack", YParameterType::Float, "10 ms", 0.5, "625 ms"},
        {"Shape - Sustain", YParameterType::Float, "50.0%", 0.25, "25.0%"},
        {"Shape - Decay shape", YParameterType::Float, "0.00%", 1, "100.0%"},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.identifier);
        const int32_t index = plugin.FindParameterIndex(expected.identifier);
        ASSERT_GE(index, 0);
        EXPECT_EQ(plugin.GetParameterType(index), expected.type);
        EXPECT_EQ(plugin.GetParameterValueName(index), expected.text);

        const double before = plugin.GetParameter(index);
        // Formatting and parsing work on a position that is not set yet, so the stored value has
        // to be the same afterwards.
        EXPECT_EQ(plugin.GetParameterValueNameFrom01(index, expected.position), expected.otherText);
        EXPECT_NEAR(plugin.ParseParameterValueName(index, expected.otherText), expected.position, 1e-12);
        EXPECT_EQ(plugin.GetParameter(index), before) << "whoever asks for texts changes nothing";

        plugin.SetParameter(index, expected.position, YParameterChange::Notify);
        EXPECT_NEAR(plugin.GetParameter(index), expected.position, 1e-12);
        EXPECT_EQ(plugin.GetParameterValueName(index), expected.otherText);
    }
}

TEST(HostParameters, StayInTheirRangeWhateverHostsSend)
{
    TestAdapter plugin;
    for (int32_t i = 0; i < plugin.GetParameterCount(); ++i) {
        SCOPED_TRACE(ToStd(plugin.GetParameterID(i)));
        // Positions beyond the ends stop at the nearer end, and NaN, which has none, becomes 0.
        for (const auto& [sent, expected] : {std::pair(7.5, 1.0), {-3.0, 0.0}, {std::nan(""), 0.0}}) {
            plugin.SetParameter(i, sent, YParameterChange::Notify);
            EXPECT_NEAR(plugin.GetParameter(i), expected, 0.03);
        }
        for (const char* text : {"-1000", "1e300", "rubbish", "On", ""}) {
            // NaN is the answer for a text that holds no number; whatever else comes back has to
            // be a position that could be set.
            const double position = plugin.ParseParameterValueName(i, text);
            EXPECT_TRUE(std::isnan(position) || (position >= 0 && position <= 1)) << text;
        }
    }
}

TEST(HostParameters, TakeAnEmptyTextForNoNumber)
{
    TestAdapter plugin;
    // Wraps the usual conversion of Gain to look at each call: an empty text together with a NaN
    // value must not get this far, because a converter may round the value to a whole number.
    plugin.GetTestEffect().info.descriptors[TestEffect::Gain].converter = [](YParameterDescriptor& described,
                                                                              const YString& text) {
        EXPECT_FALSE(text.IsEmpty() && std::isnan(described.asFloat.value)) << "it may have to be whole";
        return PercentsParameterText(described, text);
    };
    const int32_t gain = plugin.FindParameterIndex("Tone - Gain");
    // 50% is a gain of 0.5, a quarter of the way from 0 to 2.
    EXPECT_EQ(plugin.ParseParameterValueName(gain, "50%"), 0.25);
    EXPECT_TRUE(std::isnan(plugin.ParseParameterValueName(gain, "")));
}

TEST(HostParameters, IgnoreNumbersThatNoneOfThemHas)
{
    TestAdapter plugin;
    // The total includes parameters beyond those that hosts list, so last + 1 is the first index
    // that nothing has.
    const int32_t last = plugin.GetTotalParameterCount() - 1;
    const double before = plugin.GetParameter(last);
    // INT_MAX is there for index arithmetic that would overflow.
    for (const int32_t index : {-1, last + 1, last + 10, INT_MAX}) {
        plugin.SetParameter(index, 1, YParameterChange::Notify);
        plugin.SetParameterIfChanged(index, 1, YParameterChange::Notify);
        EXPECT_EQ(plugin.GetParameter(index), 0) << index;
        EXPECT_EQ(plugin.GetParameterID(index), "") << index;
    }
    // Shows that a wrong index was not simply moved to the nearest parameter.
    EXPECT_EQ(plugin.GetParameter(last), before);
}

TEST(HostParameters, FollowTheirOrderKeysOnlyWhereHostsRelyOnThem)
{
    TestAdapter sorted(TestAdapter::Order::ByKey), created(TestAdapter::Order::OfCreation);
    const YString next = "Preset trigger - next";

    // The preset triggers are created last in TestAdapter, so without sorting "next" ends the
    // list; with sorting its key moves it forward.
    EXPECT_EQ(created.FindParameterIndex(next), created.GetParameterCount() - 1);
    EXPECT_LT(sorted.FindParameterIndex(next), sorted.GetParameterCount() - 1) << "later versions added more";
    EXPECT_EQ(sorted.GetParameterID(0), "Tone - Gain");
}

TEST(HostParameters, LeadTheEffectToTheNewValueAcrossABlock)
{
    TestAdapter plugin;
    // Settles the sound at the default gain of 1, so the change below starts from a known value.
    plugin.ProcessSteady(1, 64);
    plugin.SetParameter(plugin.FindParameterIndex("Tone - Gain"), 0.25, YParameterChange::Notify);
    // The gain goes from 1 to 0.5. The first block after the change ends at 0.75 and the next one
    // reaches 0.5, because Gain is marked as CanInterpolate.
    EXPECT_FLOAT_EQ(plugin.ProcessSteady(1, 64), 0.75f) << "half way";
    EXPECT_FLOAT_EQ(plugin.ProcessSteady(1, 64), 0.5f);
}

TEST(HostParameters, OfAnEffectMayComeAndGo)
{
    TestAdapter plugin;
    TestEffect& effect = plugin.GetTestEffect();
    const int32_t hostCount = plugin.GetParameterCount();
    // Added to the effect by its address and destroyed before the plug-in, so it must be out of
    // the list again by the end of the test.
    YParameterDescriptor extra;
    extra.InitFloat("Depth", "Depth", {}, 0, 10, 5);
    YPluginCallArgs none;

    effect.info.extraDescriptors.Add(&extra);
    // A second round shows that the extra parameters are replaced, not added once more: the total
    // stays at hostCount + 1.
    for (int round = 0; round < 2; ++round) {
        effect.SendToHost(YHostOpcode::ParametersReplaced, none);
        EXPECT_EQ(plugin.GetTotalParameterCount(), hostCount + 1);
        EXPECT_EQ(plugin.GetParameterCount(), hostCount) << "hosts expect a fixed list";
    }
    // The extra parameter carries the name of Delay, the last group that TestEffect declares.
    const int32_t index = plugin.FindParameterIndex("Delay - Depth");
    ASSERT_GE(index, 0);
    plugin.SetParameter(index, 1, YParameterChange::Notify);
    EXPECT_EQ(extra.GetFloat(), 10);

    // Sent while the descriptor is still in the list. Only then is the list cleared, and
    // ParametersReplaced finds nothing to add.
    effect.SendToHost(YHostOpcode::RemoveExtraParameters, none);
    effect.info.extraDescriptors.Clear();
    effect.SendToHost(YHostOpcode::ParametersReplaced, none);
    EXPECT_EQ(plugin.GetTotalParameterCount(), hostCount);
}

TEST(HostParameters, TellTheirOwnersOfSilentChangesToo)
{
    // Declared before the plug-in, so it outlives the parameter that calls it.
    struct Listener : YEventTarget {
        void OnChange(YOnNotifyParams& params) { senders.push_back(params.sender); }
        std::vector<YObject*> senders;
    } listener;

    TestAdapter plugin;
    ParameterBaseCustom& parameter = *plugin.modulators[0].enabled.customParameter;
    parameter.onChange.AddHandler<&Listener::OnChange>(&listener);
    parameter.SetParameter(0, 1, YParameterChange::Silent);
    EXPECT_TRUE(plugin.modulators[0].enabled.asSwitch.value);
    // One change gives exactly one call, with the parameter itself as the sender.
    EXPECT_EQ(listener.senders, std::vector<YObject*>{&parameter});
}

TEST(SpecialParameters, OfASignalGeneratorReachAllOfIt)
{
    TestAdapter plugin;
    YSignalGenerator generator;
    struct Case {
        YSignalGeneratorPart part;
        int32_t index;
        const char* name;
        double position;
        const char* text;
        std::function<double()> read;
        double value;
    };
    using Part = YSignalGeneratorPart;
    // Each row names a part, an index within it and a reader for the field behind it. Signed
    // fields run from -1 to 1, so position 0.25 of a step value is -0.5 and 0.75 of Sharpen is
    // 0.5. Indices count from 0 and names from 1: "Value 32" is values[31].
    const Case cases[] = {
        {Part::Layers, 0, "Shape", 1, "Mess", [&] { return generator.shapePosition; }, 15},
        {Part::Layers, 3, "Smoothness", 0.5, "50.0%", [&] { return generator.smoothness; }, 0.5},
        {Part::StepValues, 31, "Value 32", 0.25, "-50.0%", [&] { return generator.steps.values[31]; }, -0.5},
        {Part::StepTypes, 2, "Shape 3", 1, GetStepShapeName(36), [&] { return generator.steps.types[2]; },
            36},
        {Part::Transformations, 1, "Skew", 0, "-100.0%", [&] { return generator.operations.skew; }, -1},
        {Part::ShapeHarmonics, 3, "Phase 2", 0.5, "50.0%",
            [&] { return generator.operations.harmonicPhases[1]; }, 0.5},
        {Part::Harmonics, 5, "Post-processor - Sharpen", 0.75, "50.0%",
            [&] { return generator.harmonics.sharpen; }, 0.5},
        {Part::Harmonics, 136, "Harmonics - Level 64", 0.5, "50.0%",
            [&] { return generator.harmonics.magnitudes[63]; }, 0.5},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.name);
        // Each row gets new parameters, but all rows share one generator, so changes of earlier
        // rows are still in it.
        const auto parameters = MakeSignalGeneratorParameters("Wave", nullptr, generator, expected.part);
        // The factory does not get the plug-in, so it is set here before the first change.
        parameters->plugin = &plugin;
        EXPECT_EQ(parameters->GetParameterName(expected.index), expected.name);
        parameters->SetParameter(expected.index, expected.position, YParameterChange::Notify);
        EXPECT_EQ(expected.read(), expected.value);
        EXPECT_EQ(parameters->GetParameterValueName(expected.index), expected.text);
    }
}

TEST(SpecialParameters, OfAnEnvelopeKeepItsPointsInOrder)
{
    TestAdapter plugin;
    YEnvelope envelope;
    envelope.AddEndPoints(0, 1);
    // Goes between the two end points, which makes it points[1], or "Point 2" for the host.
    envelope.points.Insert(1, std::make_unique<YEnvelopePoint>(YEnvelopePoint{.x = 0.25, .y = 0.5}));
    const auto parameters = MakeEnvelopeParameters("Curve", nullptr, envelope);
    parameters->plugin = &plugin;

    // The X of the middle point; its Y follows at the next index.
    const int32_t middleX = 4;
    EXPECT_EQ(parameters->GetParameterName(middleX), "Point 2 X");
    // Position 1 is where the last point sits. The middle one has to stop just before it, so that
    // the order of the points holds.
    parameters->SetParameter(middleX, 1, YParameterChange::Notify);
    EXPECT_EQ(envelope.points.GetCount(), 3);
    EXPECT_LT(envelope.points[1]->x, 1);
    EXPECT_GT(envelope.points[1]->x, 0.999);

    // Belongs to a point that the envelope of three does not have: setting does nothing, and
    // reading gives 0 and an empty text.
    const int32_t missing = 16;
    parameters->SetParameter(missing, 0.5, YParameterChange::Notify);
    EXPECT_EQ(parameters->GetParameter(missing), 0);
    EXPECT_EQ(parameters->GetParameterValueName(missing), "");

    envelope.points[1]->flags |= YEnvelopePoint::Locked;
    // A locked point refuses changes from the host, so Y stays at 0.5.
    parameters->SetParameter(middleX + 1, 0, YParameterChange::Notify);
    EXPECT_EQ(envelope.points[1]->y, 0.5);
}
