/*
 * Connects the function pointers of the host's record with the virtual methods of a C++ effect, in
 * both directions. The constructor puts free functions and the effect's own address into the
 * record, and each call from the host brings the record back, whose object field leads to the
 * effect. Dispatch turns opcodes into virtual calls and leaves those it has no case for to the
 * editor, if there is one. In the other direction, the effect's requests all pass through
 * callHost. Close from the host deletes the effect, so it has to be created with new.
 */
#include "vst2/AudioEffectX.h"

#include <utility>

namespace Vst2 {
namespace {

// The constructor stored the pointer as an AudioEffectX*, so casting back to exactly that type is
// valid for any derived effect.
AudioEffectX& ObjectOf(AEffect* effect) { return *static_cast<AudioEffectX*>(effect->object); }

intptr_t DispatchToEditor(
    AEffEditor& editor, EffectOpcode opcode, int32_t index, intptr_t value, void* pointer, float option)
{
    // The key opcodes spread a key over three arguments: index holds the character, value the
    // virtual key and option, a float, the modifiers.
    const VstKeyCode key{index, static_cast<uint8_t>(value), static_cast<uint8_t>(option)};
    switch (opcode) {
    case EffectOpcode::GetEditorRect: return editor.getRect(static_cast<ERect**>(pointer));
    case EffectOpcode::OpenEditor: return editor.open(pointer);
    case EffectOpcode::CloseEditor: editor.close(); return 0;
    case EffectOpcode::IdleEditor: editor.idle(); return 0;
    case EffectOpcode::KeyDown: return editor.onKeyDown(key);
    case EffectOpcode::KeyUp: return editor.onKeyUp(key);
    default: return 0;
    }
}

intptr_t Dispatch(
    AEffect* record, EffectOpcode opcode, int32_t index, intptr_t value, void* pointer, float option)
{
    AudioEffectX& effect = ObjectOf(record);
    char* const text = static_cast<char*>(pointer);
    switch (opcode) {
    case EffectOpcode::Open: effect.open(); return 0;
    case EffectOpcode::Close:
        effect.close();
        // The record is a member of the effect, so the host's pointer to it dies here too and no
        // call may follow. close() has to run first, while the derived object is still whole.
        delete &effect;
        return 1;
    case EffectOpcode::SetSampleRate: effect.setSampleRate(option); return 0;
    case EffectOpcode::SetBlockSize: effect.setBlockSize(static_cast<int32_t>(value)); return 0;
    case EffectOpcode::SetRunning: value ? effect.resume() : effect.suspend(); return 0;
    case EffectOpcode::ProcessEvents: return effect.processEvents(static_cast<VstEvents*>(pointer));

    // Writes just the terminator, so the host reads an empty name instead of what its buffer held
    // before.
    case EffectOpcode::GetProgramName: *text = 0; return 0;
    case EffectOpcode::GetParameterLabel: effect.getParameterLabel(index, text); return 0;
    case EffectOpcode::GetParameterDisplay: effect.getParameterDisplay(index, text); return 0;
    case EffectOpcode::GetParameterName: effect.getParameterName(index, text); return 0;
    case EffectOpcode::CanBeAutomated: return 1;
    case EffectOpcode::GetChunk: return effect.getChunk(static_cast<void**>(pointer), index != 0);
    case EffectOpcode::SetChunk: return effect.setChunk(pointer, static_cast<int32_t>(value), index != 0);

    case EffectOpcode::GetInputProperties:
        return effect.getInputProperties(index, static_cast<VstPinProperties*>(pointer));
    case EffectOpcode::GetOutputProperties:
        return effect.getOutputProperties(index, static_cast<VstPinProperties*>(pointer));
    // One call has to carry two pointers, so the input arrangement arrives as an integer in value
    // and the output arrangement in pointer.
    case EffectOpcode::SetSpeakerArrangement:
        return effect.setSpeakerArrangement(
            reinterpret_cast<VstSpeakerArrangement*>(value), static_cast<VstSpeakerArrangement*>(pointer));
    case EffectOpcode::GetSpeakerArrangement:
        return effect.getSpeakerArrangement(
            reinterpret_cast<VstSpeakerArrangement**>(value), static_cast<VstSpeakerArrangement**>(pointer));

    case EffectOpcode::GetEffectName: return effect.getEffectName(text);
    case EffectOpcode::GetVendorName: return effect.getVendorString(text);
    case EffectOpcode::GetProductName: return effect.getProductString(text);
    case EffectOpcode::GetVendorVersion: return effect.getVendorVersion();
    case EffectOpcode::CanDo: return effect.canDo(text);
    case EffectOpcode::GetInterfaceVersion: return 2400;

    default:
        AEffEditor* const editor = effect.getEditor();
        return editor ? DispatchToEditor(*editor, opcode, index, value, pointer, option) : 0;
    }
}

void Process(AEffect* effect, float** inputs, float** outputs, int32_t frames)
{
    ObjectOf(effect).process(inputs, outputs, frames);
}

void ProcessReplacing(AEffect* effect, float** inputs, float** outputs, int32_t frames)
{
    ObjectOf(effect).processReplacing(inputs, outputs, frames);
}

void SetParameter(AEffect* effect, int32_t index, float value)
{
    ObjectOf(effect).setParameter(index, value);
}

float GetParameter(AEffect* effect, int32_t index) { return ObjectOf(effect).getParameter(index); }

} // namespace

// The record starts zeroed, so fields not set here, such as uniqueID and initialDelay, stay 0
// until a setter changes them. One input and two outputs are defaults that a derived effect can
// replace.
AudioEffectX::AudioEffectX(HostCallback host, int32_t programCount, int32_t parameterCount)
    : host(host)
{
    record.magic = AEffect::kMagic;
    record.dispatcher = Dispatch;
    record.process = Process;
    record.setParameter = SetParameter;
    record.getParameter = GetParameter;
    record.programCount = programCount;
    record.parameterCount = parameterCount;
    record.inputCount = 1;
    record.outputCount = 2;
    record.flags = AEffect::CanReplace;
    record.ioRatio = 1;
    record.object = this;
    record.version = 1;
    record.processReplacing = ProcessReplacing;
}

AudioEffectX::~AudioEffectX() = default;

// The flag follows the pointer: passing null destroys the current editor and also withdraws
// HasEditor.
void AudioEffectX::setEditor(std::unique_ptr<AEffEditor> newEditor)
{
    editor = std::move(newEditor);
    setFlag(AEffect::HasEditor, editor != nullptr);
}

int32_t AudioEffectX::getHostVersion() { return static_cast<int32_t>(callHost(HostOpcode::GetVersion)); }

void AudioEffectX::wantEvents() { callHost(HostOpcode::WantEvents, 0, 1); }

VstTimeInfo* AudioEffectX::getTimeInfo(int32_t requestedFlags)
{
    return reinterpret_cast<VstTimeInfo*>(callHost(HostOpcode::GetTime, 0, requestedFlags));
}

bool AudioEffectX::sendEvents(VstEvents* events)
{
    return callHost(HostOpcode::ProcessEvents, 0, 0, events) != 0;
}

bool AudioEffectX::isRenderingOffline()
{
    return callHost(HostOpcode::GetProcessLevel) == kOfflineProcessLevel;
}

void AudioEffectX::setParameterAutomated(int32_t index, float value)
{
    // Comes before the report, so that a host that calls getParameter during the notification can
    // already get the new value.
    setParameter(index, value);
    callHost(HostOpcode::Automated, index, 0, nullptr, value);
}

void AudioEffectX::beginEdit(int32_t index) { callHost(HostOpcode::BeginEdit, index); }

void AudioEffectX::endEdit(int32_t index) { callHost(HostOpcode::EndEdit, index); }

bool AudioEffectX::ioChanged() { return callHost(HostOpcode::IOChanged) != 0; }

bool AudioEffectX::sizeWindow(int32_t width, int32_t height)
{
    return callHost(HostOpcode::SizeWindow, width, height) != 0;
}

bool AudioEffectX::updateDisplay() { return callHost(HostOpcode::UpdateDisplay) != 0; }

void AudioEffectX::setFlag(AEffect::Flags flag, bool state)
{
    // With flags at 16 (CanReplace), setting HasEditor gives 17 and clearing it gives 16 again;
    // the other bits are kept.
    record.flags = state ? record.flags | flag : record.flags & ~flag;
}

intptr_t AudioEffectX::callHost(HostOpcode opcode, int32_t index, intptr_t value, void* pointer, float option)
{
    return host ? host(&record, opcode, index, value, pointer, option) : 0;
}

} // namespace Vst2
