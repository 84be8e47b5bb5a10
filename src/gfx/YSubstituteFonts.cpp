/*
 * Gives a character an open FreeType face that can draw it. Find answers from its map and on a
 * miss runs Search, which asks the faces already open before it opens further files in order of
 * preference. An opened file leaves a list of its character pages behind, so later searches can
 * pass over it without opening it. The time of opening is summed over all searches, and past the
 * limit just the open faces still serve.
 */
#include "gfx/YSubstituteFonts.h"

#include "core/YException.h"
#include "core/files/DirectorySearch.h"
#include "core/files/Paths.h"
#include "core/files/SystemFolders.h"
#include "core/text/Surrogates.h"
#include "core/text/YStringList.h"

#include <ft2build.h>
#include FT_FREETYPE_H

namespace {

constexpr uint32_t kLongestSearch = 400; // milliseconds
constexpr uint32_t kPageSize = 256; // characters

// Plain sans serif faces look best beside the style's own.
int32_t GetUnlikeness(const YString& path)
{
    const YString name = GetFileName(path);
    const bool isOtherStyle =
        std::ranges::any_of(std::initializer_list<const char*>{"Bold", "Italic", "Oblique", "Light", "Thin",
                                "Black", "Medium", "Condensed", "Mono"},
            [&](const char* style) { return name.FindNoCase(style) >= 0; });
    // Lower is better: "Sans.ttf" gets 0, "Serif.ttf" 1, "SansBold.ttf" 2 and "SerifBold.ttf" 3.
    return (isOtherStyle ? 2 : 0) + (name.FindNoCase("Sans") < 0 ? 1 : 0);
}

std::vector<uint32_t> ListPages(FT_Face face)
{
    std::vector<uint32_t> pages;
    FT_UInt glyph = 0;
    // Setting the low eight bits jumps to the end of the page, so a page is listed once: after
    // 0x41 the search goes on behind 0xFF. The pages come out ascending, as the binary search
    // needs them.
    for (FT_ULong character = FT_Get_First_Char(face, &glyph); glyph != 0;
         character = FT_Get_Next_Char(face, character | (kPageSize - 1), &glyph)) {
        pages.push_back(static_cast<uint32_t>(character / kPageSize));
    }
    return pages;
}

bool IsBlank(char32_t character)
{
    return (character >= 0x2000 && character <= 0x200A) || character == 0x202F || character == 0x205F
        || character == 0x3000;
}

// Coloured characters may be pictures instead.
bool HasOutline(FT_Face face, char32_t character)
{
    const FT_UInt glyph = FT_Get_Char_Index(face, character);
    // Unscaled loading needs no size set on the face. It replaces whatever the face's glyph slot
    // held.
    return glyph != 0 && FT_Load_Glyph(face, glyph, FT_LOAD_NO_SCALE) == 0
        && face->glyph->format == FT_GLYPH_FORMAT_OUTLINE
        && (face->glyph->outline.n_points > 0 || IsBlank(character));
}

} // namespace

FT_FaceRec_* YSubstituteFonts::Find(char32_t character)
{
    // The entry starts as null and stays so when nothing is found, so a failed search is not
    // repeated.
    const auto [known, isNew] = found.try_emplace(character);
    if (isNew) {
        if (!std::exchange(isListed, true)) {
            ListFontFiles();
        }
        const bool isHalfAPair =
            character < 0x10000 && (IsHighSurrogate(character) || IsLowSurrogate(character));
        known->second = isHalfAPair ? nullptr : Search(character);
    }
    return known->second;
}

void YSubstituteFonts::ListFontFiles()
{
    YArray<FileTypeFilter> filters;
    FileTypeFilter& filter = filters.Add({});
    for (const char* extension : {"otc", "otf", "ttc", "ttf"}) {
        filter.extensions.Add(extension);
    }
    YStringList paths;
    RunGuarded("YSubstituteFonts", [&] {
        const auto besideData = [](YSystemFolder makersFolder) {
            return JoinPath(GetDirectoryPart(GetSystemFolder(makersFolder)), "fonts");
        };
        for (const YString& folder : {GetSystemFolder(YSystemFolder::Fonts),
                 besideData(YSystemFolder::UserData), besideData(YSystemFolder::CommonData)}) {
            ListFiles({.files = true, .filters = &filters}, {}, folder, true, paths);
        }
    });
    // The stable sort below keeps this order among equally likely files, whatever order the
    // folders were read in.
    paths.Sort();
    for (const YString& path : paths) {
        files.push_back({path, {}, {}});
    }
    std::ranges::stable_sort(files, {}, [](const FontFile& file) { return GetUnlikeness(file.path); });
}

FT_FaceRec_* YSubstituteFonts::Search(char32_t character)
{
    for (const FontFile& file : files) {
        if (file.face && HasOutline(file.face.get(), character)) {
            return file.face.get();
        }
    }
    FT_FaceRec_* match = nullptr;
    const uint32_t start = timeGetTime();
    for (auto file = files.begin(); !match && file != files.end(); ++file) {
        // Checked before each file, so the last one opened may overrun the limit: with 390 ms used
        // before, 11 ms more end the search.
        if (searchTime + (timeGetTime() - start) > kLongestSearch) {
            break;
        }
        if (!file->pages || std::ranges::binary_search(*file->pages, character / kPageSize)) {
            match = OpenIfItHas(*file, character);
        }
    }
    searchTime += timeGetTime() - start;
    return match;
}

FT_FaceRec_* YSubstituteFonts::OpenIfItHas(FontFile& file, char32_t character)
{
    YFontFace face;
    if (OpenFontFile(file.path, face) != 0 || !FT_IS_SCALABLE(face)) {
        // An empty list, unlike a missing one, matches no page, so this file is not opened again.
        file.pages.emplace();
        return nullptr;
    }
    if (!file.pages) {
        file.pages = ListPages(face.get());
    }
    if (!HasOutline(face.get(), character)) {
        return nullptr;
    }
    // The file entry now owns the face. Pointers handed out stay valid because the entries are not
    // moved after listing.
    file.face = std::move(face);
    return file.face.get();
}
