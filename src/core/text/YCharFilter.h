#pragma once

#include <cstdint>

// Which characters a text entry accepts while the user types. Filters are static: nobody owns one.
namespace YCharFilter {

// Groups of keys that an on-screen keyboard offers, as bits.
inline constexpr uint8_t kLetters = 1;
inline constexpr uint8_t kDigits = 2; // with a number's minus sign
inline constexpr uint8_t kSigns = 4;
inline constexpr uint8_t kHexadecimalLetters = 8;
inline constexpr uint8_t kOthers = 16;

class Interface {
public:
    constexpr Interface(uint8_t classes, const char* signs)
        : classes(classes)
        , signs(signs)
    {
    }

    bool IsAllowed(char16_t unit) const;
    uint8_t GetCharacterClasses() const { return classes; }

private:
    uint8_t classes;
    const char* signs; // admitted besides the letters and digits of the classes
};

inline constexpr Interface AllFilter(kLetters | kDigits | kSigns | kOthers, "");
inline constexpr Interface LettersFilter(kLetters, "");
inline constexpr Interface AlphaFilter(kLetters | kDigits | kSigns, "-. ");
inline constexpr Interface AlphaStrictFilter(kLetters | kDigits, "");
inline constexpr Interface IntegerHexaFilter(kDigits | kHexadecimalLetters, "");
inline constexpr Interface IntegerFilter(kDigits, "-");
inline constexpr Interface FloatFilter(kDigits | kSigns, "-.");
inline constexpr Interface ValueFilter(kDigits | kOthers, ""); // a number with its unit, or a word

} // namespace YCharFilter
