#include "dsp/envelopes/YADSR.h"

#include "core/threads/YSynchronizer.h"
#include "io/xml/StoredNumbers.h"
#include "io/xml/StoredParts.h"

#include <algorithm>
#include <cmath>

// How long the curve stays at the sustain level, where notes wait for their keys.
static constexpr double kSustainSeconds = 0.05;

// No stored time is longer.
static constexpr double kLongestStage = 3600;

YADSR::YADSR()
{
    envelopeAttack.AddEndPoints(0, 0.5);
    envelopeAttack.points.Insert(1, std::make_unique<YEnvelopePoint>(0.5, 1));
    envelopeRelease.AddEndPoints(1, 0);
}

void YADSR::Update()
{
    const YLockGuard guard(lock);
    if (customShape) {
        BuildCustomShape();
    } else {
        BuildStages();
    }
    computer.Build(curve);
}

void YADSR::BuildStages()
{
    attackStart = sampleRate * delay;
    attackEnd = attackStart + sampleRate * attack;
    holdEnd = attackEnd + sampleRate * hold;
    sustainStart = holdEnd + sampleRate * decay;
    sustainEnd = sustainStart + sampleRate * kSustainSeconds;
    releaseEnd = sustainEnd + sampleRate * release;

    // The points stay: hosts automate the settings from their audio threads.
    int32_t count = 0;
    const auto add = [&](double x, double y, double curvature, double leftSmoothing, double rightSmoothing) {
        if (count == curve.points.GetCount()) {
            curve.points.Add(std::make_unique<YEnvelopePoint>());
        }
        YEnvelopePoint& point = *curve.points[count++];
        point = {x, y};
        point.flags = 0;
        point.c = curvature;
        point.smoothX1 = leftSmoothing;
        point.smoothX2 = rightSmoothing;
    };
    add(0, 0, -attackShape, 0, 0);
    if (attackStart > 0) {
        add(attackStart, 0, -attackShape, smoothing, smoothing);
    }
    // When notes rest at the level of the peak, its rounding must end before they do.
    const bool restsAtPeak = attackEnd >= holdEnd && std::abs(sustain - 1) < 1e-50;
    const double mostSmoothing = restsAtPeak ? 2 * (sustainStart - attackEnd) / (sustainEnd - attackEnd) : 1;
    add(attackEnd, 1, decayShape, smoothing, std::min<double>(smoothing, mostSmoothing));
    if (attackEnd < holdEnd) {
        add(holdEnd, 1, decayShape, smoothing, smoothing);
    }
    if (std::abs(sustain - 1) >= 1e-50) {
        add(sustainStart, sustain, 0, smoothing, 0);
    }
    add(sustainEnd, sustain, releaseShape, 0, 0);
    add(releaseEnd, 0, 0, 0, 0);
    while (curve.points.GetCount() > count) {
        curve.points.RemoveAt(count, YListItem::Delete);
    }
    curve.minX = 0;
    curve.maxX = releaseEnd;
}

// Brings the release to the level at which the attack ends, and stretches it to the whole height below.
static void FitRelease(YEnvelope& shape, double startLevel)
{
    const double drawnLevel = shape.points[0]->y;
    if (std::abs(drawnLevel) >= 1e-50) {
        const double factor = startLevel / drawnLevel;
        shape.minY *= factor;
        shape.maxY *= factor;
        for (YEnvelopePoint* point : shape.points) {
            point->y *= factor;
        }
    }

    const auto [lowest, highest] = std::minmax_element(shape.points.begin(), shape.points.end(),
        [](const YEnvelopePoint* a, const YEnvelopePoint* b) { return a->y < b->y; });
    const double low = (*lowest)->y;
    const double height = (*highest)->y - low;
    if (height > 1e-20) {
        for (int32_t i = 1; i < shape.points.GetCount(); ++i) {
            double& y = shape.points[i]->y;
            y = (shape.minY - low + y) * (shape.maxY - shape.minY) / height;
        }
    }
}

// Notes rest between the two shapes: there the level that they hold must be the one that they leave.
static void KeepRoundingOutOfSustain(YList<YEnvelopePoint>& attack, YList<YEnvelopePoint>& release)
{
    if (!attack.IsEmpty()) {
        YEnvelopePoint& last = **(attack.end() - 1);
        last.smoothX2 = 0;
        last.flags &= ~YEnvelopePoint::LockSides;
    }
    if (!release.IsEmpty()) {
        YEnvelopePoint& first = *release[0];
        if (first.flags & YEnvelopePoint::LockSides) {
            first.smoothX2 = first.smoothX1;
            first.flags &= ~YEnvelopePoint::LockSides;
        }
        first.smoothX1 = 0;
    }
}

void YADSR::BuildCustomShape()
{
    attackStart = 0;
    attackEnd = holdEnd = sustainStart = sampleRate * attack;
    sustainEnd = sustainStart + sampleRate * kSustainSeconds;
    releaseEnd = sustainEnd + sampleRate * release;

    curve = envelopeAttack;
    for (YEnvelopePoint* point : curve.points) {
        point->x *= attackEnd;
    }
    YEnvelope releaseShape = envelopeRelease;
    for (YEnvelopePoint* point : releaseShape.points) {
        point->x = point->x * sampleRate * release + sustainEnd;
    }
    if (!releaseShape.points.IsEmpty()) {
        const bool hasAttack = !curve.points.IsEmpty();
        FitRelease(releaseShape, (hasAttack ? *(curve.points.end() - 1) : releaseShape.points[0])->y);
    }
    KeepRoundingOutOfSustain(curve.points, releaseShape.points);
    releaseShape.points.MoveAllTo(curve.points);
    curve.minX = 0;
    curve.maxX = releaseEnd;
    curve.ValidatePoints();
}

