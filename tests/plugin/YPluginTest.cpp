/*
 * Tests the opcode protocol between YPluginHost and an effect, and how effects randomize, store
 * and load their parameters. GainEffect is the subject: it describes two twin groups of
 * parameters, multiplies each channel by its gain and records the calls that reach it. Tests of
 * the protocol create it through YPluginSystem and send opcodes, while the others build one
 * directly and work on its descriptors. A count of living effects shows whether a host or a failed
 * creation leaves one behind.
 */
#include "io/xml/YStoreContext.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/YPluginHost.h"
#include "plugin/parameters/YParameterDescriptor.h"
#include "plugin/parameters/YSpecialParameter.h"
#include "tests/TextPrinting.h"

#include <vector>

namespace {

// The position is the value of the enum, so Gamma is 2 and the default of 1 is Beta.
constexpr const char* kShapes[] = {"Alpha", "Beta", "Gamma"};

// Two channels with a gain each, and a text of its own in the settings.
class GainEffect : public YAudioEffectPlugin {
public:
    // Both groups list the same kinds in the same order, which the constructor relies on when it
    // counts up from the first of each.
    enum Parameter { Group1, Gain1, Steps1, Shape1, Mute1, Group2, Gain2, Steps2, Shape2, Mute2, Count };

    GainEffect()
    {
        ++living;
        for (const auto& [first, number] : {std::pair(Group1, YString("1")), {Group2, YString("2")}}) {
            descriptors[first].InitGroup("Channel " + number, "", false);
            // The last three numbers are the range and the default: a gain from 0 to 2 starting at
            // 1, and steps from -5 to 5 starting at 1.
            descriptors[first + 1].InitFloat("Gain", "Gain" + number, "", 0, 2, 1);
            descriptors[first + 2].InitInteger("Steps", "Steps" + number, "", -5, 5, 1);
            descriptors[first + 3].InitEnum("Shape", "Shape" + number, "", kShapes, 3, 1);
            descriptors[first + 4].InitSwitch("Mute", "Mute" + number, "", false);
        }
        // Makes this the one gain whose change calls OnParameterChange without
        // OnParametersChanged.
        descriptors[Gain2].flags.Set(YParameterDescriptor::UpdatesAll, false);
        // Points into this very object, so an effect must stay where it was built.
        info.descriptors = descriptors;
        info.descriptorCount = Count;
    }
    ~GainEffect() override { --living; }

    int32_t InitProcessing(int32_t, double sampleRate) override
    {
        rate = sampleRate;
        return 0;
    }
    void Process(
        const YPluginTimeInfo*, const float* const* inputs, float* const* outputs, int32_t count) override
    {
        for (int32_t channel = 0; channel < 2; ++channel) {
            const double gain = descriptors[channel == 0 ? Gain1 : Gain2].GetFloat();
            for (int32_t i = 0; i < count; ++i) {
                // Reads each sample before writing it, so input and output may be the same buffer.
                outputs[channel][i] = static_cast<float>(inputs[channel][i] * gain);
            }
        }
    }
    int32_t GetLatency() const override { return 64; }
    void OnParameterChange(int32_t index) override { changed.push_back(index); }
    void OnParametersChanged() override { ++updates; }
    void Store(const YStoreContext& context) override
    {
        if (context.IsStoring()) {
            context.item->SetAttribute("Extra", extra);
        } else {
            extra = context.GetAttribute("Extra");
        }
    }

    static inline int living = 0;
    YParameterDescriptor descriptors[Count];
    std::vector<int32_t> changed;
    int updates = 0;
    double rate = 0;
    YString extra;
};

std::unique_ptr<YPluginHost> CreateGainEffect()
{
    std::unique_ptr<YPluginHost> host;
    EXPECT_EQ(
        YPluginSystem::CreatePlugin("Gain", EnterPlugin<GainEffect>, host), YPluginSystem::Result::Success);
    return host;
}

GainEffect& GetEffect(YPluginHost& host)
{
    // The opcode returns the address as an integer. It is turned back into the YPlugin pointer
    // first and cast down from there, so that the compiler can adjust the address to the derived
    // class if needed.
    return *static_cast<GainEffect*>(reinterpret_cast<YPlugin*>(host.SendOpcode(YPluginOpcode::GetPlugin)));
}

} // namespace

