#include "effect/PitchParameters.h"

#include "core/text/NumberText.h"
#include "core/text/YFormatter.h"
#include "effect/YDryWet.h"
#include "plugin/parameters/ParameterTexts.h"
#include "plugin/parameters/YParameterDescriptor.h"
#include "values/ValueText.h"

#include <cmath>

using Descriptor = YParameterDescriptor;

static const char* const kModeNames[] = {"Granular (adaptive)", "Granular", "Vocoder (low latency)",
    "Vocoder", "Vocoder (high quality)", "Harmonizer (low latency)", "Harmonizer"};

// ---- Help

static constexpr const char* kSoundSettingsHelp =
    "<name>Sound settings panel</name> contains properties of the algorithms used for pitch shifting and "
    "harmonization. They affect CPU consumption and sound quality.";
static constexpr const char* kDryWetHelp =
    "<name>Dry/wet</name> defines amount of the dry & wet signals. Note that if you don't apply any global "
    "pitch shifting and leave C0 key enabled, than the C0 will basically contain the dry signal.";
static constexpr const char* kModeHelp =
    "<name>Mode</name> defines pitch shifting algorithm. <value>Granular mode</value> is suitable for "
    "single-voice audio sources, such as a guitar solo track. It also provides strumming feature. On the "
    "other hand it exhibits several audio artifacts, especially for polyphonic audio.<p><value>Adaptive "
    "granular</value> mode detecs pitch of the audio varying the grain size to eliminate several artifacts, "
    "however it also exhibits another set of problems. One particular advantage is, that you can set very "
    "small grain size, which serves here as size of the largest grain, which results in a very low "
    "latency.<p><value>Vocoder mode</value> can process polyphonic sources, but takes more CPU, has worse "
    "transient response and generally produces different artifacts than grains. Yet the vocoder mode is the "
    "most universal and usually provides better audio quality.<p><value>Vocoder (low latency)</value> "
    "provides lower CPU compsumtion and lower latency, therefore it may be useful for realtime production, "
    "especially for rhythmical audio sources. However the audio quality of this mode is significantly worse "
    "than in other modes.<p><value>Vocoder (high quality)</value> on the hand provides higher audio quality "
    "at the expense of higher CPU consumption.<p><value>Harmonizer</value> mode is a special vocoder mode, "
    "which automatically detects pitch of the audio and synthesizes other voices exactly at notes set using "
    "the MIDI keyboard as opposed to normal vocoder modes, which synthesizes other voices only by "
    "transposing the audio by a fixed amount. Harmonizing mode is especially useful to generate additional "
    "voices by playing them via MIDI input. This mode is generally useless on polyphonic audio or audio "
    "without pitch, e.g drums. Low-latency version is also available. <p>Generally for vocals and "
    "polyphonic audio vocoder method is suitable. For single-voice audio such as guitar solos granular "
    "(possibly adaptive) mode works usually well and has lower latency.";
static constexpr const char* kGrainSizeHelp =
    "<name>Grain size</name> defines size of the grain used to granularize the audio signal in order to do "
    "pitch shifting. Shorter time provides better response to transients, but worse frequency response and "
    "vice versa.";
static constexpr const char* kStrummingHelp =
    "<name>Strumming</name> defines delay for each voice, which results in guitar-like strumming effect.";
static constexpr const char* kKeepPhaseHelp =
    "<name>Keep phase</name> makes the phase vocoder try to improve phase coherence between channels. "
    "Stereophonic audio signals make the vocoder loose phase stability creating a very wide stereo image, "
    "which may not be desirable. Keep phase and the <reference>reset phases button</reference> improves the "
    "phase stability. For monophonic sources this doesn't have any effect unless you have previously "
    "plugged in a stereo source. It is set to 100% by default, but for certain audio material such as drum "
    "loops it may be desirable to lower it.";
static constexpr const char* kSharpnessHelp =
    "<name>Sharpness</name> lets the phase vocoder increase or decrease differences between dominant and "
    "subtle frequencies. It can be used to improve naturality, but mostly it serves for creative purposes.";
static constexpr const char* kTuneHelp =
    "<name>Tune</name> makes the harmonizer notes either exactly at generated notes (100%), perfectly in "
    "tune with equal temperament, or out of tune the same way the original voice is (0%).";
