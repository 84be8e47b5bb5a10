/*
 * Computes MD5 on top of the block buffer of YHashStream. Write counts the bytes, Transform mixes
 * each full block into the four state words, Finish adds the padding with the length, and
 * WriteDigest puts out the words. Without Finish the last bytes are missing from the digest, and
 * without Reset the next one would continue from the old state.
 */
#include "io/streams/YMD5Stream.h"

#include <bit>

namespace {

// The integer parts of 2^32 times the sines of 1 to 64.
constexpr uint32_t kSines[64] = {
    // clang-format off
    0xD76AA478, 0xE8C7B756, 0x242070DB, 0xC1BDCEEE, 0xF57C0FAF, 0x4787C62A, 0xA8304613, 0xFD469501,
    0x698098D8, 0x8B44F7AF, 0xFFFF5BB1, 0x895CD7BE, 0x6B901122, 0xFD987193, 0xA679438E, 0x49B40821,
    0xF61E2562, 0xC040B340, 0x265E5A51, 0xE9B6C7AA, 0xD62F105D, 0x02441453, 0xD8A1E681, 0xE7D3FBC8,
    0x21E1CDE6, 0xC33707D6, 0xF4D50D87, 0x455A14ED, 0xA9E3E905, 0xFCEFA3F8, 0x676F02D9, 0x8D2A4C8A,
    0xFFFA3942, 0x8771F681, 0x6D9D6122, 0xFDE5380C, 0xA4BEEA44, 0x4BDECFA9, 0xF6BB4B60, 0xBEBFBC70,
    0x289B7EC6, 0xEAA127FA, 0xD4EF3085, 0x04881D05, 0xD9D4D039, 0xE6DB99E5, 0x1FA27CF8, 0xC4AC5665,
    0xF4292244, 0x432AFF97, 0xAB9423A7, 0xFC93A039, 0x655B59C3, 0x8F0CCC92, 0xFFEFF47D, 0x85845DD1,
    0x6FA87E4F, 0xFE2CE6E0, 0xA3014314, 0x4E0811A1, 0xF7537E82, 0xBD3AF235, 0x2AD7D2BB, 0xEB86D391,
    // clang-format on
};

// One row for each round of 16 steps; within a round the four values repeat.
constexpr int kRotations[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

} // namespace

void YMD5Stream::Write(const void* bytes, int32_t count)
{
    YHashStream::Write(bytes, count);
    length += count;
}

void YMD5Stream::Reset()
{
    YHashStream::Reset();
    length = 0;
    words = kStartWords;
}

void YMD5Stream::Finish()
{
    // Taken before the padding is written, because Write adds the padding to length too.
    uint8_t lengthInBits[8];
    for (int i = 0; i < 8; ++i) {
        lengthInBits[i] = static_cast<uint8_t>(length * 8 >> 8 * i);
    }
    Write("\x80", 1);
    // Leaves exactly 8 bytes free in a block. After "abc" and 0x80, 4 are filled: 116 % 64 gives
    // 52 zeros. With 60 filled, 60 zeros run on into another block.
    WriteZeros((kBlockSize + kBlockSize - 8 - GetFilled()) % kBlockSize);
    Write(lengthInBits, sizeof(lengthInBits));
}

void YMD5Stream::WriteDigest(YStream& target)
{
    uint8_t digest[16];
    for (int i = 0; i < 16; ++i) {
        digest[i] = static_cast<uint8_t>(words[i / 4] >> 8 * (i % 4));
    }
    target.Write(digest, sizeof(digest));
}

void YMD5Stream::Transform()
{
    uint32_t input[16];
    for (int i = 0; i < 16; ++i) {
        const uint8_t* bytes = block.data() + 4 * i;
        // The top byte is widened first, as 0x80 or more shifted by 24 would not fit a signed int.
        input[i] = bytes[0] | bytes[1] << 8 | bytes[2] << 16 | uint32_t{bytes[3]} << 24;
    }
    auto [a, b, c, d] = words;
    for (int step = 0; step < 64; ++step) {
        uint32_t mixed;
        int index;
        switch (step / 16) {
        case 0:
            mixed = (b & c) | (~b & d);
            index = step;
            break;
        case 1:
            mixed = (b & d) | (c & ~d);
            index = 5 * step + 1;
            break;
        case 2:
            mixed = b ^ c ^ d;
            index = 3 * step + 5;
            break;
        default:
            mixed = c ^ (b | ~d);
            index = 7 * step;
            break;
        }
        // The sum wraps at 2^32, as MD5 requires. The remainder keeps the index within the 16
        // words: step 16 gives 81 and thus word 1.
        const uint32_t sum = a + mixed + kSines[step] + input[index % 16];
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, kRotations[step / 16][step % 4]);
    }
    words[0] += a;
    words[1] += b;
    words[2] += c;
    words[3] += d;
}
