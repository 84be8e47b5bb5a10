/*
 * Times how long a 1000 x 700 picture takes to reach the X server, first as a bare xcb_put_image
 * and then through BeginPaint, BitBlt and EndPaint on a window. Both loops end each turn with a
 * call that waits for the server, so a turn covers the delivery and not just the queueing.
 */
#include "tests/VirtualDisplay.h"

#include "windows/user/Desktop.h"

#include <benchmark/benchmark.h>

// 1000 x 700 pixels to the screen, until the server has them.

namespace {

constexpr int kWidth = 1000;
constexpr int kHeight = 700;

void BareImage(benchmark::State& state)
{
    VirtualDisplay display;
    X11Connection& connection = display.GetConnection();
    const xcb_window_t window = xcb_generate_id(connection);
    xcb_create_window(connection, XCB_COPY_FROM_PARENT, window, connection.GetRoot(), 0, 0, kWidth, kHeight,
        0, XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0, nullptr);
    xcb_map_window(connection, window);
    const xcb_gcontext_t context = xcb_generate_id(connection);
    xcb_create_gc(connection, context, window, 0, nullptr);
    // Four bytes a pixel, 2,800,000 in all, as depth 24 takes when its pixels fill 32 bits.
    const std::vector<uint8_t> pixels(4 * kWidth * kHeight, 100);
    for (auto _ : state) {
        xcb_put_image(connection, XCB_IMAGE_FORMAT_Z_PIXMAP, window, context, kWidth, kHeight, 0, 0, 0, 24,
            pixels.size(), pixels.data());
        connection.Synchronize();
    }
}
// Real time, because waiting for the server uses no CPU time in this thread.
BENCHMARK(BareImage)->UseRealTime()->Unit(benchmark::kMillisecond);

// The argument is how much wider the window is: then the rows do not lie in one piece.
void PaintedWindow(benchmark::State& state)
{
    const VirtualDisplay display;
    Desktop::Connect();
    const WNDCLASSEXW windowClass{sizeof(WNDCLASSEXW), 0, DefWindowProcW, nullptr, nullptr, u"Bench"};
    RegisterClassExW(&windowClass);
    const int windowWidth = kWidth + static_cast<int>(state.range(0));
    const HWND window = CreateWindowExW(
        0, u"Bench", u"", WS_POPUP, 0, 0, windowWidth, kHeight, nullptr, nullptr, nullptr, nullptr);
    ShowWindow(window, SW_SHOWNORMAL);
    const HDC source = CreateCompatibleDC(nullptr);
    const HBITMAP bitmap = CreateCompatibleBitmap(source, windowWidth, kHeight);
    SelectObject(source, bitmap);
    Rectangle(source, 0, 0, windowWidth, kHeight);
    // Stays 1000 wide when the window is 1100, so both runs copy equally many pixels.
    const RECT area{0, 0, kWidth, kHeight};
    for (auto _ : state) {
        // Without a new invalid area, BeginPaint would clip the drawing to nothing.
        InvalidateRect(window, &area, false);
        PAINTSTRUCT paint;
        BitBlt(BeginPaint(window, &paint), 0, 0, kWidth, kHeight, source, 0, 0, SRCCOPY);
        EndPaint(window, &paint);
        WindowFromPoint({-1, -1}); // asks the server
    }
    // The context goes first, since a bitmap can't be deleted while it is selected into one.
    DeleteDC(source);
    DeleteObject(bitmap);
    Desktop::Leave();
}
BENCHMARK(PaintedWindow)->Arg(0)->Arg(100)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
