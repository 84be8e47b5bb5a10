/*
 * Plays one instance of a plug-in on an audio thread while the caller's thread changes its
 * parameters, states and editor. Play waits for the last moment, starts the plug-in in a new
 * format and launches PlayMoment, which sends random blocks through PlayBlock and checks each
 * result. The future `moment` ties the two threads together: it carries failures of the sound to
 * Finish, and as Play calls Finish first, there are never two moments at once on the song's
 * position and tempo.
 */
#include "host/StressedPlugin.h"

#include "host/DamagedState.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

// All gains and voices together may reach 100 dB above the input. What runs away soon passes this.
constexpr float kLoudest = 1e6f;

using Channels = std::vector<std::vector<float>>;

void FillInput(Dice& dice, std::vector<float>& samples)
{
    // 1e-40 is below the smallest normal float, about 1.2e-38, so the plug-in also meets denormal
    // numbers.
    const auto level = dice.Pick({0.0f, 1e-40f, 0.001f, 0.5f, 1.0f});
    const bool isNoise = dice.HasLuck(0.5);
    const double step = dice.Fraction();
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = level
            * static_cast<float>(isNoise ? dice.Fraction() * 2 - 1 : std::sin(step * static_cast<double>(i)));
}

std::vector<float*> PointAt(Channels& channels)
{
    std::vector<float*> pointers;
    for (std::vector<float>& channel : channels)
        pointers.push_back(channel.data());
    return pointers;
}

void CheckOutput(const Channels& channels)
{
    for (const std::vector<float>& samples : channels) {
        for (const float sample : samples) {
            // Written as a negation because each comparison with NaN is false: `abs > kLoudest`
            // would let NaN pass.
            if (!(std::abs(sample) <= kLoudest))
                throw std::runtime_error("The plug-in played a sample of " + std::to_string(sample) + ".");
        }
    }
}

MidiEvent MakeMidi(Dice& dice, int frameCount)
{
    const int kind = dice.HasLuck(0.6) ? dice.Roll(8, 9) : dice.Roll(8, 15); // mostly notes
    // The kind fills the upper four bits of the status byte and the channel the lower ones: kind 9
    // and channel 3 give 147, or 0x93, a note on. Data bytes end at 127, as MIDI has it.
    return {dice.Roll(0, frameCount - 1),
        {static_cast<uint8_t>(kind * 16 + dice.Roll(0, 15)), static_cast<uint8_t>(dice.Roll(0, 127)),
            static_cast<uint8_t>(dice.Roll(0, 127))}};
}

} // namespace

StressedPlugin::StressedPlugin(const std::filesystem::path& library, PluginInterface interface)
    : plugin(HostedPlugin::Open(library, interface))
    , parameterCount(static_cast<int>(plugin->GetParameters().size()))
{
}

void StressedPlugin::Play(Dice& dice)
{
    // Start must not meet a Process that still runs. This also throws what went wrong in the last
    // moment.
    Finish();
    // Braces draw their values from left to right, so a seed gives the same format each time.
    Format format{dice.Pick({8000.0, 22050.0, 44100.0, 48000.0, 96000.0, 192000.0}),
        dice.HasLuck(0.5) ? dice.Pick({32, 64, 256, 512, 1024}) : dice.Roll(1, 8192),
        dice.Pick({1, 2, 2, 2, 8})};
    Start(format);
    // The thread gets dice of its own. With shared ones, the draws of both threads would depend on
    // their timing, and a seed would not repeat them. The format is copied after Start, which may
    // have changed the channel count.
    moment = std::async(
        std::launch::async, [this, format, ownDice = dice.MakeDice()] { PlayMoment(ownDice, format); });
}

void StressedPlugin::Start(Format& format)
{
    try {
        plugin->Start(format.sampleRate, format.maxFrames, format.channelCount);
    } catch (const std::runtime_error&) {
        format.channelCount = 2; // it need not play others
        plugin->Start(format.sampleRate, format.maxFrames, format.channelCount);
    }
}

void StressedPlugin::Finish()
{
    // get leaves the future without a state, so a second Finish does nothing.
    if (moment.valid())
        moment.get();
}

void StressedPlugin::PlayMoment(Dice dice, const Format& format)
{
    const bool hasSteadyBlocks = dice.HasLuck(0.5);
    plugin->isOffline = dice.HasLuck(0.2);
    // Whoever reads beyond the few samples of a sound that has just begun finds no numbers there.
    for (int count = dice.HasLuck(0.5) ? dice.Roll(1, 10) : 0; count > 0; --count)
        PlayBlock(dice, 1, format.channelCount);
    // The last block may go past the count: with 100 frames left and steady blocks of 512, a whole
    // block is played and the loop ends at -412.
    for (int frames = dice.Roll(1, 16384); frames > 0;) {
        const int frameCount = hasSteadyBlocks ? format.maxFrames : dice.Roll(1, format.maxFrames);
        PlayBlock(dice, frameCount, format.channelCount);
        frames -= frameCount;
    }
}

