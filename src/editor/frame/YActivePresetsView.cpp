/*
 * Builds the page that shows the active presets beside an empty second page for editing them, and
 * switches between the two. The adapter's activePresetEdit decides which page is visible and
 * currentActivePreset which item is selected; Update copies both to the controls when the
 * ActivePresets flag is set. Clicks on Edit lead back to Update through the editor, while a choice
 * in the list is written to the adapter and loaded there. The meters and the area for the
 * multiparameters are created once, with the view page.
 */
#include "editor/frame/YActivePresetsView.h"

#include "adapter/YEffectAdapter.h"
#include "adapter/YReportedChange.h"
#include "core/text/Translation.h"
#include "gui/graphs/YPeakMeter.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/layout/YLayoutSwitch.h"
#include "gui/richtext/YDORU.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YColorBox.h"
#include "gui/widgets/YSelector.h"
#include "gui/widgets/YSpacer.h"
#include "gui/window/ContentLoading.h"
#include "gui/window/YCaptionButton.h"
#include "io/module/Module.h"

namespace {

constexpr char kMetersHelp[] =
    "<name>Meters panel</name> contains the peak meters of up to 8 channels. They show the channels as they "
    "are processed, thus the middle and the sides in the mode M+S. Click on the box with the maximum value "
    "to reset it.<p><value>In</value> shows the input.<p><value>Out</value> shows the output. It is "
    "recommended to keep it below 0 dB.";

YContentRef CreateEditContent()
{
    YContentRef content = YContentData::CreateWithTextAndIcon(TranslateText("Edit"), YStdIcon::Process);
    // Keeps the caption on a single line, both in the window's caption and in the narrow column of
    // the list.
    content.MakeWritable().textFlags |= YContentData::kTextSingleLine;
    return content;
}

} // namespace

YActivePresetsView::YActivePresetsView(YAdapterEditor& editor)
    : editor(editor)
{
    auto& pages = editor.GetWindow().AddLayout<YLayoutSwitch>();
    viewPanel = &pages.Add<YContainer>("ActivePresets");
    editPanel = &pages.Add<YContainer>("ActivePresetsEditor");
    AddEditCaptionButton();
    AddList();
    viewPanel->AddLayout<YLayoutOccupyBorder>(10);
    AddMeters();
    AddMultiParameterArea();
    // Brings the new controls to the adapter's state. It needs the selector and both pages, so it
    // cannot come before AddList.
    Update(YEffectAdapterView::ActivePresets);
}

void YActivePresetsView::Update(uint32_t changed)
{
    if (!(changed & YEffectAdapterView::ActivePresets)) {
        return;
    }
    selector->SetSelectedSource(static_cast<int32_t>(editor.adapter.currentActivePreset));
    const bool isEditing = editor.adapter.activePresetEdit;
    // True unless exactly the right page is visible. It therefore also catches the start, when
    // both pages may be showing, and spares the window a new layout when only the selection has
    // changed.
    if (editPanel->visible != isEditing || viewPanel->visible == isEditing) {
        YControl& window = editor.GetWindow();
        {
            // The inner block ends the suspension before Invalidate. The two visibility changes
            // thus lead to one update, with no moment in which both pages or neither are laid out.
            const YSuspendedUpdates suspended(window);
            editPanel->SetVisible(isEditing);
            viewPanel->SetVisible(!isEditing);
        }
        window.Invalidate();
    }
}

void YActivePresetsView::AddEditCaptionButton()
{
    // This button stays in the window's caption while the other Edit button disappears with the
    // view page, so it is the way back from editing. Both are bound to the same variable and show
    // the same state.
    YCaptionButton& button = editor.GetWindow().AddCaptionButton(std::make_unique<YCaptionButton>(
        "EditButton", CreateEditContent(), editor.adapter.activePresetEdit.GetVariable()));
    button.separatorBefore = true;
    button.help = GetModuleInstance().LoadDocumentation("FActivePresets");
    button.OnClick.AddHandler<&YActivePresetsView::OnEditClick>(this);
}

