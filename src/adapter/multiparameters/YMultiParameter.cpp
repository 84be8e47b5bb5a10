#include "adapter/multiparameters/YMultiParameter.h"

#include "adapter/ReentryGuard.h"
#include "adapter/StoredSettings.h"
#include "adapter/YEffectAdapter.h"
#include "core/Clipboard.h"
#include "core/Globals.h"
#include "core/YException.h"
#include "core/text/NumberText.h"
#include "io/xml/XMLDocuments.h"
#include "plugin/parameters/ParameterTexts.h"
#include "plugin/parameters/YMoveMarks.h"
#include "values/ValueText.h"
#include "values/YValue.h"

#include <cmath>

static constexpr int32_t kFewestBanks = 2;
static constexpr int32_t kUsualBanks = 4;

// ---- Targets

YMultiParameterParameter::YMultiParameterParameter()
{
    for (YSharedValue<float>& value : bankValues) {
        value = 0.5f;
    }
}

void YMultiParameterParameter::CopyFrom(const YMultiParameterParameter& other)
{
    YParameterToEdit::CopyFrom(other);
    std::copy(std::begin(other.bankValues), std::end(other.bankValues), bankValues);
    interpolate = other.interpolate;
}

double YMultiParameterParameter::GetBankValue(double position, int32_t bankCount) const
{
    const double place = position * (bankCount - 1);
    if (!interpolate) {
        return bankValues[static_cast<int32_t>(RoundHalfUp(place))];
    }
    const int32_t bank = static_cast<int32_t>(place);
    const double fraction = place - bank;
    return (1 - fraction) * bankValues[bank] + fraction * bankValues[bank + 1];
}

// ---- Creation and storage

YMultiParameter::YMultiParameter()
    : YParameterToEditContainer(MultiParametersLock)
{
    enabled.InitSwitch("Enabled", {}, {}, false);
    value.InitFloat("Value", {}, {}, 0, 1, 0.5, {}, ValueTextCallback);
    value.userData = this;
    switchTime.InitFloat("Switch time", {}, {}, 0, 60, 1, {}, TimeMSParameterText);
}

void YMultiParameter::CloseEditor() { owner->SetWindow(owner->multiParameterEditors[index], nullptr); }

static void StoreText(const YStoreContext& context, const YString& attribute, YString& text)
{
    if (!context.IsStoring()) {
        text = context.GetAttribute(attribute);
    } else if (text.IsEmpty()) {
        context.item->RemoveAttribute(attribute);
    } else {
        context.item->SetAttribute(attribute, text);
    }
}

void YMultiParameter::Store(const YStoreContext& context)
{
    const YLockGuard guard(lock);
    StoreText(context, "Name", name);
    StoreText(context, "Group", group);
    StoreText(context, "Info", info);
    StoreSetting(context, "Enabled", enabled);
    StoreNamedSetting(context, "Mode", mode);
    StoreNamedSetting(context, "ValueMode", valueMode);
    StoreRangedSetting(context, "SwitchTime", switchTime, 1);
    StoreSetting(context, "DefaultValue", defaultValue, 0.5);
    StoreRangedSetting(
        context, "BankCount", bankCount, kFewestBanks, YMultiParameterParameter::kMostBanks, kUsualBanks);
    if (!YMoveMarks::TakePlace(value.flags, context, "Value")) {
        double knob = value.asFloat.value;
        StoreKeptNumber(context, "Value", knob);
        if (!context.IsStoring()) {
            value.asFloat.value = value.asFloat.Limit(knob);
        }
    }
    if (!context.IsStoring()) {
        defaultValue = value.asFloat.Limit(defaultValue);
    }
    StoreTargets(context);

    bool isGliding = HasGlide();
    StoreFlag(context, "Gliding", isGliding);
    if (!context.IsStoring()) {
        CancelLearn();
        moving = isGliding;
        position = GetRestingPosition();
    }
}

void YMultiParameter::StoreTarget(YMultiParameterParameter& target, const YStoreContext& context)
{
    target.Store(context, *owner);
    StoreSetting(context, "Interpolate", target.interpolate, true);

    constexpr int32_t kMostBanks = YMultiParameterParameter::kMostBanks;
    float banks[kMostBanks];
    std::copy_n(target.bankValues, kMostBanks, banks);
    if (context.IsStoring()) {
        // Those in use, and as many others as the user has set.
        const int32_t usedCount = mode == YMultiParameterMode::Banks ? int32_t{bankCount} : 0;
        int32_t count = kMostBanks;
        while (count > usedCount && banks[count - 1] == 0.5f) {
            --count;
        }
        context.item->SetCompressedText(banks, count * static_cast<int32_t>(sizeof(float)), false);
        return;
    }
    try {
        context.item->GetCompressedText(banks, sizeof(banks), false);
    } catch (const YException& failure) {
        WriteToLog("YMultiParameter::StoreTarget", failure.GetMessage());
        return; // a damaged text counts as a missing one
    }
    for (int32_t bank = 0; bank < kMostBanks; ++bank) {
        target.bankValues[bank] = std::isnan(banks[bank]) ? 0.5f : std::clamp(banks[bank], 0.0f, 1.0f);
    }
}

