#pragma once

class YXMLItem;

// What the kinds of controls and graphs tell about their use. A control with such help does this:
//
//     void YPiano::CollectHelp(YXMLItem& item)
//     {
//         const YWindowLock lock(*this, YAccess::Read);
//         YControl::CollectHelp(item);
//         WriteBuiltInHelp(item, YHelpKind::Piano);
//     }
//     bool HasBuiltInHelp() const override { return true; }
enum class YHelpKind {
    ProgressBar,
    Edit,
    ComboEdit, // goes on where Edit has ended
    Switcher,
    Tracker,
    IntervalTracker,
    Knob,
    ValueButton,
    Zoomer,
    TabSet,
    Splitter,
    Piano,
    FileSelector,
    SignalGeneratorEditor,
    GraphEditor,
    VectorEditor,

    // These have neither title nor description: they add items to the help of their graph editor.
    EnvelopeGraph,
    IntervalGraph,
    PullPointGraph,
    BandGraph, // goes on where PullPointGraph has ended

    Count
};

// What some of the usage items depend on.
struct YHelpFeatures {
    bool typing = false; // of a value control
    bool horizontalZoom = false; // of a graph editor
    bool verticalZoom = false;
    bool deselectOnClick = false; // of an interval graph
    bool scrolling = false; // of a tab set
};

// Sets the attributes "controlname" and "control" to the title and the description, and appends a
// "controlitem" for each usage item; all are translated.
void WriteBuiltInHelp(YXMLItem& item, YHelpKind kind, YHelpFeatures features = {});
