/*
 * Shows a row of titles and keeps the drop-down menu in step with two members: `hotItem`, the
 * highlighted title, and `menuMode`, whether menus are to be open. The handlers of mouse and keys
 * change these and end up in UpdateDropDown, which compares the menu that they call for with
 * `dropDown`, withdraws the old one and shows the new. A menu that closes by itself comes back as
 * MenuClosed, which posts a choice through OnMenu and ends menu mode. Geometry, painting and
 * hit-testing rest on the content sizes that MeasureItems has stored, so that has to run first.
 */
#include "gui/lists/YMenuBar.h"

#include "gfx/YDrawer.h"
#include "gui/lists/YMenu.h"
#include "gui/window/ContentLoading.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YStyle.h"
#include "gui/window/YSystemEvent.h"
#include "io/xml/YXMLItem.h"

YMenuBar::YMenuBar(YControl* parent, const YString& name)
    : YControl(parent, name)
{
    controlType = YControlType::MenuBar;
    hotTracking = true;
    layoutRatio.y = 0;
    SetDefaultSize();
}

YMenuBar::~YMenuBar()
{
    // Without menu mode no menu is wanted, so an open one is withdrawn and sends no event to a bar
    // that is going away.
    menuMode = false;
    UpdateDropDown();
}

YMenuBar::Item& YMenuBar::AddItem(YContentRef content, YMenuHolder menu)
{
    const YWindowLock lock(*this);
    Item& title = *items.Add(std::make_unique<Item>());
    title.content = std::move(content);
    title.content.MakeWritable().alignment = YAlignment::Center;
    title.menu = std::move(menu);
    Invalidate();
    return title;
}

YMenuBar::Item* YMenuBar::GetItem(int32_t index) const
{
    // Null for -1 as well, which stands for no title in `hotItem` and ItemFromPoint, so callers
    // pass that on unchecked.
    return index >= 0 && index < GetItemCount() ? items[index] : nullptr;
}

void YMenuBar::LoadFromXml(const YXMLItem& item)
{
    YControl::LoadFromXml(item);
    YXMLItemIterator titles(item, "item");
    while (const YXMLItem* title = titles.Next()) {
        std::unique_ptr<YMenu> menu;
        if (title->FindSubItem("item")) {
            menu = std::make_unique<YMenu>();
            menu->LoadFromXml(*title);
        }
        YContentRef content = YContentRef::Create();
        LoadContentFromXml(content.MakeWritable(), *title);
        AddItem(std::move(content), std::move(menu));
    }
}

// ---- Geometry and look

void YMenuBar::MeasureItems(int32_t height)
{
    YDrawerUsingStyle drawer(*this);
    for (Item* title : items) {
        const YContentPainter painter(*title->content, drawer);
        YSize& needed = title->contentSize = painter.ComputeSize();
        // With a height of 0 the natural size stays. In a higher bar a title of several lines
        // takes the full height and never less than its natural width.
        if (needed.y < height && title->content->IsMultiLine()) {
            needed = {std::max(needed.x, painter.ComputeWidthForHeight(height)), height};
        }
    }
}

// Neighbours overlap.
YRect YMenuBar::GetItemRect(int32_t index) const
{
    if (!GetItem(index)) {
        return {};
    }
    const YStyle& look = GetStyle();
    const int32_t edges =
        look.GetStdMetric(YStdMetric::MenuBarLeftSize) + look.GetStdMetric(YStdMetric::MenuBarRightSize);
    int32_t left = innerRect.left;
    for (int32_t before = 0; before < index; ++before) {
        // With edges of 12 in all, an overlap of 4 and contents 50 and 30 wide, the first title
        // covers 0 to 61 and the second 58 to 99, counted from the left of the bar's inside.
        left += edges + items[before]->contentSize.x - look.GetStdMetric(YStdMetric::MenuBarOverlapSize);
    }
    return {left, innerRect.top, left + edges + items[index]->contentSize.x - 1, innerRect.bottom};
}

