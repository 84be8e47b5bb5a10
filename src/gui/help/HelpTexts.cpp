/*
 * Holds the built-in help for the kinds of control in one constant table, and writes the row of a
 * chosen kind into an XML item. The row supplies a title and a description as attributes, where it
 * has them, and its usage lines as sub-items. A line can depend on a feature, and the features
 * passed in decide whether it is written. The texts stay untranslated in the table and are
 * translated only while the item is written. Lines that several kinds share are constants of their
 * own, so that each has a single translation key.
 */
#include "gui/help/HelpTexts.h"

#include "core/text/Translation.h"
#include "io/xml/YXMLItem.h"

#include <algorithm>

// The texts are the keys of their translations, so even their slips stay as they are.

namespace {

// The condition under which a usage line is shown, which IsMet tests against the features of the
// control. AnyZoom is content with one direction of zoom, while BothZooms needs the two together.
// So a graph editor with horizontal zoom alone gets the line about zoomers, but not the three
// about the mouse wheel, the rectangle and scrolling.
enum class Needs { Nothing, Typing, AnyZoom, BothZooms, DeselectOnClick, Scrolling };

// Both members have defaults. An entry written with its text alone is therefore shown whatever the
// features are, and a slot that a row leaves out has a null text, which marks it as unused. The
// texts are string literals, so nobody has to free them.
struct UsageItem {
    const char* text = nullptr;
    Needs needs = Needs::Nothing;
};

// Title and description must be both set or both null, because the writer tests the title alone
// before it reads the two. Null ones make a row that adds usage lines only, as the four graph
// kinds at the end of the table do. Seven slots are just enough for the longest row, that of the
// interval tracker; an eighth line does not compile until the array grows.
struct KindHelp {
    YHelpKind kind;
    const char* title;
    const char* description;
    UsageItem items[7]; // up to the first without a text
};

// Shared by the tracker and the interval tracker, so a change shows in both. The adjacent literals
// join into one string, and that whole string is the translation key: the lines may be broken
// elsewhere, but a changed space or letter makes another key.
constexpr const char* kTrackerDescription =
    "Tracker, also called a slider, is an alternative to the common knob. It is typically quite small, easy "
    "to use and capable of high precision, and in most cases it shows the edited value at once, as text or "
    "in a similar form.";

// Used by the tracker, the knob and the value button. The interval tracker has its own lines
// instead, because there the left button moves the bottom limit and the right button the top one.
constexpr UsageItem kDrag{"<control>Click/drag using left mouse button</control> to change the value."};
// Used by the knob and the value button. The tracker makes an exception for its number, and in the
// interval tracker the right button drags the top limit, so neither can share this line.
constexpr UsageItem kReset{"<control>Right mouse button</control> selects the default value."};
// Used by the tracker and the value button. The knob has a line of its own, which names no middle
// button and does not call the drag vertical.
constexpr UsageItem kFineSteps{
    "<control>Mouse wheel</control>, <control>arrow keys</control> and vertical dragging with the "
    "<control>middle mouse button</control>, or with the <control>left mouse button while holding "
    "Ctrl</control>, modify the value more accurately."};
// For the kinds with a single value: tracker, knob and value button. The interval tracker words
// these keys differently, since with Alt they act on its top limit.
constexpr UsageItem kLimits{
    "<control>Home</control> and <control>End</control> keys set the lowest and the highest value. In the "
    "window of your host they do so only when the <control>Tab</control> key has brought you to the control, "
    "since your host uses them too."};
// Used by the tracker, the interval tracker and the knob. The row of the value button does not
// mention undoing a drag.
constexpr UsageItem kUndoDrag{
    "<control>Esc or Backspace keys</control> restore the original value when hit during dragging."};

// The rows may stand in any order, since they are looked up by their kind, but the lines within a
// row are written in the order given here. Empty braces make a kind that has a title and a
// description and no usage lines. When a line is left out for want of a feature, the others keep
// their order: without typing, the interval tracker shows five of its seven lines.
constexpr KindHelp kKinds[] = {
    {YHelpKind::ProgressBar, "Progress-bar",
        "Progress-bar shows the state of a time-consuming operation, which ends when the percentage reaches "
        "100%.",
        {}},

    {YHelpKind::Edit, "Edit",
        "Edit control is the standard way to specify any kind of text string. It can limit the length of the "
        "text or the set of allowed characters.",
        {
            {"<control>Shift+arrows/home/end</control> changes the selection."},
            {"<control>Ctrl+C</control> copies the selected text to the clipboard."},
            {"<control>Ctrl+V</control> pastes text from the clipboard at the cursor, in place of the "
             "selected text."},
            {"<control>Ctrl+A</control> selects the whole text."},
            {"<control>Ctrl+Tab</control> inserts a tabulator character. This combination is offered because "
             "the tab key alone moves the keyboard focus to the next control."},
        }},

    {YHelpKind::ComboEdit, "Combo-edit",
        "Combo-edit is editable like a normal edit, and a button on its right side shows a menu of "
        "predefined values.",
        {
            {"<control>Up, Down or Space key</control> or a click on the button shows the menu."},
        }},

    {YHelpKind::Switcher, "Switcher",
        "Switcher is an alternative to tracker or knob controls, but it has only a limited set of values.",
        {
            {"<control>Left mouse button</control> shows a menu that lists all possible values. This may be "
             "unavailable when the number of possible values is too high."},
            {"<control>Up</control> and <control>down</control> arrow keys, the <control>buttons</control> "
             "in the control and the <control>mouse-wheel</control> increase or decrease the value."},
        }},

    {YHelpKind::Tracker, "Tracker", kTrackerDescription,
        {
            kDrag,
            {"<control>Right mouse button</control> selects the default value, but not over the number."},
            kFineSteps,
            kLimits,
            kUndoDrag,
            {"<control>Left mouse button</control> over the number, or with <control>Shift</control>, lets "
             "you edit the value as text.",
                Needs::Typing},
        }},

    {YHelpKind::IntervalTracker, "Interval tracker", kTrackerDescription,
        {
            {"<control>Click/drag using left mouse button</control> to change the bottom limit."},
            {"<control>Shift + left mouse button</control> lets you edit the bottom value as text.",
                Needs::Typing},
            {"<control>Click/drag using right mouse button</control> to change the top limit."},
            {"<control>Shift + right mouse button</control> lets you edit the top value as text.",
                Needs::Typing},
            {"<control>Mouse wheel</control>, <control>arrow keys</control> and vertical dragging with the "
             "<control>middle mouse button</control>, or with the <control>left mouse button while holding "
             "Ctrl</control>, modify the bottom limit more accurately."},
            kUndoDrag,
            {"<control>Home key</control> sets the minimal possible value and <control>End key</control> the "
             "maximal one, both for the bottom limit. Hold the <control>Alt key</control> to do the same "
             "with the top limit."},
        }},

    {YHelpKind::Knob, "Knob", "Knob is an alternative to trackers, which simulates physical knobs.",
        {
            kDrag,
            kReset,
            {"<control>Mouse wheel</control>, <control>arrow keys</control> and dragging with the "
             "<control>left mouse button while holding Ctrl</control> modify the value more accurately."},
            kLimits,
            kUndoDrag,
            {"<control>Shift + left mouse button</control> lets you edit the value as text.", Needs::Typing},
        }},

    {YHelpKind::ValueButton, "Value button",
        "Value button is an alternative to the tracker, whose main advantage is its very small size. In some "
        "cases it serves only as a clickable item that shows a menu when clicked. The mouse wheel and the "
        "other controls still work then.",
        {
            kDrag,
            kReset,
            kFineSteps,
            kLimits,
            {"<control>Shift + left mouse button</control> or a <control>double-click using left mouse "
             "button</control> lets you edit the value as text.",
                Needs::Typing},
        }},

    {YHelpKind::Zoomer, "Zoomer", "Zoomer provides a simple way to zoom and move in an enlargeable view. ",
        {
            {"<control>Plus (+) button</control> zooms in."},
            {"<control>Minus (-) button</control> zooms out."},
            {"<control>Slash (/) button</control> zooms to the default ratio, which typically means fully "
             "out."},
        }},

    {YHelpKind::TabSet, "Tab-set", "Tab-set switches between pages.",
        {
            {"<control>Left mouse button</control> selects a tab."},
            {"<control>Right mouse button</control> shows a menu of all the tabs, which is useful when there "
             "are too many of them to fit in the control.",
                Needs::Scrolling},
            {"<control>Left and right arrows</control> select the neighboring tab."},
            {"Click on one of the buttons on the border to scroll in the control and show currently "
             "invisible tabs.",
                Needs::Scrolling},
        }},

    {YHelpKind::Splitter, "Splitter",
        "Splitter is typically used to subdivide an area between multiple editors. ",
        {
            {"<control>Drag a separator</control> to resize a row or column."},
            {"<control>Drag a crossing of two separators</control> to resize all affected rows and columns."},
        }},

    {YHelpKind::Piano, "Piano", "Piano marks a set of keys.",
        {
            {"<control>Left mouse button</control> marks or unmarks a key."},
            {"<control>Mouse-wheel</control> or <control>border buttons</control> scroll the piano if it "
             "cannot fit."},
        }},

    {YHelpKind::FileSelector, "File selector",
        "File selector holds a directory tree for moving through the file system. It is often limited to a "
        "subtree to keep things organized. Next to the tree stands the list of files of the selected "
        "directory. A splitter between the two changes their sizes.",
        {}},

    {YHelpKind::SignalGeneratorEditor, "Signal-generator editor",
        "Signal generator is a way to choose a custom shape. Click on the shape with the right mouse button "
        "to choose one of the predefined shapes. The main shape tracker selects a combination of adjacent "
        "signals, which gives an endless number of shapes. Custom shapes combine the selected signal with "
        "anything that you draw with envelopes. The result can be combined with a full step sequencer. "
        "Smoothing softens abrupt edges, such as those of the step sequencer. Advanced features give more "
        "complex transformations, harmonics and more.",
        {}},

    {YHelpKind::GraphEditor, "Graph editor", "Graph editor shows and edits one or more graphs.",
        {
            {"<control>Zoomers</control> below and on the right control zoom and position of the view.",
                Needs::AnyZoom},
            {"<control>Mouse wheel</control> zooms in or out. <control>Alt + right button double "
             "click</control> zooms in, and <control>Alt + left button double click</control> zooms out. The "
             "keys with the <control>numbers 0 to 9</control> set the zoom level directly.",
                Needs::BothZooms},
            {"<control>Drag a rectangle using the left mouse button while holding Alt</control> zooms into "
             "the selected rectangle if possible.",
                Needs::BothZooms},
            {"<control>Drag using the left mouse button while holding Alt and Ctrl</control> to scroll the "
             "view. This is not possible when it is fully zoomed out.",
                Needs::BothZooms},
        }},

    {YHelpKind::VectorEditor, "Vector editor",
        "Vector editor is a simple control used to specify a 2D vector.",
        {
            {"<control>Click/drag using left mouse button</control> to set the vector direction."},
        }},

    {YHelpKind::EnvelopeGraph, nullptr, nullptr,
        {
            {"<control>Left mouse button</control> selects points. On a <i>point</i> it drags that point or "
             "the whole selection, on a <i>curvature circle</i> its tension, on a <i>line</i> both of its "
             "end points, and on a <i>smoothing controller</i> its size. Hold <control>Shift</control> to "
             "drag points more finely, or press <control>Ctrl</control> while you drag a line. Hold "
             "<control>Ctrl</control> from the start to create a new point and remove the points above or "
             "below it."},
            {"<control>Left mouse button double click</control> creates a new point. On a <i>point</i> it "
             "removes that point instead, on a <i>curvature circle</i> it sets zero tension, and on a "
             "<i>smoothing controller</i> it sets zero size."},
            {"<control>Right mouse button</control> shows a context menu for the object under the cursor or "
             "for the whole selection. A drag while holding <control>Ctrl</control> removes the points above "
             "or "
             "below."},
            {"<control>Middle mouse button</control> drag creates a new point and removes the points above "
             "or below. It is the same as a drag using the left mouse button while holding Ctrl."},
            {"<control>Mouse wheel</control> over a <i>point</i> changes its <i>smoothing controller</i>; "
             "over a selected point it changes that of the whole selection."},
            {"<control>Ctrl+A</control> selects all points. <control>Delete</control> deletes the selected "
             "points."},
        }},

    {YHelpKind::IntervalGraph, nullptr, nullptr,
        {
            {"<control>Left mouse button</control> selects an interval. The interval limits and vertical "
             "values can be dragged. Drag the band center point to move or resize the whole interval. Hold "
             "<control>Ctrl</control> for more precision."},
            {"<control>Left mouse button click on a selected interval</control> deselects the interval.",
                Needs::DeselectOnClick},
            {"<control>Mouse wheel</control> modifies the vertical value of the interval."},
        }},

    {YHelpKind::PullPointGraph, nullptr, nullptr,
        {
            {"<control>Left mouse button</control> drags a <i>point</i> or a <i>point width</i>. Hold "
             "<control>Ctrl</control> for more accuracy. Hold <control>Shift</control> to keep the X "
             "coordinate and move in Y only. Press <control>Alt</control> during the drag to keep the Y "
             "coordinate and move in X only."},
            {"<control>Left mouse button double-click</control> enables or disables the point."},
            {"<control>Mouse wheel</control> changes a <i>point width</i>. Hold <control>Ctrl</control> for "
             "more accuracy."},
        }},

    {YHelpKind::BandGraph, nullptr, nullptr,
        {
            {"<control>Right mouse button</control> shows the settings of a band, such as its filter type."},
        }},
};
// The lookup relies on a row for each kind, so a kind added to the enum without one stops the
// build here. Only the numbers are compared, so each kind must have exactly one row: a second row
// for one kind would hide that another is missing.
static_assert(std::size(kKinds) == static_cast<size_t>(YHelpKind::Count));

// Answers whether a usage line applies to a control with these features. It looks at nothing else,
// so the same features give the same lines for each control of a kind.
bool IsMet(Needs needs, YHelpFeatures features)
{
    // There is no default label, so a compiler that checks switches can point out a condition that
    // was added to the enum but not here. Without a case of its own, such a condition would reach
    // the final return, and its line would always be shown.
    switch (needs) {
    case Needs::Nothing: break;
    case Needs::Typing: return features.typing;
    case Needs::AnyZoom: return features.horizontalZoom || features.verticalZoom;
    case Needs::BothZooms: return features.horizontalZoom && features.verticalZoom;
    case Needs::Scrolling: return features.scrolling;
    case Needs::DeselectOnClick: return features.deselectOnClick;
    }
    return true;
}

} // namespace

