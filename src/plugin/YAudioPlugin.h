#pragma once

#include "core/containers/BucketTable.h"
#include "core/containers/YList.h"
#include "core/threads/YBlockLock.h"
#include "io/YConfiguredPlugin.h"
#include "io/xml/YXMLItem.h"
#include "plugin/frame/YChannelLayout.h"
#include "plugin/frame/YProcessingSettings.h"
#include "plugin/midi/YInputEvents.h"
#include "plugin/parameters/YAudioPluginAutomation.h"

#include <climits>
#include <optional>
#include <thread>

class YAudioPluginAdapter;
class YEditorLink;
class YHostMessenger;
class YProcessingFrame;
struct YHostBlock;

enum class YOutputMode { Replace, Add };

// How far a block may reach before the plug-in is called again.
struct YBlockLimits {
    int32_t most = INT_MAX;
    int32_t whileRamping = 256; // while parameters move to new values
};

// One instance of the plug-in: what a host adapter drives on the one side, and what an effect fills in on the
// other. Between the two stands the processing frame, which takes care of channels, bypass, upsampling, gain
// compensation and parameter ramps.
class YAudioPlugin : public YAudioPluginAutomation<YMIDIProcessor>, public YConfiguredPlugin {
public:
    class AutomationAdapter;

    YAudioPlugin();
    YAudioPlugin(const YAudioPlugin&) = delete;
    YAudioPlugin& operator=(const YAudioPlugin&) = delete;
    virtual ~YAudioPlugin() noexcept(false); // as that of YObject, from which plug-ins derive as well

    // ---- Locks, taken in this order (PluginLocks.cpp). All are re-entrant.

    YLock frameLock; // the audio thread only tries it: a block that finds it busy is dropped
    YLock editorLock; // the editor comes and goes under it, and settings are saved and replaced
    YBlockLock pluginMutex; // held through every block; effects and modulators use it as theirs

    // Holds `frameLock`. What UpdateLatency and SendAllAutomation have to tell the host meanwhile waits until
    // the thread's outermost one has let go.
    class FrameGuard {
    public:
        enum class For {
            Change,
            ChangeByMIDI, // on the audio thread too, which must not tell the host of a new latency
            Block, // doesn't wait
        };
        FrameGuard(YAudioPlugin& plugin, For purpose);
        ~FrameGuard();

    private:
        YAudioPlugin& plugin;
        const For purpose;
        std::optional<YLockGuard> guard;
        const bool isOutermost;
    };

    // Keeps blocks, saves and the editor away while the plug-in changes as a whole.
    struct LockAll {
        explicit LockAll(YAudioPlugin& plugin, FrameGuard::For purpose = FrameGuard::For::Change);
        const FrameGuard frame;
        const YLockGuard editor, mutex;
    };

    // What the audio thread holds. Throws "Could not acquire mutex." when the plug-in is busy changing.
    struct LockForBlock {
        explicit LockForBlock(YAudioPlugin& plugin);
        const FrameGuard frame;
        const YLockGuard mutex;
    };

    // For short work that must cost no sound, such as saving: it goes before the next block, which waits.
    class LockBetweenBlocks {
    public:
        explicit LockBetweenBlocks(YAudioPlugin& plugin);

    private:
        const YLockGuard editor;
        std::optional<YLockGuard> mutex;
    };

    // ---- What a host learns first

    const YString& GetName() const { return name; }
    const YString& GetMakerName() const { return makerName; }
    YString GetCompactName() const override;
    bool ReceivesMIDI() const { return receivesMIDI; }
    bool SendsMIDI() const { return sendsMIDI; }

    const YChannelLayout& GetLayout() const { return layout; }
    void SetLayout(const YChannelLayout& newLayout) { layout = newLayout; } // InitProcessing has to follow

    // ---- What a host adapter sets up

    // When the parameters stand. The plug-in tells it everything through a messenger.
    void SetHostAdapter(YAudioPluginAdapter* adapter);
    YHostMessenger* GetHostAdapter() const { return hostAdapter; }

