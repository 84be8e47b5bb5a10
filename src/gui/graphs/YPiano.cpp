#include "gui/graphs/YPiano.h"

#include "core/text/NumberText.h"
#include "gfx/ColorOperations.h"
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/help/HelpTexts.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YRepeaterButton.h"
#include "gui/widgets/YScrollBar.h"
#include "gui/window/YStyle.h"
#include "gui/window/YSystemEvent.h"

namespace {

// Lengths are in the style's units.
constexpr int32_t kOctaveWidth = 110;
constexpr int32_t kHeight = 56;
constexpr int32_t kLabelHeight = 14;
constexpr int32_t kArrowStep = 16;
constexpr int32_t kWheelStep = 22;
constexpr int32_t kButtonStep = 55;

// Each key ends with these columns of its octave. Below, a black key has none.
struct KeyShape {
    int32_t upperEdge;
    int32_t lowerEdge;
    bool isBlack = false;
};
constexpr KeyShape kKeyShapes[] = {{9, 14}, {19, 14, true}, {28, 30}, {38, 30, true}, {46, 46}, {55, 62},
    {65, 62, true}, {73, 78}, {83, 78, true}, {91, 93}, {101, 93, true}, {109, 109}};
constexpr int32_t kOctaveKeys = std::size(kKeyShapes);

const KeyShape& ShapeOf(int32_t key) { return kKeyShapes[key % kOctaveKeys]; }

constexpr YColor kWhite{.blue = 224, .green = 217, .red = 213, .alpha = 255};
constexpr YColor kBlack{.blue = 19, .green = 15, .red = 13, .alpha = 255};
constexpr int kHotAmount = 40; // under the pointer
constexpr int kMarkedBlackAmount = -70; // so that it stands out from a marked neighbour

YColor Brighten(YColor color, int amount)
{
    const int value = GetValue(color);
    ScaleToValue(color, value, std::clamp(value + amount, 0, 255));
    return color;
}

bool IsMarked(std::span<const YSharedValue<bool>> keys, int32_t key)
{
    return key < std::ssize(keys) && keys[key];
}

} // namespace

struct YPiano::Palette {
    YColor white, black, selected, highlighted;
};

YPiano::YPiano(YControl* parent, const YString& name, Navigation navigation)
    : YControl(parent, name)
{
    controlType = YControlType::NoBackground;
    font = YStdFont::Small; // fits into the labels
    if (navigation == Navigation::Buttons) {
        AddScrollButton<-1>("Left");
        AddScrollButton<1>("Right");
    } else {
        scrollBar = &AddLayout<YLayoutBottom>().Add<YScrollBar>("ScrollBar", YAxis::Horizontal);
        scrollBar->step = kArrowStep;
        scrollBar->OnChange.AddHandler<&YPiano::Actualise>(this);
        navigationControls.Add(scrollBar);
    }
}

// ---- Scrolling

template <int32_t direction> void YPiano::AddScrollButton(const YString& buttonName)
{
    YLayout& side = AddLayout<YLayoutSide>(direction < 0 ? YSide::Left : YSide::Right);
    auto& button = side.Add<YRepeaterButton>(
        buttonName, YContentData::CreateWithStdIcon(direction < 0 ? YStdIcon::Left : YStdIcon::Right));
    button.useParentHelp = true;
    button.OnClick.AddHandler<&YPiano::OnScrollButtonClick<direction>>(this);
    navigationControls.Add(&button);
}

template <int32_t direction> void YPiano::OnScrollButtonClick() { ScrollBy(direction * kButtonStep); }

void YPiano::SetNavigationVisible(bool isVisible)
{
    navigationVisible = isVisible;
    for (YControl* control : navigationControls) {
        control->SetVisible(isVisible);
    }
}

int32_t YPiano::GetScrollPosition() const { return scrollBar ? scrollBar->GetPosition() : scrollOffset; }

