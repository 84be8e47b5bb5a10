/*
 * Drives the plug-in through its VST 3 adapter as a host would. Notes and parameter changes gather
 * in two lists; Play hands them over with its next block, empties them and returns the left
 * channel. Save and Load pass the state through a stream in memory. Tests may also reach past the
 * adapter through the reference to the plug-in.
 */
#pragma once

#include "plugin/vst3/YAudioPluginVST3Adapter.h"
#include "product/YCorvelleAudioEffectPlugin.h"

#include "host/Vst3HostObjects.h"

#include <gtest/gtest.h>

#include <cmath>
#include <string>
#include <vector>

// The product as a host of VST 3 has it.
class HostedInstance {
public:
    explicit HostedInstance(std::unique_ptr<YCorvelleAudioEffectPlugin> made)
        : plugin(*made)
        , adapter(std::move(made))
    {
        adapter.initialize(nullptr);
    }

    // A tone in blocks of 64, the first of which brings the changes.
    std::vector<float> Play(int32_t blockCount, double frequency = 440)
    {
        constexpr int32_t kBlockSize = 64;
        std::vector<float> result(static_cast<size_t>(blockCount) * kBlockSize);
        for (size_t start = 0; start < result.size(); start += kBlockSize) {
            float tone[kBlockSize], right[kBlockSize];
            for (float& sample : tone) {
                // The phase outlives the call, so the tone runs on without a jump from one Play to
                // the next.
                sample = static_cast<float>(0.5 * std::sin(phase += 2 * M_PI * frequency / 44100));
            }
            float *inputs[] = {tone, tone}, *outputs[] = {&result[start], right};
            Steinberg::Vst::AudioBusBuffers input{2, 0, inputs}, output{2, 0, outputs};
            Steinberg::Vst::ProcessData data{};
            data.sampleCount = kBlockSize;
            data.inputCount = data.outputCount = 1;
            data.inputs = &input;
            data.outputs = &output;
            data.inputParameterChanges = &changes;
            data.inputEvents = &events;
            adapter.process(data);
            // Without this, later blocks would bring the same changes and notes again.
            changes.queues.clear();
            events.events.clear();
        }
        return result;
    }

    // With the next block.
    void PlayNote(int16_t pitch, bool on, int16_t channel = 15)
    {
        // Zeroed, so its sample offset is 0 and the note falls on the start of the block.
        Steinberg::Vst::Event event{};
        event.type = on ? Steinberg::Vst::Event::NoteOn : Steinberg::Vst::Event::NoteOff;
        if (on) {
            event.noteOn = {channel, pitch, 0, 0.8f, 0, -1};
        } else {
            event.noteOff = {channel, pitch, 0, -1, 0};
        }
        events.addEvent(event);
    }

    std::string Save()
    {
        HostStream stream;
        EXPECT_EQ(adapter.getState(&stream), Steinberg::Result::Success);
        return {stream.bytes.begin(), stream.bytes.end()};
    }
    bool Load(const std::string& state)
    {
        HostStream stream({state.begin(), state.end()});
        return adapter.setState(&stream) == Steinberg::Result::Success;
    }

    // Has to stand above the adapter: members are initialised in this order, and the reference
    // must be taken before the pointer is moved.
    YCorvelleAudioEffectPlugin& plugin;
    YAudioPluginVST3Adapter adapter;
    HostParameterChanges changes;
    HostEventList events;

private:
    double phase = 0;
};
