/*
 * Builds the controls for choosing a style, its zoom and its colours, and turns changes into
 * settings. Each change goes into `wanted`, and ApplySoon is then asked to put it into effect. The
 * other way round, ShowConfiguration selects in the list the style that `edited` has now.
 */
#include "gui/dialogs/YTexturedStyleConfiguration.h"

#include "core/text/Translation.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/lists/YListBox.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YTracker.h"
#include "gui/window/ContentLoading.h"
#include "values/UnitValues.h"

// Takes the title untranslated and translates it here. The ratio of 0 keeps the panel from sharing
// in spare height; the warning has it too, so that height is left to the style list.
static YPanel& AddPanel(YLayout& column, const char* name, const char* title)
{
    YPanel& panel = column.Add<YPanel>(name);
    panel.SetCaption(TranslateText(title));
    panel.layoutRatio.y = 0;
    return panel;
}

YTexturedStyleConfiguration::YTexturedStyleConfiguration(YControl* ownerControl, YTexturedStyle& edited)
    : YBaseStyleConfiguration(ownerControl, edited, WithoutControls{})
    , zoom(edited.GetZoom())
{
    // The bottom strip is claimed before the column, which gets the rest, though its buttons are
    // added last.
    YLayout& buttons = AddLayout<YLayoutBottom>();
    YLayout& column = AddLayout<YLayoutVertical>();
    AddWarning(column);
    AddStyleList(column, edited.ListStyleNames());
    AddSizePanel(column);
    AddColorButtons(AddPanel(column, "colors", "Color settings"));
    AddOkAndCancel(buttons);
}

void YTexturedStyleConfiguration::AddWarning(YLayout& column)
{
    YStatic& warning = column.Add<YStaticMultiLine>("warning");
    SetDORU(warning.GetContentRef().MakeWritable(),
        TranslateText("When you select a different style, the sizes of most controls change. Some parts "
                      "follow only after you restart the application."));
    warning.plastic = true;
    warning.layoutRatio.y = 0;
}

void YTexturedStyleConfiguration::AddStyleList(YLayout& column, const YStringList& names)
{
    styleList = &column.Add<YStringListBox>("styles");
    styleList->SetCaption(TranslateText("Available styles"));
    styleList->minVisibleRows = 8;
    styleList->minClientSize.x = 300;
    for (const YString& styleName : names) {
        styleList->AddItem(styleName);
    }
    // Named with its class because a virtual call in a constructor does not reach further derived
    // classes anyway. It runs before the handler is connected, so showing the present style does
    // not apply it again.
    YTexturedStyleConfiguration::ShowConfiguration();
    styleList->OnSelectionChange.AddHandler<&YTexturedStyleConfiguration::ApplySelection>(this);
}

void YTexturedStyleConfiguration::AddSizePanel(YLayout& column)
{
    auto& form = AddPanel(column, "size", "Size").AddLayout<YLayoutGrid>(2);
    AddZoomTracker(form, "resizex", "X", zoom.x, "<name>X</name> defines how wide everything is drawn.");
    AddZoomTracker(form, "resizey", "Y", zoom.y, "<name>Y</name> defines how high everything is drawn.");
}

void YTexturedStyleConfiguration::AddZoomTracker(
    YLayout& form, const char* trackerName, const char* label, double& factor, const char* help)
{
    // The value keeps the address of `factor`, a part of the member `zoom`, so moving the tracker
    // changes `zoom` directly. It runs from 80 to 200 percent in steps of 10.
    auto value = std::make_unique<YValueStepPercents>(&factor, 0.8, 2.0);
    value->SetStep(0.1);
    value->SetDefault(1);
    YTracker& tracker = form.owner.Add<YTracker>(trackerName, std::move(value));
    AddControlWithLabel(form, YContentData::CreateWithText(label), tracker);
    tracker.SetHelp(TranslateText(help));
    tracker.OnChange.AddHandler<&YTexturedStyleConfiguration::ApplyZoom>(this);
}

void YTexturedStyleConfiguration::ShowConfiguration()
{
    styleList->SetSelected(styleList->FindItemByText(edited.GetStyleName()));
}

void YTexturedStyleConfiguration::ApplySelection()
{
    // Only this attribute changes; a zoom written to `wanted` earlier stays.
    wanted.SetAttribute("Style", styleList->GetCurrentItem()->text);
    ApplySoon();
}

void YTexturedStyleConfiguration::ApplyZoom()
{
    // Both factors are written whichever tracker moved, as `zoom` still holds the other one.
    WriteZoom(wanted, zoom);
    ApplySoon();
}
