/*
 * Edits a style in place and can put back what it was. Colour buttons and presets write into the
 * style's main colours and queue OnApplyDue, whose handler copies these colours into `wanted` and
 * hands that to Apply. Apply brings a configuration into the style and then reads `wanted` back
 * from it, so that the two agree whether the style took the configuration or refused it with a
 * YException. The configuration, zoom and window sizes to return to are recorded in the
 * constructor, before anything can change them.
 */
#include "gui/dialogs/YBaseStyleConfiguration.h"

#include "core/text/ColorText.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/dialogs/Messages.h"
#include "gui/dialogs/YColorSelectButton.h"
#include "gui/dialogs/YFileDialog.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/presets/PresetBar.h"
#include "gui/presets/PresetFormats.h"
#include "gui/style/YBaseStyle.h"
#include "gui/widgets/YStatic.h"
#include "gui/window/YWindows.h"

namespace {

// The position in this list is the index of the colour in YMainColors. It ties label, button and
// colour together, so the order must stay that of the style.
constexpr const char* kMainColorUses[] = {"General control background", "Control title background",
    "Background of editors", "Highlight of selectors"};
// The loops here run over either array and index the other, so both need the same length.
static_assert(std::size(kMainColorUses) == std::tuple_size_v<YMainColors>);

// Gives "value0" for the first colour. Presets are stored under these names, so another spelling
// would no longer find the colours in them.
YString GetPresetColorName(int32_t index) { return "value" + IntegerToString(index); }

std::optional<YString> ChooseDefinitionFile(YControl& owner, YFileDialogMode mode, const char* title)
{
    return AskForFile(owner, "BaseStyleLoadDialog", mode, TranslateText(title),
        CreateFileFilters(TranslateText("Style definition files"), "yrf"));
}

} // namespace

// The other constructor prepares the state and the window, and this one adds the controls. A
// derived class can call the other one and arrange its own.
YBaseStyleConfiguration::YBaseStyleConfiguration(YControl* ownerControl, YBaseStyle& edited)
    : YBaseStyleConfiguration(ownerControl, edited, WithoutControls{})
{
    AddColorButtons(*this);

    YLayout& row = AddLayout<YLayoutHorizontal>();
    AddDefinitionButton(
        row, "loaddef", "Load definition", "<name>Load definition button</name> loads a style from a file.")
        .OnClick.AddHandler<&YBaseStyleConfiguration::OnLoadDefinition>(this);
    AddDefinitionButton(row, "savedef", "Save definition",
        "<name>Save definition button</name> saves the current style into a file.")
        .OnClick.AddHandler<&YBaseStyleConfiguration::OnSaveDefinition>(this);
    AddOkAndCancel(row);
}

YBaseStyleConfiguration::YBaseStyleConfiguration(YControl* ownerControl, YBaseStyle& edited, WithoutControls)
    : YControl(nullptr, "YBaseStyleConfiguration")
    , edited(edited)
    , savedZoom(edited.GetZoom())
{
    MakeTopLevelWindow(ownerControl, TranslateText("Style configuration"), YWindowKind::Normal);
    saveSubControlState = false;
    RememberWindowSizes();
    // Both copies start out equal. The first is kept for cancelling, while the second takes up
    // each change.
    edited.StoreConfiguration(savedConfiguration);
    edited.StoreConfiguration(wanted);
    OnApplyDue.AddHandler<&YBaseStyleConfiguration::ApplyMainColors>(this);
    presets.OnPresetLoaded.PassOnTo(OnChange);
}