void YPiano::SetScrollPosition(int32_t pixels)
{
    const YWindowLock lock(*this);
    const int32_t before = GetScrollPosition();
    const int32_t width = octaveCount * GetOctaveWidth();
    if (scrollBar) {
        scrollBar->SetRange(0, width - 1, pixels, clientRect.GetWidth());
    } else {
        scrollOffset = std::max(0, std::min(pixels, width - clientRect.GetWidth()));
    }
    if (GetScrollPosition() != before) {
        Repaint();
    }
}

void YPiano::ScrollBy(int32_t distance)
{
    const int32_t pixels = GetStyle().ScaleX(std::abs(distance));
    SetScrollPosition(GetScrollPosition() + (distance < 0 ? -pixels : pixels));
}

void YPiano::UpdateWindowRect()
{
    YControl::UpdateWindowRect();
    SetScrollPosition(GetScrollPosition());
}

// ---- Geometry

YSize YPiano::GetMinimalContentSize()
{
    const YStyle& style = GetStyle();
    return {navigationVisible ? 1 : octaveCount * style.ScaleX(kOctaveWidth), style.ScaleY(kHeight)};
}

int32_t YPiano::GetOctaveWidth() const { return ScaleColumn(kOctaveWidth); }

int32_t YPiano::ScaleColumn(int32_t column) const
{
    const int32_t room = fillsWidth ? clientRect.GetWidth() / std::max(1, octaveCount) : 0;
    return std::max(GetStyle().ScaleX(column), column * room / kOctaveWidth);
}

int32_t YPiano::GetOctaveLeft(int32_t octave) const
{
    return clientRect.left - GetScrollPosition() + octave * GetOctaveWidth();
}

YRect YPiano::GetLabelRect(int32_t octave) const
{
    const YStyle& style = GetStyle();
    const int32_t left = GetOctaveLeft(octave);
    return {left, clientRect.bottom - style.ScaleY(kLabelHeight) + 1,
        left + ScaleColumn(kOctaveWidth - 1) - 1, clientRect.bottom};
}

YRect YPiano::GetKeyRect(int32_t key, Zone zone) const
{
    const int32_t octave = key / kOctaveKeys;
    const auto findEnd = [&](const KeyShape& shape) {
        return ScaleColumn((zone == Zone::Upper ? shape.upperEdge : shape.lowerEdge) + 1);
    };
    const int32_t start = key % kOctaveKeys == 0 ? 0 : findEnd(ShapeOf(key - 1));
    const int32_t bottom = GetLabelRect(octave).top;
    const int32_t border = clientRect.top + 2 * (bottom - clientRect.top) / 3;

    const YRect rect = zone == Zone::Upper ? YRect{start, clientRect.top, findEnd(ShapeOf(key)) - 1, border}
                                           : YRect{start, border + 1, findEnd(ShapeOf(key)) - 1, bottom};
    return rect.MovedBy({GetOctaveLeft(octave), 0});
}

// The last column of a key counts to the next one.
int32_t YPiano::GetKeyAt(YPoint point) const
{
    const YRect lower = GetKeyRect(0, Zone::Lower);
    if (point.y < clientRect.top || point.y > lower.bottom) {
        return -1;
    }
    const Zone zone = point.y < lower.top ? Zone::Upper : Zone::Lower;
    for (int32_t key = 0; key < octaveCount * kOctaveKeys; ++key) {
        if (point.x < GetKeyRect(key, zone).right) {
            return key;
        }
    }
    return -1;
}

// ---- Painting

