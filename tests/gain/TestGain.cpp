// The smallest plug-in that shows whether a host does its part: a gain that plays a few frames late and is
// silent while a note is held. One library with both interfaces.

#include "vst2/AudioEffectX.h"
#include "vst3/AudioEffect.h"
#include "vst3/CPluginFactory.h"
#include "vst3/EditControllerEx1.h"

#include <array>
#include <atomic>
#include <bit>
#include <cstring>
#include <string>
#include <utility>
#include <vector>

namespace {

// Both the length of the delay line and the delay reported to the host, so the two can't drift
// apart.
constexpr int kLatency = 16;
constexpr int kMostChannels = 2;
constexpr const char* kName = "Test gain";

// Makes the sound for both interfaces. A block's notes have to be added before Process and in the
// order of their frames, since it goes through the list once and stops at the first note still to
// come.
class Gain {
public:
    // Takes effect at that frame of the next block.
    void AddNote(int frame, bool isStart) { notes.push_back({frame, isStart ? 1 : -1}); }

    void Process(float** inputs, float** outputs, int channelCount, int frameCount)
    {
        auto note = notes.begin();
        for (int frame = 0; frame < frameCount; ++frame) {
            for (; note != notes.end() && note->frame <= frame; ++note)
                heldNotes += note->change;
            for (int channel = 0; channel < channelCount; ++channel) {
                // Without an input the line is fed silence, and what is still in it plays out.
                const float input = inputs && inputs[channel] ? inputs[channel][frame] : 0;
                // Takes out the sample of 16 frames ago and puts the new one in its place: frame 0
                // is stored at 0 and comes out at frame 16, when position is 0 again. The input is
                // read before the output is written, so a channel may be processed in its own
                // buffer.
                const float late = std::exchange(delayed[channel][position], input);
                // The line runs on while a note silences it. The level is applied behind the line,
                // so a change is heard at once and not 16 frames later.
                outputs[channel][frame] = heldNotes > 0 ? 0 : late * level;
            }
            position = (position + 1) % kLatency;
        }
        notes.clear();
    }

    // Adding 0.5 rounds to the nearest percent: 0.125 gives 13.
    std::string GetText() const { return std::to_string(static_cast<int>(level * 100 + 0.5f)); }

    bool SetState(const void* bytes, size_t size)
    {
        float loaded = 0;
        // A state of another size is refused, and the level stays as it was.
        if (size != sizeof loaded)
            return false;
        std::memcpy(&loaded, bytes, size);
        level = loaded;
        return true;
    }

    std::atomic<float> level = 1; // hosts change it while another thread plays

private:
    struct Note {
        int frame;
        int change;
    };

    std::vector<Note> notes;
    // Kept from block to block, as a note may be held over many.
    int heldNotes = 0;
    std::array<std::array<float, kLatency>, kMostChannels> delayed{};
    int position = 0;
};

class GainVst2 final : public Vst2::AudioEffectX {
public:
    explicit GainVst2(Vst2::HostCallback host)
        : AudioEffectX(host, 0, 1)
    {
        setNumInputs(kMostChannels);
        setNumOutputs(kMostChannels);
        setInitialDelay(kLatency);
        programsAreChunks();
    }

    void processReplacing(float** inputs, float** outputs, int32_t frames) override
    {
        gain.Process(inputs, outputs, channelCount, frames);
    }
    int32_t processEvents(Vst2::VstEvents* events) override
    {
        for (int i = 0; i < events->count; ++i) {
            const Vst2::VstMidiEvent& event = *events->events[i];
            gain.AddNote(event.deltaFrames, event.midiData[0] == 0x90);
        }
        return 1;
    }
    void setParameter(int32_t, float value) override { gain.level = value; }
    float getParameter(int32_t) override { return gain.level; }
    void getParameterName(int32_t, char* name) override { std::strcpy(name, "Gain"); }
    void getParameterDisplay(int32_t, char* text) override { std::strcpy(text, gain.GetText().c_str()); }
    void getParameterLabel(int32_t, char* label) override { std::strcpy(label, "%"); }
    int32_t getChunk(void** data, bool) override
    {
        // The host reads the chunk after this call has returned, so it has to lie in a member and
        // not in a local variable.
        savedLevel = gain.level;
        *data = &savedLevel;
        return sizeof savedLevel;
    }
    int32_t setChunk(void* data, int32_t byteSize, bool) override { return gain.SetState(data, byteSize); }
    bool setSpeakerArrangement(
        Vst2::VstSpeakerArrangement* input, Vst2::VstSpeakerArrangement* output) override
    {
        // Process has one channel count for both sides and delay lines for two: 1 in and 1 out
        // pass, 1 in and 2 out do not. A refusal keeps the old count.
        if (input->channelCount != output->channelCount || output->channelCount > kMostChannels)
            return false;
        channelCount = output->channelCount;
        return true;
    }
    bool getEffectName(char* name) override
    {
        std::strcpy(name, kName);
        return true;
    }

private:
    Gain gain;
    float savedLevel = 0;
    int channelCount = kMostChannels;
};

using namespace Steinberg;
using namespace Steinberg::Vst;

class GainVst3 final : public AudioEffect, public EditControllerEx1 {
public:
    Result queryInterface(const char* interfaceId, void** object) override
    {
        if (IEditController::iid != interfaceId)
            return AudioEffect::queryInterface(interfaceId, object);
        // The caller gets a reference of its own to release. The cast matters because the
        // controller's part of the object has another address than the processor's.
        addRef();
        *object = static_cast<IEditController*>(this);
        return Result::Success;
    }
    // Both base classes bring reference counting. Using one count for both keeps the object alive
    // until the last user of either side has let go.
    uint32_t addRef() override { return AudioEffect::addRef(); }
    uint32_t release() override { return AudioEffect::release(); }

