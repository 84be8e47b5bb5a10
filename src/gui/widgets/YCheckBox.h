#pragma once

#include "gui/window/YControlContent.h"
#include "values/YValueStorage.h"

#include <array>
#include <vector>

class YCheckBoxGroup;

// What a check box is given: a state, or the variable in which its state lives from then on. With neither,
// the box goes back to a state of its own.
struct YCheckSource {
    YCheckSource() = default;
    YCheckSource(YCheckBoxState value)
        : state(value)
    {
    }
    YCheckSource(std::same_as<bool> auto on)
        : state(on ? YCheckBoxState::On : YCheckBoxState::Off)
    {
    }
    YCheckSource(YCheckBoxState* variable)
        : state(variable)
    {
    }
    YCheckSource(bool* variable)
        : flag(variable)
    {
    }

    YValueStorage<YCheckBoxState> state{nullptr};
    bool* flag = nullptr; // in its place; it cannot be grayed
};

// A mark beside a label, or in a group a radio button. It changes on the press, and posts OnChange then.
//
// A box that is bound to a live setting overwrites it when a window's state loads, and a state without it
// resets it: such windows clear `saveSubControlState`.
class YCheckBox : public YControlContent {
public:
    // Shown in place of the style's mark. The bitmap is borrowed.
    struct StateImage {
        YBitmap* bitmap = nullptr;
        uint8_t alpha = 255;
    };

    YCheckBox(YControl* parent, const YString& name, YContentRef label = {}, const YCheckSource& source = {});
    YCheckBox(YControl* parent, const YString& name, const YString& label, const YCheckSource& source = {});

    YCheckBoxState GetCheck() const;
    bool IsChecked() const { return GetCheck() != YCheckBoxState::Off; }
    bool IsInGroup() const { return group != nullptr; }

    // Posts nothing. A member of a group that changes in any way ends up as the one that is on: to refresh a
    // group, check the wanted member and no other.
    void SetCheck(const YCheckSource& source);
    void Toggle(); // as the user does

    StateImage& GetStateImage(YCheckBoxState shown);

    YSize GetMinimalContentSize() override;
    int32_t ComputePlasticSize(YAxis given, int32_t extent) override;
    void AdjustContentSize(YRect& inner, YRect& client) override;
    bool HandleEvent(const YSystemEvent& event) override;
    bool OnWindowEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    bool threeState = false; // the user also reaches "grayed"
    YCheckBoxState defaultState; // for a stored state that says nothing; at first the one it was built with

private:
    friend class YCheckBoxGroup;

    bool Bind(const YCheckSource& source);
    void Write(YCheckBoxState newState);
    void HandleEnter(bool isDown);

    YValueStorage<YCheckBoxState> state;
    YValueStorage<bool> flag{nullptr}; // counts while it is bound
    YCheckBoxGroup* group = nullptr;
    std::array<StateImage, 3> stateImages;
    bool heldByEnter = false;
};

// With a bold title and an explanation below it. Both are markup.
class YCheckBoxWithInfo : public YCheckBox {
public:
    YCheckBoxWithInfo(YControl* parent, const YString& name, const YString& title, const YString& explanation,
        const YCheckSource& source = {});
};

// Check boxes of which at most one is on. It owns none, and either side may go first.
class YCheckBoxGroup {
public:
    YCheckBoxGroup() = default;
    YCheckBoxGroup(const YCheckBoxGroup&) = delete;
    YCheckBoxGroup& operator=(const YCheckBoxGroup&) = delete;
    ~YCheckBoxGroup();

    YCheckBox& Add(YCheckBox& box); // of those that are on, the first stays so
    YCheckBox* GetSelected() const; // or null

private:
    friend class YCheckBox;

    void Select(const YCheckBox& selected);
    std::vector<YCheckBox*> GetMembers() const;

    std::vector<YControlWatch> boxes;
};
