#pragma once

#include "adapter/YParameterToEditContainer.h"
#include "editor/targets/YTargetValues.h"
#include "gui/lists/YListBox.h"
#include "gui/widgets/YPanel.h"

class YButton;
class YCheckBox;
class YEnvelopeEditorControl;
struct YLFOParameter;
struct YMultiParameterParameter;

// The panel "Parameters" of a modulator or a multiparameter: the list of its targets, and the settings of the
// selected one. A modulator has the list above them, a multiparameter beside them.
//
// It points into the records, which live until the view's next Update has returned: so its window calls
// UpdateTargetList in each Update with its bit.
template <typename Target> class YTargetPanel : public YPanel {
public:
    // A target as it was at the last refresh.
    struct Row {
        Target* record;
        YString name; // as it is shown
        int32_t parameterIndex;
        bool enabled;
    };

    YTargetPanel(YControl* parent, YParameterToEditContainer<Target>& container);
    ~YTargetPanel() override;

    // Shows the targets as they are now. It tells the host nothing, and ends a drag only in a shape whose
    // target is no longer the selected one. Call it with no lock held.
    void UpdateTargetList();

    const std::vector<Row>& GetRows() const { return rows; }
    Target& GetSelectedTarget() const { return *selected; }

    // Grows whenever the rows come to mean other records or parameters. A choice that was made for a row of
    // an earlier revision is dropped.
    int64_t GetRevision() const { return revision; }

    YEvent<YOnNotifyParams> OnRefreshed; // fired at the end of each UpdateTargetList

    YContainer* settings = nullptr; // of the selected target
    YLayout* pages = nullptr; // of a multiparameter: the switch layout in which `settings` stands

private:
    using Setting = YParameterDescriptor YParameterToEdit::*;

    void ArrangeForModulator();
    void ArrangeForMultiParameter();
    YControl& AddList();
    void AddParameterButton(YLayout& form, const char* help);
    void AddRangeSettings(YLayout& form);
    template <Setting setting>
    YControl& AddPosition(
        YLayout& form, const char* controlName, const char* label, YValue& position, const char* help);
    YControl& AddShape(YControl& holder);

    std::vector<Row> CopyRows();
    void ShowRows(std::vector<Row> newRows);
    void ShowTarget(const Row& row, bool isFirst);

    void OnTargetCheck(YOnItemParams<YStringListBoxItem*>& check);
    void OnListDoubleClick(YOnClickParams& click);
    void OnAddTarget();
    void OnDeleteTarget();
    void OnSelectTargetParameter();
    template <Setting setting> void OnTargetValueChange() { container.ReportTargetEdit(*selected, setting); }
    void OnShapeChange() { container.RebuildShape(*selected); }

    YParameterToEditContainer<Target>& container;
    std::vector<Row> rows;
    int64_t revision = 0;
    Target* selected; // the controls are bound to it

    YParameterPosition value, maxValue, depth;
    YRangeModeValue rangeMode;

    YStringListBox* list = nullptr;
    YButton* parameterButton = nullptr;
    YControl* rangeModeSwitcher = nullptr;
    YControl* valueControl = nullptr;
    YControl* maxValueControl = nullptr;
    YControl* depthControl = nullptr;
    YCheckBox* invertBox = nullptr;
    YCheckBox* useFirstRangeBox = nullptr;
    YEnvelopeEditorControl* shapeGraph = nullptr;
    YCaptionButton* shapeSwitch = nullptr;
};

extern template class YTargetPanel<YLFOParameter>;
extern template class YTargetPanel<YMultiParameterParameter>;
