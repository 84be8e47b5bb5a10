/*
 * Takes a snapshot of the named multiparameters as cells and builds a knob or a switch from each,
 * in rows under group panels, or a hint when there are none. Update takes a new snapshot and
 * compares it with the stored one: a difference in order, texts or kind retires the page and
 * builds another, and the values are refreshed either way. The lists of knobs and switches point
 * into the current page, so they are refilled whenever it is replaced.
 */
#include "editor/multiparameters/YNamedMultiParametersPanel.h"

#include "adapter/YEffectAdapter.h"
#include "adapter/multiparameters/MultiParameterOrder.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "editor/multiparameters/MultiParameterControls.h"
#include "editor/multiparameters/RetiredControls.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/richtext/YDORU.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YKnob.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YSpacer.h"
#include "gui/widgets/YStatic.h"
#include "gui/window/ContentLoading.h"

#include <cmath>

namespace {

constexpr YSize kSwitchSize{120, 80};
constexpr YSize kGroupGap{8, 8};

// It keeps its size, in the middle of its parent.
void Center(YControl& control)
{
    control.layoutRatio = {0, 0};
    control.layoutPlacement = YAlignment::Center;
    control.parent->SetClientControl(&control);
}

// A free text, shown as it was typed. Those who know the tags of help texts may have used them, though.
YString ToHelp(const YString& info)
{
    // A less-than sign counts as a tag when a slash or a lowercase letter follows, and one such
    // place lets the whole text pass as markup. In "gain < 5" a space follows, so the text is
    // escaped. A sign at the very end is treated as if a space followed, which avoids reading past
    // the text.
    for (int32_t place = info.Find(u'<'); place >= 0; place = info.Find(u'<', place + 1)) {
        const char16_t next = place + 1 < info.GetLength() ? info[place + 1] : u' ';
        if (next == u'/' || (next >= u'a' && next <= u'z')) {
            return info;
        }
    }
    return EscapeMarkup(info);
}

void AddNoEditorText(YControl& page)
{
    YContentRef text = YContentRef::Create();
    SetDORU(text.MakeWritable(),
        TranslateText("<l1>No editor available</l1><p>There are no named multiparameters, therefore there "
                      "are no controls here.<p>Switch to the edit mode to define some."));
    text.MakeWritable().alignment = YAlignment::Center;
    YStatic& shown = page.Add<YStatic>("NoEditor", std::move(text), YWidth::Growing);
    shown.plastic = true; // it wraps, and does not widen the editor
    page.SetClientControl(&shown);
}

YLayout& AddGroupPanel(YLayout& column, const YString& group)
{
    // The gap separates a panel from what stands above it, so a panel that opens the column gets
    // none.
    if (!column.GetControls().empty()) {
        column.Add<YSpacer>("spacer", kGroupGap);
    }
    YPanel& panel = column.Add<YPanel>(group);
    panel.SetCaption(group);
    return panel.AddLayout<YLayoutVertical>();
}

} // namespace

// ListCells reads the adapter, so that member must stay declared before the cells.
YNamedMultiParametersPanel::YNamedMultiParametersPanel(YEffectAdapter& adapter, YControl& area)
    : adapter(adapter)
    , area(area)
    , cells(ListCells())
{
    RebuildNamedMultiParametersPanel();
}

void YNamedMultiParametersPanel::Update(uint32_t parts)
{
    using enum YEffectAdapterView::Part;
    if (!(parts & (ActivePresets | MultiParameterCaptions | MultiParameterControls))
        || adapter.activePresetEdit) {
        return;
    }
    if (std::vector<Cell> present = ListCells(); present != cells) {
        cells = std::move(present);
        {
            const YSuspendedUpdates suspended(area);
            // The old page goes first, because the rebuild makes another one the client control.
            // There is always one to retire, as the constructor has built a page already.
            RetireControl(*area.clientControl);
            RebuildNamedMultiParametersPanel();
            area.parent->UpdateMinimalSize();
        }
        area.root->Invalidate();
    }
    // After a rebuild these lists hold the new controls, which get their values here too.
    for (YControlValue* const knob : knobs) {
        RefreshKnob(*knob);
    }
    for (const auto& [button, multiParameter] : switches) {
        RefreshSwitch(*button, *multiParameter);
    }
}