void YBaseStyleConfiguration::AddColorButtons(YControl& panel)
{
    CreatePresetBar(presets, panel);
    auto& grid = panel.AddLayout<YLayoutGrid>(4);
    for (int32_t i = 0; i < std::ssize(kMainColorUses); ++i) {
        // The button holds the address of the colour inside the style. By the time its OnChange
        // arrives the style has the new colour already, and the style must outlive this window.
        YControl& button =
            panel.Add<YColorSelectButton>("maincoloreditor" + IntegerToString(i), &edited.GetMainColors()[i]);
        AddControlWithLabel(grid, YContentData::CreateWithText(TranslateText(kMainColorUses[i])), button);
        button.SetCaption(FormatText(TranslateText("Main color {0}"), i));
        button.SetHelp(TranslateText("<name>Color button</name> shows an editor of this color."));
        button.minClientSize.y = 32;
        // The colours belong to the style's configuration and not to the saved state of this
        // window.
        button.enableSaveState = false;
        button.OnChange.AddHandler<&YBaseStyleConfiguration::ApplySoon>(this);
    }
}

YButton& YBaseStyleConfiguration::AddDefinitionButton(
    YLayout& row, const char* buttonName, const char* text, const char* helpText)
{
    YButton& button = row.Add<YButton>(buttonName, YString(text));
    button.layoutRatio.y = 0;
    button.SetHelp(TranslateText(helpText));
    return button;
}

void YBaseStyleConfiguration::AddOkAndCancel(YLayout& row)
{
    YButton& ok = AddIconButton(row, "ok", YModalValue::OK);
    ok.SetHelp(
        TranslateText("<name><img icon=ok> button</name> accepts the settings and closes the window."));

    YButton& cancel = AddIconButton(row, "cancel", YModalValue::Cancel);
    cancel.SetHelp(TranslateText("<name><img icon=cancel> button</name> cancels any changes."));
    cancel.modalValue =
        YModalValue::None; // its handler ends the window, and may have to show a message first
    cancel.OnClick.AddHandler<&YControl::OnCloseButton>(this);

    ok.layoutRatio.y = cancel.layoutRatio.y = 0;
}

// The modal result is not looked at, because the buttons have applied their changes already. Apply
// also sets `changed` when it puts the saved configuration back, so a cancelled run can return
// true too.
bool YBaseStyleConfiguration::Run()
{
    ShowModal(GetOwner());
    return changed;
}

bool YBaseStyleConfiguration::StoreColors(YXMLItem& preset) const
{
    for (int32_t i = 0; i < std::ssize(edited.GetMainColors()); ++i) {
        preset.SetAttribute(GetPresetColorName(i), ColorToHexText(edited.GetMainColors()[i]));
    }
    return true;
}

bool YBaseStyleConfiguration::LoadPreset(YXMLItem& preset, YControlLink*)
{
    for (int32_t i = 0; i < std::ssize(edited.GetMainColors()); ++i) {
        YColor& color = edited.GetMainColors()[i];
        // An attribute that is missing falls back to the colour the style has now. A preset with
        // nothing but "value0" changes the first colour and leaves the others.
        color = ColorFromHexText(preset.GetAttribute(GetPresetColorName(i), ColorToHexText(color)));
    }
    ApplySoon();
    return true;
}

bool YBaseStyleConfiguration::AddPreset(YXMLItem& preset, int32_t, YControlLink*, bool)
{
    return StoreColors(preset);
}

YContentRef YBaseStyleConfiguration::GetPresetCaption(const YXMLItem& preset, YControlLink*)
{
    YColor colors[std::size(kMainColorUses)];
    for (int32_t i = 0; i < std::ssize(colors); ++i) {
        colors[i] = ColorFromHexText(preset.GetAttribute(GetPresetColorName(i)));
    }
    return CreateColorsCaption(colors, {24, 24}, *this);
}

// Taking back the waiting event before posting a new one leaves a single one in the queue. Five
// changes in quick succession so lead to one Apply, with the last state of the colours.
void YBaseStyleConfiguration::ApplySoon()
{
    OnApplyDue.CancelQueued();
    OnApplyDue.Post({this});
}

