#pragma once

#include "core/text/YString.h"

#include <climits>

class YStringList;

// How names are compared everywhere: ASCII case and accents do not count. 0 when equal, else the difference
// of the first units that differ.
int CompareNoCase(const YString& a, const YString& b);
int CompareNoCase(const YString& a, int startA, const YString& b, int startB, int count = INT_MAX);

// Accents do not count, letter case does.
int CompareFolded(const YString& a, const YString& b);

// ASCII alone.
constexpr char16_t LowerUnit(char16_t unit)
{
    return unit >= u'A' && unit <= u'Z' ? static_cast<char16_t>(unit + 32) : unit;
}

// The base letter of an accented one, any other unit itself.
char16_t FoldLetter(char16_t unit);

// Cleans the words of a parameter name: letters and digits alone, numbers joined to the word before them.
void NormalizeWords(YStringList& words);

// How well the words of one name match those of another; the largest integer is a full match.
int WordMatchScore(const YString& a, const YString& b);