auto YNamedMultiParametersPanel::ListCells() const -> std::vector<Cell>
{
    const YLockGuard guard(adapter.multiParameters[0].GetLock()); // order and texts are of one moment
    std::vector<Cell> listed;
    for (YMultiParameter* const named : ListNamedMultiParameters(adapter)) {
        // The current value is not part of a cell, so a change of it refreshes the control without
        // a rebuild.
        listed.push_back({named, GetMultiParameterTexts(*named), named->IsSwitch()});
    }
    return listed;
}

void YNamedMultiParametersPanel::RebuildNamedMultiParametersPanel()
{
    knobs.clear();
    switches.clear();
    YControl& page = area.Add<YContainer>("Named");
    area.SetClientControl(&page);
    if (cells.empty()) {
        AddNoEditorText(page);
    } else {
        AddGroups(page);
    }
}

void YNamedMultiParametersPanel::AddGroups(YControl& page)
{
    // Makes the page roughly square: 5 cells give 3 per row, 10 give 4. The count covers the cells
    // of all groups together, so a small group may leave its row partly filled.
    const auto cellsPerRow = static_cast<size_t>(std::ceil(std::sqrt(cells.size())));
    YLayout& column = page.AddLayout<YLayoutVertical>();
    YLayout* rows = &column; // those without a group come first, and have no panel
    YLayout* row = nullptr;
    YString group;
    for (const Cell& cell : cells) {
        // Compares with the previous cell's group only, so cells of one group must be neighbours
        // in the list, or the group would get a second panel. Names that differ just in case share
        // a panel, captioned as the first one spells it.
        if (CompareNoCase(cell.texts.group, group) != 0) {
            group = cell.texts.group;
            rows = &AddGroupPanel(column, group);
            row = nullptr;
        }
        if (!row || row->GetControls().size() == cellsPerRow) {
            row = &rows->Add<YContainer>(YString()).AddLayout<YLayoutHorizontal>();
        }
        YControl& holder = row->Add<YContainer>(cell.texts.name);
        cell.isSwitch ? AddSwitch(holder, cell) : AddKnob(holder, cell);
    }
}

void YNamedMultiParametersPanel::AddKnob(YControl& holder, const Cell& cell)
{
    const YString& name = cell.texts.name;
    YControl& labelled = holder.Add<YContainer>(name);
    Center(labelled);
    YLayout& column = labelled.AddLayout<YLayoutVertical>();

    YStatic& label = column.Add<YStatic>("Label", YContentData::CreateWithText(name), YWidth::Growing);
    label.GetContentRef().MakeWritable().alignment = YAlignment::CenterBottom;
    label.layoutRatio.y = 0;

    YRotator& knob = column.Add<YRotator>(name, CreateKnobValue(*cell.multiParameter));
    knob.layoutRatio = {0, 0};
    knob.layoutPlacement = YAlignment::CenterTop;
    ConnectKnob(knob, *cell.multiParameter, ToHelp(cell.texts.info));
    knobs.push_back(&knob);
}

void YNamedMultiParametersPanel::AddSwitch(YControl& holder, const Cell& cell)
{
    constexpr uint8_t kSwitchedAlpha = 127;

    YContentRef text = YContentData::CreateWithText(cell.texts.name);
    YButton& button = holder.Add<YButton>(cell.texts.name, text);
    // The button has received the text before its alpha is lowered; the other way round, both
    // contents would be dimmed.
    text.MakeWritable().textAlpha = kSwitchedAlpha;
    button.SetAlternativeContent(std::move(text));
    button.minClientSize = kSwitchSize;
    Center(button);
    ConnectSwitch(button, *cell.multiParameter, ToHelp(cell.texts.info));
    switches.emplace_back(&button, cell.multiParameter);
}
