/*
 * Checks the growing array, the string list and YList, which owns its items through pointers. The
 * array tests look at capacity, bad indexes and elements that refer to their own array. The list
 * tests count living objects, to show that copying duplicates the items, moving hands them over
 * and removing deletes them unless told to keep them.
 */
#include "core/containers/YArray.h"

#include "core/containers/YList.h"
#include "core/text/YStringList.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

namespace {

struct Counted {
    explicit Counted(int value)
        : value(value)
    {
        ++alive;
    }
    // Goes through the other constructor so that copies are counted too.
    Counted(const Counted& other)
        : Counted(other.value)
    {
    }
    ~Counted() { --alive; }

    int value;
    static inline int alive = 0;
};

YList<Counted> ListOf(std::initializer_list<int> values)
{
    YList<Counted> list;
    for (const int value : values) {
        list.Add(std::make_unique<Counted>(value));
    }
    return list;
}

std::vector<int> ValuesOf(const YList<Counted>& list)
{
    std::vector<int> values;
    for (const Counted* item : list) {
        values.push_back(item->value);
    }
    return values;
}

using Values = std::vector<int>;

} // namespace

TEST(YArray, HoldsAsManySlotsAsTheNextPowerOfTwo)
{
    YArray<int> array;
    // Nine items are added one by one. The capacity is the smallest power of two that holds them,
    // so the fifth item takes it from 4 to 8 and the ninth to 16.
    for (const int capacity : {1, 2, 4, 4, 8, 8, 8, 8, 16}) {
        array.Add(array.GetCount());
        EXPECT_EQ(array.GetCapacity(), capacity);
    }
    // It shrinks by the same rule: with 4 items left it drops to 4, and the last removal gives up
    // the block entirely.
    for (const int capacity : {8, 8, 8, 8, 4, 4, 2, 1, 0}) {
        array.RemoveAt(0);
        EXPECT_EQ(array.GetCapacity(), capacity);
    }
    EXPECT_EQ(array.GetItems(), nullptr);

    array.SetCount(1000);
    EXPECT_EQ(array.GetCapacity(), 1024);
    // A negative count is treated as 0.
    array.SetCount(-5);
    EXPECT_EQ(array.GetCapacity(), 0);
    // 2^31 is one more than a 32-bit signed count can hold.
    EXPECT_EQ(MessageOf([&] { YArray<char>().Reserve(int64_t{1} << 31); }), "Out of memory.");
}

TEST(YArray, InsertsAndRemovesInPlace)
{
    YStringList list;
    // Insert pulls its index into range and returns the place used: 7 becomes 0 in an empty list,
    // and so does -1. RemoveAt below is strict and refuses such an index.
    EXPECT_EQ(list.Insert(7, "b"), 0);
    EXPECT_EQ(list.Insert(-1, "a"), 0);
    EXPECT_EQ(list.Insert(2, "d"), 2);
    // The argument refers to an element of the same list. It has to keep its value while the
    // elements behind the index are shifted.
    EXPECT_EQ(list.Insert(2, list[0]), 2);
    EXPECT_EQ(ToStd(list.Join("-")), "a-b-a-d");
    list.RemoveAt(1);
    EXPECT_EQ(ToStd(list.Join("-")), "a-a-d");
    for (const int bad : {-1, 3}) {
        EXPECT_EQ(MessageOf([&] { list.RemoveAt(bad); }), "Index out of range.");
    }
    EXPECT_EQ(list.GetCount(), 3);
}

TEST(YArray, AnElementCanReplaceItsOwnArray)
{
    struct Node {
        int value = 0;
        YArray<Node> children;
    };
    Node root;
    // Add returns the new element, so the second call puts a child under the first one.
    root.children.Add({1, {}}).children.Add({2, {}});
    YArray<Node>& branch = root.children[0].children;
    // The source lies inside the block that this assignment releases, so it has to be copied
    // before the old elements are destroyed.
    root.children = branch;
    EXPECT_EQ(root.children[0].value, 2);
}

TEST(YList, DeletesItsItemsUnlessTheyAreKept)
{
    {
        YList<Counted> list = ListOf({1, 2, 3, 4});
        list.RemoveAt(0);
        EXPECT_EQ(Counted::alive, 3);
        // The pointer takes ownership, so the list must let go of the item without deleting it.
        // Otherwise it would be deleted twice.
        const std::unique_ptr<Counted> kept(list[1]);
        list.RemoveAt(1, YListItem::Keep);
        EXPECT_EQ(kept->value, 3);
        EXPECT_EQ(ValuesOf(list), (Values{2, 4}));
        EXPECT_EQ(MessageOf([&] { list.RemoveAt(2); }), "Index out of range.");
    }
    EXPECT_EQ(Counted::alive, 0);
}

TEST(YList, CopiesAndHandsOverItems)
{
    {
        YList<Counted> source = ListOf({1, 2, 3});
        YList<Counted> target = source;
        EXPECT_EQ(Counted::alive, 6);
        EXPECT_EQ(target.GetCapacity(), 4);
        // The number of items to append has to be fixed beforehand, as the list grows while it is
        // being read.
        target.AppendAll(target);
        EXPECT_EQ(ValuesOf(target), (Values{1, 2, 3, 1, 2, 3}));

        // Moves the pointers behind those already there and makes no copies. The source also gives
        // up its block.
        source.MoveAllTo(target);
        EXPECT_EQ(ValuesOf(target), (Values{1, 2, 3, 1, 2, 3, 1, 2, 3}));
        EXPECT_EQ(source.GetCapacity(), 0);

        Counted** const block = target.GetItems();
        target.MoveAllTo(source);
        EXPECT_EQ(source.GetItems(), block) << "an empty target takes the whole block";
        EXPECT_TRUE(target.IsEmpty());
    }
    EXPECT_EQ(Counted::alive, 0);
}
