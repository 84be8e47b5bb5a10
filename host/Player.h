#pragma once

#include "host/HostOptions.h"
#include "host/HostedPlugin.h"

#include <atomic>
#include <map>
#include <stop_token>

#include <sndfile.hh>

// Plays the input file through a plug-in into the output file. The output is as long as the input and in time
// with it, whatever the plug-in's latency.
class Player {
public:
    // Sets the parameters that have their value from the start, and makes the plug-in ready.
    Player(HostedPlugin& plugin, const HostOptions& options);

    // To be called on the audio thread.
    void Play();
    void Repeat(const std::stop_token&
            stop); // the input, or silence, in real time; the output is as late as it comes
    int GetPercentPlayed() const { return percentPlayed; }

private:
    void OpenInput(const HostOptions& options);
    void OpenOutput(const HostOptions& options);
    void PlaceNotes(const std::vector<HostOptions::Note>& options);
    void PlaceChanges(const std::vector<HostOptions::Setting>& settings);
    void StartPlugin();
    void ProcessBlock(int64_t position, int frameCount);
    void WriteOutput(int64_t firstFrame, int64_t endFrame); // of the last block

    HostedPlugin& plugin;
    SndfileHandle input;
    SndfileHandle output;
    int channelCount = 2;
    int sampleRate = 44100;
    std::vector<int> blockSizes;

    // By the frame of the song.
    std::multimap<int64_t, ParameterChange> changes;
    std::multimap<int64_t, MidiEvent> notes;

    std::vector<float> interleaved;
    std::vector<float> samples;
    std::vector<float*> channels;
    std::atomic<int> percentPlayed = 0;
};
