/*
 * Turns a parameter descriptor into a bound control. AddControl picks the widget by kind and
 * editor mode, and wraps the descriptor's variable in a value object that knows range, default,
 * units and converter. CreateParameterControl then adds the help and, for value controls, the
 * widest text to expect. Both of these try out values on a copy of the descriptor, which is why
 * they take it by value, while the control itself stays tied to the original.
 */
#include "editor/panels/ParameterControls.h"

#include "core/text/Translation.h"
#include "core/text/YFormatter.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YKnob.h"
#include "gui/widgets/YSelector.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/widgets/YTracker.h"
#include "gui/widgets/YValueButton.h"
#include "plugin/parameters/YParameterDescriptor.h"
#include "values/YValueList.h"
#include "values/YValueNumber.h"
#include "values/YValueScalePower.h"

namespace {

using Kind = YParameterDescriptor::Kind;

constexpr double kSmallestStep = 0.0005; // of the range
constexpr double kLargestStep = 0.005;
constexpr int32_t kSelectorHeight = 24;

// A value whose texts are those of the descriptor's converter, if it has one.
template <typename Value> class YDescribedValue : public Value {
public:
    template <typename... Arguments>
    explicit YDescribedValue(YParameterDescriptor& descriptor, Arguments... arguments)
        : Value(arguments...)
        , descriptor(descriptor)
    {
        // The lambda captures nothing and finds the descriptor through the value it is handed. The
        // cast holds because the converter is set on objects of this very class. The descriptor is
        // kept by reference and must outlive the value.
        if (descriptor.converter) {
            this->SetTextConverter([](YValue& value, const YString& text) {
                YParameterDescriptor& described = static_cast<YDescribedValue&>(value).descriptor;
                return described.converter(described, text);
            });
        }
    }

private:
    YParameterDescriptor& descriptor;
};

template <typename T>
std::unique_ptr<YValueNumber<T>> MakeNumber(
    YParameterDescriptor& descriptor, YParameterDescriptor::Number<T>& number)
{
    auto value = std::make_unique<YDescribedValue<YValueNumber<T>>>(
        descriptor, number.value.GetVariable(), number.min, number.max);
    value->SetDefault(number.defaultValue);
    // The units serve as a whole format with a placeholder for the number, not as a suffix, so an
    // empty one must not be set.
    if (!descriptor.units.IsEmpty()) {
        value->SetFormat(descriptor.units);
    }
    return value;
}

YValueHolder MakeFloat(YParameterDescriptor& descriptor)
{
    auto value = MakeNumber<double>(descriptor, descriptor.asFloat);
    const double range = descriptor.asFloat.max - descriptor.asFloat.min;
    // The steps are fractions of the range: from 0 to 100 they are 0.05 and 0.5. They must be set
    // before the value moves into a scale below, since the pointer is empty afterwards.
    value->SetIncrements(kSmallestStep * range, kLargestStep * range);
    switch (descriptor.asFloat.curve) {
    case YParameterDescriptor::Curve::Square: return std::make_unique<YValueScaleSqr>(std::move(value));
    case YParameterDescriptor::Curve::FourthPower:
        return std::make_unique<YValueScalePower<4>>(std::move(value));
    default: return value;
    }
}

YParameterControl AddNumber(
    const YParameterDescriptor& descriptor, YControl& parent, YEditorMode style, YValueHolder value)
{
    // An integer that asks for a switcher gets one in every editor mode, so this test precedes
    // those of the style.
    if (descriptor.kind == Kind::Integer && descriptor.asInteger.switcher) {
        return {&parent.Add<YSwitcher>(descriptor.key, std::move(value)), true};
    }
    if (style == YEditorMode::Knobs) {
        YKnob& knob = parent.Add<YKnob>(descriptor.key, std::move(value));
        knob.SetCaption(YContentData::CreateWithText(descriptor.displayName));
        return {&knob, false};
    }
    if (style == YEditorMode::Buttons) {
        return {&parent.Add<YValueButton>(descriptor.key, std::move(value)), true};
    }
    return {&parent.Add<YTracker>(descriptor.key, std::move(value)), true};
}

YControl& AddEnumeration(YParameterDescriptor& descriptor, YControl& parent)
{
    YParameterDescriptor::Enumeration& choice = descriptor.asEnum;
    auto value = std::make_unique<YDescribedValue<YValueList>>(
        descriptor, choice.value.GetVariable(), choice.names, choice.count);
    value->SetDefault(choice.defaultValue);
    if (!choice.selector) {
        return parent.Add<YSwitcher>(descriptor.key, std::move(value));
    }
    YSelector& selector = parent.Add<YSelector>(descriptor.key, std::move(value));
    selector.minClientSize.y = kSelectorHeight;
    selector.alwaysTinted = true;
    return selector;
}

YControl& AddSwitch(YParameterDescriptor& descriptor, YControl& parent)
{
    // Both forms work on the descriptor's bool directly and show the display name themselves, so
    // AddControl asks for no label.
    bool* const state = descriptor.asSwitch.value.GetVariable();
    if (!descriptor.asSwitch.pushButton) {
        return parent.Add<YCheckBox>(descriptor.key, descriptor.displayName, state);
    }
    YButton& button = parent.Add<YButton>(descriptor.key, descriptor.displayName);
    button.switchable = true;
    button.SetSwitchedSource(state);
    return button;
}

YParameterControl AddControl(YParameterDescriptor& descriptor, YControl& parent, YEditorMode style)
{
    switch (descriptor.kind) {
    case Kind::Float: return AddNumber(descriptor, parent, style, MakeFloat(descriptor));
    case Kind::Integer:
        return AddNumber(descriptor, parent, style, MakeNumber<int32_t>(descriptor, descriptor.asInteger));
    case Kind::Enumeration: return {&AddEnumeration(descriptor, parent), true};
    case Kind::Switch: return {&AddSwitch(descriptor, parent), false};
    case Kind::Text: return {&parent.Add<YEdit>(descriptor.key, descriptor.textValue), true};
    // Kinds without a value, such as groups and actions, give a null control, which callers have
    // to check for.
    default: return {};
    }
}

// `number` belongs to `copy`: the sound must not hear the values that the converter is shown.
template <typename T>
YString DescribeRange(YParameterDescriptor& copy, YParameterDescriptor::Number<T>& number)
{
    // Each call stores its value before it asks for the text, so the order in which the three
    // arguments below are evaluated does not matter. Without a converter the units are the format:
    // "{0} dB" turns 6 into "6 dB", and empty units give the bare number.
    const auto describe = [&](T value) {
        number.value = value;
        return copy.converter ? copy.converter(copy, {})
                              : FormatText(copy.units.IsEmpty() ? YString("{0}") : copy.units, value);
    };
    return FormatText(TranslateText("<p><range>Range: {0} to {1}, default {2}</range>"), describe(number.min),
        describe(number.max), describe(number.defaultValue));
}

YString MakeHelp(YParameterDescriptor copy)
{
    // A range is only appended to an existing help text; a parameter without one stays without
    // help.
    if (copy.help.IsEmpty() || (copy.kind != Kind::Float && copy.kind != Kind::Integer)) {
        return copy.help;
    }
    copy.flags.Set(YParameterDescriptor::Interpolating, false);
    return copy.help
        + (copy.kind == Kind::Float ? DescribeRange<double>(copy, copy.asFloat)
                                    : DescribeRange<int32_t>(copy, copy.asInteger));
}

// The longest of some texts from all over the range, with the widest digit and sign in place of the others.
YString FindWidestText(YParameterDescriptor copy)
{
    YString widest;
    const auto consider = [&](const YString& text) {
        // Counts characters, not pixels, and keeps the earlier of two texts of equal length.
        if (text.GetLength() > widest.GetLength()) {
            widest = text;
        }
    };
    copy.flags.Set(YParameterDescriptor::Interpolating, false);
    if (copy.kind == Kind::Enumeration) {
        for (int32_t index = 0; index < copy.asEnum.count; ++index) {
            consider(copy.GetEnumName(index));
        }
        return widest;
    }
    const YValueHolder value =
        copy.kind == Kind::Float ? MakeFloat(copy) : YValueHolder(MakeNumber<int32_t>(copy, copy.asInteger));
    // The ends of the range bring the extreme values, and the uneven positions between them tend
    // to bring more decimals: from 0 to 100 without a curve, 0.2631 gives 26.31.
    for (const double position : {0.0, 0.0137, 0.2631, 0.5, 0.7369, 0.9863, 1.0}) {
        value.Get()->SetNormalized(position);
        consider(value.Get()->GetText());
    }
    YString widened;
    for (int32_t i = 0; i < widest.GetLength(); ++i) {
        const char16_t character = widest[i];
        // Evens out the digits, so that the sample taken does not matter: "-11.7" becomes "+00.0".
        // Other characters stay, as units and converters may add them.
        widened = widened
            + YString(character >= u'1' && character <= u'9' ? u'0'
                    : character == u'-'                      ? u'+'
                                                             : character);
    }
    return widened;
}

} // namespace

YParameterControl CreateParameterControl(
    YParameterDescriptor& descriptor, YControl& parent, YEditorMode style)
{
    const YParameterControl made = AddControl(descriptor, parent, style);
    if (made.control) {
        made.control->SetHelp(MakeHelp(descriptor));
    }
    // The widest text applies to value controls alone; for a null control the cast gives null as
    // well, so nothing happens.
    if (auto* const valueControl = dynamic_cast<YControlValue*>(made.control)) {
        valueControl->widestText = FindWidestText(descriptor);
    }
    return made;
}
