#include "editor/bands/YBandPanel.h"

#include "adapter/multiband/YMultiBandAdapter.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "editor/bands/YBandMenu.h"
#include "editor/frame/YAdapterEditor.h"
#include "gui/dialogs/Messages.h"
#include "gui/presets/PresetBar.h"
#include "gui/widgets/ValueControls.h"
#include "gui/window/YCaptionButton.h"
#include "plugin/HeldKeys.h"

namespace {

constexpr const char* kHelp =
    "<name>Band panel</name> contains parameters of particular band. You can select a "
    "band using the selector above.";
constexpr const char* kRandomHelp =
    "<name>Random button</name> generates random settings. If you hold <control>Ctrl</control>, parameters "
    "will only be slightly modified rather than completely randomized. This is suitable to modify already "
    "interesting settings.<p>If you hold <control>Alt</control>, you will force the plugin to use the full "
    "randomization, which set random values for all reasonable automatable parameters. This can often result "
    "in kind of \"extreme\" settings. Therefore the smart randomization is used by default, when you don't "
    "hold any keys. Smart randomization provides more limited set of results, but in most cases provides "
    "good results.If you hold <control>Shift</control>, the plugin will undo previous randomization. Note "
    "that some parameters cannot be randomized.";
constexpr const char* kCopyHelp =
    "<name><img icon=clipboardcopy> button</name> copies settings of selected band or master into system "
    "clipboard, so you can paste it somewhere.";
constexpr const char* kPasteHelp =
    "<name><img icon=clipboardpaste> button</name> pastes settings of selected "
    "band or master from system clipboard.";
constexpr const char* kResetHelp =
    "<name>Reset button</name> loads default settings to selected band or master.";
constexpr const char* kLinkHelp = "<name>Link button</name> enables parameter linking between bands. Every "
                                  "change performed with this enabled changes all bands.";

} // namespace

YBandPanel::YBandPanel(YControl* parent, const YString& name, YMultiBandAdapter& adapter, int32_t band)
    : YEffectPanel(parent, name, adapter, *adapter.bands[band].host)
    , adapter(adapter)
    , band(band)
    , settings(adapter, band)
{
    SetPanelBackground(true);
    SetHelp(TranslateText(kHelp));
    SetCaption(TranslateText("Band") + " " + IntegerToString(band + 1));
    AddCaptionButtons();
    adapter.bands[band].panel = this;
}

YBandPanel::~YBandPanel() { adapter.bands[band].panel = nullptr; }

void YBandPanel::CloseWindows()
{
    YEffectPanel::CloseWindows();
    settings.presets.presetWindow.reset();
}

void YBandPanel::ShowLink() { RepaintCaptionButton(*link); }

void YBandPanel::AddCaptionButtons()
{
    YCaptionButton& random = AddButton("random", MakeLabel("Random"), kRandomHelp);
    random.separatorBefore = true;
    random.OnClick.AddHandler<&YBandPanel::OnRandomClick>(this);
    AddButton("copy", YContentData::CreateWithStdIcon(YStdIcon::ClipboardCopy), kCopyHelp)
        .OnClick.AddHandler<&YBandPanel::OnCopyClick>(this);
    AddButton("paste", YContentData::CreateWithStdIcon(YStdIcon::ClipboardPaste), kPasteHelp)
        .OnClick.AddHandler<&YBandPanel::OnPasteClick>(this);
    CreatePresetBar(settings.presets, *this);
    AddButton("reset", MakeLabel("Reset"), kResetHelp).OnClick.AddHandler<&YBandPanel::OnResetClick>(this);

    link = &AddCaptionButton(std::make_unique<YCaptionButton>(
        "link", YContentData::CreateWithText("Link"), adapter.link.GetVariable()));
    link->help = TranslateText(kLinkHelp);
}

YCaptionButton& YBandPanel::AddButton(const char* buttonName, YContentRef content, const char* buttonHelp)
{
    auto button = std::make_unique<YCaptionButton>(buttonName, std::move(content));
    button->help = TranslateText(buttonHelp);
    return AddCaptionButton(std::move(button));
}

void YBandPanel::OnRandomClick() { settings.OnRandomClick(HeldKeys); }

void YBandPanel::OnCopyClick()
{
    try {
        settings.OnCopyClick();
    } catch (const YException& error) {
        ShowErrorMessage(error.GetMessage(), this);
    }
}

void YBandPanel::OnPasteClick()
{
    try {
        settings.OnPasteClick();
    } catch (const YException& error) {
        ShowErrorMessage(error.GetMessage(), this);
    }
}

void YBandPanel::OnResetClick()
{
    if (ConfirmBandCommand(TranslateText("Are you sure you want to reset the band settings?"), *this)) {
        settings.OnResetClick();
    }
}
