/*
 * Keeps a check box's state in one of two storages: a bool variable while one is bound, otherwise
 * a three-valued state that is the box's own or a bound variable. Presses and Enter go through
 * Toggle to SetCheck, which either binds a variable or takes a value, and in a group hands the
 * choice to YCheckBoxGroup::Select. Write is the lowest step: it changes one box without asking
 * the group, which is why the group and LoadState use it. Groups and boxes point at each other
 * without owning, so each side has to cope with the other's end.
 */
#include "gui/widgets/YCheckBox.h"

#include "core/YException.h"
#include "core/text/Translation.h"
#include "gui/window/ContentLoading.h"
#include "gui/window/XMLAttributes.h"
#include "gui/window/YStyle.h"

namespace {

using enum YCheckBoxState;

// Numbers from XML or a bound variable may be out of range: those below Off become Off, those
// above Grayed become Grayed. GetStateImage relies on the same range for its index.
YCheckBoxState Limited(YCheckBoxState state) { return std::clamp(state, Off, Grayed); }

std::optional<YCheckBoxState> FindState(const YXMLItem& item, const YString& attribute)
{
    const std::optional<int32_t> number = FindIntAttribute(item, attribute);
    // Nothing is returned for a missing attribute, so that each caller picks its own fallback.
    return number ? std::optional(Limited(YCheckBoxState{*number})) : std::nullopt;
}

} // namespace

YCheckBox::YCheckBox(YControl* parent, const YString& name, YContentRef label, const YCheckSource& source)
    : YControlContent(parent, name, std::move(label))
{
    controlType = YControlType::CheckBox;
    hotTracking = true;
    SetDefaultSize();
    SetCheck(source);
    // Must follow SetCheck, since it takes over the state that the source has just given.
    defaultState = GetCheck();
}

YCheckBox::YCheckBox(YControl* parent, const YString& name, const YString& label, const YCheckSource& source)
    : YCheckBox(parent, name, YContentData::CreateWithText(label), source)
{
}

// ---- The state

YCheckBoxState YCheckBox::GetCheck() const
{
    // A bound bool takes precedence and can yield only On or Off.
    return flag.IsOutside() ? (flag.Get() ? On : Off) : Limited(state.Get());
}

void YCheckBox::SetCheck(const YCheckSource& source)
{
    const YWindowLock lock(*this);
    // A source that holds a plain value sets the state and keeps the present binding. Any other
    // source, an empty one included, replaces the binding.
    const bool isValue = source.state.IsAssigned() && !source.state.IsOutside();
    const bool changes = isValue ? Limited(source.state.Get()) != GetCheck() : Bind(source);
    if (!changes) {
        return;
    }
    if (group) {
        // Whatever the change was, this member ends up on. Turning off the selected one therefore
        // selects it again, which is how a radio button stays on when it is clicked twice.
        group->Select(*this);
    } else if (isValue) {
        Write(Limited(source.state.Get()));
    }
    Repaint();
}

void YCheckBox::Toggle()
{
    const YWindowLock lock(*this);
    // With threeState the order is Off, On, Grayed, Off; without it, or with a bound bool, Off and
    // On alternate. A gray box counts as checked, so its next step is Off.
    const bool turnsGray = threeState && !flag.IsOutside() && GetCheck() == On;
    SetCheck(turnsGray ? Grayed : IsChecked() ? Off : On);
    PostChange();
}

// To a variable, or to none. Tells whether that changed anything.
bool YCheckBox::Bind(const YCheckSource& source)
{
    // Both are bound before the results are combined; a direct || could skip the second.
    const bool flagChanged = flag.Bind(source.flag);
    const bool stateChanged = state.Bind(source.state);
    if (const YCheckBoxState found = state.Get(); found != Limited(found)) {
        // An out-of-range value is corrected in the bound variable itself, not just in what the
        // box shows.
        state.Set(Limited(found));
    }
    return flagChanged || stateChanged;
}

void YCheckBox::Write(YCheckBoxState newState)
{
    if (newState != GetCheck()) {
        // A bound bool stores Grayed as true.
        flag.IsOutside() ? flag.Set(newState != Off) : state.Set(newState);
        Repaint();
    }
}

// ---- The look

YCheckBox::StateImage& YCheckBox::GetStateImage(YCheckBoxState shown)
{
    // Here a bad state is an error and is not clamped, since the caller gets a reference through
    // which it can change the image.
    if (shown != Limited(shown)) {
        throw YException(TranslateText("Invalid checkbox state to get image to."));
    }
    return stateImages[static_cast<size_t>(shown)];
}

YSize YCheckBox::GetMinimalContentSize()
{
    return YControlContent::GetMinimalContentSize()
        + YSize{GetStyle().GetStdMetric(YStdMetric::CheckBoxIconSize), 0};
}

