/*
 * Implements stand-alone controls that ask the style to draw a given type of control in a fixed
 * condition, without the behaviour of the real widget. YSample sets up what they share. The
 * derived classes override background drawing where the style paints the whole control, and Paint
 * where there are several parts to place. Which drawing call is used depends on the control type
 * given to the constructor. Rectangles include their last pixel, hence the many corrections by 1.
 */
#include "tests/gallery/style/Samples.h"

#include "gui/style/YTexturedStyle.h"
#include "gui/window/YContentPainter.h"

namespace {

// Sizes the arrays in YRowsSample::Paint as well as the least height, so a new row needs an entry
// in each array.
constexpr int32_t kRowCount = 3;
// Inclusive edges make this 14 pixels wide and high.
constexpr YRect kExpander{-6, -6, 7, 7}; // around its fork

} // namespace

YSample::YSample(YControl* parent, const YString& name, YControlType type, YContentRef shown)
    : YControlContent(parent, name, std::move(shown))
{
    controlType = type;
    tabStop = false;
    // Samples do not grow in height unless a derived class or the page sets another ratio.
    layoutRatio.y = 0;
    SetDefaultSize();
}

// Throws std::bad_cast under a style of another kind, so the samples that call this can be drawn
// with a textured style only.
YTexturedStyle& YSample::GetTexturedStyle() const { return dynamic_cast<YTexturedStyle&>(GetStyle()); }

YValueSample::YValueSample(
    YControl* parent, const YString& name, YControlType type, double value, const YString& text)
    : YSample(parent, name, type, text.IsEmpty() ? YContentRef() : CenteredText(text))
    , value(value)
{
    // Without text the border goes too, so that empty content adds no margin to the sample.
    if (text.IsEmpty()) {
        content.MakeWritable().SetBorder(0, 0);
    }
    if (type == YControlType::Rotator || type == YControlType::VScrollBar) {
        // Neither grows in width. The scroll bar grows in height, while the rotator keeps its own.
        layoutRatio = {0, type == YControlType::Rotator ? 0 : 100};
        layoutPlacement = YAlignment::Center;
    }
}

void YValueSample::DrawBackground(YDrawer& drawer)
{
    const YTexturedStyle& textured = GetTexturedStyle();
    const YRect whole = GetWholeRect();
    switch (controlType) {
    case YControlType::Tracker: return textured.DrawTracker(drawer, whole, state, 0, value);
    case YControlType::ProgressBar: return textured.DrawProgressBar(drawer, whole, state, value);
    case YControlType::Knob: return textured.DrawKnob(drawer, whole, state, value);
    case YControlType::Rotator: return textured.DrawRotator(drawer, whole, state, value);
    // Both kinds of scroll bar leave the switch here and are drawn below. So would a type not
    // listed above, as a vertical bar.
    default: break;
    }
    const YAxis axis = controlType == YControlType::HScrollBar ? YAxis::Horizontal : YAxis::Vertical;
    // The thumb takes a third of the bar, but no less than the style's images allow. For a bar of
    // 300 and a value of 0.5 it is 100 long and covers 100 to 199, if the least length is no
    // greater.
    const int32_t length =
        std::max(Along(size, axis) / 3, textured.GetScrollBarImages(axis).GetLeastThumbLength());
    // Scaled by the room left beside the thumb, so a value of 1 puts its end on the bar's last
    // pixel.
    const auto start = static_cast<int32_t>(value * (Along(size, axis) - length));
    textured.DrawScrollBar(drawer, whole, state, axis, start, start + length - 1);
}

void YValueSample::Paint(YDrawer& drawer)
{
    // Only a knob shows its name as well, in bold above the value text. Other types paint just
    // their content.
    if (controlType != YControlType::Knob) {
        return YSample::Paint(drawer);
    }
    YRect upper = innerRect, lower = innerRect;
    upper.bottom = lower.top = (innerRect.top + innerRect.bottom) / 2;
    YContentRef title = CenteredText(name);
    title.MakeWritable().font = static_cast<int32_t>(YStdFont::Bold);
    YContentPainter(*title, drawer).Draw(upper);
    YContentPainter(*content, drawer).Draw(lower);
}

YCheckSample::YCheckSample(YControl* parent, const YString& name, YMarkKind kind, YCheckBoxState check)
    : YSample(parent, name, YControlType::CheckBox, YContentData::CreateWithText(name))
    , kind(kind)
    , check(check)
{
}

// Adds the room that AdjustContentSize takes away again. Both have to use the same metric, or the
// text would no longer fit.
YSize YCheckSample::GetMinimalContentSize()
{
    return YSample::GetMinimalContentSize() + YSize{GetStyle().GetStdMetric(YStdMetric::CheckBoxIconSize), 0};
}

void YCheckSample::AdjustContentSize(YRect& inner, YRect& client)
{
    // Moves the client's left edge past the mark first, then gives the inner rectangle that same
    // edge.
    inner.left = client.left += GetStyle().GetStdMetric(YStdMetric::CheckBoxIconSize);
}

void YCheckSample::DrawBackground(YDrawer& drawer)
{
    // A radio button and a check box differ only in this flag; the rest of the sample is the same.
    GetTexturedStyle().DrawCheckBox(
        drawer, GetWholeRect(), state, {.state = check, .isRadio = kind == YMarkKind::RadioButton});
}

YTitlesSample::YTitlesSample(
    YControl* parent, const YString& name, YControlType type, std::vector<YString> titles)
    : YSample(parent, name, type)
    , titles(std::move(titles))
{
}

