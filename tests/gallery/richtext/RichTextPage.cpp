/*
 * Shows samples of the rich text markup in a window, one table row for each topic. The constructor
 * joins the topics into a single markup string, has SetDORU put it into an empty content, and
 * gives that content to a control that serves as the window's client. Two pages show the same text
 * at different least sizes, so that wrapping can be compared.
 */
#include "gui/window/ContentLoading.h"
#include "gui/window/YControlContent.h"
#include "gui/window/YWindow.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

// The order here is the order of the rows. A new entry needs no other change, since the
// constructor loops over the whole array.
const struct {
    // Goes into the markup as it is, so a character with a meaning in markup would have to be
    // escaped here.
    const char* title;
    // Placed in the second cell of the topic's row. Several samples leave paragraphs or cells open
    // at their end, and the end of the row follows right after them.
    const char* markup;
} kTopics[] = {
    {"Fonts",
        "Normal, <b>bold, <normal>normal again,</normal></b> <i>italic,</i> <s>small</s><p><l1>large 1,</l1> "
        "<l2>large 2,</l2> <l3>large 3</l3> and <l4>large 4</l4>"},
    {"Colours",
        "<cred>Red, <cd>text,</cd></cred> <cgreen>green,</cgreen> <cblue>blue,</cblue> "
        "<alpha value=140>faint</alpha> and <ci> inverted </ci>"
        "<p fill=9AA4B2><clight>Light</clight> <cdark>and dark on a fill</cdark>"
        "<p fillalpha=28>On the text colour, faintly<p invert=1>An inverted paragraph"},
    {"Alignment",
        "<left>Left,&#10;with a line feed<center>Centre<right>Right"
        "<justify>Justified: every line that wraps is stretched to the full width, however wide the window "
        "is made, and only the last line of the paragraph keeps its own length, as this one does."},
    {"Lists",
        "<li size=1>A small bullet</li><li>The usual one, before a text that is long enough to wrap as soon "
        "as the window is made a little narrower than it starts<li size=3>A list in a list</li></li>"},
    {"Tables",
        "<tr border=1 borderalpha=50 padding=3 cellspaces=3 height=64>"
        "<td autosize=1 fillalpha=18>Top<td width=60 valign=center fill=20574E>Centre"
        "<td width=20% valign=bottom invert=1>Bottom<td border=1 borderalpha=50>A nested row:"
        "<tr cellspaces=2><td fillalpha=18>one<td fillalpha=18>two<td fillalpha=18>three</tr></tr>"},
    {"Lines",
        "<hline hspace=0><hline size=3 color=highlight hspace=0 vspace=3 width=50% align=center>"
        "<hline color=red alpha=255 hspace=0 width=80 align=right>"},
    {"Bars",
        "<tr height=20 cellspaces=6><td width=40 padding=0><rectangle width=100% height=16 color=E8B45A "
        "bordercolor=E8EAEE><td padding=0><indicator width=100% height=16 value=0.7 color=3DA393 "
        "bordercolor=707D8F><td padding=0><indicator width=100% height=16 min=-1 value=-0.5 color=6AAAF0 "
        "bordercolor=707D8F></tr>"},
    {"Pictures",
        "Icons <img icon=save> in <img icon=process> the <img icon=help> text"
        "<p><img bitmap=yes> <img bitmap=notice> <img bitmap=exclamation> <img icon=up valign=top> <img "
        "icon=eye> <img icon=down valign=bottom>"},
    {"Tag sets",
        "<tagset name=key><b><cgreen></tagset>Press <key>F1</key> for help and <key>Esc</key> to leave."},
};

class YRichTextWindow : public YWindow {
public:
    explicit YRichTextWindow(YSize least)
        : YWindow({}, "Rich text")
    {
        YString markup;
        for (const auto& [title, shown] : kTopics) {
            // The fixed width of the title cell lets the samples start at the same place in each
            // row, and the single line keeps a title from wrapping.
            markup.Append("<tr padding=3><td width=76><left singleline=1><b>").Append(title);
            markup.Append("</b><td>").Append(shown).Append("</tr>");
        }
        // Starts with no text and no flags; the markup is put in by the next call.
        YContentRef content = YContentData::CreateWithText({}, 0);
        SetDORU(content.MakeWritable(), markup);
        content.MakeWritable().alignment = YAlignment::LeftTop;
        auto& text = Add<YControlContent>("text", content);
        text.SetStyleElementKind(false);
        SetClientControl(&text);
        text.plastic = true;
        // The only thing in which the two pages differ.
        minClientSize = least;
    }
};

const YGalleryPage wide("rich-text", [] { return std::make_unique<YRichTextWindow>(YSize{600, 480}); });
// Narrower by 180 and taller by 80 than the other page, so long lines wrap sooner and have more
// height to wrap into.
const YGalleryPage narrow("rich-text-narrow", [] {
    return std::make_unique<YRichTextWindow>(YSize{420, 560});
});

} // namespace