int32_t YCheckBox::ComputePlasticSize(YAxis given, int32_t extent)
{
    const int32_t markWidth = GetStyle().GetStdMetric(YStdMetric::CheckBoxIconSize);
    // With the width given, the mark's share comes off before the label is measured: 100 wide with
    // a mark of 16 leaves 84 for the text. With the height given, the result is a width, so the
    // mark is added to it.
    return given == YAxis::Horizontal ? YControlContent::ComputePlasticSize(given, extent - markWidth)
                                      : YControlContent::ComputePlasticSize(given, extent) + markWidth;
}

void YCheckBox::AdjustContentSize(YRect& inner, YRect& client)
{
    const int32_t markWidth = GetStyle().GetStdMetric(YStdMetric::CheckBoxIconSize);
    // Moves the label right by the same width that the two size methods reserve; the three must
    // agree or the label is cut short.
    inner.left += markWidth;
    client.left += markWidth;
}

// ---- Input

bool YCheckBox::HandleEvent(const YSystemEvent& event)
{
    if (event.type == YEventType::LeftDown) {
        if (ContainsPoint({event.x, event.y})) {
            Toggle();
        }
        return true;
    }
    if (event.IsKeyboard() && event.key == YKeyCode::Enter) {
        HandleEnter(event.type == YEventType::KeyDown);
        return true;
    }
    if (event.type == YEventType::FocusLost) {
        // The release will go to another control. Were the flag left set, the next press of Enter
        // would pass for a repeat.
        heldByEnter = false;
    }
    return YControlContent::HandleEvent(event);
}

// The repeats of the held key are no new presses.
void YCheckBox::HandleEnter(bool isDown)
{
    AddToWindowInputList(); // to hear when the window loses the focus, and with it the release
    // The exchange comes first so that the flag follows releases as well; only the step from up to
    // down toggles.
    if (!std::exchange(heldByEnter, isDown) && isDown) {
        Toggle();
    }
}

bool YCheckBox::OnWindowEvent(const YSystemEvent& event)
{
    if (event.type == YEventType::WindowFocus) {
        // Gaining the focus clears it as well as losing it.
        heldByEnter = false;
    }
    return YControlContent::OnWindowEvent(event);
}

YStdCursor YCheckBox::NonClientHitTest(YPoint, YCursor*&) { return YStdCursor::Link; }

// ---- Description and state

void YCheckBox::LoadFromXml(const YXMLItem& item)
{
    YControlContent::LoadFromXml(item);
    ReadAttribute(item, "threestate", threeState);
    // A missing attribute leaves the default, and below the current state, as it is.
    defaultState = FindState(item, "default").value_or(defaultState);
    SetCheck(FindState(item, "check").value_or(GetCheck()));
}

bool YCheckBox::StoreState(YXMLItem& item)
{
    YControlContent::StoreState(item);
    item.SetIntAttribute("check", static_cast<int32_t>(GetCheck()));
    return true;
}

// Each member of a group has its own entry, so the group is not asked.
void YCheckBox::LoadState(YXMLItem& item)
{
    const YWindowLock lock(*this);
    YControlContent::LoadState(item);
    // SetCheck would select this member even for a stored Off: loading 0 into the member that is
    // on would put it back on. Write sets just this box.
    Write(FindState(item, "check").value_or(defaultState));
}

YCheckBoxWithInfo::YCheckBoxWithInfo(YControl* parent, const YString& name, const YString& title,
    const YString& explanation, const YCheckSource& source)
    : YCheckBox(parent, name, YContentRef(), source)
{
    YContentData& label = content.MakeWritable();
    SetDORU(label, FormatText("<b>{0}</b><p>{1}", title, explanation));
    label.alignment = YAlignment::LeftCenter;
}

// ---- Groups

YCheckBoxGroup::~YCheckBoxGroup()
{
    for (YCheckBox* box : GetMembers()) {
        // Boxes may outlive the group, and SetCheck would otherwise follow a dangling pointer.
        box->group = nullptr;
    }
}

YCheckBox& YCheckBoxGroup::Add(YCheckBox& box)
{
    // Asked before the box joins, so that it finds only earlier members. If one is on, the
    // newcomer is turned off; otherwise it keeps its state.
    if (GetSelected()) {
        box.Write(Off);
    }
    boxes.emplace_back(&box);
    box.group = this;
    return box;
}

YCheckBox* YCheckBoxGroup::GetSelected() const
{
    const std::vector<YCheckBox*> members = GetMembers();
    // Grayed counts as selected too, and the first in order of joining wins.
    const auto found = std::ranges::find_if(members, &YCheckBox::IsChecked);
    return found != members.end() ? *found : nullptr;
}

void YCheckBoxGroup::Select(const YCheckBox& selected)
{
    for (YCheckBox* box : GetMembers()) {
        // Write does nothing for a box that already has its state, so only those that change
        // repaint.
        box->Write(box == &selected ? On : Off);
    }
}

std::vector<YCheckBox*> YCheckBoxGroup::GetMembers() const
{
    std::vector<YCheckBox*> members;
    for (const YControlWatch& box : boxes) {
        // A box that was destroyed leaves an empty watch behind, which is skipped. The cast below
        // holds because Add takes nothing but check boxes.
        if (box) {
            members.push_back(static_cast<YCheckBox*>(box.Get()));
        }
    }
    return members;
}
