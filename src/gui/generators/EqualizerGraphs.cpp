/*
 * Draws the equalizer's response, the marked frequency areas and the hover text for listening, and
 * converts between frequencies and positions. Frequencies travel as base-10 logarithms until a
 * filter or the equalizer needs hertz. Settings shared with other code are copied under their lock
 * and drawn from the copy, so painting holds no lock. Listening goes the other way: a drag writes
 * its frequency and width into the equalizer under the lock, then posts OnChange.
 */
#include "gui/generators/EqualizerGraphs.h"

#include "dsp/equalizer/BandTexts.h"
#include "dsp/equalizer/YEqualizerProcessor.h"
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/generators/YEqualizerBandGraph.h"
#include "gui/graphs/YGraphEditor.h"

#include <cmath>
#include <complex>
#include <numbers>

namespace {

using Section = YAudioFilters::Filter<double>;

constexpr YColorOp kBlend = YColorOp::Alphablend;
constexpr int kAreaContrast = 180;

std::vector<Section> CopySections(const YEqualizerProcessor& equalizer)
{
    std::vector<Section> sections;
    // Reserved before locking, so that appending need not allocate while the lock is held. The
    // bound holds as long as Filters contains its sections itself.
    sections.reserve(sizeof(YEqualizerProcessor::Filters) / sizeof(Section));
    const auto append = [&](const auto& cascade) {
        sections.insert(sections.end(), cascade.sections, cascade.sections + cascade.count);
    };
    const YLockGuard guard(equalizer.lock);
    const YEqualizerProcessor::Filters& filters = equalizer.GetFilters();
    if (equalizer.bandsOn) {
        append(filters.bands);
    }
    append(filters.highPass);
    append(filters.lowPass);
    return sections;
}

// Multiplies by the square of the section's gain at each point z of the unit circle. With numerator and
// denominator multiplied by z, only z and its conjugate are left.
void ApplyPowerGain(
    std::vector<double>& powers, const std::vector<std::complex<double>>& points, Section section)
{
    for (size_t i = 0; i < points.size(); ++i) {
        const auto power = [z = points[i]](double first, double second, double third) {
            // For z = c + is, the numerator times z is b0·z + b1 + b2·conj(z), with real part (b0
            // + b2)c + b1 and imaginary part (b0 - b2)s. std::norm gives the squared magnitude, in
            // which the factor z cancels out.
            return std::norm(std::complex((first + third) * z.real() + second, (first - third) * z.imag()));
        };
        // The section stores its feedback coefficients negated, so their signs are turned back
        // here.
        powers[i] *= power(section.b0, section.b1, section.b2) / power(1, -section.negA1, -section.negA2);
    }
}

// Fills each column from the base row to its own, on the side that `direction` says and without the base
// row. What neighbours have in common is filled at once, since pixels lie in rows.
void FillColumns(YDrawer& drawer, int32_t left, const std::vector<int32_t>& rows, int32_t base,
    int32_t direction, YColor color)
{
    struct Step {
        int32_t start, height;
    };
    // A stack of open steps whose heights strictly increase. The first, of height 0, is never
    // removed because no height is negative, so back() is always valid.
    std::vector<Step> stairs{{0, 0}};
    // One turn past the last column, with height 0, closes every step still open.
    for (int32_t i = 0; i <= std::ssize(rows); ++i) {
        const int32_t height = i < std::ssize(rows) ? std::max(0, (rows[i] - base) * direction) : 0;
        int32_t start = i;
        // Closes the steps higher than this column, filling only what lies above the next lower
        // one, so no pixel is blended twice. With base 10, direction -1 and rows 8, 7, 8, row 7 is
        // filled in column 1 alone, then rows 8 to 9 across all three columns.
        while (stairs.back().height > height) {
            const Step ended = stairs.back();
            stairs.pop_back();
            const int32_t near = base + (std::max(height, stairs.back().height) + 1) * direction;
            const int32_t far = base + ended.height * direction;
            drawer.FillRectangle(
                {left + ended.start, std::min(near, far), left + i - 1, std::max(near, far)}, color, kBlend);
            // What remains of a closed step reaches back to its start: heights 3 and 1 leave a
            // step of height 1 that begins at the first column.
            start = ended.start;
        }
        if (height > stairs.back().height) {
            stairs.push_back({start, height});
        }
    }
}

void DrawCurve(YDrawer& drawer, YPoint offset, const std::vector<double>& heights, YColor color)
{
    drawer.MoveToF({1.0 * offset.x, heights[0] + offset.y});
    for (int32_t i = 1; i < std::ssize(heights); ++i) {
        drawer.LineToF({1.0 * offset.x + i, heights[i] + offset.y}, color, kBlend);
    }
}

// A copy of the enabled areas and their settings, taken under the lock. Without enabled areas
// firstRow and endRow keep their extreme starting values, so the rows must not be used then.
struct ShownAreas {
    explicit ShownAreas(YFrequencyAreas& source)
    {
        const YLockGuard guard(source.lock);
        for (const YFrequencyArea* area : source.areas) {
            if (area->enabled != 0) {
                areas.push_back(*area);
                firstRow = std::min(firstRow, area->row);
                endRow = std::max(endRow, area->row + area->height);
            }
        }
        rowHeight = source.rowHeight;
        fromTop = source.fromTop;
        invertRows = source.invertRows;
        maximizeRows = source.maximizeRows;
        alpha = static_cast<uint8_t>(source.alpha * 255);
    }

