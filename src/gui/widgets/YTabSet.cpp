/*
 * Shows a row of tabs, switches the pages that belong to them, and scrolls the row when it keeps
 * its own widths. Adding, selecting and resizing lead to Actualise, which shows the selected page
 * and then brings its tab into view. GetItemRect is the common source of geometry: painting, hit
 * testing and scrolling build on it, and it depends on the measured item widths, innerRect and
 * scrollOffset. Widths must therefore be measured before anything asks where a tab lies.
 */
#include "gui/widgets/YTabSet.h"

#include "gfx/Shading.h"
#include "gfx/YBitmap.h"
#include "gui/help/HelpTexts.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/lists/YMenu.h"
#include "gui/widgets/YRepeaterButton.h"
#include "gui/window/ContentLoading.h"
#include "gui/window/ControlParts.h"
#include "gui/window/XMLAttributes.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YStyle.h"

namespace {

// Bounds one measured width, so that GetItemRect can add up tens of thousands of them in an
// int32_t.
constexpr int32_t kWidestContent = INT16_MAX;
constexpr uint8_t kPlainTintAlpha = 30; // of the shape colour
constexpr uint8_t kIndicatorOffAlpha = 60;

} // namespace

// The arrows are held by reference and so are made in the initialiser list. They start hidden, and
// ShowScrollButtons reveals them once there is a tab to scroll.
YTabSet::YTabSet(YControl* parent, const YString& name, YTabFit fit)
    : YControl(parent, name)
    , fit(fit)
    , leftButton(AddScrollButton("Down", YStdIcon::Left))
    , rightButton(AddScrollButton("Up", YStdIcon::Right))
{
    controlType = YControlType::TabSet;
    hotTracking = true;
    layoutRatio.y = 0;
    SetDefaultSize();
    AddLayout<YLayoutLeft>().PlaceControl(leftButton);
    AddLayout<YLayoutRight>().PlaceControl(rightButton);
    leftButton.OnClick.AddHandler<&YTabSet::OnScrollLeft>(this);
    rightButton.OnClick.AddHandler<&YTabSet::OnScrollRight>(this);
}

// ---- Tabs and selection

YTabSet::Item& YTabSet::AddItem(YContentRef content, YControl* page, int32_t contentWidth)
{
    const YWindowLock lock(*this);
    if (content->alignment == YAlignment::LeftTop && !content->IsMultiLine()) {
        content.MakeWritable().alignment = YAlignment::Center; // a tab may be wider than it
    }
    // The list holds each item by pointer, so the returned reference stays good when further tabs
    // are added.
    Item& item = *items.Add(std::make_unique<Item>());
    item.content = std::move(content);
    item.page = page;
    item.size = contentWidth;
    YDrawerUsingStyle drawer(*this);
    Measure(item, drawer);
    ShowScrollButtons();
    // The first tab has to show its page even while updates are off. Pages of tabs added after it
    // during that time are hidden at the next Actualise.
    if (GetItemCount() == 1 || AreUpdatesEnabled()) {
        Actualise();
    }
    return item;
}

YTabSet::Item& YTabSet::AddItem(const YString& text, YControl* page)
{
    return AddItem(YContentData::CreateWithText(text), page);
}

void YTabSet::SetFitAllButtons(bool fitsAll)
{
    const YWindowLock lock(*this);
    const YTabFit wanted = fitsAll ? YTabFit::FitAll : YTabFit::Scrolling;
    // The measured widths are kept in both modes, so switching needs no new measurement.
    if (std::exchange(fit, wanted) != wanted) {
        ShowScrollButtons();
        Invalidate();
    }
}

void YTabSet::SetSelected(const YValueStorage<int32_t>& source, YNotify notify)
{
    const YWindowLock lock(*this);
    // When Bind returns false, the page, the scrolling and the listeners are all left alone.
    if (!selected.Bind(source, GetItemCount())) {
        return;
    }
    {
        // Updates stay off while pages are hidden and shown. The pages lie elsewhere in the
        // window, so the root is invalidated once this scope has ended.
        const YSuspendedUpdates suspended(*this);
        Actualise();
    }
    root->Invalidate();
    // Posted last, so the new page is already in place.
    if (notify == YNotify::Yes) {
        PostChange();
    }
}

