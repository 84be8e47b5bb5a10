/*
 * Checks that repainting in parts touches the areas it has to and leaves the picture that painting
 * the whole window gives. A test builds a window inside a desktop driver, runs a request there,
 * and then compares either pixels or the clip rectangles that a recording control has kept.
 * Because showing a window paints it too, tests that inspect these records clear them after the
 * window is up or start with the control hidden. One test replaces fixed scenes by seeded random
 * changes. The last ones ask for repaints through an invalidator, from other threads as well.
 */
#include "gfx/YDrawer.h"
#include "gui/layout/SwitchVisibleControl.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutSwitch.h"
#include "gui/window/YControlContent.h"
#include "gui/window/YControlInvalidator.h"
#include "tests/AllocationCounter.h"
#include "tests/gfx/Pictures.h"
#include "tests/gui/YDesktopDriver.h"
#include "tests/gui/YPlainStyle.h"

#include <future>
#include <random>

namespace {

// The members run blue, green, red, alpha, so the 255 in third place makes the first one red.
constexpr YColor kRed{0, 0, 255, 255}, kGreen{0, 255, 0, 255}, kBlue{255, 0, 0, 255};

// Fills itself with one colour, and keeps where it was asked to.
class YPatch : public YControl {
public:
    // The edges of a place are inclusive: {10, 10, 29, 29} makes a control of 20 x 20 whose own
    // area is {0, 0, 19, 19}.
    YPatch(YControl* parent, const YString& name, YColor color, const YRect& place = {0, 0, 39, 39})
        : YControl(parent, name)
        , color(color)
    {
        controlType = YControlType::NoBackground;
        position = {place.left, place.top};
        minClientSize = size = {place.GetWidth(), place.GetHeight()};
    }

    // Keeps the clip before it draws, so each call leaves one entry, even when the hook at the end
    // asks for another paint.
    void Paint(YDrawer& drawer) override
    {
        painted.push_back(drawer.GetClipRect());
        drawer.FillRectangle(innerRect, color, color.alpha == 255 ? YColorOp::Copy : YColorOp::Alphablend);
        // The hook is emptied before it is called, so it runs in one paint only. A hook that
        // repaints its own control would otherwise set itself off again with each new paint.
        if (const auto action = std::exchange(whilePainting, {})) {
            action();
        }
    }

    YColor color;
    // One rectangle for each paint, in the control's own coordinates and not the window's.
    std::vector<YRect> painted;
    std::function<void()> whilePainting;
};

using YRects = std::vector<YRect>;

// Sets alpha to 255, so that comparisons are about the colour alone.
YColor Opaque(YColor color) { return {color.blue, color.green, color.red, 255}; }

// Grows a rectangle over every pixel that differs in colour, and gives YRect{} when none does. The
// second bitmap is read at the first one's coordinates, so it must be at least as large.
YRect FindDifference(const YBitmap& first, const YBitmap& second)
{
    YRect found;
    for (int32_t y = 0; y < first.GetHeight(); ++y) {
        for (int32_t x = 0; x < first.GetWidth(); ++x) {
            if (Opaque(first.GetRow(y)[x]) != Opaque(second.GetRow(y)[x])) {
                found = found.JoinedWith({x, y, x, y});
            }
        }
    }
    return found;
}

// Changes the controls of a window at random.
class YVandal {
public:
    // The same seed gives the same run of changes, so the seed and round in a failure message are
    // enough to repeat it.
    YVandal(YControl& window, uint32_t seed)
        : window(window)
        , random(seed)
    {
    }

    void AddControl(YControl& parent)
    {
        auto& control = parent.Add<YControlContent>(YString(), DrawText());
        control.controlType = DrawType();
        control.size = DrawSize();
        control.growToMinimalSize = false;
        // A parent without a layout has to take this branch, as there is no layouts[0] to place
        // into. Otherwise one control in four is placed freely. Positions run from -20 to the
        // parent's size less 1, so controls can hang over any edge.
        if (parent.layouts.IsEmpty() || Draw(4) == 0) {
            control.position = {Draw(parent.size.x + 20) - 20, Draw(parent.size.y + 20) - 20};
            control.overlay = Draw(3) == 0;
        } else {
            parent.layouts[0]->PlaceControl(control);
        }
        // Gives one new control in three a layout, through which later additions to it can be
        // placed.
        if (Draw(3) == 0) {
            control.AddLayout<YLayoutClient>(Draw(2) ? YAxis::Horizontal : YAxis::Vertical);
        }
        (control.layoutPlaced ? parent : control).Invalidate();
    }

