/*
 * Opens, sizes and closes pop-up menus and tells whoever opened the root what was chosen. Show,
 * ShowModal, ShowAt and OpenCurrentSubMenu all go through PrepareOpening, which clears the last
 * result and fits rows and columns to the screen before the window appears. The open menus form a
 * chain through `parentMenu` and `openSubMenu`, which CloseSubMenus takes down from its far end. A
 * choice is written to the root, whose EndMenu closes the chain. It then ends the run or, with
 * `notifyOwner` set, hides the window, and OnHidden sends MenuClosed to the bar.
 */
#include "gui/lists/YMenu.h"

#include "core/text/NumberText.h"
#include "gfx/YBitmap.h"
#include "gui/lists/YWindowMenu.h"
#include "gui/widgets/YScrollBar.h"
#include "gui/window/ContentLoading.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YStyle.h"
#include "gui/window/YSystemEvent.h"
#include "gui/window/YWindowFrame.h"
#include "io/xml/YXMLItem.h"

#include <numeric>

namespace {

constexpr int32_t kArrowMargin = 12; // from the arrow of a sub-menu to the end of its row
constexpr YSize kRowPadding{10, 2};

// Hangs on the control over which a menu runs modally, and ends the run when that control is deleted.
class ModalRunEnder : public YObject {
public:
    static constexpr int32_t kTag = MakeTag("menu");

    explicit ModalRunEnder(YControl& running)
        : menu(&running)
    {
    }
    ~ModalRunEnder() override
    {
        // ShowModal also detaches this object after the run, and a frame that is no longer open is
        // then left alone.
        if (menu && menu->frame->isOpen) {
            menu->EndModal(YModalValue::Cancel);
        }
    }

private:
    YControlWatch menu;
};

int32_t DivideRoundingUp(int32_t number, int32_t divisor) { return (number + divisor - 1) / divisor; }

} // namespace

YMenu::YMenu(YControl* ownerControl, const YString& name)
    : YListBoxT(nullptr, name)
{
    visible = false; // else closing the owner would close a menu that never opened
    MakeTopLevelWindow(ownerControl, {}, YWindowKind::Tool);
    YWindowMenu::ApplyMenuSettings(*this);
    resizableX = resizableY = false;
    resizeBorder = 0;
    autoDetectMinimalSize = false;
    shrinkToMinimalSize = true;

    skipDisabledItems = true;
    selectOnMove = true;
    minVisibleRows = 1;
    scrollBar.visible = false;
    scrollBar.tabStop = false;
    OnSelectionChange.AddHandler<&YMenu::OpenCurrentSubMenu>(this);
}

YMenu::~YMenu()
{
    CloseSubMenus();
    // The parent must not keep a pointer to this menu. A bar still waits for its MenuClosed, and
    // Cancel brings that about here, while HandleEvent of this class can still answer the hiding.
    if (parentMenu) {
        parentMenu->CloseSubMenus();
    } else if (notifyOwner) {
        Cancel();
    }
}

void YMenu::AddSeparator()
{
    YContentRef line = YContentRef::Create();
    SetDORU(line.MakeWritable(), "<hline vspace=2 hspace=0>");
    line.MakeWritable().alignment = YAlignment::LeftCenter;
    AddItem(line, 0).enabled = false;
}

YMenu& YMenu::AddSubMenu(const YString& text, std::optional<YStdIcon> icon)
{
    YMenuItem& row = AddItem(text, icon, 0);
    row.subMenu = std::make_unique<YMenu>();
    return *row.subMenu.Get();
}

void YMenu::LoadFromXml(const YXMLItem& item)
{
    YListBoxT::LoadFromXml(item);
    YXMLItemIterator rows(item, "item");
    while (const YXMLItem* row = rows.Next()) {
        const bool hasIcon = row->HasAttribute("icon");
        YMenuItem& added =
            AddItem(row->GetAttribute("text"), hasIcon ? ParseStdIcon(row->GetAttribute("icon")) : kNoIcon,
                StringToInteger(row->GetAttribute("id")));
        if (row->FindSubItem("item")) {
            added.subMenu = std::make_unique<YMenu>();
            added.subMenu.Get()->LoadFromXml(*row);
        }
    }
}

