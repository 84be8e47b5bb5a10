/*
 * Numbers the choices for windows, controls and styles and declares how their names are read. The
 * int32_t enumerations have a table behind IdentifiersOf, which serves the parser and name objects
 * next to them. Alignment, bitmap fill and color operation have a parsing function instead, with a
 * default for an empty text and an exception for an unknown name. In both groups the number of a
 * member is the position of its name in StyleIdentifiers.cpp, so enumerators and names must change
 * together.
 */
#pragma once

#include "core/YColor.h"
#include "values/YIdentifierTable.h"

// The enumerations of windows, controls and styles, each with the names that styles and layouts use.

enum class YControlType : int32_t {
    Empty,
    NoBackground,
    Window,
    Panel,
    Control,
    Static,
    Button,
    CaptionButton,
    CheckBox,
    Tracker,
    Rotator,
    Knob,
    HScrollBar,
    VScrollBar,
    Edit,
    Switcher,
    ProgressBar,
    ListBox,
    TreeControl,
    TabSet,
    Menu,
    MenuBar
};
const YIdentifierTable& IdentifiersOf(YControlType);
inline constexpr YIdentifierParser<YControlType> ParseControlType;
inline constexpr YIdentifierName<YControlType> GetControlTypeName;

enum class YCaptionType : int32_t { None, Small, Normal, Large };
const YIdentifierTable& IdentifiersOf(YCaptionType);
inline constexpr YIdentifierParser<YCaptionType> ParseCaptionType;
inline constexpr YIdentifierName<YCaptionType> GetCaptionTypeName;

// None is 0 and No is 4, so a test against zero is not a test for No.
enum class YModalValue : int32_t { None, OK, Cancel, Yes, No };
const YIdentifierTable& IdentifiersOf(YModalValue);
inline constexpr YIdentifierParser<YModalValue> ParseModalValue;
inline constexpr YIdentifierName<YModalValue> GetModalValueName;

// With three states, a cast to bool would take Grayed for On, as both are nonzero.
enum class YCheckBoxState : int32_t { Off, On, Grayed };
const YIdentifierTable& IdentifiersOf(YCheckBoxState);
inline constexpr YIdentifierParser<YCheckBoxState> ParseCheckBoxState;
inline constexpr YIdentifierName<YCheckBoxState> GetCheckBoxStateName;

// Counts from the left: Left 0, Center 1, Right 2. The horizontal part of YAlignment has Center 0,
// Left 1, Right 2, so a cast between them would swap left and center.
enum class YHorizontalObjectLayout : int32_t { Left, Center, Right };
const YIdentifierTable& IdentifiersOf(YHorizontalObjectLayout);
inline constexpr YIdentifierParser<YHorizontalObjectLayout> ParseHorizontalObjectLayout;
inline constexpr YIdentifierName<YHorizontalObjectLayout> GetHorizontalObjectLayoutName;

// Top, Center and Bottom are 0, 1 and 2, but 4, 0 and 8 in YAlignment, so converting takes a
// mapping and not just a shift.
enum class YVerticalObjectLayout : int32_t { Top, Center, Bottom };
const YIdentifierTable& IdentifiersOf(YVerticalObjectLayout);
inline constexpr YIdentifierParser<YVerticalObjectLayout> ParseVerticalObjectLayout;
inline constexpr YIdentifierName<YVerticalObjectLayout> GetVerticalObjectLayoutName;

enum class YStdIcon : int32_t {
    Left,
    Right,
    Up,
    Down,
    Add,
    Delete,
    MoveUp,
    MoveDown,
    Duplicate,
    Report,
    List,
    Eye,
    Plus,
    Minus,
    Multiply,
    Divide,
    Close,
    Maximize,
    Unmaximize,
    Minimize,
    Help,
    Collapse,
    Load,
    Save,
    SaveAs,
    DeleteFile,
    Directory,
    DirectoryUp,
    Cancel,
    OK,
    Default,
    Enable,
    Pencil,
    Selector,
    Eraser,
    Arrow,
    ClipboardCopy,
    ClipboardPaste,
    Process,
    Play,
    Pause,
    ZoomIn,
    ZoomOut,
    ZoomDefault,
    Bullet1,
    Bullet2,
    Bullet3,
    // The three check box icons stand in the order of YCheckBoxState: 47 + 0 is off, 47 + 1 on and
    // 47 + 2 grayed.
    CheckBoxOff,
    CheckBoxOn,
    CheckBoxGrayed,
    WWW,
    Mail,
    Phone
};
const YIdentifierTable& IdentifiersOf(YStdIcon);
inline constexpr YIdentifierParser<YStdIcon> ParseStdIcon;
inline constexpr YIdentifierName<YStdIcon> GetStdIconName;

