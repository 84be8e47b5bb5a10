/*
 * Turns a note length, a note type and a phase into the speed and the place of a cycle that
 * follows the host's tempo. The constructor describes the settings and Store saves or loads them;
 * after construction and after loading, Compute derives from them how many cycles fill a whole
 * note. ComputeSyncedRate works with that derived number, so a new length or type has no effect on
 * it before Compute has run.
 */
#include "plugin/YAudioPluginHostSync.h"

#include "io/xml/StoredNumbers.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/parameters/ParameterTexts.h"
#include "plugin/parameters/YMoveMarks.h"

#include <cmath>

// The index of one cycle for each whole note; files count from there.
static constexpr int32_t kWholeNote = 7;

static constexpr double kUsualPhase = 0.25;

YAudioPluginHostSync::YAudioPluginHostSync()
{
    // Index 7 is in the middle with seven steps on either side, the range that Store clamps to.
    static const char* const kLengths[] = {"128", "64", "32", "16", "8", "4", "2", "1", "1 / 2", "1 / 4",
        "1 / 8", "1 / 16", "1 / 32", "1 / 64", "1 / 128"};
    // In the order of kTypeFactors in Compute.
    static const char* const kTypes[] = {"Straight", "Triplets", "Dotted", "Tuplets"};
    constexpr int32_t kQuarterNote = 9;

    enableSwitch.InitGroup("Synchronization",
        "<name>Synchronization panel</name> lets the modulator follow the tempo and the position of your "
        "host.",
        true, "sync", &enabled);
    std::fill(std::begin(enableSwitch.columns), std::end(enableSwitch.columns), 3);
    length.InitEnum("Length", "synclength__",
        "<name>Length</name> defines the length of one cycle as a note length, therefore the speed.",
        kLengths, static_cast<int32_t>(std::size(kLengths)), kQuarterNote);
    type.InitEnum("Type", "synctype",
        "<name>Type</name> defines the note type. With the length 1 / 4, a cycle lasts 1/4 of a whole note "
        "when straight, 1/6 in triplets, 3/16 when dotted and 1/5 in tuplets.",
        kTypes, static_cast<int32_t>(std::size(kTypes)), 0);
    phase.InitFloat("Phase", "syncphase", "<name>Phase</name> defines where in the cycle each note starts.",
        0, 1, kUsualPhase, {}, DegreesParameterText);
    Compute();
}

void YAudioPluginHostSync::Store(const YStoreContext& context)
{
    bool isOn = enabled;
    // Loading starts from 0, the whole note, and not from the present length.
    int32_t lengthOffset = context.IsStoring() ? length.asEnum.value - kWholeNote : 0;
    int32_t typeIndex = type.asEnum.value;
    double phaseOffset = phase.asFloat.value;
    StoreFlag(context, "Enabled", isOn);
    StoreKeptNumber(context, "Length", lengthOffset);
    StoreNumber(context, "Type", typeIndex);
    StoreNumber(context, "Phase", phaseOffset, kUsualPhase);
    YMoveMarks::TakePlace(length.flags, context, "Length");
    YMoveMarks::TakePlace(type.flags, context, "Type");
    YMoveMarks::TakePlace(phase.flags, context, "Phase");
    if (!context.IsStoring()) {
        enabled = isOn;
        // Clamped before the shift, so that a huge offset cannot overflow: 20 becomes 7 and then
        // index 14.
        length.asEnum.value = std::clamp(lengthOffset, -kWholeNote, kWholeNote) + kWholeNote;
        // Compute uses it as an index into its table of factors.
        type.asEnum.value = std::clamp(typeIndex, 0, type.asEnum.count - 1);
        phase.asFloat.value = phaseOffset;
        Compute();
    }
}

double YAudioPluginHostSync::Compute()
{
    static constexpr double kTypeFactors[] = {1, 1.5, 4.0 / 3, 1.25};

    // Cycles in one whole note, not a duration: index 9 in triplets gives 1.5 * 2^2 = 6, so each
    // lasts 1/6.
    noteLength = std::ldexp(kTypeFactors[type.asEnum.value], length.asEnum.value - kWholeNote);
    return noteLength;
}

void YAudioPluginHostSync::ComputeSyncedRate(
    const YPluginTimeInfo& time, double sampleRate, double& cyclePhase, double& cycleRate) const
{
    constexpr double kQuarterNotes = 4; // in a whole one

    if (!enabled || time.tempo < 0) {
        return;
    }
    // Tempo 120 at 48000 Hz with 4 cycles in a whole note gives 120 / 11520000 * 4 = 1/24000, a
    // cycle every half second.
    cycleRate = time.tempo / (sampleRate * 60 * kQuarterNotes) * noteLength;
    if (time.position != YPluginTimeInfo::kNone) { // songs may start below 0, with a count-in
        // At quarter note 6, with 4 cycles in a whole note and phase 0.25, this is 6.25.
        cyclePhase = GetPhase() + time.position / kQuarterNotes * noteLength;
    }
}