// ---- Opening

void YMenu::Show(YControl* ownerControl)
{
    PrepareOpening(GetPointerOnScreen(), ownerControl);
    YListBoxT::Show(ownerControl);
}

YModalValue YMenu::ShowModal(YControl* ownerControl)
{
    const YControlWatch self(this), opener(ownerControl);
    PrepareOpening(GetPointerOnScreen(), ownerControl);
    if (opener) {
        opener->attachments.Attach(
            ModalRunEnder::kTag, AttachmentSlot(std::make_unique<ModalRunEnder>(*this)));
    }
    YListBoxT::ShowModal(ownerControl);
    if (opener) {
        opener->attachments.Detach(ModalRunEnder::kTag);
    }
    // What counts is `chosenId` in this root, also for a choice in a sub-menu. A deleted menu
    // answers Cancel, and so does a row whose Choose gives kNothingChosen.
    return self && chosenId != kNothingChosen ? YModalValue::OK : YModalValue::Cancel;
}

void YMenu::ShowAt(YPoint screenPoint, YControl& bar)
{
    const YControlWatch self(this);
    PrepareOpening(screenPoint, &bar);
    // After PrepareOpening, which empties it, and before ShowWindow, so that a menu that closes at
    // once still reports to the bar.
    notifyOwner = &bar;
    ShowWindow();
    if (self && IsOpen()) {
        Activate();
    }
    if (self) {
        UpdateWindow();
    }
}

YPoint YMenu::GetPointerOnScreen() const { return GetScreenPosition() + GetCursorWindowPosition(); }

void YMenu::PrepareOpening(YPoint screenPoint, YControl* ownerControl)
{
    CloseSubMenus();
    SetOwner(ownerControl);
    AdoptOwnerStyle(ownerControl);
    chosenItem = nullptr;
    chosenId = kNothingChosen;
    notifyOwner = nullptr;
    frame->modalResult = YModalValue::None;
    // NotifyClose passes on the closing of a modeless frame alone, so an earlier Show must not
    // leave its mark on an opening for a bar or in a cascade.
    frame->isModeless = false;

    SetScreenPosition(screenPoint); // onto the monitor that it must fit
    ComputeMinimalSize();
    SetScreenPosition(screenPoint);
}

// ---- Size and look

// Rows that are too many for the screen's height get further columns, and then a scroll bar.
void YMenu::ComputeMinimalSize()
{
    const YWindowLock lock(*this);
    const YRect screen = GetScreenWorkArea(this);
    const YSize room =
        YSize{screen.GetWidth() - GetStyle().GetDefaultControlSize(scrollBar).x, screen.GetHeight()}
        - GetStyle().ClientToWindowSize(*this, {}, YBorderKind::Frame);
    // Kept from the first time, because the calls below overwrite the item height. At the next
    // opening it would be that of the highest row, or kMeasuredHeight.
    if (leastRowHeight == 0) {
        leastRowHeight = GetItemHeight();
    }
    const YSize row = MeasureRows(room.x - kRowPadding.x) + kRowPadding;
    SetItemHeightInPixels(std::max(leastRowHeight, row.y));

    const int32_t ownHeights = std::reduce(rowHeights.begin(), rowHeights.end());
    const bool fitsOneColumn = GetColumnCount() == 1 && ownHeights <= room.y;
    // How many lines are in view at once. With room for 1000 pixels, 120 rows of 20 do not fit one
    // column, so there are 50 lines and (120 + 49) / 50 = 3 columns. Rows that fit by their own
    // heights stay in one column, even where the uniform height would be too much.
    const int32_t mostLines = std::max(1, fitsOneColumn ? GetItemCount() : room.y / GetItemHeight());
    const int32_t wantedColumns = std::max(GetColumnCount(), DivideRoundingUp(GetItemCount(), mostLines));
    // The width has the last word: if it allows two of those three columns, 120 rows make 60
    // lines, more than 50, and the scroll bar appears.
    SetColumnCount(std::max(1, std::min(wantedColumns, room.x / row.x)));

    const int32_t lines = DivideRoundingUp(GetItemCount(), GetColumnCount());
    scrollBar.SetVisible(lines > mostLines);
    rowsSize = {row.x * GetColumnCount(), std::min(lines, mostLines) * GetItemHeight()};

    // In one column nothing needs to line up, so a separator is not as high as a row of two lines.
    if (GetColumnCount() == 1 && ownHeights < lines * GetItemHeight()) {
        SetItemHeight(kMeasuredHeight);
        rowsSize.y = std::min(ownHeights, room.y);
    }
    UpdateMinimalSize();
}