    int32_t GetRow(const YFrequencyArea& area) const
    {
        // Inverting mirrors an area within the used rows. With rows 2 up to 6, an area at row 2 of
        // height 1 moves to 5; maximizing then counts from the first used row, which gives 3.
        return (invertRows ? endRow - area.row - area.height + firstRow : area.row)
            - (maximizeRows ? firstRow : 0);
    }

    std::vector<YFrequencyArea> areas;
    int32_t firstRow = INT32_MAX, endRow = INT32_MIN;
    int32_t rowHeight;
    bool fromTop, invertRows, maximizeRows;
    uint8_t alpha;
};

} // namespace

// ---- The response

YGraphRanges YEqualizerResponseGraph::GetRanges() const { return GetEqualizerRanges(); }

std::vector<double> YEqualizerResponseGraph::GetResponse(const std::vector<double>& logFrequencies) const
{
    const std::vector<Section> sections = CopySections(equalizer);
    // The first section's sample rate stands for all. Without a section or a valid rate the
    // response is flat at 0 dB.
    if (sections.empty() || sections[0].sampleRate <= 0) {
        return std::vector(logFrequencies.size(), 0.0);
    }

    std::vector<std::complex<double>> points;
    points.reserve(logFrequencies.size());
    for (const double x : logFrequencies) {
        // Turns are cycles per sample. 1000 Hz at a rate of 48000 gives about 0.021, and
        // frequencies above half the rate show the response at half the rate.
        const double turns = std::min(std::pow(10, x) / sections[0].sampleRate, 0.5);
        points.push_back(std::polar(1.0, 2 * std::numbers::pi * turns));
    }
    std::vector<double> response(points.size(), 1.0);
    for (const Section& section : sections) {
        ApplyPowerGain(response, points, section);
    }
    const YGraphRange range = GetRanges().y;
    for (double& value : response) {
        // The values are squared gains, hence the factor 10: a gain of 2 gives 4 and about 6 dB.
        // Zero has no logarithm and goes to the lower end of the range.
        value = value > 0 ? range.Clamp(10 * std::log10(value)) : range.from;
    }
    return response;
}

void YEqualizerResponseGraph::Paint(YGraphEditor& editor, YDrawer& drawer)
{
    const YRect& area = editor.GetGraphArea();
    const RestoreDrawerClip clip(drawer);
    drawer.SetClipRect(drawer.GetClipRect().ClippedTo(area));

    // A deep zoom puts the curve very far above or below.
    const YGraphRange reach{1.0 * area.top - area.GetHeight(), 1.0 * area.bottom + area.GetHeight()};
    // One vector serves three stages: first the logarithmic frequency of each column, then its
    // level in dB, then its pixel height.
    std::vector<double> heights(area.GetWidth());
    for (int32_t i = 0; i < area.GetWidth(); ++i) {
        heights[i] = xMapping.ToValue(area.left + i);
    }
    heights = GetResponse(heights);
    std::vector<int32_t> rows;
    for (double& height : heights) {
        height = reach.Clamp(yMapping.ToPixel(height));
        rows.push_back(RoundPixel(height));
    }

    const YColor color = GetGraphColor(drawer), fill = ScaleAlpha(color, fillAlpha);
    const int32_t base = RoundPixel(reach.Clamp(yMapping.ToPixel(baseline)));
    // FillColumns leaves out the base row, so it is drawn here once. Each of the two calls then
    // fills one side, and columns on the other side count as height 0.
    drawer.FillRectangle({area.left, base, area.right, base}, fill, kBlend);
    FillColumns(drawer, area.left, rows, base, -1, fill);
    FillColumns(drawer, area.left, rows, base, 1, fill);

    if (drawsLine) {
        DrawCurve(drawer, {area.left, 0}, heights, color);
    }
    if (drawsLine && bold) {
        // Bold adds three curves one pixel lower, shifted left, not at all and right.
        for (const int32_t shift : {-1, 0, 1}) {
            DrawCurve(drawer, {area.left + shift, 1}, heights, color);
        }
    }
}

// ---- Listening

void YAutoListenGraph::Paint(YGraphEditor& editor, YDrawer&)
{
    if (frequency) {
        editor.SetHoverText(FormatFrequency(*frequency) + "\n" + FormatNoteWithCents(*frequency));
    }
}

