#pragma once

#include "host/HostedPlugin.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

// What a run of the host was asked for. Times are in seconds.
struct HostOptions {
    struct Note {
        int key;
        double start = 0;
        double length = 1;
        int velocity = 100;
    };
    struct Setting {
        std::string parameter; // its name or its number
        double value;
        double start = 0;
    };

    // Throws std::runtime_error for what it does not understand.
    static HostOptions Read(const std::vector<std::string>& arguments);
    static std::string GetHelp();

    bool wantsHelp = false;
    bool listsParameters = false;
    bool showsEditor = false;
    std::optional<PluginInterface> interface;
    std::vector<int> blockSizes = {512}; // taken in turn
    int sampleRate = 0; // 0 is that of the input
    std::vector<Note> notes;
    std::vector<Setting> settings;
    std::vector<std::filesystem::path> loadedStates;
    std::filesystem::path savedState;

    // A stress test in place of playing, for so many rounds or so long.
    int stressRounds = 0;
    double stressSeconds = 0;
    std::optional<uint32_t> seed;

    std::filesystem::path library;
    std::filesystem::path input;
    std::filesystem::path output;
};