static int32_t GetClipboardFormat() { return RegisterClipboardFormatName("CorvelleMultiParameter"); }

void YMultiParameter::CopyToClipboard()
{
    YStoreDocument document(YStoreMode::Store, "MultiParameter");
    Store(document);
    CopyXMLToClipboard(GetClipboardFormat(), document.root);
}

void YMultiParameter::PasteFromClipboard()
{
    YStoreDocument document(YStoreMode::Load, {});
    ReadXMLFromClipboard(GetClipboardFormat(), document.root);
    Store(document);
    FinishGlide();
    owner->UpdateMultiParameterCaptions();
    owner->RefreshMultiParameterEditors();
}

// ---- Driving the targets

double YMultiParameter::GetTargetValue(const YMultiParameterParameter& target, double knob) const
{
    knob = value.asFloat.Limit(knob);
    return mode == YMultiParameterMode::Banks ? target.GetBankValue(knob, bankCount)
                                              : MapTarget(target, knob);
}

void YMultiParameter::ApplyValue(Notify notify)
{
    if (IsLearning()) {
        return;
    }
    {
        const YLockGuard guard(owner->pluginMutex);
        const ReentryGuard reentry(this, ReentryGuard::Work::Driving);
        if (!reentry.IsFirst()) {
            return;
        }
        ApplyRangeValues();
        const double knob = GetDrivingValue();
        for (int32_t i = 0; SetTarget(i, knob); ++i) { }
    }
    if (notify == Notify::Host && valueParameter) {
        valueParameter->SendAllAutomation();
    }
}

double YMultiParameter::GetDrivingValue() const
{
    const YLockGuard guard(lock);
    return IsSwitch() ? position : value.asFloat.value;
}

bool YMultiParameter::SetTarget(int32_t targetIndex, double knob)
{
    int32_t parameterIndex = -1;
    double parameterValue = 0;
    {
        const YLockGuard guard(lock);
        if (targetIndex >= GetTargets().GetCount() || IsLearning()) {
            return false;
        }
        const YMultiParameterParameter& target = *GetTargets()[targetIndex];
        if (target.parameterEnabled) {
            parameterIndex = target.parameterIndex;
            parameterValue = GetTargetValue(target, knob);
        }
    }
    if (parameterIndex >= 0) {
        owner->SetParameter(parameterIndex, parameterValue, YParameterChange::Notify);
    }
    return true;
}

double YMultiParameter::MapByFirstTarget(double knob) const
{
    const YLockGuard guard(lock);
    return mode == YMultiParameterMode::Banks ? knob : MapTarget(GetFirstTarget(), knob);
}

double YMultiParameter::FindValueForFirstTarget(
    double wanted, double low, double high, double tolerance) const
{
    const YLockGuard guard(lock);
    double lowResult = MapByFirstTarget(low);
    while (std::abs(lowResult - wanted) > tolerance && high - 1e-20 > low) {
        const double middle = (low + high) * 0.5;
        if (middle == low || middle == high) {
            break; // the curve steps over the value
        }
        const double middleResult = MapByFirstTarget(middle);
        if ((wanted > lowResult) == (middleResult > wanted)) {
            high = middle;
        } else {
            low = middle;
            lowResult = middleResult;
        }
    }
    return low;
}

// ---- What the user did

void YMultiParameter::OnKnobTurned()
{
    ApplyValue(Notify::Host);
    owner->RefreshMultiParameterControls();
}

void YMultiParameter::OnSwitchClicked()
{
    StartSwitch();
    if (valueParameter) {
        valueParameter->SendAllAutomation();
    }
    owner->UpdateMultiParameterCaptions();
}

// ---- Glides

bool YMultiParameter::IsHeadingUp() const
{
    const YLockGuard guard(lock);
    return mode == YMultiParameterMode::Switch && (moving ? direction > 0 : position >= 0.5);
}

void YMultiParameter::StartSwitch()
{
    const YLockGuard guard(lock);
    if (!moving) {
        moving = true;
        direction = position < 0.5 ? 1 : -1;
    } else if (mode == YMultiParameterMode::Switch) {
        direction = -direction;
    } else if (mode == YMultiParameterMode::Trigger) {
        direction = 1;
    }
    // A trigger's knob falls back at once, so that one that is held up starts a single glide.
    value.asFloat.value = IsHeadingUp() ? 1 : 0;
}

void YMultiParameter::FollowKnob()
{
    if (!IsSwitch()) {
        return;
    }
    const YLockGuard guard(lock);
    if ((value.asFloat.value >= 0.5) != IsHeadingUp()) {
        StartSwitch();
    }
}

void YMultiParameter::ProcessBlock(int32_t count)
{
    if (!IsMoving() || count <= 0) {
        return;
    }
    {
        const YLockGuard guard(lock);
        const double step = count / (switchTime.asFloat.value * sampleRate); // no time: to the end
        const double next = position + direction * step;
        position = std::clamp(next, 0.0, 1.0);
        if (next < 0) {
            moving = false;
        } else if (next > 1) {
            moving = mode == YMultiParameterMode::Trigger; // and back
            direction = -1;
        }
    }
    ApplyValue(Notify::Nobody);
}

