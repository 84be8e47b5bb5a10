/*
 * Surrounds the plug-in's editor with the controls of the product and connects them to it. Clicks
 * go to the product link or the adapter, and what changes there comes back as bits in Update.
 * Upsampling and gain compensation are bound to the live variables and only need redrawing, while
 * the slot selector holds a copy that has to be set. CreateProductEditor puts the editor together,
 * with this header as one of its parts.
 */
#include "editor/frame/YEditorHeader.h"

#include "adapter/YReportedChange.h"
#include "adapter/multiband/YMultiBandAdapter.h"
#include "core/text/Translation.h"
#include "editor/bands/YMultiBandEditor.h"
#include "editor/frame/YProductLink.h"
#include "editor/settings/YSettingsButtons.h"
#include "gui/dialogs/Messages.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/presets/YMorphWindow.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YSelector.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/window/ContentLoading.h"
#include "gui/window/YCaptionButton.h"
#include "io/Configuration.h"
#include "io/module/Module.h"
#include "online/WebService.h"
#include "plugin/HeldKeys.h"
#include "plugin/ProductVersion.h"
#include "values/YValueList.h"
#include "values/YValueNumber.h"

namespace {

constexpr int32_t kButtonHeight = 24;

constexpr char kSetHelp[] = "<name>Set button</name> sets the output gain so that the output is as loud as "
                            "the input. With AGC on, it takes what AGC has measured. Otherwise it measures "
                            "for 4 seconds, so let typical sound play meanwhile.";
constexpr char kABHelp[] = "<name>A/B button</name> switches between this preset and the previous one. With "
                           "your eyes closed, you can compare them without prejudice.";
constexpr char kCopyHelp[] = "<name><img icon=clipboardcopy> button</name> copies the settings of the "
                             "selected preset to the clipboard.";
constexpr char kPasteHelp[] = "<name><img icon=clipboardpaste> button</name> pastes settings from the "
                              "clipboard into the selected preset.";

YString LoadHelp(const YString& name) { return GetModuleInstance().LoadDocumentation(name); }

// A ratio of 0 keeps the button at its fixed height, so that spare height in the column goes to
// other controls. The name identifies the control and is not translated, unlike the texts that
// callers pass as content or help.
YButton& AddButton(YLayout& column, const char* name, YContentRef content, const YString& help)
{
    auto& button = column.Add<YButton>(name, std::move(content));
    button.minClientSize.y = kButtonHeight;
    button.layoutRatio.y = 0;
    button.SetHelp(help);
    return button;
}

} // namespace

YEditorHeader::YEditorHeader(YAdapterEditor& editor, YProductLink& product)
    : editor(editor)
    , product(product)
{
    AddTitle();
    AddRandomButton();
    AddColumn();
}

void YEditorHeader::Update(uint32_t changed)
{
    if (changed & YEffectAdapterView::GlobalControls) {
        upsampling->Actualise();
        compensation->Repaint();
    }
    // The selector's index is its own, so a slot that was chosen elsewhere, for instance with A/B,
    // shows only after this copy.
    if (changed & YEffectAdapterView::PresetSlots) {
        slots->SetSelectedSource(product.GetActiveSlot());
    }
}

// The user may have changed it in another instance.
void YEditorHeader::OnShow()
{
    constexpr char kKey[] = "OnlinePresetExchange";

    RunGuarded("YEditorHeader::OnShow", [&] { // the file shows that there is such a switch
        YXMLItem configuration;
        ReadAllPluginsConfiguration(configuration);
        // Only a missing entry is written, as switched off. An existing one stays as it is,
        // whether on or off.
        if (!configuration.HasAttribute(kKey)) {
            SetOnlinePresetExchangeEnabled(false);
        }
    });
    // Set at each opening, so a switch that was changed meanwhile counts from the next time the
    // editor is shown. The pointer is used without a test: this header needs an adapter that has
    // settings presets.
    editor.adapter.settingsPresets->exchangeURL =
        IsOnlinePresetExchangeEnabled() ? GetWebServiceURL(kPresetExchangeScript) : YString();
}