bool YAutoListenGraph::HandleEvent(YGraphEditor& editor, const YSystemEvent& event)
{
    const YPoint place = editor.GetPoint(event);
    if (event.type == YEventType::LeftUp || IsLeftDragLost(event)) {
        // Listening ends in both cases, but only a button release that really ended it counts as
        // handled.
        return EndListening() && event.type == YEventType::LeftUp;
    }
    const bool begins = event.type == YEventType::LeftDown && editor.GetGraphArea().Contains(place)
        && (event.IsHeld(YKey::Shift) || IsSwitchedOn());
    // Once begun, a drag goes on by `frequency` alone, so Shift may be released.
    if (!begins && !(event.type == YEventType::MouseMove && frequency)) {
        return false;
    }
    Listen(editor, place);
    return true;
}

bool YAutoListenGraph::IsSwitchedOn() const
{
    const YLockGuard guard(equalizer.lock);
    return equalizer.autoListenEnabled;
}

void YAutoListenGraph::Listen(const YGraphEditor& editor, YPoint place)
{
    const YVector2DT<double> fraction = editor.GetViewFraction(place);
    // The place is limited to the view, so a drag beyond its edge stays at the end of the range.
    frequency = std::pow(10, GetEqualizerRanges().x.At(std::clamp(fraction.x, 0.0, 1.0)));
    {
        // All fields change under one lock, so a reader that takes it never sees a new frequency
        // with an old width. The event is posted after the lock is released.
        const YLockGuard guard(equalizer.lock);
        equalizer.listening = true;
        equalizer.listenFrequency = *frequency;
        equalizer.listenWidth = std::clamp(fraction.y, 0.0, 1.0);
    }
    OnChange.Post({this});
}

bool YAutoListenGraph::EndListening()
{
    // Empties `frequency` as it tests it, so a second call changes and posts nothing.
    if (!std::exchange(frequency, {})) {
        return false;
    }
    {
        const YLockGuard guard(equalizer.lock);
        equalizer.listening = false;
    }
    OnChange.Post({this});
    return true;
}

// ---- Areas and lines

YGraphRanges YAreasGraph::GetRanges() const { return GetEqualizerRanges(); }

void YAreasGraph::Paint(YGraphEditor& editor, YDrawer& drawer)
{
    const ShownAreas shown(areas);
    if (shown.areas.empty()) {
        return;
    }
    const YRect& room = editor.GetGraphArea();
    const RestoreDrawerClip clip(drawer);
    drawer.SetClipRect(drawer.GetClipRect().ClippedTo(room));

    // Maximized rows share the whole height: four rows in 200 pixels get 50 each. Otherwise the
    // row height is fixed and scaled for the display.
    const double pitch = shown.maximizeRows ? 1.0 * (room.bottom - room.top) / (shown.endRow - shown.firstRow)
                                            : drawer.ScaleY(shown.rowHeight);
    // Each border is computed from its row number, so areas in adjoining rows meet at the same
    // pixel without gaps from rounding.
    const auto getBorder = [&](int32_t row) {
        return shown.fromTop ? room.top - RoundPixel(-row * pitch) : room.bottom - RoundPixel(row * pitch);
    };
    for (const YFrequencyArea& area : shown.areas) {
        const int32_t row = shown.GetRow(area);
        // Rows may count upwards, so the borders are sorted. The braces matter: this form of
        // std::minmax returns values, while the one with two arguments would return references to
        // temporaries.
        const auto [top, bottom] = std::minmax({getBorder(row), getBorder(row + area.height)});
        const auto [left, right] = std::minmax(
            {RoundPixel(xMapping.ToPixel(area.minimum)), RoundPixel(xMapping.ToPixel(area.maximum))});
        const YRect bar{left, top, right, bottom};

        YColor contrast = GetShade(area.color, kAreaContrast);
        contrast.alpha = shown.alpha;
        drawer.FillRectangle(bar, ScaleAlpha(area.color, shown.alpha), kBlend);
        drawer.Rectangle(bar, contrast, kBlend);
        drawer.AlignedTextOut(*drawer.GetStdFont(YStdFont::Small), bar.ShrunkBy({1, 1}), area.name,
            TextHCenter | TextVCenter, contrast, kBlend);
    }
}

double YLineGraphVerticalLogFrequency::ValueToPosition(double logFrequency) const
{
    const YGraphRange axis = GetEqualizerRanges().x;
    // Gives 0 at the start of the axis and 1 at its end; frequencies outside are drawn at the
    // nearer end.
    return (axis.Clamp(logFrequency) - axis.from) / axis.GetLength();
}

double YLineGraphVerticalLogFrequency::PositionToValue(double position) const
{
    const YGraphRange axis = GetEqualizerRanges().x;
    // Undoes ValueToPosition within the axis, and a position outside 0 to 1 gives the nearer end.
    return axis.Clamp(axis.At(position));
}