// What the widest and the highest one need.
YSize YMenu::MeasureRows(int32_t availableWidth)
{
    // Set first, as GetArrowRoom depends on it. A single sub-menu takes the room for an arrow from
    // all rows, which keeps their contents equally wide.
    hasSubMenus =
        std::ranges::any_of(GetItems(), [](const YMenuItem* row) { return row->subMenu.Get() != nullptr; });
    const int32_t extra = GetArrowRoom() + (itemChecks ? GetCheckBoxRoom() : 0);
    const int32_t width = std::max(1, availableWidth - extra);

    YDrawerUsingStyle drawer(*this);
    YSize largest{1, 1};
    rowHeights.clear();
    for (const YMenuItem* row : GetItems()) {
        const YSize needed = YContentPainter(*row->content, drawer).ComputeSizeForWidth(width);
        largest = Larger(largest, needed);
        // With a least height of 20, a text of 14 pixels gets 20 and not 16, while a separator of
        // 5 pixels gets 7, because a disabled row has no least height.
        rowHeights.push_back(std::max(needed.y + kRowPadding.y, row->enabled ? leastRowHeight : 0));
    }
    return {std::min(largest.x, width) + extra, largest.y};
}

int32_t YMenu::MeasureItemHeight(int32_t index, YDrawer& drawer) const
{
    return index < std::ssize(rowHeights) ? rowHeights[index] : YListBoxT::MeasureItemHeight(index, drawer);
}

YSize YMenu::GetMinimalContentSize() { return Larger(YListBoxT::GetMinimalContentSize(), rowsSize); }

int32_t YMenu::GetArrowRoom() const
{
    return hasSubMenus ? GetStyle().GetStdIcon(YStdIcon::Right).GetWidth() + kArrowMargin : 0;
}

void YMenu::DrawItemContent(YDrawer& drawer, const YContentData& content, YRect rectangle, int32_t index)
{
    YRect arrowArea = rectangle;
    rectangle.right -= GetArrowRoom();
    // Both edges belong to a rectangle. If it ends at 199 and the arrow takes 8 + 12 = 20 pixels,
    // the content ends at 179 and the arrow starts at 180, with the margin to its right.
    arrowArea.left = rectangle.right + 1;
    if (GetItem(index)->subMenu.Get()) {
        YContentData arrow;
        arrow.SetStdIcon(YStdIcon::Right);
        arrow.SetBorder(0, 0);
        arrow.alignment = YAlignment::LeftCenter;
        YContentPainter(arrow, drawer).Draw(arrowArea);
    }
    YListBoxT::DrawItemContent(drawer, content, rectangle, index);
}

YStdCursor YMenu::NonClientHitTest(YPoint, YCursor*&)
{
    return GetItemCount() > 0 ? YStdCursor::Link : YStdCursor::No;
}

