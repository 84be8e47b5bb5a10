#pragma once

#include "gfx/YAlphaMask.h"
#include "gfx/YBitmap.h"
#include "gui/generators/YFieldCopy.h"
#include "gui/graphs/YAxisRenderer.h"
#include "gui/graphs/YBarGraph.h"
#include "io/YEditorMode.h"
#include "values/SoundIdentifiers.h"

#include <array>

class YButton;
class YControlValue;
class YLayoutGrid;
class YMenu;
class YSignalGenerator;
class YSignalGeneratorPresets;

// Edits a signal generator while it plays: its shape on one page, its harmonics on another, and the rest in
// windows. The presets stand in its caption, so the owner gives it one. It posts OnChange once it has
// computed a batch of edits.
//
// Its stored state is the whole generator, so a window around a live one clears `saveSubControlState`.
class YSignalGeneratorEditor : public YControl {
public:
    enum class Arrangement { ForKind, OnePerRow, TwoPerRow }; // of the four values; by kind, buttons pair up

    // The generator outlives the editor.
    YSignalGeneratorEditor(YControl* parent, const YString& name, YSignalGenerator& generator,
        YEditorMode kind, Arrangement arrangement = Arrangement::ForKind);
    YSignalGeneratorEditor(YControl* parent, const YString& name); // with a generator of its own
    ~YSignalGeneratorEditor() override;

    YSignalGenerator& GetGenerator() const { return generator; }

    // Shows what others have changed, also in the open windows. It announces nothing.
    void Actualise() override;
    void RefreshAdvancedWindow();
    void RefreshStepSequencerWindow();
    void RefreshHarmonicsGeneratorWindow();

    void UpdateWindowRect() override;
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    // What the user has edited, for those who tell the host.
    YEvent<YOnNotifyParams> OnMainSettingsChange; // shape, smoothness or one of the two depths
    YEvent<YOnNotifyParams> OnPhaseChange; // on the viewer
    YEvent<YOnNotifyParams> OnOperationsChange;
    YEvent<YOnNotifyParams> OnCustomShapeChange;
    YEvent<YOnNotifyParams> OnHarmonicsGeneratorChange;
    YEvent<YOnItemParams<int>> OnStepSequenceChange, OnStepTypesChange; // with the step
    YEvent<YOnItemParams<int>> OnHarmonicAmplitudeChange, OnHarmonicPhaseChange; // 0 for the second harmonic
    YEvent<YOnItemParams<int>> OnMagnitudesItemChange, OnPhasesItemChange; // with the bar
    YEvent<YOnNotifyParams> OnStepsReplaced; // at random, by their own presets, or by Cancel
    YEvent<YOnNotifyParams> OnSignalReplaced; // by a preset, or by its harmonics

private:
    enum class Work { None, Compute, AnalyseAndCompute };

    YSignalGeneratorEditor(YControl* parent, const YString& name, std::unique_ptr<YSignalGenerator> given);

    void AddModeButtons();
    void AddShapePage(YLayout& pages, Arrangement arrangement);
    YControlValue& AddShapeRow(YLayout& grid);
    YControlValue& AddAmountRow(YLayout& grid, const char* controlName, const char* label,
        YSharedValue<double>& amount, const char* help);
    void AddHarmonicsPage(YLayout& pages);
    void AddBars(YLayout& column, const char* controlName, const char* helpText, YBarGraph& bars,
        YEvent<YOnItemParams<int>>& relay);

    void UpdateModeControls(YSignalGeneratorMode mode);
    void BuildHarmonicLabels();

    void Request(Work work);
    void DoDueWork();
    void ShowChange();

    void OnSettingsChange() { Request(Work::Compute); }
    void OnGeneratorChange() { Request(Work::AnalyseAndCompute); }
    void OnShapeChange();
    void SetShapePosition(double position);
    template <YSignalGeneratorMode mode> void OnModeButton();
    void OnConvertToHarmonics();
    void OnCountChange();
    void OnRandomHarmonics();

    void ShowSignalTypeMenu();
    void OnSignalTypeMenu();
    void OnEditCustomShape();
    void OnEditStepSequence();
    void OnAdvanced();
    void OnGenerator();

    std::unique_ptr<YSignalGenerator> ownGenerator;
    YSignalGenerator& generator;
    const YEditorMode kind;
    std::unique_ptr<YSignalGeneratorPresets> presets;

    // The generator's own marks would leave the work to the audio thread.
    Work dueWork = Work::None;
    YEvent<YOnNotifyParams> workIsDue;

    YFieldCopy<double> shapePosition; // the control's grid would round the setting
    YFieldCopy<int32_t> harmonicCount;
    YBarGraph magnitudes, phases;
    YAxisRendererIntegers harmonicLabels;
    YAxisRendererPercents levelLabels;
    YAlphaMask shapeIcon, harmonicsIcon;
    std::array<YBitmap, kSignalShapes> shapePictures;

    YButton *shapeButton = nullptr, *convertButton = nullptr, *harmonicsButton = nullptr;
    YControl *shapePage = nullptr, *harmonicsPage = nullptr;
    YArray<YControl*> valueControls;

    std::unique_ptr<YMenu> typeMenu;
    std::unique_ptr<YControl> advancedWindow, stepSequencerWindow, harmonicsGeneratorWindow;
    YControlWatch customShapeWindow;
};
