#pragma once

#include "adapter/multiparameters/YMultiParameter.h"
#include "editor/targets/YTargetPanel.h"

class YMenu;
class YScroller;
enum class YSortOrder;

// The banks of a multiparameter, side by side: each has its buttons, and a value for each row of the target
// list, whose refreshes it follows. It stands in a live window.
class YBankPanel : public YContainer {
public:
    using Targets = YTargetPanel<YMultiParameterParameter>;

    YBankPanel(YControl* parent, YMultiParameter& multiParameter, Targets& targets);
    ~YBankPanel() override;

    void Actualise() override; // how many banks there are, their values, and where the knob is among them

private:
    class Column;

    void AddInterpolateBox();
    void AddBankCount(YControl& panel);
    void AddCommands(YControl& panel);
    void AddColumns(YControl& panel);

    void OnTargetsRefreshed();
    void ShowRows();
    void ShowColumns(int32_t count);

    void OnBankCountChanged();
    template <YSortOrder order> void OnSortBanks();
    void OnReverseBanks();
    void OnAutoGain();
    void OnBankMenu(int32_t bank);
    void OnMoveBank();

    YMultiParameter& multiParameter;
    Targets& targets;
    int64_t shownRevision = -1; // of the targets
    int32_t shownCount = 0; // of banks

    YCheckBox* interpolateBox = nullptr;
    YControl* countTracker = nullptr;
    YScroller* scroller = nullptr;
    std::vector<Column*> columns;
    std::unique_ptr<YMenu> menu;
    int32_t menuBank = 0;
};