void YTabSet::Actualise()
{
    const YWindowLock lock(*this);
    // The test for no tabs must come first: the exchange sets the flag, and this early return
    // would leave it set and block later calls. A nested call finds the flag set and leaves the
    // work to the outer one.
    if (items.IsEmpty() || std::exchange(isActualising, true)) {
        return;
    }
    ShowSelectedPage();
    isActualising = false;
    // Scrolling waits until the page is shown, since the layout that this causes can change
    // innerRect.
    EnsureVisible(GetSelected());
    Repaint();
}

// Several tabs may share a page.
void YTabSet::ShowSelectedPage()
{
    const YControlWatch shown = items[GetSelected()]->page;
    for (const Item* item : items) {
        // Compares pages, not tabs. If tabs 0 and 1 share a page, going from one to the other
        // leaves it visible throughout. Selecting a tab without a page hides the pages of all
        // others.
        if (item->page && item->page.Get() != shown.Get()) {
            item->page->SetVisible(false);
        }
    }
    if (shown) {
        shown->SetVisible(true);
    }
}

// ---- Geometry. The tabs lie in `innerRect`, which is what the arrows leave.

YTabSet::Edges YTabSet::GetEdges() const
{
    const YStyle& look = GetStyle();
    return {look.GetStdMetric(YStdMetric::TabSetLeftSize), look.GetStdMetric(YStdMetric::TabSetRightSize),
        look.GetStdMetric(YStdMetric::TabSetOverlapSize)};
}

// With edges of 10 and 10 and an overlap of 4, frame is 20 and step is 16. For three fitted tabs
// in 0 to 200, room is 200 - 32 - 20 = 148, and the tabs run 0 to 69, 65 to 134 and 130 to 200.
// Scrolling tabs with contents 50 and 30 wide run 0 to 69 and 66 to 115, less scrollOffset. The
// index must be valid unless there are no tabs, when the whole inner area is returned.
YRect YTabSet::GetItemRect(int32_t index) const
{
    YRect tab = innerRect;
    if (items.IsEmpty()) {
        return tab;
    }
    const Edges edges = GetEdges();
    const int32_t frame = edges.left + edges.right;
    const int32_t step = frame - edges.overlap;
    const int32_t start = innerRect.left + index * step;
    if (fit == YTabFit::FitAll) {
        const int32_t count = GetItemCount();
        // Each border is computed from the total, so the rounding does not pile up and the last
        // tab ends exactly at innerRect.right. The 64 bits keep the products below from
        // overflowing.
        const int64_t room = innerRect.right - innerRect.left - step * (count - 1) - frame;
        tab.left = start + static_cast<int32_t>(room * index / count);
        tab.right = start + frame + static_cast<int32_t>(room * (index + 1) / count);
    } else {
        tab.left = start - scrollOffset;
        for (int32_t before = 0; before < index; ++before) {
            tab.left += items[before]->width;
        }
        // The right edge is the last pixel inside the tab, hence the 1 taken off.
        tab.right = tab.left + frame + items[index]->width - 1;
    }
    return tab;
}

YRect YTabSet::GetItemContentRect(const YRect& tab) const
{
    const Edges edges = GetEdges();
    return {tab.left + edges.left, tab.top, tab.right - edges.right, tab.bottom};
}

YRect YTabSet::GetIndicatorRect(int32_t index) const
{
    YRect area = GetItemContentRect(GetItemRect(index));
    // The sign sits at the right end of the content but gets no more than its right half. With
    // content from 10 to 109 and an icon 16 wide it starts at 94; with content from 10 to 29 it
    // starts at 19, not 14.
    area.left = std::max((area.left + area.right) / 2, area.right - GetIndicatorWidth(*items[index]) + 1);
    return items[index]->indicator.IsAssigned() ? area : YRect{};
}

int32_t YTabSet::GetIndicatorWidth(const Item& item) const
{
    return item.indicator.IsAssigned() ? GetStyle().GetStdIcon(YStdIcon::Enable).GetWidth() : 0;
}

// Neighbours overlap, and in the shared strip the tab with the lower index is found.
int32_t YTabSet::ItemAtPoint(YPoint point) const
{
    for (int32_t index = 0; index < GetItemCount(); ++index) {
        if (GetItemRect(index).Contains(point)) {
            return index;
        }
    }
    return -1;
}

// A fixed size is taken as it is, without adding room for the sign. Otherwise the sign counts if
// it is bound by now; one bound after AddItem widens the tab at the next UpdateWindowRect.
void YTabSet::Measure(Item& item, YDrawer& drawer) const
{
    const int32_t wanted = item.size != 0
        ? item.size
        : YContentPainter(*item.content, drawer).ComputeSize().x + GetIndicatorWidth(item);
    item.width = std::clamp(wanted, 0, kWidestContent);
}