    // Makes one change to one control drawn from the whole tree. Of twelve equal chances three add
    // a control, two show one and one deletes one.
    void Strike()
    {
        std::vector<YControl*> all{&window};
        // Walks by index because the vector grows during the walk, which would invalidate
        // iterators. Children are appended behind their parents until the whole tree is listed.
        for (size_t i = 0; i < all.size(); ++i) {
            std::ranges::copy(all[i]->children, std::back_inserter(all));
        }
        YControl& control = *all[Draw(static_cast<int32_t>(all.size()))];
        // The window itself only ever gets new children, since hiding or deleting it would end the
        // test. It is also no YControlContent, so it must not reach the cast below; the controls
        // made by AddControl may.
        switch (&control == &window ? 0 : Draw(12)) {
        case 0:
        case 1:
        // While the tree has fewer than 25 entries, half of the additions go straight to the
        // window. The rest go to the control drawn, which nests them deeper.
        case 2: return AddControl(all.size() < 25 && Draw(2) ? window : control);
        case 3: return static_cast<YControlContent&>(control).SetContent(DrawText());
        case 4: return control.SetSize(DrawSize());
        case 5: return control.SetVisible(false);
        case 6:
        case 7: return control.SetVisible(true);
        case 8: return control.SetEnabled(!control.enabled);
        case 9: return control.SetControlType(DrawType()), control.Invalidate();
        // Up to 30 x 30 pixels, moved by up to 49 each way, so the request may lie partly or
        // wholly outside a small control.
        case 10: return control.RepaintRect(YRect{0, 0, Draw(30), Draw(30)}.MovedBy({Draw(50), Draw(50)}));
        default: delete &control;
        }
    }

private:
    // A count of zero or less is taken as 1 and gives 0, which avoids a division by zero for
    // parents without any size.
    int32_t Draw(int32_t count) { return static_cast<int32_t>(random() % std::max(count, 1)); }
    YSize DrawSize() { return {Draw(200), Draw(140)}; }

    YControlType DrawType()
    {
        using enum YControlType;
        return std::array{Empty, Static, Panel, Button}[Draw(4)];
    }

    YContentRef DrawText()
    {
        constexpr std::array kTexts{"", "Gain", "A text that wraps when it has to"};
        return YContentData::CreateWithTextAndIcon(
            kTexts[Draw(3)], YStdIcon::Add, YContentArrangement{Draw(4)});
    }

    YControl& window;
    std::mt19937 random;
};

} // namespace

TEST(Painting, InPartsGivesThePictureOfPaintingWhole)
{
    YDesktopDriver desktop;
    for (uint32_t seed = 1; seed <= 2; ++seed) {
        YWindow& window = desktop.Show([](YWindow& empty) { empty.minClientSize = {320, 240}; });
        YVandal vandal(window, seed);
        for (int32_t round = 0; round < 150; ++round) {
            desktop.Run([&] {
                // Makes one to four changes within one run, so that requests from several changes
                // also have to work together.
                for (int32_t i = 0; i <= round % 4; ++i) {
                    vandal.Strike();
                }
            });
            // This picture must be taken before the full repaint, which would cover up whatever
            // the partial ones had missed.
            const YBitmap inParts = desktop.TakePicture(window);
            desktop.Run([&] { window.Repaint(); });
            ASSERT_EQ(FindDifference(inParts, desktop.TakePicture(window)), YRect{})
                << "seed " << seed << ", round " << round << '\n'
                << desktop.DescribeWindows();
        }
        desktop.Run([&] { window.HideWindow(); });
    }
}

