#pragma once

#include "gfx/YDrawer.h"

// A part of the picture that `tests_gfx --sheet FILE` writes for the eye. Define one as a constant in any
// file of this folder; the sheet shows all of them, sorted by title.
class SheetSection {
public:
    static constexpr int32_t kWidth = 1000;

    // `paint` gets a drawer of the section's own size on a light background.
    SheetSection(const char* title, int32_t height, void (*paint)(YDrawer& drawer));

    const char* const title;
    const int32_t height;
    void (*const paint)(YDrawer& drawer);
};

void WriteSheet(const char* path);
