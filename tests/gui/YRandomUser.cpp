#include "tests/gui/YRandomUser.h"

#include "core/text/YCharBuffer.h"
#include "windows/kernel/Drives.h"

namespace {

using enum YKeyCode;

constexpr uint32_t kModifiers[] = {
    0, 0, 0, 0, 0, 0, YKey::Ctrl, YKey::Shift, YKey::Alt, YKey::Ctrl | YKey::Shift};
constexpr YKeyCode kKeys[] = {Enter, Enter, Escape, Escape, Tab, Space, Left, Right, Up, Down, Home, End,
    PageUp, PageDown, Delete, Backspace, Insert, Add, Subtract, F1, F2, KeyCodeOf('A'), KeyCodeOf('C'),
    KeyCodeOf('V'), KeyCodeOf('X'), KeyCodeOf('Z')};
constexpr const char16_t* kTexts[] = {
    u"0", u"7", u"-3.5", u"50%", u"1e308", u"nan", u"Lead", u"Chœur é", u"<b>&{0}", u"../up", u" "};

void ListTargets(const YControl& control, std::vector<const YControl*>& targets)
{
    if (!control.visible || control.visibleRect.IsEmpty()) {
        return;
    }
    const size_t countBefore = targets.size();
    for (const YControl* child : control.children) {
        ListTargets(*child, targets);
    }
    if (control.IsWindow() || (targets.size() == countBefore && control.focusable && control.IsEnabled())) {
        targets.push_back(&control);
    }
}

std::string GetPath(const YControl& control)
{
    const std::string name = control.hasOwnName ? control.name.ToUTF8().GetChars() : "";
    if (!control.parent) {
        return name;
    }
    const YArray<YControl*>& siblings = control.parent->children;
    return GetPath(*control.parent) + '/'
        + (name.empty() ? std::to_string(std::ranges::find(siblings, &control) - siblings.begin()) : name);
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
        lastAction = aim->path;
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
    const YControl& window = *windows[Draw(8) == 0 ? Draw(windows.size()) : 0];
    std::vector<const YControl*> targets;
    ListTargets(window, targets);
    const auto drawTarget = [&] { return targets.empty() ? &window : targets[Draw(targets.size())]; };
    const YControl& target = *std::ranges::min({drawTarget(), drawTarget(), drawTarget()}, {},
        [&](const YControl* drawn) { return hits[GetPath(*drawn)]; });
    ++hits[GetPath(target)];
    const YRect& shown = target.visibleRect;
    const YPoint point = shown.IsEmpty()
        ? YPoint()
        : YPoint{DrawBetween(shown.left, shown.right), DrawBetween(shown.top, shown.bottom)};
    return Aim{target.GetScreenPosition() + point, window.visibleRect.MovedBy(window.GetScreenPosition()),
        GetPath(target)};
}

const char* YRandomUser::ActAt(const Aim& aim)
{
    const YTarget target = YTarget::OnScreen(aim.point);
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
