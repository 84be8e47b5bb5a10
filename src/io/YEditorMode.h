#pragma once

#include <cstdint>

// What kind of value controls the user prefers.
enum class YEditorMode : int32_t { Sliders, Knobs, Buttons };
