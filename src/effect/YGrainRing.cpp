/*
 * Records the input in one straight buffer per channel and lets each voice read its last `length`
 * samples through two heads, half a grain apart, that fade into each other. SetLength comes before
 * Record, and Record before the Read calls for the same samples, since Read starts from the grain
 * as it was when the run began. All voices share the recording and the list of pieces, while
 * positions and fades belong to each voice and channel. As long as the grain spans several pieces,
 * reading goes by time in grains instead of by samples.
 */
#include "effect/YGrainRing.h"

#include "dsp/VectorRoutines.h"
#include "effect/Fades.h"

#include <cmath>

void YGrainRing::Reset(int32_t newChannelCount, int32_t newFadeLength)
{
    channelCount = newChannelCount;
    fadeLength = newFadeLength;
    ForgetSound();
}

// Length 0 marks that there is no sound, upon which the next SetLength starts over with silence.
void YGrainRing::ForgetSound() { length = 0; }

void YGrainRing::SetLength(int32_t newLength)
{
    if (newLength == length) {
        return;
    }
    Reserve(newLength);
    for (Channel& channel : GetChannels()) {
        if (channel.recording.GetCount() < GetRecordingSize(newLength)) {
            channel.recording.SetCount(GetRecordingSize(newLength));
        }
    }
    // Begins with a whole grain of silence, from time 0 to 1, so that voices can read at once.
    if (length == 0) {
        pieces.assign(1, {0, 0, newLength});
        oldestPiece = 0;
        oldest = run = 0;
        end = newLength;
        now = 1;
        for (Channel& channel : GetChannels()) {
            std::fill_n(channel.recording.begin(), newLength, 0.0f);
        }
    } else {
        // The last run still has to be counted in grains of the old length, so this comes before
        // `length` changes.
        FinishRun();
        if (pieces.back().first == end) { // nothing came since the last change
            pieces.pop_back();
        }
        // What came before keeps its old length in its own piece. After a change from 1000 to 500,
        // the 1000 old samples still fill one grain of time, while each new one takes 1/500.
        pieces.push_back({now, end, newLength});
        // Each voice goes on at the sound that it has reached.
        for (Channel& channel : GetChannels()) {
            for (Voice& voice : channel.voices) {
                // Position 300 of 1000 becomes 600 of 2000. The cap keeps it below the length.
                for (double* const position : {&voice.position, &voice.positionBefore}) {
                    *position = std::min(*position * newLength / length, newLength - 0.5);
                }
            }
        }
    }
    length = newLength;
}

void YGrainRing::Reserve(int32_t longestLength)
{
    constexpr int32_t kShortestPiece = 32; // usually

    const int32_t size = GetRecordingSize(longestLength);
    for (Channel& channel : GetChannels()) {
        channel.recording.Reserve(size);
    }
    // A length that changes with every run adds a piece each time. With runs below 32 samples the
    // list may still have to grow.
    pieces.reserve(static_cast<size_t>(CapacityFor(size) / kShortestPiece));
}

// Makes the last run part of the grain. `oldestPiece` has to be found before `oldest`, because
// IsStretched depends on it. For a piece that starts at 0.5 with sample 200 and has the length
// 1000, a grain from 0.75 on starts at 200 + 250 = 450.
void YGrainRing::FinishRun()
{
    end += run;
    now += static_cast<double>(run) / length;
    run = 0;
    oldestPiece = FindPiece(now - 1);
    const Piece& piece = pieces[oldestPiece];
    oldest = IsStretched() ? piece.first + static_cast<int32_t>((now - 1 - piece.start) * piece.length)
                           : end - length;
}

// The last one that starts no later, or the oldest.
size_t YGrainRing::FindPiece(double time) const
{
    // The search begins after the oldest piece, so a time that rounding puts before its start
    // still yields that piece. It needs starts in rising order.
    const auto first = pieces.begin() + static_cast<ptrdiff_t>(oldestPiece);
    const auto later = std::upper_bound(first + 1, pieces.end(), time,
        [](double wanted, const Piece& piece) { return wanted < piece.start; });
    return static_cast<size_t>(later - 1 - pieces.begin());
}

// Needs a finished run, since samples from `end` on are not copied.
void YGrainRing::MoveToFront()
{
    for (Channel& channel : GetChannels()) {
        float* const samples = channel.recording.begin();
        std::copy(samples + oldest, samples + end, samples);
    }
    pieces.erase(pieces.begin(), pieces.begin() + static_cast<ptrdiff_t>(oldestPiece));
    oldestPiece = 0;
    const double start = now - 1; // is 0 from now on, which keeps times exact
    // A piece that has lost its beginning gets values below 0. With the start -0.25, the first
    // sample -250 and the length 1000, time 0 still leads to sample 0.
    for (Piece& piece : pieces) {
        piece.start -= start;
        piece.first -= oldest;
    }
    now = 1;
    end -= oldest;
    oldest = 0;
}