// ---- Building

void YEditorHeader::AddTitle()
{
    // The name serves twice, as the title and as the key of the help document, so a renamed
    // adapter needs a document of the new name.
    const YString& name = editor.adapter.GetName();
    YControl& window = editor.GetWindow();
    YContentRef title = YContentRef::Create();
    // Takes the place of the plain caption that the constructor of YAdapterEditor has set, with
    // the version in normal type behind the name.
    SetDORU(title.MakeWritable(), "<p singleline=1>" + name + " <normal>(" + kProductVersion + ")");
    window.SetCaptionContent(title);
    window.SetHelp(LoadHelp(name));
}

void YEditorHeader::AddRandomButton()
{
    // Index 0 puts it before "Bypass" and "!", which the editor's constructor has already added.
    YCaptionButton& button = editor.GetWindow().InsertCaptionButton(
        0, std::make_unique<YCaptionButton>("random", YContentData::CreateWithText(TranslateText("Random"))));
    button.help = LoadHelp("FPluginRandom");
    button.separatorBefore = true;
    button.OnClick.AddHandler<&YEditorHeader::OnRandomClick>(this);
}

void YEditorHeader::AddColumn()
{
    YControl& window = editor.GetWindow();
    // Layouts take their space in turn. The window has its others by now, so this one moves to the
    // front; otherwise the column would get only what they leave of the right edge. The foot
    // precedes the column for the same reason: it takes the bottom, and the column fills the rest.
    auto& container = window.AddLayout<YLayoutRight>().Add<YContainer>("container");
    window.MoveLastLayoutTo(0);

    auto& foot = container.AddLayout<YLayoutBottom>();
    auto& column = container.AddLayout<YLayoutVertical>();
    AddGainButtons(column);
    AddSlotSelector(column);
    AddSlotButtons(column);
    AddUpsampling(foot);
}

void YEditorHeader::AddUpsampling(YLayout& foot)
{
    // The number works on the product's shared variable, within 1 and kMostUpsampling, and the
    // switcher takes ownership of it. A factor of 4 reads "4x".
    auto factor = std::make_unique<YValueNumber<int32_t>>(
        product.upsampling.GetVariable(), 1, YProductLink::kMostUpsampling);
    factor->SetDefault(1);
    factor->SetFormat("{0}x");
    upsampling = &foot.Add<YSwitcher>("upsampling", std::move(factor));
    upsampling->SetButtonsVisible(false);
    upsampling->controlType = YControlType::Edit; // the style keeps no room for the buttons then
    upsampling->minClientSize.y = kButtonHeight;
    upsampling->SetHelp(LoadHelp("FUpsampling"));
    upsampling->OnChange.AddHandler<&YEditorHeader::OnUpsamplingChange>(this);
}

void YEditorHeader::AddGainButtons(YLayout& column)
{
    // The button receives the plain content first. MakeWritable then has to detach this reference
    // from it, so that only the alternative content, for the switched state, turns green.
    YContentRef content = YContentData::CreateWithText("AGC");
    compensation = &AddButton(column, "AGC", content, LoadHelp("FAGC"));
    content.MakeWritable().colorIndex = static_cast<int32_t>(YStdColor::Green);
    compensation->SetAlternativeContent(content);
    compensation->switchable = true;
    // The switch shows the setting itself, which is why Update only repaints this button.
    compensation->SetSwitchedSource(editor.adapter.settings.gainCompensation.GetVariable());
    compensation->OnClick.AddHandler<&YEditorHeader::OnAGCChange>(this);

    // Decided once, while building. The handler belongs to the editor and not to this header, so
    // that other "Set" and "Auto" buttons can share it.
    if (editor.adapter.HasCorrectableGain()) {
        AddButton(
            column, "SetAGC", YContentData::CreateWithText(TranslateText("Set")), TranslateText(kSetHelp))
            .OnClick.AddHandler<&YAdapterEditor::OnSetAGC>(&editor);
    }
}

