/*
 * Gives each index of PitchParameter its descriptor: name, help, range, default and, where needed,
 * a format or a function for its text. A first pass initialises the descriptors in the order of
 * the indices, and a second one adjusts layout, curves, order and flags of some of them. Nothing
 * is kept here between calls, as all results go into the caller's array. Dry/wet alone has its
 * text converted here, by one function that both reads and writes it and relies on the same split
 * into two gains as YDryWet.
 */
#include "effect/PitchParameters.h"

#include "core/text/NumberText.h"
#include "core/text/YFormatter.h"
#include "effect/YDryWet.h"
#include "plugin/parameters/ParameterTexts.h"
#include "plugin/parameters/YParameterDescriptor.h"
#include "values/ValueText.h"

#include <cmath>

using Descriptor = YParameterDescriptor;

// The place in this list is the value of Mode, counted from 0, so a new order changes what a
// stored number means and which mode the default 3 selects, now "Vocoder".
static const char* const kModeNames[] = {"Granular (adaptive)", "Granular", "Vocoder (low latency)",
    "Vocoder", "Vocoder (high quality)", "Harmonizer (low latency)", "Harmonizer"};

// ---- Help

static constexpr const char* kSoundSettingsHelp =
    "<name>Sound settings panel</name> contains properties of the algorithms used for pitch shifting and "
    "harmonization. They affect CPU consumption, latency and sound quality.";
static constexpr const char* kDryWetHelp =
    "<name>Dry/wet</name> defines the amounts of the dry and wet signals. The voice of the key C of octave 0 "
    "is the dry signal too, unless you shift its pitch.";
// Repeats all seven names of kModeNames, though in another order, so a renamed mode has to be
// renamed here as well.
static constexpr const char* kModeHelp =
    "<name>Mode</name> defines the pitch shifting algorithm.<p><value>Granular</value> mode is suitable for "
    "single voices, such as a guitar solo. It has little latency and offers strumming, but exhibits several "
    "audio artifacts, especially with polyphonic audio.<p><value>Granular (adaptive)</value> mode fits its "
    "grains to the pitch of the audio, which avoids several artifacts and brings some of its own. "
    "<reference>Grain size</reference> is that of the largest grain here, so it can be very small, which "
    "gives a very low latency.<p><value>Vocoder</value> mode can process polyphonic audio. It is the most "
    "universal and usually provides better quality, but has worse transient response. <value>Vocoder (low "
    "latency)</value> halves the latency, which suits live playing and rhythmical audio, but the quality is "
    "worse. <value>Vocoder (high quality)</value> takes more CPU.<p><value>Harmonizer</value> mode is a "
    "vocoder that detects the pitch of the audio, and sings the notes of the keys themselves, where other "
    "modes shift the audio by a fixed amount. Use it to play the voices by MIDI. It needs a single voice "
    "with a pitch, so no chords and no drums. <value>Harmonizer (low latency)</value> halves its latency."
    "<p>Each has a lowest note, below which pitches go wrong: 52 Hz in <value>Granular (adaptive)</value>, "
    "62 Hz in "
    "<value>Vocoder</value> and <value>Vocoder (high quality)</value>, 123 Hz in <value>Vocoder (low "
    "latency)</value>, 70 Hz in <value>Harmonizer</value> and 140 Hz in <value>Harmonizer (low "
    "latency)</value>. The lowest string of a guitar has 82 Hz, that of a bass 41 Hz.";
static constexpr const char* kGrainSizeHelp =
    "<name>Grain size</name> defines the size of the pieces that the audio is cut into to shift its pitch. "
    "Shorter grains respond better to transients, longer ones keep low frequencies better.";
static constexpr const char* kStrummingHelp = "<name>Strumming</name> delays each voice a little more than "
                                              "the one below it, like the strings of a strummed guitar.";
// Refers to Width by its shown name, which is set in DescribePitchParameters, so the two have to
// change together.
static constexpr const char* kKeepPhaseHelp =
    "<name>Keep phase</name> keeps each instrument at its place in the stereo image. Lower values make the "
    "image wider and less definite. It has no effect on mono audio or while <reference>Width</reference> is "
    "used.";
