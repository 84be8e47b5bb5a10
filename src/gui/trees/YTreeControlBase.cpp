#include "gui/trees/YTreeControlBase.h"

#include "gfx/YDrawer.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YScrollBar.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YStyle.h"

namespace {

// Across a row, in the style's units.
constexpr int32_t kMargin = 2;
constexpr int32_t kIndent = 16; // of each level, and the width of an expander's column
constexpr int32_t kLineOffset = 7; // from the column's left edge
constexpr int32_t kLineGap = 2; // between the branch and the end of the column
constexpr int32_t kExpanderSize = 13; // the style draws well inside it
constexpr int32_t kCheckBoxGap = 4;

constexpr int32_t kHighestRow = 10000; // whatever a description says, so that no sum overflows

YTreeNode* FindLastShownChild(YTreeNode& node)
{
    if (!node.open) {
        return nullptr;
    }
    const YList<YTreeNode>& children = node.GetChildren();
    return children.IsEmpty() ? nullptr : children[children.GetCount() - 1];
}

} // namespace

YTreeControlBase::YTreeControlBase(YControl* parent, const YString& name)
    : YControl(parent, name)
    , scrollBar(AddLayout<YLayoutRight>().Add<YScrollBar>("VScrollBar"))
{
    controlType = YControlType::TreeControl;
    scrollBar.enableSaveState = false; // it follows the top row
    scrollBar.OnChange.AddHandler<&YTreeControlBase::OnScrollBarChange>(this);
    SetDefaultSize();
}

// ---- Nodes

void YTreeControlBase::ReplaceRoot(std::unique_ptr<YTreeNode> newRoot)
{
    const YWindowLock lock(*this);
    if (!newRoot && !rootItem) {
        return;
    }
    if (rootItem) {
        ForgetSubtree(*rootItem, Extent::WithNode);
    }
    rootItem = std::move(newRoot);
    topRowRestored = false;
    if (AreUpdatesEnabled()) {
        Actualise();
    }
}

void YTreeControlBase::RemoveItem(YTreeNode& node, YNotify notify)
{
    const YWindowLock lock(*this);
    if (selected && (selected == &node || selected->LiesBelow(node))) {
        SetSelectedItem(GetPreviousVisibleItem(node), notify);
    }
    if (&node == rootItem.get()) {
        return Clear();
    }
    ForgetSubtree(node, Extent::WithNode);
    node.GetParent()->DeleteChild(node);
    Actualise();
}

void YTreeControlBase::ClearChildren(YTreeNode& node)
{
    const YWindowLock lock(*this);
    if (selected && selected->LiesBelow(node)) {
        selected = &node;
    }
    ForgetSubtree(node, Extent::BelowNode);
    node.DeleteChildren();
}

void YTreeControlBase::Clear() { ReplaceRoot(nullptr); }

void YTreeControlBase::ForgetSubtree(const YTreeNode& top, Extent extent)
{
    const auto isInside = [&](const YTreeNode* node) {
        return node && (node == &top ? extent == Extent::WithNode : node->LiesBelow(top));
    };
    for (YTreeNode** kept : {&selected, &firstVisible}) {
        if (isInside(*kept)) {
            *kept = nullptr;
        }
    }
    for (auto* event : {&OnItemCheck, &OnItemOpen}) {
        event->CancelQueuedIf([&](const YOnItemParams<YTreeNode*>& posted) { return isInside(posted.item); });
    }
}

void YTreeControlBase::SetItemOpen(YTreeNode& node, bool isOpen)
{
    node.open = isOpen;
    if (!isOpen && node.ListsOnDemand()) {
        ClearChildren(node);
    }
}

void YTreeControlBase::OpenAncestors(const YTreeNode& node)
{
    for (YTreeNode* above = node.GetParent(); above; above = above->GetParent()) {
        above->open = true;
    }
}

// ---- The visible order. It enters open nodes alone, so no closed folder is ever read for it.

YTreeNode* YTreeControlBase::GetFirstItem()
{
    if (!rootItem || showRoot) {
        return rootItem.get();
    }
    return rootItem->GetChildren().IsEmpty() ? nullptr : rootItem->GetChildren()[0];
}

YTreeNode* YTreeControlBase::GetLastVisibleItem()
{
    YTreeNode* last = nullptr;
    for (YTreeNode* node = GetFirstItem(); node; node = GetNextVisibleItem(*node)) {
        last = node;
    }
    return last;
}

YTreeNode* YTreeControlBase::GetNextVisibleItem(YTreeNode& node)
{
    if (node.open && !node.GetChildren().IsEmpty()) {
        return node.GetChildren()[0];
    }
    const YTreeNode* level = &node;
    while (level && !level->GetNext()) {
        level = level->GetParent();
    }
    return level ? level->GetNext() : nullptr;
}

