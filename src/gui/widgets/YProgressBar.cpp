/*
 * Keeps a value within a range and paints it as a percentage in the middle of the bar. Text and
 * share are computed from the public fields on each call, so nothing derived can grow stale, but
 * only SetValue asks for a repaint.
 */
#include "gui/widgets/YProgressBar.h"

#include "core/text/NumberText.h"
#include "gui/help/HelpTexts.h"
#include "gui/window/XMLAttributes.h"
#include "gui/window/YContentPainter.h"
#include "values/ValueText.h"

#include <cmath>

YProgressBar::YProgressBar(YControl* parent, const YString& name)
    : YControl(parent, name)
{
    controlType = YControlType::ProgressBar;
    layoutRatio.y = 0;
    tabStop = false;
    passive = true;
    SetDefaultSize();
}

void YProgressBar::SetValue(double newValue)
{
    const YWindowLock lock(*this);
    if (std::exchange(value, newValue) != newValue) {
        Repaint();
    }
}

double YProgressBar::NormalizeValue(double x) const
{
    return maximum == minimum ? 1 : (x - minimum) / (maximum - minimum);
}

YString YProgressBar::GetText() const
{
    // 3 in a range from 0 to 8 gives 37.5 and shows as 38%. The clamp keeps the cast in range for
    // values far outside; NaN passes through it and is caught in the next line, as 0.
    const double percent = std::clamp<double>(RoundHalfUp(GetNormalizedValue() * 100), INT32_MIN, INT32_MAX);
    return IntegerToString(std::isnan(percent) ? 0 : static_cast<int64_t>(percent)) + "%";
}

void YProgressBar::Paint(YDrawer& drawer)
{
    YContentData label;
    label.SetText(GetText());
    label.textFlags = TextSingleLine | TextHCenter | TextVCenter;
    YContentPainter(label, drawer).Draw(innerRect);
}

void YProgressBar::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YControl::CollectHelp(item);
    WriteBuiltInHelp(item, YHelpKind::ProgressBar);
}

void YProgressBar::LoadFromXml(const YXMLItem& item)
{
    YControl::LoadFromXml(item);
    ReadAttribute(item, "mmin", minimum);
    ReadAttribute(item, "mmax", maximum);
    ReadAttribute(item, "value", value);
}
