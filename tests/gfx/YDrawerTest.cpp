/*
 * Checks how a view, a drawer placed at an offset within a parent drawer, translates and splits
 * what it is asked to draw. A recording parent takes the place of a real surface: tests draw
 * through the view and compare the calls that arrive, including their order. Since the parent
 * overrides only the basic copies, tiling, bands and alignment run in the base class and show up
 * as sequences of those copies. The recorded calls pile up until a test clears them.
 */
#include "gfx/YDrawer.h"

#include "gfx/YBitmap.h"
#include "tests/gfx/Pictures.h"

#include <string>
#include <vector>

namespace {

// Notes what a view hands to its parent.
class RecordingDrawer : public YDrawer {
public:
    struct Call {
        std::string name;
        YRect place;
        YRect source;

        bool operator==(const Call&) const = default;
    };

    int32_t GetWidth() override { return 100; }
    int32_t GetHeight() override { return 50; }
    YRect GetClipRect() override { return clip; }
    void SetClipRect(const YRect& rectangle) override { clip = rectangle; }

    void BitBlt(YRect destination, YBitmap&, YVector2DT<int> position, uint8_t, YColorOp) override
    {
        // A copy has only a source corner, so the other two numbers of the source stay 0.
        calls.push_back({"copy", destination, {position.x, position.y, 0, 0}});
    }
    void StretchBlt(YRect destination, YBitmap&, YRect source, uint8_t, YColorOp) override
    {
        calls.push_back({"stretch", destination, source});
    }
    void PolyLine(const YArray<YVector2DT<int>>& points, YColor, YColorOp) override
    {
        // Kept only to compare addresses. A view may pass an array of its own that is gone after
        // the call, so this must not be dereferenced.
        lastPoints = &points;
        firstPoint = points[0];
    }

    YRect clip{0, 0, 99, 49};
    std::vector<Call> calls;
    const YArray<YVector2DT<int>>* lastPoints = nullptr;
    YVector2DT<int> firstPoint;
};

// googletest finds this by the namespace of its argument and prints calls readably when a
// comparison fails.
void PrintTo(const RecordingDrawer::Call& call, std::ostream* out)
{
    *out << call.name << ' ' << testing::PrintToString(call.place) << " from "
         << testing::PrintToString(call.source);
}

using Calls = std::vector<RecordingDrawer::Call>;

} // namespace

TEST(YDrawer, AViewReachesAsFarAsItsParent)
{
    RecordingDrawer parent;
    // A size of 0 means as far as the parent goes, separately for each axis: 100 - 10 = 90.
    EXPECT_EQ(YDrawer(parent, {10, 20}, {0, 0}).GetWidth(), 90);
    EXPECT_EQ(YDrawer(parent, {10, 20}, {0, 0}).GetHeight(), 30);
    EXPECT_EQ(YDrawer(parent, {10, 20}, {40, 0}).GetWidth(), 40);

    YDrawer view(parent, {5, 5}, {0, 0});
    // The parent's clip rectangle in the view's coordinates, which is why it starts at -5.
    EXPECT_EQ(view.GetClipRect(), (YRect{-5, -5, 94, 44}));
    {
        // Puts the old clip rectangle back at the end of the block.
        const RestoreDrawerClip restore(view);
        view.SetClipRect({0, 0, 9, 9});
        EXPECT_EQ(parent.clip, (YRect{5, 5, 14, 14}));
    }
    EXPECT_EQ(parent.clip, (YRect{0, 0, 99, 49}));
}

TEST(YDrawer, AViewMovesPointsOnlyWhenItMust)
{
    RecordingDrawer parent;
    YArray<YVector2DT<int>> points;
    points.Add({1, 2});
    YDrawer(parent, {0, 0}, {0, 0}).PolyLine(points, {}, YColorOp::Copy);
    // Without an offset the caller's own array is passed on, not a copy.
    EXPECT_EQ(parent.lastPoints, &points);
    YDrawer(parent, {5, 6}, {0, 0}).PolyLine(points, {}, YColorOp::Copy);
    EXPECT_EQ(parent.firstPoint, (YVector2DT<int>{6, 8}));
    EXPECT_EQ(points[0], (YVector2DT<int>{1, 2}));
}

