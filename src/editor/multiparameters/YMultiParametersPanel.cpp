/*
 * Shows a strip of controls for each multiparameter and keeps it current. A strip is a caption
 * button that opens the settings or ends learning; inside it stand a pencil for the menu and
 * either a slider or a switch, as the mode demands. Update passes on only changes that concern
 * multiparameters, and the strips compare before they replace a caption or swap controls. Menu
 * choices return as numbers, which OnMenuItem turns into attaching a controller or moving the
 * multiparameter.
 */
#include "editor/multiparameters/YMultiParametersPanel.h"

#include "adapter/YEffectAdapter.h"
#include "adapter/multiparameters/MultiParameterOrder.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "editor/midi/YControllerEditor.h"
#include "editor/multiparameters/MultiParameterControls.h"
#include "editor/multiparameters/YMultiParameterEditor.h"
#include "gui/dialogs/Messages.h"
#include "gui/layout/SwitchVisibleControl.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/layout/YLayoutSwitch.h"
#include "gui/lists/YMenu.h"
#include "gui/richtext/YDORU.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YTracker.h"

namespace {

// A move to place p has the id 20 + p: the entry for multiparameter 3 is place 2 and has id 22.
// The ids of the moves have to stay the highest, since OnMenuItem takes everything from
// kMoveToFirst upwards for a move.
constexpr int64_t kAttachController = 10, kMoveToFirst = 20; // in the menu

constexpr char kButtonHelp[] =
    "<name>Multiparameter button</name> displays the settings of the multiparameter. The right mouse button "
    "or the <reference><img icon=pencil> button</reference> shows a menu to learn parameters. While the "
    "multiparameter learns, a click on this button ends that.";

constexpr char kPencilHelp[] =
    "<name><img icon=pencil> button</name> shows the <reference>learn</reference> menu. "
    "<reference>Learn</reference> adds every parameter that you move to the multiparameter, with the range "
    "through which you moved it. A click without a move is not learnt. <reference>Clear & learn</reference> "
    "removes all parameters first. Click the multiparameter's button to stop.<p><example>For example, to "
    "make a multiparameter set a frequency between 1 kHz and 10 kHz, choose Learn, drag the frequency slider "
    "from 1 kHz to 10 kHz, and click the multiparameter's button.</example><p>The menu also moves the "
    "multiparameter to another place. If other multiparameters control it, they lose that.";

} // namespace

// The controls of one multiparameter.
class YMultiParametersPanel::Strip : public YEventTarget {
public:
    Strip(YMultiParametersPanel& panel, YLayout& row, YMultiParameter& multiParameter)
        : panel(panel)
        , multiParameter(multiParameter)
        , button(row.Add<YButton>("multiparam" + IntegerToString(multiParameter.index)))
    {
        OnAttach.AddHandler<&Strip::AttachController>(this);
        button.SetHelp(TranslateText(kButtonHelp));
        // All strips have the same help, so only the first is marked as documented.
        button.documented = multiParameter.index == 0;
        button.OnClick.AddHandler<&Strip::OpenMultiParameterEditor>(this);
        button.OnRightClick.AddHandler<&Strip::OnMultiParameterLearnButton>(this);
        AddEditors();
        AddPencil();
        // Has to come last, as it uses the slider and the switch that AddEditors creates.
        Refresh();
    }

    void Refresh()
    {
        ShowCaption();
        YControl* const used = multiParameter.IsSwitch() ? static_cast<YControl*>(switchButton) : tracker;
        // Equal flags mean that no choice has been made yet, as after construction, when the two
        // controls start alike. Later exactly one is visible, and a swap is needed only if it is
        // the wrong one.
        if (tracker->visible == switchButton->visible || !used->visible) {
            SwitchVisibleControl(*editors, used);
        }
        // Both are refreshed, even the hidden one, so that it is current when a change of mode
        // brings it up.
        RefreshKnob(*tracker);
        RefreshSwitch(*switchButton, multiParameter);
    }

private:
    void AddPencil()
    {
        YButton& pencil = button.AddLayout<YLayoutRight>().Add<YButton>(
            "Menu", YContentData::CreateWithStdIcon(YStdIcon::Pencil));
        pencil.SetStyleElementKind(false);
        pencil.SetHelp(TranslateText(kPencilHelp));
        pencil.documented = button.documented;
        // Either mouse button shows the menu here, while the caption button does so only for the
        // right one.
        pencil.OnClick.AddHandler<&Strip::OnMultiParameterLearnButton>(this);
        pencil.OnRightClick.AddHandler<&Strip::OnMultiParameterLearnButton>(this);
    }

