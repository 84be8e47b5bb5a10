#pragma once

#include "editor/frame/YAdapterEditor.h"
#include "editor/targets/YLearnMenu.h"

class YLayout;
class YMultiParameter;

// Fills an area of the editor with the row of the multiparameters: each has a button that opens its window,
// with a slider or a switch that plays it and a pencil that lets it learn.
class YMultiParametersPanel : public YEditorPart {
public:
    YMultiParametersPanel(YAdapterEditor& editor, YControl& area);
    ~YMultiParametersPanel() override;

    void Update(uint32_t parts) override;
    void CloseWindows() override { learnMenu.Close(); }

private:
    class Strip;

    YAdapterEditor& editor;
    std::vector<std::unique_ptr<Strip>> strips;
    YLearnMenu learnMenu;
};
