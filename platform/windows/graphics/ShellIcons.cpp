/*
 * Draws small icons from strokes instead of loading them. SHGetFileInfoW asks for the attributes
 * of the path, ChoosePicture picks the strokes by them, and DrawIcon turns the distance of each
 * pixel from the nearest stroke into its opacity. The strokes are in grid units, so one picture
 * serves both sizes.
 */
#include "windows/graphics/ShellIcons.h"
#include "windows/graphics/GraphicsRecords.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <vector>

namespace {

// The pictures are strokes with round ends on a square of 16. Straight ones have an edge between two pixels.
constexpr int kGrid = 16;
// In grid units: 1.5 pixels on the small icon and 3 on the large one.
constexpr double kStrokeWidth = 1.5;
constexpr uint32_t kStrokeColor = 0xD5D9E0;

struct Corner {
    double x, y;
};
using Strokes = std::vector<std::vector<Corner>>;

Strokes ChoosePicture(std::u16string_view path, uint32_t attributes)
{
    if (!(attributes & FILE_ATTRIBUTE_DIRECTORY)) {
        return {{{3.75, 1.75}, {8.75, 1.75}, {12.25, 5.25}, {12.25, 14.25}, {3.75, 14.25}, {3.75, 1.75}},
            {{8.25, 2}, {8.25, 5.75}, {12, 5.75}}};
    }
    // "C:" and "C:\" are both drives; longer paths to folders get the folder picture.
    const bool isDrive = path.size() >= 2 && path.size() <= 3 && path[1] == u':';
    if (isDrive) {
        return {{{1.75, 8.75}, {4, 3.75}, {12, 3.75}, {14.25, 8.75}, {14.25, 13.25}, {1.75, 13.25},
                    {1.75, 8.75}, {14.25, 8.75}},
            {{10.5, 11}, {11.5, 11}}};
    }
    return {{{1.75, 2.75}, {6, 2.75}, {8, 4.75}, {14.25, 4.75}, {14.25, 13.25}, {1.75, 13.25}, {1.75, 2.75}}};
}

double MeasureDistance(Corner point, const Strokes& strokes)
{
    double nearest = kGrid;
    for (const std::vector<Corner>& stroke : strokes) {
        for (size_t i = 1; i < stroke.size(); ++i) {
            const Corner line{stroke[i].x - stroke[i - 1].x, stroke[i].y - stroke[i - 1].y};
            const Corner way{point.x - stroke[i - 1].x, point.y - stroke[i - 1].y};
            // The nearest point of the segment, as a share of its length. Keeping it within 0 and
            // 1 gives the round ends. Neighbouring corners must differ, or this divides by zero.
            const double along =
                std::clamp((way.x * line.x + way.y * line.y) / (line.x * line.x + line.y * line.y), 0.0, 1.0);
            nearest = std::min(nearest, std::hypot(way.x - along * line.x, way.y - along * line.y));
        }
    }
    return nearest;
}

HICON DrawIcon(const Strokes& strokes, int side)
{
    const std::unique_ptr<BitmapObject> color = CreateBitmapObject(side, side, 32, nullptr);
    const std::unique_ptr<BitmapObject> mask = CreateBitmapObject(side, side, 32, nullptr); // hides nothing
    if (!color || !mask) {
        return nullptr;
    }
    const double scale = static_cast<double>(side) / kGrid;
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            const double distance = MeasureDistance({(x + 0.5) / scale, (y + 0.5) / scale}, strokes);
            // The edge fades over one pixel. At side 16 a centre 0.25 away from the line is fully
            // covered, one at 0.75 half and one at 1.25 not at all.
            const double cover = std::clamp((kStrokeWidth / 2 - distance) * scale + 0.5, 0.0, 1.0);
            // Opacity goes to the top byte; the color is the same even where nothing shows and is
            // not multiplied by it.
            color->GetRow(y)[x] = static_cast<uint32_t>(std::lround(cover * 255)) << 24 | kStrokeColor;
        }
    }
    const ICONINFO parts{1, 0, 0, mask.get(), color.get()};
    return CreateIconIndirect(&parts);
}

} // namespace

uintptr_t SHGetFileInfoW(const char16_t* path, uint32_t, SHFILEINFOW* info, uint32_t, uint32_t flags)
{
    *info = {};
    const uint32_t attributes = GetFileAttributesW(path);
    if (attributes != INVALID_FILE_ATTRIBUTES) {
        // Each call makes a new icon, whether or not SHGFI_ICON is set. The attributes passed by
        // the caller are not used.
        info->hIcon = DrawIcon(ChoosePicture(path, attributes), flags & SHGFI_SMALLICON ? kGrid : 2 * kGrid);
    }
    return info->hIcon != nullptr;
}