TEST(YPlugin, WorksThroughTheProtocolAlone)
{
    {
        const std::unique_ptr<YPluginHost> host = CreateGainEffect();
        EXPECT_EQ(GainEffect::living, 1);
        EXPECT_EQ(host->GetName(), "Gain");
        ASSERT_EQ(host->GetInfo()->descriptorCount, GainEffect::Count);
        // Written straight into the descriptor, without telling the effect. InitProcessing then
        // takes it over as the start of the block, so the first block has no ramp from the
        // default.
        host->GetInfo()->descriptors[GainEffect::Gain1].asFloat.value = 0.5;

        const double rate = 48000;
        // The rate is passed by address and has to live until the call is over.
        YPluginCallArgs setUp(2, &rate);
        EXPECT_EQ(host->SendOpcode(YPluginOpcode::InitProcessing, setUp), 0);
        EXPECT_EQ(GetEffect(*host).rate, 48000);
        EXPECT_EQ(host->GetInfo()->descriptors[GainEffect::Gain1].asFloat.blockStartValue, 0.5);

        float left[] = {1, 2};
        float right[] = {3, 4};
        float* channels[] = {left, right};
        const YPluginTimeInfo time;
        YPluginCallArgs block(&time, &channels[0], &channels[0], 2);
        EXPECT_EQ(host->SendOpcode(YPluginOpcode::Process, block), 0);
        // The first channel has 2 * 0.5 = 1, and the second keeps its 4 at the default gain of 1.
        EXPECT_EQ(left[1], 1);
        EXPECT_EQ(right[1], 4);
        EXPECT_EQ(host->SendOpcode(YPluginOpcode::GetLatency), 64);

        // An opcode that nobody handles answers -1, also where its number lies between known ones.
        for (const uint64_t unknown : {8, 10, 14, 16, 19, 20, 99, 108}) {
            EXPECT_EQ(host->SendOpcode(unknown), -1) << unknown;
        }
    }
    // The host owns its effect, so both are gone at the end of the scope.
    EXPECT_EQ(GainEffect::living, 0);
}

TEST(YPlugin, UpdatesAllForTheParametersThatConcernOthers)
{
    const std::unique_ptr<YPluginHost> host = CreateGainEffect();
    GainEffect& effect = GetEffect(*host);
    // Neither -1 nor Count names a single parameter. Both are passed on as they are and update
    // everything.
    for (const int32_t index :
        {int32_t{GainEffect::Gain1}, int32_t{GainEffect::Gain2}, -1, int32_t{GainEffect::Count}}) {
        YPluginCallArgs arguments(index);
        host->SendOpcode(YPluginOpcode::ParameterChanged, arguments);
    }
    EXPECT_EQ(
        effect.changed, (std::vector<int32_t>{GainEffect::Gain1, GainEffect::Gain2, -1, GainEffect::Count}));
    EXPECT_EQ(effect.updates, 3) << "all but the second gain";

    effect.MarkParametersChanged();
    // Marks don't add up: two marks and two checks give one more update, from 3 to 4.
    effect.MarkParametersChanged();
    effect.UpdateIfParametersChanged();
    effect.UpdateIfParametersChanged();
    EXPECT_EQ(effect.updates, 4);
}

TEST(YPlugin, RandomizesItsGeneratorsOnlyWithEverythingElse)
{
    struct Presets : YPluginPresets {
        void ApplyRandomPreset() override { ++applied; }
        int applied = 0;
    } often, rarely, never, ofGroup;
    using Kind = YSpecialParameter::Kind;
    YSpecialParameter specials[3];
    specials[0].presets = &often;
    specials[1].kind = Kind::HarmonicsGenerator;
    specials[1].presets = &rarely;
    specials[1].chance = 4;
    specials[2].kind = Kind::Adapter;
    specials[2].presets = &never;

    GainEffect effect;
    effect.info.specialParameters = specials;
    effect.info.specialParameterCount = 3;
    // Anything short of a full amount leaves the presets alone.
    effect.Randomize(0.5);
    EXPECT_EQ(often.applied, 0);
    for (int i = 0; i < 1000; ++i) {
        effect.Randomize(1);
    }
    EXPECT_EQ(often.applied, 1000);
    // A chance of 4 means one time in four, so about 250 of 1000. The margin of 100 is some seven
    // standard deviations, so the test doesn't fail by bad luck.
    EXPECT_NEAR(rarely.applied, 250, 100);
    EXPECT_EQ(never.applied, 0);

    // A group has presets of its own, and the other group shows that having none is fine.
    effect.info.descriptors[GainEffect::Group2].asGroup.presets = YPluginPresetsLink(&ofGroup);
    effect.RandomizeParameterGroups();
    EXPECT_EQ(ofGroup.applied, 1);
}

