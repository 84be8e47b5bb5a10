/*
 * Breeds a random preset by drawing a few presets from a library and mixing them one after another
 * into the first. Every drawn preset leaves the list of candidates, so none mixes with itself. The
 * mixing walks down both trees together, and the partner is a decoded copy that it may use up. The
 * number that comes back feeds NeedsMoreVariety, which makes entirely new settings rarer when
 * there was much to choose from.
 */
#include "presets/Crossbreeding.h"

#include "core/RandomDraws.h"
#include "io/xml/YXMLItem.h"
#include "presets/YPresetLibrary.h"

#include <cmath>

static void TakeRandomCandidate(YArray<YXMLItem*>& candidates, YXMLItem& preset)
{
    const int32_t index = DrawBelow(candidates.GetCount());
    DecodePreset(*candidates[index], preset);
    candidates.RemoveAt(index);
}

int32_t BreedPreset(const YXMLItem& library, YXMLItem& preset)
{
    const YXMLItem* folder = library.FindSubItemWithAttribute("Directory", "Name", "Randomizer");
    const YXMLItem* multiFolder = nullptr;
    // With a "Randomizer" folder, the multi folder gets its chance in half of the cases; without
    // one it is looked for every time. If it is missing, the choice falls back to what there is.
    if (!folder || DrawCoin()) {
        multiFolder = library.FindSubItemWithAttribute("Directory", "Name", "Randomizer Multi");
    }
    YArray<YXMLItem*> candidates;
    CollectPresetItems(multiFolder ? *multiFolder : folder ? *folder : library, candidates);
    const int32_t count = candidates.GetCount();
    if (count < 2) {
        return 0;
    }

    // Not the cube root: 27 presets give two partners, 28 give three.
    const int32_t partners = multiFolder ? std::clamp(count / 2, 1, 8)
                                         : std::clamp(static_cast<int32_t>(std::pow(count, 0.3333)), 1, 5);
    // The candidates cannot run out: one base and at most half of the count as partners are drawn,
    // so 2 presets give 1 + 1 and 10 of the multi folder give 1 + 5.
    TakeRandomCandidate(candidates, preset);
    for (int32_t i = 0; i < partners; ++i) {
        YXMLItem partner;
        TakeRandomCandidate(candidates, partner);
        CrossbreedXMLItems(preset, partner);
    }
    // Squared in 64 bits, since 50000 presets would give 2500000000, which is beyond int32_t and
    // is capped.
    const int64_t answer = multiFolder ? int64_t{count} * count : count;
    return static_cast<int32_t>(std::min<int64_t>(answer, INT32_MAX));
}

// The test for zero comes first, so that nothing is drawn below zero. An answer of 4 means new
// settings one time in 4, and 16 one time in 16.
bool NeedsMoreVariety(int32_t presetCount) { return presetCount == 0 || DrawBelow(presetCount) == 0; }

void CrossbreedXMLItems(YXMLItem& item, YXMLItem& partner)
{
    if (DrawCoin()) {
        item.SetText(partner.GetText());
    }
    for (YXMLItem* subItem : item.GetSubItems()) {
        YXMLItem* counterpart = partner.FindSubItem(subItem->GetName());
        if (!counterpart) {
            continue;
        }
        // One case in eight keeps the sub-item, one takes the whole counterpart, and the other six
        // mix the two further down.
        switch (DrawBelow(8)) {
        case 0: break;
        case 1: subItem->Assign(*counterpart); break;
        default: CrossbreedXMLItems(*subItem, *counterpart); break;
        }
        // A used counterpart goes away, so that a second sub-item of the same name meets the next
        // one, and the loop below sees just those without a match.
        YXMLItem::Delete(counterpart);
    }
    for (const YXMLItem* unmatched : partner.GetSubItems()) {
        if (DrawCoin()) {
            YXMLItem& added = item.AddSubItem(unmatched->GetName());
            added.SetText(unmatched->GetText());
            added.GetAttributes() = unmatched->GetAttributes();
        }
    }
    for (const YAttribute* attribute : partner.GetAttributes()) {
        if (DrawCoin()) {
            item.SetAttribute(attribute->name, attribute->value);
        }
    }
}
