/*
 * Feeds a plug-in block by block with a sound file or silence, and with the notes and parameter
 * changes that fall due. The constructor's order matters: the input brings the sample rate and
 * channel count, which turn seconds into frames, size the buffers and shape the output file. Play
 * and Repeat then go the same way for each block: they read into the interleaved buffer,
 * ProcessBlock replaces it with the plug-in's sound, and WriteOutput stores a part of it.
 */
#include "host/Player.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <thread>

namespace {

int FindParameter(const std::vector<HostedParameter>& parameters, const std::string& nameOrNumber)
{
    // The first place that fits by name or number wins. With the names "Mix" and "0", a wish for
    // "0" gives the first parameter, by its number.
    for (size_t i = 0; i < parameters.size(); ++i) {
        if (parameters[i].name == nameOrNumber || std::to_string(i) == nameOrNumber)
            return static_cast<int>(i);
    }
    throw std::runtime_error("The plug-in has no parameter \"" + nameOrNumber + "\".");
}

} // namespace

Player::Player(HostedPlugin& plugin, const HostOptions& options)
    : plugin(plugin)
    , blockSizes(options.blockSizes)
{
    OpenInput(options);
    PlaceNotes(options.notes);
    PlaceChanges(options.settings);
    StartPlugin();
    OpenOutput(options);
}

void Player::Play()
{
    plugin.isOffline = true;
    const int64_t latency = std::max(plugin.GetLatency(), 0);
    // The plug-in's sound comes late by its latency, so that many more frames are played and as
    // many dropped at the front. Without an input there is nothing to play.
    const int64_t end = input ? input.frames() + latency : 0;
    size_t block = 0;
    for (int64_t position = 0; position < end;) {
        const auto frameCount =
            static_cast<int>(std::min<int64_t>(blockSizes[block++ % blockSizes.size()], end - position));
        const auto read = input.readf(interleaved.data(), frameCount);
        // Clears what the last block left behind. Past the end of the input this is the silence
        // that pushes the last sound out of the plug-in.
        std::fill(interleaved.begin() + read * channelCount, interleaved.end(), 0.0f);

        ProcessBlock(position, frameCount);

        // With a latency of 100 and blocks of 64, the first block is dropped whole, the second
        // loses 36 frames and keeps 28, and the later ones are kept whole.
        WriteOutput(std::clamp<int64_t>(latency - position, 0, frameCount), frameCount);
        position += frameCount;
        percentPlayed = static_cast<int>(position * 100 / end);
    }
}

void Player::Repeat(const std::stop_token& stop)
{
    const auto start = std::chrono::steady_clock::now();
    int64_t played = 0, position = 0;
    for (size_t block = 0; !stop.stop_requested(); ++block) {
        const int frameCount = blockSizes[block % blockSizes.size()];
        const auto read = input ? input.readf(interleaved.data(), frameCount) : 0;
        std::fill(interleaved.begin() + read * channelCount, interleaved.end(), 0.0f);
        ProcessBlock(position, frameCount);
        WriteOutput(0, frameCount);

        position += frameCount;
        // A short read marks the end of the input, and the rest of this block was silence. The
        // notes stay in their map, so they sound again on the next pass.
        if (input && read < frameCount) {
            input.seek(0, SEEK_SET);
            position = 0;
            changes.clear(); // they would undo what the user has set meanwhile
        }
        played += frameCount;
        // Reckoned from the start and not from the last block, so that small delays do not add up.
        // This is why `played` runs on when `position` goes back to 0.
        std::this_thread::sleep_until(start + std::chrono::duration<double>(1.0 * played / sampleRate));
    }
}

void Player::OpenInput(const HostOptions& options)
{
    if (!options.input.empty()) {
        input = SndfileHandle(options.input.c_str());
        if (input.error())
            throw std::runtime_error(
                "The file " + options.input.string() + " can't be played: " + input.strError());
        channelCount = input.channels();
        sampleRate = input.samplerate();
    }
    // The input is not resampled: another rate than the file's changes its speed and pitch.
    if (options.sampleRate > 0)
        sampleRate = options.sampleRate;
}

