/*
 * Gives a parameter its kind, range and start value, then turns that value into positions, texts
 * and random draws. The public Init methods set up one kind each through the private Init, and the
 * later methods switch on `kind` to find the member that holds the value. Until one of them or
 * CopyValue sets the kind, there is no value to copy, clamp or draw. FloatToPosition and
 * PositionToFloat undo each other along the curve, and Randomize moves floats through both, so
 * that its steps follow the curve as well.
 */
#include "plugin/parameters/YParameterDescriptor.h"

#include "core/RandomDraws.h"
#include "core/text/NumberText.h"
#include "core/text/YFormatter.h"
#include "values/ValueText.h"

#include <algorithm>
#include <cmath>

using Curve = YParameterDescriptor::Curve;

void YParameterDescriptor::Init(Kind newKind, const YString& newName, const YString& newKey,
    const YString& newHelp, const YString& newUnits, Converter newConverter)
{
    kind = newKind;
    displayName = newName;
    key = newKey;
    help = newHelp;
    units = newUnits;
    converter = newConverter;
}

void YParameterDescriptor::InitFloat(const YString& displayName, const YString& key, const YString& help,
    double min, double max, double defaultValue, const YString& units, Converter converter)
{
    Init(Kind::Float, displayName, key, help, units, converter);
    asFloat.min = min;
    asFloat.max = max;
    asFloat.defaultValue = defaultValue;
    asFloat.value = defaultValue;
    asFloat.blockStartValue = defaultValue;
}

void YParameterDescriptor::InitInteger(const YString& displayName, const YString& key, const YString& help,
    int32_t min, int32_t max, int32_t defaultValue, const YString& units, Converter converter)
{
    Init(Kind::Integer, displayName, key, help, units, converter);
    asInteger.min = min;
    asInteger.max = max;
    asInteger.defaultValue = defaultValue;
    asInteger.value = defaultValue;
}

void YParameterDescriptor::InitEnum(const YString& displayName, const YString& key, const YString& help,
    const char* const* names, int32_t count, int32_t defaultIndex, Converter converter)
{
    Init(Kind::Enumeration, displayName, key, help, {}, converter);
    asEnum.names = names;
    asEnum.count = count;
    asEnum.defaultValue = defaultIndex;
    asEnum.value = defaultIndex;
    asEnum.selector = false;
}

void YParameterDescriptor::InitSwitch(
    const YString& displayName, const YString& key, const YString& help, bool defaultValue)
{
    Init(Kind::Switch, displayName, key, help);
    asSwitch.defaultValue = defaultValue;
    asSwitch.value = defaultValue;
}

// Without `enabled` the group has no switch: initialValue becomes false, yet GetValueText answers
// "On" for it. A given `enabled` is not copied but read and written in place, so it must outlive
// the descriptor's use of it.
void YParameterDescriptor::InitGroup(const YString& displayName, const YString& help, bool newContainer,
    const YString& key, YSharedValue<bool>* enabled)
{
    Init(Kind::GroupSwitch, displayName, key, help);
    flags.Set(kNewContainer, newContainer);
    asGroup.enabled = enabled;
    asGroup.initialValue = enabled && *enabled;
    asGroup.iconIndex = 0;
    asGroup.presets = {};
    columns[0] = 1;
    columns[1] = 2;
    columns[2] = 2;
}

void YParameterDescriptor::SetInterpolating(bool on)
{
    // Both targets take the present value before the flag changes. GetFloat and GetInteger read
    // the target as soon as the flag is set, and would otherwise find one left from an earlier
    // ramp.
    asFloat.target = asFloat.value;
    asInteger.target = asInteger.value;
    flags.Set(Interpolating, on);
}

double YParameterDescriptor::FloatToPosition(double value) const
{
    // Limiting first keeps the position within 0 to 1, so the roots never see a negative number.
    // The bounds must differ, as their distance divides. With Square and a range of 0 to 100, 25
    // lies at 0.25 and gives position 0.5.
    const double position = (asFloat.Limit(value) - asFloat.min) / (asFloat.max - asFloat.min);
    switch (asFloat.curve) {
    case Curve::Linear: break;
    case Curve::Square: return std::sqrt(position);
    case Curve::FourthPower: return std::sqrt(std::sqrt(position));
    }
    return position;
}

// The way back from FloatToPosition: with Square and a range of 0 to 100, position 0.5 becomes
// 0.25 and gives 25. Positions are not limited here; callers keep them within 0 to 1.
double YParameterDescriptor::PositionToFloat(double position) const
{
    const double square = position * position;
    switch (asFloat.curve) {
    case Curve::Linear: break;
    case Curve::Square: position = square; break;
    case Curve::FourthPower: position = square * square; break;
    }
    return asFloat.min + position * (asFloat.max - asFloat.min);
}

YString YParameterDescriptor::GetEnumName(int32_t index) const
{
    return index >= 0 && index < asEnum.count ? asEnum.names[index] : nullptr;
}