// ---- The cascade

YMenu& YMenu::GetRootMenu() { return parentMenu ? parentMenu->GetRootMenu() : *this; }

bool YMenu::IsInCascade(const YControl* window)
{
    const YMenu* menu = &GetRootMenu();
    while (menu && menu != window) {
        menu = menu->openSubMenu;
    }
    return menu != nullptr;
}

// The keyboard stays in this menu.
void YMenu::OpenCurrentSubMenu()
{
    const YMenuItem* const row = GetCurrentItem();
    YMenu* const wanted = row && row->enabled && IsOpen() ? row->subMenu.Get() : nullptr;
    // Choosing the same row again must not close and reopen its menu. The comparison also covers
    // two nulls.
    if (wanted == openSubMenu) {
        return;
    }
    CloseSubMenus();
    if (!wanted || wanted->IsOpen()) { // a borrowed one may be open elsewhere
        return;
    }

    wanted->AdoptOwnerStyle(this);
    // Subtracting `innerRect.top` puts the first row of a sub-menu with an equal border level with
    // the current row: for a row at 60 and a border of 3, the window starts 57 below the top of
    // this one.
    wanted->PrepareOpening(
        GetScreenPosition() + YPoint{size.x, GetItemRect(GetCurrentIndex()).top - innerRect.top}, nullptr);
    openSubMenu = wanted; // before it takes the focus, which would else close this menu
    wanted->parentMenu = this;

    const YControlWatch self(this);
    wanted->ShowWindow();
    if (self && IsOpen()) {
        Activate();
    }
}

void YMenu::CloseSubMenus()
{
    if (!openSubMenu) {
        return;
    }
    openSubMenu->CloseSubMenus();
    // Read anew, as closing the deeper menus can run handlers that have cleared `openSubMenu` by
    // now.
    if (openSubMenu && openSubMenu->IsWindowFocused() && visible) {
        Activate(); // else the focus would leave the cascade with it
    }
    if (YMenu* const closing = std::exchange(openSubMenu, nullptr)) {
        // Both links are cut before the window is hidden, so OnHidden of the sub-menu finds no
        // parent to go back to.
        closing->parentMenu = nullptr;
        closing->Withdraw();
    }
}

// ---- Choosing and closing

void YMenu::OnItemClick(const YSystemEvent& event, int32_t index)
{
    if (event.type == YEventType::LeftUp) {
        ChooseCurrent();
    } else if (event.IsMouse() && index == GetCurrentIndex()) {
        OpenCurrentSubMenu(); // the row was current before the pointer came
    } else {
        YListBoxT::OnItemClick(event, index);
    }
}

void YMenu::ChooseCurrent()
{
    YMenuItem* const row = GetCurrentItem();
    if (!row || !row->enabled || !IsOpen()) {
        return;
    }
    if (row->subMenu.Get()) {
        return OpenCurrentSubMenu();
    }
    YMenu& rootMenu = GetRootMenu();
    // Both are set before EndMenu, because OnHidden tells OK from Cancel by `chosenItem` and
    // ShowModal by `chosenId`. They go to the root, where the opener looks for them.
    rootMenu.chosenItem = row;
    rootMenu.chosenId = row->Choose();
    rootMenu.EndMenu(YModalValue::OK);
}

// A menu with a result counts as closed even while its window is still visible, so events that
// arrive during the closing neither cancel nor choose again.
bool YMenu::IsOpen() const { return frame->isShown && visible && frame->modalResult == YModalValue::None; }

void YMenu::Cancel()
{
    if (IsOpen()) {
        GetRootMenu().EndMenu(YModalValue::Cancel);
    }
}

void YMenu::EndMenu(YModalValue result)
{
    CloseSubMenus();
    if (notifyOwner) {
        // Before the hiding, which can take the focus away: OnDeactivated may then call Cancel,
        // which finds the menu closed already.
        frame->modalResult = result;
        HideWindow(); // OnHidden tells the bar
    } else {
        EndModal(result);
    }
}

