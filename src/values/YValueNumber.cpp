#include "values/YValueNumber.h"

#include "core/text/EnteredNumber.h"
#include "core/text/NumberText.h"
#include "core/text/YFormatter.h"
#include "core/text/YTextScanner.h"
#include "io/xml/YXMLItem.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <type_traits>

namespace {

// Takes sums of whole numbers without overflow, also those of 64 bits.
template <typename T> using Wide = std::conditional_t<std::is_integral_v<T>, long double, T>;

// The one number of a stored text, or nothing.
template <typename T> std::optional<T> ScanNumber(const YString& text)
{
    T number{};
    YTextScanner scanner = ScanFormattedText("{0}", text);
    scanner.ReadArgument(number);
    return scanner.GetFieldCount() == 1 ? std::optional(number) : std::nullopt;
}

// A whole number is brought into the range first, since nothing else can be sure to fit.
template <typename T> T Narrow(Wide<T> value, T minimum, T maximum)
{
    if constexpr (std::is_integral_v<T>) {
        return static_cast<T>(std::max<Wide<T>>(minimum, std::min<Wide<T>>(maximum, value)));
    } else {
        return value;
    }
}

} // namespace

template <typename T>
YValueNumber<T>::YValueNumber(const YValueStorage<T>& source, T minimum, T maximum)
    : storage(source)
    , minimum(minimum)
    , maximum(maximum)
    , increment(static_cast<T>((static_cast<Wide<T>>(maximum) - minimum) * 0.001))
{
    const T initial = Get();
    YValueNumber::Clamp();
    defaultValue = storage.IsOutside() ? Get() : initial;
    if (!(increment > 0)) {
        increment = 1;
    }
    largestIncrement = 10 * increment;
}

template <typename T> bool YValueNumber<T>::Set(T value)
{
    const T before = Get();
    const T allowed = GetNearestAllowed(value);
    storage.Set(allowed);
    return allowed != before;
}

template <typename T> void YValueNumber<T>::SetRange(T newMinimum, T newMaximum)
{
    minimum = newMinimum;
    maximum = newMaximum;
    Clamp();
}

template <typename T> void YValueNumber<T>::SetIncrements(T smallest, T largest)
{
    const T hundredth = static_cast<T>((static_cast<Wide<T>>(maximum) - minimum) * 0.01);
    const bool isShort = hundredth < smallest;
    SetExactIncrements(isShort ? hundredth : smallest, isShort ? 10 * hundredth : largest);
}

template <typename T> void YValueNumber<T>::SetExactIncrements(T smallest, T largest)
{
    increment = std::max(smallest, GetSmallestIncrement());
    largestIncrement = std::max(largest, GetSmallestIncrement());
}

template <typename T> YString YValueNumber<T>::ToString() const
{
    if constexpr (std::is_integral_v<T>) {
        return IntegerToString(Get());
    } else {
        return DoubleToString(Get(), 6);
    }
}

template <typename T> void YValueNumber<T>::Store(YXMLItem& item) const
{
    if constexpr (std::is_same_v<T, double>) {
        item.SetDoubleAttribute(GetName(), Get());
    } else {
        YValue::Store(item);
    }
}

template <typename T> void YValueNumber<T>::Load(const YXMLItem& item)
{
    const YString* text = item.FindAttribute(GetName());
    if (!text) {
        ResetToDefault();
    } else if (const std::optional<T> number = ScanNumber<T>(*text)) {
        Set(*number);
    }
}

template <typename T> void YValueNumber<T>::LoadDefinition(const YXMLItem& item)
{
    YValue::LoadDefinition(item);
    const auto read = [&item](const char* attribute, T& number) {
        const YString* text = item.FindAttribute(attribute);
        if (text) {
            number = ReadNumber(*text);
        }
        return text != nullptr;
    };
    read("min", minimum);
    read("max", maximum);
    const bool hasDefault = read("default", defaultValue);
    T value = hasDefault ? defaultValue : Get();
    if (read("value", value) && !hasDefault) {
        defaultValue = value;
    }
    storage.Set(value);
    read("inc", increment);
    if (!read("maxinc", largestIncrement)) {
        largestIncrement = std::max(largestIncrement, increment);
    }
    if (const YString* pattern = item.FindAttribute("format")) {
        format = *pattern;
    }
}