// The widths follow the font and the zoom.
void YTabSet::UpdateWindowRect()
{
    YControl::UpdateWindowRect();
    YDrawerUsingStyle drawer(*this);
    for (Item* item : items) {
        Measure(*item, drawer);
    }
    // Comes after measuring, because EnsureVisible scrolls by the new widths.
    Actualise();
}

// A content that wraps makes use of the height that those before it need. Scrolling needs room for one tab.
YSize YTabSet::GetMinimalContentSize()
{
    if (items.IsEmpty()) {
        return {};
    }
    YDrawerUsingStyle drawer(*this);
    YSize largest;
    for (const Item* item : items) {
        const YContentPainter painter(*item->content, drawer);
        YSize needed = painter.ComputeSize();
        // A wrapping content that is lower than the highest so far may trade width for that
        // height. The smaller width wins, so this cannot make the tab set wider.
        if (needed.y < largest.y && item->content->IsMultiLine()) {
            needed.x = std::min(needed.x, painter.ComputeWidthForHeight(largest.y));
        }
        largest = Larger(largest, {needed.x + GetIndicatorWidth(*item), needed.y});
    }
    const Edges edges = GetEdges();
    const int32_t count = fit == YTabFit::FitAll ? GetItemCount() : 1;
    // Fitted tabs are equally wide, so each must hold the widest content. Three tabs with contents
    // of 50, edges of 10 and 10 and an overlap of 4 need 3 * 70 - 8 = 202.
    return {count * (largest.x + edges.left + edges.right) - edges.overlap * (count - 1), largest.y};
}

YPlasticity YTabSet::GetPlasticity()
{
    return fit == YTabFit::FitAll ? YPlasticity{} : YPlasticity{true, true};
}

// ---- Scrolling

void YTabSet::EnsureVisible(int32_t index)
{
    const YWindowLock lock(*this);
    const int32_t oldOffset = scrollOffset;
    if (GetItemCount() <= 1 || innerRect.IsEmpty()) {
        scrollOffset = 0;
    } else if (fit == YTabFit::Scrolling) {
        // Closes a gap behind the last tab first, as after the window has grown. This can push the
        // offset below 0 when the tabs need less than the room; the limit at the end corrects
        // that.
        scrollOffset -= std::max(0, innerRect.right - GetItemRect(GetItemCount() - 1).right);
        if (const YRect tab = GetItemRect(index); !innerRect.Covers(tab)) {
            // A tab that sticks out on the right moves just far enough: in 0 to 199, a tab from
            // 180 to 239 adds 40 to the offset and ends at 199. One cut off on the left, or too
            // wide to fit, is aligned by its left edge.
            const bool alignsRight = tab.GetWidth() < innerRect.GetWidth() && tab.left >= innerRect.left;
            scrollOffset += alignsRight ? tab.right - innerRect.right : tab.left - innerRect.left;
        }
        scrollOffset = std::max(0, scrollOffset);
    }
    if (scrollOffset != oldOffset) {
        Repaint();
    }
    UpdateScrollButtons();
}

YButton& YTabSet::AddScrollButton(const YString& buttonName, YStdIcon icon)
{
    auto& button = Add<YRepeaterButton>(buttonName, YContentData::CreateWithStdIcon(icon));
    button.tabStop = false;
    button.visible = false;
    return button;
}

// The arrows show even when all tabs fit and are merely disabled then, so the room for the tabs
// does not change while scrolling.
void YTabSet::ShowScrollButtons()
{
    const bool scrolls = fit == YTabFit::Scrolling && !items.IsEmpty();
    leftButton.SetVisible(scrolls);
    rightButton.SetVisible(scrolls);
}

void YTabSet::UpdateScrollButtons()
{
    leftButton.SetEnabled(scrollOffset > 0);
    // A single tab is kept at offset 0 by EnsureVisible, so there is nowhere to scroll even if it
    // is too wide.
    rightButton.SetEnabled(GetItemCount() > 1 && GetItemRect(GetItemCount() - 1).right > innerRect.right);
}

// Aims at the tab before the one at the left edge. If no tab is there, the search gives -1 and the
// limit turns the result into 0.
void YTabSet::OnScrollLeft() { EnsureVisible(std::max(0, ItemAtPoint({innerRect.left, innerRect.top}) - 1)); }