TEST(YPlugin, TellsItsHost)
{
    struct Listener : YObject {
        std::vector<int32_t> values;
    } listener;
    const std::unique_ptr<YPluginHost> host = CreateGainEffect();
    // The callback captures nothing and finds the listener through this attachment. The listener
    // is declared before the host and so outlives it.
    host->attachments.Attach(0, AttachmentSlot(&listener));
    host->SetCallback(YHostOpcode::ParameterChanged, [](YPluginHost& host, int32_t value, YPluginCallArgs&) {
        host.attachments.Find(0)->GetObject<Listener>()->values.push_back(value);
    });

    GainEffect& effect = GetEffect(*host);
    effect.NotifyPresetChange(-1);
    effect.NotifyPresetChange(3);
    // Goes out under another opcode, so the callback for single parameters must not hear of it.
    effect.NotifyParametersChanged();
    EXPECT_EQ(listener.values, (std::vector<int32_t>{-1, 3}));

    YPluginCallArgs none;
    EXPECT_EQ(effect.SendToHost(YHostOpcode::MaxBlockSizeChanged, none), 0)
        << "nobody listens, which is no error";
    // A number that is no host opcode gives -1, and so does an effect that has no host to send to.
    EXPECT_EQ(effect.SendToHost(8, none), -1);
    EXPECT_EQ(GainEffect().SendToHost(YHostOpcode::ParametersChanged, none), -1);
}

TEST(YPluginSystem, LeavesNothingBehindAFailure)
{
    class Mute : public GainEffect {
    public:
        int64_t Dispatch(uint64_t opcode, YPluginCallArgs& arguments) override
        {
            // Refuses only the question for the info, so creation gets past the connection and
            // fails with NoInfo.
            return opcode == YPluginOpcode::GetInfo ? 0 : GainEffect::Dispatch(opcode, arguments);
        }
    };
    class Broken : public GainEffect {
    public:
        // The GainEffect part is complete when this throws, so its destructor runs and takes the
        // count of the living down again.
        Broken() { throw YException("No memory."); }
    };
    using Result = YPluginSystem::Result;
    std::unique_ptr<YPluginHost> host;
    EXPECT_EQ(YPluginSystem::CreatePlugin("", nullptr, host), Result::NoEntry);
    EXPECT_EQ(YPluginSystem::CreatePlugin("", EnterPlugin<Broken>, host), Result::NotConnected);
    EXPECT_EQ(YPluginSystem::CreatePlugin("", EnterPlugin<Mute>, host), Result::NoInfo);
    EXPECT_EQ(host, nullptr);
    EXPECT_EQ(GainEffect::living, 0);
}

TEST(YPluginCallArgs, ReleasesWhatWasHandedBack)
{
    struct Result : YObject {
        explicit Result(bool& deleted)
            : deleted(deleted)
        {
        }
        ~Result() override { deleted = true; }
        bool& deleted;
    };
    bool deleted = false;
    {
        YPluginCallArgs arguments(1, 2);
        // The arguments take ownership, and the object lives exactly until they go out of scope.
        arguments.HandBack(1, std::make_unique<Result>(deleted));
        EXPECT_FALSE(deleted);
    }
    EXPECT_TRUE(deleted);
}

