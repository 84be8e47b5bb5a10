#pragma once

#include "editor/frame/YAdapterEditor.h"
#include "editor/targets/YLearnMenu.h"

class YLayout;
class YLFO;

// Fills an area of the editor with the row of the modulators: each has a button that opens its window, with a
// box that switches it and a pencil that lets it learn.
class YModulatorsPanel : public YEditorPart {
public:
    YModulatorsPanel(YAdapterEditor& editor, YControl& area);
    ~YModulatorsPanel() override;

    void Update(uint32_t parts) override;
    void CloseWindows() override;

private:
    struct Strip;

    void AddStrip(YLayout& row, YLFO& modulator);
    void UpdateModulatorCaptions(); // and the boxes
    void OnModulatorMenuButton();

    YAdapterEditor& editor;
    std::vector<std::unique_ptr<Strip>> strips;
    YLearnMenu learnMenu;
    std::unique_ptr<YMenu> menu; // of all modulators
};
