/*
 * Checks ClipLine, which cuts a line to a rectangle whose right and bottom edges belong to it. It
 * answers whether anything remains and writes the remaining ends back into the points passed in.
 */
#include "gfx/YRect.h"

#include "tests/gfx/Pictures.h"

TEST(YRect, CutsLinesToARectangle)
{
    using Point = YVector2DT<int>;
    constexpr YRect kArea{0, 0, 9, 9};
    constexpr int kFar = INT32_MAX;
    // With kFar the differences exceed 32 bits. The last line crosses y = 4.5 at x = 0, giving 5,
    // and is slightly lower in value at x = 9, giving 4.
    const struct {
        Point from, to;
        bool isVisible;
        Point first, last;
    } kCases[] = {
        {{2, 3}, {4, 5}, true, {2, 3}, {4, 5}},
        {{4, 5}, {2, 3}, true, {2, 3}, {4, 5}}, // the left end comes first
        {{-10, 5}, {20, 5}, true, {0, 5}, {9, 5}},
        {{5, -10}, {20, 5}, false, {}, {}}, // passes the corner
        {{-10, -10}, {20, 20}, true, {0, 0}, {9, 9}},
        {{3, 20}, {3, -20}, true, {3, 9}, {3, 0}},
        {{-kFar, -kFar}, {kFar, kFar}, true, {0, 0}, {9, 9}},
        {{-kFar, 9}, {kFar, 0}, true, {0, 5}, {9, 4}},
    };
    for (const auto& item : kCases) {
        Point first = item.from;
        Point last = item.to;
        EXPECT_EQ(ClipLine(kArea, first, last), item.isVisible) << testing::PrintToString(item.from);
        if (item.isVisible) {
            EXPECT_EQ(first, item.first) << testing::PrintToString(item.from);
            EXPECT_EQ(last, item.last) << testing::PrintToString(item.from);
        }
    }
    Point first{1, 1};
    Point last{2, 2};
    // Right lies before left, so this rectangle is empty.
    EXPECT_FALSE(ClipLine({5, 0, 4, 9}, first, last));
}
