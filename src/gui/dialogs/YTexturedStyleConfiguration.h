#pragma once

#include "gui/dialogs/YBaseStyleConfiguration.h"
#include "gui/style/DefinitionValues.h"

class YStringListBoxItem;
template <typename Item> class YListBoxT;
class YTexturedStyle;

// The window in which the user chooses one of the styles, its zoom and its main colours.
class YTexturedStyleConfiguration : public YBaseStyleConfiguration {
public:
    YTexturedStyleConfiguration(YControl* ownerControl, YTexturedStyle& edited);

private:
    void AddWarning(YLayout& column);
    void AddStyleList(YLayout& column, const YStringList& names);
    void AddSizePanel(YLayout& column);
    void AddZoomTracker(
        YLayout& form, const char* trackerName, const char* label, double& factor, const char* help);

    void ShowConfiguration() override;
    void ApplySelection();
    void ApplyZoom();

    YListBoxT<YStringListBoxItem>* styleList = nullptr;
    YZoom zoom;
};
