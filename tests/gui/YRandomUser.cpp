/*
 * Plays a user who acts at random, with a leaning towards places it has seldom reached. Act has
 * ChooseAim run inside desktop.Run, where the controls are read, and then lets ActAt send the
 * input from outside. ChooseAim lists the targets of one window, weighs them by `visits` and asks
 * ChooseSpot for a point, which is counted in `tries`. `lastPath` ties the steps together: it
 * still names the previous target while a new window is judged, and must name the new one before
 * ChooseSpot counts it.
 */
#include "tests/gui/YRandomUser.h"

#include "core/text/YCharBuffer.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/lists/YMenu.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YKeyboardControl.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YTabSet.h"
#include "windows/kernel/Drives.h"

#include <cxxabi.h>

namespace {

using enum YKeyCode;

constexpr uint32_t kModifiers[] = {0, 0, 0, 0, 0, 0, YKey::Ctrl, YKey::Shift, YKey::Alt,
    YKey::Ctrl | YKey::Shift, YKey::Ctrl | YKey::Alt | YKey::Shift};
constexpr YKeyCode kKeys[] = {Enter, Enter, Escape, Escape, Tab, Space, Left, Right, Up, Down, Home, End,
    PageUp, PageDown, Delete, Backspace, Insert, Add, Subtract, F1, F2, KeyCodeOf('A'), KeyCodeOf('C'),
    KeyCodeOf('V'), KeyCodeOf('X'), KeyCodeOf('Z')};
constexpr const char16_t* kTexts[] = {
    u"0", u"7", u"-3.5", u"50%", u"1e308", u"nan", u"Lead", u"Chœur é", u"<b>&{0}", u"../up", u" "};

// One visit counts 16, so that a quarter (4) or a half (8) of a visit stays a whole number.
constexpr int kVisit = 16;
constexpr int kGlances = 50; // over a control, for the pointer's shapes
constexpr int kClickKinds = 3;
constexpr char kMenuStep[] = "/menu";

using Target = YRandomUser::Target;

// Controls whose names differ only by a number count as one.
std::string GetStep(const YControl& control, int32_t index)
{
    const std::string name = control.hasOwnName ? control.name.ToUTF8().GetChars() : std::to_string(index);
    // Without letters find_last_not_of gives npos, and adding 1 wraps it to 0: then the whole name
    // stays. "Knob12" becomes "/Knob", but "12" becomes "/12", so unnamed controls keep their
    // index.
    const size_t letters = name.find_last_not_of("0123456789") + 1;
    return '/' + name.substr(0, letters > 0 ? letters : name.npos);
}

template <typename Control>
void ListItems(Control& control, const std::string& path, std::vector<Target>& targets)
{
    for (int32_t i = 0; i < control.GetItemCount(); ++i) {
        if (const YRect place = control.GetItemRect(i).ClippedTo(control.visibleRect); !place.IsEmpty()) {
            targets.push_back({&control, place, path + '#' + std::to_string(i), true});
        }
    }
}

// All that takes the mouse in its middle and does something, and the window itself.
void ListTargets(YControl& control, const std::string& path, std::vector<Target>& targets)
{
    const YRect& shown = control.visibleRect;
    const YPoint middle{(shown.left + shown.right) / 2, (shown.top + shown.bottom) / 2};
    if (auto* const menu = dynamic_cast<YMenu*>(&control)) {
        ListItems(*menu, path, targets);
    } else if (auto* const tabs = dynamic_cast<YTabSet*>(&control)) {
        ListItems(*tabs, path, targets);
    }
    // ChooseAim takes the front and the rarest target unchecked, so the list must not be empty;
    // the entry of the window itself sees to that. Another control is left out when a child lies
    // over its middle.
    if (control.IsWindow()
        || (control.focusable && control.IsEnabled() && !dynamic_cast<YStatic*>(&control)
            && !control.FindChildAt(control.windowPosition + middle))) {
        targets.push_back({&control, shown, path, dynamic_cast<YButton*>(&control) != nullptr});
    }
    const bool isKeyboard = dynamic_cast<YKeyboardControl*>(&control) != nullptr; // its keys are all alike
    for (int32_t i = 0; i < control.children.GetCount(); ++i) {
        if (YControl& child = *control.children[i]; child.visible && !child.visibleRect.IsEmpty()) {
            ListTargets(child, isKeyboard ? path : path + GetStep(child, i), targets);
        }
    }
}

// Whether a path ends with the step, or goes on from it into a menu.
bool IsOnStep(const std::string& path, const std::string& step)
{
    // With the step "File", "Main/File" and "Main/File/menu#3" match, but "Main/File/Name" does
    // not. If the step is missing, `rest` means nothing, so `begin` is tested first below.
    const size_t begin = path.find(step);
    const size_t rest = path.find('/', std::min(path.size(), begin + step.size()));
    return begin != path.npos
        && (rest == path.npos || std::string_view(path).substr(rest).starts_with(kMenuStep));
}

} // namespace

