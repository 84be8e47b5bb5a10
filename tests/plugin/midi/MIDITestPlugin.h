/*
 * A plug-in for tests that keeps incoming notes and controllers in public vectors and counts calls
 * of UpdateEditor.
 */
#pragma once

#include "tests/plugin/TestPlugin.h"

// Notes what it hears and answers each note with one an octave higher.
class MIDITestPlugin : public TestPlugin {
public:
    explicit MIDITestPlugin(Make make = {})
        : TestPlugin(WithMIDI(make))
    {
    }

    void ProcessNote(const YMIDINoteEvent& event) override
    {
        notes.push_back(event);
        GenerateNoteEvent(event.offset, event.channel, event.note + 12, event.velocity, event.on);
    }
    bool ProcessMIDIController(
        int32_t offset, double time, uint8_t channel, uint8_t controller, double value) override
    {
        controllers.emplace_back(controller, value);
        // The base still handles the controller, but its answer is dropped: this plug-in reports
        // each controller as used.
        TestPlugin::ProcessMIDIController(offset, time, channel, controller, value);
        return true;
    }
    void UpdateEditor() override { ++editorUpdates; }

    std::vector<YMIDINoteEvent> notes;
    std::vector<std::pair<int, double>> controllers;
    int32_t editorUpdates = 0;

private:
    // Runs before the base is built, so MIDI is on in both directions whatever the caller asked
    // for.
    static Make WithMIDI(Make make)
    {
        make.receivesMIDI = make.sendsMIDI = true;
        return make;
    }
};
