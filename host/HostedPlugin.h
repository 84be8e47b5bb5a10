#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

enum class PluginInterface { VST2, VST3 };

// A parameter as hosts show it. The value runs from 0 to 1.
struct HostedParameter {
    std::string name;
    double value;
    std::string text;
};

struct ParameterChange {
    int parameter; // its place among GetParameters
    double value;
};

struct MidiEvent {
    static MidiEvent MakeNote(int key, int velocity); // velocity 0 ends the note

    int frame; // inside the block
    std::array<uint8_t, 3> bytes;
};

struct EditorSize {
    int width = 0;
    int height = 0;

    bool operator==(const EditorSize&) const = default;
};
using EditorResize = std::function<void(EditorSize)>;

// One block of sound with all that happens in it.
struct HostBlock {
    int frameCount = 0;
    // A pointer for each channel that Start was told. Inputs may be the outputs too; null is a channel, or
    // all of them, that the host leaves out.
    float** inputs = nullptr;
    float** outputs = nullptr;
    int64_t songPosition = 0; // in frames
    std::span<const ParameterChange> changes;
    std::span<const MidiEvent> midi;
    double tempo = 120;
    bool isPlaying = true; // the song; effects sound in any case
};

// A plug-in as its host sees it, whichever interface it speaks. Process may run on a thread of its own, but
// for Start and Stop; all else stays on one thread. Failures are thrown as std::runtime_error, with a
// sentence for the user.
class HostedPlugin {
public:
    // Opens a library (.so) or a bundle that holds one (.vst3).
    static std::unique_ptr<HostedPlugin> Open(const std::filesystem::path& path, PluginInterface interface);

    HostedPlugin() = default;
    HostedPlugin(const HostedPlugin&) = delete;
    HostedPlugin& operator=(const HostedPlugin&) = delete;
    virtual ~HostedPlugin() = default;

    virtual std::string GetName() = 0;
    virtual std::vector<HostedParameter> GetParameters() = 0;
    // As a user does in the host's window. What a block brings along is automation.
    virtual void SetParameter(const ParameterChange& change) = 0;

    // Both interfaces load what either has saved.
    virtual std::vector<char> SaveState() = 0;
    virtual void LoadState(std::vector<char> state) = 0;

    // Makes the plug-in ready for blocks of up to `maxFrames`, afresh when it runs already.
    virtual void Start(double sampleRate, int maxFrames, int channelCount) = 0;
    virtual int GetLatency() = 0;
    virtual void Process(const HostBlock& block) = 0;
    bool isOffline = false; // blocks come as fast as they can be played, as in an export
    virtual void Stop() = 0;

    // The editor, inside an X window of the host, which is to follow when it asks for another size. False
    // when there is none. One that is still open goes with the plug-in.
    virtual bool OpenEditor(uint32_t parentWindow, const EditorResize& onResize) = 0;
    virtual EditorSize GetEditorSize() = 0;
    virtual bool ResizeEditor(EditorSize size) = 0; // false when the interface cannot tell it
    virtual void IdleEditor() = 0;
    virtual bool SendKey(char16_t character, int virtualKey) = 0; // down and up; whether the press was taken
    virtual void CloseEditor() = 0;

    // Hears of what the plug-in changes itself, on any thread. Set before the plug-in is used.
    std::function<void(const ParameterChange&)> onEdit;
    std::atomic<int> openGestures = 0; // moves of the user that the plug-in has begun and not ended

    // For all that a plug-in calls. Ends the program when that comes from the thread of its windows, which
    // real hosts do not survive.
    static void RefuseWindowThread();

protected:
    static std::runtime_error ChannelsRefused(int channelCount);

private:
    std::shared_ptr<void> library; // closed after the plug-in's own objects are gone
};
