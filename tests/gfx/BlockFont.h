/*
 * Makes a small bitmap font in memory, so that tests can work out the place of each pixel of a
 * text by hand. MakeBlockFont writes the font as BDF text, and BlockFont keeps that text, loads a
 * YFont from it and sets the size.
 */
#pragma once

#include "gfx/YFont.h"
#include "io/module/Module.h"

#include <string>

// A font in the BDF format whose small letters are blocks of 8 x 8 pixels on the baseline, 10 pixels apart.
// Only "i" is an arrow of 3 x 2 pixels.
inline std::string MakeBlockFont(int ascent, int lineHeight)
{
    // The descent is what the line height leaves below the ascent, so lineHeight should not be
    // less than ascent. The counts must match what follows: 5 properties, and 28 characters, which
    // are tab, space and 26 letters.
    std::string file = "STARTFONT 2.1\n"
                       "FONT -x-Blocks-Medium-R-Normal--10-100-75-75-C-100-ISO10646-1\n"
                       "SIZE "
        + std::to_string(lineHeight)
        + " 72 72\n"
          "FONTBOUNDINGBOX 8 8 0 0\n"
          "STARTPROPERTIES 5\n"
          "FAMILY_NAME \"Blocks\"\n"
          "CHARSET_REGISTRY \"ISO10646\"\n"
          "CHARSET_ENCODING \"1\"\n"
          "FONT_ASCENT "
        + std::to_string(ascent) + "\nFONT_DESCENT " + std::to_string(lineHeight - ascent)
        + "\nENDPROPERTIES\nCHARS 28\n";
    // The bounding box is width, height and the offset from the origin. Every character advances
    // by 10 pixels, even the empty tab and space. rows must end with a line break, as ENDCHAR
    // follows directly.
    const auto add = [&](char character, const char* boundingBox, const char* rows) {
        const std::string code = std::to_string(int{character});
        file += "STARTCHAR c" + code + "\nENCODING " + code + "\nSWIDTH 1000 0\nDWIDTH 10 0\nBBX "
            + boundingBox + "\nBITMAP\n" + rows + "ENDCHAR\n";
    };
    add('\t', "0 0 0 0", "");
    add(' ', "0 0 0 0", "");
    for (char letter = 'a'; letter <= 'z'; ++letter) {
        if (letter == 'i') {
            // Each row fills up a byte from the left: A0 sets the first and third pixel and 40 the
            // second, so the arrow points down. It starts one pixel to the right of the origin.
            add(letter, "3 2 1 0", "A0\n40\n");
        } else {
            add(letter, "8 8 0 0", "FF\nFF\nFF\nFF\nFF\nFF\nFF\nFF\n");
        }
    }
    return file + "ENDFONT\n";
}

struct BlockFont {
    static constexpr int kAscent = 8;

    explicit BlockFont(int lineHeight)
        : data(MakeBlockFont(kAscent, lineHeight))
    {
        font.LoadFromMemory(data.data(), static_cast<int32_t>(data.size()));
        font.SetSize(-lineHeight);
    }

    // The order matters: members are destroyed from the last to the first, so the font goes while
    // its data and the module still exist.
    const YModuleHold module;
    const std::string data;
    YFont font; // goes first
};
