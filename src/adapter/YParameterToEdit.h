#pragma once

#include "dsp/envelopes/YEnvelope.h"
#include "dsp/envelopes/YEnvelopeComputer.h"
#include "plugin/parameters/YParameterDescriptor.h"

class YAudioPlugin;

// Where a signal from -1 to 1 leads a parameter whose base value is `value`. All values are positions from 0
// to 1.
double ApplyRangeMode(
    double signal, double value, double maxValue, double range, YRangeMode mode, bool invert);

// A host parameter that a modulator or a multiparameter drives, and how it does so. Names, list and shapes
// belong under the lock of its kind.
struct YParameterToEdit {
    YParameterToEdit(); // enabled, without a parameter
    YParameterToEdit(const YParameterToEdit&) = delete;
    YParameterToEdit& operator=(const YParameterToEdit&) = delete;
    virtual ~YParameterToEdit() = default;

    // Takes the settings over; what points at this record or hangs on its descriptors stays.
    void CopyFrom(const YParameterToEdit& other);

    void AssignParameter(const YAudioPlugin& plugin, int32_t index); // its present value becomes the backup
    void AssignRandomParameter(const YAudioPlugin& plugin); // never one of the modulation's own

    void Store(const YStoreContext& context, YAudioPlugin& plugin);

    // The value for a knob or a source at `position`. The shape and the inversion are always those of this
    // target, the ranges may be another one's.
    double Map(double position, const YParameterToEdit& ranges) const;

    YSharedValue<int32_t> parameterIndex = 0; // negative when no parameter has the name
    YString parameterName; // its identifier

    YParameterDescriptor value;
    YParameterDescriptor maxValue; // where an interval ends
    YParameterDescriptor range; // how far the other modes reach
    YSharedValue<YRangeMode> rangeMode = YRangeMode::UpAndDown;
    YSharedValue<bool> invert = false;
    YSharedValue<bool> useFirstRange = false; // those of the first target in place of its own
    YSharedValue<bool> parameterEnabled = true;
    YSharedValue<bool> shapeEnabled = false;
    YEnvelope shape;
    YEnvelopeComputer shapeComputer; // built from it after each change

    static constexpr double kNone = -1;
    YSharedValue<double> valueBackup = kNone; // the parameter's value before it was driven
};

// A descriptor for a position from 0 to 1, shown in percent.
void InitPosition(YParameterDescriptor& descriptor, const YString& displayName, double defaultValue);