YString YParameterDescriptor::GetValueText()
{
    // A converter goes before the kind and the units; the empty text asks it for the text of the
    // value instead of setting one.
    if (converter) {
        return converter(*this, {});
    }
    const auto onOff = [](bool on) { return on ? "On" : "Off"; };
    switch (kind) {
    case Kind::None:
    case Kind::Action: break;
    case Kind::Float: {
        const double value = asFloat.value;
        return units.IsEmpty() ? DoubleToString(value, 6) : FormatText(units, value);
    }
    case Kind::Integer: {
        const int32_t value = asInteger.value;
        return units.IsEmpty() ? IntegerToString(value) : FormatText(units, value);
    }
    case Kind::Enumeration: return GetEnumName(asEnum.value);
    case Kind::Switch: return onOff(asSwitch.value);
    case Kind::GroupSwitch: return onOff(!asGroup.enabled || *asGroup.enabled);
    case Kind::Text: return textValue;
    }
    return {};
}

// The kind is taken over first, since it decides which value is copied. Range, enum names and
// flags stay, so the copied value can lie outside this descriptor's own range until ClampValue is
// called.
void YParameterDescriptor::CopyValue(const YParameterDescriptor& from)
{
    kind = from.kind;
    displayName = from.displayName;
    key = from.key;
    converter = from.converter;
    units = from.units;
    switch (kind) {
    case Kind::None:
    case Kind::Action: break;
    case Kind::Float: asFloat.value = from.asFloat.value; break;
    case Kind::Integer: asInteger.value = from.asInteger.value; break;
    case Kind::Enumeration: asEnum.value = from.asEnum.value; break;
    case Kind::Switch: asSwitch.value = from.asSwitch.value; break;
    case Kind::GroupSwitch:
        // The switch belongs to whoever gave the pointer, so the state behind it is copied, not
        // the pointer. Both groups need one.
        if (asGroup.enabled && from.asGroup.enabled) {
            *asGroup.enabled = *from.asGroup.enabled;
        }
        break;
    case Kind::Text: textValue = from.textValue; break;
    }
}

void YParameterDescriptor::ClampValue()
{
    switch (kind) {
    case Kind::Float: asFloat.value = asFloat.Limit(asFloat.value); break;
    case Kind::Integer: asInteger.value = asInteger.Limit(asInteger.value); break;
    // Needs at least one name: with a count of 0 the upper bound would be -1, below the lower one.
    case Kind::Enumeration: asEnum.value = std::clamp<int32_t>(asEnum.value, 0, asEnum.count - 1); break;
    default: break;
    }
}

// Each kind draws only when it uses what it drew, and stores a value that is in range already: the audio
// thread may read it at any time.
void YParameterDescriptor::Randomize(double amount, bool force)
{
    if (!force && !flags.Has(Randomizable)) {
        return;
    }
    // Doubles next to 1 are far more than 1e-50 away from it, so in effect just an amount of 1
    // counts as full.
    const bool isFull = std::abs(amount - 1) < 1e-50;
    const auto drawMove = [&](double range) { return DrawMove(range * amount); };
    const auto drawSwitch = [&](YSharedValue<bool>& on) {
        if (amount + 1e-50 >= 0.5) {
            on = DrawCoin();
        }
    };
    switch (kind) {
    case Kind::Float: {
        const double position = isFull ? DrawPosition() : FloatToPosition(asFloat.value) + drawMove(1);
        // The position is limited before the curve is applied, because an even power would turn a
        // negative one positive: -0.5 would count as 0.25 with Square instead of the minimum.
        double value = PositionToFloat(std::clamp(position, 0.0, 1.0));
        if (flags.Has(RandomizesToWhole)) {
            value = RoundHalfUp(value);
        }
        // Rounding can leave a range whose ends aren't whole: with a maximum of 2.5, a value of
        // 2.5 rounds to 3 and is brought back to 2.5.
        asFloat.value = asFloat.Limit(value);
        break;
    }
    case Kind::Integer: {
        // The bounds are taken as doubles, so that neither their distance nor the moved value
        // overflows 32 bits before it is clamped.
        const double min = asInteger.min;
        const double max = asInteger.max;
        const double value = isFull ? RoundHalfUp(DrawPosition() * (max - min) + min)
                                    : asInteger.value + RoundHalfUp(drawMove(max - min));
        asInteger.value = static_cast<int32_t>(std::clamp(value, min, max));
        break;
    }
    case Kind::Enumeration: {
        const double count = asEnum.count;
        // A full draw is cut off rather than rounded, which gives each name an equal share: with 4
        // names, 0.6 becomes 2.4 and picks index 2. The clamp catches a draw that reaches the
        // count itself.
        const double value = isFull ? DrawPosition() * count : asEnum.value + RoundHalfUp(drawMove(count));
        asEnum.value = static_cast<int32_t>(std::clamp(value, 0.0, count - 1));
        break;
    }
    case Kind::Switch: drawSwitch(asSwitch.value); break;
    case Kind::GroupSwitch:
        if (asGroup.enabled) {
            drawSwitch(*asGroup.enabled);
        }
        break;
    case Kind::None:
    case Kind::Action:
    case Kind::Text: break;
    }
}

YString JoinParameterName(const YString& first, const YString& second)
{
    if (first.IsEmpty() || second.IsEmpty()) {
        return first.IsEmpty() ? second : first;
    }
    return first + " - " + second;
}

YString GetParameterDisplayName(const YParameterDescriptor& descriptor)
{
    return JoinParameterName(descriptor.nameGroup, descriptor.nameItem);
}
