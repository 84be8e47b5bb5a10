#pragma once

#include "values/YValue.h"

// A value that is one item of a list: what named enumerations and lists made at run time have in common.
class YValueChoice : public YValue {
public:
    bool Choose(int32_t index); // the nearest item there is
    virtual int32_t GetIndex() const = 0;
    void SetDefault(int32_t index) { defaultIndex = index; }

    void LoadDefinition(const YXMLItem& item) override;
    bool ResetToDefault() override { return Choose(defaultIndex); }
    YString FormatValue() const override { return GetItem(GetIndex()); }
    YContentRef FormatNormalized(double position) const override;
    bool ParseText(const YString& text) override;

    void Clamp() override { Choose(GetIndex()); }
    bool Step(int32_t count) override;
    bool StepAccelerated(int32_t direction, int32_t) override { return Step(direction); }
    double GetNormalized() const override;
    bool SetNormalized(double position) override { return Choose(GetIndexAt(position)); }

    YContentRef GetStateText(int32_t state) const override;
    bool SetState(int32_t state) override { return Choose(state); }

protected:
    virtual void SetIndex(int32_t index) = 0;
    virtual YString GetItem(int32_t index) const = 0; // empty outside the list
    virtual int32_t FindItem(const YString& text) const = 0; // -1 keeps the choice

    int32_t defaultIndex = 0;

private:
    int32_t GetIndexAt(double position) const;
};
