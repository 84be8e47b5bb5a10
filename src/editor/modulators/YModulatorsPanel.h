#pragma once

#include "editor/targets/YLearnMenu.h"
#include "gui/widgets/YPanel.h"

#include <vector>

class YButton;
class YCheckBox;
class YLFO;
class YLiveWindows;

// The row of the modulators in the editor: each has a button that opens its window, with a box that switches
// it and a pencil that lets it learn.
class YModulatorsPanel : public YContainer {
public:
    YModulatorsPanel(YControl* parent, YEffectAdapter& adapter, YLiveWindows& windows);
    ~YModulatorsPanel() override;

    void UpdateModulatorCaptions(); // and the boxes

    YButton* menuButton = nullptr; // the editor shows the menu of all modulators on its click

private:
    struct Strip;

    void AddStrip(YLayout& row, YLFO& modulator);

    YLiveWindows& windows;
    YLearnMenu learnMenu;
    std::vector<std::unique_ptr<Strip>> strips;
};
