/*
 * Sends pixels, window shapes and cursors to the X server. Window contents and cursor pictures
 * both go through PutRows, which splits an area into bands and packs their rows when they are not
 * contiguous or need extra bits. That works only where the server stores a pixel as our 32-bit
 * words do, so FindVisual picks a visual by that test, and the depth it returns is the one to hand
 * to Put. CreateCursor makes its own check through the Render extension and gives none when no
 * format fits. Shapes carry no pixels and go out as plain rectangles.
 */
#include "windows/user/x11/X11Pictures.h"

#include <xcb/render.h>
#include <xcb/shape.h>

namespace {

constexpr uint8_t kColorDepth = 24;
constexpr uint8_t kDepthWithAlpha = 32;

// A server takes many requests of this size several times faster than one large one.
constexpr size_t kBandBytes = 1 << 18;

// `pixels` is the first of the area, and its rows lie `rowPixels` apart. `setBits` are added to each.
void PutRows(const X11Connection& connection, xcb_drawable_t target, xcb_gcontext_t context, uint8_t depth,
    const uint32_t* pixels, size_t rowPixels, const RECT& area, uint32_t setBits = 0)
{
    const size_t width = WidthOf(area);
    const size_t rowBytes = sizeof(uint32_t) * width;
    // An area 1000 pixels wide has rows of 4000 bytes, so a band of 262144 bytes holds 65 of them.
    // A row longer than the limit still goes out alone, as a band of no rows would never end the
    // loop. The division needs an area at least one pixel wide.
    const int bandRows =
        std::max(static_cast<int>(std::min(kBandBytes, connection.GetMostRequestBytes()) / rowBytes), 1);
    std::vector<uint32_t> packed;
    for (int top = area.top; top < area.bottom; top += bandRows) {
        const int rows = std::min(bandRows, area.bottom - top);
        const uint32_t* band = pixels + (top - area.top) * rowPixels;
        // The server expects the rows of an image right behind each other. Those of an area as
        // wide as the bitmap lie that way already and are sent without a copy; a part 100 pixels
        // wide from a bitmap of 640 has gaps of 540 pixels, which must go first. Extra bits also
        // force a copy, because the source is const.
        if (width != rowPixels || setBits) {
            packed.resize(rows * width);
            for (int row = 0; row < rows; ++row) {
                const uint32_t* first = band + row * rowPixels;
                std::transform(first, first + width, &packed[row * width],
                    [=](uint32_t pixel) { return pixel | setBits; });
            }
            band = packed.data();
        }
        xcb_put_image(connection, XCB_IMAGE_FORMAT_Z_PIXMAP, target, context, width, rows, area.left, top, 0,
            depth, rows * rowBytes, reinterpret_cast<const uint8_t*>(band));
    }
}

bool HasOurPixelLayout(const xcb_setup_t* setup, uint8_t depth)
{
    const std::span formats(xcb_setup_pixmap_formats(setup), setup->pixmap_formats_len);
    // The depth alone does not tell the size of a pixel in an image: a server may pack depth 24
    // into three bytes. Our words fit only if it takes 32 bits for each, lowest byte first.
    return setup->image_byte_order == XCB_IMAGE_ORDER_LSB_FIRST
        && std::ranges::any_of(formats,
            [=](const xcb_format_t& format) { return format.depth == depth && format.bits_per_pixel == 32; });
}

xcb_render_pictformat_t FindFormatWithAlpha(const X11Connection& connection)
{
    const auto answer = connection.Has(xcb_render_id)
        ? connection.Await(xcb_render_query_pict_formats_reply, xcb_render_query_pict_formats(connection))
        : nullptr;
    if (answer) {
        for (const auto& format :
            std::span(xcb_render_query_pict_formats_formats(answer.get()), answer->num_formats)) {
            // Alpha in the top byte and red below it is the order of our words. Other formats of
            // depth 32 would swap colours.
            if (format.depth == kDepthWithAlpha && format.direct.alpha_shift == 24
                && format.direct.red_shift == 16) {
                return format.id;
            }
        }
    }
    return XCB_NONE;
}

xcb_visualid_t FindVisualOf(const X11Connection& connection, uint8_t depth)
{
    if (!HasOurPixelLayout(xcb_get_setup(connection), depth)) {
        return XCB_NONE;
    }
    for (auto depths = xcb_screen_allowed_depths_iterator(&connection.GetScreen()); depths.rem > 0;
         xcb_depth_next(&depths)) {
        for (const xcb_visualtype_t& visual :
            std::span(xcb_depth_visuals(depths.data), depths.data->visuals_len)) {
            // Red in bits 16 to 23 matches our words; a visual with red and blue exchanged is
            // passed over.
            if (depths.data->depth == depth && visual._class == XCB_VISUAL_CLASS_TRUE_COLOR
                && visual.red_mask == 0xFF0000) {
                return visual.visual_id;
            }
        }
    }
    return XCB_NONE;
}

} // namespace

