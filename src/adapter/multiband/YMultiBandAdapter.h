#pragma once

#include "adapter/YEffectAdapter.h"
#include "adapter/multiband/YGainMove.h"
#include "adapter/multiband/YMovingCrossover.h"
#include "dsp/filters/YMovingDelay.h"
#include "plugin/HeldKeys.h"

class YSettingsBackup;

// Makes a plug-in with up to six bands, each with an effect of its own. A crossover splits the sound; each
// band has a gain and a panorama before its effect, and can be muted, soloed and bypassed.
//
// All six effects and their host parameters exist for the whole life of the plug-in, whatever the number of
// bands. What blocks use of the bands changes under `pluginMutex`, in OnGlobalChange.
class YAudioEffectPluginToAudioPluginMultiBandAdapter : public YAudioEffectPluginToAudioPluginAdapter {
public:
    YAudioEffectPluginToAudioPluginMultiBandAdapter();
    ~YAudioEffectPluginToAudioPluginMultiBandAdapter() override;

    // ---- State

    bool LoadPreset(YXMLItem& preset, YControlLink* owner) override; // but for dryWet0 and dryWet100

    // ---- Bands

    static constexpr int32_t kNoWheel = -1;
    struct Band {
        std::unique_ptr<YPluginHost> host;
        YAudioEffectPlugin* effect = nullptr;
        YSharedValue<YParameterPanelLink*> panel = nullptr; // while there is an editor
        YParameterDescriptor gain; // dB
        YParameterDescriptor panorama; // -1, left, to 1
        YSharedValue<bool> mute = false;
        YSharedValue<bool> solo = false; // follows from the mutes: all other bands are muted
        YSharedValue<bool> bypass = false;
        std::shared_ptr<YSettingsBackup> beforeRandom; // of the effect; the GUI thread's

        // As blocks use them: now, and at the end of the last block
        double linearGain = 1;
        double position = 0;
        double lastLinearGain = 1;
        double lastPosition = 0;
        bool wasMuted = false;
        bool wasBypassed = false;
        bool wasExpanded = false;

        int32_t followedWheel = kNoWheel; // the channel whose pitch wheel has bent it through a link
    };
    Band bands[kMaxBands];
    YParameterDescriptor limits[kMaxCrossovers]; // decimal logarithms of Hz, rising

    int32_t GetBandCount() const { return bandCount; }

    // Has blocks use the present settings. After changes of more than values the limits are brought into
    // order first, and the editor shows all bands anew.
    enum class BandChange { Values, Structure };
    void OnGlobalChange(BandChange change);

    void SetSolo(int32_t band, bool on); // off: no band is muted any more

    // The band that the editor shows the effect of; -1: none.
    void SelectBand(int32_t band);
    int32_t GetEditedBand() const { return editedBand; }

    // ---- What the user does with the bands as a whole (MultiBandOperations.cpp)

    enum class Side { Before, After };
    void InsertBand(int32_t position, double newLimit, Side side); // the new one splits that at the position
    void DeleteBand(int32_t position); // its neighbour takes over its range
    void CreateDefaultBands(int32_t count);

    // The band that is heard alone, with the sound of all bands; -1: none.
    int32_t GetExpandedBand() const { return expandedBand; }

    // All but gains, panoramas and effects. Throws for a number of bands that there cannot be.
    void SaveBandLayout(YXMLItem& item) const;
    void LoadBandLayout(YXMLItem& item);

    // The commands of the menu that the graph of the bands shows, by their numbers there. Questions have been
    // answered by then.
    struct BandCommand {
        enum : int32_t {
            InsertBefore = 0,
            InsertAfter = 1,
            Delete = 2,
            CopyLayout = 5,
            PasteLayout = 6,
            Solo = 10,
            Mute = 11,
            Bypass = 12,
            EditPanorama = 19,
            ResetGain = 20,
            ResetAllGains = 21,
            ResetPanorama = 22,
            ResetAllPanoramas = 23,
            CreateOneBand = 30, // up to six, with the numbers behind it
            Expand = 100,
        };
    };
    void OnBandMenu(int32_t command, int32_t index, double newLimit);

    void ResetEffect(int32_t band); // as it was when it was new

    // ---- Random settings (MultiBandRandomization.cpp)

    int32_t GenerateRandomSettingsSmart() override;
    void GenerateRandomSettingsForLFOs() override;
    void GenerateRandomBandModulation(YBandModulation driven) override;

    // ---- Host parameters

    void OnParameterChange(int32_t index, double value) override; // also of linked bands
    void OnParametersChanged() override;
    bool IsParameterAvailable(int32_t index) const override; // not those of bands that are not in use

    // ---- MIDI

    void ProcessNote(const YMIDINoteEvent& event) override;
    void ProcessPitchBend(int32_t offset, double time, uint8_t channel, double value) override;

    // ---- Processing

