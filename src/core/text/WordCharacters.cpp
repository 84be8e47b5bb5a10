#include "core/text/WordCharacters.h"

#include "core/text/YCharFilter.h"

#include <algorithm>
#include <iterator>

namespace {

struct WordRange {
    char16_t first;
    char16_t last;
};

constexpr WordRange kWordRanges[] = {
#include "core/text/WordRanges.inc"
};

} // namespace

bool IsWordCharacter(char16_t unit)
{
    if (unit < 0x80) {
        return YCharFilter::AlphaStrictFilter.IsAllowed(unit);
    }
    const WordRange* range = std::ranges::lower_bound(kWordRanges, unit, {}, &WordRange::last);
    return range != std::end(kWordRanges) && unit >= range->first;
}
