#pragma once

#include "io/xml/YXMLItem.h"

#include <functional>

// The presets of one kind in their file. They stand in folders ("Directory" with its "Name") of any depth,
// and are numbered with those of a folder before those of its sub-folders.
//
// Other instances of the plug-in write the same file, so every change goes through Change.
class YPresetLibrary {
public:
    YPresetLibrary(const YString& path, const YString& rootName)
        : root(rootName)
        , path(path)
    {
    }

    // False without a file, and when it is not one whole document: the root then holds what could. A folder
    // without a name gets an empty one.
    bool Read();

    // All presets of the file in their order, as far as it can be read.
    YArray<YXMLItem*> ReadPresets();

    // Reads the file anew, has `root` changed and saves it, while all others wait. So the function shows no
    // dialog, uses no network and does not ask for the library's path. When it throws, the file stays.
    void Change(const std::function<void()>& change);

    // Compresses what is not compressed yet. Throws unless the library was read or there was none, and when
    // it nests too deeply to be read again: presets would be lost.
    void Save();

    // Adds a preset at the top level of the file as it is now.
    void AddPreset(const YXMLItem& preset);

    YXMLItem root;

private:
    void RefuseUnlessRead() const;

    const YString path;
    bool canBeSaved = false;
};

// Throws when an item with all below it, put at this depth (0 for the root), could not be read again.
void CheckNesting(const YXMLItem& item, int32_t depth);

// Presets are kept compressed: the whole item as text, beside its name alone. The work ends with a count of 0
// at the first preset without a name, which has to stay readable.
int32_t CompressPresets(YXMLItem& root);

// Gives the item as it was before it was compressed. Throws when its text is damaged: an empty preset would
// reset all that loads it.
void DecodePreset(const YXMLItem& preset, YXMLItem& plain);
