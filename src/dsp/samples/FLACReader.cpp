/*
 * Decodes a FLAC stream into a sample buffer through the callbacks of libFLAC. LoadFLAC sets up a
 * client, which the library passes to each callback, and Decode drives the decoder: first the
 * metadata, from which PrepareBuffer sizes the buffer, then the frames, which FLACWriteCallback
 * appends as floats. The caller's buffer gets the samples only once everything has been decoded
 * and checked; until then it stays empty.
 */
#include "core/YException.h"
#include "core/YStream.h"
#include "dsp/VectorRoutines.h"
#include "dsp/samples/AudioFiles.h"
#include "dsp/samples/SampleReading.h"
#include "dsp/samples/YSampleBuffer.h"

#include <FLAC/stream_decoder.h>

#include <algorithm>
#include <cmath>
#include <exception>

namespace {

// What the decoder's calls work on. An exception waits here until the decoder is gone, since it must not
// cross the library.
struct YFLACClient {
    YStream& input;
    YSampleBuffer buffer{};
    FLAC__StreamMetadata_StreamInfo info{};
    // Also the place in the buffer where the next block goes.
    int32_t decoded = 0; // frames
    std::exception_ptr failure{};
};

FLAC__StreamDecoderReadStatus FLACReadCallback(
    const FLAC__StreamDecoder*, FLAC__byte* buffer, size_t* size, void* data)
{
    auto& client = *static_cast<YFLACClient*>(data);
    // Nothing read, or a negative result, counts as the end of the stream. An exception is stored
    // and the decoder told to stop.
    try {
        *size = std::max(client.input.Read(buffer, static_cast<int32_t>(*size)), 0);
        return *size > 0 ? FLAC__STREAM_DECODER_READ_STATUS_CONTINUE
                         : FLAC__STREAM_DECODER_READ_STATUS_END_OF_STREAM;
    } catch (...) {
        client.failure = std::current_exception();
        return FLAC__STREAM_DECODER_READ_STATUS_ABORT;
    }
}

void FLACMetadataCallback(const FLAC__StreamDecoder*, const FLAC__StreamMetadata* metadata, void* data)
{
    if (metadata->type == FLAC__METADATA_TYPE_STREAMINFO) {
        static_cast<YFLACClient*>(data)->info = metadata->data.stream_info;
    }
}

FLAC__StreamDecoderWriteStatus FLACWriteCallback(
    const FLAC__StreamDecoder*, const FLAC__Frame* frame, const FLAC__int32* const* samples, void* data)
{
    auto& client = *static_cast<YFLACClient*>(data);
    YSampleBuffer& buffer = client.buffer;
    const auto count = static_cast<int32_t>(frame->header.blocksize);
    // The buffer was sized from the stream info, so a frame with other channels or more samples
    // than are left must not be written. Comparing with the remainder avoids a sum that could
    // overflow.
    if (static_cast<int32_t>(frame->header.channels) != buffer.GetChannelCount()
        || count > buffer.GetLength() - client.decoded) {
        return FLAC__STREAM_DECODER_WRITE_STATUS_ABORT;
    }
    // The float next above 2^-31 for samples of 32 bits, so that full scale is 1 at every depth.
    const float gain = std::ldexp(4.6566134e-10f, 32 - static_cast<int>(frame->header.bits_per_sample));
    // At 16 bits the gain is about 2^-15, so -32768 becomes -1 and 16384 becomes 0.5.
    for (int32_t i = 0; i < buffer.GetChannelCount(); ++i) {
        Int32ToFloatSSE(buffer.GetChannel(i) + client.decoded, samples[i], count, gain);
    }
    client.decoded += count;
    return FLAC__STREAM_DECODER_WRITE_STATUS_CONTINUE;
}

// The library insists on an error callback. Lost samples still show in Decode, through the frame
// count or the checksum.
void IgnoreError(const FLAC__StreamDecoder*, FLAC__StreamDecoderErrorStatus, void*) { }

bool IsAccepted(const FLAC__StreamMetadata_StreamInfo& info)
{
    // A total of 0 means an unknown length in FLAC, and the buffer could not be sized in advance.
    return info.bits_per_sample >= 8 && info.total_samples >= 1 && info.sample_rate >= 11000
        && info.channels >= 1 && info.channels <= YSampleBuffer::kMostChannels;
}

void PrepareBuffer(YSampleBuffer& buffer, const FLAC__StreamMetadata_StreamInfo& info)
{
    const auto channelCount = static_cast<int32_t>(info.channels);
    // Has to come before the casts below, as the total may not fit into 32 bits.
    RefuseTooLong(static_cast<int64_t>(info.total_samples), channelCount); // of 36 bits
    buffer.Setup(channelCount, info.sample_rate, static_cast<int32_t>(info.total_samples));
    buffer.SetSource({.bits = static_cast<int32_t>(info.bits_per_sample)});
}

// False for a file that is damaged or not accepted.
bool Decode(YFLACClient& client)
{
    // Deletes the decoder on every way out of Decode, so it is gone before LoadFLAC rethrows a
    // stored exception.
    const std::unique_ptr<FLAC__StreamDecoder, decltype(&FLAC__stream_decoder_delete)> decoder(
        FLAC__stream_decoder_new(), FLAC__stream_decoder_delete);
    if (!decoder) {
        throw YException("Error allocating flac decoder.");
    }
    // Takes effect only if set before the decoder is initialised.
    FLAC__stream_decoder_set_md5_checking(decoder.get(), true);
    // The four null callbacks are those for seeking, position, length and end of file. The stream
    // is therefore read forwards only.
    if (FLAC__stream_decoder_init_stream(decoder.get(), FLACReadCallback, nullptr, nullptr, nullptr, nullptr,
            FLACWriteCallback, FLACMetadataCallback, IgnoreError, &client)
        != FLAC__STREAM_DECODER_INIT_STATUS_OK) {
        throw YException("Error initializing flac decoder.");
    }
    // Without a stream info block the info is still all zeros, which IsAccepted refuses.
    if (!FLAC__stream_decoder_process_until_end_of_metadata(decoder.get()) || !IsAccepted(client.info)) {
        return false;
    }
    PrepareBuffer(client.buffer, client.info);
    // The count must match as well, since a stream that is cut short can end without a decoding
    // error.
    return FLAC__stream_decoder_process_until_end_of_stream(decoder.get())
        && client.decoded == client.buffer.GetLength()
        && FLAC__stream_decoder_finish(decoder.get()); // compares the checksum of all samples
}

} // namespace

void LoadFLAC(YSampleBuffer& buffer, YStream& stream)
{
    buffer.Release();
    YFLACClient client{.input = stream};
    const bool isDecoded = Decode(client);
    // Comes before the general message, so that the caller learns of the stream's own error.
    if (client.failure) {
        std::rethrow_exception(client.failure);
    }
    if (!isDecoded) {
        throw YException("Could not load flac file.");
    }
    buffer.Swap(client.buffer);
}
