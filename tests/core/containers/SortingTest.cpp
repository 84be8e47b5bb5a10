/*
 * Checks sorting, searching and sorted insertion, for plain ranges as well as for string lists.
 * All of them take their order from a comparison that returns a negative number, zero or a
 * positive one. Besides the order itself, the tests pin down where equal elements land, as callers
 * can see that.
 */
#include "core/containers/Sorting.h"

#include "core/text/YStringList.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

namespace {

// Comparing twice avoids a - b, which could overflow for distant values.
int CompareInts(int a, int b) { return (a > b) - (a < b); }

} // namespace

TEST(Sorting, SortsEveryKindOfRange)
{
    // A fixed start gives the same numbers on each run, so a failure can be repeated.
    uint32_t state = 1;
    for (int count = 0; count < 60; ++count) {
        for (const int range : {1, 5, 1000}) { // few values give long runs of equal ones
            std::vector<int> items;
            for (int i = 0; i < count; ++i) {
                state = state * 214013 + 2531011;
                items.push_back(static_cast<int>(state >> 16) % range);
            }
            std::vector<int> expected = items;
            std::sort(expected.begin(), expected.end());
            // The last index is inclusive. An empty range therefore ends at -1 and must be left
            // alone.
            QuickSortRange(items.data(), 0, count - 1, CompareInts);
            EXPECT_EQ(items, expected);
            QuickSortRange(items.data(), 0, count - 1, CompareInts);
            EXPECT_EQ(items, expected) << "sorted before";
        }
    }
}

// Where equal elements end is part of what polygon edges and lists show.
TEST(Sorting, LeavesTiesWhereTheStepsPutThem)
{
    // Clearing bit 32 makes "a" and "A" equal for the comparison but leaves them distinct in the
    // result. In "Aab" the equal pair has changed places: the sort isn't stable, and another pivot
    // or swap order would give other texts here.
    const auto sorted = [](std::string text) {
        QuickSortRange(text.data(), 0, static_cast<int32_t>(text.size()) - 1,
            [](char a, char b) { return CompareInts(a & ~32, b & ~32); });
        return text;
    };
    EXPECT_EQ(sorted("aAb"), "Aab");
    EXPECT_EQ(sorted("bAaBcCaA"), "AaaABbcC");
}

TEST(Sorting, FindsTheLowerMiddleFirst)
{
    YArray<int> items;
    for (const int item : {1, 3, 3, 3, 5, 7}) {
        items.Add(item);
    }
    const auto find = [&](int32_t last, int wanted) {
        return FindInSorted(0, last, [&](int32_t index) { return CompareInts(items[index], wanted); });
    };
    // Halving 0 to 5 tries index 2 first, rounded down. It already holds a 3, so the search stops
    // there and not at the first 3 in index 1.
    EXPECT_EQ(find(5, 3), 2);
    EXPECT_EQ(find(5, 1), 0);
    EXPECT_EQ(find(5, 7), 5);
    EXPECT_EQ(find(5, 4), -1);
    EXPECT_EQ(find(-1, 4), -1);
}

TEST(Sorting, InsertsBeforeEqualItems)
{
    using Pair = std::pair<int, char>;
    const auto compare = [](const Pair& a, const Pair& b) { return CompareInts(a.first, b.first); };
    YArray<Pair> items;
    EXPECT_EQ(InsertSorted(items, Pair(2, 'a'), compare), 0);
    EXPECT_EQ(InsertSorted(items, Pair(4, 'b'), compare), 1);
    // An equal item goes before those present, so c pushes a to index 1. The 3 then goes behind
    // both, to index 2.
    EXPECT_EQ(InsertSorted(items, Pair(2, 'c'), compare), 0);
    EXPECT_EQ(InsertSorted(items, Pair(3, 'd'), compare), 2);
    EXPECT_EQ(items[1].second, 'a');
}

TEST(YStringList, SortsAndFindsWithoutCaseAndAccents)
{
    YStringList list;
    // The literal is split because the c of "clair" is a hex digit and would become part of the
    // escape.
    for (const char16_t* text : {u"cherry",
             u"\x00E9"
             "clair",
             u"apple", u"Banana", u"date", u"fig"}) {
        list.Add(YString(text));
    }
    list.Sort();
    EXPECT_EQ(ToStd(list.Join(" ")),
        "apple Banana cherry date \xC3\xA9"
        "clair fig");
    EXPECT_EQ(list.FindSorted("banana"), 1);
    // The accented word is at index 4, between "date" and "fig", and is found by its plain
    // spelling.
    EXPECT_EQ(list.FindSorted("Eclair"), 4);
    EXPECT_EQ(list.FindSorted("grape"), -1);
}