// It keeps an index of its own: other threads write the product's.
void YEditorHeader::AddSlotSelector(YLayout& column)
{
    // Static, so that the names outlive this function should the list keep pointers to them. The
    // array has the size of kSlotCount: if that grew to 9 without a new name, the ninth entry
    // would be null.
    static constexpr const char* kNames[YProductLink::kSlotCount] = {"A", "B", "C", "D", "E", "F", "G", "H"};

    slots = &column.Add<YSelector>(
        "presets", std::make_unique<YValueList>(product.GetActiveSlot(), kNames, YProductLink::kSlotCount));
    slots->axis = YAxis::Vertical;
    slots->alwaysTinted = true;
    slots->font = YStdFont::Bold;
    slots->SetHelp(LoadHelp("FAHPresets"));
    slots->OnChange.AddHandler<&YEditorHeader::OnSlotSelectorChange>(this);
}

void YEditorHeader::AddSlotButtons(YLayout& column)
{
    const auto icon = [](YStdIcon shown) { return YContentData::CreateWithStdIcon(shown); };
    AddButton(column, "AH", YContentData::CreateWithText("A/B"), TranslateText(kABHelp))
        .OnClick.AddHandler<&YEditorHeader::OnABClick>(this);
    AddButton(column, "Morph", icon(YStdIcon::Arrow), LoadHelp("FAHMorphing"))
        .OnClick.AddHandler<&YEditorHeader::OnMorphClick>(this);
    AddButton(column, "copy", icon(YStdIcon::ClipboardCopy), TranslateText(kCopyHelp))
        .OnClick.AddHandler<&YEditorHeader::OnCopyClick>(this);
    AddButton(column, "paste", icon(YStdIcon::ClipboardPaste), TranslateText(kPasteHelp))
        .OnClick.AddHandler<&YEditorHeader::OnPasteClick>(this);
}

// ---- What the controls do

void YEditorHeader::OnRandomClick()
{
    // It lives to the end of the function and so spans the whole change that the product makes.
    const YReportedChange reported(editor.adapter);
    product.OnRandomClick(HeldKeys);
}

// The switcher has written the shared variable by now, and the product only has to put the new
// factor to use.
void YEditorHeader::OnUpsamplingChange() { product.UpdateUpsamplingFactor(); }
// The button has switched the setting itself; what remains is to drop the old measurement.
void YEditorHeader::OnAGCChange() { editor.adapter.MeasureGainAnew(); }
void YEditorHeader::OnSlotSelectorChange() { product.SelectSlot(slots->GetSelected()); }
void YEditorHeader::OnABClick() { product.OnABClick(); }
void YEditorHeader::OnMorphClick() { OnPresetMorph(product, &editor.GetWindow()); }
void YEditorHeader::OnCopyClick() { product.OnCopySettings(); }

void YEditorHeader::OnPasteClick()
{
    // The clipboard may hold settings that do not fit, such as those of a band, and the product
    // then throws. The reported change is declared inside the block, so it has ended before the
    // message opens.
    try {
        const YReportedChange reported(editor.adapter);
        product.OnPasteSettings();
    } catch (const YException& error) {
        ShowErrorMessage(error.GetMessage(), &editor.GetWindow());
    }
}

// The editor comes first, because the header builds upon its window and caption. Parts are updated
// and shown in the order in which they are added here. They keep references, so adapter and
// product must outlive the editor.
std::unique_ptr<YAdapterEditor> CreateProductEditor(
    YMultiBandAdapter& adapter, YProductLink& product, YControl& window)
{
    auto editor = std::make_unique<YMultiBandEditor>(adapter, window);
    editor->AddPart<YEditorHeader>(*editor, product);
    editor->AddPart<YSettingsButtons>(*editor, adapter, product);
    return editor;
}
