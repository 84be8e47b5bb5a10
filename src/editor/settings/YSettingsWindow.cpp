/*
 * Shows four panels of settings and applies each change as it is made; there is no OK step. The
 * check boxes come from AddOption, which pairs each with a function in options; OnOptionChange
 * finds the pair by the box's address and runs the function, and a YException it throws is shown
 * as a message. Boxes that exclude each other also join a YCheckBoxGroup. The band count and the
 * crossover slope have other controls, bound to copies in this window, from which their handlers
 * pass the value on.
 */
#include "editor/settings/YSettingsWindow.h"

#include "adapter/multiband/YMultiBandAdapter.h"
#include "core/text/Translation.h"
#include "editor/frame/YProductLink.h"
#include "editor/settings/ChannelModes.h"
#include "editor/settings/YSurroundSettingsWindow.h"
#include "gui/dialogs/Messages.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/presets/OnlinePresetExchange.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YSelector.h"
#include "gui/widgets/YSpacer.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YTracker.h"
#include "gui/window/ContentLoading.h"
#include "io/Configuration.h"
#include "online/WebService.h"
#include "presets/YPresetManager.h"
#include "values/YValueEnum.h"
#include "values/YValueNumber.h"

namespace {

struct Protection {
    const char* title;
    const char* description;
    int32_t blockSize; // the most samples between two steps of a modulator
};

// At 48000 samples a second, 2048 samples are about 43 ms between steps, 256 about 5.3 ms, and 1
// forces a step at each sample. AddProtectionPanel keeps references to these rows, so the table
// must have static storage.
constexpr Protection kProtections[] = {
    {"Minimal protection", "Minimal quality, minimal CPU hit.", 2048},
    {"Normal protection", "Normal quality, average CPU hit, usually good enough.", 256},
    {"High protection", "High quality, higher CPU hit.", 32},
    {"Very high protection", "Very high quality, very high CPU hit, artifacts very rare.", 8},
    {"Extreme protection",
        "Maximum quality, extreme CPU hit, artifacts caused only by digital audio limitations.", 1},
};

// The columns' shares of the width, as their longest texts need it.
constexpr int32_t kLeftShare = 100;
// Of 370 pixels to divide, shares of 100 and 85 give 200 and 170.
constexpr int32_t kRightShare = 85;

YControl& AddPanel(YLayout& grid, const YString& name, const YString& title, int32_t share)
{
    YPanel& panel = grid.Add<YPanel>(name);
    panel.layoutRatio.x = share;
    panel.SetCaption(TranslateText(title));
    return panel;
}

} // namespace

YSettingsWindow::YSettingsWindow(YMultiBandAdapter& adapter, YProductLink& product)
    : YWindow("Settings", TranslateText("Settings"))
    , adapter(adapter)
    , product(product)
    , crossoverSlope(adapter.crossoverSlope)
    , defaultBandCount(GetDefaultBandCount())
{
    saveSubControlState = false;

    auto& grid = AddLayout<YLayoutGrid>(2);
    // The grid fills row by row, so the order of these calls sets the places: general and channel
    // mode on the left, crossover and protection on the right. Both panels of a column get the
    // same share.
    AddGeneralPanel(AddPanel(grid, "general", "General settings", kLeftShare));
    AddCrossoverPanel(AddPanel(grid, "Crossover", "Crossover", kRightShare));
    AddChannelModePanel(AddPanel(grid, "Channel", "Channel mode", kLeftShare));
    AddProtectionPanel(AddPanel(grid, "Modulator", "Modulator & automation protection", kRightShare));
}

// ---- The panels

