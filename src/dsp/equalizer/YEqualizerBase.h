#pragma once

#include "core/threads/YSharedValue.h"
#include "dsp/equalizer/YFrequencyAreas.h"
#include "values/SoundIdentifiers.h"

struct YStoreContext;

// What an equalizer of six bands is set to, how that is stored, and how a host automates it. It makes no
// sound itself.
class YEqualizerBase {
public:
    static constexpr int32_t kBandCount = 6;
    static constexpr double kHighestGain = 24; // dB, up and down

    struct BandPoint {
        static constexpr int32_t kHarmonicCount = 16;
        static constexpr double kMostSemitones = 48;

        void Clamp(); // due after each change that may leave the ranges

        double x = 0; // log10 of Hz
        double y = 0; // dB
        bool enabled = true;
        double width = 0.8746168546108518; // BandTexts.h; this one is Q 0.7071
        YAudioFilters::FilterType type = YAudioFilters::FilterType::Peak; // no all-pass
        int32_t order = 0; // how often the section repeats, 0 to 9; not for peaks and shelves
        bool left = true; // only stored
        bool right = true;

        // Peaks and shelves repeat at higher frequencies.
        double harmonicsDepth = 0; // the gain of each one in that of the one before, -1 to 1
        int32_t harmonicsMaxCount = kHarmonicCount; // from 0
        double harmonicsSemitones = 12; // from one to the next, at least 1
        bool harmonicsLinear = false; // multiples of the band's frequency instead
        int8_t harmonics[kHarmonicCount] = {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}; // on or off
    };

    // What a host automates of each band; parameter `kind` of band `b` has the index 7 b + kind.
    enum class BandParameterKind : int32_t {
        Enable,
        Frequency,
        Gain,
        Q,
        Type,
        Harmonics,
        HarmonicsSemitones
    };

    // Whoever lists the parameters for a host and keeps an editor up to date.
    class Listener {
    public:
        virtual void OnParameterChange(int32_t index, double value) = 0;
        virtual void RequestAutomationUpdate() = 0; // automation changed a band; comes on any thread

    protected:
        ~Listener() = default;
    };

    // The bands as a flat list of parameters with values from 0 to 1. An index outside it is ignored.
    class AutomationAdapterType {
    public:
        static constexpr int32_t kKindCount = 7;
        static constexpr int32_t kParameterCount = kBandCount * kKindCount;

        explicit AutomationAdapterType(YEqualizerBase& equalizer);

        // A silent change is neither heard nor shown until a later one.
        void SetParameter(int32_t index, double value, bool silent = false);
        double GetParameter(int32_t index) const;
        YString GetParameterName(int32_t index) const;
        YString GetParameterValueName(int32_t index) const;
        YString GetParameterValueNameFrom01(int32_t index, double value) const;
        double ParseParameterValueName(int32_t index, const YString& text) const;
        bool CanInterpolate(int32_t index) const;

        // Tells the listener which parameters of a band differ from what was reported last.
        void ReportChangedParameters(int32_t band, BandParameterKind first = BandParameterKind::Enable,
            BandParameterKind last = BandParameterKind::HarmonicsSemitones);
        void MarkAllReported();

        Listener* listener = nullptr;

    private:
        BandPoint* FindBand(int32_t index) const;

        YEqualizerBase& equalizer;
        double reportedValues[kParameterCount];
    };

    void ResetBands(); // a low shelf, four peaks and a high shelf; one of them is on, at 0 dB

    // Due after each change of a setting.
    virtual void UpdateFilters() = 0;

    void Store(const YStoreContext& context); // filters are not updated after loading
    void StoreBandList(const YStoreContext& context);

    BandPoint bands[kBandCount];
    int32_t selectedBand = -1; // the one that the user drags
    YFrequencyAreas areas;

    // Auto-listening plays what the selected band alone does. Listening plays a narrow range instead.
    bool autoListenEnabled = false;
    bool listening = false;
    double listenFrequency = 1000;
    double listenWidth = 0;

    // The cuts have no frequency of their own: log10 of Hz, null without the cut.
    double* highPassFrequency = nullptr;
    double* lowPassFrequency = nullptr;
    YHighPassType highPassType = YHighPassType::HP12;
    YLowPassType lowPassType = YLowPassType::LP12;

    // Held while filters change or are taken over by the audio thread.
    YSharedValue<YSynchronizer*> lock = nullptr;
    AutomationAdapterType automationAdapter;

protected:
    YEqualizerBase();
    ~YEqualizerBase() = default;
};

void StoreBandPoint(YEqualizerBase::BandPoint& band, const YStoreContext& context);
