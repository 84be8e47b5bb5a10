#include "core/text/YString.h"

#include "core/Memory.h"
#include "core/text/TextComparison.h"
#include "core/text/UTF8.h"
#include "core/text/YStringList.h"

#include <algorithm>
#include <atomic>
#include <bit>
#include <clocale>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <new>
#include <string>

namespace {

// Stands in front of the units; the one behind the last is always 0.
struct Block {
    uint32_t size; // in bytes, this header included
    std::atomic<int32_t> references;

    char16_t* GetUnits() { return reinterpret_cast<char16_t*>(this + 1); }
    static Block* Of(const void* units) { return static_cast<Block*>(const_cast<void*>(units)) - 1; }
};

constexpr int kMaxUnits = 1 << 29;

char16_t UpperUnit(char16_t unit) { return unit >= u'a' && unit <= u'z' ? unit - 32 : unit; }

YString MapUnits(YString text, char16_t (*map)(char16_t))
{
    char16_t* units = text.Reserve(text.GetLength() + 1);
    std::transform(units, units + text.GetLength(), units, map);
    return text;
}

} // namespace

YString::YString(const char16_t* text)
    : YString()
{
    if (text) {
        AppendUnits(text, static_cast<int>(std::char_traits<char16_t>::length(text)));
    }
}

YString::YString(char16_t unit)
    : YString()
{
    AppendUnits(&unit, unit == 0 ? 0 : 1);
}

YString YString::CopyFromChars(const char* text)
{
    return text ? CopyFromChars(text, static_cast<int>(std::strlen(text))) : YString();
}

YString YString::CopyFromChars(const char* text, int count)
{
    YString copy;
    std::transform(text, text + count, copy.GrowBy(count), [](char byte) { return WidenUnit(byte); });
    return copy;
}

YString YString::CopyFromUnits(const char16_t* units, int count)
{
    YString copy;
    copy.AppendUnits(units, count);
    return copy;
}

YString YString::FromPrintf(const char* pattern, ...)
{
    // The host may have set a locale with another decimal point.
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    const locale_t current = uselocale(plain);
    char text[8192];
    va_list arguments;
    va_start(arguments, pattern);
    std::vsnprintf(text, sizeof text, pattern, arguments);
    va_end(arguments);
    uselocale(current);
    return CopyFromChars(text);
}

char16_t* YString::Reserve(int units)
{
    const size_t size = std::bit_ceil(sizeof(Block) + sizeof(char16_t) * static_cast<size_t>(units));
    if (!literal) {
        Block* block = Block::Of(data);
        if (block->size >= size && block->references.load(std::memory_order_acquire) == 1) {
            return block->GetUnits();
        }
    }
    Block* block = new (AllocateMemory(size)) Block{static_cast<uint32_t>(size), 1};
    const int kept = std::clamp(units - 1, 0, length);
    CopyUnits(0, kept, block->GetUnits());
    if (!literal) {
        ReleaseBlock();
    }
    data = block->GetUnits();
    literal = false;
    EndAt(kept);
    return block->GetUnits();
}

YString& YString::Append(const char* text)
{
    const int count = static_cast<int>(std::strlen(text));
    std::transform(text, text + count, GrowBy(count), [](char byte) { return WidenUnit(byte); });
    return *this;
}

YString& YString::Append(const YString& text) { return AppendPart(text, 0, text.length); }

YString& YString::Append(char16_t unit) { return AppendUnits(&unit, 1); }

YString& YString::AppendUnits(const char16_t* units, int count)
{
    std::copy_n(units, count, GrowBy(count));
    return *this;
}

YString& YString::AppendNewLine() { return Append(u'\n'); }

void YString::Insert(int index, const YString& text)
{
    const YString inserted = text; // keeps the units when the text is this string itself
    const int tail = length - std::clamp(index, 0, length);
    char16_t* target = GrowBy(inserted.length) - tail;
    std::copy_backward(target, target + tail, target + tail + inserted.length);
    inserted.CopyUnits(0, inserted.length, target);
}

void YString::Remove(int start, int count)
{
    count = std::min(count, length - start);
    if (start < 0 || count <= 0) {
        return;
    }
    char16_t* units = Reserve(length + 1);
    std::copy(units + start + count, units + length, units + start);
    EndAt(length - count);
}

int YString::ReplaceChar(char16_t unit, const YString& text)
{
    return ReplaceAll([&](int start) { return Find(unit, start); }, 1, text);
}

YString YString::SubString(int start, int count) const
{
    count = std::min(count, length - start);
    if (start < 0 || count <= 0) {
        return {};
    }
    return count == length ? *this : YString().AppendPart(*this, start, count);
}

int YString::Find(char16_t unit, int start) const
{
    for (int i = std::max(start, 0); i < length; ++i) {
        if ((*this)[i] == unit) {
            return i;
        }
    }
    return -1;
}

int YString::ReverseFind(char16_t unit, int start) const
{
    int i = std::min(start, length - 1);
    while (i >= 0 && (*this)[i] != unit) {
        --i;
    }
    return std::max(i, -1);
}

int YString::FindNoCase(const YString& text, int start) const
{
    if (text.IsEmpty()) {
        return -1;
    }
    for (int i = std::max(start, 0); i <= length - text.length; ++i) {
        int matched = 0;
        while (matched < text.length && LowerUnit((*this)[i + matched]) == LowerUnit(text[matched])) {
            ++matched;
        }
        if (matched == text.length) {
            return i;
        }
    }
    return -1;
}

