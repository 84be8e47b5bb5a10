/*
 * Makes an artificial sung phrase and sends it through the harmonizer, either to take the time or,
 * with --write, to make WAV files. A Player keeps one effect, sets its mode and chord before
 * processing is initialized, and then takes blocks in order. Modulate has an effect of its own,
 * plays shorter blocks and changes a parameter before each. Both benchmarks report how many
 * seconds of sound they make in a second.
 */
#include "effect/YPitchAudioEffectPlugin.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <numbers>

static constexpr int32_t kSampleRate = 44100;
static constexpr int32_t kBlockSize = 512;

using Sound = std::array<std::vector<float>, 2>;

// Five sung notes with vibrato and a breath before each, a little different on either side, then silence.
static Sound MakePhrase()
{
    constexpr double kNotes[] = {220, 261.63, 329.63, 293.66, 220};
    // 26460 samples, or 0.6 s, which the fade-out below relies on. With the half second of silence
    // a side has 154350 samples.
    constexpr int32_t kNoteLength = kSampleRate * 6 / 10;
    constexpr double kTurn = 2 * std::numbers::pi;
    Sound phrase;
    for (size_t side = 0; side < phrase.size(); ++side) {
        std::vector<float>& samples = phrase[side];
        // Other seeds give each side its own breath; in the voice, the second side's partials are
        // shifted by one radian.
        uint32_t noise = static_cast<uint32_t>(side) + 1;
        double phase = 0;
        for (const double pitch : kNotes) {
            for (int32_t i = 0; i < kNoteLength; ++i) {
                const double time = static_cast<double>(i) / kSampleRate;
                // The phase counts turns and runs on from note to note, so a change of pitch makes
                // no jump. The vibrato takes 220 Hz about 1.3 Hz up and down.
                phase += pitch * (1 + 0.006 * std::sin(kTurn * 5.5 * time)) / kSampleRate;
                double voice = 0;
                for (int32_t partial = 1; partial <= 24; ++partial) {
                    const double frequency = partial * pitch;
                    // Two peaks, at 700 and 1200 Hz, over a floor of 0.05 make the vowel. The
                    // third partial of 220 Hz, at 660 Hz, gets about 1.08. The highest partial
                    // lies near 7.9 kHz, well below half the sample rate.
                    const double vowel = std::exp(-std::pow((frequency - 700) / 300, 2))
                        + 0.5 * std::exp(-std::pow((frequency - 1200) / 350, 2)) + 0.05;
                    voice += vowel * std::sin(kTurn * partial * phase + static_cast<double>(side));
                }
                noise = noise * 1664525 + 1013904223;
                // The unsigned noise wraps around and is brought to the range from -1 to 1. It
                // fades to about 5 percent in 90 ms, while the voice comes in.
                const double breath = (noise / 2147483648.0 - 1) * std::exp(-time / 0.03);
                // Rises over 40 ms and falls over the last 80 ms: 0.5 at 0.02 s and again at 0.56
                // s. It can't go below 0, as time stays under 0.6.
                const double level = std::min({1.0, time / 0.04, (0.6 - time) / 0.08});
                samples.push_back(static_cast<float>(0.06 * voice * level + 0.02 * breath));
            }
        }
        samples.resize(samples.size() + kSampleRate / 2);
    }
    return phrase;
}

// The harmonizer on two channels, playing a chord.
class Player {
public:
    Player(int32_t mode, int32_t voiceCount)
    {
        // At most six voices, as the loop doesn't check the index. Three take 24, 28 and 31, a
        // major chord; one alone takes 28.
        constexpr int32_t kChord[] = {24, 28, 31, 36, 19, 12};
        effect.info.descriptors[PitchParameter::Mode].asEnum.value = mode;
        // One voice alone is shifted, or there would be little to do.
        effect.GetHarmony().SetKeys({});
        for (int32_t i = 0; i < voiceCount; ++i) {
            effect.GetHarmony().keys[kChord[voiceCount == 1 ? 1 : i]] = true;
        }
        const double sampleRate = kSampleRate;
        YPluginCallArgs arguments(2, &sampleRate);
        effect.Dispatch(YPluginOpcode::InitProcessing, arguments);
    }

    // Both sounds must have a whole block of 512 samples from their start positions, as nothing is
    // checked here.
    void Process(const Sound& source, size_t start, Sound& target, size_t targetStart)
    {
        const float* const inputs[] = {&source[0][start], &source[1][start]};
        float* const outputs[] = {&target[0][targetStart], &target[1][targetStart]};
        effect.Process(nullptr, inputs, outputs, kBlockSize);
    }

private:
    YPitchAudioEffectPlugin effect;
};

static void PlayChord(benchmark::State& state)
{
    const auto player =
        std::make_unique<Player>(static_cast<int32_t>(state.range(0)), static_cast<int32_t>(state.range(1)));
    // Made once and shared by all runs, since the library calls this function again for each pair
    // of arguments.
    static const Sound phrase = MakePhrase();
    Sound output;
    for (std::vector<float>& samples : output) {
        samples.resize(kBlockSize);
    }
    size_t start = 0;
    for (auto _ : state) {
        player->Process(phrase, start, output, 0);
        start += kBlockSize;
        // Goes back before a block would pass the end: 301 blocks fit, and the last 238 samples,
        // which are silent, aren't played.
        if (start + kBlockSize > phrase[0].size()) {
            start = 0;
        }
    }
    // The library divides this by the time taken. 1000 blocks are 11.6 s of sound, so in half a
    // second they give about 23.
    state.counters["times_real_time"] = benchmark::Counter(
        static_cast<double>(state.iterations()) * kBlockSize / kSampleRate, benchmark::Counter::kIsRate);
}
BENCHMARK(PlayChord)->ArgNames({"mode", "voices"})->ArgsProduct({{0, 1, 2, 3, 4, 5, 6}, {1, 6}});

