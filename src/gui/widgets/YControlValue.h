#pragma once

#include "gui/window/YControlContent.h"
#include "values/YValue.h"

#include <vector>

// The value that a control is given: a borrowed one, which must outlive it, or one that it then owns.
class YValueHolder {
public:
    YValueHolder(YValue* borrowed = nullptr)
        : value(borrowed)
    {
    }
    template <typename Value>
    YValueHolder(std::unique_ptr<Value> given)
        : owned(std::move(given))
        , value(owned.get())
    {
    }

    YValue* Get() const { return value; }

private:
    std::unique_ptr<YValue> owned;
    YValue* value;
};

// A control edits one value, or an interval from that value up to a second one.
enum class YValueEnd { Value, Maximum };

// The base of the controls that show and edit a value. Who changes the value from outside calls Actualise.
//
// A value that is bound to a live setting overwrites it when a window's state loads, and a state without it
// resets it: such windows clear `saveSubControlState`.
class YControlValue : public YControlContent {
public:
    YControlValue(YControl* parent, const YString& name, YControlType type, YValueHolder value,
        YValueHolder maxValue = {});
    ~YControlValue() override;

    YValue* GetValue(YValueEnd end = YValueEnd::Value) const; // or null
    double GetNormalized(YValueEnd end = YValueEnd::Value) const; // always from 0 to 1
    bool HasStateMenu() const; // the one value has a limited number of states

    // What users do. These post OnChange when they have changed something, and do nothing without a value.
    void Step(int32_t count, YValueEnd end = YValueEnd::Value);
    void SetNormalized(double position, YValueEnd end = YValueEnd::Value);
    void ResetToDefault();

    // These post it in any case. `given` is the text with which the field began, as for SetFromEnteredText.
    void ShowStateMenu(); // if a state is chosen. It may run modally, and the control be gone afterwards
    void CycleState(int32_t direction); // from the last one on to the first
    void OnValueTextEntered(const YString& text, const YString& given = {});
    void OnMaxValueTextEntered(const YString& text, const YString& given = {});

    void ShowEditDialog(YValueEnd end = YValueEnd::Value); // returns at once

    void Actualise() override; // also brings the ends of an interval into order
    void UpdateWindowRect() override;
    YPlasticity GetPlasticity() override { return {.horizontal = true}; }
    YSize GetMinimalContentSize() override;
    int32_t GetTextRoom() const { return textRoom; } // in pixels, for `widestText`
    void Paint(YDrawer& drawer) override;
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    YString widestText; // if known: the control keeps room for it, at least in the small font
    uint8_t barLevel = 0; // the strength of a bar behind the text, as long as the value
    bool menuEnabled = true;
    bool typingEnabled = true;

protected:
    // Shows and announces the change, if the function answers that it made one.
    template <typename Change> void Edit(YValueEnd end, const Change& change)
    {
        const YWindowLock lock(*this);
        if (YValue* const edited = GetValue(end); edited && change(*edited)) {
            Actualise();
            PostChange();
        }
    }

    void DrawValue(YDrawer& drawer, const YRect& area, uint8_t textFlags = 0) const; // 0: centred

private:
    void ShowFlatMenu(const std::vector<YContentRef>& states);
    void OnStateMenuClosed(YOnNotifyParams& closing);
    void RunGroupedMenu(const std::vector<YContentRef>& states);
    void ChooseState(int32_t state);
    void EnterText(YValueEnd end, const YString& text, const YString& given);
    void OnEditDialogAccepted(YOnStringParams& accepted);
    YContentRef MakeContent() const;

    YValueHolder value;
    YValueHolder maxValue;
    std::unique_ptr<YControl> stateMenu;
    int32_t textRoom = 0;

    struct Typing {
        YValueEnd end = YValueEnd::Value;
        YString given;
        std::unique_ptr<YControl> dialog; // stays, hidden, until the next one comes
    } typing;
};
