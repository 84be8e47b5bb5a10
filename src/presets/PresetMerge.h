#pragma once

#include "core/text/YString.h"

class YXMLItem;

// Brings the presets of one library into another. Each new one is stamped with the number of the exchange it
// came with ("ExchangeIndex"); 0 stands for the user's own.

// Adds the presets and folders whose names the target lacks at the same place, and returns the number of
// presets. Throws for a preset or folder without a name; what was added before stays.
int32_t MergePresetTrees(YXMLItem& target, const YXMLItem& source, int32_t exchangeIndex);

// Writes the target only when there is something new. Both files must be there.
int32_t MergePresetFiles(const YString& target, const YString& source, int32_t exchangeIndex);

// Stamps the presets of a folder and all below it, and returns how many.
enum class YStampedPresets { All, Unstamped };
int32_t SetPresetExchangeIndex(YXMLItem& folder, YStampedPresets which, const YString& exchangeIndex);

// For what comes from outside: throws when a folder at any depth has no name.
void RequireFolderNames(const YXMLItem& parent);
