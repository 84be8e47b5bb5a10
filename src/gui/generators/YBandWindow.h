#pragma once

#include "dsp/equalizer/YEqualizerBase.h"
#include "gui/generators/YBandClipboardManager.h"
#include "gui/generators/YSettingCopies.h"
#include "gui/window/YWindow.h"
#include "values/YValueNumber.h"

class YButton;
class YEqualizerEditor;
class YValueHolder;

// The width of a band, shown and typed as its Q.
class YValueQ : public YValueNumber<double> {
public:
    explicit YValueQ(const YValueStorage<double>& width);

    bool ParseText(const YString& text) override;

protected:
    YString FormatNumber(double width) const override;
};

// All settings of one band. It belongs to the equalizer's editor, which it tells of each change.
class YBandWindow : public YWindow {
public:
    YBandWindow(YEqualizerEditor& editor, int32_t index);
    ~YBandWindow() override;

    void Actualise() override;

private:
    using Parameter = std::optional<YEqualizerBase::BandParameterKind>;

    void AddTypeButtons();
    void AddGeneralPanel();
    void AddHarmonicsPanel();
    void AddHarmonicSwitches(YLayout& form);
    YControl& AddPanel(const YString& panelName, const YString& title, const char* panelHelp);
    YLayout& StartValues(YControl& panel);
    YControl& AddValue(YLayout& values, const YString& label, const YString& controlName, YValueHolder value,
        Parameter parameter, const char* controlHelp);
    YLayout& EndValues(YLayout& values); // gives what the next rows stand in
    void Connect(YControl& control, Parameter parameter);

    void UpdateTypeButtons(const YEqualizerBase::BandPoint& shown);

    void WriteEdits();
    void OnValueChange(YOnNotifyParams& change);
    void OnTypeButtonClick(YOnClickParams& click);
    void OnInvertGain();
    void OnLinearClick();

    struct BoundControl {
        YControl* control;
        Parameter parameter; // that it reports; none for all
    };

    YEqualizerEditor& editor;
    const int32_t index;
    YEqualizerBase::BandPoint& band; // only under the lock
    YSettingCopies copies;
    YBandClipboardManager clipboard;

    std::vector<YButton*> typeButtons; // in the order of the types
    int32_t labelledOrder = -1; // whose slopes they name
    std::vector<BoundControl> boundControls;
    YControl* qControl = nullptr;
    YControl* gainControl = nullptr;
    YControl* orderSwitcher = nullptr;
};
