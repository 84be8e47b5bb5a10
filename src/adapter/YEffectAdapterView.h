#pragma once

#include <cstdint>

// All that draws: editors, panels and meters. There is none while no editor is open.
class YEffectAdapterView {
public:
    enum Part : uint32_t {
        ModulatorCaptions = 1 << 0,
        ModulatorEditors = 1 << 1,
        ModulatorRates = 1 << 2, // what stands beside them in the editors about synchronisation
        MultiParameterCaptions = 1 << 3,
        MultiParameterEditors = 1 << 4,
        MultiParameterControls = 1 << 5, // knobs, switches and bank indicators
        ControllerEditor = 1 << 6,
        ActivePresets = 1 << 7, // which of their two panels is shown, and what is in it
        Meters = 1 << 8, // their layout
        GlobalControls = 1 << 9,
        BandGraph = 1 << 10, // the values in it
        Bands = 1 << 11, // how many there are, what each is used for, and which one is edited
        MeterTexts = 1 << 12,
        PresetSlots = 1 << 13, // which one is selected
        Everything = ~0u
    };

    // On the GUI thread, with no lock held: these parts have changed.
    virtual void Update(uint32_t parts) = 0;

    // ---- Meters. These come with the plug-in's `pluginMutex` held, mostly on the audio thread.

    enum class Meter { Input, SideChain, Output, GainReduction };

    virtual void SetUpMeters(int32_t channelCount, double sampleRate) = 0;
    virtual void FeedMeter(Meter meter, int32_t channel, double level, int32_t sampleCount) = 0;
    virtual void FeedBandMeter(int32_t, int32_t, double, int32_t) { } // the band comes first
    virtual void ResetMeters() = 0;

protected:
    ~YEffectAdapterView() = default;
};