template <typename T> const YCharFilter::Interface& YValueNumber<T>::GetCharFilter() const
{
    return YCharFilter::ValueFilter;
}

template <typename T> YContentRef YValueNumber<T>::FormatNormalized(double position) const
{
    return YContentData::CreateWithText(FormatNumber(GetNumberAt(position)));
}

template <typename T> bool YValueNumber<T>::ParseText(const YString& text)
{
    const std::optional<YEnteredNumber> entered = ReadEnteredNumber(text);
    return entered && SetFromNumber(entered->value);
}

template <typename T> void YValueNumber<T>::Clamp()
{
    const T value = Get();
    const T inside = GetNearestAllowed(value);
    if (inside != value) {
        storage.Set(inside);
    }
}

// Whole numbers take several counts of a wheel for a step.
template <typename T> bool YValueNumber<T>::Step(int32_t count)
{
    if constexpr (std::is_integral_v<T>) {
        const double steps = std::max(1.0, std::trunc(std::fabs(count * 0.25)));
        return count != 0 && Move(std::copysign(steps, count), increment);
    } else {
        return Move(count, increment);
    }
}

template <typename T> bool YValueNumber<T>::StepAccelerated(int32_t direction, int32_t level)
{
    const double factor = std::ldexp(1.0, level);
    const Wide<T> step = (std::is_integral_v<T> ? std::trunc(factor) : factor) * increment;
    return Move(direction, static_cast<T>(std::min<Wide<T>>(largestIncrement, step)));
}

template <typename T> double YValueNumber<T>::GetNormalized() const
{
    if (maximum == minimum) {
        return 0;
    }
    const double range = static_cast<double>(maximum) - static_cast<double>(minimum);
    return std::clamp((static_cast<double>(Get()) - static_cast<double>(minimum)) / range, 0.0, 1.0);
}

template <typename T> int32_t YValueNumber<T>::GetStateCount() const
{
    if constexpr (std::is_integral_v<T>) {
        return static_cast<int32_t>(static_cast<uint32_t>(maximum) - static_cast<uint32_t>(minimum) + 1);
    } else {
        return 0;
    }
}

template <typename T> T YValueNumber<T>::ReadNumber(const YString& text)
{
    if constexpr (std::is_integral_v<T>) {
        using Limits = std::numeric_limits<T>;
        return static_cast<T>(StringToLimitedInteger(text, Limits::min(), Limits::max()));
    } else {
        return static_cast<T>(StringToDouble(text));
    }
}

template <typename T> bool YValueNumber<T>::SetFromNumber(double number)
{
    return !std::isnan(number) && Set(Narrow<T>(static_cast<Wide<T>>(number), minimum, maximum));
}

template <typename T> T YValueNumber<T>::GetNearestAllowed(T value) const
{
    return std::max(minimum, std::min(maximum, value));
}

template <typename T> T YValueNumber<T>::GetSmallestIncrement() const
{
    return std::is_integral_v<T> ? 1 : 0;
}

template <typename T> YString YValueNumber<T>::FormatNumber(T value) const
{
    return FormatText(format, value);
}

template <typename T> T YValueNumber<T>::GetNumberAt(double position) const
{
    const Wide<T> distance = (static_cast<Wide<T>>(maximum) - minimum) * position;
    if constexpr (std::is_integral_v<T>) {
        return Narrow<T>(minimum + std::trunc(distance + 0.5L), minimum, maximum);
    } else {
        return minimum + distance;
    }
}

template <typename T> bool YValueNumber<T>::Move(double steps, T step)
{
    return Set(Narrow<T>(Get() + static_cast<Wide<T>>(steps) * step, minimum, maximum));
}

template class YValueNumber<double>;
template class YValueNumber<float>;
template class YValueNumber<int32_t>;
template class YValueNumber<int64_t>;
template class YValueNumber<int16_t>;