    // Returns the rate of the processing. InitProcessing has to follow.
    double SetHostSampleRate(double rate);
    double GetHostSampleRate() const { return hostSampleRate; }

    // How many channels of each group the host has, -1 when it doesn't tell. Initialises the processing when
    // that changes anything.
    void SetHostChannelsPerGroup(int32_t inputs, int32_t outputs);

    // Prepares for all that was set, and forgets the sound so far. Any thread but the audio thread.
    virtual void InitProcessing();

    // The same, when the host begins to play: the ends of the notes before are lost, and that of the pedal.
    void Activate();

    // Gives the filters and delays around the effect their new lengths. The effect stays as it is, and so do
    // the channels that it was prepared for, whatever was set since.
    void FitToLatency();

    // Whether the calling thread keeps blocks away. It must not call the host then.
    bool HoldsFrameGuard() const { return frameHolder == std::this_thread::get_id(); }

    // In samples of the host
    int32_t ComputeLatency() const;
    int32_t GetHostTailSize() const; // negative: without end

    // ---- What a host adapter does for each block: the time in `hostTime` (of YMIDIProcessor) and
    // `playState`, but only when the plug-in wants it, then parameters, then events, then the sound

    bool UsesHostTime() const { return usesHostTime; }
    YPlayState playState;
    YSharedValue<bool> rendersOffline = false; // as in an export, where nothing is late

    // What the host plays takes effect where it lies in the next block, to within 64 samples.
    void AddInputEvent(const YInputEvent& event);

    // For calls in which the host wants no sound. Notes that begin and end in the same one are never heard.
    void PlayEventsWithoutSound();

    // Each group has kGroupStride places in the arrays, of which only those of its channels are read; null is
    // a channel that the host lacks. Inputs may be outputs too and are never written to otherwise. Throws
    // when the plug-in is busy changing; what replaces is silent from there on.
    void ProcessHostBlock(const float* const* inputs, float* const* outputs, int32_t count, YOutputMode mode);

    // ---- State

    // Loads or stores everything; false when that broke off. Derived classes add their part and call their
    // base last.
    bool Store(const YStoreContext& context) override;
    std::atomic<uint32_t> loadedStateCount = 0; // whole ones, not presets or slots
    bool LoadDefaultSettings(); // false when the user has stored none
    const YArray<const YXMLItem*>& GetFactoryPresets() const { return factoryPresets; }

    // ---- Processing

    YProcessingSettings settings;
    void SetUpsamplingFactor(int32_t factor);
    int32_t GetUpsamplingFactor() const { return upsamplingFactor; }

    // What makes the output as loud as the input, as the gain compensation found within the last seconds. It
    // then measures anew. 0 before it has measured anything.
    double TakeMeasuredGain();
    void MeasureGainAnew(); // after a change that the user wants to hear in it

    // Keeps the gain compensation from playing the new settings with the gain of those before. Comes with
    // the plug-in's locks held.
    void BeginNewSound();

    // Has the gain compensation make room for a factor that the output gain takes over from the next block
    // on, within YGainCompensationStage::kFadeSeconds. The same locks are held.
    void HandOverGain(double factor);

    // Makes the output gain of the effect stronger by a factor; false when it has none.
    virtual bool ApplyGainCorrection(double) { return false; }
    virtual bool HasCorrectableGain() const { return false; }

    // Lets the next block start with the parameters as they are, in place of leading them there.
    void RestartParameterRamps();

    // Tells the host when the latency is another one than it knows of.
    void UpdateLatency();

    // Channels per group: those that the current channel mode deals with, and those that the plug-in gets
    virtual int32_t GetInputChannelCount() const;
    virtual int32_t GetOutputChannelCount() const;
    virtual int32_t GetProcessingInputChannelCount() const;
    virtual int32_t GetProcessingOutputChannelCount() const;
    virtual int32_t GetInputGroupCount() const;
    virtual int32_t GetOutputGroupCount() const;
    YChannelMode GetChannelMode() const; // the one in force since InitProcessing

    // ---- Parameters by their host index. Nothing here throws: what fails gives a neutral value or an empty
    // text. Negative indices belong to no parameter, and NaN is no value.