static constexpr const char* kPitchBendRangeHelp =
    "<name>Pitch-bend range</name> controls the range in semitones you can use MIDI pitch-bend to control "
    "the global pitch shift to.";
static constexpr const char* kGlobalPitchHelp =
    "<name>Global pitch panel</name> lets you shift the entire harmony upwards or downwards. If the harmony "
    "is left on the middle C, thus no harmony at all, then this panel simply lets you shift pitch of the "
    "audio.";
static constexpr const char* kOctavesHelp = "<name>Octaves</name> defines global pitch change in octaves.";
static constexpr const char* kSemitonesHelp =
    "<name>Semitones</name> defines global pitch change in semitones.";
static constexpr const char* kCentsHelp =
    "<name>Cents</name> defines global pitch change in cents of a semitone.";
static constexpr const char* kPitchHelp =
    "<name>Pitch</name> defines global pitch change, not limited to any units. It can be manipulated using "
    "MIDI pitch-bend controller.";
static constexpr const char* kWidthHelp =
    "<name>Width</name> defines pitch difference between channels. This can generally be used to perform "
    "some kind of stereo expansion or make the track sound like it has been recorded twice and panned hard "
    "left and hard right.";
static constexpr const char* kKeepFormantsHelp =
    "<name>Keep formants</name> makes the vocoder algorithm try to smaller the altering of the spectral "
    "envelope. Most natural instruments including human voice does not change complete spectrum when "
    "changing pitch. However pitch shifting algorith does that since it does not follow the complex "
    "physical laws, which results in the typical mickey-mouse effect etc. Keeping formats tries to "
    "approximate these physical laws.";
static constexpr const char* kFormantShiftHelp =
    "<name>Formant shift</name> lets you manually alter the formant information, which generally results in "
    "no pitch shifting, but creating the mickey-mouse effect for example.";

// "100% wet, 50% dry". A lone number is the value itself, in percent.
static double ReadDryWet(const YString& text)
{
    const int comma = text.Find(u',');
    const YString second = comma < 0 ? text : text.SubString(comma + 1, text.GetLength() - comma - 1);
    const double dry = second.FindNoCase("dry") < 0 ? 1 : kPercentsUnit.read(second);
    return dry < 1 ? 2 - dry : kPercentsUnit.read(text);
}

static YString FormatDryWet(Descriptor& descriptor, const YString& text)
{
    if (!text.IsEmpty()) {
        const double value = ReadDryWet(text);
        if (!std::isnan(value)) {
            descriptor.asFloat.value = descriptor.asFloat.Limit(value);
        }
        return {};
    }
    const YDryWet gains(descriptor.asFloat.value);
    const auto inPercent = [](double gain) { return static_cast<int32_t>(RoundHalfUp(gain * 100)); };
    return FormatText("{0}% wet, {1}% dry", inPercent(gains.wet), inPercent(gains.dry));
}

void DescribePitchParameters(Descriptor (&descriptors)[PitchParameter::Count])
{
    using enum PitchParameter::Index;
    const auto setGroup = [&](int32_t index, const YString& name, const YString& help, bool startsContainer) {
        descriptors[index].InitGroup(name, help, startsContainer);
        descriptors[index].columns[2] = 1;
    };
    const char* const semitones = "{+0.02} semitones";

    setGroup(SoundSettings, "Sound settings", kSoundSettingsHelp, false);
    descriptors[DryWet].InitFloat("Dry/wet", "DryWet", kDryWetHelp, 0, 2, 2, {}, FormatDryWet);
    descriptors[Mode].InitEnum("Mode", "Mode", kModeHelp, kModeNames, std::size(kModeNames), 3);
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

    descriptors[GrainSize].asFloat.curve = Descriptor::Curve::FourthPower;
    descriptors[Strumming].asFloat.curve = Descriptor::Curve::Square;
    descriptors[Tune].orderKey = 11;
    descriptors[PitchBendRange].orderKey = 75;
    descriptors[Mode].flags.Set(Descriptor::Randomizable, false);
    descriptors[KeepPhase].flags.Set(Descriptor::Hidden);
    for (const auto readWhileProcessing :
        {KeepPhase, Sharpness, Tune, PitchBendRange, KeepFormants, FormantShift}) {
        descriptors[readWhileProcessing].flags.Set(Descriptor::UpdatesAll, false);
    }
}
