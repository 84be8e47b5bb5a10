/*
 * Implements two dials on top of a draggable value: a plain one, and a small one with caption and
 * value as text beside it. The base class carries out the drag; the code here decides which
 * presses begin one. Measuring and painting take the caption from the same method, so the space
 * reserved fits the font drawn.
 */
#include "gui/widgets/YKnob.h"

#include "gui/help/HelpTexts.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YStyle.h"

// At the left, so that the texts of a wide knob do not seem to belong to its neighbour.
constexpr uint8_t kBesideDial = TextVCenter | TextSingleLine;

YRotator::YRotator(YControl* parent, const YString& name, YValueHolder value)
    : YDraggableValue(parent, name, YControlType::Rotator, std::move(value))
{
    layoutRatio.x = 0;
}

void YRotator::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YControl::CollectHelp(item);
    WriteBuiltInHelp(item, YHelpKind::Knob, {.typing = typingEnabled});
}

void YRotator::OnPress(const YSystemEvent& press)
{
    if (press.type == YEventType::RightDown) {
        ResetToDefault();
    } else if (press.type != YEventType::MiddleDown && !IsTextClick(press)) {
        BeginDrag(DragKind::Relative, press);
    }
}

// Goes through the inherited constructor that takes a control type, so the zero width ratio of a
// plain YRotator is not set.
YKnob::YKnob(YControl* parent, const YString& name, YValueHolder value)
    : YRotator(parent, name, YControlType::Knob, std::move(value))
{
}

void YKnob::SetCaption(YContentRef shown)
{
    const YWindowLock lock(*this);
    const YLockGuard guard(contentLock);
    // A null caption becomes an empty content, so label can be dereferenced everywhere.
    label = shown ? std::move(shown) : YContentRef::Create();
    label.MakeWritable().textFlags = kBesideDial;
    Repaint();
}

YSize YKnob::GetMinimalContentSize()
{
    Actualise();
    YDrawerUsingStyle drawer(*this);
    return Larger(
        YRotator::GetMinimalContentSize(), YContentPainter(*GetEmphasizedLabel(), drawer).ComputeSize());
}

void YKnob::Paint(YDrawer& drawer)
{
    YRect upper = innerRect.MovedBy(GetStyle().GetPressedOffset(*this));
    YRect lower = upper;
    // Caption and value share the height: 0 to 40 is split at 20.
    upper.bottom = lower.top = (lower.top + lower.bottom) / 2;
    YContentPainter(*GetEmphasizedLabel(), drawer).Draw(upper);
    DrawValue(drawer, lower, kBesideDial);
}

bool YKnob::IsInTextArea(YPoint point) const
{
    // The dial counts as a square at the left, as wide as the knob is high: at height 40, text
    // begins beyond x 40.
    return innerRect.Contains(point) && point.x > GetEffectiveSize().y;
}

YContentRef YKnob::GetEmphasizedLabel() const
{
    const YLockGuard guard(contentLock);
    YContentRef shown = label;
    // A caption with a font of its own, 0 or above, keeps it.
    if (font == YStdFont::Normal && shown->font < 0) {
        shown.MakeWritable().font = static_cast<int32_t>(YStdFont::Bold);
    }
    return shown;
}