void YActivePresetsView::AddList()
{
    auto& column = viewPanel->AddLayout<YLayoutLeft>();
    auto& edit = column.Add<YButton>("Edit", CreateEditContent());
    edit.layoutRatio.y = 0;
    edit.switchable = true;
    edit.SetSwitchedSource(editor.adapter.activePresetEdit.GetVariable());
    edit.OnClick.AddHandler<&YActivePresetsView::OnEditClick>(this);

    selector = &column.Add<YSelector>("Selector");
    selector->axis = YAxis::Vertical;
    selector->alwaysTinted = true;
    selector->font = YStdFont::Bold;
    selector->minClientSize.x = 100;
    selector->layoutRatio.x = 0;
    // Items are added in the order of activePresets, so the index of an item is the number of its
    // preset. Update and OnPresetChosen both rely on that.
    for (const YEffectAdapter::ActivePreset& preset : editor.adapter.activePresets) {
        YContentRef item = YContentRef::Create();
        // The item is markup, so the name is escaped: a "<" in it would otherwise be read as the
        // start of a tag.
        SetDORU(item.MakeWritable(), "<center>" + EscapeMarkup(preset.name));
        item.MakeWritable().font = static_cast<int32_t>(YStdFont::Bold);
        selector->AddItem(item);
    }
    selector->OnChange.AddHandler<&YActivePresetsView::OnPresetChosen>(this);
}

void YActivePresetsView::AddMeters()
{
    // The reduction meter and the axis beside it must use the same range, from -20 to 0 dB, or the
    // marks would not fit the bar.
    constexpr double kReductionFloor = -20; // dB
    using Side = YMeterAxis::Side;

    auto& panel = viewPanel->AddLayout<YLayoutRight>().Add<YControl>("Meters");
    panel.SetHelp(kMetersHelp);
    panel.layoutRatio.x = 0;
    panel.shrinkToMinimalSize = true;
    panel.tabStop = false;
    panel.AddLayout<YLayoutOccupyBorder>(0, 0, 0, 4);

    MeterGroup& group = editor.AddMeterGroup(MeterGroup::kMostChannels);
    // The group is made for the greatest number of channels and then set to what the adapter
    // processes.
    group.SetUp(editor.adapter.GetProcessingOutputChannelCount(), 0);
    auto& row = panel.AddLayout<YLayoutHorizontal>();
    const auto addMeter = [&](const char* name, YMeterSlot slot) {
        editor.AddMeter(row.Add<YPeakMeter>(name, group, slot, YPeakText::Shown));
    };
    const auto addSpacer = [&] { row.Add<YSpacer>("Spacer", YSize{2, 2}); };

    // With a reduction meter the row starts with that meter and its own axis, and the level axis
    // follows. The right-hand level axis is then left out below.
    const bool showsReduction = editor.adapter.HasGainReductionMeters();
    if (showsReduction) {
        row.Add<YMeterAxis>({}, Side::Left, kReductionFloor, 0.0);
        editor.AddMeter(row.Add<YGainReductionMeterLogarithmic>("R", group, kReductionFloor));
        addSpacer();
    }
    row.Add<YMeterAxis>({}, Side::Left, YPeakText::Shown);
    addMeter("In", YMeterSlot::Input);
    addSpacer();
    // The side-chain meter appears only when the adapter has exactly two input groups.
    if (editor.adapter.GetInputGroupCount() == 2) {
        addMeter("Side", YMeterSlot::SideChain);
        addSpacer();
    }
    addMeter("Out", YMeterSlot::Output);
    if (!showsReduction) {
        row.Add<YMeterAxis>({}, Side::Right, YPeakText::Shown);
    }
}

void YActivePresetsView::AddMultiParameterArea()
{
    imageBox = &viewPanel->AddLayout<YLayoutLeft>().Add<YColorBox>("ImageBg");
    // The image area starts hidden, and the centred image inside it starts without content.
    imageBox->visible = false;
    image = &imageBox->Add<YStatic>("Image", YString());
    image->layoutPlacement = YAlignment::Center;
    imageBox->SetClientControl(image);

    // An empty container that takes the space left over by the list, the image and the meters.
    editors = &viewPanel->Add<YContainer>("Editors");
    viewPanel->SetClientControl(editors);
}

// The button is bound to activePresetEdit, so nothing is set here. The call goes through the
// editor rather than straight to this view's Update, so that the editor's other parts can follow
// as well.
void YActivePresetsView::OnEditClick() { editor.Update(YEffectAdapterView::ActivePresets); }

void YActivePresetsView::OnPresetChosen()
{
    const YReportedChange reported(editor.adapter);
    // The number has to be stored first, because LoadActivePreset takes no argument. Both steps
    // lie within the life of `reported`.
    editor.adapter.currentActivePreset = selector->GetSelected();
    editor.adapter.LoadActivePreset();
}
