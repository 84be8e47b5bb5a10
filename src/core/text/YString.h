#pragma once

#include <cstdint>
#include <cstring>
#include <utility>

class YCharBuffer;
class YStringList;

// 8-bit text widens with its sign, so that bytes from 0x80 become the units 0xFF80 to 0xFFFF, whose low byte
// comes back.
constexpr char16_t WidenUnit(char byte) { return static_cast<char16_t>(static_cast<signed char>(byte)); }
constexpr char16_t WidenUnit(char16_t unit) { return unit; }

// The text of the whole system. A literal is referenced without being copied; any other text is UTF-16 in a
// block that copies share and that is copied on the first write.
class YString {
public:
    YString() noexcept
        : data(emptyText)
        , length(0)
        , literal(true)
    {
    }
    YString(const char* literal) noexcept // keeps the pointer: CopyFromChars for all that is no literal
        : data(literal ? literal : emptyText)
        , length(literal ? static_cast<int32_t>(std::strlen(literal)) : 0)
        , literal(true)
    {
    }
    explicit YString(const char16_t* text);
    explicit YString(char16_t unit);
    static YString CopyFromChars(const char* text);
    static YString CopyFromChars(const char* text, int count);
    static YString CopyFromUnits(const char16_t* units, int count);

    // The C library's printf rules in its own locale, cut after 8191 characters.
    [[gnu::format(printf, 1, 2)]] static YString FromPrintf(const char* pattern, ...);

    YString(const YString& other) noexcept
        : data(other.data)
        , length(other.length)
        , literal(other.literal)
    {
        if (!literal) {
            ShareBlock();
        }
    }
    YString(YString&& other) noexcept
        : YString()
    {
        Swap(other);
    }
    YString& operator=(YString other) noexcept
    {
        Swap(other);
        return *this;
    }
    ~YString()
    {
        if (!literal) {
            ReleaseBlock();
        }
    }

    int GetLength() const { return length; }
    bool IsEmpty() const { return length == 0; }
    char16_t operator[](int index) const;

    // The text as it is stored, for loops that must not copy: exactly one of the two is not null.
    const char* GetLiteral() const { return literal ? static_cast<const char*>(data) : nullptr; }
    const char16_t* GetUnits() const { return literal ? nullptr : static_cast<const char16_t*>(data); }

    // Makes the text this string's own, with room for `units` units, the terminator included; a literal or
    // shared text is cut to fit. Returns the units for writing.
    char16_t* Reserve(int units);

    void Clear() noexcept { *this = YString(); }
    YString& Append(const char* text);
    YString& Append(const YString& text);
    YString& Append(char16_t unit);
    YString& AppendUnits(const char16_t* units, int count);
    YString& AppendNewLine();
    void Insert(int index, const YString& text);
    void Remove(int start, int count);
    int ReplaceChar(char16_t unit, const YString& text);

    YString SubString(int start, int count) const;

    int Find(char16_t unit, int start = 0) const;
    int ReverseFind(char16_t unit, int start) const;

    // Without regard to ASCII case; an empty text is never found. Replacing returns the number of
    // replacements.
    int FindNoCase(const YString& text, int start = 0) const;
    int ReplaceNoCase(const YString& text, const YString& replacement);

    // Append the pieces between the separators to the list.
    void Split(char16_t separator, YStringList& pieces) const;
    void SplitByText(const YString& separator, YStringList& pieces) const;

    void Trim(); // removes units up to 32 (blanks and control characters)
    void TrimLeft();

    // Equal up to ASCII case hash alike; accents count.
    int32_t GetHash() const;

    // Bytes for 8-bit interfaces (letters lose their accents), UTF-16 and UTF-8. A buffer may lend this
    // string's own text, so the string must outlive it unchanged.
    YCharBuffer ToChars(bool terminated = true) const;
    YCharBuffer ConvertToChars(bool terminated = true) const;
    YCharBuffer ToWideChars(bool terminated = true) const;
    YCharBuffer WidenToBuffer(bool terminated = true) const;
    YCharBuffer ToUTF8(bool terminated = true) const;

private:
    static constexpr char emptyText[] = "";

    void Swap(YString& other) noexcept
    {
        std::swap(data, other.data);
        std::swap(length, other.length);
        std::swap(literal, other.literal);
    }
    void ShareBlock() const noexcept;
    void ReleaseBlock() const noexcept;
    void CopyUnits(int start, int count, char16_t* target) const;
    char16_t* GrowBy(int count);
    void EndAt(int newLength);
    YString& AppendPart(const YString& text, int start, int count);
    template <typename Finder>
    int ReplaceAll(const Finder& find, int foundLength, const YString& replacement);

    const void* data;
    int32_t length;
    bool literal;
};

// Unit for unit; names are compared with CompareNoCase instead.
bool operator==(const YString& a, const YString& b);

YString operator+(YString a, const YString& b);

YString UpperCase(const YString& text);
YString LowerCase(const YString& text);
YString TrimmedCopy(const YString& text);

inline char16_t YString::operator[](int index) const
{
    return literal ? WidenUnit(static_cast<const char*>(data)[index])
                   : static_cast<const char16_t*>(data)[index];
}
