#pragma once

#include "adapter/YParameterToEditContainer.h"

#include <optional>

class ParameterBaseCustom;
class YValue;

struct YMultiParameterParameter : YParameterToEdit {
    static constexpr int32_t kMostBanks = 32;

    YMultiParameterParameter();
    void CopyFrom(const YMultiParameterParameter& other);

    // The value for a knob at `position` when it leads through the first `bankCount` banks.
    double GetBankValue(double position, int32_t bankCount) const;

    // The parameter's value in each bank, 0 to 1. At the top of the knob the one past the last bank is read
    // too, with weight 0.
    YSharedValue<float> bankValues[kMostBanks + 1];
    YSharedValue<bool> interpolate = true; // between banks; else the nearest one counts
};

// A knob that sets many host parameters at once: directly, by a glide that a button starts, or from banks of
// stored values.
class YMultiParameter : public YParameterToEditContainer<YMultiParameterParameter> {
public:
    YMultiParameter();

    void CloseEditor() override;

    void Store(const YStoreContext& context); // FinishGlide is due after loading
    void CopyToClipboard();
    void PasteFromClipboard(); // throws when there is nothing to paste

    // ---- Driving the targets. The plug-in's `pluginMutex` is held meanwhile, `lock` only to look at them:
    // a parameter may do much when it is set.

    enum class Notify { Nobody, Host }; // of the knob's value, when all locks are free again
    void ApplyValue(Notify notify);

    // What the first target gets from a knob value, and the way back by bisection.
    double MapByFirstTarget(double knob) const;
    double FindValueForFirstTarget(double wanted, double low, double high, double tolerance) const;

    // ---- What the user did

    void OnKnobTurned();
    void OnSwitchClicked();

    // ---- Glides: a button that is pressed leads the targets from one end to the other

    void SetSampleRate(double newSampleRate) { sampleRate = newSampleRate; }
    bool IsSwitch() const
    {
        return mode == YMultiParameterMode::Switch || mode == YMultiParameterMode::Trigger;
    }
    // As the button shows it. The glide follows with the next block.
    bool IsSwitchedOn() const { return mode == YMultiParameterMode::Switch && value.asFloat.value >= 0.5; }
    bool IsMoving() const { return moving && IsSwitch() && !IsLearning(); }

    void StartSwitch();
    void FollowKnob(); // starts a glide when the knob asks for one; before the length of a block is chosen
    void ProcessBlock(int32_t count); // does nothing unless it moves
    void FinishGlide(); // at once; after loading, one that was under way when the settings were stored

    // ---- Texts of the knob

    YString GetValueText(double knob) const;
    YString GetCurrentValueText() const;
    void SetValueFromText(const YString& text);

    // The converters of the knob's descriptor, and of values that editors bind to it, whose attachment is the
    // multiparameter. Only the latter moves the targets.
    static YString ValueTextCallback(YParameterDescriptor& descriptor, const YString& text);
    static YString MultiParameterValueText(YValue& value, const YString& text);

    // ---- Settings

    YString name; // the texts belong under `MultiParametersLock`
    YString group;
    YString info;
    YParameterDescriptor enabled; // only stored
    YParameterDescriptor value; // the knob
    YSharedValue<double> defaultValue = 0.5; // where a reset knob goes
    ParameterBaseCustom* valueParameter = nullptr;
    YSharedValue<YMultiParameterValueMode> valueMode = YMultiParameterValueMode::Percents;
    YSharedValue<YMultiParameterMode> mode = YMultiParameterMode::Normal;
    YParameterDescriptor switchTime; // of a glide, in seconds
    YSharedValue<int32_t> bankCount = 4; // 2 to kMostBanks

private:
    void StoreTarget(YMultiParameterParameter& target, const YStoreContext& context) override;

    bool IsHeadingUp() const; // of a switch; a trigger never stays up
    double GetDrivingValue() const; // the knob, or the glide
    bool HasGlide() const; // under way, or due with the next block
    double GetRestingPosition() const { return value.asFloat.value >= 0.5 ? 1 : 0; } // of the glide
    double GetTargetValue(const YMultiParameterParameter& target, double knob) const;
    double GetFirstTargetValue(double knob) const;
    bool SetTarget(int32_t targetIndex, double knob); // false when there is none

    // Where the knob has to be for a text; nothing when it cannot be reached.
    std::optional<double> ParseValueText(const YString& text) const;
    std::optional<double> FindValueForFirstBanks(double wanted) const;

    YSharedValue<bool> moving = false;
    YSharedValue<double> position = 0; // of the glide
    double direction = 1;
    double sampleRate = 0;
};