void YTabSet::OnScrollRight()
{
    // Aims at the tab after the one at the right edge, at most the last.
    EnsureVisible(std::min(GetItemCount() - 1, ItemAtPoint({innerRect.right, innerRect.bottom}) + 1));
}

// ---- Painting. With another control type the style's tabs are left out, and the selected one is a block.

void YTabSet::Paint(YDrawer& drawer)
{
    if (items.IsEmpty()) {
        return;
    }
    if (controlType != YControlType::TabSet) {
        drawer.FillRectangle(drawer.GetClipRect(),
            ScaleAlpha(drawer.GetColor(YStdColor::Shape), kPlainTintAlpha), YColorOp::Alphablend);
    }
    // Neighbours overlap, so the selected tab is painted last to lie on top.
    const int32_t onTop = GetSelected();
    for (int32_t index = 0; index < GetItemCount(); ++index) {
        if (index != onTop) {
            PaintTab(drawer, index);
        }
    }
    PaintTab(drawer, onTop);
}

void YTabSet::PaintTab(YDrawer& drawer, int32_t index)
{
    const YRect place = GetItemRect(index);
    // The tab is drawn over the full height of the control, while its content keeps to the height
    // of innerRect.
    const YRect tab{place.left, 0, place.right, GetEffectiveSize().y - 1};
    // Cutting at innerRect keeps a partly scrolled tab from painting over the arrows.
    const YRect shown =
        tab.ClippedTo({innerRect.left, 0, innerRect.right, tab.bottom}).ClippedTo(drawer.GetClipRect());
    if (shown.IsEmpty()) {
        return;
    }
    const RestoreDrawerClip restore(drawer);
    drawer.SetClipRect(shown);
    YVisualState state = GetVisualState();
    // The state of the whole control is narrowed to this tab: it looks hot or pressed only when
    // the pointer is on it.
    state.hot = index == hotTab;
    state.pressed &= state.hot;
    const YVisualState before = drawer.GetState();
    drawer.SetState(state);

    const bool isSelected = index == GetSelected();
    if (controlType == YControlType::TabSet) {
        GetStyle().DrawTabSetItem(*this, drawer, tab, isSelected);
    } else if (isSelected) {
        drawer.FillRectangle(tab, drawer.GetColor(YStdColor::Shape), YColorOp::Alphablend);
        // Applies while DrawItem draws on the block, and is cleared right after it.
        parentDrawsBackground = true;
    }
    DrawItem(drawer, index, GetItemContentRect(place));
    parentDrawsBackground = false;
    // The guard above restores just the clip, so the state is put back by hand.
    drawer.SetState(before);
}

void YTabSet::DrawItem(YDrawer& drawer, int32_t index, const YRect& contentRect)
{
    const Item& item = *items[index];
    YRect area = contentRect;
    if (const YRect sign = GetIndicatorRect(index); !sign.IsEmpty()) {
        YBitmap& icon = *drawer.GetStdIcon(YStdIcon::Enable);
        // The sign fades with the content: switched off, with a content alpha of 128, it is drawn
        // at 60 * 128 / 255 = 30.
        const int32_t alpha = item.indicator.Get() ? 255 : kIndicatorOffAlpha;
        drawer.AlignedBlt(sign, icon, icon.GetBounds(), BltRight,
            static_cast<uint8_t>(alpha * drawer.GetContentAlpha() / 255), YColorOp::Alphablend);
        // The content gives way to the sign, ending one pixel before it.
        area.right = sign.left - 1;
    }
    YContentPainter(*item.content, drawer).Draw(area);
}

// ---- Input

// The selected page hears its shortcuts while the focus is on the tabs.
bool YTabSet::PreviewEvent(YControl*, const YSystemEvent& event)
{
    YControl* const page = items.IsEmpty() ? nullptr : items[GetSelected()]->page.Get();
    return page && OfferToShortcuts(page->OnKeyboardShortcut, *this, event, ShortcutPass::Ordinary);
}

