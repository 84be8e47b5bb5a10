/*
 * Builds a window whose controls carry help texts with markup, and offers it as three pages that
 * differ in how help is asked for. One page presses F1 with the pointer on a knob, one clicks the
 * help button of the panel, and one asks for help where none is left. The scripts find controls by
 * the names given here, so a renamed control needs its script changed too.
 */
#include "gui/layout/YLayoutClient.h"
#include "gui/widgets/YKnob.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/widgets/YTracker.h"
#include "gui/window/YCaptionButton.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gallery/help/YExplainedWindow.h"
#include "values/UnitValues.h"

static void AddInputPanel(YLayout& column)
{
    auto& panel = column.Add<YPanel>("Input");
    panel.SetCaption("Input");
    panel.SetHelp("<name>Input panel</name> prepares the signal before anything else hears it.");
    panel
        .AddCaptionButton(
            std::make_unique<YCaptionButton>("Enable", YContentData::CreateWithStdIcon(YStdIcon::Enable)))
        .help = "<name><img icon=enable> button</name> enables or disables the panel.";

    YLayout& row = panel.AddLayout<YLayoutHorizontal>();
    auto& gain = row.Add<YKnob>("Gain", std::make_unique<YValueVolume>(0.6));
    gain.SetCaption(YContentData::CreateWithText("Gain"));
    // The reference tag holds the name of another control, the knob added next.
    gain.SetHelp("<name>Gain</name> defines the level of the input, from <range>silence to 0 dB</range>. "
                 "Lower it when the meters turn red; <reference>Mix</reference> comes after "
                 "it.<p><example>For example, -6 dB halves the amplitude.</example>");
    // The value lies between 0 and 1, so 0.75 stands for 75%.
    auto& mix = row.Add<YKnob>("Mix", std::make_unique<YValuePercents>(0.75, 0, 1));
    mix.SetCaption(YContentData::CreateWithText("Mix"));
    mix.SetHelp("<name>Mix</name> blends the input with the effect. At <value>100%</value> you hear the "
                "effect alone.");
}

YExplainedWindow::YExplainedWindow()
    : YWindow("Corvelle Example", "Example")
{
    SetHelp("<name>Example window</name> shows how controls explain themselves.");
    YLayout& column = AddLayout<YLayoutVertical>();
    AddInputPanel(column);
    column.Add<YSwitcher>("Note", std::make_unique<YValueMIDINote>(61))
        .SetHelp("<name>Note</name> defines the pitch to which the input is tuned.");
    // Has a help text although it is not visible, so the window holds help for a control that the
    // user cannot see.
    auto& secret = column.Add<YTracker>("Secret");
    secret.SetHelp("<name>Secret</name> is hidden.");
    secret.SetVisible(false);
}

namespace {

const YGalleryPage controlPage(
    "help-control", YGalleryPage::Make<YExplainedWindow>, [](YDesktopDriver& desktop) {
        // The pointer has to be on the knob before the key is pressed.
        desktop.MoveTo("Gain");
        desktop.PressKey(YKeyCode::F1);
    });

const YGalleryPage panelPage("help-panel", YGalleryPage::Make<YExplainedWindow>,
    [](YDesktopDriver& desktop) { desktop.Click(desktop.Find("Help", &desktop.Find("Input"))); });

const YGalleryPage missingPage(
    "help-missing", YGalleryPage::Make<YExplainedWindow>, [](YDesktopDriver& desktop) {
        YControl& window = desktop.GetTopWindow();
        desktop.Run([&] {
            // Help is switched off and the text set by the constructor is replaced before ShowHelp
            // runs. Otherwise there would still be something to show.
            window.helpEnabled = false;
            window.SetHelp({});
            window.ShowHelp(YMissingHelp::SaySo, window);
        });
    });

} // namespace