TEST(Painting, ReachesOnlyWhatChangedAndWhatLiesOnIt)
{
    YPatch *below, *child, *above, *apart;
    YDesktopDriver desktop;
    desktop.Show([&](YWindow& window) {
        // The child lies within the first patch, the third covers that patch from (50, 50) on, and
        // the fourth touches none of them.
        below = &window.Add<YPatch>("below", kRed, YRect{0, 0, 99, 99});
        child = &below->Add<YPatch>("child", kBlue, YRect{10, 10, 29, 29});
        above = &window.Add<YPatch>("above", kGreen, YRect{50, 50, 149, 149});
        apart = &window.Add<YPatch>("apart", kBlue, YRect{160, 0, 199, 39});
    });
    const auto paintedAfter = [&](const std::function<void()>& request) {
        // Drops what was recorded so far, so the result holds the paints of this request alone.
        below->painted = child->painted = above->painted = apart->painted = {};
        desktop.Run(request);
        return std::vector{below->painted, child->painted, above->painted, apart->painted};
    };

    // Two requests for the same control within a run end in one paint, and the patch beneath is
    // left out.
    EXPECT_EQ(paintedAfter([&] { child->Repaint(), child->Repaint(); }),
        (std::vector<YRects>{{}, {{0, 0, 19, 19}}, {}, {}}));
    EXPECT_EQ(paintedAfter([&] {
        // The request is cut to the patch's 100 x 100, so it ends at 99. The child starts at 10
        // and shares 20 to 29, which is 10 to 19 in its own coordinates. The one above starts at
        // 50 and shares columns 50 to 59 and rows 50 to 99, its own 0 to 9 and 0 to 49.
        below->RepaintRect({20, 20, 59, 500});
    }),
        (std::vector<YRects>{{{20, 20, 59, 99}}, {{10, 10, 19, 19}}, {{0, 0, 9, 49}}, {}}));
    EXPECT_EQ(Opaque(desktop.TakePicture(*above).GetRow(5)[5]), kGreen) << "the later sibling stays on top";
    // One rectangle around both requests would also cover parts of the first patch, whose record
    // has to stay empty.
    EXPECT_EQ(paintedAfter([&] { child->Repaint(), apart->Repaint(); }),
        (std::vector<YRects>{{}, {{0, 0, 19, 19}}, {}, {{0, 0, 39, 39}}}))
        << "and nothing between them";
}

TEST(Painting, ATranslucentControlShowsItsAncestorThroughEmptyOnes)
{
    YPatch* glass;
    YDesktopDriver desktop;
    desktop.Show([&](YWindow& window) {
        auto& ground = window.Add<YPatch>("ground", kRed, YRect{0, 0, 99, 99});
        auto& empty = ground.Add<YPatch>("empty", kGreen, YRect{50, 50, 99, 99});
        // Replaces the type set by the constructor. The green must then not appear, which the last
        // check of the pixel relies on.
        empty.controlType = YControlType::Empty;
        glass = &empty.Add<YPatch>("glass", YColor{255, 0, 0, 128});
    });
    desktop.Run([&] { glass->Repaint(); });

    const YColor pixel = desktop.GetPixel(*glass);
    // Blue at alpha 128 over red leaves about 127 of each. The tolerance of 2 allows for rounding.
    EXPECT_NEAR(pixel.red, 127, 2);
    EXPECT_NEAR(pixel.blue, 127, 2);
    EXPECT_EQ(pixel.green, 0);
}

TEST(Painting, ARequestMadeWhilePaintingIsPaintedNext)
{
    YPatch* patch;
    YDesktopDriver desktop;
    desktop.Show([&](YWindow& window) { patch = &window.Add<YPatch>("patch", kRed); });
    desktop.Run([&] {
        // The hook runs after the red fill of the current paint, so green can reach the screen
        // only through a further one.
        patch->whilePainting = [&] {
            patch->color = kGreen;
            patch->Repaint();
        };
        patch->Repaint();
    });
    EXPECT_EQ(Opaque(desktop.GetPixel(*patch)), kGreen);
}

TEST(Painting, ACollapsedControlShowsItsBackgroundAlone)
{
    YPatch* patch;
    YDesktopDriver desktop;
    desktop.Show([&](YWindow& window) {
        patch = &window.Add<YPatch>("patch", kRed);
        patch->SetCaption("Caption");
    });
    patch->painted.clear();
    desktop.Run([&] { patch->SetCollapsed(true); });
    EXPECT_EQ(patch->painted, YRects{});
}

