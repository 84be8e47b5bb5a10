#pragma once

#include "core/YColor.h"
#include "values/SoundIdentifiers.h"

class YBitmap;
class YDrawer;
class YEnvelope;
struct YEnvelopePoint;

// How envelopes and the kinds of their segments are shown outside a graph.

inline constexpr int32_t kSegmentTypeCount = static_cast<int32_t>(YEnvelopePointType::Sines) + 1;
inline constexpr int32_t kSegmentIconSize = 48; // in the style's units

YString GetCurvatureText(const YEnvelopePoint& point); // such as "26%" or "3 waves"
void DrawSegmentIcon(YBitmap& icon, YEnvelopePointType type, YColor color, int32_t size = kSegmentIconSize);

// The curve across the whole drawer, inside a margin of one pixel.
void DrawEnvelopeCurve(const YEnvelope& envelope, YDrawer& drawer, YColorOp op);