std::string GetWindowKind(const YControl& window)
{
    if (typeid(window) == typeid(YControl) || typeid(window) == typeid(YWindow)) {
        return (window.hasOwnName ? window.name : window.caption).ToUTF8().GetChars();
    }
    const std::unique_ptr<char, decltype(&std::free)> readable(
        abi::__cxa_demangle(typeid(window).name(), nullptr, nullptr, nullptr), std::free);
    const std::string name = readable.get();
    // The template arguments go first, since a colon in them would be the last one:
    // "a::Box<b::Item>" becomes "a::Box", then "Box". A name without a colon stays whole, as npos
    // + 1 is 0.
    const std::string plain = name.substr(0, name.find('<'));
    return plain.substr(plain.rfind(':') + 1);
}

YRandomUser::YRandomUser(YDesktopDriver& desktop, uint32_t seed)
    : desktop(desktop)
    , random(seed)
{
    // This has to precede RecordOpened: no destructor runs after a throwing constructor, and
    // Machine would keep the pointer.
    if (ShowsWholeMachine()) {
        throw std::runtime_error("A random user may delete files: it works in a scratch folder alone.");
    }
    Machine::RecordOpened(&openedDocuments);
}

// The body runs before the members go, so Machine drops its pointer while openedDocuments still
// exists.
YRandomUser::~YRandomUser() { Machine::RecordOpened(nullptr); }

bool YRandomUser::Act()
{
    // An Aim carries coordinates and flags but no pointer to a control, so it stays usable after
    // Run has returned.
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
    YControl& window = *windows[Draw(12) == 0 ? Draw(windows.size()) : 0];
    const bool isNew = &window != std::exchange(lastWindow, &window);
    // The exchange stands before `&& isNew`, so that the count is renewed even when the window is
    // the same.
    const bool wasOpened = windows.size() > std::exchange(lastWindowCount, windows.size()) && isNew;
    const bool isMenu = dynamic_cast<YMenu*>(&window) != nullptr;
    // A menu's path is built once, on first sight, because lastPath moves on with the actions in
    // the menu itself.
    if (isNew) {
        windowPath = isMenu ? lastPath + kMenuStep : GetWindowKind(window);
    }
    std::vector<Target> targets;
    ListTargets(window, windowPath, targets);
    // min_element takes the first of equals, so shuffling makes ties random; it also makes
    // targets.front() below a random pick.
    std::ranges::shuffle(targets, random);
    for (const Target& target : targets) { // first go those that may lead to other windows
        const bool isPromising = target.invitesClick || dynamic_cast<YGraphEditor*>(target.control);
        visits.try_emplace(target.path, isPromising ? 0 : kVisit);
    }
    const Target& rarest =
        *std::ranges::min_element(targets, {}, [&](const Target& each) { return visits[each.path]; });

    // What has opened a window is worth another visit as long as something in that window is.
    const int leastVisits = visits[rarest.path];
    // lastPath still names what was used just before the window came. With 48 visits there and 0
    // for the rarest target here, it falls to 8, half a visit.
    if (wasOpened) {
        visits[lastPath] = std::min(visits[lastPath], leastVisits + kVisit / 2);
    }
    if (window.IsEmbedded() || windows.size() == 1) {
        round = leastVisits;
    }

    const Target* const signpost = FindOnWay(targets);
    const bool followsWay = signpost && Draw(2) == 0;
    const Target& target = followsWay ? *signpost : Draw(3) == 0 ? targets.front() : rarest;
    lastPath = target.path;
    const Spot spot = ChooseSpot(*target.control, target.place);
    // On the way the tries go round modulo 3, so ActAt repeats its first clicks: 4 earlier tries
    // become 1, a right click. A window above another is well known, and may be left with Escape,
    // when nothing of the way is in sight and either a way is sought or even its rarest target has
    // more visits than `round`.
    return Aim{.point = target.control->GetScreenPosition() + spot.point,
        .window = window.visibleRect.MovedBy(window.GetScreenPosition()),
        .earlierTries = followsWay ? spot.earlierTries % kClickKinds : spot.earlierTries,
        .invitesClick = target.invitesClick,
        .isWellKnown = windows.size() > 1 && !signpost && (leastVisits > round || !way.empty())};
}

