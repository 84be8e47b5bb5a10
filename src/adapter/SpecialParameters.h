#pragma once

#include "plugin/parameters/AutomationAdapter.h"

#include <algorithm>
#include <cmath>

class YADSR;
class YEnvelope;
class YPlugin;
class YSignalGenerator;
struct YUnit;

// The host parameters that one object makes, such as an envelope: all that a user can set in it.
class ParameterSpecialBase : public YAudioPlugin::AutomationAdapter {
public:
    // `effect` is the one that the object belongs to; null for the plug-in's own objects.
    ParameterSpecialBase(const YString& name, YPlugin* effect, int32_t newCount);

    void SetParameter(int32_t index, double value, YParameterChange change) override;
    double GetParameter(int32_t index) const override;
    YString GetParameterFullName(int32_t index) const override;
    YString GetParameterValueName(int32_t index) const override;
    YString GetParameterValueNameFrom01(int32_t index, double value) const override;
    double ParseParameterValueName(int32_t index, const YString& text) const override;
    bool CanInterpolate(int32_t) const override { return true; }
    void Randomize(double amount) override;
    void UpdateGUI() override { onUpdate.Fire({this}); }

    YEvent<YOnNotifyParams> onUpdate; // on the GUI thread, some time after a change

protected:
    // How a value of the object lies between 0 and 1, and how it reads.
    struct Scale {
        double ToPosition(double value) const // inline, since each block asks for hundreds
        {
            const double position = std::clamp((value - min) / (max - min), 0.0, 1.0);
            return isFineAtLowEnd ? std::sqrt(std::sqrt(position)) : position;
        }
        double ToValue(double position) const;

        double min;
        double max;
        const YUnit& unit;
        bool isFineAtLowEnd = false; // the value grows with the fourth power of its position
    };
    static const Scale kUnipolar; // 0 to 1 and -1 to 1, in percent
    static const Scale kBipolar;

    virtual const Scale& GetScale(int32_t index) const = 0;
    virtual double GetValue(int32_t index) const = 0; // any thread

    // These two come with the object's lock held.
    virtual void SetValue(int32_t index, double value) = 0; // and brings the object up to date
    virtual bool RandomizeObject(double) { return false; } // whether it changed anything

    YSynchronizer* GetLock() const; // of the object

private:
    void NotifyChange(YParameterChange change);

    YString name;
    YPlugin* effect;
};

std::unique_ptr<ParameterSpecialBase> MakeADSRParameters(const YString& name, YPlugin* effect, YADSR& adsr);

// Place, curvature and smoothness of the first points.
std::unique_ptr<ParameterSpecialBase> MakeEnvelopeParameters(
    const YString& name, YPlugin* effect, YEnvelope& envelope);

// Those that the plug-in has made of the object, or null.
ParameterSpecialBase* FindSpecialParameters(YAudioPlugin& plugin, const YADSR& adsr);
ParameterSpecialBase* FindSpecialParameters(YAudioPlugin& plugin, const YEnvelope& envelope);

// A signal generator has several runs of parameters.
enum class YSignalGeneratorPart { Layers, StepValues, StepTypes, Transformations, ShapeHarmonics, Harmonics };
std::unique_ptr<ParameterSpecialBase> MakeSignalGeneratorParameters(
    const YString& name, YPlugin* effect, YSignalGenerator& generator, YSignalGeneratorPart part);
ParameterSpecialBase* FindSpecialParameters(
    YAudioPlugin& plugin, const YSignalGenerator& generator, YSignalGeneratorPart part);
