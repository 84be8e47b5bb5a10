/*
 * Works out where a modulating position takes a parameter and keeps the settings behind it. Map
 * sends a position through the optional shape, widens it to a signal from -1 to 1 and hands that
 * to ApplyRangeMode along with a target's ranges. The driven parameter is held by name and by
 * index: storing writes the name, and loading looks the index up again. GetValue reads what
 * shapeComputer built, so the shape must be followed by a Build whenever it changes.
 */
#include "adapter/YParameterToEdit.h"

#include "adapter/StoredSettings.h"
#include "plugin/YAudioPlugin.h"
#include "plugin/parameters/ParameterTexts.h"

#include <algorithm>

double ApplyRangeMode(
    double signal, double value, double maxValue, double range, YRangeMode mode, bool invert)
{
    if (invert) {
        signal = -signal;
    }
    const double rise = (signal + 1) * 0.5;
    switch (mode) {
    // The swing shrinks to the nearer edge and stays symmetric: value 0.8 with range 1 gives
    // min(0.5, 0.8, 0.2) = 0.2, so the result runs from 0.6 to 1.
    case YRangeMode::UpAndDown: return value + std::min({range / 2, value, 1 - value}) * signal;
    case YRangeMode::FullRange: {
        const double half = range / 2;
        // Here the centre moves and the width stays: value 0.9 with range 0.5 is centred on 0.75
        // and runs from 0.5 to 1.
        return std::max(half, std::min(value, 1 - half)) + half * signal;
    }
    case YRangeMode::UpOnly: return value + rise * std::min(range, 1 - value);
    case YRangeMode::DownOnly: return value - rise * std::min(range, value);
    // A maxValue below value is allowed; the result then falls as the signal rises.
    case YRangeMode::Interval: return value + rise * (maxValue - value);
    }
    return value;
}

void InitPosition(YParameterDescriptor& descriptor, const YString& displayName, double defaultValue)
{
    descriptor.InitFloat(displayName, {}, {}, 0, 1, defaultValue, {}, PercentsParameterText);
}

YParameterToEdit::YParameterToEdit()
{
    InitPosition(value, "Value", 0.5);
    InitPosition(maxValue, "MaxValue", 0.5);
    InitPosition(range, "Range", 1);
    shape.AddEndPoints(0, 1);
    shapeComputer.Build(shape);
}

void YParameterToEdit::CopyFrom(const YParameterToEdit& other)
{
    parameterIndex = other.parameterIndex;
    parameterName = other.parameterName;
    value.asFloat.value = other.value.asFloat.value; // hosts may read names and texts at the same time
    maxValue.asFloat.value = other.maxValue.asFloat.value;
    range.asFloat.value = other.range.asFloat.value;
    rangeMode = other.rangeMode;
    invert = other.invert;
    useFirstRange = other.useFirstRange;
    parameterEnabled = other.parameterEnabled;
    shapeEnabled = other.shapeEnabled;
    shape = other.shape;
    shapeComputer = other.shapeComputer;
    valueBackup = other.valueBackup;
}

void YParameterToEdit::AssignParameter(const YAudioPlugin& plugin, int32_t index)
{
    parameterIndex = index;
    parameterName = plugin.GetParameterID(index);
    valueBackup = plugin.GetLastingValue(index);
}

void YParameterToEdit::AssignRandomParameter(const YAudioPlugin& plugin)
{
    YStringList excludedTexts;
    for (const char* text :
        {"LFO", "MultiParameter", "Shape", "Synchronization", "MIDI controllers", "MIDI note controllers"}) {
        excludedTexts.Add(text);
    }
    const int32_t index = plugin.PickRandomParameter(excludedTexts);
    // A negative index means no parameter was picked, and the one assigned before stays.
    if (index >= 0) {
        AssignParameter(plugin, index);
    }
    parameterEnabled = true;
}

void YParameterToEdit::Store(const YStoreContext& context, YAudioPlugin& plugin)
{
    StoreSetting(context, "ParameterEnabled", parameterEnabled, true);
    if (context.IsStoring()) {
        context.item->SetAttribute("ParameterName", parameterName);
    } else {
        parameterName = context.GetAttribute("ParameterName");
        parameterIndex = plugin.FindParameterIndexByLegacyName(parameterName);
        // A name that leads to no parameter switches the target off, whatever the stored flag
        // says.
        parameterEnabled = parameterEnabled && parameterIndex >= 0;
    }
    StoreRangedSetting(context, "Value", value, 0.5);
    StoreRangedSetting(context, "MaxValue", maxValue, 1);
    StoreRangedSetting(context, "Range", range, 1);
    StoreNumberedSetting(context, "FullRange", rangeMode, YRangeMode::Interval, YRangeMode::UpAndDown);
    StoreSetting(context, "Invert", invert);
    StoreSetting(context, "UseFirstRange", useFirstRange);

    // Loading an item without a shape leaves the present one alone; GetOrAddSubItem would
    // otherwise add an empty one to the source.
    if (context.IsStoring() || context.item->HasSubItem("Shape")) {
        StoreSetting(context, "ShapeEnabled", shapeEnabled);
        shape.Store({context.mode, context.item->GetOrAddSubItem("Shape")});
    }
    if (!context.IsStoring()) {
        shapeComputer.Build(shape);
    }
}

double YParameterToEdit::Map(double position, const YParameterToEdit& ranges) const
{
    const double shaped = shapeEnabled ? shapeComputer.GetValue(position) : position;
    return ApplyRangeMode(2 * shaped - 1, ranges.value.GetFloat(), ranges.maxValue.GetFloat(),
        ranges.range.GetFloat(), ranges.rangeMode, invert);
}