int YString::ReplaceNoCase(const YString& text, const YString& replacement)
{
    return ReplaceAll([&](int start) { return FindNoCase(text, start); }, text.length, replacement);
}

void YString::Split(char16_t separator, YStringList& pieces) const
{
    int start = 0;
    while (start < length && (*this)[start] == separator) {
        ++start;
    }
    while (start < length) {
        const int found = Find(separator, start);
        const int end = found < 0 ? length : found;
        pieces.Add(SubString(start, end - start));
        start = end + 1;
    }
}

void YString::SplitByText(const YString& separator, YStringList& pieces) const
{
    int start = 0;
    while (start < length) {
        const int found = FindNoCase(separator, start);
        const int end = found < 0 ? length : found;
        pieces.Add(SubString(start, end - start));
        start = end + separator.length;
    }
}

void YString::Trim()
{
    int end = length;
    while (end > 0 && (*this)[end - 1] <= u' ') {
        --end;
    }
    Remove(end, length - end);
    TrimLeft();
}

void YString::TrimLeft()
{
    int start = 0;
    while (start < length && (*this)[start] <= u' ') {
        ++start;
    }
    Remove(0, start);
}

int32_t YString::GetHash() const
{
    // Long texts are told apart by very few of their units: tables rely on this bucket order.
    const int end = length < 16 ? length : std::min(length / 4, 8);
    const int step = length < 16 ? 1 : 4;
    uint32_t hash = 0;
    for (int i = 0; i < end; i += step) {
        const int32_t byte = static_cast<int8_t>(LowerUnit((*this)[i]));
        hash ^= static_cast<uint32_t>(byte) << i;
    }
    return static_cast<int32_t>(hash);
}

YCharBuffer YString::ToChars(bool terminated) const
{
    return literal ? YCharBuffer::Borrow(data, length + terminated) : ConvertToChars(terminated);
}

YCharBuffer YString::ConvertToChars(bool terminated) const
{
    YCharBuffer buffer;
    buffer.Resize(length + terminated);
    uint8_t* bytes = buffer.MakeWritable();
    for (int i = 0; i < length; ++i) {
        bytes[i] = static_cast<uint8_t>(FoldLetter((*this)[i]));
    }
    if (terminated) {
        bytes[length] = 0;
    }
    return buffer;
}

YCharBuffer YString::ToWideChars(bool terminated) const
{
    return literal ? WidenToBuffer(terminated)
                   : YCharBuffer::Borrow(data, (length + terminated) * static_cast<int>(sizeof(char16_t)));
}

YCharBuffer YString::WidenToBuffer(bool terminated) const
{
    YCharBuffer buffer;
    buffer.Resize((length + terminated) * static_cast<int>(sizeof(char16_t)));
    char16_t* units = reinterpret_cast<char16_t*>(buffer.MakeWritable());
    CopyUnits(0, length, units);
    if (terminated) {
        units[length] = 0;
    }
    return buffer;
}

YCharBuffer YString::ToUTF8(bool terminated) const { return EncodeUTF8(*this, terminated); }

void YString::ShareBlock() const noexcept
{
    Block::Of(data)->references.fetch_add(1, std::memory_order_relaxed);
}

void YString::ReleaseBlock() const noexcept
{
    Block* block = Block::Of(data);
    if (block->references.fetch_sub(1, std::memory_order_acq_rel) == 1) {
        std::free(block);
    }
}

void YString::CopyUnits(int start, int count, char16_t* target) const
{
    if (literal) {
        const char* source = static_cast<const char*>(data) + start;
        std::transform(source, source + count, target, [](char byte) { return WidenUnit(byte); });
    } else {
        std::copy_n(static_cast<const char16_t*>(data) + start, count, target);
    }
}

// Makes the text longer and returns where the new units go.
char16_t* YString::GrowBy(int count)
{
    if (count > kMaxUnits - length) {
        ThrowOutOfMemory();
    }
    const int end = length;
    char16_t* units = Reserve(end + count + 1);
    EndAt(end + count);
    return units + end;
}

// Only for a block of one's own.
void YString::EndAt(int newLength)
{
    length = newLength;
    static_cast<char16_t*>(const_cast<void*>(data))[length] = 0;
}

YString& YString::AppendPart(const YString& text, int start, int count)
{
    char16_t* target = GrowBy(count); // first, since the text may be this string itself
    text.CopyUnits(start, count, target);
    return *this;
}

// `find` tells the first place from an index on, or -1.
template <typename Finder>
int YString::ReplaceAll(const Finder& find, int foundLength, const YString& replacement)
{
    YString result;
    int replaced = 0;
    int start = 0;
    for (int found = find(start); found >= 0; found = find(start)) {
        result.AppendPart(*this, start, found - start).Append(replacement);
        start = found + foundLength;
        ++replaced;
    }
    if (replaced > 0) {
        *this = result.AppendPart(*this, start, length - start);
    }
    return replaced;
}

bool operator==(const YString& a, const YString& b)
{
    if (a.GetLength() != b.GetLength()) {
        return false;
    }
    for (int i = 0; i < a.GetLength(); ++i) {
        if (a[i] != b[i]) {
            return false;
        }
    }
    return true;
}

YString operator+(YString a, const YString& b)
{
    a.Append(b);
    return a;
}

YString UpperCase(const YString& text) { return MapUnits(text, UpperUnit); }

YString LowerCase(const YString& text) { return MapUnits(text, LowerUnit); }

YString TrimmedCopy(const YString& text)
{
    YString copy = text;
    copy.Trim();
    return copy;
}