// Lays the titles out from left to right, each as wide as its text plus an edge on both sides. The
// first is drawn as selected.
void YTitlesSample::Paint(YDrawer& drawer)
{
    const bool isTabSet = controlType == YControlType::TabSet;
    const int32_t edge =
        drawer.GetStdMetric(isTabSet ? YStdMetric::TabSetLeftSize : YStdMetric::MenuBarLeftSize);
    int32_t left = innerRect.left;
    for (size_t i = 0; i < titles.size(); ++i) {
        const YContentRef title = CenteredText(titles[i]);
        const YContentPainter painter(*title, drawer);
        // With a text 40 wide and an edge of 8, the first place covers 0 to 55 and the next starts
        // at 56, counted from the left edge.
        const YRect place{left, 0, left + painter.ComputeSize().x + 2 * edge - 1, size.y - 1};
        // The hot state is passed on to the second title alone, as if the pointer were over one
        // item and not the whole bar.
        drawer.SetState({.enabled = state.enabled, .focused = state.focused, .hot = state.hot && i == 1});
        if (isTabSet) {
            GetStyle().DrawTabSetItem(*this, drawer, place, i == 0);
        } else {
            GetStyle().DrawMenuBarItem(*this, drawer, place, {.selected = i == 0});
        }
        painter.Draw(place);
        left = place.right + 1;
    }
}

YRowsSample::YRowsSample(YControl* parent, const YString& name, YControlType type)
    : YSample(parent, name, type)
{
    minClientSize.y = kRowCount * 20;
}

// Draws three rows in fixed states: plain, selected and current. Menus have an icon in front of
// the text, list boxes a check box, and other types a branch of a tree.
void YRowsSample::Paint(YDrawer& drawer)
{
    const char* const texts[kRowCount] = {"Plain", "Selected", "Current"};
    const YCheckBoxState checks[kRowCount] = {
        YCheckBoxState::Off, YCheckBoxState::On, YCheckBoxState::Grayed};
    const YStdIcon icons[kRowCount] = {YStdIcon::Load, YStdIcon::Save, YStdIcon::Process};
    const int32_t height = drawer.GetStdMetric(YStdMetric::ListBoxItemHeight);
    const int32_t mark = drawer.GetStdMetric(YStdMetric::ListBoxCheckBoxSize);

    for (int32_t i = 0; i < kRowCount; ++i) {
        // Rows meet without overlapping: a height of 20 gives 0 to 19, then 20 to 39.
        YRect row{innerRect.left, innerRect.top + i * height, innerRect.right,
            innerRect.top + (i + 1) * height - 1};
        GetStyle().DrawItemBackground(*this, drawer, row, {.selected = i == 1, .current = i == 2});
        if (controlType == YControlType::Menu) {
            YContentPainter(*YContentData::CreateWithTextAndIcon(texts[i], icons[i]), drawer).Draw(row);
            // A menu's icon is part of its content, so it needs no column for a mark.
            continue;
        }
        // Exactly as wide as the mark, starting 3 pixels in.
        const YRect column{row.left + 3, row.top, row.left + 2 + mark, row.bottom};
        if (controlType == YControlType::ListBox) {
            // Centred in the row: a mark of 13 in a height of 20 starts 3 pixels down.
            const YPoint corner{column.left, column.top + (height - mark) / 2};
            GetStyle().DrawItemCheckBox(drawer, checks[i], YRect{1, 1, mark, mark}.MovedTo(corner));
        } else {
            DrawBranch(drawer, column, i);
        }
        row.left = column.right + 2;
        YContentPainter(*YContentData::CreateWithText(texts[i]), drawer).Draw(row);
    }
}

void YRowsSample::DrawBranch(YDrawer& drawer, const YRect& column, int32_t row)
{
    const YPoint fork{(column.left + column.right) / 2, (column.top + column.bottom) / 2};
    // Runs the full height of the row, so that the lines of successive rows join into one.
    GetStyle().DrawTreeLine(*this, drawer, {fork.x, column.top}, {fork.x, column.bottom});
    GetStyle().DrawTreeLine(*this, drawer, fork, {column.right, fork.y});
    // The middle row has no expander and so looks like a leaf. The others show its two states,
    // drawn after the lines so that it lies over them.
    if (row != 1) {
        GetStyle().DrawTreeExpander(*this, drawer, kExpander.MovedBy(fork), fork, row == 0);
    }
}

YSplitterSample::YSplitterSample(YControl* parent, const YString& name)
    : YSample(parent, name, YControlType::NoBackground)
{
    minClientSize.y = 20;
}

// Draws a vertical splitter along the left side and a horizontal one that starts right beside it,
// at half the height. With a height of 20 and a thickness of 6, the latter covers rows 7 to 12.
void YSplitterSample::Paint(YDrawer& drawer)
{
    const YRect vertical{0, 0, drawer.GetStdMetric(YStdMetric::VSplitterSize) - 1, size.y - 1};
    const int32_t thickness = drawer.GetStdMetric(YStdMetric::HSplitterSize);
    const int32_t top = (size.y - thickness) / 2;
    GetStyle().DrawSplitter(*this, drawer, vertical, YAxis::Vertical, state.pressed);
    GetStyle().DrawSplitter(*this, drawer, {vertical.right + 1, top, size.x - 1, top + thickness - 1},
        YAxis::Horizontal, state.pressed);
}

// Creates new content on each call, so a caller can change its font without touching another
// sample's text.
YContentRef CenteredText(const YString& text)
{
    return YContentData::CreateWithText(text, TextHCenter | TextVCenter | TextSingleLine);
}