YTreeNode* YTreeControlBase::GetPreviousVisibleItem(YTreeNode& node)
{
    YTreeNode* above = node.GetPrevious();
    if (!above) {
        return node.GetParent();
    }
    while (YTreeNode* child = FindLastShownChild(*above)) {
        above = child;
    }
    return above;
}

YTreeNode* YTreeControlBase::GetItemByIndex(int32_t index)
{
    YTreeNode* node = GetFirstItem();
    for (; node && index > 0; --index) {
        node = GetNextVisibleItem(*node);
    }
    return node;
}

int32_t YTreeControlBase::GetItemIndex(const YTreeNode* node)
{
    int32_t index = 0;
    for (YTreeNode* met = GetFirstItem(); met; met = GetNextVisibleItem(*met), ++index) {
        if (met == node) {
            return index;
        }
    }
    return -1;
}

// ---- Rows

void YTreeControlBase::SetItemHeight(int32_t height)
{
    const YWindowLock lock(*this);
    if (std::exchange(itemHeight, std::clamp(height, 0, kHighestRow)) != height && AreUpdatesEnabled()) {
        Actualise();
    }
}

// The style's metric is zoomed already.
int32_t YTreeControlBase::GetRowHeight() const
{
    const YStyle& style = GetStyle();
    if (itemHeight) {
        return std::max(1, style.ScaleY(*itemHeight));
    }
    return std::max({1, style.GetStdMetric(YStdMetric::TreeItemHeight), style.ScaleY(leastItemHeight)});
}

int32_t YTreeControlBase::CountFullRows() const
{
    return std::max(0, innerRect.GetHeight() / GetRowHeight());
}

YRect YTreeControlBase::GetRowRect(int32_t row) const
{
    const int32_t height = GetRowHeight();
    const int32_t top = innerRect.top + row * height;
    return {innerRect.left, top, innerRect.right, top + height - 1};
}

YTreeNode* YTreeControlBase::GetFirstVisibleItem()
{
    return HasRow(firstVisible) ? firstVisible : GetFirstItem();
}

YTreeNode* YTreeControlBase::GetItemAt(int32_t y)
{
    YTreeNode* node = GetFirstVisibleItem();
    for (int32_t row = (y - innerRect.top) / GetRowHeight(); node && row > 0; --row) {
        node = GetNextVisibleItem(*node);
    }
    return node;
}

YRect YTreeControlBase::GetItemRect(const YTreeNode* node)
{
    const int32_t lastRow = CountFullRows();
    YTreeNode* met = GetFirstVisibleItem();
    for (int32_t row = 0; met && row <= lastRow; met = GetNextVisibleItem(*met), ++row) {
        if (met == node) {
            return GetRowRect(row);
        }
    }
    return {};
}

YRect YTreeControlBase::GetExpanderColumn(const YTreeNode& node, const YRect& row) const
{
    const int32_t indent = GetStyle().ScaleX(kIndent);
    const int32_t level = node.GetDepth() - (showRoot ? 0 : 1);
    const int32_t left = row.left + GetStyle().ScaleX(kMargin) + level * indent;
    return {left, row.top, left + indent - 1, row.bottom};
}

YRect YTreeControlBase::GetCheckBoxRect(const YTreeNode& node, const YRect& row) const
{
    if (!itemChecks || !node.hasCheckBox) {
        return {};
    }
    const int32_t side = GetStyle().ScaleX(GetStyle().GetStdMetric(YStdMetric::TreeCheckBoxSize));
    return YRect{0, 0, side - 1, side - 1}.MovedTo(
        {GetExpanderColumn(node, row).right + 1, row.top + row.GetHeight() / 2 - side / 2});
}

void YTreeControlBase::InvalidateItem(const YTreeNode* node)
{
    if (node && AreUpdatesEnabled()) {
        RepaintRect(GetItemRect(node));
    }
}

// ---- Scrolling

void YTreeControlBase::SetFirstVisibleItem(YTreeNode* node)
{
    const YWindowLock lock(*this);
    if (!HasRoom() || !HasRow(node) || node == GetFirstVisibleItem()) {
        return;
    }
    firstVisible = node;
    OpenAncestors(*node);
    Actualise();
    OnScroll.Post({this});
}

void YTreeControlBase::EnsureVisible(YTreeNode* node)
{
    const YWindowLock lock(*this);
    if (!HasRoom() || !HasRow(node)) {
        return;
    }
    const int32_t index = GetItemIndex(node);
    const int32_t top = std::max(0, GetItemIndex(GetFirstVisibleItem()));
    if (index < top) {
        SetFirstVisibleItem(node);
    } else if (const int32_t rows = std::max(1, CountFullRows()); index >= top + rows) {
        SetFirstVisibleItem(GetItemByIndex(index - rows + 1));
    }
}