void YSettingsWindow::AddGeneralPanel(YControl& panel)
{
    // Each row gives the box its first state and the function that applies a change. A plain bool
    // is copied, so the function must write the new value itself; TabletMode hands over its
    // variable, so its function ignores the argument and only stores.
    const struct {
        const char* name;
        const char* markup;
        YCheckSource state;
        Apply apply;
    } rows[] = {
        {"showconfirmations",
            "<p><b>Show confirmations for destructive actions</b><p>Asks before settings are reset.",
            IsConfirmationEnabled(), SetConfirmationEnabled},
        {"hqupsampling",
            "<p><b>High-quality upsampling</b><p>Provides maximum quality when upsampling, but requires more "
            "CPU and induces latency.",
            bool{adapter.settings.highQualityUpsampling},
            [this](bool isOn) { adapter.settings.highQualityUpsampling = isOn; }},
        {"DryWetAffectsInputGain",
            "<p><b>Dry/wet affects band gains</b><p>When enabled, input gain of all bands is affected by the "
            "dry/wet setting.",
            bool{adapter.dryWetAffectsInputGain},
            [this](bool isOn) { adapter.dryWetAffectsInputGain = isOn; }},
        {"DryWetAffectsInputPan",
            "<p><b>Dry/wet affects band panorama</b><p>When enabled, input panorama of all bands is affected "
            "by the dry/wet setting.",
            bool{adapter.dryWetAffectsInputPan}, [this](bool isOn) { adapter.dryWetAffectsInputPan = isOn; }},
        {"automationcompatibilitymode",
            "<p><b>Automation compatibility mode</b><p>For all instances. Changing it makes saved automation "
            "move other parameters.",
            bool{adapter.sortsAdapters}, [this](bool isOn) { ChangeAutomationCompatibility(isOn); }},
        {"TabletMode",
            "<p><b>Tablet mode</b><p>Enables better support for tablets at the expense of worse support for "
            "mouse.",
            TabletMode.GetVariable(), [](bool) { StoreTabletMode(); }},
        {"SurroundActivated",
            "<p><b>Activate surround</b><p>Needed for more than two channels. Some older hosts do not "
            "support it.",
            GetSurroundSetting(), [this](bool isOn) { ActivateSurround(isOn); }},
    };

    AddExchangeRow(panel);
    for (const auto& row : rows) {
        AddOption(panel, row.name, TranslateText(row.markup), row.state, row.apply);
    }
    AddDefaultBands(panel);
}

void YSettingsWindow::AddExchangeRow(YControl& panel)
{
    YCheckBox& box = AddOption(panel, "enableonlinepresetexchange",
        TranslateText("<p><b>Enable online preset exchange</b><p>This feature shares your presets and "
                      "receives presets from other users."),
        IsOnlinePresetExchangeEnabled(), [this](bool isOn) {
            // The preference goes first: if that throws, this instance's exchange address stays as
            // it was.
            SetOnlinePresetExchangeEnabled(isOn);
            adapter.settingsPresets->exchangeURL = isOn ? GetWebServiceURL(kPresetExchangeScript) : YString();
        });
    // placingLayout is the strip AddOption made for the box, so the button stands in the same
    // line.
    YButton& button = box.placingLayout->Add<YButton>("onlinepresetexchangenow", YString("Exchange now!"));
    button.layoutRatio = {0, 0};
    button.OnClick.AddHandler<&YSettingsWindow::OnExchangeNowClick>(this);
}

void YSettingsWindow::AddDefaultBands(YControl& panel)
{
    auto& grid = panel.AddLayout<YLayoutGrid>(2);
    // The tracker writes to defaultBandCount, from 1 to kMaxBands, and OnDefaultBandsChange then
    // stores that value as the default for new instances.
    YTracker& tracker = panel.Add<YTracker>(
        "DefaultBands", std::make_unique<YValueNumber<int32_t>>(&defaultBandCount, 1, kMaxBands));
    AddControlWithLabel(grid, YContentData::CreateWithText(TranslateText("Default bands")), tracker);
    tracker.SetHelp(TranslateText(
        "<name>Default bands</name> defines into how many bands a new instance splits the sound."));
    tracker.OnChange.AddHandler<&YSettingsWindow::OnDefaultBandsChange>(this);
}

void YSettingsWindow::AddCrossoverPanel(YControl& panel)
{
    using enum YBandCrossover::Kind;
    // kind is captured by value, because options keeps the function long after this panel is
    // built. The argument is ignored: whichever box reports a change, its own kind is chosen.
    const auto addKind = [&](YBandCrossover::Kind kind, const YString& name, const YString& markup) {
        crossoverGroup.Add(AddOption(panel, name, TranslateText(markup), kind == adapter.GetCrossoverKind(),
            [this, kind](bool) { adapter.ChooseCrossover(kind); }));
    };
    addKind(Analog, "analogcrossover",
        "<p><b>Analog crossover</b><p>Minimum phase, fast, provides natural results.");
    // Called between the kinds so that the selector stands right under the analog box; the spacer
    // of 32 indents it.
    AddSlopeSelector(panel);
    addKind(LinearPhase, "lpcrossover", "<p><b>Linear-phase crossover</b><p>Slow, steep, induces latency.");
    addKind(Hybrid, "hybridcrossover",
        "<p><b>Hybrid crossover</b><p>Slow, less steep than linear-phase at high frequencies, induces "
        "latency.");
}

void YSettingsWindow::AddSlopeSelector(YControl& panel)
{
    YLayout& strip = panel.AddLayout<YLayoutTop>();
    strip.Add<YSpacer>("Spacer", YSize{32, 1});
    YSelector& selector = strip.Add<YSelector>(
        "CrossoverMode", std::make_unique<YValueEnum<YBandCrossover::Slope>>(&crossoverSlope));
    selector.alwaysTinted = true;
    selector.OnChange.AddHandler<&YSettingsWindow::OnCrossoverSlopeChange>(this);
}

