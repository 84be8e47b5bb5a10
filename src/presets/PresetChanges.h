#pragma once

#include "core/text/YString.h"

#include <vector>

class YPresetLibrary;
class YXMLItem;

// What a user does to a library. He points at items of a copy that was read a while ago, the "shown" ones.
// Each function finds them again in the file as it is now, and changes that. It throws, and changes nothing,
// when the folder is gone, or when what it would destroy is no longer what was shown.

// The way from the root to a folder, which holds in every copy of a library.
struct YFolderStep {
    YString name;
    int32_t namesakesBefore = 0;
};
using YFolderPath = std::vector<YFolderStep>;

YFolderPath GetFolderPath(const YXMLItem& folder);
YXMLItem* FindFolder(YXMLItem& root, const YFolderPath& path); // null when it is gone

// Its number among all presets of its library.
int32_t GetPresetIndex(const YXMLItem& preset);

// An empty preset with the name of this one, if it has any, for a target to fill.
YXMLItem CreateReplacement(const YXMLItem& preset);

// These two give the number of the new preset.
int32_t AddPresetToFolder(YPresetLibrary library, const YXMLItem& shownFolder, const YXMLItem& preset);
int32_t ReplacePreset(YPresetLibrary library, const YXMLItem& shownPreset, const YXMLItem& preset);
void DeletePreset(YPresetLibrary library, const YXMLItem& shownPreset);

YFolderPath AddPresetFolder(YPresetLibrary library, const YXMLItem& shownParent, const YString& name);
void RenamePresetFolder(YPresetLibrary library, const YXMLItem& shownFolder, const YString& name);
void DeletePresetFolder(YPresetLibrary library, const YXMLItem& shownFolder);

// Reads an exported folder. Throws for all that could not take the place of this folder's contents.
YXMLItem ReadPresetFolderFile(const YString& path, const YXMLItem& shownFolder);
void ReplaceFolderContents(YPresetLibrary library, const YXMLItem& shownFolder, const YXMLItem& source);
