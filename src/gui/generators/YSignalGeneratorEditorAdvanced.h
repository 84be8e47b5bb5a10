#pragma once

#include "gui/generators/YFieldCopy.h"
#include "gui/window/YWindow.h"

class YEnvelopeEditorControl;
class YSignalGenerator;

// The window for what is done to a generator's shape: a sample mixed in, operations, added harmonics and two
// transformations. Each edit holds at once, and posts OnChange; computing is left to whoever hears that.
class YSignalGeneratorEditorAdvanced : public YWindow {
public:
    explicit YSignalGeneratorEditorAdvanced(YSignalGenerator& generator);
    ~YSignalGeneratorEditorAdvanced() override;

    void Actualise() override;

    // These follow OnChange.
    YEvent<YOnNotifyParams> OnOperationsChange;
    YEvent<YOnItemParams<int>> OnHarmonicAmplitudeChange, OnHarmonicPhaseChange; // 0 for the second harmonic

private:
    struct Transformation {
        YEnvelopeEditorControl* editor = nullptr;
        YFieldCopy<bool> enabled;
    };

    void AddCustomSamplePanel(YControl& container);
    void AddShapePanel(YControl& container);
    void AddHarmonicsPanel(YControl& container);
    void AddTransformations();
    YControl& Watch(YControl& tracker);

    void OnAdvancedHarmonicChange(YOnNotifyParams& change);
    void OnEnableChanged(YOnItemParams<YCaptionButton*>& click);
    void OnLoadSample();

    YSignalGenerator& generator;
    YControl* customSamplePanel = nullptr;
    YArray<YControl*> trackers;
    YArray<YControl*> harmonicTrackers; // amplitude and phase by turns
    Transformation transform, amplitudeTransform;
};
