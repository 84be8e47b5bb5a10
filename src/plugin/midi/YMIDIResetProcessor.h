#pragma once

#include "dsp/followers/YMIDITriggerSettings.h"
#include "plugin/midi/YMIDIProcessor.h"

// Starts its owner anew on the notes that the settings name.
class YMIDIResetProcessor : public YMIDIProcessorBase {
public:
    void ProcessNote(const YMIDINoteEvent& event) override;
    virtual void Reset() = 0;

    YMIDITriggerSettings settings;

protected:
    ~YMIDIResetProcessor() = default;

private:
    bool IsTrigger(const YMIDINoteEvent& event) const;
};
