/*
 * Decides which labels of an axis find room on a strip, and where their texts, ticks and grid
 * lines go. The kinds of axis fill a list of texts with positions from 0 to 1, and those with even
 * steps also name a label that has to stay. Render then thins even lists regularly and walks
 * through others from the top down, with LabelPlacer doing the pixel arithmetic for both.
 * PaintAxisLabels draws such a result for an axis without a graph.
 */
#include "gui/graphs/YAxisRenderer.h"

#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "gfx/YDrawer.h"
#include "gfx/YFont.h"

#include <cmath>

namespace {

YString GetDecibelText(int64_t decibels) { return FormatText("{0} dB", decibels); }

// Positions come from divisions and logarithms, so an end may be missed by a rounding error.
bool IsAt(const YAxisLabel& label, double position) { return std::abs(label.position - position) < 1e-9; }

// The labels of the ends have moved inwards, towards their neighbours.
int32_t GetGapBesideEnd(const YAxisRenderParams& parameters) { return parameters.minimalGap / 2; }

// Places labels along a strip. Until the end it counts from the left, or upwards from the bottom.
class LabelPlacer {
public:
    // A vertical mapping counts upwards from 0 at the strip's bottom. GetTick, GetStart and
    // GetSize stay in these coordinates, and just GetLine and Place turn them into rows of the
    // screen.
    LabelPlacer(YFont& font, const YRect& strip, YAxis axis, const YGraphRange& view)
        : font(font)
        , strip(strip)
        , isHorizontal(axis == YAxis::Horizontal)
        , mapping(view, isHorizontal ? strip.left : 0, isHorizontal ? strip.right : strip.bottom - strip.top)
    {
    }

    int32_t GetTick(const YAxisLabel& label) const { return TruncatePixel(mapping.ToPixel(label.position)); }
    int32_t GetSize(const YAxisLabel& label) const
    {
        return isHorizontal ? font.GetTextWidth(label.text) : font.GetLineHeight();
    }

    // Labels at the ends stand inside the strip.
    int32_t GetStart(const std::vector<YAxisLabel>& labels, size_t index) const
    {
        const YAxisLabel& label = labels[index];
        const bool isFirst = index == 0 && labels.size() > 1 && IsAt(label, 0);
        const bool isLast = index + 1 == labels.size() && IsAt(label, 1);
        const int32_t size = GetSize(label);
        // With a size of 30 and a tick at 100, a first label covers 100 to 129, a last one 71 to
        // 100, and one between them starts at 85.
        return GetTick(label) - (isFirst ? 0 : isLast ? size - 1 : size / 2);
    }

    YAxisRenderResult::Line GetLine(double position) const
    {
        const double pixel = mapping.ToPixel(position);
        return {isHorizontal ? pixel : strip.bottom - pixel, position};
    }

    YAxisRenderResult::Label Place(const YAxisLabel& label, int32_t start) const
    {
        // Start and end are both inside the box. In a vertical strip the end becomes the top: with
        // a bottom of 200, a start of 10 and a size of 12, the end is 21 and the box reaches from
        // row 179 to 190.
        const int32_t end = start + GetSize(label) - 1;
        return {GetLine(label.position), label.text,
            isHorizontal ? YRect{start, strip.top, end, strip.bottom}
                         : YRect{strip.left, strip.bottom - end, strip.right, strip.bottom - start}};
    }

private:
    YFont& font;
    const YRect strip;
    const bool isHorizontal;
    const YAxisMapping mapping;
};

// Every second, third or further label, counted from one of them. The ends are among them if that leaves out
// few more.
std::vector<size_t> ChooseEvenLabels(const LabelPlacer& placer, const std::vector<YAxisLabel>& labels,
    size_t from, const YAxisRenderParams& parameters)
{
    // Starting at the remainder makes the row hit the label that has to stay: from 7 in steps of 3
    // it takes 1, 4, 7, 10 and so on.
    const auto take = [&](size_t step) {
        std::vector<size_t> taken;
        for (size_t i = from % step; i < labels.size(); i += step) {
            taken.push_back(i);
        }
        return taken;
    };
    // Comparing neighbours is enough, as the labels are in order. A pair with the first or last
    // label of the list needs just half the gap.
    const auto fit = [&](const std::vector<size_t>& taken) {
        for (size_t i = 1; i < taken.size(); ++i) {
            const int32_t end = placer.GetStart(labels, taken[i - 1]) + placer.GetSize(labels[taken[i - 1]]);
            const bool isBesideEnd = taken[i - 1] == 0 || taken[i] + 1 == labels.size();
            const int32_t gap = isBesideEnd ? GetGapBesideEnd(parameters) : parameters.minimalGap;
            if (placer.GetStart(labels, taken[i]) < end + gap) {
                return false;
            }
        }
        return true;
    };

    // Finds the smallest step without collisions. It ends at the number of labels at the latest,
    // where the label that has to stay is the only one left.
    size_t step = 1;
    while (step < labels.size() && !fit(take(step))) {
        ++step;
    }
    // Both ends are taken if the step divides the distance from the fixed label to each of them.
    // For -6 to 6 with 0 fixed at index 6, a step of 4 would show -4, 0 and 4; the search goes on
    // to 6 and shows -6, 0 and 6.
    for (size_t wider = step; wider <= 3 * step; ++wider) {
        if (from % wider == 0 && (labels.size() - 1 - from) % wider == 0) {
            return take(wider);
        }
    }
    return take(step);
}

} // namespace

