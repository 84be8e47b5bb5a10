#pragma once

#include "core/YObject.h"
#include "core/text/YString.h"

#include <memory>

struct FT_FaceRec_;

struct YFontStyle {
    bool bold = false;
    bool italic = false;

    bool operator==(const YFontStyle&) const = default;
};

// Whether another style will do where a font lacks the requested one.
enum class YFontMatch { Exact, AnyStyle };

// Names a face of a font file.
class YFontDescriptor : public YObject {
public:
    // A style other than regular, italic or bold becomes part of the face's name: "DejaVu Sans Book".
    virtual void SetFromFace(const FT_FaceRec_& face);

    // Looks among the fonts of this machine, which are listed at the first call in the life of the module.
    // Throws when there is none of that name, or none with an exact style.
    static const YFontDescriptor& FindSystemFont(const YString& name, YFontStyle style, YFontMatch match);

    // The open face of another font of this machine that has the character, in no certain size, or null.
    static FT_FaceRec_* FindSubstitute(char32_t character);

    const YString& GetFilePath() const { return filePath; }
    const YString& GetFaceName() const { return faceName; }
    YFontStyle GetStyle() const { return style; }

protected:
    YString filePath;
    YString faceName;
    YFontStyle style;

private:
    class SystemFonts;
};

// A face that FreeType has open. It must be closed before the module goes, and FreeType with it.
struct CloseFontFace {
    void operator()(FT_FaceRec_* face) const;
};
using YFontFace = std::unique_ptr<FT_FaceRec_, CloseFontFace>;

int32_t OpenFontFile(const YString& path, YFontFace& face); // 0 or FreeType's error
