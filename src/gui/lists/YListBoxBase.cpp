#include "gui/lists/YListBoxBase.h"

#include "core/text/TextComparison.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/lists/YListBoxItem.h"
#include "gui/widgets/YScrollBar.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YStyle.h"

#include <unordered_map>

// The rows, their places and their look. Input stands in ListBoxInput.cpp, XML in YListBox.cpp.

namespace {

constexpr int32_t kCheckBoxSpacing = 4; // in the style's units
constexpr int32_t kContentIndent = 2;
constexpr int32_t kLargestNumber = 32767; // of pixels, lines or columns, so that their products fit

int32_t Limited(int32_t number) { return std::clamp(number, 1, kLargestNumber); }

// The style does not zoom this metric.
int32_t GetCheckBoxSide(const YStyle& style)
{
    return style.ScaleX(style.GetStdMetric(YStdMetric::ListBoxCheckBoxSize));
}

// Rows of different heights, stacked into columns.
struct RowStack {
    std::vector<YRect> rects;
    int32_t wholeCount = 0;
};

// A row that is higher than the area stays at the top of its column, and counts as whole: no view shows more.
template <typename Measure>
RowStack StackRows(int32_t first, int32_t end, YRect column, int32_t columnCount, const Measure& measure)
{
    RowStack stack;
    int32_t top = column.top;
    for (int32_t index = first; index < end; ++index) {
        const int32_t height = measure(index);
        const auto fits = [&] { return top == column.top || top + height - 1 <= column.bottom; };
        if (!fits() && columnCount > 1) {
            --columnCount;
            column = column.MovedBy({column.GetWidth(), 0});
            top = column.top;
        }
        if (!fits() && top > column.bottom) {
            break;
        }
        stack.rects.push_back({column.left, top, column.right, top + height - 1});
        stack.wholeCount += fits();
        top += height;
    }
    return stack;
}

} // namespace

YListBoxBase::YListBoxBase(YControl* parent, const YString& name)
    : YControl(parent, name)
    , scrollBar(AddLayout<YLayoutRight>().Add<YScrollBar>("VScrollBar"))
{
    controlType = YControlType::ListBox;
    showsPressedState = false;
    scrollBar.enableSaveState = false; // it follows from the rows
    scrollBar.OnChange.AddHandler<&YListBoxBase::OnScrollBarChange>(this);
    SetDefaultSize();
}

// ---- The rows

int32_t YListBoxBase::FindItemByText(const YString& text) const
{
    const YWindowLock lock(*this, YAccess::Read);
    int32_t alike = -1;
    for (int32_t index = 0; index < GetItemCount() && !text.IsEmpty(); ++index) {
        const YString candidate = GetRow(index).GetText();
        if (candidate == text) {
            return index;
        }
        if (alike < 0 && CompareNoCase(candidate, text) == 0) {
            alike = index;
        }
    }
    return alike;
}

void YListBoxBase::Actualise()
{
    const YWindowLock lock(*this);
    const int32_t count = GetItemCount();
    for (int32_t index = currentIndex; skipDisabledItems && index < count; ++index) {
        if (GetRow(index).enabled) {
            currentIndex = index;
            break;
        }
    }
    currentIndex = std::min(currentIndex, std::max(0, count - 1));
    anchorIndex = std::min(anchorIndex, std::max(0, count - 1));
    if (multiSelect && count > 0 && !GetRow(currentIndex).selected && GetFirstSelected() < 0) {
        GetRow(currentIndex).selected = true;
    }
    UpdateVisibleItems();
    Repaint();
}

// ---- Geometry

int32_t YListBoxBase::GetItemHeight() const
{
    if (!itemHeight) {
        return Limited(GetStyle().GetStdMetric(YStdMetric::ListBoxItemHeight)); // zoomed already
    }
    if (*itemHeight == kMeasuredHeight) {
        return kMeasuredHeight;
    }
    return Limited(itemHeightInPixels ? *itemHeight : GetStyle().ScaleY(Limited(*itemHeight)));
}

void YListBoxBase::SetItemHeight(int32_t height)
{
    if (std::exchange(itemHeightInPixels, false) || itemHeight != height) {
        itemHeight = height;
        Actualise();
    }
}

void YListBoxBase::SetItemHeightInPixels(int32_t height)
{
    if (!std::exchange(itemHeightInPixels, true) || itemHeight != height) {
        itemHeight = height;
        Actualise();
    }
}

int32_t YListBoxBase::GetColumnCount() const
{
    return Limited(computeColumnCount ? innerRect.GetWidth() / Limited(columnWidth) : columnCount);
}

int32_t YListBoxBase::GetColumnWidth() const
{
    const int32_t width = innerRect.GetWidth();
    return Limited(computeColumnCount ? std::min(columnWidth, width) : width / GetColumnCount());
}

void YListBoxBase::SetColumnCount(int32_t count)
{
    if (std::exchange(columnCount, count) != count) {
        Actualise();
    }
}

void YListBoxBase::SetComputeColumnCount(bool isComputed)
{
    if (std::exchange(computeColumnCount, isComputed) != isComputed) {
        Actualise();
    }
}