void YTreeControlBase::OnScrollBarChange() { SetFirstVisibleItem(GetItemByIndex(scrollBar.GetPosition())); }

void YTreeControlBase::Actualise()
{
    const YWindowLock lock(*this);
    UpdateScrollRange();
    Repaint();
}

void YTreeControlBase::UpdateWindowRect()
{
    const YWindowLock lock(*this);
    YControl::UpdateWindowRect();
    UpdateScrollRange();
    if (!geometryUpdated && !topRowRestored && CountFullRows() > 0) {
        EnsureVisible(selected);
    }
}

// No row stays empty while there are nodes above the top one.
void YTreeControlBase::UpdateScrollRange()
{
    if (!HasRoom()) {
        return;
    }
    if (!selected) {
        selected = GetFirstItem();
        firstVisible = nullptr;
    }
    const int32_t rows = CountFullRows();
    if (rows == 0) {
        return;
    }
    const int32_t count = GetItemIndex(GetLastVisibleItem()) + 1;
    const int32_t top = std::max(0, std::min(GetItemIndex(firstVisible), count - rows));
    firstVisible = top > 0 ? GetItemByIndex(top) : nullptr;
    scrollBar.SetRange(0, count - 1, top, rows);
}

YSize YTreeControlBase::GetMinimalContentSize()
{
    constexpr int32_t kMostRows = 1000;
    return {0, std::clamp(minVisibleRows, 0, kMostRows) * GetRowHeight()};
}

// ---- Painting

void YTreeControlBase::Paint(YDrawer& drawer)
{
    const YWindowLock lock(*this, YAccess::Read);
    const RestoreDrawerClip restoreClip(drawer);
    const YRect area = innerRect.ClippedTo(drawer.GetClipRect());
    const YVisualState stateBefore = drawer.GetState();
    YTreeNode* node = GetFirstVisibleItem();
    for (YRect row = GetRowRect(0); node && row.top <= area.bottom; row = row.MovedBy({0, row.GetHeight()})) {
        if (const YRect shown = row.ClippedTo(area); !shown.IsEmpty()) {
            drawer.SetClipRect(shown);
            DrawItem(drawer, *node, row);
        }
        node = GetNextVisibleItem(*node);
    }
    drawer.SetState(stateBefore);
}

void YTreeControlBase::DrawItem(YDrawer& drawer, YTreeNode& node, const YRect& row)
{
    YStyle& style = GetStyle();
    YVisualState state = GetVisualState();
    state.enabled = state.enabled && node.enabled;
    drawer.SetState(state);

    const bool isCurrent = &node == selected;
    YRect room = row.ShrunkBy({style.ScaleX(kMargin), 0});
    style.DrawItemBackground(*this, drawer, room,
        {.enabled = node.enabled, .selected = isCurrent && node.enabled, .current = isCurrent});
    DrawLines(drawer, node, row);

    room.left = GetExpanderColumn(node, row).right + 1;
    if (const YRect box = GetCheckBoxRect(node, row); !box.IsEmpty()) {
        style.DrawItemCheckBox(drawer, node.checkState, box);
        room.left = box.right + style.ScaleX(kCheckBoxGap);
    }
    if (const YContentRef content = node.GetContent()) {
        YContentPainter(*content, drawer).Draw(room);
    }
}

void YTreeControlBase::DrawLines(YDrawer& drawer, YTreeNode& node, const YRect& row)
{
    YStyle& style = GetStyle();
    const auto findLine = [&](const YTreeNode& of) {
        return GetExpanderColumn(of, row).left + style.ScaleX(kLineOffset);
    };
    const YPoint fork{findLine(node), (row.top + row.bottom) / 2};
    const int32_t branchEnd = GetExpanderColumn(node, row).right + 1 - style.ScaleX(kLineGap);
    style.DrawTreeLine(*this, drawer, {fork.x, row.top}, {fork.x, node.GetNext() ? row.bottom : fork.y});
    style.DrawTreeLine(*this, drawer, fork, {branchEnd, fork.y});

    if (node.HasChildren()) {
        const int32_t half = style.ScaleX(kExpanderSize) / 2;
        const YRect box = YRect{-half, -half, half + 1, half + 1}.MovedBy(fork);
        style.DrawTreeExpander(*this, drawer, box, fork, node.open);
    }
    for (const YTreeNode* above = node.GetParent(); above; above = above->GetParent()) {
        if (above->GetNext()) {
            const int32_t x = findLine(*above);
            style.DrawTreeLine(*this, drawer, {x, row.top}, {x, row.bottom});
        }
    }
}
