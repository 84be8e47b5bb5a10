#pragma once

#include "values/SoundIdentifiers.h"

// The ready-made curves of signal generators. The first call makes them all, which takes a moment.

// The points of one period.
inline constexpr int32_t kSignalPeriod = 8192;

// One period of a shape, between -1 and 1.
const float* GetSignalShape(YSignalShape shape);

// The forms that a step may take on its way from 0 to 1. Some share a name, so the number tells them apart.
inline constexpr int32_t kStepShapes = 37;
inline constexpr int32_t kStepShapePoints = 1024;

const float* GetStepShape(int32_t type);
const char* GetStepShapeName(int32_t type);
