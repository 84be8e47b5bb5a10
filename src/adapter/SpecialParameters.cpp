/*
 * Presents the settings of an ADSR or an envelope to the host as a run of numbered parameters
 * between 0 and 1. The base class does the work that both share: it turns positions into values by
 * a `Scale`, takes the lock of the object, and tells the effect and the host about changes. The
 * derived classes say which scale belongs to an index and read or write the object itself. A write
 * converts the position and calls `SetValue` under the lock, and sends its notices after the lock
 * is released. The adapters keep references to their objects, and the search functions find them
 * again by address.
 */
#include "adapter/SpecialParameters.h"

#include "core/RandomDraws.h"
#include "core/text/NumberText.h"
#include "core/text/YFormatter.h"
#include "dsp/envelopes/YADSR.h"
#include "plugin/YPlugin.h"
#include "plugin/parameters/YParameterDescriptor.h"
#include "values/ValueText.h"

#include <cmath>

// ---- What all objects have in common

double ParameterSpecialBase::Scale::ToValue(double position) const
{
    // Positions beyond the ends count as the ends, so callers may add a random move without
    // checking the sum.
    position = std::clamp(position, 0.0, 1.0);
    const double square = position * position;
    // With a range of 0 to 10, position 0.5 gives 0.5^4 * 10 = 0.625 on a fine scale and 5 on a
    // plain one. `ToPosition` takes the fourth root, so the two must change together.
    return min + (max - min) * (isFineAtLowEnd ? square * square : position);
}

const ParameterSpecialBase::Scale ParameterSpecialBase::kUnipolar = {0, 1, kPercentsUnit};
const ParameterSpecialBase::Scale ParameterSpecialBase::kBipolar = {-1, 1, kPercentsUnit};

ParameterSpecialBase::ParameterSpecialBase(const YString& name, YPlugin* effect, int32_t newCount)
    : name(name)
    , effect(effect)
{
    count = newCount;
}

// An object of the plug-in itself needs `plugin` here, which this constructor does not set.
YSynchronizer* ParameterSpecialBase::GetLock() const { return effect ? effect->lock : &plugin->pluginMutex; }

void ParameterSpecialBase::SetParameter(int32_t index, double value, YParameterChange change)
{
    // The clamp in `ToValue` would let a NaN through, since every comparison with it is false, and
    // it would end up in the object.
    if (std::isnan(value)) {
        return;
    }
    {
        // The guard ends with this block, so that the effect and the plug-in are notified without
        // it.
        const YLockGuard guard(GetLock());
        SetValue(index, GetScale(index).ToValue(value));
    }
    NotifyChange(change);
}

void ParameterSpecialBase::NotifyChange(YParameterChange change)
{
    // The effect hears of each change, the host just of those with `Notify`. The request names the
    // whole run and not a single index.
    if (effect) {
        effect->OnParameterChange(-1);
    }
    if (change == YParameterChange::Notify) {
        plugin->RequestAutomationUpdate(*this);
    }
}

// Takes no lock of its own. `GetValue` has to be fit for any thread by itself: the ADSR reads
// shared values, the envelope locks.
double ParameterSpecialBase::GetParameter(int32_t index) const
{
    return GetScale(index).ToPosition(GetValue(index));
}

YString ParameterSpecialBase::GetParameterFullName(int32_t) const
{
    return JoinParameterName(fullName, name);
}

YString ParameterSpecialBase::GetParameterValueName(int32_t index) const
{
    return GetScale(index).unit.format(GetValue(index));
}

YString ParameterSpecialBase::GetParameterValueNameFrom01(int32_t index, double value) const
{
    const Scale& scale = GetScale(index);
    return scale.unit.format(scale.ToValue(value));
}

double ParameterSpecialBase::ParseParameterValueName(int32_t index, const YString& text) const
{
    // A number outside the range ends at the nearest end: 20 on a scale of 0 to 10 gives position
    // 1.
    const Scale& scale = GetScale(index);
    return scale.ToPosition(scale.unit.read(text));
}

void ParameterSpecialBase::Randomize(double amount)
{
    // All values change under one lock and lead to a single notice, or to none when the object
    // reports no change.
    bool hasChanged;
    {
        const YLockGuard guard(GetLock());
        hasChanged = RandomizeObject(amount);
    }
    if (hasChanged) {
        NotifyChange(YParameterChange::Notify);
    }
}

// ---- ADSR

namespace {

// Indexes 0 to 9 are the rows of `kSettings`, and index 10 is a reserved place that holds a value
// without touching the ADSR. That makes a count of 11.
class ParameterADSR : public ParameterSpecialBase {
public:
    ParameterADSR(const YString& name, YPlugin* effect, YADSR& adsr)
        : ParameterSpecialBase(name, effect, static_cast<int32_t>(std::size(kSettings)) + 1)
        , adsr(adsr)
    {
    }