// The file of the running style is not read again: it may be gone or damaged by now.
void YBaseStyleConfiguration::Apply(YXMLItem& configuration)
{
    const YZoom formerZoom = edited.GetZoom();
    try {
        // A configuration that names no style counts as one for the running style, so only its
        // colours and zoom are applied.
        if (configuration.GetAttribute("Style", edited.GetStyleName()) == edited.GetStyleName()) {
            edited.ApplyColorsAndZoom(configuration);
        } else {
            edited.ApplyConfiguration(configuration);
        }
        if (edited.GetZoom() != formerZoom) {
            RestoreWindowSizes();
        }
        changed = true;
        edited.StoreConfiguration(wanted);
    } catch (const YException& failure) {
        // `wanted` returns to what the style really holds. Otherwise the next change of a colour
        // would send the refused settings again. The controls follow before the message appears.
        edited.StoreConfiguration(wanted);
        ShowConfiguration();
        ShowErrorMessage(failure.GetMessage(), this);
    }
}

void YBaseStyleConfiguration::RememberWindowSizes()
{
    for (YControl* window : YWindows::Get().windows) {
        // Only windows drawn with this very style object are affected by its zoom. They may close
        // while this one is open, hence the watch instead of a plain pointer.
        if (&window->GetStyle() == &edited) {
            savedSizes.push_back({YControlWatch(window), window->size});
        }
    }
}

// A resizable window grows with the zoom by itself, but would stay that large when the zoom goes back.
void YBaseStyleConfiguration::RestoreWindowSizes()
{
    const YZoom zoom = edited.GetZoom();
    // The share never exceeds 1. From a saved zoom of 2.0 down to 1.0 it is 0.5, and a window once
    // 400 wide is set to 200. From 1.0 up to 2.0 it is 1, and the window gets its 400 back unless
    // its minimal size is larger.
    const double xShare = std::min(1.0, zoom.x / savedZoom.x);
    const double yShare = std::min(1.0, zoom.y / savedZoom.y);
    for (const auto& [window, saved] : savedSizes) {
        if (window) {
            const YSize fitting =
                Larger({static_cast<int32_t>(saved.x * xShare), static_cast<int32_t>(saved.y * yShare)},
                    window->minimalSize);
            // A direction in which the window cannot be resized keeps its present size.
            window->SetSize({window->resizableX ? fitting.x : window->size.x,
                window->resizableY ? fitting.y : window->size.y});
        }
    }
}

// The buttons write their colours straight into the style.
void YBaseStyleConfiguration::ApplyMainColors()
{
    // `wanted` still has the colours of the last time, and Apply would put those back over the new
    // ones.
    for (size_t i = 0; i < edited.GetMainColors().size(); ++i) {
        wanted.SetAttribute(GetMainColorName(i), ColorToHexText(edited.GetMainColors()[i]));
    }
    Apply(wanted);
}

bool YBaseStyleConfiguration::QueryClose()
{
    // An event left in the queue would apply colours once more after the old configuration has
    // been restored.
    OnApplyDue.CancelQueued();
    Apply(savedConfiguration);
    // A YException is reported within Apply, and the window closes all the same.
    return true;
}

void YBaseStyleConfiguration::OnLoadDefinition()
{
    const auto path = ChooseDefinitionFile(*this, YFileDialogMode::Open, "Load style definition");
    if (!path) {
        return;
    }
    try {
        edited.ApplyDefinitionFile(*path);
        changed = true;
        // Later changes of a colour start from `wanted`, so it has to take over the loaded
        // definition or they would undo it.
        edited.StoreConfiguration(wanted);
    } catch (const YException&) {
        ShowErrorMessage(TranslateText("Error loading specified style definition."), this);
    }
}

void YBaseStyleConfiguration::OnSaveDefinition()
{
    const auto path = ChooseDefinitionFile(*this, YFileDialogMode::Save, "Save style definition");
    if (!path) {
        return;
    }
    try {
        // Saving does not alter the style, so `changed` is left alone.
        edited.SaveDefinitionFile(*path);
    } catch (const YException&) {
        ShowErrorMessage(TranslateText("Error saving the style definition."), this);
    }
}
