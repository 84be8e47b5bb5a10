#pragma once

#include <cstddef>
#include <cstdint>

// The records and functions through which a VST 2 host and an effect see each other. Their layout is fixed.
namespace Vst2 {

struct AEffect;

// What a host asks of an effect. The arguments of each stand where AudioEffectX reads them.
enum class EffectOpcode : int32_t {
    Open = 0,
    Close = 1,
    GetProgramName = 5,
    GetParameterLabel = 6,
    GetParameterDisplay = 7,
    GetParameterName = 8,
    SetSampleRate = 10,
    SetBlockSize = 11,
    SetRunning = 12,
    GetEditorRect = 13,
    OpenEditor = 14,
    CloseEditor = 15,
    IdleEditor = 19,
    GetChunk = 23,
    SetChunk = 24,
    ProcessEvents = 25,
    CanBeAutomated = 26,
    GetInputProperties = 33,
    GetOutputProperties = 34,
    SetSpeakerArrangement = 42,
    GetEffectName = 45,
    GetVendorName = 47,
    GetProductName = 48,
    GetVendorVersion = 49,
    CanDo = 51,
    GetInterfaceVersion = 58,
    KeyDown = 59,
    KeyUp = 60,
    GetSpeakerArrangement = 69,
};

// What an effect asks of its host.
enum class HostOpcode : int32_t {
    Automated = 0,
    GetVersion = 1,
    WantEvents = 6,
    GetTime = 7,
    ProcessEvents = 8,
    IOChanged = 13,
    SizeWindow = 15,
    GetProcessLevel = 23,
    UpdateDisplay = 42,
    BeginEdit = 43,
    EndEdit = 44,
};

// What the host answers when it is asked for its process level while an export waits for the sound.
constexpr intptr_t kOfflineProcessLevel = 4;

using EffectDispatcher = intptr_t (*)(
    AEffect* effect, EffectOpcode opcode, int32_t index, intptr_t value, void* pointer, float option);
using HostCallback = intptr_t (*)(
    AEffect* effect, HostOpcode opcode, int32_t index, intptr_t value, void* pointer, float option);
using ProcessFunction = void (*)(AEffect* effect, float** inputs, float** outputs, int32_t frames);
using SetParameterFunction = void (*)(AEffect* effect, int32_t index, float value);
using GetParameterFunction = float (*)(AEffect* effect, int32_t index);

struct AEffect {
    static constexpr int32_t kMagic = 0x56737450;
    enum Flags : int32_t { HasEditor = 1, CanReplace = 16, ProgramsAreChunks = 32, IsSynth = 256 };

    int32_t magic;
    EffectDispatcher dispatcher;
    ProcessFunction process;
    SetParameterFunction setParameter;
    GetParameterFunction getParameter;
    int32_t programCount;
    int32_t parameterCount;
    int32_t inputCount;
    int32_t outputCount;
    int32_t flags;
    intptr_t reserved[2];
    int32_t initialDelay;
    int32_t unused[2];
    float ioRatio;
    void* object;
    void* user;
    int32_t uniqueID;
    int32_t version;
    ProcessFunction processReplacing;
    void* unusedFunction;
    char unusedEnd[56];
};
static_assert(sizeof(AEffect) == 192 && offsetof(AEffect, initialDelay) == 80
    && offsetof(AEffect, object) == 96 && offsetof(AEffect, processReplacing) == 120);

struct VstTimeInfo {
    enum Flags : int32_t {
        TransportChanged = 1,
        TransportPlaying = 2,
        CycleActive = 4,
        AutomationWriting = 64,
        AutomationReading = 128,
        PpqPositionValid = 512,
        TempoValid = 1024,
        BarsValid = 2048,
        CyclePositionValid = 4096,
        TimeSignatureValid = 8192,
    };

    double samplePosition;
    double sampleRate;
    double nanoSeconds;
    double ppqPosition;
    double tempo;
    double barStartPosition;
    double cycleStartPosition;
    double cycleEndPosition;
    int32_t timeSignatureNumerator;
    int32_t timeSignatureDenominator;
    int32_t smpteOffset;
    int32_t smpteFrameRate;
    int32_t samplesToNextClock;
    int32_t flags;
};
static_assert(sizeof(VstTimeInfo) == 88);

struct VstMidiEvent {
    static constexpr int32_t kMidiType = 1;

    int32_t type;
    int32_t byteSize;
    int32_t deltaFrames;
    int32_t flags;
    int32_t noteLength;
    int32_t noteOffset;
    uint8_t midiData[4];
    int8_t detune;
    uint8_t noteOffVelocity;
    uint8_t reserved[2];
};
static_assert(sizeof(VstMidiEvent) == 32);

// The host allocates as many event pointers as it counts. Events of other types share the first four fields
// only.
struct VstEvents {
    int32_t count;
    intptr_t reserved;
    VstMidiEvent* events[1];
};
static_assert(offsetof(VstEvents, events) == 16);

struct VstPinProperties {
    enum Flags : int32_t { IsActive = 1, IsStereo = 2, UseSpeaker = 4 };

    char label[64];
    int32_t flags;
    int32_t arrangementType;
    char shortLabel[8];
    char unused[48];
};
static_assert(sizeof(VstPinProperties) == 128);

// The start of the host's record. A description of each speaker follows, which nobody here reads.
struct VstSpeakerArrangement {
    enum Type : int32_t { Mono = 0, Stereo = 1, Music80 = 25 };

    int32_t type;
    int32_t channelCount;
};

struct ERect {
    int16_t top;
    int16_t left;
    int16_t bottom;
    int16_t right;
};
static_assert(sizeof(ERect) == 8);

struct VstKeyCode {
    int32_t character;
    uint8_t virtualKey;
    uint8_t modifiers;
};
static_assert(sizeof(VstKeyCode) == 8);

} // namespace Vst2