YRect YListBoxBase::GetItemRect(int32_t index) const
{
    if (!IsValidIndex(index) || index < firstVisible || index - firstVisible >= visibleCount
        || fullyVisibleCount == 0) {
        return {};
    }
    const int32_t cell = index - firstVisible;
    if (!HasFixedHeight()) {
        return measuredRects[static_cast<size_t>(cell)];
    }
    const int32_t columns = GetColumnCount();
    const int32_t width = GetColumnWidth();
    const int32_t height = GetItemHeight();
    return YRect{0, 0, width - 1, height - 1}.MovedTo(
        {innerRect.left + cell % columns * width, innerRect.top + cell / columns * height});
}

bool YListBoxBase::ShowsCheckBox(int32_t index) const
{
    return itemChecks && IsValidIndex(index) && GetRow(index).hasCheckBox;
}

int32_t YListBoxBase::GetCheckBoxRoom() const
{
    return GetCheckBoxSide(GetStyle()) + 2 * GetStyle().ScaleX(kCheckBoxSpacing);
}

YRect YListBoxBase::GetCheckBoxRect(int32_t index) const
{
    const YRect row = GetItemRect(index);
    if (row.IsEmpty() || !ShowsCheckBox(index)) {
        return {};
    }
    const int32_t side = GetCheckBoxSide(GetStyle());
    return YRect{0, 0, side - 1, side - 1}.MovedTo(
        {row.left + GetStyle().ScaleX(kCheckBoxSpacing), row.top + row.GetHeight() / 2 - side / 2});
}

int32_t YListBoxBase::ItemFromPoint(YPoint point) const
{
    if (GetItemCount() == 0) {
        return -1;
    }
    const int32_t columns = GetColumnCount();
    const int32_t column = std::clamp((point.x - innerRect.left) / GetColumnWidth(), 0, columns - 1);
    const int64_t cell = HasFixedHeight()
        ? int64_t{(point.y - innerRect.top) / GetItemHeight()} * columns + column
        : FindMeasuredRow(column, point.y);
    return static_cast<int32_t>(std::clamp<int64_t>(firstVisible + cell, 0, GetItemCount() - 1));
}

// Counts from the first row in view. Beyond the view all rows are taken to be as high as that one.
int32_t YListBoxBase::FindMeasuredRow(int32_t column, int32_t y) const
{
    if (measuredRects.empty()) {
        return 0;
    }
    if (y < innerRect.top) {
        return (y - innerRect.top) / measuredRects[0].GetHeight();
    }
    if (y > innerRect.bottom) {
        return visibleCount + (y - innerRect.bottom) / measuredRects[0].GetHeight();
    }
    const int32_t left = innerRect.left + column * GetColumnWidth();
    const auto startsBefore = [&](const YRect& row) {
        return row.left < left || (row.left == left && row.top <= y);
    };
    return static_cast<int32_t>(std::ranges::count_if(measuredRects, startsBefore)) - 1;
}

void YListBoxBase::InvalidateItem(int32_t index)
{
    if (const YRect row = GetItemRect(index); !row.IsEmpty()) {
        RepaintRect(row.ClippedTo(innerRect));
    }
}

// ---- The view

void YListBoxBase::UpdateVisibleItems()
{
    const int32_t count = GetItemCount();
    firstVisible = std::clamp(firstVisible, 0, std::max(0, count - 1));
    HasFixedHeight() ? LayOutFixedRows() : LayOutMeasuredRows();

    const int32_t line = GetLineStep();
    const int32_t maximum = line > 1 ? (count + line - 1) / line * line : count - 1;
    const bool showsEnd = firstVisible > 0 && firstVisible + fullyVisibleCount >= count;
    scrollBar.step = line;
    scrollBar.SetRange(
        0, std::max(0, maximum), showsEnd ? maximum : firstVisible, std::max(1, fullyVisibleCount));
}

void YListBoxBase::LayOutFixedRows()
{
    const int32_t columns = GetColumnCount();
    const int32_t room = std::clamp(innerRect.GetHeight(), 0, kLargestNumber);
    const int32_t wholeLines = room / GetItemHeight();
    fullyVisibleCount = wholeLines * columns;
    visibleCount = fullyVisibleCount + (room % GetItemHeight() != 0 ? columns : 0);

    const int32_t lineCount = (GetItemCount() + columns - 1) / columns;
    firstVisible = std::max(0, std::min(firstVisible / columns, lineCount - wholeLines)) * columns;
}

