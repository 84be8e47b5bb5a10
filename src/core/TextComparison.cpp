/*
 * Orders texts without regard to accents or case, as far as the fold table and the lowering reach.
 * The public functions choose a fold and pass it as a template argument to CompareTexts, which
 * picks the storage form of each text and leaves the walk to CompareUnits. The sign of the result
 * gives the order, and 0 means equal.
 */
#include "core/TextComparison.h"

#include <algorithm>
#include <iterator>

namespace {

struct LetterFold {
    char16_t letter;
    char16_t base;
};

constexpr LetterFold kLetterFolds[] = {
#include "core/LetterFolds.inc"
};

// The letter is folded first, so that lowering also reaches a base letter that is a capital.
char16_t FoldLetterAndCase(char16_t unit) { return LowerUnit(FoldLetter(unit)); }

// Every text ends with a 0, which is below all other units.
template <char16_t (*Fold)(char16_t), typename UnitA, typename UnitB>
int CompareUnits(const UnitA* a, const UnitB* b, int count)
{
    for (; count > 0; --count, ++a, ++b) {
        const char16_t unitA = WidenUnit(*a);
        const char16_t unitB = WidenUnit(*b);
        if (unitA != unitB) {
            // Both folds widen to int, so the difference can go below zero. Units that differ but
            // fold alike let the walk go on.
            const int difference = Fold(unitA) - Fold(unitB);
            if (difference != 0) {
                return difference;
            }
        } else if (unitA == 0) {
            // Both texts end here. Going on would read past their ends, however large the count
            // is.
            return 0;
        }
    }
    return 0;
}

template <char16_t (*Fold)(char16_t)>
int CompareTexts(const YString& a, int startA, const YString& b, int startB, int count)
{
    // A start beyond the end lands on the closing 0, so that text compares as empty.
    startA = std::clamp(startA, 0, a.GetLength());
    startB = std::clamp(startB, 0, b.GetLength());
    // Without a literal the text is read through GetUnits, hence the four pairings of unit types.
    if (const char* charsA = a.GetLiteral()) {
        const char* charsB = b.GetLiteral();
        return charsB ? CompareUnits<Fold>(charsA + startA, charsB + startB, count)
                      : CompareUnits<Fold>(charsA + startA, b.GetUnits() + startB, count);
    }
    const char* charsB = b.GetLiteral();
    return charsB ? CompareUnits<Fold>(a.GetUnits() + startA, charsB + startB, count)
                  : CompareUnits<Fold>(a.GetUnits() + startA, b.GetUnits() + startB, count);
}

} // namespace

int CompareNoCase(const YString& a, const YString& b) { return CompareNoCase(a, 0, b, 0); }

int CompareNoCase(const YString& a, int startA, const YString& b, int startB, int count)
{
    return CompareTexts<FoldLetterAndCase>(a, startA, b, startB, count);
}

int CompareFolded(const YString& a, const YString& b)
{
    return CompareTexts<FoldLetter>(a, 0, b, 0, INT_MAX);
}

char16_t FoldLetter(char16_t unit)
{
    if (unit < kLetterFolds[0].letter) {
        return unit;
    }
    // The search needs the rows in ascending order of their letters. It yields the first row not
    // below the unit, which may be a different letter or the end, so both are ruled out before the
    // base is used.
    const LetterFold* fold = std::lower_bound(std::begin(kLetterFolds), std::end(kLetterFolds), unit,
        [](const LetterFold& row, char16_t sought) { return row.letter < sought; });
    return fold != std::end(kLetterFolds) && fold->letter == unit ? fold->base : unit;
}
