#pragma once

#include "core/threads/YEvent.h"
#include "plugin/YAudioPlugin.h"

// Answers for a run of host parameters, which it knows by their index within the run. This base has none of
// its own.
class YAudioPlugin::AutomationAdapter : public YAudioPluginAutomation<YEventTarget> {
public:
    static constexpr char kUnusedName[] = "Reserved"; // of a parameter that does nothing

    int32_t GetParameterCount() const override { return count; }

    void SetParameter(int32_t, double, YParameterChange) override { }
    void SetParameterIfChanged(int32_t index, double value, YParameterChange change) override;
    double GetParameter(int32_t) const override { return 0; }

    // Without what notes do to it for as long as they last: where modulation and blending start from.
    virtual double GetLastingValue(int32_t index) const { return GetParameter(index); }

    YString GetParameterName(int32_t) const override { return {}; }
    YString GetParameterID(int32_t index) const override { return GetParameterName(index); }
    YString GetParameterFullName(int32_t) const override { return fullName; }
    YString GetParameterValueName(int32_t) const override { return {}; }
    YString GetParameterValueNameFrom01(int32_t, double) const override { return {}; }
    double ParseParameterValueName(int32_t index, const YString& text) const override;
    YString GetParameterUnitsName(int32_t) const override { return {}; }

    bool CanInterpolate(int32_t) const override { return false; }
    void SetInterpolation(int32_t, bool) override { }
    YParameterType GetParameterType(int32_t) const override { return YParameterType::Float; }
    double GetParameterDefaultValue(int32_t index) const override { return defaultValues[index]; }

    // When the plug-in gets the adapter, which is before any settings are loaded.
    void TakeValuesAsDefaults();

    virtual void UpdateGUI() { } // on the GUI thread, after RequestAutomationUpdate
    virtual bool IsRandomizable(int32_t) const { return true; }

    // 1 draws all values anew, less moves them around where they are.
    virtual void Randomize(double amount);

    // Tell the host of values that the plug-in changed itself; nothing before the adapter belongs to one.
    void SendAutomation(int32_t index);
    void SendAutomationValue(int32_t index, double value);
    void SendPlayedValue(int32_t index, double value); // that a note brought
    void SendAutomationValueWithChange(int32_t index, double value); // for hosts that ignore a repeated value
    void SendAllAutomation();

    int32_t count = 0; // of host parameters
    int32_t firstIndex = 0; // host index, given by the plug-in
    bool owned = true; // the plug-in deletes it
    bool temporary = false; // hidden from hosts, and gone when the effect makes its parameters anew
    YAudioPlugin* plugin = nullptr; // the one that it was added to
    YString prefix; // of every identifier
    YString fullName;
    int32_t orderKey = 0; // where hosts see it among the others

private:
    YArray<double> defaultValues;
};
