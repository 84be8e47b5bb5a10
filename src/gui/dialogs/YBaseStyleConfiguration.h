#pragma once

#include "gui/style/DefinitionValues.h"
#include "gui/window/YControl.h"
#include "io/xml/YXMLItem.h"
#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

#include <vector>

class YBaseStyle;
class YButton;

// The window in which the user changes a style's main colours, and loads or saves its definition. Every
// change shows at once in all windows. The Cancel button, Escape and the close button bring back what was
// there before.
class YBaseStyleConfiguration : public YControl, public YPresetTarget {
public:
    YBaseStyleConfiguration(YControl* ownerControl, YBaseStyle& edited);

    bool Run(); // modally; true when anything was applied

    void ApplyMainColors(); // as they stand in the style, with all else that waits
    bool StoreColors(YXMLItem& preset) const;
    bool QueryClose() override;

    bool LoadPreset(YXMLItem& preset, YControlLink* list) override;
    bool AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* list, bool replacing) override;
    YContentRef GetPresetCaption(const YXMLItem& preset, YControlLink* list) override;

protected:
    struct WithoutControls { };
    YBaseStyleConfiguration(YControl* ownerControl, YBaseStyle& edited, WithoutControls);

    void AddColorButtons(YControl& panel);
    void AddOkAndCancel(YLayout& row);

    // Applies `wanted`, once for all the changes that wait in the queue.
    void ApplySoon();
    virtual void ShowConfiguration() { } // the style's, after it has refused the wanted one

    YBaseStyle& edited;
    YXMLItem wanted;

private:
    struct WindowSize {
        YControlWatch window;
        YSize size;
    };

    YButton& AddDefinitionButton(
        YLayout& row, const char* buttonName, const char* text, const char* helpText);

    void Apply(YXMLItem& configuration);
    void RememberWindowSizes();
    void RestoreWindowSizes();
    void OnLoadDefinition();
    void OnSaveDefinition();

    YXMLItem savedConfiguration;
    const YZoom savedZoom;
    std::vector<WindowSize> savedSizes;
    bool changed = false;
    YEvent<YOnNotifyParams> OnApplyDue;
    YPresetManager presets{"ybasestyleconfiguration", *this};
};