bool YTabSet::HandleEvent(const YSystemEvent& event)
{
    const YPoint point = PointOf(event) - windowPosition;
    switch (event.type) {
    // Press can scroll the row, so the fall through looks up again which tab is now under the
    // pointer.
    case YEventType::LeftDown: Press(point); [[fallthrough]];
    case YEventType::MouseMove: SetHotTab(FindPointedItem(point)); return true;
    case YEventType::MouseLeave: SetHotTab(-1); break;
    case YEventType::RightDown: return true;
    case YEventType::RightUp:
        if (fit == YTabFit::Scrolling) {
            ShowContextMenu();
        }
        return true;
    case YEventType::KeyDown:
    case YEventType::KeyUp:
        if (event.key != YKeyCode::Left && event.key != YKeyCode::Right) {
            break;
        }
        if (event.type == YEventType::KeyDown) {
            // At either end this asks for -1 or the count; Bind is given the number of tabs to
            // limit it.
            SetSelected(GetSelected() + (event.key == YKeyCode::Left ? -1 : 1), YNotify::Yes);
        }
        return true;
    default: break;
    }
    return YControl::HandleEvent(event);
}

void YTabSet::ShowContextMenu()
{
    // The member keeps the menu alive after this method returns; the next call replaces it.
    contextMenu = std::make_unique<YMenu>(nullptr, "YTabSetContextMenu");
    auto& menu = static_cast<YMenu&>(*contextMenu);
    for (const Item* item : items) {
        // The count before adding serves as the id, so the ids are 0, 1, 2 and so on, the same as
        // the tab indices.
        menu.AddItem(item->content, menu.GetItemCount());
    }
    menu.OnClose.AddHandler<&YTabSet::OnContextMenuPick>(this);
    menu.Show(this);
}

void YTabSet::OnContextMenuPick(YOnNotifyParams& closing)
{
    // A negative id is no choice and changes nothing.
    if (const int64_t picked = static_cast<YMenu*>(closing.sender)->chosenId; picked >= 0) {
        SetSelected(static_cast<int32_t>(picked));
        // Posted here and not through SetSelected, so that listeners also hear of a pick for which
        // SetSelected returns early.
        PostChange();
    }
}

// Not what is scrolled under an arrow.
int32_t YTabSet::FindPointedItem(YPoint point) const
{
    return innerRect.Contains(point) ? ItemAtPoint(point) : -1;
}

void YTabSet::Press(YPoint point)
{
    const int32_t index = FindPointedItem(point);
    if (index < 0) {
        return;
    }
    // A click on the sign switches it and leaves the selection as it is.
    if (GetIndicatorRect(index).Contains(point)) {
        YValueStorage<bool>& indicator = items[index]->indicator;
        indicator.Set(!indicator.Get());
        Repaint();
        OnIndicatorChange.Post({this, index});
    } else {
        SetSelected(index, YNotify::Yes);
    }
}

void YTabSet::SetHotTab(int32_t index)
{
    const YWindowLock lock(*this);
    // Moves within one tab cause no repaint.
    if (std::exchange(hotTab, index) != index) {
        Repaint();
    }
}

YStdCursor YTabSet::NonClientHitTest(YPoint point, YCursor*& ownCursor)
{
    return FindPointedItem(point) >= 0 ? YStdCursor::Link : YControl::NonClientHitTest(point, ownCursor);
}

// ---- Help

void YTabSet::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YControl::CollectHelp(item);
    WriteBuiltInHelp(item, YHelpKind::TabSet, {.scrolling = fit == YTabFit::Scrolling});
}

// ---- Description and state

void YTabSet::LoadFromXml(const YXMLItem& item)
{
    YControl::LoadFromXml(item);
    // Without the attribute the present mode stays.
    if (const std::optional<int32_t> fitsAll = FindIntAttribute(item, "fitallbuttons")) {
        SetFitAllButtons(*fitsAll != 0);
    }
    if (const YXMLItem* const list = item.FindSubItem("items")) {
        for (YXMLItemIterator tabs(*list, "item"); const YXMLItem* const tab = tabs.Next();) {
            YContentRef content = YContentRef::Create();
            LoadContentFromXml(content.MakeWritable(), *tab);
            // Tabs from the description are added after those already there. They have no page,
            // and a missing size means as wide as the content needs.
            AddItem(std::move(content), nullptr, FindIntAttribute(*tab, "size").value_or(0));
        }
    }
}

bool YTabSet::StoreState(YXMLItem& item)
{
    YControl::StoreState(item);
    item.SetIntAttribute("selected", GetSelected());
    return true;
}

void YTabSet::LoadState(YXMLItem& item)
{
    YControl::LoadState(item);
    // A state without the attribute selects the present tab again.
    SetSelected(FindIntAttribute(item, "selected").value_or(GetSelected()));
}
