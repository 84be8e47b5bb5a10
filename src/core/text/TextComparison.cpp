#include "core/text/TextComparison.h"

#include "core/text/YCharFilter.h"
#include "core/text/YStringList.h"

#include <algorithm>
#include <iterator>

namespace {

struct LetterFold {
    char16_t letter;
    char16_t base;
};

constexpr LetterFold kLetterFolds[] = {
#include "core/text/LetterFolds.inc"
};

YString KeepLettersAndDigits(const YString& word)
{
    YString kept;
    for (int i = 0; i < word.GetLength(); ++i) {
        if (YCharFilter::AlphaStrictFilter.IsAllowed(word[i])) {
            kept.Append(word[i]);
        }
    }
    return kept;
}

bool IsNumber(const YString& word)
{
    int i = 0;
    while (i < word.GetLength() && word[i] >= u'0' && word[i] <= u'9') {
        ++i;
    }
    return i == word.GetLength();
}

YStringList WordsOf(const YString& name)
{
    YStringList words;
    name.Split(u' ', words);
    NormalizeWords(words);
    return words;
}

char16_t FoldLetterAndCase(char16_t unit) { return LowerUnit(FoldLetter(unit)); }

// Every text ends with a 0, which is below all other units.
template <char16_t (*Fold)(char16_t), typename UnitA, typename UnitB>
int CompareUnits(const UnitA* a, const UnitB* b, int count)
{
    for (; count > 0; --count, ++a, ++b) {
        const char16_t unitA = WidenUnit(*a);
        const char16_t unitB = WidenUnit(*b);
        if (unitA != unitB) {
            const int difference = Fold(unitA) - Fold(unitB);
            if (difference != 0) {
                return difference;
            }
        } else if (unitA == 0) {
            return 0;
        }
    }
    return 0;
}

template <char16_t (*Fold)(char16_t)>
int CompareTexts(const YString& a, int startA, const YString& b, int startB, int count)
{
    startA = std::clamp(startA, 0, a.GetLength());
    startB = std::clamp(startB, 0, b.GetLength());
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
    const LetterFold* fold = std::lower_bound(std::begin(kLetterFolds), std::end(kLetterFolds), unit,
        [](const LetterFold& row, char16_t sought) { return row.letter < sought; });
    return fold != std::end(kLetterFolds) && fold->letter == unit ? fold->base : unit;
}

void NormalizeWords(YStringList& words)
{
    YStringList normalized;
    for (const YString& word : words) {
        const YString kept = KeepLettersAndDigits(word);
        if (kept.IsEmpty()) {
            continue;
        }
        if (IsNumber(kept) && !normalized.IsEmpty()) {
            normalized[normalized.GetCount() - 1].Append(" ").Append(kept);
        } else {
            normalized.Add(kept);
        }
    }
    words = std::move(normalized);
}

int WordMatchScore(const YString& a, const YString& b)
{
    const YStringList wordsA = WordsOf(a);
    const YStringList wordsB = WordsOf(b);
    const auto shared = std::count_if(wordsA.begin(), wordsA.end(), [&](const YString& word) {
        return std::any_of(wordsB.begin(), wordsB.end(),
            [&](const YString& other) { return CompareFolded(word, other) == 0; });
    });
    if (shared == wordsA.GetCount() || shared >= wordsB.GetCount()) {
        return INT_MAX;
    }

    int score = 0;
    for (int i = 0; i < wordsA.GetCount(); ++i) {
        for (int j = 0; j < wordsB.GetCount();) {
            int run = 0;
            while (i + run < wordsA.GetCount() && j + run < wordsB.GetCount()
                && CompareNoCase(wordsA[i + run], wordsB[j + run]) == 0) {
                ++run;
            }
            score += run * run;
            j += std::max(run, 1);
        }
    }
    return score;
}