    void AddEditors()
    {
        constexpr uint8_t kOffAlpha = 127;

        editors = &button.AddLayout<YLayoutBottom>().Add<YContainer>("Editors").AddLayout<YLayoutSwitch>();
        // The value has to come from CreateKnobValue, because Refresh hands this tracker to
        // RefreshKnob.
        tracker = &editors->Add<YTracker>("value", CreateKnobValue(multiParameter));
        tracker->layoutRatio.y = 100;
        ConnectKnob(*tracker, multiParameter);

        // Off and on use the same icon. An alpha of 127 out of 255 dims it to about half for the
        // off state.
        YContentRef off = YContentData::CreateWithStdIcon(YStdIcon::Enable);
        off.MakeWritable().imageAlpha = kOffAlpha;
        switchButton = &editors->Add<YButton>("switch", std::move(off));
        switchButton->SetAlternativeContent(YContentData::CreateWithStdIcon(YStdIcon::Enable));
        ConnectSwitch(*switchButton, multiParameter);
    }

    void ShowCaption()
    {
        const YString text = multiParameter.owner->GetMultiParameterCaption(multiParameter.index);
        // A bold caption marks a multiparameter that is learning.
        const int32_t font = multiParameter.IsLearning() ? static_cast<int32_t>(YStdFont::Bold) : -1;
        // Refreshes also come for mere changes of value, so an equal caption is left alone. The
        // font is compared too, because learning can start or end without a change of the text.
        if (text == button.GetContent()->GetText() && font == button.GetContent()->font) {
            return;
        }
        YContentRef caption = YContentData::CreateWithText(text);
        caption.MakeWritable().font = font;
        button.SetContent(std::move(caption));
    }

    void OpenMultiParameterEditor()
    {
        // While the multiparameter learns, the click is used up by ending that. It takes another
        // one to open the window.
        if (multiParameter.IsLearning()) {
            multiParameter.FinishLearn();
        } else {
            panel.editor.GetLiveWindows().Open<YMultiParameterEditor>(
                multiParameter.owner->multiParameterEditors[multiParameter.index], multiParameter);
        }
    }

    void OnMultiParameterLearnButton()
    {
        // All strips share this menu, so each passes its own callbacks: one adds its entries, the
        // other receives the chosen id. Both hold a pointer to the strip, which has to exist as
        // long as they can be called.
        panel.learnMenu.Show(multiParameter, button,
            {[this](YMenu& menu) { AddMenuItems(menu); }, [this](int64_t id) { OnMenuItem(id); }});
    }

    void AddMenuItems(YMenu& menu) const
    {
        menu.AddItem(TranslateText("Attach MIDI controller"),
            TranslateText("Opens the MIDI settings, selects a free controller and activates MIDI learn."),
            YStdIcon::Process, kAttachController);
        menu.AddSeparator();
        // The place it already has is listed but disabled, so that ids and numbers stay in step.
        for (int32_t place = 0; place < YEffectAdapter::kMultiParameterCount; ++place) {
            // The arrow contains a ">", which has to be escaped because the menu reads its texts
            // as markup.
            const YString text = TranslateText("Reorder -> Multiparameter ") + IntegerToString(place + 1);
            menu.AddItem(EscapeMarkup(text), YStdIcon::Process, kMoveToFirst + place).enabled =
                place != multiParameter.index;
        }
    }

    void OnMenuItem(int64_t id)
    {
        // An id that is neither this one nor a move is ignored.
        if (id == kAttachController) {
            OnAttach.Post({this}); // a menu closes under its window's lock
        } else if (id >= kMoveToFirst) {
            MoveMultiParameter(
                *multiParameter.owner, multiParameter.index, static_cast<int32_t>(id - kMoveToFirst));
        }
    }

    void AttachController()
    {
        // This runs as an event handler, so a failure ends in a message over the editor's window
        // and doesn't propagate to the event's caller.
        try {
            // The name is passed untranslated and counts from 1, so index 0 becomes
            // "Multiparameter 1".
            AttachMIDIController(panel.editor, "Multiparameter " + IntegerToString(multiParameter.index + 1));
        } catch (const YException& failure) {
            ShowErrorMessage(failure.GetMessage(), &panel.editor.GetWindow());
        }
    }

    YEvent<YOnNotifyParams> OnAttach;
    YMultiParametersPanel& panel;
    YMultiParameter& multiParameter;
    YButton& button;
    YLayout* editors = nullptr; // shows one of these two
    YTracker* tracker = nullptr;
    YButton* switchButton = nullptr;
};

YMultiParametersPanel::YMultiParametersPanel(YAdapterEditor& editor, YControl& area)
    : editor(editor)
{
    auto& row = area.AddLayout<YLayoutTop>();
    for (YMultiParameter& multiParameter : editor.adapter.multiParameters) {
        // Held by pointer because the handlers are bound to the strip's address, which must not
        // change when the vector grows.
        strips.push_back(std::make_unique<Strip>(*this, row, multiParameter));
    }
}

// Defined here, where Strip is a complete type, as deleting the strips requires.
YMultiParametersPanel::~YMultiParametersPanel() = default;

// The text of a slider may be that of the first target, which the window changes.
void YMultiParametersPanel::Update(uint32_t parts)
{
    using enum YEffectAdapterView::Part;
    // One of these bits is enough to refresh all strips.
    if (parts & (MultiParameterCaptions | MultiParameterControls | MultiParameterEditors)) {
        for (const std::unique_ptr<Strip>& strip : strips) {
            strip->Refresh();
        }
    }
}
