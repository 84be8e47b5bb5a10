/*
 * Lets windows draw into bitmaps of their own and passes on what was drawn. BeginPaint opens a
 * context clipped to the window's invalid areas, GetDC one for its whole client area. ReleaseDC,
 * which EndPaint calls too, presents those areas through the back end and deletes the context, so
 * a drawing is handed over only then.
 */
#include "windows/user/Books.h"

#include <numeric>

namespace {

struct WindowContext : DeviceContext {
    explicit WindowContext(std::shared_ptr<BitmapObject> surface)
        : surface(std::move(surface))
    {
        // The parameter of the same name has been moved from and is empty here, hence this->.
        if (this->surface) {
            bitmap = this->surface.get();
        }
    }

    std::shared_ptr<BitmapObject> surface; // the window may go or change its size meanwhile
    std::vector<RECT> areas;
};

RECT BoundsOfAll(const std::vector<RECT>& areas)
{
    // Starts with the first area, as an empty rectangle at (0, 0) could stretch the bounds to the
    // corner.
    return areas.empty() ? RECT{} : std::accumulate(areas.begin(), areas.end(), areas.front(), BoundsOf);
}

HDC OpenContext(Window& window, std::vector<RECT> areas)
{
    const int width = WidthOf(window.place);
    const int height = HeightOf(window.place);
    // A new size means a new bitmap without the old picture. Contexts still open share ownership
    // of the old one.
    if (!window.surface || window.surface->width != width || window.surface->height != height) {
        window.surface = IsEmpty(window.place) ? nullptr : CreateBitmapObject(width, height, 32, nullptr);
    }
    auto context = std::make_unique<WindowContext>(window.surface);
    RegionObject& clip = context->clip.emplace();
    for (const RECT& area : areas) { // they do not overlap, so this adds them
        const std::unique_ptr<GraphicsObject> piece(
            CreateRectRgn(area.left, area.top, area.right, area.bottom));
        CombineRgn(&clip, &clip, piece.get(), RGN_XOR);
    }
    context->areas = std::move(areas);
    // The caller owns the context and has to give it to ReleaseDC.
    return context.release();
}

} // namespace

int InvalidateRect(HWND window, const RECT* rectangle, int) { return queue.Invalidate(window, rectangle); }

int GetUpdateRect(HWND window, RECT* rectangle, int)
{
    const RECT bounds = BoundsOfAll(queue.GetInvalid(window));
    if (rectangle) {
        *rectangle = bounds;
    }
    return !IsEmpty(bounds);
}

// Sends the paint directly, ahead of all that waits in the queue.
int UpdateWindow(HWND window)
{
    const BooksLock lock;
    if (!queue.GetInvalid(window).empty()) {
        books.Send(window, WM_PAINT);
    }
    return books.Find(window) != nullptr;
}

HDC BeginPaint(HWND handle, PAINTSTRUCT* paint)
{
    const BooksLock lock;
    *paint = {};
    if (Window* window = books.Find(handle)) {
        // Taking the areas makes them valid, so what is invalidated during the painting leads to
        // another WM_PAINT.
        std::vector<RECT> areas = queue.TakeInvalid(handle);
        paint->rcPaint = BoundsOfAll(areas);
        paint->hdc = OpenContext(*window, std::move(areas));
    }
    return paint->hdc;
}

int EndPaint(HWND window, const PAINTSTRUCT* paint) { return ReleaseDC(window, paint->hdc); }

HDC GetDC(HANDLE handle)
{
    if (!handle
        && !IsWindowThread()) { // only pictures are converted there, which need not wait for the books
        return new DeviceContext;
    }
    const BooksLock lock;
    if (!handle) {
        // Has no areas, so releasing it presents nothing.
        return new WindowContext(books.backEnd->GetScreenSurface());
    }
    Window* window = books.Find(handle);
    return window ? OpenContext(*window, {window->GetClientArea()}) : nullptr;
}

int ReleaseDC(HANDLE handle, HDC context)
{
    if (const auto* drawn = dynamic_cast<const WindowContext*>(context); drawn && drawn->surface) {
        const BooksLock lock;
        const Window* window = books.Find(handle);
        // A drawing in a bitmap that the window has since replaced is dropped, as is that of a
        // hidden or destroyed window.
        if (window && window->isShown && window->surface == drawn->surface) {
            for (const RECT& area : drawn->areas) {
                books.backEnd->Present(*window, area);
            }
        }
    }
    return DeleteDC(context);
}
