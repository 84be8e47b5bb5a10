#include "presets/YPresetLibrary.h"

#include "core/files/Paths.h"
#include "core/files/YFile.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "io/streams/YFileChange.h"
#include "io/streams/YMemoryStream.h"
#include "io/xml/XMLDocuments.h"

bool YPresetLibrary::Read()
{
    try {
        canBeSaved = ReadXMLFile(root, path);
        return canBeSaved;
    } catch (const YException&) {
        canBeSaved = !FileExists(path);
        return false;
    }
}

YArray<YXMLItem*> YPresetLibrary::ReadPresets()
{
    YArray<YXMLItem*> presets;
    Read();
    CollectPresetItems(root, presets);
    return presets;
}

void YPresetLibrary::Save()
{
    if (!canBeSaved) {
        throw TranslatedError(YErrorKind::StreamData, "Error reading from file \"{0}\".", path);
    }
    CompressPresets(root);
    CreatePath(GetDirectoryPart(path));
    WriteXMLFile(root, path);
}

void YPresetLibrary::AddPreset(const YXMLItem& preset)
{
    const YFileChange fileChange(path);
    Read();
    root.AddSubItem("preset").Assign(preset);
    Save();
}

int32_t CompressPresets(YXMLItem& root)
{
    int32_t count = 0;
    YXMLTreeIterator items(root);
    while (YXMLItem* item = items.Next()) {
        if (CompareNoCase(item->GetName(), "preset") != 0) {
            continue;
        }
        if (!item->HasAttribute("name")) {
            return 0;
        }
        const YString name = item->GetCachedAttribute();
        if (item->HasAttribute("compressed")) {
            continue;
        }
        YMemoryStream document;
        WriteXMLCompressed(*item, document);
        item->Clear();
        item->SetAttribute("name", name);
        item->SetAttribute("compressed", "1");
        item->SetCompressedTextFromStream(document, false);
        ++count;
    }
    return count;
}

void DecodePreset(const YXMLItem& preset, YXMLItem& plain)
{
    if (preset.GetAttributes().FindAttributeIndex("compressed") < 0) {
        plain.Assign(preset);
        return;
    }
    YMemoryStream document;
    preset.DecompressTextToStream(document, false);
    ReadXMLCompressed(plain, document);
    if (plain.GetName().IsEmpty()) {
        throw TranslatedError(YErrorKind::General, "The XML does not contain any elements.");
    }
}
