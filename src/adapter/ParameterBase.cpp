/*
 * Turns a descriptor's value into a host position between 0 and 1 and back, and makes and reads
 * its text. SetParameter limits the position, writes it by the kind of the descriptor and then
 * calls OnValueSet, where the derived classes decide who hears of the change. Questions about
 * other values are answered on a copy of the descriptor, so that the live value stays as it is.
 */
#include "adapter/ParameterBase.h"

#include "core/text/TextComparison.h"
#include "plugin/YPlugin.h"
#include "plugin/parameters/YParameterDescriptor.h"
#include "values/ValueText.h"

#include <cmath>

using Kind = YParameterDescriptor::Kind;

// ---- Where the value of a descriptor lies between 0 and 1

static double GetIndexPosition(const YParameterDescriptor::Enumeration& choice, int32_t index)
{
    // Spreads the entries evenly from 0 to 1: the third of five, index 2, lies at 2 / 4 = 0.5.
    return static_cast<double>(index) / (choice.count - 1);
}

static double GetPosition(const YParameterDescriptor::Integer& number, int32_t value)
{
    // Both differences are taken in double, since a range as wide as int32_t would overflow in
    // integers. With a range from -12 to 12 the value 6 lies at 18 / 24 = 0.75.
    return (static_cast<double>(number.Limit(value)) - number.min)
        / (static_cast<double>(number.max) - number.min);
}

static double GetPosition(const YParameterDescriptor& descriptor)
{
    switch (descriptor.kind) {
    case Kind::Float: return descriptor.FloatToPosition(descriptor.asFloat.value);
    case Kind::Integer: return GetPosition(descriptor.asInteger, descriptor.asInteger.value);
    case Kind::Enumeration: return GetIndexPosition(descriptor.asEnum, descriptor.asEnum.value);
    case Kind::Switch: return descriptor.asSwitch.value;
    case Kind::GroupSwitch: return *descriptor.asGroup.enabled;
    default: return 0;
    }
}

// Ramps set silently, and only what the effect hears meanwhile. Anybody else sets the value itself.
template <typename T>
static void SetNumber(const YParameterDescriptor& descriptor, YParameterDescriptor::Number<T>& number,
    T value, YParameterChange change)
{
    // Both conditions are needed: a silent change without interpolation writes the value itself,
    // and so does a change by Notify while a ramp is on.
    const bool isRamp =
        change == YParameterChange::Silent && descriptor.flags.Has(YParameterDescriptor::Interpolating);
    (isRamp ? number.target : number.value) = value;
}

static void SetPosition(YParameterDescriptor& descriptor, double position, YParameterChange change)
{
    switch (descriptor.kind) {
    case Kind::Float:
        SetNumber(descriptor, descriptor.asFloat, descriptor.PositionToFloat(position), change);
        break;
    case Kind::Integer: {
        const double min = descriptor.asInteger.min;
        const double max = descriptor.asInteger.max;
        // From -12 to 12 the position 0.3 gives -12 + 24 * 0.3 = -4.8, which is rounded to -5.
        const auto value = static_cast<int32_t>(RoundHalfUp(min + (max - min) * position));
        SetNumber(descriptor, descriptor.asInteger, value, change);
        break;
    }
    case Kind::Enumeration: {
        auto& choice = descriptor.asEnum;
        // Each entry gets an equal share of the way. With four entries 0.3 gives 1.2 - 0.5 = 0.7
        // and so index 1, and the position of index 1, 1 / 3, leads back to 1 as well. Position 1
        // gives 3.5, which rounds to 4, so the clamp below has to bring it back to 3.
        const int32_t index = static_cast<int32_t>(RoundHalfUp(choice.count * position - 0.5));
        choice.value = std::clamp(index, 0, choice.count - 1);
        break;
    }
    case Kind::Switch: descriptor.asSwitch.value = position >= 0.5; break;
    case Kind::GroupSwitch: *descriptor.asGroup.enabled = position >= 0.5; break;
    default: break;
    }
}

// Whoever asks for the text of another value, or what a text means, changes nothing.
static YParameterDescriptor MakeCopy(const YParameterDescriptor& descriptor)
{
    YParameterDescriptor copy = descriptor;
    // Otherwise a silent SetPosition on the copy would go to the ramp's target, and the text would
    // still be that of the old value.
    copy.flags.Set(YParameterDescriptor::Interpolating, false);
    return copy;
}

static bool IsSwitch(const YParameterDescriptor& descriptor)
{
    return descriptor.kind == Kind::Switch || descriptor.kind == Kind::GroupSwitch;
}

// ---- All kinds

ParameterMainBase::ParameterMainBase(YParameterDescriptor& descriptor)
    : descriptor(descriptor)
    , name(descriptor.displayName)
    , compositeName(GetParameterDisplayName(descriptor))
{
    count = 1;
    orderKey = descriptor.orderKey;
}