    Result initialize(FUnknown* context) override
    {
        const Result result = AudioEffect::initialize(context);
        if (result == Result::Success) {
            AddBuses(kStereo);
            addEventBus(BusDirection::Input, u"Midi In", 16);
            addParameter(0, u"Gain", 0, 1, ParameterInfo::CanAutomate);
        }
        return result;
    }
    Result terminate() override { return AudioEffect::terminate(); }
    Result setActive(uint8_t) override { return Result::Success; }

    Result setBusArrangements(
        SpeakerArrangement* inputs, int32_t, SpeakerArrangement* outputs, int32_t) override
    {
        // An arrangement has one bit for each speaker, so the number of set bits is the number of
        // channels: two for stereo.
        if (inputs[0] != outputs[0] || std::popcount(outputs[0]) > kMostChannels)
            return Result::False;
        // Without this the new buses would join the old ones. The event bus is of another media
        // type and stays.
        removeBuses(MediaType::Audio);
        AddBuses(outputs[0]);
        return Result::Success;
    }
    uint32_t getLatencySamples() override { return kLatency; }
    uint32_t getTailSamples() override { return 0; }

    Result process(ProcessData& data) override
    {
        for (int i = 0; data.inputParameterChanges && i < data.inputParameterChanges->getParameterCount();
             ++i) {
            IParamValueQueue* const queue = data.inputParameterChanges->getParameterData(i);
            int32_t offset = 0;
            double value = 0;
            // Only the last point counts, so the block plays at that value from its first frame:
            // 0.2 followed by 0.8 gives 0.8 throughout.
            if (queue->getPoint(queue->getPointCount() - 1, offset, value) == Result::Success)
                gain.level = static_cast<float>(value);
        }
        for (int i = 0; data.inputEvents && i < data.inputEvents->getEventCount(); ++i) {
            Event event;
            data.inputEvents->getEvent(i, event);
            gain.AddNote(event.sampleOffset, event.type == Event::NoteOn);
        }
        // Comes last, since the level and the notes read above are meant for this very block.
        gain.Process(data.inputs ? data.inputs->channels : nullptr, data.outputs->channels,
            data.outputs->channelCount, data.sampleCount);
        return Result::Success;
    }

    double getParamNormalized(uint32_t) override { return gain.level; }
    Result getParamStringByValue(uint32_t, double, char16_t* text) override
    {
        const std::string digits = gain.GetText() + " %";
        CopyText(std::u16string(digits.begin(), digits.end()), text);
        return Result::Success;
    }
    Result getState(IBStream* stream) override
    {
        float level = gain.level;
        return stream->write(&level, sizeof level, nullptr);
    }
    Result setState(IBStream* stream) override
    {
        // Larger than a state, so that one which is too long shows by its size and is refused, not
        // cut to a length that fits.
        char bytes[64];
        int32_t size = 0;
        stream->read(bytes, sizeof bytes, &size);
        return gain.SetState(bytes, size) ? Result::Success : Result::False;
    }

private:
    void AddBuses(SpeakerArrangement arrangement)
    {
        addAudioBus(BusDirection::Input, u"Input", arrangement);
        addAudioBus(BusDirection::Output, u"Output", arrangement);
    }

    Gain gain;
};

} // namespace

// Hosts look up the entry points by name: extern "C" keeps the names plain, and the attribute
// exports them even when the library is built with hidden symbols.
#define EXPORTED extern "C" [[gnu::visibility("default")]]

EXPORTED Vst2::AEffect* VSTPluginMain(Vst2::HostCallback host)
{
    // A host that answers 0 when asked for its version gets no plug-in, and none is created.
    return host(nullptr, Vst2::HostOpcode::GetVersion, 0, 0, nullptr, 0) ? (new GainVst2(host))->getRecord()
                                                                         : nullptr;
}

EXPORTED IPluginFactory* GetPluginFactory()
{
    auto* const factory = new CPluginFactory(PFactoryInfo{});
    PClassInfo2 info{};
    // Hosts find the class again by this identifier, so it has to stay the same.
    info.cid = MakeIdentifier(0x54657374, 0x4761696E, 0, 0);
    info.cardinality = PClassInfo::kManyInstances;
    std::strcpy(info.category, "Audio Module Class");
    std::strcpy(info.name, kName);
    std::strcpy(info.subCategories, "Fx");
    // The cast goes by way of IAudioProcessor to pick one of the object's FUnknown bases; a direct
    // conversion would be ambiguous.
    factory->registerClass(
        info, [](void*) -> FUnknown* { return static_cast<IAudioProcessor*>(new GainVst3); }, nullptr);
    return factory;
}

EXPORTED bool ModuleEntry(void*) { return true; }
EXPORTED bool ModuleExit() { return true; }
