#pragma once

#include "core/containers/YList.h"
#include "values/YContentData.h"

// What a tree control needs of the things that it shows. A node owns its children.
class YTreeNode {
public:
    YTreeNode() = default;
    YTreeNode(const YTreeNode&) = delete;
    YTreeNode& operator=(const YTreeNode&) = delete;
    virtual ~YTreeNode() = default;

    virtual YString GetText() const = 0; // tells it from its siblings in paths and stored states
    virtual YContentRef GetContent() const = 0;

    YTreeNode* GetParent() const { return parent; }
    YTreeNode* GetNext() const { return next; } // siblings
    YTreeNode* GetPrevious() const { return previous; }
    int32_t GetDepth() const { return depth; } // 0 for a root
    bool LiesBelow(const YTreeNode& ancestor) const;

    // Some nodes list their children only once they are asked for, and drop them when they are closed. The
    // first two of these list nothing.
    virtual bool HasChildren() { return !children.IsEmpty(); }
    const YList<YTreeNode>& GetListedChildren() const { return children; }
    const YList<YTreeNode>& GetChildren();
    bool ListsOnDemand() const { return listsOnDemand; }

    // The first with exactly this text, else the first that differs in case or accents alone, else null.
    YTreeNode* FindChild(const YString& text);

    // While a control shows the nodes they are deleted through it, so that it forgets them.
    void DeleteChild(const YTreeNode& child); // throws "Index out of range." for a stranger
    void DeleteChildren();

    YCheckBoxState checkState = YCheckBoxState::Off;
    bool enabled = true;
    bool open = true;
    bool hasCheckBox = true; // in a tree that shows check boxes

protected:
    YTreeNode& Append(std::unique_ptr<YTreeNode> child); // one without children of its own

    void ListOnDemand();
    virtual void LoadChildren() { }
    bool AreChildrenListed() const { return childrenListed; }

private:
    YTreeNode* parent = nullptr;
    YTreeNode* next = nullptr;
    YTreeNode* previous = nullptr;
    int32_t depth = 0;
    YList<YTreeNode> children;
    bool listsOnDemand = false;
    bool childrenListed = true;
};

// The base of a node whose relatives are all of its own type.
template <typename Node> class YTreeNodeT : public YTreeNode {
public:
    Node* GetParent() const { return static_cast<Node*>(YTreeNode::GetParent()); }
    Node& GetChild(int32_t index) { return static_cast<Node&>(*GetChildren()[index]); }
    int32_t GetChildCount() { return GetChildren().GetCount(); }
    Node* FindChild(const YString& text) { return static_cast<Node*>(YTreeNode::FindChild(text)); }

protected:
    Node& Append(std::unique_ptr<Node> child)
    {
        return static_cast<Node&>(YTreeNode::Append(std::move(child)));
    }
};