YAxisRenderResult YAxisRendererList::Render(YFont& font, const YRect& strip, YAxis axis,
    const YAxisRenderParams& parameters, const YGraphRange& view) const
{
    const LabelPlacer placer(font, strip, axis, view);
    YAxisRenderResult result;
    if (evenFrom) {
        for (const size_t i : ChooseEvenLabels(placer, labels, *evenFrom, parameters)) {
            result.labels.push_back(placer.Place(labels[i], placer.GetStart(labels, i)));
        }
        return result;
    }

    const bool pinsFirst = labels.size() > 1 && IsAt(labels.front(), 0);
    // The first label is reached last but always shown, so its room is reserved beforehand. With
    // its tick at 0, a size of 20 and a gap of 10, others may start at 25 or later.
    const int32_t lower = pinsFirst
        ? placer.GetTick(labels.front()) + placer.GetSize(labels.front()) + GetGapBesideEnd(parameters)
        : INT32_MIN;
    int32_t upper = INT32_MAX;

    std::vector<YAxisRenderResult::Line> ticks;
    // From the last label down, so that a higher one takes its room before a lower one is tried.
    for (size_t i = labels.size(); i-- > 0;) {
        const YAxisLabel& label = labels[i];
        const int32_t size = placer.GetSize(label);
        const int32_t start = placer.GetStart(labels, i);
        const bool isAtEnd = (i == 0 && pinsFirst) || (i + 1 == labels.size() && IsAt(label, 1));
        if (isAtEnd || (start >= lower && start + size - 1 <= upper)) {
            result.labels.push_back(placer.Place(label, start));
            // The last pixel that the next lower label may cover. After a start at 71 and a gap of
            // 10 it is 60, which leaves 61 to 70 free; beside an end it is 65.
            upper = start - (isAtEnd ? GetGapBesideEnd(parameters) : parameters.minimalGap) - 1;
            for (const double tick : label.minorTicks) {
                ticks.push_back(placer.GetLine(tick));
            }
        } else if (hasMinorGrid && label.position >= view.from && label.position < view.to) {
            // A label without room still leaves a faint line, provided it is in view.
            result.minorLines.push_back(placer.GetLine(label.position));
        }
    }
    // They were collected from the top down, but the result promises them from the minimum on.
    std::ranges::reverse(result.labels);
    if (hasMinorGrid && result.minorLines.empty()) { // finer ones only where all labels have room
        result.minorLines = std::move(ticks);
    }
    return result;
}

// ---- The kinds

void YAxisRendererIntegers::SetRange(int32_t minimum, int32_t maximum, int32_t step)
{
    labels.clear();
    // Stays at the first label if the steps from the minimum miss 0, as with -7, -2 and 3.
    evenFrom = 0;
    const double length = static_cast<double>(maximum) - minimum;
    // The 64-bit value can step beyond the largest maximum without overflowing and so ends the
    // loop. An empty range never gets to the division by its length.
    for (int64_t value = minimum; length > 0 && value <= maximum; value += std::max(step, 1)) {
        if (value == 0) {
            evenFrom = static_cast<int32_t>(labels.size());
        }
        labels.push_back({IntegerToString(value), static_cast<double>(value - minimum) / length});
    }
}

void YAxisRendererPercents::SetRange(int32_t minimum, int32_t maximum, int32_t step)
{
    YAxisRendererIntegers::SetRange(minimum, maximum, step);
    for (YAxisLabel& label : labels) {
        label.text.Append(u'%');
    }
}

void YAxisRendererVolumedBValues::SetRange(double minimum, double maximum, int32_t step, bool withUnit)
{
    labels.clear();
    evenFrom = 0;
    step = std::max(step, 1);
    int32_t lowest = RoundPixel(minimum);
    const int32_t highest = RoundPixel(maximum);
    if (lowest < 0 && highest >= 0) {
        // The remainder of a negative number is negative, so this moves upwards and stays in the
        // range: -50 with a step of 12 becomes -48, from which the steps reach 0.
        lowest -= lowest % step; // so that 0 has a label
    }
    for (int64_t value = lowest; minimum < maximum && value <= highest; value += step) {
        if (value == 0) {
            evenFrom = static_cast<int32_t>(labels.size());
        }
        // The maximum may have been rounded: with 5.7 a label of 6 would lie beyond 1 and not be
        // treated as the end.
        labels.push_back({withUnit ? GetDecibelText(value) : IntegerToString(value),
            value == highest ? 1 : (static_cast<double>(value) - minimum) / (maximum - minimum)});
    }
}

