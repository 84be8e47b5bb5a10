#pragma once

#include "gui/style/DefinitionValues.h"
#include "gui/style/YImageSet.h"

// The strip at the top of a window or panel, in one of its sizes.
struct YCaptionImages : YImageSet {
    YColor textColor;
    YColorOp textOp = YColorOp::Alphablend;
    YStdFont font = YStdFont::Normal;
    int32_t height = 0; // that the caption takes from the control
    int32_t topBorder = 0; // adds to it, unless the control has the borders of a window
    int32_t stripHeight = 0;
    YRect contentBorders; // between the strip's edges and its text and buttons
    int32_t textOffset = 0; // downwards
    bool bodyStartsBelow = false; // else the strip lies over it
    bool centresText = true;
};

struct YFramedImages {
    YImageSet image;
    YCaptionImages smallCaption;
    YCaptionImages normalCaption;
    YCaptionImages largeCaption;
};

struct YButtonImages {
    YImageSet image;
    YPoint pressedOffset; // of the content
};

struct YCheckBoxImages {
    YImageSet image;
    YImageSet on;
    YImageSet off;
    YImageSet grayed;
};

struct YValueBarImages {
    YImageSet image; // the track
    YImageSet selector; // the part of it that the value covers
    std::optional<YImageSet> valueButton;
    bool selectorOverlays = false; // else the track is left out under it
    int32_t endBorder = 0; // between the ends of the track and those of the range
};

struct YRotaryImages {
    YImageSet image; // the face
    YImageSet selector; // the dot that runs around it
    YImageSet valueButton;
    double baseAngle = 0; // between straight down and each end of the dot's path
    double selectorRatio = 0; // the path's part of the radius
};

struct YScrollBarImages {
    int32_t GetLeastThumbLength() const { return locator.GetNormal().size.y; }

    YImageSet image;
    YImageSet locator; // the thumb
    int32_t arrowSize = 0;
};

struct YItemImages {
    YImageSet image; // the bar
    YImageSet item;
    YImageSet selectedItem;
};

struct YSelectionImages {
    YImageSet selector; // of the current row
    YImageSet selectedItem;
};

// The check marks of rows.
struct YCheckIcons {
    mutable YBitmap on;
    mutable YBitmap off;
    mutable YBitmap grayed;
    uint8_t alpha = 255;
};

struct YTreeColors {
    YColor line;
    YColor fill;
    int32_t crossOffset = 0; // of an expander's sign from its edges
};

// All that a textured style paints with.
struct YControlImages {
    // Throws for what is missing or damaged; a rotator or knob that fails keeps what was read of it.
    static YControlImages Load(YResourceArchive& definition, const YMainColors& mainColors, YZoom zoom);

    // Null for the types that have none.
    const YImageSet* GetBackground(YControlType type) const; // it also gives the type its borders
    const YFramedImages* GetFramedImages(YControlType type) const;
    const YCaptionImages* GetCaptionImages(YControlType type, YCaptionType caption) const;

    YFramedImages window, panel, control, edit, menu;
    YButtonImages button, captionButton;
    YCheckBoxImages checkBox, radioButton;
    YValueBarImages tracker, progressBar;
    YRotaryImages rotator, knob;
    YScrollBarImages horizontalScrollBar, verticalScrollBar;
    YItemImages tabSet, menuBar;
    YCheckIcons checkIcons;
    YSelectionImages listSelection, menuSelection;
    YTreeColors tree;
    YImageSet verticalSplitter, horizontalSplitter;
};
