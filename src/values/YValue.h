#pragma once

#include "core/text/YCharFilter.h"
#include "values/YContentData.h"
#include "values/YStorable.h"

// A typed value as knobs, switches, lists and text fields show and edit it: a text, a position from 0 to 1 in
// its range, and states when there is a limited number of them. Whatever changes a value tells whether it
// did.
class YValue : public YStorable {
public:
    YValue()
        : YStorable("value")
    {
    }

    // Replaces the value's own texts. Without a text it answers the one to show; else it sets the value from
    // the text that the user entered, and the answer is not looked at.
    using TextConverter = YString (*)(YValue& value, const YString& text);
    void SetTextConverter(TextConverter converter) { textConverter = converter; }

    YString ToString() const override { return GetText(); }
    void FromString(const YString& text) override { SetFromText(text); }
    void Load(const YXMLItem& item) override;

    // The description of the value in a window's layout.
    virtual void LoadDefinition(const YXMLItem& item);

    virtual const YCharFilter::Interface& GetCharFilter() const { return YCharFilter::AllFilter; }
    virtual YString GetText() const;
    virtual YString FormatValue() const = 0;
    virtual YContentRef GetContent() const { return YContentData::CreateWithText(GetText()); }
    virtual YContentRef FormatNormalized(double position) const = 0;

    // A text that means nothing changes nothing.
    virtual bool SetFromText(const YString& text);
    virtual bool ParseText(const YString& text) = 0;

    virtual void Clamp() = 0;
    virtual bool Step(int32_t count) = 0;
    virtual bool StepAccelerated(int32_t direction, int32_t level) = 0; // each level doubles the step
    virtual double GetNormalized() const = 0;
    virtual bool SetNormalized(double position) = 0;

    virtual int32_t GetStateCount() const { return 0; } // 0: any number of states
    virtual YContentRef GetStateText(int32_t state) const;
    virtual bool SetState(int32_t state);
    virtual int32_t GetStateMenuColumns() const { return 0; } // 0: as the menu likes

protected:
    // A step of a value whose positions do not lie evenly.
    bool StepPosition(int32_t count);

private:
    double GetStatePosition(int32_t state) const;

    TextConverter textConverter = nullptr;
};
