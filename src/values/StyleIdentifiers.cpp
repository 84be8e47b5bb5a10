/*
 * Ties the enumerations of windows, controls and styles to the words of styles and layouts. One
 * part hands out tables, chosen by the type of the argument, for the parsers and name getters of
 * the header. The other parses alignments, bitmap fills and color operations with tables of its
 * own, through ParseRequired. In both, the position of a name is the number of its member, so the
 * names must keep the order of the enumerators.
 */
#include "values/StyleIdentifiers.h"

#include "core/YException.h"
#include "core/text/YFormatter.h"
#include "values/YIdentifierIndex.h"

const YIdentifierTable& IdentifiersOf(YControlType)
{
    // Text and member meet by position only: "hscrollbar" stands at 12, which is HScrollBar. A
    // name put in the middle without its enumerator would shift all that follow.
    static constexpr YIdentifierIndex identifiers(
        {"empty", "nobackground", "window", "panel", "control", "static", "button", "captionbutton",
            "checkbox", "tracker", "rotator", "knob", "hscrollbar", "vscrollbar", "edit", "switcher",
            "progressbar", "listbox", "treecontrol", "tabset", "menu", "menubar"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YCaptionType)
{
    static constexpr YIdentifierIndex identifiers({"none", "small", "normal", "large"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YModalValue)
{
    static constexpr YIdentifierIndex identifiers({"none", "ok", "cancel", "yes", "no"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YCheckBoxState)
{
    static constexpr YIdentifierIndex identifiers({"off", "on", "grayed"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YHorizontalObjectLayout)
{
    // Left is 0 and center 1 here, while ParseAlignment's table has center at 0 and left at 1, so
    // an index of one does not fit the other.
    static constexpr YIdentifierIndex identifiers({"Left", "Center", "Right"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YVerticalObjectLayout)
{
    static constexpr YIdentifierIndex identifiers({"Top", "Center", "Bottom"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YStdIcon)
{
    // Some texts differ from their enumerators, such as "mul" at 14 for Multiply and "div" at 15
    // for Divide, so go by position when changing one.
    static constexpr YIdentifierIndex identifiers(
        {"left", "right", "up", "down", "add", "delete", "moveup", "movedown", "duplicate", "report", "list",
            "eye", "plus", "minus", "mul", "div", "close", "maximize", "unmaximize", "minimize", "help",
            "collapse", "load", "save", "saveas", "deletefile", "directory", "directoryup", "cancel", "ok",
            "default", "enable", "pencil", "selector", "eraser", "arrow", "clipboardcopy", "clipboardpaste",
            "process", "play", "pause", "zoomin", "zoomout", "zoomdefault", "bullet1", "bullet2", "bullet3",
            "checkboxoff", "checkboxon", "checkboxgrayed", "www", "mail", "phone"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YStdBitmap)
{
    static constexpr YIdentifierIndex identifiers({"yes", "no", "notice", "question", "exclamation"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YStdCursor)
{
    static constexpr YIdentifierIndex identifiers({"arrow", "wait", "cross", "ibeam", "link", "no", "pen",
        "eraser", "selection", "move", "size", "arrowud", "arrowlr", "hollow"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YStdFont)
{
    static constexpr YIdentifierIndex identifiers(
        {"normal", "bold", "italic", "small", "large1", "large2", "large3", "large4"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YStdColor)
{
    static constexpr YIdentifierIndex identifiers(
        {"text", "shape", "highlight", "light", "dark", "red", "green", "blue"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YStdMetric)
{
    // Here too the position counts, not the wording: "xspaceinmcontent" at 2 is ContentSpaceX, and
    // "defaultlistboxitemheight" at 6 is ListBoxItemHeight.
    static constexpr YIdentifierIndex identifiers({"deflayoutspace", "scrollerlayoutspace",
        "xspaceinmcontent", "yspaceinmcontent", "xborderinmcontent", "yborderinmcontent",
        "defaultlistboxitemheight", "listboxitemcheckboxsize", "defaulttreeitemheight",
        "treeitemcheckboxsize", "alphaenabled", "alphadisabled", "tabsetleftsize", "tabsetrightsize",
        "tabsetoverlapsize", "menubarleftsize", "menubarrightsize", "menubaroverlapsize", "checkboxiconsize",
        "maxstdiconsizex", "maxstdiconsizey", "maxstdbitmapsizex", "maxstdbitmapsizey", "hsplittersize",
        "vsplittersize", "windowbordersizex", "windowbordersizey"});
    return identifiers;
}

namespace {

// An empty text gives `withoutText`, before the table is asked; a name that the table lacks
// throws, with the text put into `failure`. The index becomes the member by a plain cast, so the
// table must follow the numbers of E.
template <typename E>
E ParseRequired(const YIdentifierTable& identifiers, const YString& text, E withoutText, const char* failure)
{
    if (text.IsEmpty()) {
        return withoutText;
    }
    const int32_t index = identifiers.Find(text);
    // Without this test, a cast to an enumeration of uint8_t would turn an index of -1 into 255.
    if (index < 0) {
        throw YException(FormatText(failure, text));
    }
    return static_cast<E>(index);
}

} // namespace

// The index is the horizontal part plus four times the vertical one: "right,bottom" is 2 + 4 * 2 =
// 10, which is RightBottom. "yyy" and "xxx" fill 3 and 7, so that "center,top" lands on 4 and
// "center,bottom" on 8.
YAlignment ParseAlignment(const YString& text)
{
    // The third horizontal part stands for nothing, but its places have names.
    static constexpr YIdentifierIndex identifiers({"center,center", "left,center", "right,center", "yyy",
        "center,top", "left,top", "right,top", "xxx", "center,bottom", "left,bottom", "right,bottom"});
    return ParseRequired(
        identifiers, text, YAlignment::Center, "Invalid YAlignment identifier to parse ({0}).");
}

YBitmapFill ParseBitmapFill(const YString& text)
{
    static constexpr YIdentifierIndex identifiers({"Stretch", "HPattern", "VPattern", "Pattern"});
    return ParseRequired(
        identifiers, text, YBitmapFill::Stretch, "Invalid YBitmapFill identifier to parse ({0}).");
}

// No text means Alphablend, the second name, and not "None", which has to be written out.
YColorOp ParseColorOp(const YString& text)
{
    static constexpr YIdentifierIndex identifiers({"None", "Alphablend", "Modulate", "Copy", "Overlay",
        "Color", "Invert", "Add", "Subtract", "Lighten", "Darken", "Difference", "IncContrast", "DecContrast",
        "LightenByContrast", "DarkenByContrast", "AddAndOverflow"});
    return ParseRequired(
        identifiers, text, YColorOp::Alphablend, "Invalid YColorOp identifier to parse ({0}).");
}