// Screens of 16 and 30 bits have none of 24, but still one with alpha.
X11Pictures::Visual X11Pictures::FindVisual(const X11Connection& connection)
{
    for (const uint8_t depth : {kColorDepth, kDepthWithAlpha}) {
        // A lost connection has no setup to look into, so the test for it must come before the
        // search.
        if (const xcb_visualid_t id = connection.IsLost() ? XCB_NONE : FindVisualOf(connection, depth)) {
            return {id, depth};
        }
    }
    return {};
}

void X11Pictures::Put(const X11Connection& connection, xcb_window_t window, xcb_gcontext_t context,
    uint8_t depth, const BitmapObject& bitmap, const RECT& area)
{
    // In depth 32 a compositor reads the top byte as alpha, so kOpaquePixel is ORed into each
    // pixel. In depth 24 that byte is unused, and areas of full width need no copy.
    PutRows(connection, window, context, depth, bitmap.GetRow(area.top) + area.left, bitmap.width, area,
        depth == kDepthWithAlpha ? kOpaquePixel : 0);
}

void X11Pictures::SetShape(
    const X11Connection& connection, xcb_window_t window, const std::optional<RegionObject>& shape)
{
    if (!connection.Has(xcb_shape_id)) {
        return;
    }
    if (!shape) {
        // No shape means the plain rectangle again, which a mask of none restores. A region
        // without any pieces is something else: it goes on to the request below with zero
        // rectangles and leaves nothing of the window visible.
        xcb_shape_mask(connection, XCB_SHAPE_SO_SET, XCB_SHAPE_SK_BOUNDING, window, 0, 0, XCB_NONE);
        return;
    }
    std::vector<xcb_rectangle_t> pieces;
    for (auto row = shape->rows.begin(); row != shape->rows.end(); ++row) {
        const auto& [top, edges] = *row;
        // Edges come in pairs of left and right, and a row reaches down to the top of the next.
        // Row 10 with edges 0, 50, 80, 100 before a row 30 gives two pieces 20 high, 50 wide at 0
        // and 20 wide at 80. Since the last row has no edges, std::next is never read past the
        // end.
        for (size_t i = 0; i < edges.size(); i += 2) { // the last row has none
            pieces.push_back({static_cast<int16_t>(edges[i]), static_cast<int16_t>(top),
                static_cast<uint16_t>(edges[i + 1] - edges[i]),
                static_cast<uint16_t>(std::next(row)->first - top)});
        }
    }
    xcb_shape_rectangles(connection, XCB_SHAPE_SO_SET, XCB_SHAPE_SK_BOUNDING, XCB_CLIP_ORDERING_UNSORTED,
        window, 0, 0, pieces.size(), pieces.data());
}

xcb_cursor_t X11Pictures::CreateCursor(const X11Connection& connection, const CursorPicture& picture)
{
    // An empty picture is sorted out first and costs no round trip.
    const xcb_render_pictformat_t format = picture.pixels.empty() ? 0 : FindFormatWithAlpha(connection);
    if (!format) {
        return XCB_NONE;
    }
    const xcb_pixmap_t pixmap = xcb_generate_id(connection);
    xcb_create_pixmap(
        connection, kDepthWithAlpha, pixmap, connection.GetRoot(), picture.width, picture.height);
    const xcb_gcontext_t context = xcb_generate_id(connection);
    xcb_create_gc(connection, context, pixmap, 0, nullptr);
    // No bits are set here, so the picture keeps its own alpha. Render takes colours as already
    // multiplied by it.
    PutRows(connection, pixmap, context, kDepthWithAlpha, picture.pixels.data(), picture.width,
        {0, 0, picture.width, picture.height});
    const xcb_render_picture_t source = xcb_generate_id(connection);
    xcb_render_create_picture(connection, source, pixmap, format, 0, nullptr);
    const xcb_cursor_t cursor = xcb_generate_id(connection);
    xcb_render_create_cursor(connection, cursor, source, picture.hotSpot.x, picture.hotSpot.y);
    // The cursor stays valid without its source, so all helpers can go at once. Only the cursor is
    // left, and freeing it is up to the caller.
    xcb_render_free_picture(connection, source);
    xcb_free_gc(connection, context);
    xcb_free_pixmap(connection, pixmap);
    return cursor;
}
