#pragma once

#include "vst2/AEffEditor.h"
#include "vst2/AEffect.h"

#include <memory>

namespace Vst2 {

// Base of a VST 2 effect: fills the record that the host calls through, and turns the host's opcodes into
// virtual operations and the effect's wishes into calls of the host. The host's closing deletes the effect.
class AudioEffectX {
public:
    AudioEffectX(HostCallback host, int32_t programCount, int32_t parameterCount);
    virtual ~AudioEffectX();
    AudioEffectX(const AudioEffectX&) = delete;
    AudioEffectX& operator=(const AudioEffectX&) = delete;

    // What the host gets.
    AEffect* getRecord() { return &record; }
    AEffEditor* getEditor() { return editor.get(); }

    virtual void open() { }
    virtual void close() { }
    virtual void suspend() { }
    virtual void resume() { }
    virtual void setSampleRate(float rate) { sampleRate = rate; }
    virtual void setBlockSize(int32_t frames) { blockSize = frames; }

    // process adds to what the outputs hold, processReplacing overwrites it.
    virtual void process(float** /*inputs*/, float** /*outputs*/, int32_t /*frames*/) { }
    virtual void processReplacing(float** /*inputs*/, float** /*outputs*/, int32_t /*frames*/) { }
    virtual int32_t processEvents(VstEvents* /*events*/) { return 0; }

    virtual void setParameter(int32_t /*index*/, float /*value*/) { }
    virtual float getParameter(int32_t /*index*/) { return 0; }
    virtual void getParameterLabel(int32_t /*index*/, char* label) { *label = 0; }
    virtual void getParameterDisplay(int32_t /*index*/, char* text) { *text = 0; }
    virtual void getParameterName(int32_t /*index*/, char* name) { *name = 0; }
    virtual int32_t getAutomationState() { return 0; }

    // The answer is the size in bytes. The bytes stay the effect's own, until its next getChunk.
    virtual int32_t getChunk(void** /*data*/, bool /*isPreset*/) { return 0; }
    virtual int32_t setChunk(void* /*data*/, int32_t /*byteSize*/, bool /*isPreset*/) { return 0; }

    virtual bool getInputProperties(int32_t /*index*/, VstPinProperties* /*properties*/) { return false; }
    virtual bool getOutputProperties(int32_t /*index*/, VstPinProperties* /*properties*/) { return false; }
    virtual bool setSpeakerArrangement(VstSpeakerArrangement* /*input*/, VstSpeakerArrangement* /*output*/)
    {
        return false;
    }
    virtual bool getSpeakerArrangement(VstSpeakerArrangement** /*input*/, VstSpeakerArrangement** /*output*/)
    {
        return false;
    }

    virtual bool getEffectName(char* /*name*/) { return false; }
    virtual bool getVendorString(char* /*text*/) { return false; }
    virtual bool getProductString(char* /*text*/) { return false; }
    virtual int32_t getVendorVersion() { return 0; }
    // 1 for yes, -1 for no, 0 for a text that the effect does not know.
    virtual int32_t canDo(const char* /*text*/) { return 0; }

protected:
    void setNumInputs(int32_t count) { record.inputCount = count; }
    void setNumOutputs(int32_t count) { record.outputCount = count; }
    void setUniqueID(int32_t id) { record.uniqueID = id; }
    void setInitialDelay(int32_t frames) { record.initialDelay = frames; }
    void programsAreChunks(bool state = true) { setFlag(AEffect::ProgramsAreChunks, state); }
    void isSynth(bool state = true) { setFlag(AEffect::IsSynth, state); }
    void setEditor(std::unique_ptr<AEffEditor> newEditor);

    // Calls of the host. All answer 0 when the effect was made without one.
    int32_t getHostVersion();
    void wantEvents();
    // Valid until the next call; null when the host keeps no time.
    VstTimeInfo* getTimeInfo(int32_t requestedFlags);
    bool sendEvents(VstEvents* events);
    bool isRenderingOffline();
    // Sets the parameter as a host would, then reports it to the host.
    void setParameterAutomated(int32_t index, float value);
    void beginEdit(int32_t index);
    void endEdit(int32_t index);
    bool ioChanged();
    bool sizeWindow(int32_t width, int32_t height);
    bool updateDisplay(); // something else than a parameter has changed

    float sampleRate = 44100;
    int32_t blockSize = 1024;

private:
    void setFlag(AEffect::Flags flag, bool state);
    intptr_t callHost(
        HostOpcode opcode, int32_t index = 0, intptr_t value = 0, void* pointer = nullptr, float option = 0);

    AEffect record{};
    HostCallback host;
    std::unique_ptr<AEffEditor> editor;
};

} // namespace Vst2
