/*
 * Lays out a row with one strip for each modulator of the adapter, and a menu button for all of
 * them at its end. A strip ties a modulator to its button and check box and receives their events,
 * so the handlers know which modulator is meant. Changes come back through Update, which refreshes
 * every strip when the captions are among the changed parts. The panel owns the strips and both
 * menus.
 */
#include "editor/modulators/YModulatorsPanel.h"

#include "adapter/YEffectAdapter.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "editor/bands/YModulatorMenu.h"
#include "editor/modulators/YLFOEditor.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YCheckBox.h"

// The controls of one modulator.
struct YModulatorsPanel::Strip : YEventTarget {
    Strip(YModulatorsPanel& panel, YLFO& modulator, YButton& button, YCheckBox& box)
        : panel(panel)
        , modulator(modulator)
        , button(button)
        , box(box)
    {
    }

    void OpenModulatorEditor()
    {
        // The button has two meanings: while the modulator learns, a click only ends that, and the
        // next one opens the editor.
        if (modulator.IsLearning()) {
            modulator.FinishLearn();
        } else {
            // Each modulator has its own slot for an editor in the owner, picked by its index.
            panel.editor.GetLiveWindows().Open<YLFOEditor>(
                modulator.owner->modulatorEditors[modulator.index], modulator);
        }
    }

    // Serves the pencil as well, yet the menu is given the large button in either case.
    void OnModulatorLearnButton() { panel.learnMenu.Show(modulator, button); }
    void OnModulatorEnableChange() { modulator.SwitchByBox(box.IsChecked()); }

    void Refresh()
    {
        const YString text = modulator.owner->GetModulatorCaption(modulator.index);
        // Content is rebuilt only for a new text. The bold font is chosen along with it, so a
        // change of the learning state shows once the caption text changes too.
        if (text != button.GetContent()->GetText()) {
            YContentRef caption = YContentData::CreateWithText(text);
            if (modulator.IsLearning()) {
                caption.MakeWritable().font = static_cast<int32_t>(YStdFont::Bold);
            }
            button.SetContent(std::move(caption));
            button.GetContentRef().MakeWritable().alignment = YAlignment::LeftCenter; // a button centres it
        }
        // Done even when the caption is the same, because the modulator may have been switched
        // elsewhere.
        box.Repaint();
    }

    // The strip owns none of these, so all four must outlive its use.
    YModulatorsPanel& panel;
    YLFO& modulator;
    YButton& button;
    YCheckBox& box;
};

YModulatorsPanel::YModulatorsPanel(YAdapterEditor& editor, YControl& area)
    : editor(editor)
{
    auto& row = area.AddLayout<YLayoutTop>();
    for (YLFO& modulator : editor.adapter.modulators) {
        AddStrip(row, modulator);
    }
    YButton& menuButton = row.Add<YButton>("LFOMenu", YContentData::CreateWithStdIcon(YStdIcon::Process));
    menuButton.layoutRatio.x = 0;
    menuButton.SetHelp(TranslateText("<name><img icon=process> button</name> displays a menu with presets "
                                     "and randomization of the modulators."));
    menuButton.OnClick.AddHandler<&YModulatorsPanel::OnModulatorMenuButton>(this);
    // The buttons are made without a caption and get their first one here.
    UpdateModulatorCaptions();
}

// Defined here because the header only declares Strip, and destroying the vector needs the
// complete type.
YModulatorsPanel::~YModulatorsPanel() = default;

void YModulatorsPanel::Update(uint32_t parts)
{
    if (parts & YEffectAdapterView::ModulatorCaptions) {
        UpdateModulatorCaptions();
    }
}

void YModulatorsPanel::CloseWindows()
{
    // The learn menu is a member that is used again, so it is closed; the other menu is made anew
    // for each click and can be destroyed.
    learnMenu.Close();
    menu.reset();
}

void YModulatorsPanel::AddStrip(YLayout& row, YLFO& modulator)
{
    // Control names count from 0: the first modulator has "lfo0" and "enable0", although its
    // window is numbered 1.
    const YString number = IntegerToString(modulator.index);
    YButton& button = row.Add<YButton>("lfo" + number);
    button.SetHelp(TranslateText(
        "<name>Modulator button</name> displays the settings of the modulator, and its checkbox enables the "
        "modulator. The right mouse button or the <reference><img icon=pencil> button</reference> shows a "
        "menu to learn parameters. While the modulator learns, a click on this button ends that."));

    YButton& pencil = button.AddLayout<YLayoutRight>().Add<YButton>(
        "Menu", YContentData::CreateWithStdIcon(YStdIcon::Pencil));
    pencil.SetStyleElementKind(false);
    pencil.SetHelp(
        TranslateText("<name><img icon=pencil> button</name> shows the <reference>learn</reference> menu. "
                      "<reference>Learn</reference> adds every parameter that you move to the modulator, "
                      "with the range through which you moved it. A click without a move is not learnt. "
                      "<reference>Clear & learn</reference> removes all parameters first. Click the "
                      "modulator's button to stop.<p><example>For example, to make a modulator lead a "
                      "frequency between 1 kHz and 10 kHz, choose Learn, drag the frequency slider from 1 "
                      "kHz to 10 kHz, and click the modulator's button.</example>"));
    // True only for the first modulator, as the strips share the same help texts.
    button.documented = pencil.documented = modulator.index == 0;

    YCheckBox& box = button.AddLayout<YLayoutLeft>().Add<YCheckBox>(
        "enable" + number, YString(), modulator.enableBox.GetVariable());
    box.layoutRatio = {0, 100};

    // The handlers below keep this raw pointer. It stays valid when the vector grows, since only
    // the unique_ptr moves and not the strip.
    Strip* const strip = strips.emplace_back(std::make_unique<Strip>(*this, modulator, button, box)).get();
    button.OnClick.AddHandler<&Strip::OpenModulatorEditor>(strip);
    for (YEvent<YOnClickParams>* const click :
        {&button.OnRightClick, &pencil.OnClick, &pencil.OnRightClick}) {
        click->AddHandler<&Strip::OnModulatorLearnButton>(strip);
    }
    box.OnChange.AddHandler<&Strip::OnModulatorEnableChange>(strip);
}

void YModulatorsPanel::UpdateModulatorCaptions()
{
    for (const std::unique_ptr<Strip>& strip : strips) {
        strip->Refresh();
    }
}

void YModulatorsPanel::OnModulatorMenuButton()
{
    // The member keeps the menu alive after this handler returns, and the assignment destroys the
    // one from an earlier click.
    menu = std::make_unique<YModulatorMenu>(editor.GetWindow(), editor.adapter);
    menu->Show(&editor.GetWindow());
}
