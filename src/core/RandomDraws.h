#pragma once

#include "core/Globals.h"

// Random choices, each of them one step of the shared generator. Their number and order are part of what a
// seed gives.
inline int32_t DrawBits() { return static_cast<int32_t>(SharedRandom.Next() >> 16); } // 16 of them
inline int32_t DrawBelow(int32_t count) { return DrawBits() % count; }
inline bool DrawCoin() { return (DrawBits() & 1) != 0; }
inline double DrawPosition() { return (DrawBits() & 0x7FFF) / 32767.0; } // 0 to 1
inline double DrawMove(double reach) { return (2 * DrawPosition() - 1) * reach; } // up or down