YAxisRendererVolumedB::YAxisRendererVolumedB(int32_t maximumDecibels)
{
    hasMinorGrid = true;
    labels.push_back({TranslateText("silence"), 0});
    for (int32_t decibels = -120; decibels <= maximumDecibels; decibels += 6) {
        // An amplitude is 10 to the power of dB / 20, so its square root takes dB / 40. With a
        // maximum of 0, -12 dB stands at about 0.5 and -24 dB at about 0.25.
        labels.push_back({GetDecibelText(decibels), std::pow(10, (decibels - maximumDecibels) / 40.0)});
    }
}

YAxisRendererFrequencyLog::YAxisRendererFrequencyLog(double logMinimum, double logMaximum)
{
    // The minor ticks go on from each in steps of its decade.
    constexpr struct {
        double frequency;
        const char* text;
        int32_t minorTicks;
    } kRows[] = {{20, "20", 2}, {50, "50", 4}, {100, "100", 0}, {200, "200", 2}, {500, "500", 4},
        {1000, "1k", 0}, {2000, "2k", 2}, {5000, "5k", 4}, {10000, "10k", 0}, {20000, "20k", 0}};

    hasMinorGrid = true;
    const auto positionOf = [=](double frequency) {
        return (std::log10(frequency) - logMinimum) / (logMaximum - logMinimum);
    };
    for (const auto& [frequency, text, minorTicks] : kRows) {
        YAxisLabel label{text, positionOf(frequency)};
        // The power of ten below the frequency: 50 has a decade of 10, so its four minor ticks are
        // 60, 70, 80 and 90.
        const double decade = std::pow(10, std::floor(std::log10(frequency)));
        for (int32_t k = 1; k <= minorTicks; ++k) {
            label.minorTicks.push_back(positionOf(frequency + k * decade));
        }
        // Clamping changes just what lies outside, so this keeps labels from 0 to 1 and those a
        // rounding error beyond.
        if (IsAt(label, std::clamp(label.position, 0.0, 1.0))) {
            labels.push_back(std::move(label));
        }
    }
}

// ---- An axis that stands alone

void PaintAxisLabels(const YAxisRendererList& renderer, YDrawer& drawer, const YRect& strip, YAxis axis,
    const YAxisRenderParams& parameters)
{
    YFont& font = *drawer.GetStdFont(-1);
    YColor tickColor = drawer.GetColor(YStdColor::Shape);
    tickColor.alpha = static_cast<uint8_t>((tickColor.alpha + 1) / 2);
    // Both edges of a rectangle are painted, so a length of 2 reaches one pixel further.
    const int32_t reach = parameters.tickLength - 1;
    const bool isOtherSide = parameters.ticksOnOtherSide;

    for (const YAxisRenderResult::Label& label : renderer.Render(font, strip, axis, parameters).labels) {
        const int32_t at = TruncatePixel(label.pixel);
        YTextFlags flags = TextSingleLine | TextVCenter;
        YRect box = label.box;
        YRect tick;
        if (axis == YAxis::Horizontal) {
            const int32_t top = isOtherSide ? strip.top : strip.bottom - reach;
            tick = {at, top, at, top + reach};
        } else {
            const int32_t left = isOtherSide ? strip.left : strip.right - reach;
            tick = {left, at, left + reach, at};
            box = box.MovedBy({(isOtherSide ? 1 : -1) * 2 * parameters.tickLength, 0}); // clear of the tick
            flags = isOtherSide ? flags : flags | TextRight;
        }
        if (parameters.drawTicks) {
            drawer.FillRectangle(tick, tickColor, YColorOp::Alphablend);
        }
        drawer.AlignedTextOut(
            font, box, label.text, flags, drawer.GetColor(YStdColor::Text), YColorOp::Alphablend);
    }
}

YStaticAxis::YStaticAxis(YControl* parent, const YString& name, const YAxisRendererList* renderer)
    : YControl(parent, name)
    , renderer(renderer)
{
    controlType = YControlType::Static;
    font = YStdFont::Small;
    tabStop = false;
    passive = true;
    minClientSize = {12, 12};
    SetDefaultSize();
}

void YStaticAxis::Paint(YDrawer& drawer)
{
    if (renderer && !innerRect.IsEmpty()) {
        // Chosen at each paint, so resizing can turn the axis. A square one is vertical.
        const YAxis axis = innerRect.GetWidth() > innerRect.GetHeight() ? YAxis::Horizontal : YAxis::Vertical;
        PaintAxisLabels(*renderer, drawer, innerRect, axis, parameters);
    }
}