void Player::OpenOutput(const HostOptions& options)
{
    if (options.output.empty())
        return;
    std::error_code noSuchFile;
    // Comes before the output is opened, which would empty the file. An output that does not exist
    // yet sets the error code and counts as different.
    if (std::filesystem::equivalent(options.input, options.output, noSuchFile))
        throw std::runtime_error("The output would overwrite the input.");
    output = SndfileHandle(
        options.output.c_str(), SFM_WRITE, SF_FORMAT_WAV | SF_FORMAT_FLOAT, channelCount, sampleRate);
    if (output.error())
        throw std::runtime_error(
            "The file " + options.output.string() + " can't be written: " + output.strError());
    output.command(SFC_SET_ADD_PEAK_CHUNK, nullptr, SF_FALSE); // it bears the time: equal runs would differ
}

void Player::PlaceNotes(const std::vector<HostOptions::Note>& wanted)
{
    for (const HostOptions::Note& note : wanted) {
        const int64_t start = std::llround(note.start * sampleRate);
        // At least one frame, or a very short note would end where it starts. At 44100 Hz, a note
        // at 0.5 s for 0.25 s runs from frame 22050 to 33075.
        const int64_t end = start + std::max<int64_t>(std::llround(note.length * sampleRate), 1);
        notes.insert({start, MidiEvent::MakeNote(note.key, note.velocity)});
        // Before a note that starts here, which would end at once otherwise.
        notes.insert(notes.lower_bound(end), {end, MidiEvent::MakeNote(note.key, 0)});
    }
}

void Player::PlaceChanges(const std::vector<HostOptions::Setting>& settings)
{
    const std::vector<HostedParameter> parameters = plugin.GetParameters();
    for (const HostOptions::Setting& setting : settings)
        changes.insert({std::llround(setting.start * sampleRate),
            {FindParameter(parameters, setting.parameter), setting.value}});
}

void Player::StartPlugin()
{
    const int maxFrames = *std::max_element(blockSizes.begin(), blockSizes.end());
    interleaved.resize(static_cast<size_t>(maxFrames) * channelCount);
    samples.resize(interleaved.size());
    // The pointers lead into `samples`, which must keep its size from here on. With 2 channels and
    // 512 frames, the second channel starts at 512.
    for (int i = 0; i < channelCount; ++i)
        channels.push_back(samples.data() + static_cast<size_t>(i) * maxFrames);

    // The first values come ahead of the song, with a silent frame: the latency may follow from them.
    std::vector<ParameterChange> firstChanges;
    for (auto change = changes.begin(); change != changes.upper_bound(0); ++change)
        firstChanges.push_back(change->second);
    plugin.Start(sampleRate, maxFrames, channelCount);
    plugin.Process({1, channels.data(), channels.data(), 0, firstChanges, {}});
    plugin.Start(sampleRate, maxFrames, channelCount);
}

void Player::ProcessBlock(int64_t position, int frameCount)
{
    std::vector<ParameterChange> dueChanges;
    std::vector<MidiEvent> dueNotes;
    const int64_t end = position + frameCount;
    // The end is left out, as it belongs to the next block; so nothing on a border is sent twice.
    for (auto change = changes.lower_bound(position); change != changes.lower_bound(end); ++change)
        dueChanges.push_back(change->second);
    for (auto note = notes.lower_bound(position); note != notes.lower_bound(end); ++note) {
        dueNotes.push_back(note->second);
        // Changes the copy and not the map. In a block that starts at 512, a note at 600 gets
        // frame 88.
        dueNotes.back().frame = static_cast<int>(note->first - position);
    }

    for (int channel = 0; channel < channelCount; ++channel) {
        for (int frame = 0; frame < frameCount; ++frame)
            channels[channel][frame] = interleaved[frame * channelCount + channel];
    }
    plugin.Process({frameCount, channels.data(), channels.data(), position, dueChanges, dueNotes});
    for (int channel = 0; channel < channelCount; ++channel) {
        for (int frame = 0; frame < frameCount; ++frame)
            interleaved[frame * channelCount + channel] = channels[channel][frame];
    }
}

void Player::WriteOutput(int64_t firstFrame, int64_t endFrame)
{
    const int64_t count = endFrame - firstFrame;
    if (output && output.writef(interleaved.data() + firstFrame * channelCount, count) != count)
        throw std::runtime_error(std::string("The output can't be written: ") + output.strError());
}
