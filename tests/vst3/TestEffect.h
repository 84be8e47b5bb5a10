/*
 * Acts as audio processor and edit controller in a single object with a single reference count.
 * The host's initialize builds the buses and the two parameters, process then reads the volume
 * straight from the controller half, and terminate takes everything down again. Because both
 * halves share this state, no message has to pass between them for a parameter change to be heard.
 */
#pragma once

#include "vst3/AudioEffect.h"
#include "vst3/EditControllerEx1.h"

// Component and controller in one object, as the plug-in is. It plays its input at the volume of parameter 0.
class TestEffect final : public Steinberg::Vst::AudioEffect, public Steinberg::Vst::EditControllerEx1 {
public:
    using Result = Steinberg::Result;

    // Goes up with each construction and down with each destruction, so a test can tell whether
    // the last release really destroyed the object.
    static inline int alive = 0;

    TestEffect() { ++alive; }
    ~TestEffect() override { --alive; }

    Result queryInterface(const char* interfaceId, void** object) override
    {
        if (!(IEditController::iid == interfaceId))
            return AudioEffect::queryInterface(interfaceId, object);
        // The cast selects the controller base inside the object, whose address can differ from
        // that of the AudioEffect base. The caller gets its own reference and has to release it.
        addRef();
        *object = static_cast<IEditController*>(this);
        return Result::Success;
    }
    uint32_t addRef() override { return AudioEffect::addRef(); }
    uint32_t release() override { return AudioEffect::release(); }

    Result initialize(Steinberg::FUnknown* context) override
    {
        const Result result = AudioEffect::initialize(context);
        if (result != Result::Success)
            return result;
        using namespace Steinberg::Vst;
        // The order of the calls gives the bus indices: the stereo input comes first and is the
        // one process reads, the sidechain follows it.
        addAudioBus(BusDirection::Input, u"Stereo In", kStereo);
        addAudioBus(BusDirection::Input, u"Sidechain", kEightChannels, BusType::Auxiliary, 0);
        addAudioBus(BusDirection::Output, u"Stereo Out", kStereo);
        addEventBus(BusDirection::Input, u"Midi In", 16);
        addParameter(0, u"Volume", 0, 1, ParameterInfo::CanAutomate);
        addParameter(0x7FFF, u"Bypass", 1, 0, ParameterInfo::CanAutomate | ParameterInfo::IsBypass);
        return Result::Success;
    }
    Result terminate() override
    {
        // What initialize added goes before the base is terminated, so that another initialize
        // does not add a second set.
        removeBuses(Steinberg::Vst::MediaType::Audio);
        removeBuses(Steinberg::Vst::MediaType::Event);
        removeParameters();
        return AudioEffect::terminate();
    }

    Result setActive(uint8_t) override { return Result::Success; }
    Result setState(Steinberg::IBStream*) override { return Result::Success; }
    Result getState(Steinberg::IBStream*) override { return Result::Success; }

    // Refuses each proposed layout, so the buses stay as initialize made them.
    Result setBusArrangements(uint64_t*, int32_t, uint64_t*, int32_t) override { return Result::False; }
    uint32_t getLatencySamples() override { return 0; }
    Result process(Steinberg::Vst::ProcessData& data) override
    {
        // Read once for the block, so one gain holds for all its samples: at 0.5 a sample of 0.8
        // comes out as 0.4.
        const float volume = static_cast<float>(getParamNormalized(0));
        for (int channel = 0; channel < data.outputs->channelCount; ++channel) {
            for (int i = 0; i < data.sampleCount; ++i)
                data.outputs->channels[channel][i] = data.inputs->channels[channel][i] * volume;
        }
        return Result::Success;
    }
    uint32_t getTailSamples() override { return 4711; }
};
