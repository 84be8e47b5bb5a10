/*
 * Delays its input by a chosen latency and scales it by a gain from 0 to 2, or by zero when muted,
 * so that a test can work out the sound it must get. The constructor turns a Make into a channel
 * layout and adds an adapter that offers gain and mute as parameters from 0 to 1. InitProcessing
 * has to come before the first block, because it gives the delay lines their length. Tests may
 * also set the gain and the mute directly, in the same fields that the parameters write to.
 */
#pragma once

#include "dsp/VectorRoutines.h"
#include "dsp/filters/Delay.h"
#include "io/xml/YStoreContext.h"
#include "plugin/parameters/AutomationAdapter.h"

#include "core/text/NumberText.h"

#include <functional>
#include <vector>

// A plug-in that delays and amplifies, for all that needs one.
class TestPlugin : public YAudioPlugin {
public:
    struct Make {
        int32_t groupSize = 2;
        int32_t inputGroups = 1;
        int32_t outputGroups = 1;
        int32_t latency = 0; // in samples of the processing
        bool receivesMIDI = false;
        bool sendsMIDI = false;
    };

    enum Parameter : int32_t { Gain, Mute, kParameterCount };

    explicit TestPlugin(const Make& make)
        : latency(make.latency)
    {
        name = "Test Gain";
        receivesMIDI = make.receivesMIDI;
        sendsMIDI = make.sendsMIDI;

        YChannelLayout layout;
        layout.groupSize = make.groupSize;
        // The numbers run on across the groups: two groups of 2 give In 1 to In 4, and no group
        // gives no names.
        for (int32_t i = 0; i < make.inputGroups * make.groupSize; ++i) {
            layout.inputNames.Add("In " + IntegerToString(i + 1));
        }
        for (int32_t i = 0; i < make.outputGroups * make.groupSize; ++i) {
            layout.outputNames.Add("Out " + IntegerToString(i + 1));
        }
        SetLayout(layout);

        AddAutomationAdapter(std::make_unique<Parameters>(*this));
        RebuildParameterIndex();
    }
    TestPlugin()
        : TestPlugin(Make())
    {
    }

    // The adapter refers back to this object, so it is dropped here, while the fields it reads and
    // writes still exist.
    ~TestPlugin() override { ClearAutomationAdapters(); }

    void InitProcessing() override
    {
        {
            const LockAll lock(*this);
            YAudioPlugin::InitProcessing();
            // Resets each place within a group's stride, used or not, so that Process finds a
            // delay of the right length for whichever channels it runs.
            for (int32_t place = 0; place < GetOutputGroupCount() * kGroupStride; ++place) {
                ResetDelay(delays[place], latency, kLongestBlock);
            }
        }
        UpdateLatency();
    }

    bool Store(const YStoreContext& context) override
    {
        if (context.IsStoring()) {
            context.item->SetDoubleAttribute("Gain", gain);
            context.item->SetIntAttribute("Mute", isMuted);
        } else {
            // Where an attribute is missing, the second argument stands in, which gives a gain of
            // 1 without mute.
            gain = StringToDouble(context.item->GetAttribute("Gain", "1"));
            isMuted = StringToInteger(context.item->GetAttribute("Mute", "0")) != 0;
        }
        return YAudioPlugin::Store(context);
    }

    int32_t GetLatency() const override { return latency; }

    // The lengths and positions of the parts that blocks were cut into, and the gain in each.
    struct Part {
        int32_t count;
        double position;
        double gain;
    };
    std::vector<Part> parts;
    bool notesParts = false;

    std::function<void()> onBlock; // before anything of it is processed
    YBlockLimits limits;
    // GetLatency gives a new value at once, but the delay lines keep their old length until
    // InitProcessing runs again.
    YSharedValue<int32_t> latency;
    YSharedValue<double> gain = 1; // 0 to 2
    YSharedValue<bool> isMuted = false;

protected:
    void PrepareForProcessingOnce() override
    {
        if (onBlock) {
            onBlock();
        }
    }
    YBlockLimits BeginProcessing() override { return limits; }

    void Process(float* const* inputs, float* const* outputs, int32_t count) override
    {
        if (notesParts) {
            parts.push_back({count, hostTime.position, gain});
        }
        // Muting scales by zero rather than skipping the delay, so the queues keep moving and the
        // sound is in step when the mute ends.
        const float factor = isMuted ? 0.0f : static_cast<float>(gain);
        for (int32_t group = 0; group < GetOutputGroupCount(); ++group) {
            for (int32_t channel = 0; channel < GetProcessingOutputChannelCount(); ++channel) {
                const int32_t place = group * kGroupStride + channel;
                // The gain comes after the delay, so a change is heard at once and not only after
                // the latency has passed.
                DelayThroughQueue(delays[place], outputs[place], inputs[place], count);
                VectorScale(outputs[place], count, factor);
            }
        }
    }

private:
    static constexpr int32_t kLongestBlock = 1 << 15;

    class Parameters : public AutomationAdapter {
    public:
        explicit Parameters(TestPlugin& owner)
            : owner(owner)
        {
            count = kParameterCount;
        }

        void SetParameter(int32_t index, double value, YParameterChange) override
        {
            if (index == Gain) {
                // Half way is unity: 0.5 becomes a gain of 1, and 1 becomes 2.
                owner.gain = value * 2;
            } else if (index == Mute) {
                owner.isMuted = value >= 0.5;
            }
        }
        double GetParameter(int32_t index) const override
        {
            return index == Gain ? owner.gain / 2 : static_cast<double>(owner.isMuted);
        }
        YString GetParameterName(int32_t index) const override { return index == Gain ? "Gain" : "Mute"; }
        YString GetParameterValueName(int32_t index) const override
        {
            return GetParameterValueNameFrom01(index, GetParameter(index));
        }
        YString GetParameterValueNameFrom01(int32_t index, double value) const override
        {
            return index == Gain ? DoubleToString(value * 2, 3) : value >= 0.5 ? "On" : "Off";
        }
        double ParseParameterValueName(int32_t index, const YString& text) const override
        {
            // Reverses GetParameterValueNameFrom01: the text 0.5 is a gain and becomes 0.25. For
            // the mute, a text other than On counts as off.
            return index == Gain ? StringToDouble(text) / 2 : static_cast<double>(text == "On");
        }
        bool CanInterpolate(int32_t index) const override { return index == Gain; }
        YParameterType GetParameterType(int32_t index) const override
        {
            return index == Gain ? YParameterType::Float : YParameterType::Switch;
        }

    private:
        TestPlugin& owner;
    };

    YArrayQueue<float> delays[kMostChannels];
};
