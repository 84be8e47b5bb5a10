/*
 * Paints the registered sections below each other onto one bitmap and saves it as a PNG. Each
 * SheetSection adds itself to the list in its constructor; WriteSheet sorts a copy, adds up the
 * heights and gives each section a drawer for its own area.
 */
#include "tests/gfx/Sheet.h"

#include "gfx/ImageFiles.h"
#include "gfx/YDrawerToYBitmap.h"
#include "io/streams/YMemoryStream.h"

#include <cstring>
#include <fstream>
#include <vector>

namespace {

constexpr YColor kBackground{240, 240, 240, 255};
constexpr YColor kLine{160, 160, 160, 255};
constexpr int32_t kMargin = 10;

std::vector<const SheetSection*>& GetSections()
{
    // Created on the first call, because sections in other files register while globals are being
    // built, in an order that C++ leaves open.
    static std::vector<const SheetSection*> sections;
    return sections;
}

} // namespace

SheetSection::SheetSection(const char* title, int32_t height, void (*paint)(YDrawer& drawer))
    : title(title)
    , height(height)
    , paint(paint)
{
    GetSections().push_back(this);
}

void WriteSheet(const char* path)
{
    auto sections = GetSections();
    std::sort(sections.begin(), sections.end(),
        [](const SheetSection* a, const SheetSection* b) { return std::strcmp(a->title, b->title) < 0; });

    int32_t height = kMargin;
    for (const SheetSection* section : sections) {
        // The two margins lie above and below the line that closes a section; the painting loop
        // must advance `top` by the same sum.
        height += section->height + 2 * kMargin;
    }
    YBitmap sheet({SheetSection::kWidth + 2 * kMargin, height}, YBitmapMemory::Plain);
    YDrawerToYBitmap drawer(&sheet);
    drawer.FillRectangle(sheet.GetBounds(), kBackground, YColorOp::Copy);

    int32_t top = kMargin;
    for (const SheetSection* section : sections) {
        YDrawer part(drawer, {kMargin, top}, {SheetSection::kWidth, section->height});
        section->paint(part);
        top += section->height + kMargin;
        drawer.FillRectangle({0, top, sheet.GetWidth() - 1, top}, kLine, YColorOp::Copy);
        top += kMargin;
    }
    YMemoryStream stream;
    SavePng(sheet, stream);
    std::ofstream(path, std::ios::binary).write(stream.GetBuffer().GetChars(), stream.GetSize());
}
