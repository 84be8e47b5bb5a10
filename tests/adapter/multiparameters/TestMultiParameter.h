/*
 * Sets up a plug-in with one multiparameter for the tests of banks, order and storage. AddTarget
 * and AddBankTarget connect it to parameters found by name; TurnKnob then moves it as a parameter
 * of the plug-in, and Get reads what arrived at the driven one.
 */
#pragma once

#include "tests/TextPrinting.h"
#include "tests/adapter/TestEffect.h"

// Parameters for it to drive, and its own
inline constexpr char kGain[] = "Tone - Gain";
inline constexpr char kOther[] = "MIDI controllers - Controller 1 Value";
inline constexpr char kThird[] = "MIDI controllers - Controller 2 Value";
inline constexpr char kKnob[] = "MultiParameter 1";

// A plug-in and its first multiparameter, which drives nothing yet.
struct TestMultiParameter {
    YMultiParameterParameter& AddTarget(
        const char* parameter, YRangeMode mode = YRangeMode::Interval, double from = 0, double to = 1)
    {
        // An empty multiparameter already owns a first target, so the first call fills that one
        // and later calls append.
        YMultiParameterParameter& target = knob.IsEmpty()
            ? knob.GetFirstTarget()
            : knob.AppendTarget(std::make_unique<YMultiParameterParameter>());
        target.AssignParameter(plugin, Find(parameter));
        target.parameterEnabled = true;
        target.rangeMode = mode;
        target.value.asFloat.value = from;
        target.maxValue.asFloat.value = to;
        return target;
    }

    YMultiParameterParameter& AddBankTarget(const char* parameter, std::initializer_list<float> values)
    {
        YMultiParameterParameter& target = AddTarget(parameter);
        std::copy(values.begin(), values.end(), target.bankValues);
        knob.mode = YMultiParameterMode::Banks;
        // The count belongs to the whole knob, so the last call decides. Targets of one knob
        // should get equally many values.
        knob.bankCount = static_cast<int32_t>(values.size());
        return target;
    }

    void TurnKnob(double position) { plugin.SetParameter(Find(kKnob), position, YParameterChange::Notify); }

    int32_t Find(const char* parameter)
    {
        const int32_t index = plugin.FindParameterIndex(parameter);
        // Reports an unknown name but still returns the negative index.
        EXPECT_GE(index, 0) << parameter;
        return index;
    }
    double Get(const char* parameter) { return plugin.GetParameter(Find(parameter)); }

    TestAdapter plugin;
    // Refers into plugin, which therefore has to be declared first.
    YMultiParameter& knob = plugin.multiParameters[0];
};
