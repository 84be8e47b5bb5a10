/*
 * Gives controls their sizes, rectangles and colours from fixed numbers, and paints background,
 * outline and caption strip to match. Two helpers turn a control's type and caption into border
 * widths; layout and painting both build on them, so a change there moves client areas and drawing
 * together. The constructor fills fonts, cursors and the two shared bitmaps once, and the getters
 * then index the arrays by enum value.
 */
#include "tests/gui/YPlainStyle.h"

#include "gfx/Shading.h"
#include "gfx/YDrawerToYBitmap.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YControl.h"

#include <fstream>
#include <sstream>

namespace {

constexpr uint8_t kDisabledAlpha = 100;

const std::string& GetFontFile()
{
    // Read from disk on the first call and kept until the program ends, so the pointer given to
    // the fonts stays valid. A file that cannot be opened leaves the string empty without throwing
    // here.
    static const std::string bytes =
        (std::ostringstream() << std::ifstream("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf").rdbuf())
            .str();
    return bytes;
}

void MakeSquare(YBitmap& bitmap, int32_t side, YColor color)
{
    bitmap.SetSize({side, side}, YBitmapMemory::Plain);
    YDrawerToYBitmap(&bitmap).FillRectangle(bitmap.GetBounds(), color, YColorOp::Copy);
}

// A wedge that points to the top left.
void MakePointer(YCursor& cursor)
{
    cursor.image = std::make_unique<YBitmap>(YSize{12, 12}, YBitmapMemory::Plain);
    // Row y gets 12 - y pixels from the left: all 12 in row 0, a single one in row 11.
    for (int32_t y = 0; y < 12; ++y) {
        std::fill_n(cursor.image->GetRow(y), 12 - y, YPlainStyle::kTextColor);
    }
}

bool HasBackground(const YControl& control)
{
    const YControlType type = control.controlType;
    return type != YControlType::Empty && type != YControlType::NoBackground && type != YControlType::Static;
}

int32_t GetBorder(const YControl& control, YBorderKind kind = YBorderKind::Frame)
{
    // Comes before the test for an edit field, so an edit field with styleBorderMetrics set has 4
    // for both kinds. Without it, the frame of an edit field is 2 and its content border 5.
    if (control.styleBorderMetrics || control.controlType == YControlType::Window) {
        return YPlainStyle::kWindowBorder;
    }
    if (control.controlType == YControlType::Edit && kind == YBorderKind::Content) {
        return YPlainStyle::kEditContentBorder;
    }
    return HasBackground(control) ? YPlainStyle::kBorder : 0;
}

int32_t GetTopBorder(const YControl& control, YBorderKind kind)
{
    // A caption's height replaces the top border instead of adding to it, and is the same for both
    // kinds of border.
    switch (control.captionType) {
    case YCaptionType::Small: return YPlainStyle::kSmallCaption;
    case YCaptionType::Normal: return YPlainStyle::kNormalCaption;
    case YCaptionType::Large: return YPlainStyle::kLargeCaption;
    default: return GetBorder(control, kind);
    }
}

YRect GetBounds(const YControl& control)
{
    // Right and bottom are the last pixels inside, not one past them: a control of 60 by 24 gives
    // {0, 0, 59, 23}.
    const YSize size = control.GetEffectiveSize();
    return {0, 0, size.x - 1, size.y - 1};
}

// Panels are translucent, so that whatever is painted twice shows.
YColor GetFill(const YControl& control, YVisualState state)
{
    switch (control.controlType) {
    case YControlType::Window: return {40, 36, 34, 255};
    case YControlType::Panel: return {255, 255, 255, 16};
    default:
        // Pressed is asked first, so a button that is both pressed and hot looks pressed.
        return state.pressed ? YColor{150, 105, 60, 255}
            : state.hot      ? YColor{104, 92, 86, 255}
                             : YColor{78, 70, 66, 255};
    }
}

} // namespace

YPlainStyle::YPlainStyle()
{
    // One height for each font, in the order of YStdFont. The loop runs over the fonts, so this
    // list must not be shorter than that array.
    constexpr std::array kHeights{12, 12, 12, 10, 14, 16, 20, 24};
    for (size_t i = 0; i < fonts.size(); ++i) {
        const auto kind = static_cast<YStdFont>(i);
        fonts[i].LoadFromMemory(GetFontFile().data(), static_cast<int32_t>(GetFontFile().size()));
        fonts[i].SetStyle({.bold = kind == YStdFont::Bold, .italic = kind == YStdFont::Italic});
        fonts[i].SetSize(kHeights[i]);
    }
    std::ranges::for_each(cursors, MakePointer);
    MakeSquare(icon, kIconSize, kIconColor);
    MakeSquare(picture, kBitmapSize, kIconColor);
}

YStyleDescription YPlainStyle::GetDescription() const
{
    return {0, 1, "YPlainStyle", "Flat colours for tests", {}};
}

YColor YPlainStyle::GetColor(YStdColor color, const YControl* control, YVisualState state) const
{
    constexpr std::array<YColor, 8> kColors{
        {kTextColor, {200, 200, 200, 255}, {240, 170, 70, 255}, {255, 255, 255, 255}, {16, 16, 16, 255},
            {80, 80, 240, 255}, {110, 210, 90, 255}, {250, 140, 90, 255}}};
    // The position in the table is the value of the YStdColor, so the order matters. Without a
    // control the colour keeps its full alpha, even when the state says disabled.
    return ScaleAlpha(kColors[static_cast<size_t>(color)], control && !state.enabled ? kDisabledAlpha : 255);
}