    YString GetParameterName(int32_t index) const override
    {
        return IsSetting(index) ? kSettings[index].name : kUnusedName;
    }
    bool CanInterpolate(int32_t) const override { return false; }
    // Compares addresses: another ADSR with equal settings is a different object.
    bool IsOf(const YADSR& object) const { return &object == &adsr; }

protected:
    const Scale& GetScale(int32_t index) const override
    {
        return IsSetting(index) ? kSettings[index].scale : kReserved;
    }

    double GetValue(int32_t index) const override
    {
        return IsSetting(index) ? adsr.*kSettings[index].field : reservedValue;
    }

    void SetValue(int32_t index, double value) override
    {
        if (!IsSetting(index)) {
            reservedValue = value;
            return;
        }
        adsr.*kSettings[index].field = value;
        adsr.Update();
    }

    // All but the delay.
    bool RandomizeObject(double amount) override
    {
        // Smaller amounts move each setting from its present position, so times move in the fine
        // steps of their scale. The loop starts at 1 to leave out the delay and stops before the
        // reserved place.
        if (amount < 1) {
            for (int32_t i = 1; IsSetting(i); ++i) {
                SetValue(i, GetScale(i).ToValue(GetParameter(i) + DrawMove(amount)));
            }
            return true;
        }
        // Squaring favours small values: a draw of 0.5 becomes 0.25, which makes an attack of
        // 0.025 and a release of 2.5.
        const auto drawSquare = [] {
            const double drawn = DrawPosition();
            return drawn * drawn;
        };
        const auto drawShape = [&] {
            const double size = drawSquare();
            return DrawCoin() ? -size : size;
        };
        // These are values and not positions, and the scales play no part. Attack, hold and decay
        // thus stay far below the 10 that their scale allows. Writing the fields directly needs
        // just one `Update` at the end.
        adsr.attack = drawSquare() * 0.1;
        adsr.hold = drawSquare() * 0.01;
        adsr.decay = drawSquare() * 0.1;
        adsr.release = drawSquare() * 10;
        adsr.sustain = DrawPosition();
        adsr.smoothing = drawSquare();
        adsr.attackShape = drawShape();
        adsr.decayShape = drawShape();
        adsr.releaseShape = drawShape();
        adsr.Update();
        return true;
    }

private:
    struct Setting {
        const char* name;
        YSharedValue<double> YADSR::*field;
        const Scale& scale;
    };
    static const Scale kTime;
    static const Scale kReserved;
    static const Setting kSettings[10];

    // Checks the upper end alone, so an index must not be negative.
    static bool IsSetting(int32_t index) { return index < static_cast<int32_t>(std::size(kSettings)); }

    YADSR& adsr;
    YSharedValue<double> reservedValue = 0.5; // keeps the place of a later setting
};

const YUnit kPlainNumber = {[](double value) { return DoubleToString(value, 6); }, ReadNumber};

const ParameterADSR::Scale ParameterADSR::kTime = {0, 10, kTimeMSUnit, true};
const ParameterADSR::Scale ParameterADSR::kReserved = {0, 1, kPlainNumber};
// The place in this table is the index of the parameter. Another order would give the host's
// indexes to other settings, and `RandomizeObject` counts on the delay being first.
const ParameterADSR::Setting ParameterADSR::kSettings[10] = {
    {"Delay", &YADSR::delay, kTime},
    {"Attack", &YADSR::attack, kTime},
    {"Hold", &YADSR::hold, kTime},
    {"Decay", &YADSR::decay, kTime},
    {"Release", &YADSR::release, kTime},
    {"Sustain", &YADSR::sustain, kUnipolar},
    {"Smoothing", &YADSR::smoothing, kUnipolar},
    {"Attack shape", &YADSR::attackShape, kBipolar},
    {"Decay shape", &YADSR::decayShape, kBipolar},
    {"Release shape", &YADSR::releaseShape, kBipolar},
};

// ---- Envelope

class ParameterEnvelope : public ParameterSpecialBase {
public:
    // The count is fixed at 5 * 4 = 20, however many points the envelope has at the moment.
    ParameterEnvelope(const YString& name, YPlugin* effect, YEnvelope& envelope)
        : ParameterSpecialBase(name, effect, kPoints * kParts)
        , envelope(envelope)
    {
    }

    YString GetParameterName(int32_t index) const override
    {
        // Index 6 is part 2 of point number 1, and reads "Point 2 curvature", as names count from
        // 1.
        static const char* const kNames[kParts] = {
            "Point {0} X", "Point {0} Y", "Point {0} curvature", "Point {0} smoothness"};
        return FormatText(kNames[index % kParts], index / kParts + 1);
    }

