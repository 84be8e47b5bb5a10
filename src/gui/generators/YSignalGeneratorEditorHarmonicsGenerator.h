#pragma once

#include "dsp/samples/YSampleBuffer.h"
#include "gui/generators/YFieldCopy.h"
#include "gui/graphs/YAudioImageGraph.h"
#include "gui/graphs/YAxisRenderer.h"
#include "gui/graphs/YLineGraphVertical.h"
#include "gui/window/YWindow.h"
#include "io/YEditorMode.h"

class YEdit;
class YSignalGenerator;

// The window in which a generator's harmonics are invented, or taken from a sound file. Each edit posts
// OnChange; whoever hears that analyses, computes and calls Actualise.
class YSignalGeneratorEditorHarmonicsGenerator : public YWindow {
public:
    YSignalGeneratorEditorHarmonicsGenerator(YSignalGenerator& generator, YEditorMode kind);
    ~YSignalGeneratorEditorHarmonicsGenerator() override;

    void Actualise() override; // also reads the file that the generator remembers, if it has no sample

    YEvent<YOnNotifyParams> OnValueChange; // follows OnChange for the ten value controls

private:
    struct Row;

    void AddGeneratorPanel(YLayout& row);
    void AddPostProcessorPanel(YLayout& row);
    void AddAnalyzerPanel();
    void AddValueControl(YLayout& form, const Row& row);
    YGraphEditor& AddGraphEditor(YLayout& row, const char* key, const char* title, const char* text);

    void LoadRememberedFile();
    void ShowAnalysis();

    void OnNewSeed();
    void OnLoadFile();
    void OnMarkChange();

    YSignalGenerator& generator;
    const YEditorMode kind;
    YString unreadablePath; // is not tried again at each refresh

    // What the pictures show. A state load may take the generator's away at any time.
    std::shared_ptr<const YSampleBuffer> sample;
    YSampleBuffer period;
    YFieldCopy<double> samplePosition;

    YLineGraphVertical mark;
    YAudioImageGraph sampleImage, periodImage;
    YAxisRendererPercents valueAxis;
    YArray<YControl*> valueControls;
    YGraphEditor *sampleEditor = nullptr, *periodEditor = nullptr;
    YEdit* log = nullptr;
};