enum class YStdBitmap : int32_t { Yes, No, Notice, Question, Exclamation };
const YIdentifierTable& IdentifiersOf(YStdBitmap);
inline constexpr YIdentifierParser<YStdBitmap> ParseStdBitmap;
inline constexpr YIdentifierName<YStdBitmap> GetStdBitmapName;

enum class YStdCursor : int32_t {
    Arrow,
    Wait,
    Cross,
    IBeam,
    Link,
    No,
    Pen,
    Eraser,
    Selection,
    Move,
    Size,
    ArrowUpDown,
    ArrowLeftRight,
    Hollow
};
const YIdentifierTable& IdentifiersOf(YStdCursor);
inline constexpr YIdentifierParser<YStdCursor> ParseStdCursor;
inline constexpr YIdentifierName<YStdCursor> GetStdCursorName;

enum class YStdFont : int32_t { Normal, Bold, Italic, Small, Large1, Large2, Large3, Large4 };
const YIdentifierTable& IdentifiersOf(YStdFont);
inline constexpr YIdentifierParser<YStdFont> ParseStdFont;
inline constexpr YIdentifierName<YStdFont> GetStdFontName;

enum class YStdColor : int32_t { Text, Shape, Highlight, Light, Dark, Red, Green, Blue };
const YIdentifierTable& IdentifiersOf(YStdColor);
inline constexpr YIdentifierParser<YStdColor> ParseStdColor;
inline constexpr YIdentifierName<YStdColor> GetStdColorName;

enum class YStdMetric : int32_t {
    LayoutSpace,
    ScrollerLayoutSpace,
    ContentSpaceX,
    ContentSpaceY,
    ContentBorderX,
    ContentBorderY,
    ListBoxItemHeight,
    ListBoxCheckBoxSize,
    TreeItemHeight,
    TreeCheckBoxSize,
    AlphaEnabled,
    AlphaDisabled,
    TabSetLeftSize,
    TabSetRightSize,
    TabSetOverlapSize,
    MenuBarLeftSize,
    MenuBarRightSize,
    MenuBarOverlapSize,
    CheckBoxIconSize,
    MaxStdIconSizeX,
    MaxStdIconSizeY,
    MaxStdBitmapSizeX,
    MaxStdBitmapSizeY,
    HSplitterSize,
    VSplitterSize,
    WindowBorderSizeX,
    WindowBorderSizeY
};
const YIdentifierTable& IdentifiersOf(YStdMetric);
// Metrics are only read by name: no object like GetStdColorName goes with this parser.
inline constexpr YIdentifierParser<YStdMetric> ParseStyleMetric;

// A horizontal part (center, left, right) plus a vertical one (center, top, bottom).
enum class YAlignment : uint8_t {
    // The horizontal part takes the low two bits and the vertical one the next two: LeftBottom is
    // 1 + 8 = 9. So value & 3 gives 0, 1 or 2 for center, left and right, and value & 12 gives 0,
    // 4 or 8 for center, top and bottom. This leaves 3 and 7 without a member.
    Center = 0,
    LeftCenter = 1,
    RightCenter = 2,
    CenterTop = 4,
    LeftTop = 5,
    RightTop = 6,
    CenterBottom = 8,
    LeftBottom = 9,
    RightBottom = 10,
};

// ParseBitmapFill casts positions in its own list to these numbers, Stretch 0 to Pattern 3, so a
// new fill goes to the same place in both.
enum class YBitmapFill : uint8_t { Stretch, HPattern, VPattern, Pattern };

// These throw "Invalid ... identifier to parse ({0})." for a name that they do not know. Without a text they
// answer the center, stretching and alpha blending.
YAlignment ParseAlignment(const YString& text);
YBitmapFill ParseBitmapFill(const YString& text);
// YColorOp comes from core/YColor.h; a member added there also needs its name in
// StyleIdentifiers.cpp, at the same position.
YColorOp ParseColorOp(const YString& text);
