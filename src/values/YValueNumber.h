#pragma once

#include "values/YValue.h"
#include "values/YValueStorage.h"

// A number in a closed range, shown and typed through a pattern such as "{0;.2} Hz". T is double, float,
// int32_t, int64_t or int16_t.
template <typename T> class YValueNumber : public YValue {
public:
    // Brings the value into the range and makes it the default. A step is a thousandth of the range, the
    // largest accelerated one a hundredth.
    explicit YValueNumber(const YValueStorage<T>& source = {}, T minimum = 0, T maximum = 100);

    T Get() const { return storage.Get(); }
    bool Set(T value);

    void SetDefault(T value) { defaultValue = value; }
    void SetRange(T newMinimum, T newMaximum); // brings the value into it; default and increments stay
    void SetIncrements(T smallest, T largest); // less in a range that is short of a hundred such steps
    void SetExactIncrements(T smallest, T largest);
    void SetFormat(const YString& pattern) { format = pattern; }

    YString ToString() const override;
    void FromString(const YString& text) override { storage.Set(ReadNumber(text)); }
    bool ResetToDefault() override { return Set(defaultValue); }
    void Store(YXMLItem& item) const override;
    void Load(const YXMLItem& item) override;
    void LoadDefinition(const YXMLItem& item) override;

    const YCharFilter::Interface& GetCharFilter() const override;
    YString FormatValue() const override { return FormatNumber(Get()); }
    YContentRef FormatNormalized(double position) const override;
    bool ParseText(const YString& text) override;

    void Clamp() override;
    bool Step(int32_t count) override;
    bool StepAccelerated(int32_t direction, int32_t level) override;
    double GetNormalized() const override;
    bool SetNormalized(double position) override { return Set(GetNumberAt(position)); }
    int32_t GetStateCount() const override;

protected:
    static T ReadNumber(const YString& text);

    // A whole number ends at its decimal point; what is no number changes nothing.
    bool SetFromNumber(double number);

    virtual T GetNearestAllowed(T value) const;
    virtual T GetSmallestIncrement() const; // that changes the value
    virtual YString FormatNumber(T value) const;
    virtual T GetNumberAt(double position) const;

    YValueStorage<T> storage;
    T minimum;
    T maximum;
    T increment;
    T largestIncrement;
    T defaultValue;

private:
    bool Move(double steps, T step);

    YString format = "{0}";
};

extern template class YValueNumber<double>;
extern template class YValueNumber<float>;
extern template class YValueNumber<int32_t>;
extern template class YValueNumber<int64_t>;
extern template class YValueNumber<int16_t>;
