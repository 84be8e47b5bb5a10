/*
 * Declares what a host and an audio processor pass each other for a block of sound: the set-up,
 * the buffers, the events, the parameter changes and the transport. ProcessData ties these
 * together for process, with the set-up given beforehand through setupProcessing. Both sides read
 * the same memory, so field order, field widths and the order of the virtual functions are fixed,
 * and the size checks catch a layout whose size has changed.
 */
#pragma once

#include "vst3/FUnknown.h"
#include "vst3/IComponent.h"

namespace Steinberg::Vst {

// One bit for each speaker.
using SpeakerArrangement = uint64_t;
constexpr SpeakerArrangement kStereo = 0x3;
// Left, right, centre, both surrounds, centre surround and both sides.
constexpr SpeakerArrangement kEightChannels = 0x737;

// What getTailSamples answers for a tail that never ends.
constexpr uint32_t kInfiniteTail = 0xFFFFFFFF;

enum class SampleSize : int32_t { Bits32, Bits64 };

enum class ProcessMode : int32_t { Realtime, Prefetch, Offline };

struct ProcessSetup {
    ProcessMode processMode;
    SampleSize sampleSize;
    // The upper bound for sampleCount in the blocks that follow.
    int32_t maxBlockSize;
    double sampleRate;
};
static_assert(sizeof(ProcessSetup) == 24);

struct AudioBusBuffers {
    int32_t channelCount;
    uint64_t silenceFlags;
    float** channels;
};
static_assert(sizeof(AudioBusBuffers) == 24);

struct ProcessContext {
    // The Valid bits tell which fields below may be read: 1026 is 1024 + 2, so the transport plays
    // and the tempo counts, but barPosition doesn't.
    enum State : uint32_t {
        Playing = 2,
        CycleActive = 4,
        ProjectTimeMusicValid = 512,
        TempoValid = 1024,
        BarPositionValid = 2048,
        TimeSignatureValid = 8192,
    };

    uint32_t state;
    double sampleRate;
    // Holds the room that puts projectTimeMusic at byte 40.
    int64_t unusedTimes[3];
    double projectTimeMusic;
    double barPosition;
    double cycleStart;
    double cycleEnd;
    double tempo;
    int32_t timeSignatureNumerator;
    int32_t timeSignatureDenominator;
    char unused[24];
};
static_assert(sizeof(ProcessContext) == 112);

struct NoteOnEvent {
    int16_t channel;
    int16_t pitch;
    float tuning;
    float velocity;
    int32_t length;
    int32_t noteId;
};

// Not laid out like NoteOnEvent: velocity is at byte 4 here and at byte 8 there, so the event's
// type must be checked before the union is read.
struct NoteOffEvent {
    int16_t channel;
    int16_t pitch;
    float velocity;
    int32_t noteId;
    float tuning;
};

struct DataEvent {
    uint32_t size;
    uint32_t type;
    // Copying the event copies this pointer, not the bytes.
    const uint8_t* bytes;
};

struct Event {
    enum Type : uint16_t { NoteOn, NoteOff, Data };

    int32_t busIndex;
    int32_t sampleOffset;
    double musicalPosition;
    uint16_t flags;
    uint16_t type;
    // The largest member has 20 bytes, rounded up to 24 for the alignment of the pointer in
    // DataEvent; with the 24 bytes before the union that gives 48.
    union {
        NoteOnEvent noteOn;
        NoteOffEvent noteOff;
        DataEvent data;
    };
};
static_assert(sizeof(Event) == 48);

class IEventList : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0x3A2C4214, 0x346349FE, 0xB2C4F397, 0xB9695A44);

    virtual int32_t getEventCount() = 0;
    virtual Result getEvent(int32_t index, Event& event) = 0;
    virtual Result addEvent(Event& event) = 0;
};

// The points of one parameter's automation inside a block.
class IParamValueQueue : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0x01263A18, 0xED074F6F, 0x98C9D356, 0x4686F9BA);

    virtual uint32_t getParameterId() = 0;
    virtual int32_t getPointCount() = 0;
    virtual Result getPoint(int32_t index, int32_t& sampleOffset, double& value) = 0;
    virtual Result addPoint(int32_t sampleOffset, double value, int32_t& index) = 0;
};

class IParameterChanges : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0xA4779663, 0x0BB64A56, 0xB44384A8, 0x466FEB9D);

    virtual int32_t getParameterCount() = 0;
    virtual IParamValueQueue* getParameterData(int32_t index) = 0;
    virtual IParamValueQueue* addParameterData(const uint32_t& id, int32_t& index) = 0;
};

// One block of sound with all that happens in it. Any pointer may be null.
struct ProcessData {
    ProcessMode processMode;
    SampleSize sampleSize;
    // Can be 0 when a host sends parameter changes without sound.
    int32_t sampleCount;
    int32_t inputCount;
    int32_t outputCount;
    AudioBusBuffers* inputs;
    AudioBusBuffers* outputs;
    IParameterChanges* inputParameterChanges;
    IParameterChanges* outputParameterChanges;
    IEventList* inputEvents;
    IEventList* outputEvents;
    ProcessContext* processContext;
};
// Five fields of 4 bytes, 4 of padding and seven pointers of 8 bytes: 20 + 4 + 56. The check fails
// where pointers have 4 bytes.
static_assert(sizeof(ProcessData) == 80);

class IAudioProcessor : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0x42043F99, 0xB7DA453C, 0xA569E79D, 0x9AAEC33D);

    virtual Result setBusArrangements(
        SpeakerArrangement* inputs, int32_t inputCount, SpeakerArrangement* outputs, int32_t outputCount) = 0;
    virtual Result getBusArrangement(
        BusDirection direction, int32_t index, SpeakerArrangement& arrangement) = 0;
    virtual Result canProcessSampleSize(SampleSize size) = 0;
    virtual uint32_t getLatencySamples() = 0;
    virtual Result setupProcessing(ProcessSetup& setup) = 0;
    virtual Result setProcessing(uint8_t state) = 0;
    virtual Result process(ProcessData& data) = 0;
    virtual uint32_t getTailSamples() = 0;
};

} // namespace Steinberg::Vst