bool YMultiParameter::HasGlide() const
{
    const YLockGuard guard(lock);
    return IsSwitch() && (moving || position != GetRestingPosition());
}

void YMultiParameter::FinishGlide()
{
    {
        const YLockGuard guard(lock);
        const bool hadGlide = HasGlide();
        moving = false;
        position = GetRestingPosition();
        if (!hadGlide) {
            return;
        }
    }
    ApplyValue(Notify::Nobody);
}

// ---- Texts of the knob

YString YMultiParameter::GetValueText(double knob) const
{
    const ReentryGuard reentry(this, ReentryGuard::Work::KnobText);
    knob = value.asFloat.Limit(knob);
    if (valueMode == YMultiParameterValueMode::ByFirstParameter && reentry.IsFirst()) {
        return owner->GetParameterValueNameFrom01(GetFirstTarget().parameterIndex, GetFirstTargetValue(knob));
    }
    return mode == YMultiParameterMode::Banks ? DoubleToString(1 + knob * (bankCount - 1), 2)
                                              : FormatPercents(knob);
}

double YMultiParameter::GetFirstTargetValue(double knob) const
{
    const YLockGuard guard(lock);
    return GetTargetValue(GetFirstTarget(), knob);
}

YString YMultiParameter::GetCurrentValueText() const
{
    return valueMode == YMultiParameterValueMode::ByFirstParameter
        ? owner->GetParameterValueName(GetFirstTarget().parameterIndex)
        : GetValueText(value.asFloat.value);
}

void YMultiParameter::SetValueFromText(const YString& text)
{
    if (const std::optional<double> knob = ParseValueText(text)) {
        value.asFloat.value = value.asFloat.Limit(*knob);
    } else if (mode != YMultiParameterMode::Banks) {
        return;
    }
    ApplyValue(Notify::Host);
}

std::optional<double> YMultiParameter::ParseValueText(const YString& text) const
{
    const ReentryGuard reentry(this, ReentryGuard::Work::KnobText);
    const bool usesBanks = mode == YMultiParameterMode::Banks;
    if (valueMode == YMultiParameterValueMode::Percents || !reentry.IsFirst()) {
        const double knob = usesBanks ? (ReadNumber(text) - 1) / (bankCount - 1) : kPercentsUnit.read(text);
        return std::isnan(knob) ? std::nullopt : std::optional(knob);
    }
    const int32_t parameter = GetFirstTarget().parameterIndex;
    const double wanted = owner->ParseParameterValueName(parameter, text);
    if (std::isnan(wanted)) {
        return {};
    }
    if (usesBanks) {
        if (const std::optional<double> knob = FindValueForFirstBanks(wanted)) {
            return knob;
        }
    } else {
        const double knob = FindValueForFirstTarget(wanted, 0, 1, 1e-10);
        if (std::abs(MapByFirstTarget(knob) - wanted) < 1e-8) {
            return knob;
        }
    }
    // What is shown at an end or a bank may be rounded to what lies beyond.
    const YString shown = owner->GetParameterValueNameFrom01(parameter, wanted);
    const int32_t lastStop = usesBanks ? bankCount - 1 : 1;
    for (int32_t stop = 0; stop <= lastStop; ++stop) {
        const double knob = static_cast<double>(stop) / lastStop;
        if (owner->GetParameterValueNameFrom01(parameter, GetFirstTargetValue(knob)) == shown) {
            return knob;
        }
    }
    return {};
}

std::optional<double> YMultiParameter::FindValueForFirstBanks(double wanted) const
{
    constexpr double kTolerance = 1e-50;

    const YLockGuard guard(lock);
    for (int32_t i = 1; i < bankCount; ++i) {
        const double from = GetFirstTarget().bankValues[i - 1];
        const double to = GetFirstTarget().bankValues[i];
        if (wanted + kTolerance >= std::min(from, to) && wanted <= std::max(from, to) + kTolerance) {
            const double fraction = std::abs(to - from) < kTolerance ? 0 : (wanted - from) / (to - from);
            return (i - 1 + fraction) / (bankCount - 1);
        }
    }
    return {};
}

YString YMultiParameter::ValueTextCallback(YParameterDescriptor& descriptor, const YString& text)
{
    const auto& multiParameter = *static_cast<const YMultiParameter*>(descriptor.userData);
    auto& number = descriptor.asFloat;
    if (text.IsEmpty()) {
        return multiParameter.GetValueText(number.value);
    }
    if (const std::optional<double> knob = multiParameter.ParseValueText(text)) {
        number.value = number.Limit(*knob);
    }
    return {};
}

YString YMultiParameter::MultiParameterValueText(YValue& value, const YString& text)
{
    auto& multiParameter = *value.attachment.GetObject<YMultiParameter>();
    if (text.IsEmpty()) {
        return multiParameter.GetCurrentValueText();
    }
    multiParameter.SetValueFromText(text);
    return text;
}
