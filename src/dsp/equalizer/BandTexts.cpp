/*
 * Turns a band's width, frequency and type into the text that users read, and Q text back into a
 * width. Width and Q are tied by a fourth root and its inverse, so a stored Q brings its width
 * back.
 */
#include "dsp/equalizer/BandTexts.h"

#include "core/text/NumberText.h"
#include "core/text/YFormatter.h"
#include "dsp/spectra/NotePitch.h"
#include "values/ValueText.h"

#include <algorithm>
#include <cmath>

static constexpr double kHighestQ = 20;
static constexpr double kQRange = 19.95;

double WidthToQ(double width) { return kHighestQ - kQRange * std::sqrt(std::sqrt(width)); }

double QToWidth(double q)
{
    // Limited before the fourth power, which loses the sign: a Q of 40 gives a root of about
    // -1.003, and without the limit a width of 1.01 instead of 0.
    const double root = std::clamp((kHighestQ - q) / kQRange, 0.0, 1.0);
    return root * root * root * root;
}

YString FormatBandQ(double width) { return FormatText("{0;.2}", WidthToQ(width)); }

double ParseBandQ(const YString& text) { return QToWidth(StringToDouble(text)); }

YString FormatNoteWithCents(double frequency)
{
    // Lifts notes below 0, because / and % round towards zero: note -1 becomes 1199, which is key
    // 11 in octave 99 - 100 = -1.
    constexpr int32_t kOctavesBelow = 100;
    const double note = FrequencyToNote(frequency) + 12 * kOctavesBelow;
    if (!std::isfinite(note) || RoundHalfUp(note) < 0) {
        return {};
    }
    const auto key = static_cast<int32_t>(RoundHalfUp(note));
    // The last character makes way for the octave counted here: note 57.2 becomes 1257.2, so key
    // 1257, octave 104 - 100 = 4 and +20 cents.
    const YString inOctaveZero = FormatMIDINote(key % 12);
    return FormatText("{0}{1} ({2+} cents)", inOctaveZero.SubString(0, inOctaveZero.GetLength() - 1),
        key / 12 - kOctavesBelow, static_cast<int32_t>(RoundHalfUp((note - key) * 100)));
}

YString GetFilterTypeLabel(YAudioFilters::FilterType type, int32_t sectionCount, const YString& separator)
{
    // Indexed by the number of the type, so the order must follow the enum.
    static constexpr struct {
        const char* name;
        int32_t slope; // dB per octave and section; 0 for types without a slope
    } labels[] = {
        {"Peak", 0},
        {"Low-shelf", 0},
        {"High-shelf", 0},
        {"Low-pass", 12},
        {"High-pass", 12},
        {"Low-pass", 6},
        {"High-pass", 6},
        {"Band-pass", 0},
        {"Notch", 0},
        {"All-pass", 12},
        {"All-pass", 6},
    };
    const auto& [name, slope] = labels[static_cast<int32_t>(type)];
    return slope == 0 ? name : FormatText("{0}{2}({1} dB/oct)", name, slope * sectionCount, separator);
}