void StressedPlugin::PlayBlock(Dice& dice, int frameCount, int channelCount)
{
    // Memory of its own for each block, so that tools which watch it notice any step beyond its end. What the
    // plug-in leaves out of the outputs stays no number.
    Channels inputs(channelCount, std::vector<float>(frameCount));
    Channels outputs(channelCount, std::vector<float>(frameCount, std::numeric_limits<float>::quiet_NaN()));
    for (std::vector<float>& input : inputs)
        FillInput(dice, input);
    const bool isInPlace = dice.HasLuck(0.5);
    if (isInPlace)
        outputs = std::move(inputs);
    // After the move `inputs` is empty, so in place both lists point into `outputs`. These then
    // hold the input instead of NaN.
    std::vector<float*> inputPointers = PointAt(isInPlace ? outputs : inputs),
                        outputPointers = PointAt(outputs);
    if (dice.HasLuck(0.1))
        inputPointers[dice.Roll(0, channelCount - 1)] = nullptr;

    std::vector<ParameterChange> changes;
    // A block of one frame may change as many parameters as there are, others up to 20. Without
    // parameters the count stays 0, and no place is drawn from an empty range.
    const int mostChanges = parameterCount == 0 ? 0 : frameCount == 1 ? parameterCount : 20;
    for (int count = dice.HasLuck(0.3) ? dice.Roll(0, mostChanges) : 0; count > 0; --count)
        changes.push_back({dice.Roll(0, parameterCount - 1), dice.Pick({0.0, 1.0, dice.Fraction()})});
    std::vector<MidiEvent> midi;
    for (int count = dice.HasLuck(0.3) ? dice.Roll(1, 10) : 0; count > 0; --count)
        midi.push_back(MakeMidi(dice, frameCount));
    std::sort(midi.begin(), midi.end(), [](const auto& a, const auto& b) { return a.frame < b.frame; });

    if (dice.HasLuck(0.05)) {
        songPosition = dice.Roll(-100'000, 100'000'000); // songs may have a count-in
        tempo = dice.Pick({120.0, 1.0, 999.0, 20 + dice.Fraction() * 280});
        isPlaying = dice.HasLuck(0.8);
    }
    plugin->Process({frameCount, dice.HasLuck(0.05) ? nullptr : inputPointers.data(), outputPointers.data(),
        songPosition, changes, midi, tempo, isPlaying});
    // The position stands still while the song is stopped: after 64 frames at 1000 it is 1064 when
    // playing, and still 1000 when not.
    songPosition += isPlaying ? frameCount : 0;
    CheckOutput(outputs);
}

void StressedPlugin::Change(Dice& dice, std::vector<std::vector<char>>& states)
{
    // Rolls of 2 and 3 load a state if there is one. Otherwise they fall through to SetParameter,
    // as 6 to 9 do.
    const int kind = dice.Roll(0, 9);
    if (kind == 0)
        plugin->GetParameters();
    else if (kind == 1)
        states.push_back(plugin->SaveState());
    else if (kind <= 3 && !states.empty())
        LoadState(dice, states[dice.Roll(0, static_cast<int>(states.size()) - 1)]);
    else if (kind == 4)
        Play(dice);
    else if (kind == 5)
        plugin->LoadState(MoveSwitches(dice, plugin->SaveState()));
    else if (parameterCount > 0)
        plugin->SetParameter({dice.Roll(0, parameterCount - 1), dice.Fraction()});
}

void StressedPlugin::UseEditor(Dice& dice)
{
    constexpr int kLastVirtualKey = 23, kTab = 2, kEnter = 4;
    // The window stays open between calls, so sound and changes go on under an open editor until a
    // later call closes it.
    if (!window)
        window.emplace(*plugin);

    for (int step = dice.Roll(1, 12); step > 0; --step) {
        // Rolls of 8 and 9 send nothing and just let the window run.
        const int kind = dice.Roll(0, 9);
        if (kind == 0)
            window->SetSize({dice.Roll(1, 1200), dice.Roll(1, 800)});
        else if (kind <= 3)
            window->SendClick(dice.Roll(0, window->GetSize().width), dice.Roll(0, window->GetSize().height));
        else if (kind <= 6)
            plugin->SendKey(0, dice.Pick({kTab, kEnter, kEnter, dice.Roll(0, kLastVirtualKey)}));
        else if (kind == 7)
            plugin->SendKey(static_cast<char16_t>(dice.Roll(' ', 'z')), 0);
        window->Run(std::chrono::milliseconds(dice.Pick({0, 0, 2, 20})));
    }
    if (dice.HasLuck(0.2)) {
        if (dice.HasLuck(0.2))
            window->DestroyWindow();
        window.reset();
    }
}

void StressedPlugin::LoadState(Dice& dice, const std::vector<char>& state)
{
    if (dice.HasLuck(0.5)) {
        // An intact state has to load: what is thrown here goes on to the caller and fails the
        // round.
        plugin->LoadState(state);
        return;
    }
    try {
        plugin->LoadState(DamageState(dice, state));
    } catch (const std::runtime_error&) {
        // It may refuse what is damaged.
    }
}