    int32_t GetParameterCount() const override { return visibleParameterCount; }
    int32_t GetTotalParameterCount() const { return totalParameterCount; } // with those that hosts don't see

    void SetParameter(int32_t index, double value, YParameterChange change) override;
    void SetParameterIfChanged(int32_t index, double value, YParameterChange change) override;
    double GetParameter(int32_t index) const override;
    double GetLastingValue(int32_t index) const; // as AutomationAdapter has it
    YString GetParameterName(int32_t index) const override;
    YString GetParameterID(int32_t index) const override;
    YString GetParameterFullName(int32_t) const override { return {}; }
    YString GetParameterValueName(int32_t index) const override;
    YString GetParameterValueNameFrom01(int32_t index, double value) const override;
    double ParseParameterValueName(int32_t index, const YString& text) const override;
    YString GetParameterUnitsName(int32_t index) const override;
    bool CanInterpolate(int32_t) const override { return false; } // the frame asks the adapters
    void SetInterpolation(int32_t, bool) override { }
    YParameterType GetParameterType(int32_t index) const override;
    double GetParameterDefaultValue(int32_t index) const override; // that it had when it was added

    virtual bool IsParameterAvailable(int32_t) const { return true; }
    bool IsParameterRandomizable(int32_t index) const;

    // One whose identifier contains none of the texts; -1 when there is none.
    int32_t PickRandomParameter(const YStringList& excludedTexts) const;

    // By its identifier, -1 when there is none; the second one also knows those of earlier versions, guesses
    // when all else fails, and tells what the parameter is called now when it isn't the name asked for.
    int32_t FindParameterIndex(const YString& identifier);
    int32_t FindParameterIndexByLegacyName(const YString& identifier, YString* currentIdentifier = nullptr);

    // For changes that the plug-in makes itself, and for those that last only as long as a note
    virtual void OnParameterChange(int32_t index, double value);
    virtual void OnParameterPlayed(int32_t index, double value) { OnParameterChange(index, value); }
    void SendAllAutomation();

    // ---- Automation adapters, each of which answers for a run of parameters. Changes of the list belong
    // under `pluginMutex`; RebuildParameterIndex ends them.

    AutomationAdapter& AddAutomationAdapter(std::unique_ptr<AutomationAdapter> adapter);
    void AddAutomationAdapter(AutomationAdapter& adapter); // not owned: it outlives the list
    const YList<AutomationAdapter>& GetAutomationAdapters() const { return automationAdapters; }
    void RemoveTemporaryAutomationAdapters();
    void ClearAutomationAdapters(); // stops the updates too, which may need the locks: call it without
    void RebuildParameterIndex();
    YSharedValue<bool> sortsAdapters = true; // by their order keys, before it numbers them

    // Has the adapter's UpdateGUI called on the GUI thread soon, however often it is asked for.
    void RequestAutomationUpdate(AutomationAdapter& adapter);

    // Starts the thread behind these updates, which also notices when the latency changes on the way. A class
    // that starts it calls ClearAutomationAdapters in its destructor.
    void StartAutomationUpdates();
    void StopAutomationUpdates(); // waits for the thread, which may need the locks and the host

    // ---- MIDI that the plug-in makes

    void GenerateMIDIEvent(int32_t offset, const YMIDIMessage& message) override;

    // ---- Editor: there is none here. Plug-ins that have one override these; the host adapters ask.

    virtual YEditorLink* GetEditor() { return nullptr; }
    virtual void SetEditorVisible(bool /*visible*/) { }
    virtual void UpdateEditor() { } // shows everything anew, on the GUI thread
    virtual void ProcessUpdate() { } // several times a second while the editor is visible
    bool GetEditorSize(YEditorSize&) const override { return false; }
    YEditorMode GetDefaultEditorMode() const override { return YEditorMode::Sliders; }

protected:
    friend class YProcessingFrame;

    // ---- What the effect does. The frame calls this on the audio thread, in this order. Rates and counts
    // are those of the processing.