void ParameterMainBase::SetParameter(int32_t, double value, YParameterChange change)
{
    // Has to be checked first, because std::clamp lets NaN through and it would end up in the
    // value.
    if (!std::isnan(value)) {
        SetPosition(descriptor, std::clamp(value, 0.0, 1.0), change);
        if (change == YParameterChange::Notify) {
            descriptor.flags.Set(YParameterDescriptor::Moved);
        }
        OnValueSet(change);
    }
}

double ParameterMainBase::GetParameter(int32_t) const { return GetPosition(descriptor); }

YString ParameterMainBase::GetParameterFullName(int32_t) const
{
    return JoinParameterName(JoinParameterName(fullName, compositeName), groupName);
}

YString ParameterMainBase::GetParameterValueName(int32_t) const { return descriptor.GetValueText(); }

YString ParameterMainBase::GetParameterValueNameFrom01(int32_t, double value) const
{
    // Answered without a copy, because the state of a group switch lies behind asGroup.enabled and
    // not in the descriptor itself.
    if (IsSwitch(descriptor)) {
        return value >= 0.5 ? "On" : "Off";
    }
    YParameterDescriptor copy = MakeCopy(descriptor);
    SetPosition(copy, std::clamp(value, 0.0, 1.0), YParameterChange::Silent);
    return copy.GetValueText();
}

double ParameterMainBase::ParseParameterValueName(int32_t, const YString& text) const
{
    if (IsSwitch(descriptor)) {
        return ReadSwitch(text);
    }
    if (descriptor.kind == Kind::Enumeration) {
        for (int32_t i = 0; i < descriptor.asEnum.count; ++i) {
            // Names are compared without regard to case, and the first match counts. A text that
            // matches none gives NaN, which SetParameter ignores.
            if (CompareNoCase(descriptor.GetEnumName(i), text) == 0) {
                return GetIndexPosition(descriptor.asEnum, i);
            }
        }
        return std::nan("");
    }
    double number;
    if (descriptor.converter && !text.IsEmpty()) { // an empty one asks it to show the value
        YParameterDescriptor copy = MakeCopy(descriptor);
        copy.asFloat.value = std::nan(""); // and stays it when the text means nothing
        copy.converter(copy, text);
        number = copy.asFloat.value;
    } else {
        number = ReadNumber(text);
    }
    // NaN leaves here for both number kinds, so the integer conversion below never meets it. A
    // float goes through the descriptor's own scale.
    if (std::isnan(number) || descriptor.kind == Kind::Float) {
        return std::isnan(number) ? number : descriptor.FloatToPosition(number);
    }
    const YParameterDescriptor::Integer& range = descriptor.asInteger;
    // Limited while still a double, since converting a number beyond int32_t, such as 1e12, would
    // be undefined. The cast then drops the fraction, so 3.7 counts as 3.
    return GetPosition(range, static_cast<int32_t>(std::clamp<double>(number, range.min, range.max)));
}

bool ParameterMainBase::CanInterpolate(int32_t) const
{
    return (descriptor.kind == Kind::Float || descriptor.kind == Kind::Integer)
        && descriptor.flags.Has(YParameterDescriptor::CanInterpolate);
}

void ParameterMainBase::SetInterpolation(int32_t, bool on) { descriptor.SetInterpolating(on); }

YParameterType ParameterMainBase::GetParameterType(int32_t) const
{
    switch (descriptor.kind) {
    case Kind::Integer: return YParameterType::Integer;
    case Kind::Enumeration: return YParameterType::Enumeration;
    case Kind::Switch:
    case Kind::GroupSwitch: return YParameterType::Switch;
    default: return YParameterType::Float;
    }
}

bool ParameterMainBase::IsRandomizable(int32_t) const
{
    return descriptor.flags.Has(YParameterDescriptor::Randomizable);
}

// ---- Of an effect

void ParameterBase::OnValueSet(YParameterChange change)
{
    // A silent change ends here: neither the effect nor the panel is told.
    if (change == YParameterChange::Silent) {
        return;
    }
    // The effect hears of the change first, so an update that is requested afterwards already
    // shows its result.
    effect.OnParameterChange(descriptorIndex);
    if (descriptor.flags.Has(YParameterDescriptor::UpdatesAll)) {
        effect.MarkParametersChanged();
    }
    if (panel) {
        plugin->RequestAutomationUpdate(*this);
    }
}

void ParameterBase::UpdateGUI()
{
    // Copied once, so that the pointer that was checked is the one called, even if the editor
    // closes in between.
    if (YParameterPanelLink* const shown = panel) {
        shown->RefreshParameter(descriptorIndex);
    }
}

// Goes to the descriptor directly and not through SetParameter, so OnValueSet isn't called from
// here.
void ParameterBase::Randomize(double amount) { descriptor.Randomize(amount); }

// ---- Of the plug-in

void ParameterBaseCustom::OnValueSet(YParameterChange change)
{
    // Only a Notify change asks for a GUI update, whereas the handlers below are called in any
    // case.
    if (change == YParameterChange::Notify) {
        plugin->RequestAutomationUpdate(*this);
    }
    onChange.Fire({this});
}