int32_t YPlainStyle::GetStdMetric(YStdMetric metric) const
{
    using enum YStdMetric;
    switch (metric) {
    case LayoutSpace: return kLayoutSpace;
    case ContentSpaceX: return kContentSpace.x;
    case ContentSpaceY: return kContentSpace.y;
    case ContentBorderX: return kContentBorder.x;
    case ContentBorderY: return kContentBorder.y;
    case AlphaEnabled: return 255;
    case AlphaDisabled: return kDisabledAlpha;
    case ListBoxItemHeight:
    case TreeItemHeight: return 18;
    case ListBoxCheckBoxSize:
    case TreeCheckBoxSize:
    case CheckBoxIconSize:
    case MaxStdIconSizeX:
    case MaxStdIconSizeY: return kIconSize;
    case MaxStdBitmapSizeX:
    case MaxStdBitmapSizeY: return kBitmapSize;
    case HSplitterSize:
    case VSplitterSize:
    case WindowBorderSizeX:
    case WindowBorderSizeY: return kWindowBorder;
    default: return 0;
    }
}

void YPlainStyle::AddCaptionOffset(const YControl& control, YRect& rectangle) const
{
    // Overwrites the top that the caller has set, so it has to run after any shrinking by the
    // border, as in ComputeClientRect.
    if (control.captionType != YCaptionType::None) {
        rectangle.top = GetTopBorder(control, YBorderKind::Frame);
    }
}

int32_t YPlainStyle::AddBorderSize(const YControl& control, YAxis, int32_t length) const
{
    // Counts the frame on both ends and ignores the axis and any caption: 100 becomes 108 for a
    // window. SubtractBorderSize is the exact reverse and does not stop at zero.
    return length + 2 * GetBorder(control);
}
int32_t YPlainStyle::SubtractBorderSize(const YControl& control, YAxis, int32_t length) const
{
    return length - 2 * GetBorder(control);
}

void YPlainStyle::ComputeClientRect(const YControl& control, YRect& innerRect, YRect& clientRect) const
{
    const auto inside = [&](YBorderKind kind) {
        YRect rectangle = GetBounds(control).ShrunkBy({GetBorder(control, kind), GetBorder(control, kind)});
        AddCaptionOffset(control, rectangle);
        return rectangle;
    };
    innerRect = inside(YBorderKind::Frame);
    clientRect = inside(YBorderKind::Content);
}

YSize YPlainStyle::ClientToWindowSize(const YControl& control, YSize clientSize, YBorderKind kind) const
{
    // Reverses the client rectangle of ComputeClientRect when given the Content kind. An edit
    // field of 60 by 24 has a client area from 5 to 54 and from 5 to 18, thus 50 by 14; adding 5
    // on each side gives 60 by 24 again.
    const int32_t border = GetBorder(control, kind);
    return clientSize + YSize{2 * border, GetTopBorder(control, kind) + border};
}

bool YPlainStyle::IsPointInside(const YControl& control, YPoint point) const
{
    return control.visibleRect.Contains(point);
}
bool YPlainStyle::IsInCaption(const YControl& control, YPoint point) const
{
    return point.y < GetTopBorder(control, YBorderKind::Content);
}

YSize YPlainStyle::GetMinimalControlSize(const YControl& control) const
{
    // The constants include the frame, but the result leaves it out: 32 by 22 for a window, 12 by
    // 12 for a button with the usual border of 2. GetDefaultControlSize, in contrast, answers with
    // the frame.
    const YSize frame{2 * GetBorder(control), 2 * GetBorder(control)};
    switch (control.controlType) {
    case YControlType::Window: return kMinimalWindow - frame;
    case YControlType::Button: return kMinimalButton - frame;
    default: return {};
    }
}

YSize YPlainStyle::GetDefaultControlSize(const YControl& control) const
{
    switch (control.controlType) {
    case YControlType::Window: return kMinimalWindow;
    case YControlType::Button: return kDefaultButton;
    default: return {2 * GetBorder(control), 2 * GetBorder(control)};
    }
}

YSize YPlainStyle::GetCaptionSize(const YControl& control) const
{
    const int32_t top = GetTopBorder(control, YBorderKind::Content);
    return {0, control.captionType == YCaptionType::None ? 2 * top : top};
}

void YPlainStyle::DrawControlBackground(YControl& control, YDrawer& drawer)
{
    const YRect bounds = GetBounds(control);
    const YVisualState state = drawer.GetState();
    if (HasBackground(control)) {
        // The fill goes first, as the outline is blended over its edge. The caption strip follows
        // and stays one pixel inside that outline.
        drawer.FillRectangle(bounds, GetFill(control, state), YColorOp::Alphablend);
        const YColor outline = drawer.GetColor(state.focused ? YStdColor::Highlight : YStdColor::Dark);
        drawer.Rectangle(bounds, outline, YColorOp::Alphablend);
    }
    if (control.captionType != YCaptionType::None) {
        // With a normal caption of 20 the strip covers rows 1 to 19, and the inner rectangle
        // begins at row 20. The caption's content is dereferenced below, so a control with a
        // caption type must have one.
        const YRect strip{1, 1, bounds.right - 1, GetTopBorder(control, YBorderKind::Frame) - 1};
        drawer.FillRectangle(strip, {112, 78, 52, 255}, YColorOp::Alphablend);
        YContentPainter(*control.GetCaptionContent(), drawer).Draw(strip);
    }
}

YPoint YPlainStyle::GetPressedOffset(const YControl& control) const
{
    return control.controlType == YControlType::Button && control.GetVisualState().pressed ? kPressedOffset
                                                                                           : YPoint{};
}
