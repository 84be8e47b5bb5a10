/*
 * Reads name and style from FreeType faces and finds installed fonts by them. The first search
 * opens the files of the system's font folder, keeps a descriptor of each readable one and sorts
 * them; later searches go straight to that list. The list and the substitute fonts share one
 * object that the module instance owns.
 */
#include "gfx/YFontDescriptor.h"

#include "core/containers/Sorting.h"
#include "core/containers/YList.h"
#include "core/files/DirectorySearch.h"
#include "core/files/SystemFolders.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "core/text/YCharBuffer.h"
#include "gfx/YSubstituteFonts.h"
#include "io/module/Module.h"
#include "windows/kernel/Machine.h"

#include <ft2build.h>
#include FT_FREETYPE_H

void YFontDescriptor::SetFromFace(const FT_FaceRec_& face)
{
    faceName = YString::CopyFromChars(face.family_name);
    const YString styleName = YString::CopyFromChars(face.style_name);
    const auto isStyle = [&](const char* name) { return CompareNoCase(styleName, name) == 0; };
    // The whole style name is compared, so "Bold Italic" joins the face name too, while the flags
    // below still set both styles.
    if (!styleName.IsEmpty() && !isStyle("regular") && !isStyle("italic") && !isStyle("bold")) {
        faceName.Append(" ").Append(styleName);
    }
    style.bold = face.style_flags & FT_STYLE_FLAG_BOLD;
    style.italic = face.style_flags & FT_STYLE_FLAG_ITALIC;
}

class YFontDescriptor::SystemFonts : public YObject {
public:
    static SystemFonts& Get()
    {
        // This slot must hold nothing but a SystemFonts, because the cast below is unchecked.
        // Creating the object lists no fonts yet.
        std::unique_ptr<YObject>& fonts = GetModuleInstance().systemFonts;
        if (!fonts) {
            fonts = std::make_unique<SystemFonts>();
        }
        return static_cast<SystemFonts&>(*fonts);
    }

    const YFontDescriptor& Find(const YString& name, YFontStyle style, YFontMatch match)
    {
        // The flag is set before listing starts, so the folder is read once at most, and a font
        // installed later is not found.
        if (!std::exchange(areListed, true)) {
            ListFonts();
        }
        // Must order names as Compare does, or the binary search misses fonts that are there.
        const auto isBefore = [](const YFontDescriptor* font, const YString& key) {
            return CompareNoCase(font->faceName, key) < 0;
        };
        const auto hasName = [&](const YFontDescriptor* const* font) {
            return font != fonts.end() && CompareNoCase((*font)->faceName, name) == 0;
        };
        const auto first = std::lower_bound(fonts.begin(), fonts.end(), name, isBefore);
        if (!hasName(first)) {
            throw TranslatedError(YErrorKind::General, "Font {0} was not found in the system.", name);
        }
        for (auto font = first; hasName(font); ++font) {
            if ((*font)->style == style) {
                return **font;
            }
        }
        if (match == YFontMatch::Exact) {
            throw TranslatedError(
                YErrorKind::General, "Font {0} was not found in the system with correct styles.", name);
        }
        // The face with the fewest styles: a search for bold that meets only regular and italic
        // gets regular.
        return **first;
    }

    YSubstituteFonts substitutes;

private:
    void ListFonts()
    {
        YStringList files;
        RunGuarded("YFont::FindSystemFont",
            [&] { ListFiles({.files = true}, {}, GetSystemFolder(YSystemFolder::Fonts), true, files); });
        for (const YString& file : files) {
            // Files that FreeType cannot open are passed over. The face closes after each round,
            // as the descriptor needs only its path, name and style.
            if (YFontFace face; OpenFontFile(file, face) == 0) {
                YFontDescriptor* const font = fonts.Add(std::make_unique<YFontDescriptor>());
                font->filePath = file;
                font->SetFromFace(*face);
            }
        }
        QuickSortRange(fonts.GetItems(), 0, fonts.GetCount() - 1, Compare);
    }

    static int Compare(const YFontDescriptor* a, const YFontDescriptor* b)
    {
        const int order = CompareNoCase(a->faceName, b->faceName);
        // Regular counts 0, bold or italic 1, both together 2.
        return order != 0 ? order : (a->style.bold + a->style.italic) - (b->style.bold + b->style.italic);
    }

    // The first face of every font file, sorted by name; within a name the regular face comes first.
    YList<YFontDescriptor> fonts;
    bool areListed = false;
};

const YFontDescriptor& YFontDescriptor::FindSystemFont(
    const YString& name, YFontStyle style, YFontMatch match)
{
    return SystemFonts::Get().Find(name, style, match);
}

FT_FaceRec_* YFontDescriptor::FindSubstitute(char32_t character)
{
    return SystemFonts::Get().substitutes.Find(character);
}

void CloseFontFace::operator()(FT_FaceRec_* face) const { FT_Done_Face(face); }

int32_t OpenFontFile(const YString& path, YFontFace& face)
{
    const std::string nativePath = Machine::NativePath(path.ToWideChars().GetWideChars());
    FT_Face opened = nullptr;
    // Index 0 is the first face, the only one reached in a file that holds several. On failure the
    // caller's face ends up empty.
    const FT_Error error = FT_New_Face(FontLibrary, nativePath.c_str(), 0, &opened);
    face.reset(opened);
    return error;
}
