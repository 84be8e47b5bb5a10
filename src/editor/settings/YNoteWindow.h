#pragma once

#include "gui/window/YWindow.h"

class YEdit;

// Where the user writes a note to the maker. It checks nothing, and remembers no text.
class YNoteWindow : public YWindow {
public:
    // Without a caption it has a standard one. The information stands above the fields, when there is any.
    YNoteWindow(YControl* ownerControl, const YString& name, const YString& title, YContentRef info);

    const YString& GetEmail() const;
    const YString& GetNote() const;

private:
    YEdit* emailEdit;
    YEdit* noteEdit;
};

YContentRef CreateNoteInfo(); // what a note is for
