#pragma once

#include "adapter/multiparameters/MultiParameterTexts.h"
#include "editor/targets/YLiveWindows.h"

class YBankPanel;
class YEdit;
class YEditTextDialog;
class YLayoutGrid;
template <typename Target> class YTargetPanel;

// The window of one multiparameter: its names and modes, and below them its targets with their ranges or
// banks.
class YMultiParameterEditor : public YLiveWindow {
public:
    explicit YMultiParameterEditor(YMultiParameter& multiParameter);
    ~YMultiParameterEditor() override;

    void Update(uint32_t parts) override;

private:
    void AddCaptionButtons();
    void AddGeneralSettings(YControl& form);
    void AddModes(YLayoutGrid& grid);
    void AddButtons(YLayoutGrid& grid);

    void ShowTexts();
    void UpdateModeLayout();

    void OnCopy() { multiParameter.CopyToClipboard(); }
    void OnPaste();
    void OnNameChanged();
    void OnGroupChanged();
    void OnModeChanged();
    void OnSetDefault();
    void OnInfoClick();
    void OnInfoChanged(YOnStringParams& accepted);

    YMultiParameter& multiParameter;
    YMultiParameterTexts shownTexts; // only a change of these replaces what is being typed

    YEdit* nameEdit = nullptr;
    YEdit* groupEdit = nullptr;
    YControl* modeSwitcher = nullptr;
    YControl* valueModeSwitcher = nullptr;
    YControl* switchTimeTracker = nullptr;
    YTargetPanel<YMultiParameterParameter>* targets = nullptr;
    YBankPanel* banks = nullptr;
    std::unique_ptr<YEditTextDialog> infoDialog;
};
