#pragma once

#include "io/xml/YXMLItem.h"

// The presets of one kind in their file. They stand in folders ("Directory" with its "Name") of any depth,
// and are numbered with those of a folder before those of its sub-folders.
//
// Whoever changes presets reads the library whole, changes the items and saves it whole. What others saved in
// between is lost, so nobody keeps a library longer than its window is open, and YFileChange keeps others
// away from changes that need no user.
class YPresetLibrary {
public:
    YPresetLibrary(const YString& path, const YString& rootName)
        : root(rootName)
        , path(path)
    {
    }

    // False without a file, and when it is not one whole document: the root then holds what could.
    bool Read();

    // All presets of the file in their order, as far as it can be read.
    YArray<YXMLItem*> ReadPresets();

    // Compresses what is not compressed yet. Throws unless the library was read or there was none: presets
    // would be lost.
    void Save();

    // Adds a preset at the top level of the file as it is now.
    void AddPreset(const YXMLItem& preset);

    YXMLItem root;

private:
    const YString path;
    bool canBeSaved = false;
};

// Presets are kept compressed: the whole item as text, beside its name alone. The work ends with a count of 0
// at the first preset without a name, which has to stay readable.
int32_t CompressPresets(YXMLItem& root);

// Gives the item as it was before it was compressed. Throws when its text is damaged: an empty preset would
// reset all that loads it.
void DecodePreset(const YXMLItem& preset, YXMLItem& plain);