YRect YMenuBar::GetItemContentRect(const YRect& title) const
{
    return {title.left + GetStyle().GetStdMetric(YStdMetric::MenuBarLeftSize), title.top,
        title.right - GetStyle().GetStdMetric(YStdMetric::MenuBarRightSize), title.bottom};
}

int32_t YMenuBar::ItemFromPoint(YPoint point) const
{
    // Where two titles overlap, the left one is found.
    for (int32_t index = 0; index < GetItemCount(); ++index) {
        if (GetItemRect(index).Contains(point)) {
            return index;
        }
    }
    return -1;
}

YSize YMenuBar::GetMinimalContentSize()
{
    if (items.IsEmpty()) {
        return {};
    }
    // Natural sizes, which stay in the titles until UpdateWindowRect measures for the real height.
    MeasureItems(0);
    YSize needed{GetItemRect(GetItemCount() - 1).right - innerRect.left + 1, 0};
    for (const Item* title : items) {
        needed.y = std::max(needed.y, title->contentSize.y);
    }
    return needed;
}

void YMenuBar::UpdateWindowRect()
{
    YControl::UpdateWindowRect();
    MeasureItems(innerRect.GetHeight());
}

void YMenuBar::Paint(YDrawer& drawer)
{
    const YWindowLock lock(*this, YAccess::Read);
    for (int32_t index = 0; index < GetItemCount(); ++index) {
        if (index != hotItem) {
            PaintItem(drawer, index);
        }
    }
    // Last, so that its edges lie over those of its neighbours.
    if (GetItem(hotItem)) {
        PaintItem(drawer, hotItem);
    }
}

void YMenuBar::PaintItem(YDrawer& drawer, int32_t index)
{
    const YRect place = GetItemRect(index);
    const YRect surface{place.left, 0, place.right, GetEffectiveSize().y - 1};
    const YRect shown = surface.ClippedTo({innerRect.left, 0, innerRect.right, surface.bottom})
                            .ClippedTo(drawer.GetClipRect());
    if (shown.IsEmpty()) {
        return;
    }
    const RestoreDrawerClip restore(drawer);
    drawer.SetClipRect(shown);

    const Item& title = *items[index];
    const YVisualState barState = drawer.GetState();
    YVisualState state = barState;
    state.enabled = state.enabled && title.enabled;
    state.hot = state.hot && index == hotItem;
    drawer.SetState(state);
    GetStyle().DrawMenuBarItem(
        *this, drawer, surface, {.enabled = title.enabled, .selected = index == hotItem});
    YContentPainter(*title.content, drawer).Draw(GetItemContentRect(place));
    drawer.SetState(barState);
}

YStdCursor YMenuBar::NonClientHitTest(YPoint point, YCursor*& ownCursor)
{
    const Item* const title = GetItem(ItemFromPoint(point));
    return title && title->enabled ? YStdCursor::Link : YControl::NonClientHitTest(point, ownCursor);
}

// ---- Input

bool YMenuBar::HandleEvent(const YSystemEvent& event)
{
    switch (event.type) {
    case YEventType::LeftDown: HandlePress(FindPointedItem(event)); return true;
    case YEventType::RightDown:
    case YEventType::MiddleDown: LeaveMenuMode(hotItem); return true;
    case YEventType::MouseMove: SetHotItem(FindPointedItem(event)); return true;
    case YEventType::MouseLeave:
        // The highlight stays while the keyboard or an open menu depends on it.
        if (!IsFocusedControl() && !menuMode) {
            SetHotItem(-1);
        }
        return false;
    case YEventType::KeyDown:
    case YEventType::KeyUp: return HandleKey(event) || YControl::HandleEvent(event);
    case YEventType::FocusGained: SetHotItem(std::max(0, hotItem)); return false;
    case YEventType::FocusLost:
    case YEventType::Hidden: LeaveMenuMode(-1); return false;
    case YEventType::MenuClosed:
        OnMenuClosed(static_cast<YMenu&>(*event.menu), static_cast<YModalValue>(event.value));
        return true;
    default: return YControl::HandleEvent(event);
    }
}

