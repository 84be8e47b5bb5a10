#pragma once

#include "gfx/YFont.h"
#include "io/Module.h"

#include <string>

// A bitmap font whose letters are blocks of 8 x 8 pixels on the baseline, 10 pixels apart, "i" an arrow of
// 3 x 2, and blanks and all else empty.
class BlockFont {
public:
    explicit BlockFont(int lineHeight)
        : data(MakeFile(lineHeight))
    {
        font.LoadFromMemory(data.data(), static_cast<int32_t>(data.size()));
        font.SetSize(-lineHeight);
    }

    static constexpr int kAscent = 8;

private:
    static std::string MakeFile(int lineHeight)
    {
        std::string file =
            "STARTFONT 2.1\nFONT -x-Blocks-Medium-R-Normal--10-100-75-75-C-100-ISO10646-1\nSIZE "
            + std::to_string(lineHeight)
            + " 72 72\nFONTBOUNDINGBOX 8 8 0 0\nSTARTPROPERTIES 5\nFAMILY_NAME \"Blocks\"\nCHARSET_REGISTRY "
              "\"ISO10646\"\nCHARSET_ENCODING \"1\"\nFONT_ASCENT "
            + std::to_string(kAscent) + "\nFONT_DESCENT " + std::to_string(lineHeight - kAscent)
            + "\nENDPROPERTIES\nCHARS 28\n";
        const auto add = [&](char character, const std::string& image) {
            const std::string code = std::to_string(int{character});
            file += "STARTCHAR c" + code + "\nENCODING " + code + "\nSWIDTH 1000 0\nDWIDTH 10 0\nBBX " + image
                + "ENDCHAR\n";
        };
        add('\t', "0 0 0 0\nBITMAP\n");
        add(' ', "0 0 0 0\nBITMAP\n");
        for (char letter = 'a'; letter <= 'z'; ++letter) {
            add(letter,
                letter == 'i' ? "3 2 1 0\nBITMAP\nA0\n40\n"
                              : "8 8 0 0\nBITMAP\nFF\nFF\nFF\nFF\nFF\nFF\nFF\nFF\n");
        }
        return file + "ENDFONT\n";
    }

    const YModuleHold module; // keeps FreeType until the font is unloaded
    const std::string data;

public:
    YFont font;
};
