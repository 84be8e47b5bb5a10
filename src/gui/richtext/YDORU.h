#pragma once

#include "gui/richtext/YDORUContainer.h"
#include "gui/richtext/YDORUObject.h"

// A rich text: built once from markup (YDORUParser.h lists the tags), then measured and drawn. A copy has
// items of its own and shares the bitmaps.
//
// Text without a font tag takes `font`, a YStdFont, where -1 counts as the normal one. Nothing is kept from
// one call to the next, so the text follows every change of the style.
class YDORU {
public:
    // Adds to what is there. Broken markup throws, and what was read up to there stays.
    void SetText(const YString& markup);

    // What <img number=KEY> shows. A bitmap must outlive the document and its copies.
    void AddImage(uint32_t key, YDORUPicture picture);
    YBitmap* FindImage(uint32_t key, YDrawer& drawer) const; // or null

    int32_t GetHeight(YDrawer& drawer, int32_t font); // with one line for each paragraph
    int32_t GetNarrowestWidth(YDrawer& drawer, int32_t font); // that breaks no word

    // The smallest width at which the text is no higher; if there is none, the width without wrapping.
    int32_t GetWidthForHeight(YDrawer& drawer, int32_t height, int32_t font);

    // The height, and how much of the width is used.
    YSize GetHeightForWidth(YDrawer& drawer, int32_t width, int32_t font);

    bool IsActive() const { return root.IsActive(); } // whether anything can wrap

    // Text without a colour tag takes `color`, or the drawer's text colour when its alpha is 0. Does not
    // clip.
    void Draw(YDrawer& drawer, const YRect& rectangle, bool inverted, int32_t font, YColor color);

    bool singleLine = false; // for the paragraphs that SetText makes

private:
    struct ImageSlot {
        uint32_t key;
        YDORUPicture picture;
    };

    YDORUContext MakeContext(YDrawer& drawer, int32_t font, YColor color = {}) const;

    YDORUContainer root;
    std::vector<ImageSlot> images;
};

// Markup that shows a name from outside as it is, whatever tags and references it seems to hold.
YString EscapeMarkup(const YString& text);
