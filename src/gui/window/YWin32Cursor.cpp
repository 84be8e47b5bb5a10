#include "gui/window/YWin32Cursor.h"

#include "core/text/Translation.h"
#include "gfx/YGDIObject.h"
#include "gui/window/YCursor.h"

namespace {

constexpr int32_t kTag = MakeTag("W3CD");

HCURSOR CreateHandle(const YCursor& cursor)
{
    if (!cursor.image || cursor.image->GetBounds().IsEmpty()) {
        return nullptr;
    }
    constexpr YColor kTransparent{255, 255, 255}; // in the mask
    const YSize size = cursor.image->GetSize();
    const YSourcePixels source(*cursor.image);
    YBitmap mask(size, YBitmapMemory::System);
    YBitmap colors(size, YBitmapMemory::System);
    for (int32_t y = 0; y < size.y; ++y) {
        for (int32_t x = 0; x < size.x; ++x) {
            const YColor pixel = source.GetRow(y)[x];
            if (pixel.alpha < cursor.minAlpha) {
                mask.GetRow(y)[x] = kTransparent;
            } else {
                colors.GetRow(y)[x] = {pixel.blue, pixel.green, pixel.red};
            }
        }
    }
    const ICONINFO info{.fIcon = false,
        .xHotspot = static_cast<uint32_t>(std::clamp<int32_t>(cursor.hotX, 0, size.x - 1)),
        .yHotspot = static_cast<uint32_t>(std::clamp<int32_t>(cursor.hotY, 0, size.y - 1)),
        .hbmMask = mask.GetSystemBitmap()->GetHandle(),
        .hbmColor = colors.GetSystemBitmap()->GetHandle()};
    return CreateIconIndirect(&info);
}

} // namespace

YWin32Cursor& YWin32Cursor::Of(YCursor& cursor)
{
    if (!cursor.attachments.Find(kTag)) {
        cursor.attachments.Attach(kTag, AttachmentSlot(std::make_unique<YWin32Cursor>(cursor)));
    }
    return *cursor.attachments.Find(kTag)->GetObject<YWin32Cursor>();
}

YWin32Cursor::YWin32Cursor(const YCursor& cursor)
    : handle(CreateHandle(cursor))
{
    if (!handle) {
        throw TranslatedError(YErrorKind::General, "Could not create system cursor.");
    }
}
