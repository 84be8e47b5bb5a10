#pragma once

#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YPanel.h"
#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

class YColorEditorField;
class YEdit;
struct YHSVColor;

// Edits a colour by swatches, a field, trackers, its digits and the clipboard, and shows it in the room that
// these leave. What the user changes posts OnChange. Its parts agree from the first SetColor on.
class YColorEditor : public YPanel, public YPresetTarget {
public:
    YColorEditor(YControl* parent, const YString& name, const YValueStorage<YColor>& source = nullptr);

    void SetColor(const YValueStorage<YColor>& source); // posts nothing
    YColor GetColor() const;
    using YPanel::GetColor;

    YSize GetMinimalContentSize() override;
    void Paint(YDrawer& drawer) override;
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override; // the colour only with `saveSubControlState`

    bool LoadPreset(YXMLItem& preset, YControlLink* list) override;
    bool AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* list, bool replacing) override;
    YContentRef GetPresetCaption(const YXMLItem& preset, YControlLink* list) override;

private:
    enum Channel { Red, Green, Blue, Alpha, Hue, Saturation, Value, kChannelCount };

    void AddClipboardButtons();
    void AddSwatches();
    void AddChannels(YLayout& grid);
    YControl& AddTracker(YLayout& grid, int32_t channel);

    uint8_t GetLevel(Channel channel) const { return static_cast<uint8_t>(levels[channel]); }
    YHSVColor GetHSV() const;
    void ShowColor(YHSVColor hsv);
    void Choose(YColor chosen);

    void OnFieldChange();
    void OnRGBAChange() { Choose(GetColor()); }
    void OnHSVChange();
    void OnChannelSelect();
    void OnSwatchClick(YOnClickParams& click);
    void OnHexChange();
    void OnHexEnter();
    void OnCopy();
    void OnPaste();

    YValueStorage<YColor> color;
    std::array<int32_t, kChannelCount> levels; // what the trackers edit
    YArray<YControl*> trackers;
    YCheckBoxGroup channelGroup;
    YArray<YCheckBox*> channelBoxes; // in the order of YHSVChannel
    YColorEditorField* field = nullptr;
    YEdit* hexEdit = nullptr;
    YPresetManager presets{"ycolor", *this};
};

// Into a preset of the kind "ycolor".
bool StoreColorValue(const YColorEditor& editor, YXMLItem& preset);