static constexpr const char* kSharpnessHelp =
    "<name>Sharpness</name> increases or decreases the differences between loud and soft frequencies. It "
    "mostly serves for creative purposes.";
// The two ends explained here are the limits of the range that Tune gets below, 0 and 1.
static constexpr const char* kTuneHelp =
    "<name>Tune</name> defines how far the notes follow the voice off pitch. At 0 they are as much out of "
    "tune as the voice is, at 1 exactly in tune.";
static constexpr const char* kPitchBendRangeHelp =
    "<name>Pitch-bend range</name> defines by how many semitones the MIDI pitch-bend wheel shifts the pitch.";
static constexpr const char* kGlobalPitchHelp =
    "<name>Global pitch panel</name> shifts the entire harmony upwards or downwards. If only the C of octave "
    "0 is on, thus no harmony at all, it simply shifts the pitch of the audio.";
static constexpr const char* kOctavesHelp =
    "<name>Octaves</name> defines the global pitch change in octaves.";
static constexpr const char* kSemitonesHelp =
    "<name>Semitones</name> defines the global pitch change in semitones.";
static constexpr const char* kCentsHelp =
    "<name>Cents</name> defines the global pitch change in cents of a semitone.";
static constexpr const char* kPitchHelp =
    "<name>Pitch</name> defines the global pitch change in semitones and their fractions.";
static constexpr const char* kWidthHelp =
    "<name>Width</name> defines the pitch difference between the channels. It widens the stereo image, as if "
    "the track had been recorded twice and panned hard left and hard right.";
static constexpr const char* kKeepFormantsHelp =
    "<name>Keep formants</name> keeps the timbre of a voice or an instrument when its pitch changes. At 0 "
    "the timbre moves with the pitch, which makes high voices sound like a cartoon mouse.";
static constexpr const char* kFormantShiftHelp =
    "<name>Formant shift</name> moves the timbre alone and leaves the pitch as it is, so that a voice sounds "
    "smaller or larger.";

// "100% wet, 50% dry". A lone number is the value itself, in percent.
static double ReadDryWet(const YString& text)
{
    // Without a comma the whole text is searched for "dry", so "50% dry" alone works too and gives
    // 1.5.
    const int comma = text.Find(u',');
    const YString second = comma < 0 ? text : text.SubString(comma + 1, text.GetLength() - comma - 1);
    // A text that does not mention "dry" counts as fully dry, which leads to the reading of the
    // whole text below. So "150" gives 1.5, and a decimal comma as in "12,5" does no harm.
    const double dry = second.FindNoCase("dry") < 0 ? 1 : kPercentsUnit.read(second);
    // Below full dry the voices are at their full gain, so the dry part alone determines the
    // value: "100% wet, 50% dry" gives 2 - 0.5 = 1.5. With 100% dry it is the wet part, which
    // comes first in the text: "30% wet, 100% dry" gives 0.3. If the dry part is not a number, the
    // comparison fails and the whole text is read as well.
    return dry < 1 ? 2 - dry : kPercentsUnit.read(text);
}

// Works in both directions. A text that is not empty is read into the descriptor's value, and the
// result is empty; an empty one asks for the text of the current value.
static YString FormatDryWet(Descriptor& descriptor, const YString& text)
{
    if (!text.IsEmpty()) {
        const double value = ReadDryWet(text);
        // Input that gives no number leaves the value as it was.
        if (!std::isnan(value)) {
            descriptor.asFloat.value = descriptor.asFloat.Limit(value);
        }
        return {};
    }
    // At 1.5 the gains are 1 and 0.5, shown as "100% wet, 50% dry", which ReadDryWet turns back
    // into 1.5. Whole percents lose the rest: 1.234 is shown with 77% dry and comes back as 1.23.
    const YDryWet gains(descriptor.asFloat.value);
    const auto inPercent = [](double gain) { return static_cast<int32_t>(RoundHalfUp(gain * 100)); };
    return FormatText("{0}% wet, {1}% dry", inPercent(gains.wet), inPercent(gains.dry));
}

