#pragma once

#include "editor/frame/YAdapterEditor.h"

class YColorBox;
class YSelector;
class YStatic;

// Divides the editor's window into two pages: the list of the active presets with meters, and the plug-in's
// own controls. "Edit" turns from one to the other.
class YActivePresetsView : public YEditorPart {
public:
    explicit YActivePresetsView(YAdapterEditor& editor);

    YControl& GetEditPanel() const { return *editPanel; }
    void Update(uint32_t changed) override;

    // Beside the list, for the named multiparameters to fill.
    YColorBox* imageBox = nullptr; // hidden at first
    YStatic* image = nullptr;
    YControl* editors = nullptr;

private:
    void AddEditCaptionButton();
    void AddList();
    void AddMeters();
    void AddMultiParameterArea();
    void OnEditClick();
    void OnPresetChosen();

    YAdapterEditor& editor;
    YControl* viewPanel = nullptr;
    YControl* editPanel = nullptr;
    YSelector* selector = nullptr;
};