    virtual void PassTime(double /*seconds*/) { } // of each host block, also of a bypassed one

    // Once for each host block. The first one may initialise the processing, since nothing of the block is in
    // use yet.
    virtual void PrepareForProcessingOnce() { }
    virtual YBlockLimits BeginProcessing() { return {}; }

    // One pointer for each channel, kGroupStride places for each group. Inputs may be changed and are never
    // outputs; these hold silence. Called several times for a long block.
    virtual void Process(float* const* inputs, float* const* outputs, int32_t count) = 0;

    // Does to a channel that passes unprocessed what keeps it in line with the processed ones.
    virtual void ProcessBypassed(float* samples, int32_t count, int32_t channel);
    virtual void EndProcessing() { }

    virtual int32_t GetLatency() const { return 0; }
    virtual bool KnowsLatency() const { return true; } // else the sound may come some time later
    virtual int32_t GetTailSize() const { return -1; } // without end
    virtual double GetOutputClipLevel() const { return -1; } // none; only upsampled sound is clipped
    virtual void ResetMeters() { } // at the end of InitProcessing

    // ---- What the derived class fills in

    YString name;
    bool receivesMIDI = false;
    bool sendsMIDI = false;
    bool usesHostTime = true;

    double partShare = 1; // of what is left of the host's block, in the part that is played now

private:
    class AutomationUpdateRequestThread;

    // What the host has yet to hear of
    struct Untold {
        bool latency = false;
        bool parameters = false;
    };

    bool PlayEvents(int32_t last); // up to this place; whether FinishBlock has to follow
    void ProcessPart(YHostBlock& part);
    double GetQuartersPerSample() const;

    YLock& LetOthersGoFirst(); // answers `pluginMutex`
    int32_t CountChannelsInUse() const;
    template <typename Answer, typename Question>
    Answer AskAdapter(int32_t index, Answer neutral, const Question& question) const;
    AutomationAdapter* FindAutomationAdapter(int32_t index) const;
    void RemoveAutomationAdapters(bool temporaryOnly);
    void SortAutomationAdapters();
    void ReadFactoryPresets();

    std::atomic<std::thread::id> frameHolder;
    Untold untold; // under `frameLock`
    YLock nextTurnLock; // held by whoever waits for the end of a block

    YInputEvents inputEvents;
    YSharedValue<int32_t> partStart = 0; // in the host's block, of the part that the plug-in plays

    YString makerName = "Corvelle";
    YChannelLayout layout;
    std::unique_ptr<YHostMessenger> messenger;
    std::atomic<YHostMessenger*> hostAdapter = nullptr; // the update thread may run before there is one
    YSharedValue<double> hostSampleRate = 44100;
    YSharedValue<int32_t> hostInputsPerGroup = -1;
    YSharedValue<int32_t> hostOutputsPerGroup = -1;
    YSharedValue<int32_t> upsamplingFactor = 1;
    std::atomic<int32_t> requestedUpsamplingFactor = 1; // in force from the next InitProcessing on
    std::atomic<int32_t> reportedLatency = 0;
    YSharedValue<int32_t> channelsPerGroup = -1; // in use; -1: all of the group
    std::atomic<int32_t> requestedChannelsPerGroup = -1; // in force from the next InitProcessing on

    YXMLItem factoryPresetDocument;
    YArray<const YXMLItem*> factoryPresets;

    YList<AutomationAdapter> automationAdapters; // in the order of their first host indices
    int32_t totalParameterCount = 0;
    int32_t visibleParameterCount = 0;

    // Host indices by their identifiers; empty until somebody looks for one.
    StringBucketTable32<int32_t> parameterNames;
    StringBucketTable32<int32_t> legacyParameterNames;

    std::unique_ptr<YProcessingFrame> frame;
    std::unique_ptr<AutomationUpdateRequestThread> updates;
};

// For the host adapters: deletes a plug-in where none of its handlers can be running. Its threads may call
// the adapter until it is gone, so the pointer stays meanwhile.
void DeleteHostedPlugin(std::unique_ptr<YAudioPlugin>& plugin);