TEST(YDrawer, TilesAndBandsAreCutAtTheEnd)
{
    RecordingDrawer parent;
    YBitmap source({8, 8}, YBitmapMemory::Plain);
    YDrawer view(parent, {1, 1}, {0, 0});

    // The target is 5 pixels wide and the tile 3, so a second tile follows with only 2 columns.
    view.PatBlt({0, 0, 4, 1}, source, {2, 2, 4, 4}, 255, YColorOp::Copy);
    EXPECT_EQ(
        parent.calls, (Calls{{"copy", {1, 1, 3, 2}, {2, 2, 0, 0}}, {"copy", {4, 1, 5, 2}, {2, 2, 0, 0}}}));

    parent.calls.clear();
    // Bands of 3 rows fill 4 rows. The last band takes just the first row of the source, so it is
    // cut and not squeezed.
    view.StretchBltH({0, 0, 9, 3}, source, {2, 2, 4, 4}, 255, YColorOp::Copy);
    EXPECT_EQ(parent.calls,
        (Calls{{"stretch", {1, 1, 10, 3}, {2, 2, 4, 4}}, {"stretch", {1, 4, 10, 4}, {2, 2, 4, 2}}}));

    parent.calls.clear();
    view.StretchBltV({0, 0, 3, 9}, source, {2, 2, 4, 4}, 255, YColorOp::Copy);
    EXPECT_EQ(parent.calls,
        (Calls{{"stretch", {1, 1, 3, 10}, {2, 2, 4, 4}}, {"stretch", {4, 1, 4, 10}, {2, 2, 2, 4}}}));

    // What has no size would never get to the end.
    parent.calls.clear();
    YBitmap empty;
    view.PatBlt({0, 0, 4, 1}, empty, {0, 0, 0, 0}, 255, YColorOp::Copy);
    // With both edges included, 2 to 1 is a width of 0.
    view.PatBlt({0, 0, 4, 1}, source, {2, 2, 1, 1}, 255, YColorOp::Copy);
    view.StretchBltH({0, 0, 4, 1}, source, {2, 2, 4, 1}, 255, YColorOp::Copy);
    EXPECT_TRUE(parent.calls.empty());
}

TEST(YDrawer, AlignsAndShrinksBitmaps)
{
    const struct {
        const char* name;
        YRect destination, source;
        int flags;
        Calls expected;
    } kCases[] = {
        {"too wide", {0, 0, 50, 50}, {0, 0, 100, 50}, 0, {{"stretch", {0, 12, 50, 37}, {0, 0, 100, 50}}}},
        {"too high", {0, 0, 50, 50}, {0, 0, 50, 100}, 0, {{"stretch", {12, 0, 37, 50}, {0, 0, 50, 100}}}},
        {"at the right and bottom", {0, 0, 200, 200}, {3, 4, 103, 54}, BltRight | BltBottom,
            {{"copy", {100, 150, 200, 200}, {3, 4, 0, 0}}}},
        {"the left wins", {0, 0, 50, 50}, {0, 0, 20, 10}, BltLeft | BltRight | BltTop | BltBottom,
            {{"copy", {0, 0, 20, 10}, {0, 0, 0, 0}}}},
        {"filling the width", {0, 0, 50, 50}, {0, 0, 20, 10}, BltFillX,
            {{"stretch", {0, 20, 50, 30}, {0, 0, 20, 10}}}},
        {"one pixel wide", {0, 0, 50, 50}, {5, 0, 5, 10}, 0, {}},
    };
    YBitmap source({200, 200}, YBitmapMemory::Plain);
    for (const auto& item : kCases) {
        RecordingDrawer parent;
        YDrawer(parent, {0, 0}, {0, 0})
            .AlignedBlt(item.destination, source, item.source, static_cast<YBltFlags>(item.flags), 255,
                YColorOp::Copy);
        EXPECT_EQ(parent.calls, item.expected) << item.name;
    }
}