// A big chord while a parameter moves with each short block, as modulators do it.
static void Modulate(benchmark::State& state, PitchParameter::Index parameter)
{
    constexpr int32_t kShortBlock = 32;
    YPitchAudioEffectPlugin effect;
    effect.info.descriptors[PitchParameter::Mode].asEnum.value = static_cast<int32_t>(state.range(0));
    // Every second key from 0 to 46, 24 in all.
    for (int32_t key = 0; key < 24; ++key) {
        effect.GetHarmony().keys[2 * key] = true;
    }
    const double sampleRate = kSampleRate;
    YPluginCallArgs arguments(2, &sampleRate);
    effect.Dispatch(YPluginOpcode::InitProcessing, arguments);
    // Not const, as the effect writes its output over its input.
    static Sound phrase = MakePhrase();
    float* const channels[] = {phrase[0].data(), phrase[1].data()};
    int32_t step = 0;
    for (auto _ : state) {
        // Swings between 0.04 and 0.06, once in about 628 blocks. The effect is told of the new
        // value before it plays the block.
        effect.info.descriptors[parameter].SetFloat(0.05 + 0.01 * std::sin(++step / 100.0));
        effect.OnParametersChanged();
        effect.Process(nullptr, channels, channels, kShortBlock);
    }
    state.counters["times_real_time"] = benchmark::Counter(
        static_cast<double>(state.iterations()) * kShortBlock / kSampleRate, benchmark::Counter::kIsRate);
}
BENCHMARK_CAPTURE(Modulate, Strumming, PitchParameter::Strumming)->ArgName("mode")->Arg(0)->Arg(1);
BENCHMARK_CAPTURE(Modulate, GrainSize, PitchParameter::GrainSize)->ArgName("mode")->Arg(0)->Arg(1);

// Writes 16-bit stereo behind a header of 44 bytes. Both channels must be equally long, as the
// first one gives the size.
static void WriteWAV(const std::filesystem::path& path, const Sound& sound)
{
    std::ofstream file(path, std::ios::binary);
    // The type of the argument decides how many bytes are written, hence the explicit types below.
    // The bytes go out as they lie in memory, which suits the format on little-endian machines.
    const auto write = [&](auto value) { file.write(reinterpret_cast<const char*>(&value), sizeof(value)); };
    const uint32_t dataSize = static_cast<uint32_t>(sound[0].size() * 4);
    file << "RIFF";
    // The size leaves out the first 8 bytes of the file, so 36 bytes of header remain.
    write(dataSize + 36);
    file << "WAVEfmt ";
    write(uint32_t{16});
    write(uint16_t{1}); // whole numbers
    write(uint16_t{2}); // channels
    write(uint32_t{kSampleRate});
    write(uint32_t{kSampleRate * 4});
    write(uint16_t{4});
    write(uint16_t{16});
    file << "data";
    write(dataSize);
    for (size_t i = 0; i < sound[0].size(); ++i) {
        for (const std::vector<float>& channel : sound) {
            // Clamping comes first, so that 1.2 becomes 32767 and doesn't wrap around to a
            // negative number. 0.5 becomes 16384.
            write(static_cast<int16_t>(std::lround(std::clamp(channel[i], -1.0f, 1.0f) * 32767)));
        }
    }
}

// The phrase itself and what each mode makes of it as a major chord.
static void WritePhrases(const std::filesystem::path& folder)
{
    std::filesystem::create_directories(folder);
    Sound phrase = MakePhrase();
    for (std::vector<float>& samples : phrase) {
        // Rounds up to whole blocks, here from 154350 to 154624 samples, so the loop below plays
        // the end too and never reads past it.
        samples.resize((samples.size() + kBlockSize - 1) / kBlockSize * kBlockSize);
    }
    WriteWAV(folder / "input.wav", phrase);
    for (int32_t mode = 0; mode < 7; ++mode) {
        // A new player for each mode, so no sound of the last one rings on.
        const auto player = std::make_unique<Player>(mode, 3);
        Sound output = phrase;
        for (size_t start = 0; start < phrase[0].size(); start += kBlockSize) {
            player->Process(phrase, start, output, start);
        }
        WriteWAV(folder / ("mode-" + std::to_string(mode) + ".wav"), output);
    }
}

// --write FOLDER writes WAV files to listen to. All else is for the benchmarks.
int main(int argc, char** argv)
{
    // Tested before the library sees the arguments, as it would report --write as unknown.
    if (argc == 3 && std::string_view(argv[1]) == "--write") {
        WritePhrases(argv[2]);
        return 0;
    }
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) {
        return 1;
    }
    benchmark::RunSpecifiedBenchmarks();
    return 0;
}
