#pragma once

#include "gui/graphs/YGraph.h"

#include <span>

class YBitmap;

// A line through one height for each column from `left` on, with the columns filled from the base row to it.
void DrawFilledCurve(YDrawer& drawer, int32_t left, std::span<const double> heights, int32_t baseRow,
    YColor color, YColorOp op);

// All of a shape on a transparent ground, filled from the level 0.
void DrawShapePicture(
    YBitmap& picture, YSize size, std::span<const float> shape, const YGraphRange& levels, YColor color);