// A note that waits for its key may have passed the sustain in one step, or the curve became shorter. When it
// became longer, the note must not go through the attack again.
void YADSR::KeepHeld(Voice& voice) const
{
    if (IsHeld(voice)
        && (voice.position >= sustainEnd || (voice.isResting && voice.position < sustainStart))) {
        voice.position = sustainStart;
    }
}

void YADSR::Trigger(Voice& voice, double startPosition) const
{
    KeepHeld(voice);
    voice.isResting = false;
    voice.holdCount = Voice::kIdle;
    if (voice.position >= releaseEnd) {
        voice.position = startPosition;
    } else if (voice.position >= holdEnd) {
        voice.position = FindInAttack(computer.GetValue(voice.position, voice.cursor));
    }
}

// Where the attack has this level.
double YADSR::FindInAttack(double level) const
{
    if (!customShape && std::abs(attackShape) < 1e-50 && smoothing < 1e-50) {
        return attackStart + (attackEnd - attackStart) * level;
    }
    // After a delay a rounded curve rises before the attack starts.
    double low = attackStart > 0 ? curve.GetSmoothingReach(1).from : 0;
    double high = attackEnd;
    for (int i = 0; i < 20; ++i) {
        const double middle = (low + high) / 2;
        (level >= computer.GetValue(middle) ? low : high) = middle;
    }
    return (low + high) / 2;
}

double YADSR::Release(Voice& voice, double samples) const
{
    KeepHeld(voice);
    if (voice.position >= releaseEnd) {
        return releaseEnd;
    }
    const double distance = std::max(0.0, sustainStart - voice.position);
    voice.holdCount = samples - distance;
    return distance;
}

double YADSR::GetNextValue(Voice& voice, double step) const
{
    KeepHeld(voice);
    const double value = computer.GetValue(voice.position, voice.cursor);
    if (voice.position < sustainStart || voice.position >= sustainEnd) {
        voice.position += step;
        KeepHeld(voice);
        if (voice.position >= releaseEnd) {
            voice.position = Voice::kIdle; // so that a longer release does not wake it
        }
    } else if (voice.holdCount >= 1) {
        voice.holdCount -= 1;
        voice.isResting = true;
    } else {
        voice.position = sustainEnd;
        voice.isResting = false;
    }
    return value;
}

// ---- Storage. What the present mode does not use is left out while it is as in a new ADSR.

static const YADSR& GetNewADSR()
{
    static const YADSR adsr;
    return adsr;
}

static void StoreStages(YADSR& adsr, const YStoreContext& context)
{
    static constexpr struct {
        const char* name;
        YSharedValue<double> YADSR::*setting;
        double lowest;
        double highest;
    } kSettings[] = {
        {"Delay", &YADSR::delay, 0, kLongestStage},
        {"Hold", &YADSR::hold, 0, kLongestStage},
        {"Decay", &YADSR::decay, 0, kLongestStage},
        {"AttackShape", &YADSR::attackShape, -1, 1},
        {"DecayShape", &YADSR::decayShape, -1, 1},
        {"ReleaseShape", &YADSR::releaseShape, -1, 1},
        {"Sustain", &YADSR::sustain, 0, 1},
        {"Smoothing", &YADSR::smoothing, 0, 1},
    };

    for (const auto& [name, setting, lowest, highest] : kSettings) {
        if (adsr.customShape) {
            StoreRangedSetting(context, name, adsr.*setting, lowest, highest, GetNewADSR().*setting);
        } else {
            StoreKeptAmount(context, name, adsr.*setting, lowest, highest);
        }
    }
}

static void StoreShape(
    YADSR& adsr, YEnvelope YADSR::*shape, const YString& name, const YStoreContext& context)
{
    const auto store = [&](const YStoreContext& part) { (adsr.*shape).Store(part); };
    if (adsr.customShape) {
        YXMLItem& item = context.item->GetOrAddSubItem(name);
        if (context.IsStoring()) {
            item.Clear(); // it may hold the points of an earlier state
        }
        store({context.mode, item});
        return;
    }
    YXMLItem newShape;
    YEnvelope(GetNewADSR().*shape).Store({YStoreMode::Store, newShape});
    StoreUnlessNew(context, name, newShape, store);
}

void YADSR::Store(const YStoreContext& context)
{
    StoreKeptAmount(context, "Attack", attack, 0, kLongestStage);
    StoreKeptAmount(context, "Release", release, 0, kLongestStage);
    StoreFlag(context, "CustomShape", customShape);
    StoreStages(*this, context);
    StoreShape(*this, &YADSR::envelopeAttack, "EnvelopeAttack", context);
    StoreShape(*this, &YADSR::envelopeRelease, "EnvelopeRelease", context);
    if (!context.IsStoring()) {
        Update();
    }
}