int32_t YGrainRing::Record(const float* const* inputs, int32_t count)
{
    FinishRun();
    // The caller learns from the result how much was taken, and has to pass the rest again.
    count = std::min(count, kLongestRun);
    // Moves only when more samples are done with than are kept. That bounds the buffer at about
    // two grains and a run, and keeps copying rare.
    if (oldest > end - oldest) {
        MoveToFront();
    }
    for (int32_t c = 0; c < channelCount; ++c) {
        float* const target = &channels[c].recording[end];
        std::copy_n(inputs[c], count, target);
        std::fill_n(target + count, kMargin, 0.0f);
        AddConstantSSE(target, count, 1e-15f); // keeps denormal numbers out of what follows
    }
    // `end` stays at the start of the run until the next FinishRun, as Read moves through the run
    // by itself.
    run = count;
    return count;
}

// At position 0 the first head is silent and the second one is heard alone. A fade still under way
// is dropped.
void YGrainRing::StartVoice(int32_t key)
{
    for (Channel& channel : GetChannels()) {
        channel.voices[key] = {};
    }
}

void YGrainRing::Read(int32_t channelIndex, int32_t key, double ratio, float* target, int32_t count)
{
    Channel& channel = channels[channelIndex];
    Voice& voice = channel.voices[key];
    // At ratio 1 the position stands still, so a mix of both heads would last. A fade that is
    // already running ends first.
    if (ratio == 1 && voice.position != 0 && voice.fadeLeft == 0) {
        // To where only the second head is heard: two copies would cancel parts of the sound.
        voice.positionBefore = std::exchange(voice.position, 0);
        voice.fadeLeft = fadeLength;
    }
    ReadGrain(channel, voice.position, ratio, target, count);
    if (voice.fadeLeft > 0) {
        // Holds one run, so `count` must not exceed what Record takes at once.
        float before[kLongestRun];
        const int32_t fading = std::min(voice.fadeLeft, count);
        ReadGrain(channel, voice.positionBefore, ratio, before, fading);
        FadeOver(target, before, fading, voice.fadeLeft, fadeLength);
        voice.fadeLeft -= fading;
    }
}

void YGrainRing::ReadGrain(
    const Channel& channel, double& position, double ratio, float* target, int32_t count) const
{
    const double drift = ratio - 1; // the recording itself moves on by one sample each time
    const int32_t half = length / 2;
    for (int32_t done = 0; done < count;) {
        // The first head is silent at both ends of the recording, where the second one is in its middle.
        const bool isRising = position < half;
        // Stops at the middle and at the ends, because the fade turns there.
        const int32_t steps = isRising ? CountSteps(position, drift, 0, half, count - done)
                                       : CountSteps(position, drift, half, length, count - done);
        // With the length 1000, position 250 gives both heads half the gain, the second one
        // reading at 750. At 750 it is 2 - 1.5 = 0.5 again, with the second one at 250.
        const double fade = position / half;
        const float* const grain = channel.recording.begin() + oldest + done;
        const Heads heads{.first = grain,
            .second = grain,
            .position = position,
            .distance = isRising ? half : -half,
            .speed = ratio,
            .fade = isRising ? fade : 2 - fade,
            .fadeStep = (isRising ? drift : -drift) / half};
        if (IsStretched()) {
            ReadStretched(channel.recording.begin(), heads, done, target + done, steps);
        } else {
            ReadHeads(heads, target + done, steps);
        }
        position += steps * drift;
        if (position < 0 || position >= length) {
            // Below ratio 1 the position falls: -0.3 becomes 999.7 for the length 1000. The jump
            // is not heard, as the first head is silent there and the second stays near the
            // middle.
            position -= std::floor(position / length) * length;
            if (position >= length) {
                position = 0; // rounded up
            }
        }
        done += steps;
    }
}

// The two places may lie in different pieces.
void YGrainRing::ReadStretched(
    const float* recording, const Heads& heads, int32_t done, float* target, int32_t count) const
{
    // The grain moves on by 1 / length with each sample done, just as its start does in ReadGrain.
    const double time = now - 1 + (done + heads.position) / length;
    const double speed = heads.speed / length;
    float first[kLongestRun];
    ReadPlaces(recording, time, speed, first, count);
    ReadPlaces(recording, time + static_cast<double>(heads.distance) / length, speed, target, count);
    for (int32_t i = 0; i < count; ++i) {
        const float fade = static_cast<float>(heads.fade + i * heads.fadeStep);
        target[i] += fade * (first[i] - target[i]);
    }
}

void YGrainRing::ReadPlaces(
    const float* recording, double time, double speed, float* target, int32_t count) const
{
    // Goes piece by piece, since each has its own number of samples per unit of time. At ratio 1
    // and the length 500, a piece of the length 1000 is read two samples at a time.
    for (size_t i = FindPiece(time); count > 0; i = FindPiece(time)) {
        const Piece& piece = pieces[i];
        const bool isLast = i + 1 == pieces.size();
        const int32_t steps = isLast ? count : CountSteps(time, speed, 0, pieces[i + 1].start, count);
        // Rounding can put the time just before the oldest piece, which would give a negative
        // place.
        double place = std::max((time - piece.start) * piece.length, 0.0);
        for (int32_t j = 0; j < steps; ++j) {
            const int32_t index = static_cast<int32_t>(place);
            const float fraction = static_cast<float>(place - index);
            // The next sample may belong to the following piece, which lies right behind this one
            // in the recording.
            const float* const sample = recording + (piece.first + index);
            target[j] = sample[0] + fraction * (sample[1] - sample[0]);
            place += speed * piece.length;
        }
        time += steps * speed;
        target += steps;
        count -= steps;
    }
}