// At whatever height the pointer is.
int32_t YMenuBar::FindPointedItem(const YSystemEvent& event) const
{
    return ItemFromPoint({event.x - windowPosition.x, (innerRect.top + innerRect.bottom) / 2});
}

void YMenuBar::HandlePress(int32_t index)
{
    Item* const title = GetItem(index);
    if (title && title->enabled && !title->menu.Get()) {
        title->OnClick.Post({title});
        OnMenu.Post({this, nullptr, title});
        LeaveMenuMode(-1);
    } else {
        // A press on the bar does not close an open menu by itself, as YMenu::OnDeactivated spares
        // it, so this toggle is what closes it at the second press.
        menuMode = !menuMode;
        SetHotItem(index);
    }
}

bool YMenuBar::HandleKey(const YSystemEvent& event)
{
    using enum YKeyCode;
    if (event.key != Enter && event.key != Left && event.key != Right) {
        if (hotItem < 0) {
            SetHotItem(0);
        }
        return false;
    }
    if (event.type == YEventType::KeyDown && event.key == Enter) {
        menuMode = true;
        UpdateDropDown();
    } else if (event.type == YEventType::KeyDown) {
        // Stops at both ends. From -1 either key leads to title 0, and in an empty bar SetHotItem
        // turns that 0 back into -1.
        SetHotItem(std::max(0, std::min(hotItem + (event.key == Left ? -1 : 1), GetItemCount() - 1)));
    }
    return true;
}

void YMenuBar::OnMenuClosed(YMenu& menu, YModalValue result)
{
    // The menu is hidden already, and UpdateDropDown would otherwise withdraw it once more.
    dropDown = nullptr;
    if (result == YModalValue::OK) {
        OnMenu.Post({this, &menu, menu.chosenItem});
    }
    // After a choice the highlight goes, after a cancel it stays, and the arrow keys go on from
    // there.
    LeaveMenuMode(result == YModalValue::OK ? -1 : hotItem);
    if (root->visible) {
        Activate();
    }
}

void YMenuBar::LeaveMenuMode(int32_t newHotItem)
{
    menuMode = false;
    SetHotItem(newHotItem);
}

void YMenuBar::SetHotItem(int32_t index)
{
    const YWindowLock lock(*this);
    if (const int32_t valid = GetItem(index) ? index : -1; std::exchange(hotItem, valid) != valid) {
        Repaint();
        PostChange();
    }
    // Also for an unchanged index, because HandlePress and LeaveMenuMode have set `menuMode` just
    // before.
    UpdateDropDown();
}

void YMenuBar::UpdateDropDown()
{
    const Item* const title = GetItem(hotItem);
    YMenu* const wanted = menuMode && title && title->enabled ? title->menu.Get() : nullptr;
    inputWhileInactive = wanted != nullptr; // the menu has the focus, yet the pointer moves on along the bar
    if (wanted == dropDown.Get()) {
        return;
    }
    if (auto* const closing = static_cast<YMenu*>(dropDown.Get())) {
        // Withdraw and not Cancel: a MenuClosed would end menu mode in the middle of the step from
        // one title to the next.
        closing->Withdraw();
        if (!wanted && root->visible) {
            Activate();
        }
    }
    // Before ShowAt, whose events can lead back here and must find this menu entered as the open
    // one.
    dropDown = wanted;
    if (wanted) {
        const YPoint corner = windowPosition + YPoint{GetItemRect(hotItem).left, GetEffectiveSize().y};
        wanted->ShowAt(root->GetScreenPosition() + corner, *this);
    }
}
