#pragma once

#include "gfx/YFontDescriptor.h"

#include <map>
#include <optional>
#include <vector>

// Finds the characters that a font lacks in the others of this machine. It opens as few files as it can, the
// likely ones first, and gives up for good before the search is felt.
class YSubstituteFonts {
public:
    // A face that has the character's outline, in no certain size. Null when none has.
    FT_FaceRec_* Find(char32_t character);

private:
    struct FontFile {
        YString path;
        std::optional<std::vector<uint32_t>> pages; // those with any characters, once the file was opened
        YFontFace face; // stays open after it was of use
    };

    void ListFontFiles();
    FT_FaceRec_* Search(char32_t character);
    static FT_FaceRec_* OpenIfItHas(FontFile& file, char32_t character);

    std::vector<FontFile> files;
    bool isListed = false;
    uint32_t searchTime = 0; // milliseconds, of all searches together
    std::map<char32_t, FT_FaceRec_*> found;
};
