#pragma once

#include "gui/widgets/YNotify.h"
#include "gui/window/YControl.h"
#include "values/YTreeNode.h"

class YScrollBar;

// Shows nodes as rows of one height, with lines, expanders and perhaps check boxes. One node is selected.
// Whoever adds or changes nodes calls Actualise afterwards; YTreeControlT gives them their own type.
class YTreeControlBase : public YControl {
public:
    // ---- Nodes. All that deletes some goes through here: selection, top row and posted events forget them.

    // The row above takes over a selection that is lost.
    void RemoveItem(YTreeNode& node, YNotify notify = YNotify::No);

    // The node itself takes it over, without an event. One that lists on demand will list anew.
    void ClearChildren(YTreeNode& node);
    void Clear(); // with the root

    // ---- The visible order: the nodes that can be reached through open ones. Null or -1 for none.

    YTreeNode* GetFirstItem();
    YTreeNode* GetLastVisibleItem();
    static YTreeNode* GetNextVisibleItem(YTreeNode& node);
    static YTreeNode* GetPreviousVisibleItem(YTreeNode& node); // may be a hidden root
    YTreeNode* GetItemByIndex(int32_t index);
    int32_t GetItemIndex(const YTreeNode* node);

    // ---- Rows, counted from the top one. The last may be cut off.

    void SetItemHeight(int32_t height); // in the style's units, in place of the style's own height
    int32_t GetRowHeight() const;
    YTreeNode* GetFirstVisibleItem(); // in the top row
    YTreeNode* GetItemAt(int32_t y);
    YRect GetItemRect(const YTreeNode* node); // empty without a row
    YRect GetExpanderColumn(const YTreeNode& node, const YRect& row) const;
    YRect GetCheckBoxRect(const YTreeNode& node, const YRect& row) const; // empty without a box
    void InvalidateItem(const YTreeNode* node);

    // Both open the node's ancestors. Neither does anything before the control is laid out, which then brings
    // the selection into view.
    void SetFirstVisibleItem(YTreeNode* node);
    void EnsureVisible(YTreeNode* node);

    // ---- What the user does

    void SetSelectedItem(YTreeNode* node, YNotify notify = YNotify::No); // does not scroll
    void ToggleCheck(YTreeNode& node);
    void ToggleOpen(YTreeNode& node);

    void Actualise() override;
    void UpdateWindowRect() override;
    YSize GetMinimalContentSize() override;
    YPlasticity GetPlasticity() override { return {true, true}; }
    void Paint(YDrawer& drawer) override;
    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    YEvent<YOnNotifyParams> OnSelect;
    YEvent<YOnItemParams<YTreeNode*>> OnItemCheck;
    YEvent<YOnItemParams<YTreeNode*>> OnItemOpen; // or closed
    YEvent<YOnNotifyParams> OnScroll;

    bool showRoot = true;
    bool itemChecks = false;
    int32_t minVisibleRows = 2;

protected:
    YTreeControlBase(YControl* parent, const YString& name);

    void ReplaceRoot(std::unique_ptr<YTreeNode> newRoot);
    static void OpenAncestors(const YTreeNode& node);

    std::unique_ptr<YTreeNode> rootItem;
    YTreeNode* selected = nullptr;
    int32_t leastItemHeight = 0; // in the style's units; counts while no height is set

private:
    enum class Part { None, Row, Expander, CheckBox };
    struct Hit {
        Part part = Part::None;
        YTreeNode* node = nullptr;
    };
    enum class Extent { WithNode, BelowNode };

    void ForgetSubtree(const YTreeNode& top, Extent extent);
    void SetItemOpen(YTreeNode& node, bool isOpen);

    bool HasRow(const YTreeNode* node) const { return node && (showRoot || node != rootItem.get()); }
    bool HasRoom() const { return innerRect.bottom >= innerRect.top; }
    int32_t CountFullRows() const;
    YRect GetRowRect(int32_t row) const;
    void UpdateScrollRange();
    void OnScrollBarChange();

    void DrawItem(YDrawer& drawer, YTreeNode& node, const YRect& row);
    void DrawLines(YDrawer& drawer, YTreeNode& node, const YRect& row);

    Hit HitTest(YPoint point);
    bool HandlePress(const YSystemEvent& event);
    bool HandleWheel(const YSystemEvent& event);
    bool HandleKey(const YSystemEvent& event);
    void PressKey(YKeyCode key);
    void MoveSelection(int32_t rows, YNotify notify);

    bool StoreItemState(const YTreeNode& node, YXMLItem& item) const;
    void ClearItemStates(YTreeNode& node);
    void LoadItemState(YTreeNode& node, const YXMLItem& item);

    YScrollBar& scrollBar;
    YTreeNode* firstVisible = nullptr; // null for the first item
    bool topRowRestored = false; // the first layout then leaves it there
    std::optional<int32_t> itemHeight;
};

// The tree of one type of node, such as YTreeControlT<YPresetTree>.
template <typename Node> class YTreeControlT : public YTreeControlBase {
public:
    YTreeControlT(YControl* parent, const YString& name)
        : YTreeControlBase(parent, name)
    {
    }

    Node& SetRootItem(std::unique_ptr<Node> newRoot) // posts nothing
    {
        Node& node = *newRoot;
        ReplaceRoot(std::move(newRoot));
        return node;
    }

    Node* GetRootItem() const { return static_cast<Node*>(rootItem.get()); }
    Node* GetSelectedItem() const { return static_cast<Node*>(selected); }
};
