#pragma once

#include "host/Dice.h"
#include "host/EditorWindow.h"
#include "host/HostedPlugin.h"

#include <future>
#include <optional>

// An instance that plays random sound, automation and MIDI on a thread of its own while it is changed.
class StressedPlugin {
public:
    StressedPlugin(const std::filesystem::path& library, PluginInterface interface);

    // Plays for a moment in another format, once the last moment has ended. Failures of the sound are thrown
    // by the next call or by Finish.
    void Play(Dice& dice);
    void Finish();

    // Does what users and hosts do meanwhile. States wander between the instances.
    void Change(Dice& dice, std::vector<std::vector<char>>& states);
    void UseEditor(Dice& dice); // opens, resizes, clicks, types and closes

private:
    struct Format {
        double sampleRate;
        int maxFrames;
        int channelCount;
    };

    void Start(Format& format);
    void PlayMoment(Dice dice, const Format& format);
    void PlayBlock(Dice& dice, int frameCount, int channelCount);
    void LoadState(Dice& dice, const std::vector<char>& state);

    std::unique_ptr<HostedPlugin> plugin;
    int parameterCount;
    std::optional<EditorWindow> window;

    // Of the audio thread
    int64_t songPosition = 0;
    double tempo = 120;
    bool isPlaying = true;

    std::future<void> moment; // ends before the plug-in goes
};
