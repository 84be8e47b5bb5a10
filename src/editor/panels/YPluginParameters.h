#pragma once

#include "gui/widgets/YPanel.h"

#include <vector>

class YParameterDescriptor;
class YPluginCallArgs;
class YPluginHost;
class YScroller;

// Where an effect's own controls go. Either may be missing.
struct YPluginEditorAreas {
    YControl* user = nullptr;
    YControl* right = nullptr;
};

struct YOnPluginParameterChangeParams {
    YObject* sender = nullptr;
    YControl* control = nullptr;
    int32_t index = 0;
    YEventProcessor* processor = nullptr;
};

// Shows all parameters of an effect as controls, and keeps both in step. The controls are bound to the live
// values, so the window that holds the panel clears `saveSubControlState`.
class YPluginParameters : public YPanel {
public:
    enum class Scrolling { Without, With };
    enum class Mode { Ordinary, Advanced };

    YPluginParameters(YControl* parent, const YString& name, YBackground background = YBackground::None,
        Scrolling scrolling = Scrolling::Without);
    ~YPluginParameters() override;

    void SetPlugin(YPluginHost* shown, Mode newMode = Mode::Ordinary); // borrowed; null shows none
    bool Clear(); // whether the focus was among the controls
    const YPluginEditorAreas& GetAreas() const { return areas; }

    void RefreshParameter(int32_t index); // shows its present value, and tells nobody
    void RefreshAll(); // all values, and which of them can be used
    virtual void CloseWindows(); // those that it opened, as the editor is hidden

    virtual void OnParameterEdited(int32_t) { }
    void UpdateWindowRect() override;

    YEvent<YOnPluginParameterChangeParams> OnPluginParameterChange; // after each edit in this panel

    // These count from the next SetPlugin on.
    bool singleArea = false;
    bool collapsableGroups = false;

private:
    class Builder;

    // What shows one parameter. A group may have both.
    struct Entry {
        YControl* control = nullptr;
        YCaptionButton* captionButton = nullptr;
        YControl* captionOwner = nullptr;
    };

    static void PanelParametersChangedCallback(YPluginHost& host, int32_t, YPluginCallArgs&);
    static void PanelParameterChangedCallback(YPluginHost& host, int32_t index, YPluginCallArgs&);

    void BuildControls();
    YControl& GetHolder() const;
    YParameterDescriptor& GetDescriptor(int32_t index) const;
    int32_t GetEntryCount() const { return static_cast<int32_t>(entries.size()); }
    void ShowValue(int32_t index);
    void FollowGroupSwitch(int32_t index);
    void ReportEdit(int32_t index);

    void OnControlChange(YOnNotifyParams& change);
    void OnCaptionButtonClick(YOnItemParams<YCaptionButton*>& click);
    void OnActionButtonClick(YOnClickParams& click);
    void OnAdvancedButtonClick();
    void OnPluginParameterChanged(YOnItemParams<int32_t>& change);

    YPluginHost* plugin = nullptr;
    Mode mode = Mode::Ordinary;
    YScroller* scroller = nullptr;
    YControl* fillContainer = nullptr;
    YPluginEditorAreas areas;
    std::vector<Entry> entries; // by the index of the parameter
    std::unique_ptr<YPluginParameters> advancedPanel;
    YPluginParameters* ordinaryPanel = nullptr; // of an advanced one
    YEvent<YOnItemParams<int32_t>> parameterChanged;
    YEvent<YOnNotifyParams> parametersChanged;
};
