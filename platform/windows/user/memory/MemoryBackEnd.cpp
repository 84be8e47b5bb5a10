/*
 * A desktop that exists only in memory, with windows, monitors, pointer and host keys as plain
 * data. `shownWindows` runs from the lowest window to the highest and points to the records in the
 * books. GetLayers flattens it, together with the foreign windows, into one list from back to
 * front, which both the search for the window at a point and CaptureScreen walk. What changes the
 * stacking or the pointer ends in FollowPointer, which tells the books when another window has
 * come under the pointer.
 */
#include "windows/user/memory/MemoryBackEnd.h"

#include "windows/user/Books.h"

#include <utility>

namespace {

constexpr uint32_t kDesktopPixel = 0xFF303438;
constexpr uint32_t kForeignPixel = 0xFF606468;

// Set up before globals without a priority and destroyed after them, so these can use it in their
// constructors and destructors.
[[gnu::init_priority(101)]] std::shared_ptr<MemoryBackEnd> chosen;

DesktopPicture MakePicture(const RECT& area, uint32_t pixel)
{
    // Widened before multiplying, so that the product is not computed as an int.
    return {WidthOf(area), HeightOf(area),
        std::vector<uint32_t>(static_cast<size_t>(WidthOf(area)) * HeightOf(area), pixel)};
}

uint32_t& PixelAt(DesktopPicture& picture, int x, int y)
{
    return picture.pixels[static_cast<size_t>(y) * picture.width + x];
}

} // namespace

std::shared_ptr<MemoryBackEnd>& MemoryBackEnd::GetChosen() { return chosen; }

bool MemoryBackEnd::Show(const Window& window)
{
    if (window.parent && !FindForeign(window.parent) && !FindShown(window.parent)) {
        // Windows.cpp takes this answer as `isShown`, so a child of a hidden parent stays hidden.
        return false;
    }
    // Goes on top. The address of the record is kept, so the record must stay in place until Hide.
    shownWindows.push_back({&window, MakePicture(window.place, kOpaquePixel)});
    FollowPointer();
    return true;
}

void MemoryBackEnd::EndMaximized(const Window& window)
{
    // Reported as input, as a window manager would, so the books learn the new place only when
    // they handle it.
    books.AddInput({.kind = Input::Kind::Placed,
        .window = window.handle,
        .place = FindShown(window.handle)->placeBefore});
}

void MemoryBackEnd::Present(const Window& window, const RECT& area)
{
    const BitmapObject& surface = *window.surface;
    DesktopPicture& picture = FindShown(window.handle)->picture;
    if (picture.width != surface.width || picture.height != surface.height) {
        // After a new size the old pixels are dropped, also those outside `area`.
        picture = MakePicture({0, 0, surface.width, surface.height}, kOpaquePixel);
    }
    for (int y = area.top; y < area.bottom; ++y) {
        // The window must be shown and `area` must lie within its surface. Alpha is forced to
        // opaque, whatever the surface holds there.
        std::transform(surface.GetRow(y) + area.left, surface.GetRow(y) + area.right,
            &PixelAt(picture, area.left, y), [](uint32_t pixel) { return pixel | kOpaquePixel; });
    }
}

void MemoryBackEnd::Hide(const Window& window)
{
    std::erase_if(shownWindows, [&](const Shown& shown) { return shown.window == &window; });
    FollowPointer();
}

std::shared_ptr<BitmapObject> MemoryBackEnd::GetScreenSurface()
{
    // Made at the first request that finds a monitor, then shared by later ones; null until then.
    // CaptureScreen lays it over the windows.
    if (const RECT screen = GetScreenArea(); !inversions && !IsEmpty(screen)) {
        inversions = CreateBitmapObject(screen.right, screen.bottom, 32, nullptr);
    }
    return inversions;
}

void MemoryBackEnd::Focus(const Window* window)
{
    if (window) {
        // Raises the window to the end of the list while the others keep their order: with A, B,
        // C, focusing A gives B, C, A.
        std::ranges::stable_partition(
            shownWindows, [&](const Shown& shown) { return shown.window != window; });
        FollowPointer();
    }
}

void MemoryBackEnd::MovePointer(POINT position)
{
    state.pointer = position;
    // Starting again from what the books know, FollowPointer adds a Move only if the window here
    // differs from that.
    reportedUnderPointer = books.underPointer; // later reports were dropped
    FollowPointer();
}

void MemoryBackEnd::SendKey(HWND, const Input& key)
{
    hostKeys.push_back({key.code, key.kind == Input::Kind::KeyDown});
}

HWND MemoryBackEnd::FindWindowAt(POINT point)
{
    HWND found = nullptr;
    for (const Layer& layer : GetLayers()) {
        if (layer.Covers(point)) {
            // No early exit: layers go from back to front, so the last hit is the topmost.
            found = layer.handle;
        }
    }
    return found;
}

POINT MemoryBackEnd::GetEmbeddedCorner(const Window& window)
{
    const ForeignWindow* host = FindForeign(window.parent);
    return host ? CornerOf(host->place) : POINT{};
}

std::optional<RECT> MemoryBackEnd::GetForeignPlace(HWND window)
{
    const ForeignWindow* foreign = FindForeign(window);
    return foreign ? std::optional(foreign->place) : std::nullopt;
}

std::u16string MemoryBackEnd::GetForeignTitle(HWND window)
{
    const ForeignWindow* foreign = FindForeign(window);
    return foreign ? foreign->title : u"";
}