TEST(Painting, AWindowShowsItsBackgroundBitmap)
{
    // Declared before the desktop so that it outlives the window, which holds a pointer to it.
    YBitmap wallpaper({1, 1}, YBitmapMemory::Plain);
    *wallpaper.GetPixels() = kBlue;
    YDesktopDriver desktop;
    YWindow& window = desktop.Show([&](YWindow& empty) { empty.backgroundBitmap = &wallpaper; });
    EXPECT_EQ(Opaque(*desktop.TakePicture(window).GetPixels()), kBlue);
}

TEST(YControlContent, TakesTheRoomOfItsContentAndShowsANewOne)
{
    YControlContent* control;
    YDesktopDriver desktop;
    desktop.Show([&](YWindow& window) {
        control = &window.Add<YControlContent>("picture", YContentData::CreateWithStdBitmap(YStdBitmap::Yes));
    });
    // A bitmap of 32 x 32 with 5 pixels at each side and 3 above and below gives 42 x 38.
    EXPECT_EQ(control->size, (YSize{32 + 2 * (3 + 2), 32 + 2 * (1 + 2)}))
        << "with the content's border and the frame";
    EXPECT_NEAR(desktop.GetPixel(*control).red, YPlainStyle::kIconColor.red, 2);

    desktop.Run([&] { control->SetContent({}); });
    EXPECT_LT(desktop.GetPixel(*control).red, 100);
}

TEST(SwitchVisibleControl, TurnsThePageWithOnePaint)
{
    YLayout* pages;
    YPatch *first, *second;
    YDesktopDriver desktop;
    desktop.Show([&](YWindow& window) {
        pages = &window.AddLayout<YLayoutSwitch>();
        first = &pages->Add<YPatch>("first", kRed);
        second = &pages->Add<YPatch>("second", kGreen);
        // Starts hidden, so the single paint counted below belongs to the turn of the page.
        second->visible = false;
    });
    desktop.Run([&] { SwitchVisibleControl(*pages, second); });
    EXPECT_FALSE(first->visible);
    EXPECT_EQ(second->painted.size(), 1u);
    EXPECT_EQ(Opaque(desktop.GetPixel(*second)), kGreen);

    desktop.Run([&] { SwitchVisibleControl(*pages, nullptr); });
    EXPECT_FALSE(second->visible);
}

TEST(YControlInvalidator, RepaintsOnceForAnotherThreadThatNeitherWaitsNorAllocates)
{
    YControlInvalidator invalidator;
    YPatch* patch;
    YDesktopDriver desktop;
    desktop.Show([&](YWindow& window) { patch = &window.Add<YPatch>("patch", kRed); });
    // The counter is created inside the lambda and so on the thread that makes the 100 requests.
    const auto askOften = [&] {
        const AllocationCounter allocations;
        for (int32_t i = 0; i < 100; ++i) {
            invalidator.InvalidateAll();
        }
        return allocations.GetCount();
    };
    patch->painted.clear();
    desktop.Run([&] {
        invalidator.SetControl(patch);
        // Both locks are held while get() waits for the other thread. If a request needed one of
        // them, neither thread could go on.
        const YWindowLock windowLock(*patch);
        const YEventLockGuard eventLock;
        EXPECT_EQ(std::async(std::launch::async, askOften).get(), 0);
    });
    EXPECT_EQ(patch->painted.size(), 1u);

    desktop.Run([&] {
        // Leaves a request open while the control is detached and deleted. Detaching comes first,
        // so that the invalidator keeps no pointer to a deleted control.
        invalidator.InvalidateAll();
        invalidator.SetControl(nullptr);
        delete patch;
    });
}

TEST(YControlInvalidator, IsServedByItsThread)
{
    YControlInvalidator invalidator;
    std::promise<void> painted;
    YDesktopDriver desktop;
    YPatch* patch;
    desktop.Show([&](YWindow& window) { patch = &window.Add<YPatch>("patch", kRed); });
    desktop.Run([&] {
        invalidator.SetControl(patch);
        // Detaches the invalidator before fulfilling the promise, as the test thread may leave the
        // function as soon as it is woken.
        patch->whilePainting = [&] {
            invalidator.SetControl(nullptr);
            painted.set_value();
        };
    });
    // Called on the test's own thread and outside Run, so the paint has to come about without the
    // driver's help.
    invalidator.InvalidateAll();
    EXPECT_EQ(painted.get_future().wait_for(std::chrono::seconds(60)), std::future_status::ready);
}
