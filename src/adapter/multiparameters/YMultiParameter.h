#pragma once

#include "adapter/YParameterToEditContainer.h"

class ParameterBaseCustom;

struct YMultiParameterParameter : YParameterToEdit {
    static constexpr int32_t kMostBanks = 32;

    YMultiParameterParameter();
    void CopyFrom(const YMultiParameterParameter& other);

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

    void Reset(); // the first target keeps its settings, but is off
    void Store(const YStoreContext& context);

    // ---- Driving the targets. These take `pluginMutex` and then the lock.

    enum class Notify { Nobody, Host }; // of the knob's value
    void ApplyValue(Notify notify);

    // What the first target gets from a knob value, and the way back by bisection.
    double MapByFirstTarget(double position);
    double FindValueForFirstTarget(double wanted, double low, double high, double tolerance);

    // ---- Glides: a button that is pressed leads the targets from one end to the other

    void SetSampleRate(double newSampleRate) { sampleRate = newSampleRate; }
    bool IsSwitch() const
    {
        return mode == YMultiParameterMode::Switch || mode == YMultiParameterMode::Trigger;
    }
    bool IsSwitchedOn() const; // as the button shows it
    bool IsMoving() const { return moving; }

    void StartSwitch();
    void
    FollowKnob(); // starts a glide when the knob asks for one; also before the length of blocks is chosen
    void ProcessBlock(int32_t count);

    // ---- Texts of the knob

    YString GetValueText(double position);
    YString GetCurrentValueText();
    void SetValueFromText(const YString& text);
    static YString ValueTextCallback(YParameterDescriptor& descriptor, const YString& text);

    // ---- Settings

    YString name;
    YString group;
    YString info;
    YParameterDescriptor enabled; // only stored
    YParameterDescriptor value; // the knob
    ParameterBaseCustom* valueParameter = nullptr;
    YSharedValue<YMultiParameterValueMode> valueMode = YMultiParameterValueMode::Percents;
    YSharedValue<YMultiParameterMode> mode = YMultiParameterMode::Normal;
    YParameterDescriptor switchTime; // of a glide, in seconds
    YSharedValue<int32_t> bankCount = 4; // from 2

private:
    void StoreTarget(YMultiParameterParameter& target, const YStoreContext& context) override;

    YSharedValue<bool> moving = false;
    double position = 0; // of the glide
    double direction = 1;
    double sampleRate = 0;
    bool formatting = false; // a text may ask for this one again
    bool applying = false; // a target may lead back here
};
