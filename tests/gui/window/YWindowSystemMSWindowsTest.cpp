/*
 * Checks how the window system places, cuts, captures and outlines windows and which cursor it
 * shows. The fixture shows one recording window on a test desktop. Tests change it through
 * desktop.Run and then compare what the window system reports with the pixels and cursor pictures
 * read back from the desktop.
 */
#include "gfx/YAlphaMask.h"
#include "gui/window/YCursor.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindows.h"
#include "tests/TextPrinting.h"
#include "tests/gui/window/YRecordingWindow.h"

namespace {

struct YWindowSystemMSWindowsTest : testing::Test {
    YRect GetPlace()
    {
        return desktop.Run([&] { return system.GetWindowRect(window); });
    }

    YDesktopDriver desktop;
    YWindowSystem& system = YWindows::Get().GetWindowSystem();
    // The desktop is declared first because this initialiser already shows the window on it.
    YRecordingWindow& window = desktop.Show<YRecordingWindow>();
};

TEST_F(YWindowSystemMSWindowsTest, MaximisesOverItsOwnMonitorAndComesBack)
{
    // Each entry holds a monitor and then its work area. Win32 rectangles end just outside their
    // last pixel, whereas YRect includes it, so 1800, 700 here is 1799, 699 in kWorkArea.
    desktop.GetMemory().SetMonitors({{sizeof(MONITORINFO), {0, 0, 800, 600}, {0, 0, 800, 570}},
        {sizeof(MONITORINFO), {800, 0, 1800, 700}, {840, 20, 1800, 700}}});
    constexpr YRect kPlace{900, 50, 1199, 249};
    constexpr YRect kWorkArea{840, 20, 1799, 699};
    desktop.Run([&] { system.SetRect(window, kPlace); });
    EXPECT_EQ(desktop.Run([&] { return system.GetWorkArea(); }), (YRect{0, 0, 799, 569}));

    // The second call must not store the maximised place as the one to restore; otherwise kPlace
    // would be lost.
    desktop.Run([&] {
        system.Maximize(window);
        system.Maximize(window);
    });
    EXPECT_EQ(GetPlace(), kWorkArea);
    // This point lies outside kPlace, so its colour proves that the control grew and was painted
    // with the window.
    EXPECT_EQ(desktop.GetPixel(YTarget::OnScreen({1780, 680})), window.recorder.color);

    desktop.Run([&] { system.Restore(window); });
    EXPECT_EQ(GetPlace(), kPlace);
    EXPECT_EQ(window.size, (YSize{300, 200}));

    // Restoring from minimised leads back to the work area, though the window no longer counts as
    // maximised.
    desktop.Run([&] {
        system.Maximize(window);
        system.Minimize(window);
        EXPECT_TRUE(system.IsMinimized(window));
        system.Restore(window);
        EXPECT_FALSE(system.IsMinimized(window) || system.IsMaximized(window));
    });
    EXPECT_EQ(GetPlace(), kWorkArea);
}

TEST_F(YWindowSystemMSWindowsTest, AShapeCutsTheWindow)
{
    desktop.Run([&] {
        YAlphaMask shape;
        shape.SetSize(window.size.x, window.size.y);
        // Coverage of 100 keeps a pixel and 99 cuts it. The window stands at 100, 100, so these
        // two are 150, 150 and 151, 150 on the screen.
        shape.SetCoverage(50, 50, 100);
        shape.SetCoverage(51, 50, 99);
        system.SetWindowRegion(window, shape);
    });
    EXPECT_EQ(desktop.GetPixel(YTarget::OnScreen({150, 150})), window.recorder.color);
    EXPECT_NE(desktop.GetPixel(YTarget::OnScreen({151, 150})), window.recorder.color);
}

TEST_F(YWindowSystemMSWindowsTest, CapturesTheWindowFreshAndOpaque)
{
    YBitmap picture;
    desktop.Run([&] {
        // The colour changes in the same call as the capture, so a picture painted earlier would
        // show the old one. Its alpha of 40 must come out as 255.
        window.recorder.color = {1, 2, 3, 40};
        system.CaptureWindowBitmap(window, picture);
    });
    ASSERT_EQ(picture.GetSize(), window.size);
    EXPECT_EQ(picture.GetRow(60)[60], (YColor{1, 2, 3, 255}));
}

TEST_F(YWindowSystemMSWindowsTest, AnOutlineIsErasedByDrawingItAgain)
{
    const auto draw = [&] {
        desktop.Run([&] { system.DrawFocusRect({400, 400}, {50, 50}); });
        return desktop.GetMemory().CaptureScreen().pixels;
    };
    const auto before = desktop.GetMemory().CaptureScreen().pixels;
    EXPECT_FALSE(draw() == before);
    EXPECT_TRUE(draw() == before);
}

TEST_F(YWindowSystemMSWindowsTest, ACursorIsOpaqueFromItsLeastAlphaOnAndReadOnce)
{
    desktop.Run([&] {
        YCursor cursor;
        EXPECT_EQ(MessageOf([&] { system.SetCursor(cursor); }), "Could not create system cursor.");

        cursor.image = std::make_unique<YBitmap>(YSize{2, 1}, YBitmapMemory::Plain);
        // Alpha 50 is the least that shows as opaque, and 49 vanishes. The first colour component
        // ends up in the lowest byte of the captured pixel.
        cursor.image->GetPixels()[0] = {0x33, 0x22, 0x11, 50};
        cursor.image->GetPixels()[1] = {0x33, 0x22, 0x11, 49};
        system.SetCursor(cursor);
        // Clearing the pixel between the two calls shows that the second one uses what the first
        // has read.
        cursor.image->GetPixels()[0] = {};
        system.SetCursor(cursor);

        const DesktopPicture shown = desktop.GetMemory().CaptureCursor();
        EXPECT_EQ(shown.GetPixel(0, 0), 0xFF112233);
        EXPECT_EQ(shown.GetPixel(1, 0) >> 24, 0u);
    });
}

TEST_F(YWindowSystemMSWindowsTest, AnOverrideShowsItsCursorForItsScope)
{
    desktop.MoveTo(window.recorder);
    desktop.Run([&] {
        // An unusual width by which the captured cursor can be told from others.
        constexpr int kWaitWidth = 31;
        window.GetStyle().GetStdCursor(YStdCursor::Wait).image =
            std::make_unique<YBitmap>(YSize{kWaitWidth, 1}, YBitmapMemory::Plain);
        const auto isWaiting = [&] { return desktop.GetMemory().CaptureCursor().width == kWaitWidth; };
        {
            const YCursorOverride work(YStdCursor::Wait);
            EXPECT_TRUE(isWaiting());
            {
                // An empty override suspends the outer one, which takes effect again when this
                // scope ends.
                const YCursorOverride message(std::nullopt);
                EXPECT_FALSE(isWaiting());
            }
            EXPECT_TRUE(isWaiting());
        }
        EXPECT_FALSE(isWaiting());
    });
    desktop.FocusOtherProgram();
    EXPECT_EQ(desktop.Run([&] { return system.GetForegroundControl(); }), nullptr);
}

} // namespace