void YMenu::Withdraw()
{
    notifyOwner = nullptr;
    frame->isShown = false;
    if (visible) {
        HideWindow();
    }
}

// By whatever way that came about. Unlike other windows, a menu that is hidden with its owner has closed for
// good.
void YMenu::OnHidden()
{
    CloseSubMenus();
    if (parentMenu) {
        // Else the parent would take this sub-menu for open and not show it again.
        std::exchange(parentMenu, nullptr)->openSubMenu = nullptr;
    }
    const bool isUnreported = std::exchange(frame->isShown, false);
    if (YControl* const bar = notifyOwner.Get()) {
        notifyOwner = nullptr;
        const YModalValue result = chosenItem ? YModalValue::OK : YModalValue::Cancel;
        // Comes last, and with the watch emptied, since the bar's handler may open this menu again
        // or delete it.
        bar->DispatchEvent(
            {.type = YEventType::MenuClosed, .menu = this, .value = static_cast<int32_t>(result)});
    } else if (isUnreported) {
        NotifyClose();
    }
}

void YMenu::NotifyClose()
{
    if (frame->isModeless) {
        YListBoxT::NotifyClose();
    }
}

void YMenu::OnDeactivated(const YControl* activeWindow)
{
    // A press on the bar is for the bar to answer, or it would open the menu again.
    const YControl* const bar = GetRootMenu().notifyOwner.Get();
    // The pointer must be on the bar itself. A press elsewhere in the same window closes the menu.
    const bool isOnBar =
        bar && activeWindow == bar->root && bar->ContainsPoint(bar->GetCursorWindowPosition());
    if (closeOnFocusLoss && !isOnBar && !IsInCascade(activeWindow)) {
        Cancel();
    }
}

// ---- Input

bool YMenu::HandleEvent(const YSystemEvent& event)
{
    using enum YKeyCode;
    switch (event.type) {
    case YEventType::KeyDown: return HandleKeyDown(event) || YListBoxT::HandleEvent(event);
    case YEventType::KeyUp:
        return event.key == Enter || event.key == Space || event.key == Escape
            || YListBoxT::HandleEvent(event);
    case YEventType::WindowFocus:
        if (!event.gained) {
            OnDeactivated(event.otherWindow);
        }
        return true;
    case YEventType::Hidden: OnHidden(); return true;
    default: return YListBoxT::HandleEvent(event);
    }
}

bool YMenu::HandleKeyDown(const YSystemEvent& event)
{
    switch (event.key) {
    case YKeyCode::Enter:
    case YKeyCode::Space: ChooseCurrent(); return true;
    case YKeyCode::Escape: Cancel(); return true;
    case YKeyCode::Left:
    case YKeyCode::Right: return HandleSidewaysKey(event);
    default: return false;
    }
}

// The menus close when the help takes the focus, and would take it along.
void YMenu::ShowHelp(YMissingHelp missing, YControl& control)
{
    if (YControl* const opener = GetRootMenu().GetOwner()) {
        opener->ShowHelp(missing, control);
    }
}

// What is of no use here leads to the next column.
bool YMenu::HandleSidewaysKey(const YSystemEvent& event)
{
    const YMenuItem* const row = GetCurrentItem();
    if (event.key == YKeyCode::Left && parentMenu) {
        parentMenu->CloseSubMenus();
    } else if (event.key == YKeyCode::Right && row && row->subMenu.Get()) {
        const YControlWatch self(this);
        OpenCurrentSubMenu();
        if (self && openSubMenu) {
            openSubMenu->Activate();
        }
    } else if (notifyOwner) {
        // The bar goes on to the next title, which withdraws this menu, so nothing here touches it
        // afterwards.
        DispatchEventTo(*notifyOwner, event);
    } else {
        return false;
    }
    return true;
}