    bool ApplyGainCorrection(double factor) override;
    bool HasCorrectableGain() const override { return true; }
    void ProcessUpdate() override;

    void ChooseCrossover(YBandCrossover::Kind kind);
    void ChooseCrossoverSlope(YBandCrossover::Slope slope);
    YBandCrossover::Kind GetCrossoverKind() const;

    // ---- What the user sets

    YParameterDescriptor dryWet;
    YParameterDescriptor inputGain; // dB
    YParameterDescriptor outputGain;
    YSharedValue<bool> dryWet0 = false; // for comparison: all dry, and all wet
    YSharedValue<bool> dryWet100 = false;
    YSharedValue<bool> dryWetAffectsInputGain = true; // then dry bands add up to the input
    YSharedValue<bool> dryWetAffectsInputPan = true;
    YSharedValue<YBandCrossover::Slope> crossoverSlope = YBandCrossover::Slope::Slope24;
    YSharedValue<bool> linearPhaseCrossover = false;
    YSharedValue<bool> linearPhaseCrossoverFixedQ = false; // makes it the hybrid one
    YSharedValue<bool> link = false; // a change in one band's effect goes to all
    YSharedValue<bool> editBandPanorama = false; // the graph shows it in place of the gains
    YSharedValue<YEditorMode> editorMode = YEditorMode::Sliders; // for controls that are built from now on

protected:
    // Makes effects and host parameters. False when that failed: the plug-in cannot be used then.
    bool Initialize(const YString& productName, YPluginEntry effectEntry);

    void InitParameters(ParameterList list) override;

    void InitProcessing_LockedPart(SoundUnderWay sound) override;
    void InitProcessingGUI() override;
    void UpdateMaxBufferSize() override;

    void Process(float* const* inputs, float* const* outputs, int32_t count) override;
    void ProcessBypassed(float* samples, int32_t count, int32_t channel) override;

    int32_t GetLatency() const override;
    bool KnowsLatency() const override;
    int32_t GetTailSize() const override;

    bool StoreEffects(const YStoreContext& context) override;
    void RandomizeParameters(double amount) override;

private:
    struct BlockSettings;

    void DescribeParameters();
    void CreateEffects(const YString& productName, YPluginEntry effectEntry);
    void CreateBandParameter(YParameterDescriptor& descriptor);
    void LoadStartSettings();
    void OnGlobalParameterChange() { OnGlobalChange(BandChange::Values); }
    void RefreshBandGraph() { RequestViewUpdate(YEffectAdapterView::BandGraph); }

    bool IsLinked() const { return link || (view && (HeldKeys & YKey::Alt)); }
    YCrossoverLayout GetCrossoverLayout() const; // of the present limits
    void RecomputeSoloFlags();
    void InitBandGraph();
    void SetBandCount(int32_t count);
    void SetDefaultLimits();
    void ResizeTo(int32_t count); // bands go, or new ones come, at the top
    void CopyBand(int32_t from, int32_t to);
    void InitBand(int32_t index); // its effect, and all that holds its sound
    void ResetBand(int32_t band);
    void RenewBand(int32_t band); // its gain and panorama too

    int32_t GetGroupCount() const { return std::max(GetInputGroupCount(), GetOutputGroupCount()); }
    template <typename Action> void ForEachPlace(const Action& action) const; // of a channel in use
    int32_t GetSlowestLatency() const; // of the effects in use
    double GetWetShare() const; // with the buttons for comparison
    void ProcessBlock(float* const* inputs, float* const* outputs, int32_t count);
    void UpdatePlayedBands(int32_t count);
    void ProcessBand(int32_t index, const BlockSettings& block, float* const* inputs, float* const* outputs,
        int32_t count);
    void FeedBandMeter(int32_t band, const float* const* channels, int32_t count);
    void ApplyOutputGain(float* const* outputs, int32_t count, int32_t latency);

    void StoreBands(const YStoreContext& context);
    void StoreBandEffects(const YStoreContext& context);

    YSharedValue<int32_t> bandCount = 1;
    YSharedValue<int32_t> editedBand = 0;
    YSharedValue<int32_t> expandedBand = -1; // none
    YXMLItem defaultEffectSettings;

    // Under `pluginMutex`
    int32_t playedBandCount = 0; // in the last block, with those that were on their way out
    int32_t fadingSamples = 0; // left to these
    YMovingCrossover crossover;
    bool hasNewSettings = false; // of everything, since the last block
    std::pair<bool, bool> lastComparison; // which of its buttons were on in the last block
    double lastOutputGain = 1; // linear
    YGainMove outputGainMove;
    struct Buffers {
        YArray<float> input;
        YArray<float> output;
    };
    Buffers buffers[kMostChannels]; // of the band at hand
    struct Delays {
        YMovingDelay dry;
        YMovingDelay processed;
    };
    Delays delays[kMaxBands][kMostChannels];
};

using YMultiBandAdapter = YAudioEffectPluginToAudioPluginMultiBandAdapter;