TEST(YPlugin, StoresAndLoadsItsParameters)
{
    GainEffect effect;
    effect.descriptors[GainEffect::Gain1].asFloat.value = 0.1;
    effect.descriptors[GainEffect::Steps1].asInteger.value = -3;
    effect.descriptors[GainEffect::Shape1].asEnum.value = 2;
    effect.descriptors[GainEffect::Mute1].asSwitch.value = true;
    effect.extra = "own";
    YXMLItem item("settings");
    effect.SaveSettings(item);
    EXPECT_EQ(item.GetAttribute("parameterGain1"), "0.1");
    EXPECT_EQ(item.GetAttribute("parameterSteps1"), "-3");
    // An enum is stored by its name and under a longer attribute, so its meaning survives a change
    // in the order of the shapes.
    EXPECT_EQ(item.GetAttribute("parameterShape1Enum"), "Gamma");
    EXPECT_EQ(item.GetAttribute("parameterMute1"), "1");
    EXPECT_FALSE(item.HasAttribute("parameterShape1"));
    // The groups have an empty short name, so an attribute of theirs would be the bare prefix.
    EXPECT_FALSE(item.HasAttribute("parameter")) << "a group without a switch stores nothing";

    GainEffect loaded;
    loaded.LoadSettings(item);
    EXPECT_EQ(loaded.descriptors[GainEffect::Gain1].asFloat.value, 0.1);
    // Loading sets the target and leaves the start of the block at the default of 1.
    EXPECT_EQ(loaded.descriptors[GainEffect::Gain1].asFloat.blockStartValue, 1) << "the next block ramps";
    EXPECT_EQ(loaded.descriptors[GainEffect::Steps1].asInteger.value, -3);
    EXPECT_EQ(loaded.descriptors[GainEffect::Shape1].asEnum.value, 2);
    EXPECT_TRUE(loaded.descriptors[GainEffect::Mute1].asSwitch.value);
    EXPECT_EQ(loaded.extra, "own");
    // One update for the whole load, not one for each parameter.
    EXPECT_EQ(loaded.updates, 1);
}

TEST(YPlugin, LoadsOlderAndDamagedSettingsIntoTheRange)
{
    // Each row sets one attribute, and what it doesn't touch must come out at its default. Numbers
    // are clipped: 1e9 to 2, -7x is read as -7 and becomes -5, and the index 77 becomes the last
    // shape. Not a number gives the lowest gain, 0. Shape names match without regard to case, and
    // an unknown one gives the default.
    const struct {
        const char* attribute;
        const char* text;
        double gain;
        int32_t steps, shape;
        bool mute;
    } cases[] = {
        {"unknown", "1", 1, 1, 1, false},
        {"parameterGain1", "1e9", 2, 1, 1, false},
        {"parameterGain1", "nan", 0, 1, 1, false},
        {"parameterSteps1", "99999999999", 1, 5, 1, false},
        {"parameterSteps1", "-7x", 1, -5, 1, false},
        {"parameterShape1Enum", "ALPHA", 1, 1, 0, false},
        {"parameterShape1Enum", "Delta", 1, 1, 1, false},
        {"parameterShape1", "2", 1, 1, 2, false}, // by its index, as early versions stored it
        {"parameterShape1", "77", 1, 1, 2, false},
        {"parameterMute1", "1", 1, 1, 1, true},
    };
    for (const auto& test : cases) {
        GainEffect effect;
        // Moves the parameters off their defaults first, so that a default found afterwards was
        // set by loading.
        for (YParameterDescriptor& descriptor : effect.descriptors) {
            descriptor.Randomize(1);
        }
        YXMLItem item;
        item.SetAttribute(test.attribute, test.text);
        effect.LoadSettings(item);
        EXPECT_EQ(effect.descriptors[GainEffect::Gain1].asFloat.value, test.gain) << test.attribute;
        EXPECT_EQ(effect.descriptors[GainEffect::Steps1].asInteger.value, test.steps) << test.text;
        EXPECT_EQ(effect.descriptors[GainEffect::Shape1].asEnum.value, test.shape) << test.text;
        EXPECT_EQ(effect.descriptors[GainEffect::Mute1].asSwitch.value, test.mute) << test.text;
    }
}

TEST(YPlugin, LoadsOneGroupIntoItsTwin)
{
    GainEffect effect;
    effect.descriptors[GainEffect::Gain1].asFloat.value = 0.5;
    effect.descriptors[GainEffect::Shape1].asEnum.value = 2;
    YXMLItem item;
    effect.SaveParameterGroup(GainEffect::Group1, item);
    // Gain, steps, shape and mute; the group's own descriptor adds nothing.
    EXPECT_EQ(item.GetAttributes().GetCount(), 4);

    // Changed after saving, to show that loading into the second group leaves the first one alone.
    effect.descriptors[GainEffect::Gain1].asFloat.value = 0.75;
    effect.LoadParameterGroup(GainEffect::Group2, item);
    EXPECT_EQ(effect.descriptors[GainEffect::Gain2].asFloat.value, 0.5);
    EXPECT_EQ(effect.descriptors[GainEffect::Shape2].asEnum.value, 2);
    EXPECT_EQ(effect.descriptors[GainEffect::Gain1].asFloat.value, 0.75);
}
