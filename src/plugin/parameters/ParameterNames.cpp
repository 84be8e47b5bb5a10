/*
 * Two tables map identifiers to host indices, one by present names and one by older spellings.
 * They are filled at the first lookup that needs them and emptied elsewhere when indices change. A
 * legacy lookup tries the present names, then the older spellings, and at last guesses by the
 * words in common.
 */
#include "core/text/TextComparison.h"
#include "plugin/YAudioPlugin.h"
#include "plugin/parameters/YNameGuessingLimit.h"

// The part of YAudioPlugin that finds host parameters by the identifiers in states and presets.

// Plug-ins with a single band name their parameters without it.
static const int32_t* FindWithBand(const StringBucketTable32<int32_t>& names, const YString& identifier)
{
    const int32_t* index = names.Find(identifier);
    return index ? index : names.Find("Band 1 " + identifier);
}

// Early versions wrote units behind the name, "Gain (dB)", where the next ones had them in front, "dB Gain".
static YString MoveUnitsToFront(YString identifier)
{
    // In "Low Gain (dB)" the units are "dB" and the name ends at 8. The search back from there
    // stops at the "G" at 4, a capital behind a space, which gives "Low dB Gain". Each pass uses
    // up one closing bracket, so the loop ends.
    for (;;) {
        const int open = identifier.Find(u'(');
        const int close = open < 0 ? -1 : identifier.Find(u')', open);
        if (close < 0) {
            return identifier;
        }
        const YString units = identifier.SubString(open + 1, close - open - 1);
        const int nameEnd = open > 0 ? open - 1 : 0;
        const auto startsWord = [&](int index) {
            return identifier[index - 1] <= u' ' && identifier[index] >= u'A' && identifier[index] <= u'Z';
        };
        int nameStart = nameEnd;
        while (nameStart > 0 && !startsWord(nameStart)) {
            --nameStart;
        }
        identifier.Remove(nameEnd, close - nameEnd + 1);
        identifier.Insert(nameStart, units + " ");
    }
}

int32_t YAudioPlugin::FindParameterIndex(const YString& identifier)
{
    if (identifier.IsEmpty()) {
        return 0;
    }
    if (parameterNames.GetCount() == 0) {
        for (int32_t i = 0; i < totalParameterCount; ++i) {
            parameterNames.Insert(GetParameterID(i), i);
        }
    }
    const int32_t* index = FindWithBand(parameterNames, identifier);
    return index ? *index : -1;
}

int32_t YAudioPlugin::FindParameterIndexByLegacyName(const YString& identifier, YString* currentIdentifier)
{
    if (const int32_t index = FindParameterIndex(identifier); index >= 0 || totalParameterCount == 0) {
        return index;
    }
    if (legacyParameterNames.GetCount() == 0) {
        for (int32_t i = 0; i < totalParameterCount; ++i) {
            YString name = GetParameterID(i);
            // This has to come before the next replacement, which would take away the dashes it
            // looks for. "Band 1 - Shape - Shape" becomes "Band 1 Shape".
            name.ReplaceNoCase("- Shape - Shape", "Shape");
            name.ReplaceNoCase(" - ", " ");
            legacyParameterNames.Insert(name, i);
        }
    }
    const YString legacyName = MoveUnitsToFront(identifier);
    int32_t best = 0;
    if (const int32_t* index = FindWithBand(legacyParameterNames, legacyName)) {
        // Guessing compares against nearly the whole list, so it has to be granted first;
        // otherwise the identifier stays unfound.
        best = *index;
    } else if (!YNameGuessingLimit::TakeGuess(identifier.GetLength())) {
        return -1;
    } else {
        int bestScore = 0;
        // Index 0 remains the answer when no score is above zero, and among equal scores the
        // lowest index wins.
        for (int32_t i = 1; i < totalParameterCount; ++i) {
            const int score = WordMatchScore(legacyName, GetParameterID(i));
            if (score > bestScore) {
                best = i;
                bestScore = score;
            }
        }
    }
    if (currentIdentifier) {
        *currentIdentifier = GetParameterID(best);
    }
    return best;
}