void YSettingsWindow::AddChannelModePanel(YControl& panel)
{
    // Read once, so switching surround in the general panel changes neither the surround box nor
    // the button until the window is built anew.
    const bool hasSurround = GetSurroundSetting();
    for (int32_t i = 0; i < kChannelModeCount; ++i) {
        // The loop index is the mode's number, so the modes must run from 0 to kChannelModeCount -
        // 1 without gaps.
        const YChannelMode mode{i};
        YCheckBox& box = AddOption(panel, {}, ChannelModeHelpText(mode), mode == adapter.GetChannelMode(),
            [this, mode](bool) { product.ChooseChannelMode(mode); });
        channelModeGroup.Add(box).SetEnabled(hasSurround || mode != YChannelMode::Surround);
    }
    if (hasSurround) {
        panel.AddLayout<YLayoutTop>()
            .Add<YButton>("SurroundSettings", YString("Surround settings"))
            .OnClick.AddHandler<&YSettingsWindow::OnSurroundSettingsClick>(this);
    }
}

void YSettingsWindow::AddProtectionPanel(YControl& panel)
{
    // The box whose size equals the current one starts checked; with a value from outside the
    // table, such as 100, none does.
    for (const Protection& row : kProtections) {
        protectionGroup.Add(AddOption(panel, {},
            FormatText("<p><b>{0}</b><p>{1}", YString(row.title), YString(row.description)),
            row.blockSize == adapter.maxLFOBlockSize,
            [this, &row](bool) { adapter.maxLFOBlockSize = row.blockSize; }));
    }
}

// The box and its entry in options are made together, because OnOptionChange counts on finding the
// sender there. The returned reference lets callers put the box in a group or place something
// beside it.
YCheckBox& YSettingsWindow::AddOption(
    YControl& panel, const YString& name, const YString& markup, const YCheckSource& state, Apply apply)
{
    YContentRef label = YContentRef::Create();
    SetDORU(label.MakeWritable(), markup);
    YCheckBox& box = panel.AddLayout<YLayoutTop>().Add<YCheckBox>(name, std::move(label), state);
    box.OnChange.AddHandler<&YSettingsWindow::OnOptionChange>(this);
    options.push_back({&box, std::move(apply)});
    return box;
}

// ---- Changes

void YSettingsWindow::OnOptionChange(YOnNotifyParams& change)
{
    // A copy, so the function stays whole while it runs, even if options changes meanwhile; some
    // of these functions open a message window.
    const Option option = *std::ranges::find(options, change.sender, &Option::box);
    RunReportingErrors([&] { option.apply(option.box->IsChecked()); });
}

void YSettingsWindow::OnExchangeNowClick() { OnOnlinePresetExchangeNow(*adapter.settingsPresets, this); }

void YSettingsWindow::OnDefaultBandsChange()
{
    RunReportingErrors([this] { SetDefaultBandCount(defaultBandCount); });
}

void YSettingsWindow::OnCrossoverSlopeChange() { adapter.ChooseCrossoverSlope(crossoverSlope); }

// The temporary window lives until the end of the full expression, thus through the whole modal
// call.
void YSettingsWindow::OnSurroundSettingsClick() { YSurroundSettingsWindow(adapter).ShowModal(this); }

// The message comes last, so it is shown only when the setting was stored without an error;
// otherwise OnOptionChange reports the error instead.
void YSettingsWindow::ChangeAutomationCompatibility(bool isOn)
{
    adapter.sortsAdapters = isOn;
    SetAutomationCompatibilityMode(isOn);
    ShowInformationMessage(
        TranslateText(
            "The automation compatibility mode has been changed. From the next start of the plugin, "
            "automation in saved projects moves other parameters, until you change it back. Switch it off "
            "only if your host does not select correct parameters after updating the plugin."),
        this);
}

void YSettingsWindow::ActivateSurround(bool isOn)
{
    SetSurroundSetting(isOn);
    ShowInformationMessage(TranslateText("Please restart your host for the settings to take effect. You may "
                                         "also need to make your host rescan the plugins."),
        this);
}

// Takes YException and the types derived from it; other exceptions pass on to the caller. Nothing
// is rolled back here, so what was changed before the throw stays changed.
void YSettingsWindow::RunReportingErrors(const std::function<void()>& change)
{
    try {
        change();
    } catch (const YException& error) {
        ShowErrorMessage(error.GetMessage(), this);
    }
}