// The array is taken by reference with its size, so a table of any other length does not compile.
// No loop goes over the indices, so a new one needs its own Init call here.
void DescribePitchParameters(Descriptor (&descriptors)[PitchParameter::Count])
{
    using enum PitchParameter::Index;
    // Both groups get the same entry in columns, which is why they are set up through one
    // function.
    const auto setGroup = [&](int32_t index, const YString& name, const YString& help, bool startsContainer) {
        descriptors[index].InitGroup(name, help, startsContainer);
        descriptors[index].columns[2] = 1;
    };
    const char* const semitones = "{+0.02} semitones";

    setGroup(SoundSettings, "Sound settings", kSoundSettingsHelp, false);
    // The default 2 is the upper end, where YDryWet gives a wet gain of 1 and a dry gain of 0.
    descriptors[DryWet].InitFloat("Dry/wet", "DryWet", kDryWetHelp, 0, 2, 2, {}, FormatDryWet);
    descriptors[Mode].InitEnum("Mode", "Mode", kModeHelp, kModeNames, std::size(kModeNames), 3);
    // The limits are a factor of 2000 apart and the default lies near the lower one, hence the
    // steep curve set further down.
    descriptors[GrainSize].InitFloat(
        "Grain size", "GrainSize", kGrainSizeHelp, 0.0005, 1, 0.05, {}, TimeMSParameterText);
    descriptors[Strumming].InitFloat(
        "Strumming", "Strumming", kStrummingHelp, 0, 0.1, 0, {}, TimeMSParameterText);
    descriptors[KeepPhase].InitFloat("Keep phase", "KeepPhase", kKeepPhaseHelp, 0, 1, 1);
    descriptors[Sharpness].InitFloat("Sharpness", "Sharpness", kSharpnessHelp, -1, 1, 0);
    descriptors[Tune].InitFloat("Tune", "Tune", kTuneHelp, 0, 1, 0.5);
    descriptors[PitchBendRange].InitFloat(
        "Pitch-bend range", "PitchBendRange", kPitchBendRangeHelp, 0, 24, 2);

    setGroup(GlobalPitch, "Global pitch", kGlobalPitchHelp, true);
    descriptors[Octaves].InitInteger("Octaves", "Octaves", kOctavesHelp, -3, 3, 0, "{+0}");
    descriptors[Semitones].InitInteger("Semitones", "Semitones", kSemitonesHelp, -12, 12, 0, "{+0}");
    // One semitone each way, so the ends overlap with a step of Semitones.
    descriptors[Cents].InitFloat("Cents", "Cents", kCentsHelp, -100, 100, 0, "{+0.1}");
    descriptors[Pitch].InitFloat("Pitch", "Pitch", kPitchHelp, -24, 24, 0, semitones);
    descriptors[Width].InitFloat("Width", "Width", kWidthHelp, -12, 12, 0, semitones);
    descriptors[KeepFormants].InitFloat("Keep formants", "KeepFormants", kKeepFormantsHelp, 0, 1, 1);
    descriptors[FormantShift].InitFloat(
        "Formant shift", "FormantShift", kFormantShiftHelp, -12, 12, 0, semitones);

    // Among knobs, the long names of the modes need a row of their own.
    descriptors[Mode].shift[1] = -1;
    descriptors[Mode].columns[1] = 1;
    descriptors[DryWet].columns[1] = 2;

    // Init calls leave the curve to be chosen here. Powers also suit Strumming, whose range starts
    // at 0, where a logarithmic curve would have no value.
    descriptors[GrainSize].asFloat.curve = Descriptor::Curve::FourthPower;
    descriptors[Strumming].asFloat.curve = Descriptor::Curve::Square;
    descriptors[Tune].orderKey = 11;
    descriptors[PitchBendRange].orderKey = 75;
    // Modes differ in latency and CPU load, which a random choice would change along with the
    // sound.
    descriptors[Mode].flags.Set(Descriptor::Randomizable, false);
    // It keeps its index while hidden, so the parameters after it do not move.
    descriptors[KeepPhase].flags.Set(Descriptor::Hidden);
    // A change of these six does without the general update. The others, such as Mode and
    // GrainSize, keep the flag as their Init call left it.
    for (const auto readWhileProcessing :
        {KeepPhase, Sharpness, Tune, PitchBendRange, KeepFormants, FormantShift}) {
        descriptors[readWhileProcessing].flags.Set(Descriptor::UpdatesAll, false);
    }
}
