/*
 * Shows a menu with two learn commands and the caller's extra rows, and acts on the chosen row
 * when the menu closes. Open stores the callbacks, and OnMenuClose picks one by the row's
 * identifier.
 */
#include "editor/targets/YLearnMenu.h"

#include "core/text/Translation.h"
#include "gui/lists/YMenu.h"

namespace {

// Both stay below kFirstExtraId, by which OnMenuClose tells them from extra rows.
constexpr int64_t kLearn = 0, kClearAndLearn = 1;

} // namespace

YLearnMenu::YLearnMenu() = default;
YLearnMenu::~YLearnMenu() = default;

void YLearnMenu::Close() { menu.reset(); }

void YLearnMenu::Open(std::function<void(YLearn)> start, YControl& sender, Extras extras)
{
    menu = std::make_unique<YMenu>();
    startLearn = std::move(start);
    performExtra = std::move(extras.perform);
    menu->AddItem(TranslateText("Learn"), TranslateText("Records any parameters including ranges."),
        YStdIcon::Pencil, kLearn);
    menu->AddItem(TranslateText("Clear & Learn"),
        TranslateText("Clears current parameters and then records parameters."), YStdIcon::Pencil,
        kClearAndLearn);
    if (extras.addItems) {
        extras.addItems(*menu);
    }
    menu->OnClose.AddHandler<&YLearnMenu::OnMenuClose>(this);
    menu->Show(&sender);
}

void YLearnMenu::OnMenuClose()
{
    const int64_t id = menu->chosenId;
    if (id >= kFirstExtraId) {
        // Moved out before the call, so the running callback survives even if it opens this menu
        // again.
        std::exchange(performExtra, {})(id);
    } else if (id != YMenu::kNothingChosen) {
        startLearn(id == kLearn ? YLearn::KeepTargets : YLearn::ClearTargets);
    }
}
