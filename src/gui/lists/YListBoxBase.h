#pragma once

#include "gui/widgets/YNotify.h"
#include "gui/window/YControl.h"

#include <vector>

class YListBoxItemBaseWithFeatures;
class YScrollBar;

// All of a list box that does not depend on the type of its rows, which YListBoxT adds. Rows of a fixed
// height fill the columns line by line, rows of measured heights one column after the other.
//
// An index that no row has is passed over. Loading a window's state replaces checks and selection.
class YListBoxBase : public YControl {
public:
    static constexpr int32_t kMeasuredHeight = 0; // each row is as high as its content

    // ---- The rows

    virtual int32_t GetItemCount() const = 0;
    bool IsValidIndex(int32_t index) const { return index >= 0 && index < GetItemCount(); }
    int32_t FindItemByText(const YString& text) const; // exactly, else without case and accents, else -1

    // Follows a change of the rows or of the fields below. It measures only the rows in view.
    void Actualise() override;

    // ---- Selection and checks. Without `multiSelect` the current row is the selection.

    int32_t GetCurrentIndex() const { return currentIndex; } // 0 in an empty list
    void SetSelected(int32_t index, YNotify notify = YNotify::No); // makes it current, and shows it

    // With `multiSelect`.
    int32_t GetFirstSelected() const; // -1 for none
    void SetItemSelected(int32_t index, bool isSelected, YNotify notify = YNotify::No);
    void SelectAll(bool isSelected, YNotify notify = YNotify::No);
    void SetCheckOfSelectedItems(YCheckBoxState state, YNotify notify = YNotify::No);

    void SetItemCheck(int32_t index, YCheckBoxState state, YNotify notify = YNotify::No);
    void ToggleItemCheck(int32_t index, YNotify notify = YNotify::No); // with the selection that it is in

    // ---- Geometry

    int32_t GetItemHeight() const; // in pixels, or kMeasuredHeight; the style's until one is set
    void SetItemHeight(int32_t height); // in the style's units, or kMeasuredHeight
    void SetItemHeightInPixels(int32_t height);

    // The columns share the width, or else there are as many of `columnWidth` as fit.
    int32_t GetColumnCount() const;
    int32_t GetColumnWidth() const;
    void SetColumnCount(int32_t count);
    void SetComputeColumnCount(bool isComputed);

    YRect GetItemRect(int32_t index) const; // empty for a row that is not in view
    YRect GetCheckBoxRect(int32_t index) const; // empty also for a row that shows none
    int32_t ItemFromPoint(YPoint point) const; // the nearest, also beyond the view; -1 without rows
    void InvalidateItem(int32_t index);

    // ---- Scrolling

    int32_t GetFirstVisible() const { return firstVisible; }
    void SetFirstVisible(int32_t index); // as far as the view stays filled
    void EnsureVisible(int32_t index);

    // ---- The control

    YSize GetMinimalContentSize() override;
    YPlasticity GetPlasticity() override { return {true, true}; }
    void UpdateWindowRect() override;
    void Paint(YDrawer& drawer) override;
    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    YEvent<YOnNotifyParams> OnSelectionChange;
    YEvent<YOnNotifyParams> OnScroll;
    YEvent<YOnNotifyParams> OnItemsMove; // each step of a drag
    YEvent<YOnNotifyParams> OnItemsMoveEnd;
    YEvent<YOnNotifyParams> OnEnterKey; // where Enter neither selects nor checks

    bool multiSelect = false;
    bool selectOnMove = false; // the row under the pointer becomes current
    bool itemChecks = false;
    bool itemMovable = false; // by dragging
    bool skipDisabledItems = false; // the mouse makes no disabled row current
    int32_t columnWidth = 10; // pixels
    int32_t minVisibleRows = 2;
    YScrollBar& scrollBar;

protected:
    YListBoxBase(YControl* parent, const YString& name);

    int32_t GetCheckBoxRoom() const; // the box with the space on both sides

    // The mouse or a key has chosen a row, which need not exist. It also hears of a release over the current
    // row. An override may delete the list.
    virtual void OnItemClick(const YSystemEvent& event, int32_t index);

    // The rectangle is what the check box leaves, and the drawer is in the row's state.
    virtual void DrawItemContent(
        YDrawer& drawer, const YContentData& content, YRect rectangle, int32_t index);

    virtual int32_t MeasureItemHeight(int32_t index, YDrawer& drawer) const; // with kMeasuredHeight

private:
    // What YListBoxT knows. The indexes are valid.
    virtual YListBoxItemBaseWithFeatures& GetRow(int32_t index) const = 0;
    virtual void MoveRow(int32_t from, int32_t to) = 0;
    virtual void PostCheckChange(int32_t index) = 0;

    bool HasFixedHeight() const { return GetItemHeight() != kMeasuredHeight; }
    int32_t GetLineStep() const { return HasFixedHeight() ? GetColumnCount() : 1; } // to the row below
    bool ShowsCheckBox(int32_t index) const;
    void UpdateVisibleItems();
    void LayOutFixedRows();
    void LayOutMeasuredRows();
    int32_t FindMeasuredRow(int32_t column, int32_t y) const;
    void OnScrollBarChange();
    void DrawItem(YDrawer& drawer, const YRect& rectangle, int32_t index);

    void SetCurrentIndex(int32_t index);
    void PostSelectionChange(YNotify notify);
    void HandlePress(const YSystemEvent& event);
    bool HandleRelease(const YSystemEvent& event);
    void HandleWheel(const YSystemEvent& event);
    bool HandleKey(const YSystemEvent& event);
    bool HandleEnter(bool isDown);
    std::optional<int32_t> FindKeyTarget(YKeyCode key) const;
    int32_t FindRowBeside(int32_t direction) const;
    void DragRowsTo(int32_t index);
    void MoveSelectedRows(int32_t distance);
    void EndRowDrag();

    struct RowDrag {
        bool hasMoved = false;
    };

    std::optional<int32_t> itemHeight;
    bool itemHeightInPixels = false;
    int32_t columnCount = 1;
    bool computeColumnCount = false;

    int32_t currentIndex = 0;
    int32_t anchorIndex = 0; // where a range that is chosen with Shift starts
    std::optional<RowDrag> rowDrag;

    // The view. With a fixed height its counts include the cells that stay empty.
    int32_t firstVisible = 0;
    int32_t visibleCount = 0;
    int32_t fullyVisibleCount = 0;
    std::vector<YRect> measuredRects; // from `firstVisible` on
};
