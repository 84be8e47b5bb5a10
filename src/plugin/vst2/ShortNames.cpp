/*
 * Cuts names to the host's room and finds clearer short forms for those that become equal. A first
 * pass over all names finds which cuts are shared, so the second can shorten every name of such a
 * group, including its first. Names with a cut of their own stay simply cut.
 */
#include "plugin/vst2/ShortNames.h"

#include "core/containers/BucketTable.h"
#include "core/text/YStringList.h"

namespace {

constexpr char kPartSeparator[] = " - "; // as JoinParameterName sets it

bool EndsWithDigit(const YString& text)
{
    const char16_t last = text[text.GetLength() - 1];
    return last >= u'0' && last <= u'9';
}

YString JoinWords(const YStringList& words, int32_t lettersOfEach)
{
    YString joined;
    for (int32_t i = 0; i < words.GetCount(); ++i) {
        const bool isLast = i + 1 == words.GetCount();
        joined = joined + (i > 0 ? " " : "") + (isLast ? words[i] : words[i].SubString(0, lettersOfEach));
    }
    return joined;
}

// "Band 1 - Global pitch - Octaves" with one part kept at its end is "Band 1 - Octaves". Where that is still
// too long, the words before the last one lose their ends.
YString Shorten(const YString& name, int32_t room, int32_t keptParts)
{
    YStringList parts;
    name.SplitByText(kPartSeparator, parts);
    const int32_t firstKept = std::max(0, parts.GetCount() - keptParts);
    YString brief = firstKept > 0 && EndsWithDigit(parts[0]) ? parts[0] : YString(); // one of several
    for (int32_t i = firstKept; i < parts.GetCount(); ++i) {
        brief = brief.IsEmpty() ? parts[i] : brief + kPartSeparator + parts[i];
    }
    if (brief.GetLength() <= room) {
        return brief;
    }
    brief.ReplaceNoCase(kPartSeparator, " ");
    YStringList words;
    brief.Split(u' ', words);
    // With a room of 12, "Band 1 Octaves" has 14 characters; the loop goes down to 2 letters and
    // gives "Ba 1 Octaves". Should one letter each still be too long, the final SubString cuts the
    // end.
    int32_t letters = room;
    while (letters > 1 && JoinWords(words, letters).GetLength() > room) {
        --letters;
    }
    return JoinWords(words, letters).SubString(0, room);
}

} // namespace

std::vector<YString> ShortenNames(const std::vector<YString>& names, int32_t room)
{
    StringBucketTable32<bool> cutNames, sharedNames;
    std::vector<YString> shortNames;
    for (const YString& name : names) {
        const YString cut = name.SubString(0, room);
        (cutNames.Find(cut) ? sharedNames : cutNames).Insert(cut, true);
        shortNames.push_back(cut);
    }
    for (size_t i = 0; i < names.size(); ++i) {
        if (sharedNames.Find(shortNames[i])) {
            const YString brief = Shorten(names[i], room, 1);
            // A short form that equals the cut of any name would clash with it, so one more part
            // is kept to tell them apart.
            shortNames[i] = cutNames.Find(brief) ? Shorten(names[i], room, 2) : brief;
        }
    }
    return shortNames;
}