HWND MemoryBackEnd::GetForeignTopLevel(HWND window) { return FindForeign(window) ? window : nullptr; }

bool MemoryBackEnd::IsForeignVisible(HWND window)
{
    const ForeignWindow* foreign = FindForeign(window);
    return foreign && foreign->isShown;
}

void MemoryBackEnd::ResizeForeign(HWND window, int width, int height)
{
    // The window must exist; SetWindowPos checks that through FindOnScreen.
    RECT& place = FindForeign(window)->place;
    place = RectangleAt(CornerOf(place), width, height);
    FollowPointer();
}

bool MemoryBackEnd::Layer::Covers(POINT point) const
{
    if (!Contains(visible, point) || !shown || !shown->window->shape) {
        return Contains(visible, point);
    }
    const RegionObject::Edges& edges = shown->window->shape->GetEdges(point.y - place.top);
    // The edges of a row alternate between entering and leaving the shape, so an odd number of
    // them at or before x means inside. With edges 2 and 5, x = 2 and 4 have passed one and are
    // inside, while x = 5 has passed two and is outside.
    return (std::ranges::upper_bound(edges, point.x - place.left) - edges.begin()) % 2 == 1;
}

MemoryBackEnd::Shown* MemoryBackEnd::FindShown(HWND handle)
{
    const auto found =
        std::ranges::find(shownWindows, handle, [](const Shown& shown) { return shown.window->handle; });
    // Do not keep the pointer over Show, Hide or Focus: they change the list, and the entry may
    // then belong to another window.
    return found == shownWindows.end() ? nullptr : &*found;
}

MemoryBackEnd::ForeignWindow* MemoryBackEnd::FindForeign(HWND handle)
{
    const auto found = std::ranges::find(foreignWindows, handle, &ForeignWindow::handle);
    return found == foreignWindows.end() ? nullptr : &*found;
}

RECT MemoryBackEnd::GetScreenArea() const
{
    RECT screen{};
    for (const MONITORINFO& monitor : monitors) {
        screen = BoundsOf(screen, monitor.rcMonitor);
    }
    // Begins at 0, 0, so that screen coordinates serve directly as picture coordinates. Empty
    // without monitors.
    return {0, 0, screen.right, screen.bottom};
}

std::vector<MemoryBackEnd::Layer> MemoryBackEnd::GetLayers() const
{
    std::vector<Layer> layers;
    for (const ForeignWindow& foreign : foreignWindows) {
        if (!foreign.isShown) {
            continue;
        }
        layers.push_back({foreign.handle, foreign.place, foreign.place, nullptr});
        AddChildren(layers, foreign.handle, CornerOf(foreign.place), foreign.place);
    }
    // Our top-level windows lie above the foreign ones. This clip stands for no limit and is only
    // intersected, as its width does not fit an int.
    AddChildren(layers, nullptr, {0, 0}, {INT32_MIN, INT32_MIN, INT32_MAX, INT32_MAX});
    return layers;
}

void MemoryBackEnd::AddChildren(std::vector<Layer>& layers, HWND parent, POINT corner, const RECT& clip) const
{
    for (const Shown& shown : shownWindows) {
        // A minimised window is skipped with all that is inside it.
        if (const Window& window = *shown.window; window.parent == parent && !window.isMinimized) {
            const RECT place = MovedTo(window.place, corner + CornerOf(window.place));
            layers.push_back({window.handle, place, Intersection(place, clip), &shown});
            // Children follow their parent directly, so they lie above it but below its next
            // sibling, and they are cut to what is visible of it.
            AddChildren(layers, window.handle, CornerOf(place), Intersection(place, clip));
        }
    }
}

DesktopPicture MemoryBackEnd::CaptureScreen() const
{
    const RECT screen = GetScreenArea();
    DesktopPicture picture = MakePicture(screen, kDesktopPixel);
    for (const Layer& layer : GetLayers()) {
        const DesktopPicture* source = layer.shown ? &layer.shown->picture : nullptr;
        RECT area = Intersection(layer.visible, screen);
        if (source) {
            // After a resize the picture keeps its old size until the next Present, so reading
            // stops at its edges.
            area = Intersection(area, RectangleAt(CornerOf(layer.place), source->width, source->height));
        }
        for (int y = area.top; y < area.bottom; ++y) {
            for (int x = area.left; x < area.right; ++x) {
                if (layer.Covers({x, y})) {
                    PixelAt(picture, x, y) =
                        source ? source->GetPixel(x - layer.place.left, y - layer.place.top) : kForeignPixel;
                }
            }
        }
    }
    for (int y = 0; inversions && y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // XOR inverts what lies below, and drawing the same again takes it back. Alpha is left
            // out so that the result stays opaque.
            PixelAt(picture, x, y) ^= inversions->GetRow(y)[x] & ~kOpaquePixel;
        }
    }
    return picture;
}

HWND MemoryBackEnd::FindOwnAtPointer()
{
    const HWND window = FindWindowAt(state.pointer);
    return IsForeign(window) ? nullptr : window;
}

Input MemoryBackEnd::MakeInput(Input::Kind kind, int code)
{
    // Noted as reported, so that FollowPointer does not send a Move for the same window again.
    reportedUnderPointer = FindOwnAtPointer();
    return {
        .kind = kind, .window = reportedUnderPointer, .state = state, .code = code, .time = timeGetTime()};
}

void MemoryBackEnd::FollowPointer()
{
    if (FindOwnAtPointer() != reportedUnderPointer) {
        books.AddInput(MakeInput(Input::Kind::Move));
    }
}
