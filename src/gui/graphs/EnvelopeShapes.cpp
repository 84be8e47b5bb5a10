/*
 * Draws segment types and whole envelopes as small pictures, and puts a segment's curvature into
 * words. DrawSegmentIcon traces a fixed shape for the type, which GetIconPath supplies as points
 * in a unit square, while DrawEnvelopeCurve samples a real envelope through a YEnvelopeComputer.
 * Nothing is kept between calls.
 */
#include "gui/graphs/EnvelopeShapes.h"

#include "core/text/YFormatter.h"
#include "dsp/envelopes/YEnvelope.h"
#include "dsp/envelopes/YEnvelopeComputer.h"
#include "gfx/YBitmap.h"
#include "gfx/YDrawerToYBitmap.h"
#include "gui/graphs/YGraph.h"

#include <cmath>
#include <numbers>

namespace {

using enum YEnvelopePointType;
using YUnitPoint = YVector2DT<double>; // in an icon, from 0 to 1 and upward

constexpr int32_t kIconMargin = 3;
constexpr int32_t kIconSteps = kSegmentIconSize - 2 * kIconMargin;

double GetIconHeight(YEnvelopePointType type, double u)
{
    const auto quartic = [](double s) { return 0.9 * std::pow(s, 4) + 0.1 * s; };
    switch (type) {
    case Mode1: return u * u;
    case Mode2: return std::pow(u, 4);
    case Mode3: return 1 - std::pow(1 - std::pow(u, std::exp(2.7)), std::exp(-2.7));
    case Free1: {
        // This is the quadratic Bézier curve from (0, 0) to (1, 1) with its control point at (1,
        // 0.6), solved for its parameter t at u. The root needs u to be no more than 1.
        const double t = 1 - std::sqrt(1 - u);
        return 1.2 * t - 0.2 * t * t;
    }
    // The second half is the first turned about the centre: 0.25 gives about 0.053 and 0.75 about
    // 0.947.
    case Double1: return u < 0.5 ? quartic(2 * u) / 2 : 1 - quartic(2 - 2 * u) / 2;
    case Saw: return std::fmod(3 * u, 1);
    case Triangles: return 1 - std::abs(std::fmod(5 * u, 2) - 1);
    case Sines: return (1 - std::cos(5 * std::numbers::pi * u)) / 2;
    default: return ((3 * u - 4) * u + 2) * u;
    }
}

// It starts at the lower left corner.
std::vector<YUnitPoint> GetIconPath(YEnvelopePointType type)
{
    if (type == Stairs) {
        return {{0.25, 0}, {0.25, 0.33}, {0.5, 0.33}, {0.5, 0.66}, {0.75, 0.66}, {0.75, 1}, {1, 1}};
    }
    if (type == Pulses) {
        return {{0, 1}, {0.25, 1}, {0.25, 0}, {0.5, 0}, {0.5, 1}, {0.75, 1}, {0.75, 0}, {1, 0}, {1, 1}};
    }
    std::vector<YUnitPoint> path;
    // The start is left to the caller's MoveToF, so k begins at 1. Only Mode3 runs on to u = 1:
    // one step earlier its height is still about 0.08, and the steep end would be missing.
    for (int32_t k = 1; k < kIconSteps + (type == Mode3); ++k) {
        const double u = static_cast<double>(k) / kIconSteps;
        path.push_back({u, GetIconHeight(type, u)});
    }
    return path;
}

} // namespace

YString GetCurvatureText(const YEnvelopePoint& point)
{
    const auto count = [&](const char* one, const char* many) {
        // c = 0.5 gives 16 and c = 0.25 gives 4. Squaring makes the sign of c irrelevant, and both
        // 0 and 1 use the singular text.
        const int32_t number = RoundPixel(64 * point.c * point.c);
        return number <= 1 ? YString(one) : FormatText(many, number);
    };
    switch (point.type) {
    case Mode1:
    case Mode2:
    case Mode3:
    case Double1: return FormatText("{0}%", RoundPixel(point.c * 100));
    case Free1: return FormatText("{0}% x {1}%", RoundPixel(point.cx * 100), RoundPixel(point.c * 100));
    case Stairs: return count("1 stair", "{0} stairs");
    case Pulses: return count("1 pulse", "{0} pulses");
    case Saw: return count("1 tooth", "{0} teeth");
    case Triangles: return count("1 triangle", "{0} triangles");
    case Sines: return count("1 wave", "{0} waves");
    default: return {};
    }
}

void DrawSegmentIcon(YBitmap& icon, YEnvelopePointType type, YColor color, int32_t size)
{
    icon.Release();
    icon.SetSize({size, size}, YBitmapMemory::Plain);
    YDrawerToYBitmap drawer(&icon);
    const double zoom = static_cast<double>(size) / kSegmentIconSize;
    // At the default size (0, 0) lands on pixel (3, 45) and (1, 1) on (45, 3), as y is turned
    // over.
    const auto toPixel = [&](YUnitPoint point) {
        return YVector2DT<double>{
            zoom * (kIconMargin + kIconSteps * point.x), zoom * (kIconMargin + kIconSteps * (1 - point.y))};
    };

    drawer.MoveToF(toPixel({0, 0}));
    for (const YUnitPoint& point : GetIconPath(type)) {
        drawer.LineToF(toPixel(point), color, YColorOp::Overlay);
    }
    // Relies on the order of YEnvelopePointType: types up to Double1 get a dot. It sits on the
    // curve at half its width, except for Free1, which has a fixed place.
    if (type <= Double1) {
        const auto [x, y] =
            toPixel(type == Free1 ? YUnitPoint{1, 0.18} : YUnitPoint{0.5, GetIconHeight(type, 0.5)});
        drawer.FillCircle(
            {TruncatePixel(x), TruncatePixel(y)}, RoundPixel(2 * zoom), color, YColorOp::Overlay);
    }
}

void DrawEnvelopeCurve(const YEnvelope& envelope, YDrawer& drawer, YColorOp op)
{
    const int32_t width = drawer.GetWidth() - 2;
    const int32_t height = drawer.GetHeight() - 2;
    // The negated comparisons also turn away NaN limits. The width must be at least 1 for the
    // division and for values[0] below.
    if (width < 1 || height < 1 || !(envelope.maxX > envelope.minX) || !(envelope.maxY > envelope.minY)) {
        return;
    }
    YEnvelopeComputer computer;
    computer.Build(envelope);
    std::vector<double> values(width);
    computer.ComputeDouble(values.data(), envelope.minX, (envelope.maxX - envelope.minX) / width, width);

    const YAxisMapping mapping({envelope.minY, envelope.maxY}, height, 0);
    const YColor color = drawer.GetColor(YStdColor::Shape);
    drawer.MoveToF({1, mapping.ToPixel(values[0])});
    for (int32_t i = 1; i < width; ++i) {
        drawer.LineToF({i + 1.0, mapping.ToPixel(values[i])}, color, op);
    }
}
