/*
 * Gives the adapter tests an effect whose output can be worked out by hand, and an adapter that
 * builds all its parameters around it. Parameter changes reach TestEffect through
 * OnParametersChanged, which keeps the gain and latency for the next Process call. TestAdapter
 * creates the effect, connects it, makes the host parameters and starts processing, all in its
 * constructor, so a test can use it at once.
 */
#pragma once

#include "adapter/YEffectAdapter.h"
#include "dsp/VectorRoutines.h"
#include "dsp/filters/Delay.h"
#include "io/xml/YStoreContext.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/parameters/ParameterTexts.h"
#include "plugin/parameters/YSpecialParameter.h"

// A small effect with a parameter of each kind: it multiplies the sound by its gain, and is as late as it
// says.
class TestEffect : public YAudioEffectPlugin {
public:
    // Doubles as the index into descriptors. Tone and Delay are groups, and the entries after each
    // belong to it, hence identifiers such as "Tone - Gain".
    enum Parameter : int32_t { Tone, Gain, Steps, Colour, Invert, Delay, Latency, kParameterCount };

    TestEffect()
    {
        static const char* const kColours[] = {"Red", "Green", "Blue"};

        descriptors[Tone].InitGroup("Tone", {}, true);
        descriptors[Gain].InitFloat("Gain", "Gain", {}, 0, 2, 1, {}, PercentsParameterText);
        descriptors[Gain].flags.Set(YParameterDescriptor::CanInterpolate);
        descriptors[Steps].InitInteger("Steps", "Steps", {}, -4, 4, 0, "{+0} steps");
        descriptors[Colour].InitEnum("Colour", "Colour", {}, kColours, 3, 1);
        descriptors[Invert].InitSwitch("Invert", "Invert", {}, false);
        // Tied to delayEnabled, this group has a switch of its own, which hosts see as "Delay -
        // Delay".
        descriptors[Delay].InitGroup("Delay", {}, true, "Delay", &delayEnabled);
        descriptors[Latency].InitInteger("Latency", "Latency", {}, 0, 1000, 0);
        descriptors[Latency].flags.Set(YParameterDescriptor::Randomizable, false);

        shape.kind = YSpecialParameter::Kind::ADSR;
        shape.name = "Shape";
        shape.adsr = &adsr;

        // info points into this object, as shape does to adsr, so the effect must not be copied or
        // moved.
        info.descriptors = descriptors;
        info.descriptorCount = kParameterCount;
        info.specialParameters = &shape;
        info.specialParameterCount = 1;
        info.flags.Set(YPluginInfo::HasExtraParameters); // none yet
    }

    int32_t InitProcessing(int32_t newChannelCount, double) override
    {
        channelCount = newChannelCount;
        for (YArrayQueue<float>& delay : delays) {
            delay.Clear();
        }
        return 0;
    }

    void Process(
        const YPluginTimeInfo*, const float* const* inputs, float* const* outputs, int32_t count) override
    {
        largestBlock = std::max(largestBlock, count);
        for (int32_t channel = 0; channel < channelCount; ++channel) {
            // A new latency takes effect here, at the start of a block, rather than in
            // OnParametersChanged. Clearing the queues in InitProcessing leads here as well
            // whenever the latency is not 0.
            if (delays[channel].GetLength() != latency) {
                ResetDelay(delays[channel], latency, count);
            }
            // Scaled before it is delayed, so a sample keeps the gain of the time when it came in.
            VectorScaleCopy(outputs[channel], inputs[channel], count, factor);
            DelayThroughQueue(delays[channel], outputs[channel], outputs[channel], count);
        }
    }

    void OnParametersChanged() override
    {
        factor = static_cast<float>(descriptors[Gain].GetFloat());
        latency = descriptors[Latency].GetInteger();
    }

    int32_t GetLatency() const override { return latency; }
    int32_t GetTailSize() const override { return 0; }

    YParameterDescriptor descriptors[kParameterCount];
    YSharedValue<bool> delayEnabled = true;
    YADSR adsr;
    YSpecialParameter shape;
    int32_t largestBlock = 0; // that came so far

private:
    int32_t channelCount = 0;
    float factor = 1;
    YSharedValue<int32_t> latency = 0;
    YArrayQueue<float> delays[kGroupStride];
};

// A product around one such effect, or another one.
class TestAdapter : public YEffectAdapter {
public:
    enum class Order { ByKey, OfCreation };

    // The Create calls fill the list in the order in which they stand, which is the order that
    // Order::OfCreation shows. They need the connected effect, and FinishParameters has to follow
    // the last of them.
    explicit TestAdapter(Order order = Order::ByKey, YPluginEntry entry = EnterPlugin<TestEffect>)
    {
        name = "Test Adapter";
        sortsAdapters = order == Order::ByKey;
        YPluginSystem::CreatePlugin(name, entry, effectHandle);
        effect = &GetEffect(*effectHandle);
        SetupChannelNames(effect->info.inputGroupCount);
        ConnectEffect(*effectHandle);
        InitParameters(ParameterList::All);
        CreateModulatorParameters();
        CreateMultiParameterParameters();
        CreateControllerParameters();
        CreatePresetTriggerParameters();
        FinishParameters();
        UpdateMaxBufferSize();
        InitProcessing();
    }
    ~TestAdapter() override { ClearAutomationAdapters(); }

    // Valid only with the default entry, since the cast is not checked.
    TestEffect& GetTestEffect() { return static_cast<TestEffect&>(*effect); }

    // Sends a steady signal through the plug-in and returns the last sample of its output.
    float ProcessSteady(float level, int32_t count)
    {
        // The same buffers serve as input and output, so the signal is replaced in place. count
        // must be at least 1, or there is no last sample to return.
        std::vector<float> left(count, level), right(count, level);
        const float* inputs[kGroupStride] = {left.data(), right.data()};
        float* outputs[kGroupStride] = {left.data(), right.data()};
        ProcessHostBlock(inputs, outputs, count, YOutputMode::Replace);
        return left.back();
    }
};
