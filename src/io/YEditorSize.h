/*
 * Carries an editor's width and height; both start at zero.
 */
#pragma once

#include <cstdint>

struct YEditorSize {
    int32_t width = 0;
    int32_t height = 0;

    bool operator==(const YEditorSize&) const = default;
};
