#pragma once

#include "adapter/multiparameters/MultiParameterTexts.h"
#include "editor/frame/YAdapterEditor.h"

class YButton;
class YControlValue;

// Fills an area beside the active presets with a large knob or switch for each multiparameter that has a
// name, group by group.
class YNamedMultiParametersPanel : public YEditorPart {
public:
    YNamedMultiParametersPanel(YEffectAdapter& adapter, YControl& area);

    void Update(uint32_t parts) override;

private:
    // All that decides how one is shown.
    struct Cell {
        bool operator==(const Cell&) const = default;

        YMultiParameter* multiParameter;
        YMultiParameterTexts texts;
        bool isSwitch;
    };

    std::vector<Cell> ListCells() const;
    void RebuildNamedMultiParametersPanel();
    void AddGroups(YControl& page);
    void AddKnob(YControl& holder, const Cell& cell);
    void AddSwitch(YControl& holder, const Cell& cell);

    YEffectAdapter& adapter;
    YControl& area;
    std::vector<Cell> cells;
    std::vector<YControlValue*> knobs;
    std::vector<std::pair<YButton*, const YMultiParameter*>> switches;
};
