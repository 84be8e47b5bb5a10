/*
 * Pins down what the positions 0, 0.5 and 1 mean for a choice of parameters, by setting each and
 * comparing the text the plugin shows for it. A changed range, curve, unit, list order or
 * parameter name makes a row fail, and saved automation would then mean something else.
 */
#include "tests/product/ProductTest.h"

class SavedPositions : public ProductTest { };

// Automation, targets and controllers hold positions from 0 to 1, which must mean the same in later versions.
TEST_F(SavedPositions, KeepTheirMeaning)
{
    // The middle text guards the curve, which the two ends cannot show. A band limit is
    // logarithmic: the root of 20 * 20000 is about 632 Hz. A follower attack goes with the square,
    // 0.25 * 1000 = 250 ms, and an envelope attack with the fourth power, 0.0625 * 10000 = 625 ms.
    // The LFO frequency is linear, (0.001 + 1) / 2 = 0.5005 Hz. For lists, the middle shows which
    // entry lies at the half.
    static constexpr struct {
        const char* name;
        const char* first;
        const char* middle;
        const char* last;
    } cases[] = {
        {"Dry/wet", "0.00%", "50.0%", "100.0%"},
        {"Input gain", "-24.00 dB", "0.00 dB", "+24.00 dB"},
        {"Output gain", "-24.00 dB", "0.00 dB", "+24.00 dB"},
        {"Band gain 1", "-24.00 dB", "0.00 dB", "+24.00 dB"},
        {"Band limit 1", "20.0 Hz", "632 Hz", "20.0 kHz"},
        {"Band panorama 1", "100% left", "center", "100% right"},
        {"Band 1 - Sound settings - Dry/wet", "0% wet, 100% dry", "100% wet, 100% dry", "100% wet, 0% dry"},
        {"Band 1 - Sound settings - Mode", "Granular (adaptive)", "Vocoder", "Harmonizer"},
        {"Band 1 - Sound settings - Grain size", "0.50 ms", "63 ms", "1000 ms"},
        {"Band 1 - Sound settings - Strumming", "0 ms", "25 ms", "100 ms"},
        {"Band 1 - Sound settings - Sharpness", "-1.000000", "0.000000", "1.000000"},
        {"Band 1 - Sound settings - Pitch-bend range", "0.000000", "12.000000", "24.000000"},
        {"Band 1 - Global pitch - Octaves", "-3", "0", "+3"},
        {"Band 1 - Global pitch - Semitones", "-12", "0", "+12"},
        {"Band 1 - Global pitch - Cents", "-100.0", "0.0", "+100.0"},
        {"Band 1 - Global pitch - Pitch", "-24.00 semitones", "0.00 semitones", "+24.00 semitones"},
        {"Band 1 - Global pitch - Width", "-12.00 semitones", "0.00 semitones", "+12.00 semitones"},
        {"Band 1 - Global pitch - Formant shift", "-12.00 semitones", "0.00 semitones", "+12.00 semitones"},
        {"LFO 1 - Enabled", "Off", "On", "On"},
        {"LFO 1 - Frequency", "0.0010 Hz", "0.5005 Hz", "1.00 Hz"},
        {"LFO 1 - Length", "128", "1", "1 / 128"},
        {"LFO 1 - Type", "Straight", "Dotted", "Tuplets"},
        {"LFO 1 - Shape - Shape", "Exponencial", "50% More harmonics, 50% Disharmonics", "Mess"},
        {"LFO 1 - Shape - Step sequencer - Value 1", "-100.0%", "0.00%", "100.0%"},
        {"LFO 1 - Shape - Step sequencer - Shape 1", "Default", "Sine saw", "Wobble 4 mirror"},
        {"LFO 1 - Follower - Attack", "0 ms", "250 ms", "1000 ms"},
        {"LFO 1 - Follower - Release", "0 ms", "250 ms", "1000 ms"},
        {"LFO 1 - Follower - Hold", "0 ms", "250 ms", "1000 ms"},
        {"LFO 1 - Follower - RMS length", "0 ms", "2.5 ms", "10 ms"},
        {"LFO 1 - Follower - Threshold", "silence", "-3.01 dB", "0.00 dB"},
        {"LFO 1 - Follower - Bandpass min", "20.0 Hz", "632 Hz", "20.0 kHz"},
        {"LFO 1 - Follower - Bandpass Q", "0.05", "0.67", "10.00"},
        {"LFO 1 - Follower - Level min", "-120.00 dB", "-60.00 dB", "0.00 dB"},
        {"LFO 1 - Envelope - Threshold on", "silence", "-6.02 dB", "0.00 dB"},
        {"LFO 1 - Envelope - RMS length", "0 ms", "25 ms", "100 ms"},
        {"LFO 1 - Envelope - Attack", "0 ms", "625 ms", "10000 ms"},
        {"LFO 1 - Randomizer - Speed", "-1000.0%", "0.00%", "1000.0%"},
        {"LFO 1 - Pitch - Shift octaves", "-10", "0", "+10"},
        {"LFO 1 - Pitch - Shift semitones", "-24", "0", "+24"},
        {"LFO 1 - Pitch - Threshold", "silence", "-6.02 dB", "0.00 dB"},
        {"LFO 1 - Pitch - Max recognized frequency", "20.0 Hz", "632 Hz", "20.0 kHz"},
        {"LFO 1 - Pitch - Stabilization", "0 ms", "500 ms", "1000 ms"},
        {"MultiParameter 1 - Switch time", "0 ms", "30000 ms", "60000 ms"},
    };
    // One plugin serves all rows, so each parameter stays at position 1 while the later rows are
    // checked.
    const auto plugin = MakePlugin();
    for (const auto& [name, first, middle, last] : cases) {
        const int32_t index = plugin->FindParameterIndex(name);
        // An unknown name gives a negative index, which must not reach SetParameter, so the test
        // stops there.
        ASSERT_GE(index, 0) << name;
        for (const auto& [position, text] : {std::pair(0.0, first), {0.5, middle}, {1.0, last}}) {
            plugin->SetParameter(index, position, YParameterChange::Notify);
            // ToStd makes this a comparison of contents rather than of pointers. The match is
            // exact, with signs, decimals and units.
            EXPECT_EQ(ToStd(plugin->GetParameterValueName(index)), text) << name << " at " << position;
        }
    }
}