    YString GetParameterValueName(int32_t index) const override
    {
        // Held over both steps, so that the point cannot go between the check and the reading.
        // `GetValue` takes the same lock again, which must therefore allow this to one thread.
        const YLockGuard guard(GetLock());
        return FindPoint(index) ? ParameterSpecialBase::GetParameterValueName(index) : YString();
    }
    YString GetParameterValueNameFrom01(int32_t index, double value) const override
    {
        const YLockGuard guard(GetLock());
        return FindPoint(index) ? ParameterSpecialBase::GetParameterValueNameFrom01(index, value) : YString();
    }
    bool IsOf(const YEnvelope& object) const { return &object == &envelope; }

protected:
    const Scale& GetScale(int32_t index) const override
    {
        return index % kParts == Curvature ? kBipolar : kUnipolar;
    }

    // The points come and go.
    double GetValue(int32_t index) const override
    {
        const YLockGuard guard(GetLock());
        const YEnvelopePoint* const point = FindPoint(index);
        // A parameter without a point reads as the low end of its scale, which is position 0 for
        // curvature too.
        if (!point) {
            return GetScale(index).min;
        }
        switch (index % kParts) {
        // X and Y are fractions of the envelope's own range: with Y from -20 to 20, a point at 10
        // gives 0.75.
        case X: return (point->x - envelope.minX) / (envelope.maxX - envelope.minX);
        case Y: return (point->y - envelope.minY) / (envelope.maxY - envelope.minY);
        case Curvature: return point->c;
        default: return point->smoothX1;
        }
    }

    void SetValue(int32_t index, double value) override
    {
        YEnvelopePoint* const point = FindPoint(index);
        // Writes to a point that is absent or locked are dropped. The flags for a fixed X or Y
        // block just that one direction.
        if (!point || point->flags & YEnvelopePoint::Locked) {
            return;
        }
        switch (index % kParts) {
        case X:
            if (!(point->flags & YEnvelopePoint::FixedX)) {
                MovePoint(index / kParts, envelope.minX + (envelope.maxX - envelope.minX) * value);
            }
            break;
        case Y:
            if (!(point->flags & YEnvelopePoint::FixedY)) {
                point->y = envelope.minY + (envelope.maxY - envelope.minY) * value;
            }
            break;
        case Curvature: point->c = value; break;
        // Smoothness is a single parameter for two fields. Both get the same value, and `GetValue`
        // reads the first.
        default: point->smoothX1 = point->smoothX2 = value; break;
        }
    }

private:
    // The order must match `kNames`, since `index % kParts` selects from both.
    enum Part { X, Y, Curvature, Smoothness, kParts };
    static constexpr int32_t kPoints = 5;

    YEnvelopePoint* FindPoint(int32_t index) const
    {
        // Whole division gives the point: indexes 4 to 7 belong to number 1.
        const int32_t number = index / kParts;
        return number < envelope.points.GetCount() ? envelope.points[number] : nullptr;
    }

    // Points never change places.
    void MovePoint(int32_t number, double x)
    {
        // Keeps a point apart from its neighbours: between points at 0.2 and 0.6, a request for
        // 0.9 ends just below 0.6. The upper neighbour may be one beyond the five that have
        // parameters.
        constexpr double kGap = 1e-10;
        if (number > 0) {
            x = std::max(x, envelope.points[number - 1]->x + kGap);
        }
        if (number + 1 < envelope.points.GetCount()) {
            x = std::min(x, envelope.points[number + 1]->x - kGap);
        }
        envelope.points[number]->x = x;
        envelope.ValidatePoints();
    }

    YEnvelope& envelope;
};

template <typename Parameters> Parameters* FindParameters(YAudioPlugin& plugin, const auto& object)
{
    for (YAudioPlugin::AutomationAdapter* const adapter : plugin.GetAutomationAdapters()) {
        // The cast passes over adapters of other kinds, and `IsOf` over those of other objects.
        if (auto* const found = dynamic_cast<Parameters*>(adapter); found && found->IsOf(object)) {
            return found;
        }
    }
    return nullptr;
}

} // namespace

// The result refers to `adsr` and must not be used after it is gone.
std::unique_ptr<ParameterSpecialBase> MakeADSRParameters(const YString& name, YPlugin* effect, YADSR& adsr)
{
    return std::make_unique<ParameterADSR>(name, effect, adsr);
}

std::unique_ptr<ParameterSpecialBase> MakeEnvelopeParameters(
    const YString& name, YPlugin* effect, YEnvelope& envelope)
{
    return std::make_unique<ParameterEnvelope>(name, effect, envelope);
}

ParameterSpecialBase* FindSpecialParameters(YAudioPlugin& plugin, const YADSR& adsr)
{
    return FindParameters<ParameterADSR>(plugin, adsr);
}

ParameterSpecialBase* FindSpecialParameters(YAudioPlugin& plugin, const YEnvelope& envelope)
{
    return FindParameters<ParameterEnvelope>(plugin, envelope);
}