void YPiano::Paint(YDrawer& drawer)
{
    const uint8_t alpha = drawer.GetColor(YStdColor::Shape).alpha; // less while the piano is disabled
    const auto resolve = [&](const YColorSetting& setting) {
        YColor color = setting.Resolve(drawer);
        color.alpha = std::min(color.alpha, alpha);
        return color;
    };
    const Palette palette{ScaleAlpha(kWhite, alpha), ScaleAlpha(kBlack, alpha), resolve(selectionColor),
        resolve(highlightColor)};

    const RestoreDrawerClip restore(drawer);
    drawer.SetClipRect(drawer.GetClipRect().ClippedTo(clientRect));
    for (int32_t octave = 0; octave < octaveCount; ++octave) {
        for (int32_t note = 0; note < kOctaveKeys; ++note) {
            PaintKey(drawer, octave * kOctaveKeys + note, palette);
        }
        PaintLabel(drawer, octave, palette);
    }
}

void YPiano::PaintKey(YDrawer& drawer, int32_t key, const Palette& palette) const
{
    const bool isBlack = ShapeOf(key).isBlack;
    YColor color = isBlack ? palette.black : palette.white;
    if (IsSelected(key) || IsMarked(highlights, key)) {
        color = Brighten(
            IsSelected(key) ? palette.selected : palette.highlighted, isBlack ? kMarkedBlackAmount : 0);
    }
    if (key == hotKey) {
        color = Brighten(color, kHotAmount);
    }

    // Where two white keys meet, a gap parts them.
    YRect upper = GetKeyRect(key, Zone::Upper);
    if (!isBlack) {
        const int32_t gap = std::max(1, drawer.ScaleX(1));
        upper.right -= ShapeOf(key + 1).isBlack ? 0 : gap;
        YRect lower = GetKeyRect(key, Zone::Lower);
        lower.right -= gap;
        --lower.bottom; // the label begins in that row
        drawer.FillRectangle(lower, color, YColorOp::Alphablend);
    }
    drawer.FillRectangle(upper, color, YColorOp::Alphablend);
}

void YPiano::PaintLabel(YDrawer& drawer, int32_t octave, const Palette& palette) const
{
    YString label;
    if (octaveLabels.empty()) {
        label = IntegerToString(firstOctaveNumber + octave);
    } else if (octave < std::ssize(octaveLabels) && octaveLabels[octave]) {
        label = YString::CopyFromChars(octaveLabels[octave]);
    }
    const YRect strip = GetLabelRect(octave);
    drawer.FillRectangle(strip, palette.black, YColorOp::Alphablend);
    drawer.AlignedTextOut(
        *GetFont(), strip, label, TextHCenter | TextVCenter, palette.white, YColorOp::Alphablend);
}

bool YPiano::IsSelected(int32_t key) const
{
    return selection.empty() ? key == selectedKey.Get() : IsMarked(selection, key);
}

// ---- Input

bool YPiano::HandleEvent(const YSystemEvent& event)
{
    const YPoint point = YPoint{event.x, event.y} - windowPosition;
    switch (event.type) {
    case YEventType::LeftDown: ClickAt(point); return true;
    case YEventType::MouseWheel: ScrollBy(GetWheelSteps(event) * kWheelStep); [[fallthrough]];
    case YEventType::MouseMove: SetHotKey(GetKeyAt(point)); return true;
    case YEventType::MouseLeave: SetHotKey(-1); return true;
    default: return YControl::HandleEvent(event);
    }
}

void YPiano::ClickAt(YPoint point)
{
    const YWindowLock lock(*this);
    const int32_t key = GetKeyAt(point);
    if (key >= 0 && (selection.empty() ? !IsSelected(key) : key < std::ssize(selection))) {
        if (selection.empty()) {
            selectedKey.Set(key);
        } else {
            selection[key] = !selection[key];
        }
        PostChange();
        Repaint();
    }
    OnKeyClick.Post({this});
}

void YPiano::SetHotKey(int32_t key)
{
    const YWindowLock lock(*this);
    if (std::exchange(hotKey, key) != key) {
        Repaint();
    }
}

void YPiano::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YControl::CollectHelp(item);
    WriteBuiltInHelp(item, YHelpKind::Piano);
}
