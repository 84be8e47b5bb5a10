#pragma once

#include "core/text/YString.h"

// Whether the owner of a parameter hears of its new value. Whoever sets many silently tells it in the end
// through OnParametersChanged.
enum class YParameterChange { Notify, Silent };

enum class YParameterType : int32_t { Float = 1, Integer, Enumeration, Switch };

// A base with host parameters added to it: numbers from 0 to 1 that are known by their index, with names and
// texts. The plug-in has them all, each of its automation adapters a run of them.
template <typename Base> class YAudioPluginAutomation : public Base {
public:
    virtual int32_t GetParameterCount() const = 0;
    virtual void OnParametersChanged() { }

    virtual void SetParameter(int32_t index, double value, YParameterChange change) = 0;
    virtual void SetParameterIfChanged(int32_t index, double value, YParameterChange change) = 0;
    virtual double GetParameter(int32_t index) const = 0;

    virtual YString GetParameterName(int32_t index) const = 0;
    virtual YString GetParameterID(int32_t index) const = 0; // under which it is stored
    virtual YString GetParameterFullName(int32_t index) const = 0;

    virtual YString GetParameterValueName(int32_t index) const = 0;
    virtual YString GetParameterValueNameFrom01(int32_t index, double value) const = 0;
    virtual double ParseParameterValueName(int32_t index, const YString& text) const = 0; // or no number
    virtual YString GetParameterUnitsName(int32_t index) const = 0;

    // While a parameter interpolates, the frame leads it to a new value step by step.
    virtual bool CanInterpolate(int32_t index) const = 0;
    virtual void SetInterpolation(int32_t index, bool on) = 0;

    virtual YParameterType GetParameterType(int32_t index) const = 0;
    virtual double GetParameterDefaultValue(int32_t index) const = 0;
};
