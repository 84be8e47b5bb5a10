/*
 * Converts between UTF-8 bytes and UTF-16 in two ways. Names must survive the way there and back,
 * so bytes that cannot be shown are kept as lone low surrogates, which ToNativeText turns into the
 * same bytes again. Plain text is converted one way with a replacement character. Both share one
 * strict decoder, on which the reversibility of names rests.
 */
#include "windows/kernel/NativeText.h"

#include <algorithm>
#include <cstdint>

namespace {

constexpr char16_t kKeptByte = 0xDC00;

// Matches U+DC5C for the backslash and U+DC80 to U+DCFF. Other bytes below 0x80 are characters by
// themselves and are never kept this way.
bool IsKeptByte(char16_t unit)
{
    return unit == kKeptByte + '\\' || (unit >= kKeptByte + 0x80 && unit <= kKeptByte + 0xFF);
}

// The number of bytes of the character at the start of the text, with its code; 0 when it is no UTF-8.
int DecodeCharacter(std::string_view text, char32_t& code)
{
    const auto first = static_cast<uint8_t>(text[0]);
    // 0x80 to 0xBF only continue a character, 0xC0 and 0xC1 could only begin overlong forms, and
    // from 0xF5 on the code would exceed U+10FFFF. The text must not be empty.
    const int length = first < 0x80 ? 1
        : first < 0xC2              ? 0
        : first < 0xE0              ? 2
        : first < 0xF0              ? 3
        : first < 0xF5              ? 4
                                    : 0;
    if (length == 0 || static_cast<size_t>(length) > text.size()) {
        return 0;
    }
    // Leaves the payload of the first byte: for a length of 3 the mask is 0x0F, so 0xE2 gives 2.
    code = length == 1 ? first : first & (0x7F >> length);
    for (int i = 1; i < length; i++) {
        const auto next = static_cast<uint8_t>(text[i]);
        if ((next & 0xC0) != 0x80) {
            return 0;
        }
        code = code << 6 | (next & 0x3F);
    }
    // Refuses overlong forms: E0 80 AF gives 0x2F, less than 0x800. Encoded surrogates must fail
    // too, or ED B1 9C would become U+DC5C and be mistaken for a kept backslash.
    constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool surrogate = code >= 0xD800 && code <= 0xDFFF;
    return code < kSmallest[length] || code > 0x10FFFF || surrogate ? 0 : length;
}

void AppendCharacter(std::string& text, char32_t code)
{
    if (code < 0x80) {
        text += static_cast<char>(code);
        return;
    }
    const int following = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    // The shift builds the length mark: two following bytes give 0x3E0, cut to 0xE0. U+20AC adds 2
    // and so begins with 0xE2.
    text += static_cast<char>((0xF80 >> following & 0xFF) | code >> (6 * following));
    for (int i = following - 1; i >= 0; i--) {
        text += static_cast<char>(0x80 | (code >> (6 * i) & 0x3F));
    }
}

enum class Use { Name, Text };

std::u16string Decode(std::string_view text, Use use)
{
    std::u16string units;
    units.reserve(text.size());
    while (!text.empty()) {
        char32_t code = 0;
        const int length = DecodeCharacter(text, code);
        if (use == Use::Name && (length == 0 || code == U'\\')) {
            units += static_cast<char16_t>(kKeptByte + static_cast<uint8_t>(text[0]));
        } else if (length == 0) {
            units += u'\uFFFD';
        } else if (code >= 0x10000) {
            // 0xD7C0 is 0xD800 less the 0x40 that 0x10000 contributes after the shift. U+1F600
            // thus becomes D83D DE00.
            units += static_cast<char16_t>(0xD7C0 + (code >> 10));
            units += static_cast<char16_t>(0xDC00 | (code & 0x3FF));
        } else {
            units += static_cast<char16_t>(code);
        }
        // An undecodable byte is passed over singly, so that a valid character right behind it is
        // still found.
        text.remove_prefix(std::max(length, 1));
    }
    return units;
}

} // namespace

std::u16string FromNativeText(std::string_view text) { return Decode(text, Use::Name); }

std::u16string FromUtf8Text(std::string_view text) { return Decode(text, Use::Text); }

std::string ToNativeText(std::u16string_view text)
{
    std::string bytes;
    bytes.reserve(text.size());
    for (size_t i = 0; i < text.size(); i++) {
        const char16_t unit = text[i];
        // Pairs are tested before kept bytes, since the second half of a real pair may also lie
        // between U+DC80 and U+DCFF.
        const bool pair =
            unit >= 0xD800 && unit < 0xDC00 && i + 1 < text.size() && (text[i + 1] & 0xFC00) == 0xDC00;
        if (pair) {
            AppendCharacter(bytes, 0x10000 + ((unit & 0x3FFu) << 10) + (text[++i] & 0x3FFu));
        } else if (IsKeptByte(unit)) {
            bytes += static_cast<char>(unit & 0xFF);
        } else {
            AppendCharacter(bytes, unit);
        }
    }
    return bytes;
}