// Adds the help to what the item already holds and removes nothing, so the usage lines of a second
// call follow those of the first. The kind must be one that has a row, which Count does not. A
// tab-set without scrolling, for example, gets its title, its description and two sub-items, for
// the left button and the arrows.
void WriteBuiltInHelp(YXMLItem& item, YHelpKind kind, YHelpFeatures features)
{
    // The result is dereferenced without a test for the end of the table, which is why the table
    // must hold a row for each kind that a caller can pass.
    const KindHelp& help = *std::ranges::find(kKinds, kind, &KindHelp::kind);
    // For a row without a title both attributes are left as they are, so a title that the caller
    // has set before stays in place.
    if (help.title) {
        item.SetAttribute("controlname", TranslateText(help.title));
        item.SetAttribute("control", TranslateText(help.description));
    }
    // All seven slots are visited, and the empty ones are passed over instead of ending the loop.
    // As rows are filled from the front, this comes to the same as stopping at the first empty
    // slot.
    for (const UsageItem& usage : help.items) {
        // The null test comes first because an unused slot has the condition Nothing, which IsMet
        // accepts, so its null text would otherwise go on to the translation.
        if (usage.text && IsMet(usage.needs, features)) {
            item.AddSubItem("controlitem").SetText(TranslateText(usage.text));
        }
    }
}
