#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/lists/YMenu.h"
#include "gui/lists/YWindowMenu.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YControlValue.h"
#include "gui/window/YStyle.h"
#include "values/ValueStates.h"

// How a value control offers the states of its value. The present one is marked, and the keys start there.

namespace {

constexpr int32_t kFewestStatesForGroups = 20;
constexpr int32_t kShortestGroup = 5; // of which one is needed
constexpr int32_t kResultOfFirstState = 100;

using States = std::vector<YContentRef>;

// The first word, if it begins with a letter.
YString GetGroupKey(const YContentData& state)
{
    const YString text = state.GetText();
    const char16_t first = text.IsEmpty() ? u' ' : text[0];
    if (!(first >= u'a' && first <= u'z') && !(first >= u'A' && first <= u'Z')) {
        return {};
    }
    const int blank = text.Find(u' ');
    return blank < 0 ? text : text.SubString(0, blank);
}

// Whether the state belongs to the group of the one before it.
bool ContinuesGroup(const States& states, int32_t index)
{
    if (index < 1 || index >= std::ssize(states)) {
        return false;
    }
    const YString key = GetGroupKey(*states[index]);
    return !key.IsEmpty() && CompareNoCase(key, GetGroupKey(*states[index - 1])) == 0;
}

bool HasGroups(const States& states)
{
    int32_t length = 0;
    for (int32_t index = 0; index < std::ssize(states) && length < kShortestGroup; ++index) {
        length = ContinuesGroup(states, index) ? length + 1 : 1;
    }
    return std::ssize(states) >= kFewestStatesForGroups && length == kShortestGroup;
}

// Each group has a column, like the first state; single states between groups share one.
bool BeginsColumn(const States& states, int32_t index)
{
    return !ContinuesGroup(states, index)
        && (index <= 1 || ContinuesGroup(states, index - 1) || ContinuesGroup(states, index + 1));
}

// A column that would leave the screen goes on in the next one.
void FillColumns(YWindowMenu& window, const States& states, int32_t presentState, int32_t screenHeight)
{
    const YStyle& style = window.GetStyle();
    const int32_t space = style.GetStdMetric(YStdMetric::LayoutSpace);
    const int32_t room = screenHeight - style.ClientToWindowSize(window, {}, YBorderKind::Content).y;

    YLayout* column = nullptr;
    int32_t used = 0;
    for (int32_t index = 0; index < std::ssize(states); ++index) {
        auto& button = window.Add<YButton>(IntegerToString(index), states[index]);
        button.modalValue = static_cast<YModalValue>(kResultOfFirstState + index);
        button.layoutRatio.y = 0;
        button.SetDefaultSize();
        button.UpdateMinimalSize();
        if (index == presentState) {
            button.SetSwitched(true);
            button.SetFocus();
        }
        if (BeginsColumn(states, index) || used + button.size.y > room) {
            column = &window.AddLayout<YLayoutLeft>();
            used = 0;
        }
        column->PlaceControl(button);
        used += button.size.y + space;
    }
}

} // namespace

void YControlValue::ShowStateMenu()
{
    if (!HasStateMenu() || !menuEnabled) {
        return;
    }
    States states;
    for (int32_t index = 0; index < GetValue()->GetStateCount(); ++index) {
        states.push_back(GetValue()->GetStateText(index));
    }
    HasGroups(states) ? RunGroupedMenu(states) : ShowFlatMenu(states);
}

void YControlValue::ShowFlatMenu(const States& states)
{
    stateMenu = std::make_unique<YMenu>();
    auto& menu = static_cast<YMenu&>(*stateMenu);
    menu.SetColumnCount(std::max(1, GetValue()->GetStateMenuColumns()));
    for (const YContentRef& state : states) {
        menu.AddItem(state, menu.GetItemCount());
    }
    menu.SetSelected(GetPresentState(*GetValue()));
    menu.OnClose.AddHandler<&YControlValue::OnStateMenuClosed>(this);
    menu.Show(this);
}

void YControlValue::OnStateMenuClosed(YOnNotifyParams& closing)
{
    ChooseState(static_cast<int32_t>(static_cast<YMenu*>(closing.sender)->chosenId));
}

// The control holds the window, so that the run ends with the control.
void YControlValue::RunGroupedMenu(const States& states)
{
    stateMenu = std::make_unique<YWindowMenu>(name + "Menu");
    const YControlWatch self(this), window(stateMenu.get());
    window->AdoptOwnerStyle(this);
    FillColumns(static_cast<YWindowMenu&>(*window), states, GetPresentState(*GetValue()),
        GetScreenWorkArea(this).GetHeight());
    window->UpdateMinimalSize();
    window->SetScreenPosition(root->GetScreenPosition() + GetCursorWindowPosition());

    const YModalValue result = window->ShowModal(this);
    if (self && window) {
        stateMenu.reset();
        ChooseState(static_cast<int32_t>(result) - kResultOfFirstState);
    }
}

// The value may have been replaced while the menu was open.
void YControlValue::ChooseState(int32_t state)
{
    if (state >= 0 && HasStateMenu() && state < GetValue()->GetStateCount()) {
        Edit(YValueEnd::Value, [state](YValue& edited) {
            edited.SetState(state);
            return true;
        });
    }
}
