/*
 * Puts the parameters of one band into an effect panel and adds caption buttons that act on the
 * band as a whole. The base class gets the band's own host, while the buttons pass their work to
 * `settings`, which is bound to the same adapter and band. The panel enters itself in the
 * adapter's band entry when it is built and removes itself when it is destroyed, so the adapter
 * must outlive it. The link state belongs to the adapter and is shared by the panels of all bands.
 */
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

constexpr const char* kHelp = "<name>Band panel</name> contains the parameters of the selected band. Click a "
                              "band in the band editor above to select it.";
constexpr const char* kRandomHelp =
    "<name>Random button</name> generates random settings for this band from the presets beside it, or draws "
    "all of them anew when there are fewer than two. Hold <control>Ctrl</control> to vary the current "
    "settings slightly, or <control>Alt</control> to draw all of them anew, with more extreme results. Hold "
    "<control>Shift</control> to take the last randomization back. Some parameters are never randomized.";
constexpr const char* kCopyHelp =
    "<name><img icon=clipboardcopy> button</name> copies the settings in this panel to the clipboard.";
constexpr const char* kPasteHelp =
    "<name><img icon=clipboardpaste> button</name> pastes the settings of a band from the clipboard.";
constexpr const char* kResetHelp = "<name>Reset button</name> loads the default settings of this band.";
constexpr const char* kLinkHelp =
    "<name>Link button</name> makes every parameter and key that you change in this panel change in all "
    "bands. The envelope, <value>9</value>, <value>11</value> and <value>13</value>, "
    "<reference>Random</reference> and <reference>Reset</reference> are not linked.";

} // namespace

YBandPanel::YBandPanel(YControl* parent, const YString& name, YMultiBandAdapter& adapter, int32_t band)
    : YEffectPanel(parent, name, adapter, *adapter.bands[band].host)
    , adapter(adapter)
    , band(band)
    , settings(adapter, band)
{
    SetPanelBackground(true);
    SetHelp(TranslateText(kHelp));
    // Bands count from 0 in the code and from 1 on screen, so band 0 is captioned "Band 1".
    SetCaption(TranslateText("Band") + " " + IntegerToString(band + 1));
    AddCaptionButtons();
    // Comes last, when the caption buttons exist: ShowLink dereferences `link`, which is null
    // until AddCaptionButtons has run.
    adapter.bands[band].panel = this;
}

// Without this the adapter would keep a pointer to a deleted panel. The entry holds one pointer,
// so a band can have one panel at a time.
YBandPanel::~YBandPanel() { adapter.bands[band].panel = nullptr; }

// The preset window of the caption's preset bar hangs on `settings`, so it is closed here in
// addition to what the base class closes.
void YBandPanel::CloseWindows()
{
    YEffectPanel::CloseWindows();
    settings.presets.presetWindow.reset();
}

// The button reads its state from the adapter's variable, so a repaint is enough to show a change
// made in another panel.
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

    // Bound to the adapter's variable instead of a click handler: switching it in one panel
    // switches it for all of them.
    link = &AddCaptionButton(std::make_unique<YCaptionButton>(
        "link", YContentData::CreateWithText("Link"), adapter.link.GetVariable()));
    link->help = TranslateText(kLinkHelp);
}

// The caption takes ownership of the button. The reference returned lets the caller attach a
// handler or set a separator afterwards.
YCaptionButton& YBandPanel::AddButton(const char* buttonName, YContentRef content, const char* buttonHelp)
{
    auto button = std::make_unique<YCaptionButton>(buttonName, std::move(content));
    button->help = TranslateText(buttonHelp);
    return AddCaptionButton(std::move(button));
}

// The held keys decide between the kinds of randomization that the help text describes, so they
// are passed on at the moment of the click.
void YBandPanel::OnRandomClick() { settings.OnRandomClick(HeldKeys); }

void YBandPanel::OnCopyClick()
{
    // A failure of the clipboard or of its content ends here as a message over this panel and does
    // not leave the click handler.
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
    // A no, or the deletion of this panel during the question, gives false, so `settings` is not
    // touched in either case.
    if (ConfirmBandCommand(TranslateText("Are you sure you want to reset the band settings?"), *this)) {
        settings.OnResetClick();
    }
}
