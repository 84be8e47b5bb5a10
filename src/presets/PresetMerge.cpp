/*
 * Adds the presets of one tree to another without replacing any that are there. Presets are
 * matched by name within the same folder, and folders by name at each level, so a merge walks down
 * both trees in step. What is added gets the exchange index as a stamp, and the count of these
 * presets decides whether the file is written at all.
 */
#include "presets/PresetMerge.h"

#include "core/containers/BucketTable.h"
#include "core/files/Paths.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "io/streams/YFileChange.h"
#include "io/xml/XMLDocuments.h"
#include "io/xml/XMLLimits.h"
#include "io/xml/YXMLItem.h"

// The sub-items of one kind by their names, as they are before anything is added.
template <typename Table>
static Table IndexByName(const YXMLItem& folder, const YString& kind, const YString& nameAttribute)
{
    Table table;
    YXMLItemIterator items(folder, kind);
    while (YXMLItem* item = items.Next()) {
        table.Insert(item->GetRequiredAttribute(nameAttribute), item);
    }
    return table;
}

// If the target has presets A and B, and the source has B, C and an unknown folder with 3 presets,
// then C and the folder are added and the answer is 4. The target's B stays as it is, even if the
// source's differs.
int32_t MergePresetTrees(YXMLItem& target, const YXMLItem& source, int32_t exchangeIndex)
{
    const YString stamp = IntegerToString(exchangeIndex);
    int32_t added = 0;

    const auto presets = IndexByName<StringBucketTable32<YXMLItem*>>(target, "preset", "name");
    YXMLItemIterator newPresets(source, "preset");
    while (const YXMLItem* preset = newPresets.Next()) {
        if (!presets.Find(preset->GetRequiredAttribute("name"))) {
            target.AddSubItem("preset").Assign(*preset).SetAttribute("ExchangeIndex", stamp);
            ++added;
        }
    }

    const auto folders = IndexByName<StringBucketTable8<YXMLItem*>>(target, "Directory", "Name");
    YXMLItemIterator newFolders(source, "Directory");
    while (const YXMLItem* folder = newFolders.Next()) {
        if (YXMLItem* const* known = folders.Find(folder->GetRequiredAttribute("Name"))) {
            // Both have this folder, so just what is missing inside it is added.
            added += MergePresetTrees(**known, *folder, exchangeIndex);
        } else {
            YXMLItem& copy = target.AddSubItem("Directory").Assign(*folder);
            // Overwrites stamps that came along from the source, and at the same time counts the
            // copied presets at every depth.
            added += SetPresetExchangeIndex(copy, YStampedPresets::All, stamp);
        }
    }
    return added;
}

int32_t MergePresetFiles(const YString& target, const YString& source, int32_t exchangeIndex)
{
    // Declared first, so it lasts from before the target is read until after it is written.
    const YFileChange fileChange(target);
    YXMLItem library("presets");
    YXMLItem newPresets;
    if (!ReadXMLFile(library, target)) {
        throw TranslatedError(
            YErrorKind::StreamData, "Error reading from file \"{0}\".", ToMachinePath(target));
    }
    ReadXMLFile(newPresets, source);
    const int32_t added = MergePresetTrees(library, newPresets, exchangeIndex);
    // Without new presets the target file is not written.
    if (added > 0) {
        WriteXMLFileWithinLimits(library, target);
    }
    return added;
}

// Unless all are to be stamped, a preset that has an index keeps it and is not counted. Subfolders
// are included.
int32_t SetPresetExchangeIndex(YXMLItem& folder, YStampedPresets which, const YString& exchangeIndex)
{
    int32_t stamped = 0;
    YXMLItemIterator presets(folder, "preset");
    while (YXMLItem* preset = presets.Next()) {
        if (which == YStampedPresets::All || !preset->HasAttribute("ExchangeIndex")) {
            preset->SetAttribute("ExchangeIndex", exchangeIndex);
            ++stamped;
        }
    }
    YXMLItemIterator subFolders(folder, "Directory");
    while (YXMLItem* subFolder = subFolders.Next()) {
        stamped += SetPresetExchangeIndex(*subFolder, which, exchangeIndex);
    }
    return stamped;
}

void RequireFolderNames(const YXMLItem& parent)
{
    YXMLItemIterator folders(parent, "Directory");
    while (const YXMLItem* folder = folders.Next()) {
        // Called just for its failure when the name is missing; the value is not needed. Merging
        // asks for the same attribute, but by then the target may have been altered in part.
        folder->GetRequiredAttribute("Name");
        RequireFolderNames(*folder);
    }
}
