#include "tests/gui/YRandomUser.h"

#include "core/text/YCharBuffer.h"
#include "gui/lists/YMenu.h"
#include "gui/widgets/YButton.h"
#include "windows/kernel/Drives.h"

namespace {

using enum YKeyCode;

constexpr uint32_t kModifiers[] = {0, 0, 0, 0, 0, 0, YKey::Ctrl, YKey::Shift, YKey::Alt,
    YKey::Ctrl | YKey::Shift, YKey::Ctrl | YKey::Alt | YKey::Shift};
constexpr YKeyCode kKeys[] = {Enter, Enter, Escape, Escape, Tab, Space, Left, Right, Up, Down, Home, End,
    PageUp, PageDown, Delete, Backspace, Insert, Add, Subtract, F1, F2, KeyCodeOf('A'), KeyCodeOf('C'),
    KeyCodeOf('V'), KeyCodeOf('X'), KeyCodeOf('Z')};
constexpr const char16_t* kTexts[] = {
    u"0", u"7", u"-3.5", u"50%", u"1e308", u"nan", u"Lead", u"Chœur é", u"<b>&{0}", u"../up", u" "};

constexpr int kVisit = 16; // a click into a menu counts as 1: it has many rows

struct Target {
    const YControl* control;
    std::string path;
};

// All that takes the mouse in its middle, and the window itself.
void ListTargets(const YControl& control, const std::string& path, std::vector<Target>& targets)
{
    const YRect& shown = control.visibleRect;
    const YPoint middle{(shown.left + shown.right) / 2, (shown.top + shown.bottom) / 2};
    if (control.IsWindow()
        || (control.focusable && control.IsEnabled()
            && !control.FindChildAt(control.windowPosition + middle))) {
        targets.push_back({&control, path});
    }
    for (int32_t i = 0; i < control.children.GetCount(); ++i) {
        if (const YControl& child = *control.children[i]; child.visible && !child.visibleRect.IsEmpty()) {
            ListTargets(child,
                path + '/' + (child.hasOwnName ? child.name.ToUTF8().GetChars() : std::to_string(i)),
                targets);
        }
    }
}

} // namespace

YRandomUser::YRandomUser(YDesktopDriver& desktop, uint32_t seed)
    : desktop(desktop)
    , random(seed)
{
    if (ShowsWholeMachine()) {
        throw std::runtime_error("A random user may delete files: it works in a scratch folder alone.");
    }
    Machine::RecordOpened(&openedDocuments);
}

YRandomUser::~YRandomUser() { Machine::RecordOpened(nullptr); }

bool YRandomUser::Act()
{
    const std::optional<Aim> aim = desktop.Run([this] { return ChooseAim(); });
    if (aim) {
        lastAction = lastPath;
        lastAction += std::string(": ") + ActAt(*aim);
    }
    return aim.has_value();
}

std::optional<YRandomUser::Aim> YRandomUser::ChooseAim()
{
    const std::vector<YControl*> windows = desktop.GetShownWindows();
    if (windows.empty()) {
        return {};
    }
    const YControl& window = *windows[Draw(12) == 0 ? Draw(windows.size()) : 0];
    std::vector<Target> targets;
    ListTargets(window, typeid(window).name(), targets);
    std::ranges::shuffle(targets, random);
    const Target& rarest =
        *std::ranges::min_element(targets, {}, [&](const Target& each) { return visits[each.path]; });

    // What has opened a window is worth another visit as long as something in that window is.
    const int leastVisits = visits[rarest.path];
    if (&window != std::exchange(lastWindow, &window) && visits.contains(lastPath)) {
        visits[lastPath] = std::min(visits[lastPath], leastVisits + kVisit / 2);
    }
    if (window.embedded || windows.size() == 1) {
        round = leastVisits;
    }

    const Target& target = Draw(3) == 0 ? targets.front() : rarest;
    const YControl& control = *target.control;
    const bool isMenu = dynamic_cast<const YMenu*>(&window) != nullptr;
    visits[lastPath = target.path] += isMenu ? 1 : kVisit;
    const YRect& shown = control.visibleRect;
    const YPoint point = shown.IsEmpty()
        ? YPoint()
        : YPoint{DrawBetween(shown.left, shown.right), DrawBetween(shown.top, shown.bottom)};
    return Aim{.point = control.GetScreenPosition() + point,
        .window = window.visibleRect.MovedBy(window.GetScreenPosition()),
        .invitesClick = isMenu || dynamic_cast<const YButton*>(&control),
        .isWellKnown = !isMenu && windows.size() > 1 && leastVisits > round + 2 * kVisit};
}

const char* YRandomUser::ActAt(const Aim& aim)
{
    const YTarget target = YTarget::OnScreen(aim.point);
    if (aim.isWellKnown && Draw(2) == 0) {
        desktop.PressKey(Escape);
        return "leaving";
    }
    if (aim.invitesClick && Draw(4) != 0) {
        desktop.Click(target);
        return "click";
    }
    const uint32_t keys = DrawOf(kModifiers);
    const int32_t reach = Draw(4) == 0 ? 400 : 40;
    const YPoint distance{DrawBetween(-reach, reach), DrawBetween(-reach, reach)};

    switch (Draw(20)) {
    case 0:
    case 1: desktop.RightClick(target, keys); return "right click";
    case 2:
    case 3: desktop.DoubleClick(target, keys); return "double click";
    case 4:
    case 5:
    case 6: desktop.DragBy(target, distance, keys); return "drag";
    case 7:
        desktop.DragBy(target, distance, keys, Draw(2) == 0 ? MouseButton::Middle : MouseButton::Right);
        return "drag with another button";
    case 8: desktop.TurnWheel(target, DrawBetween(-5, 5), keys); return "wheel";
    case 9:
    case 10:
    case 11: desktop.PressKey(DrawOf(kKeys), keys); return "key";
    case 12: desktop.Type(YString(DrawOf(kTexts))); return "typing";
    case 13:
        desktop.DragBy(YTarget::OnScreen({aim.window.right - 1, aim.window.bottom - 1}), distance);
        return "resizing";
    default: desktop.Click(target, keys); return "click";
    }
}

void UseAtRandom(YDesktopDriver& desktop, YControl& window, int actionCount, uint32_t seed)
{
    YRandomUser user(desktop, seed);
    for (int i = 0; i < actionCount; ++i) {
        if (!user.Act()) {
            desktop.Run([&] { window.ShowWindow(); });
        }
    }
}