void YListBoxBase::LayOutMeasuredRows()
{
    YDrawerUsingStyle drawer(*this);
    std::unordered_map<int32_t, int32_t> heights;
    const auto measure = [&](int32_t index) {
        int32_t& height = heights[index];
        if (height == 0) {
            height = MeasureItemHeight(index, drawer);
        }
        return height;
    };
    const int32_t count = GetItemCount();
    const YRect column{
        innerRect.left, innerRect.top, innerRect.left + GetColumnWidth() - 1, innerRect.bottom};
    const auto stackFrom = [&](int32_t first) {
        return StackRows(first, count, column, GetColumnCount(), measure);
    };

    // At the end of the list, earlier rows come in for as long as the last one stays whole.
    RowStack stack = stackFrom(firstVisible);
    while (firstVisible > 0 && firstVisible + stack.wholeCount == count) {
        RowStack earlier = stackFrom(firstVisible - 1);
        if (earlier.wholeCount <= stack.wholeCount) {
            break;
        }
        stack = std::move(earlier);
        --firstVisible;
    }
    measuredRects = std::move(stack.rects);
    visibleCount = static_cast<int32_t>(measuredRects.size());
    fullyVisibleCount = stack.wholeCount;
}

// At the width of the whole list: a row does not wrap to fit its column.
int32_t YListBoxBase::MeasureItemHeight(int32_t index, YDrawer& drawer) const
{
    const int32_t width = innerRect.GetWidth() - (ShowsCheckBox(index) ? GetCheckBoxRoom() : 0);
    const YContentRef content = GetRow(index).GetContent();
    const YContentPainter painter(*content, drawer);
    return Limited(width > 0 ? painter.ComputeHeightForWidth(width) : painter.ComputeHeight());
}

void YListBoxBase::SetFirstVisible(int32_t index)
{
    const YWindowLock lock(*this);
    const int32_t before = std::exchange(firstVisible, index);
    if (index != before) {
        UpdateVisibleItems();
    }
    if (firstVisible != before) {
        Repaint();
        OnScroll.Post({this});
    }
}

void YListBoxBase::EnsureVisible(int32_t index)
{
    const YWindowLock lock(*this);
    index = std::clamp(index, 0, std::max(0, GetItemCount() - 1));
    const auto isBelowView = [&] { return index >= firstVisible + fullyVisibleCount; };
    if (index < firstVisible || fullyVisibleCount == 0) {
        return SetFirstVisible(index);
    }
    if (isBelowView()) {
        SetFirstVisible(index - fullyVisibleCount + 1);
    }

    // The rows that came into view may be higher than those that left.
    for (int32_t before = -1; isBelowView() && firstVisible > before;) {
        before = firstVisible;
        SetFirstVisible(firstVisible + GetLineStep());
    }
}

void YListBoxBase::OnScrollBarChange() { SetFirstVisible(scrollBar.GetPosition()); }

// ---- The control

// Columns that follow from the width ask for none of it, or the list could never shrink again.
YSize YListBoxBase::GetMinimalContentSize()
{
    return {GetCheckBoxRoom() * (computeColumnCount ? 1 : GetColumnCount()),
        std::min(std::clamp(minVisibleRows, 0, kLargestNumber) * GetItemHeight(), kLargestNumber)};
}

void YListBoxBase::UpdateWindowRect()
{
    YControl::UpdateWindowRect();
    Actualise();
}

void YListBoxBase::Paint(YDrawer& drawer)
{
    const YWindowLock lock(*this, YAccess::Read);
    const RestoreDrawerClip restoreClip(drawer);
    const YRect area = drawer.GetClipRect().ClippedTo(innerRect);
    const int32_t end = std::min(firstVisible + visibleCount, GetItemCount());
    for (int32_t index = firstVisible; index < end; ++index) {
        const YRect row = GetItemRect(index);
        if (const YRect clip = row.ClippedTo(area); !clip.IsEmpty()) {
            drawer.SetClipRect(clip);
            DrawItem(drawer, row, index);
        }
    }
}

void YListBoxBase::DrawItem(YDrawer& drawer, const YRect& rectangle, int32_t index)
{
    const YListBoxItemBaseWithFeatures& row = GetRow(index);
    const YVisualState listState = drawer.GetState();
    YVisualState state = listState;
    state.enabled = state.enabled && row.enabled;
    drawer.SetState(state);

    const bool isCurrent = index == currentIndex;
    GetStyle().DrawItemBackground(*this, drawer, rectangle,
        {.enabled = row.enabled,
            .selected = row.selected || (isCurrent && !multiSelect),
            .current = isCurrent});
    YRect rest = rectangle;
    if (const YRect box = GetCheckBoxRect(index); !box.IsEmpty()) {
        GetStyle().DrawItemCheckBox(drawer, row.GetCheck(), box);
        rest.left = box.right + GetStyle().ScaleX(kCheckBoxSpacing);
    }
    DrawItemContent(drawer, *row.GetContent(), rest, index);
    drawer.SetState(listState);
}

void YListBoxBase::DrawItemContent(YDrawer& drawer, const YContentData& content, YRect rectangle, int32_t)
{
    YContentPainter(content, drawer).Draw(rectangle.ShrunkBy({kContentIndent, 0}));
}

YStdCursor YListBoxBase::NonClientHitTest(YPoint point, YCursor*& ownCursor)
{
    const int32_t index = ItemFromPoint(point);
    if (innerRect.Contains(point) && GetCheckBoxRect(index).Contains(point)) {
        return GetRow(index).enabled ? YStdCursor::Link : YStdCursor::No;
    }
    return YControl::NonClientHitTest(point, ownCursor);
}