// The last step that is in sight, or null.
const YRandomUser::Target* YRandomUser::FindOnWay(const std::vector<Target>& targets) const
{
    // The entry nearest the front of `way` wins, so the step closest to the goal has to stand
    // first. visits.at finds its paths because ChooseAim has entered them before.
    for (const std::string& step : way) {
        const Target* rarest = nullptr;
        for (const Target& target : targets) {
            if (IsOnStep(target.path, step)
                && (!rarest || visits.at(target.path) < visits.at(rarest->path))) {
                rarest = &target;
            }
        }
        if (rarest) {
            return rarest;
        }
    }
    return nullptr;
}

// The pointer's shape tells where a graph can be taken hold of.
YRandomUser::Spot YRandomUser::ChooseSpot(YControl& control, const YRect& place)
{
    std::map<YStdCursor, YPoint> spots;
    for (int glance = 0; glance < kGlances && !place.IsEmpty(); ++glance) {
        const YPoint point{DrawBetween(place.left, place.right), DrawBetween(place.top, place.bottom)};
        YCursor* ownCursor = nullptr;
        spots.try_emplace(control.NonClientHitTest(point, ownCursor), point);
    }
    visits[lastPath] += spots.size() > 1 ? kVisit / 4 : kVisit; // there is more to find in such a one
    if (spots.empty()) {
        return {};
    }
    const auto getTries = [&](const auto& spot) -> int& { return tries[{lastPath, spot.first}]; };
    const auto& rarest = *std::ranges::min_element(spots, {}, getTries);
    return {rarest.second, getTries(rarest)++};
}

const char* YRandomUser::ActAt(const Aim& aim)
{
    const YTarget target = YTarget::OnScreen(aim.point);
    if (aim.isWellKnown && Draw(2) == 0) {
        desktop.PressKey(Escape);
        return "leaving";
    }
    if (aim.invitesClick && Draw(4) != 0) {
        const bool holdsAll = aim.earlierTries % 4 == 1; // some buttons then do more
        desktop.Click(target, holdsAll ? YKey::Ctrl | YKey::Alt | YKey::Shift : 0);
        return holdsAll ? "click with all keys" : "click";
    }
    // A spot gets these three in turn, as ChooseSpot counts its tries, unless a branch above was
    // taken; from the fourth try on, chance decides.
    switch (aim.earlierTries) { // kClickKinds of them
    case 0: desktop.Click(target); return "first click";
    case 1: desktop.RightClick(target); return "first right click";
    case 2: desktop.DoubleClick(target); return "first double click";
    default: break;
    }
    const uint32_t keys = DrawOf(kModifiers);
    const int32_t reach = Draw(4) == 0 ? 400 : 40;
    const YPoint distance{DrawBetween(-reach, reach), DrawBetween(-reach, reach)};

    // Cases 0 to 13 take fourteen of twenty draws and the click the other six. PressKey and Type
    // are given no target, so they do not depend on the chosen point.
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

// A call that finds no window shown still uses up one of the actions and shows `window` again, so
// `window` must exist throughout the run.
void UseAtRandom(YDesktopDriver& desktop, YControl& window, int actionCount, uint32_t seed)
{
    YRandomUser user(desktop, seed);
    for (int i = 0; i < actionCount; ++i) {
        if (!user.Act()) {
            desktop.Run([&] { window.ShowWindow(); });
        }
    }
}
