/*
 * Checks two kinds of lookup table: bucket tables, which spread keys over ordered buckets, and
 * tagged tables, which keep a fixed number of attachments under integer tags. Counted objects show
 * when a tagged table deletes what it holds.
 */
#include "core/containers/BucketTable.h"
#include "core/containers/TaggedTable.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

namespace {

// Counts its living instances in a variable of the test, which has to outlive them.
class Counted : public YObject {
public:
    explicit Counted(int& alive)
        : alive(alive)
    {
        ++alive;
    }
    ~Counted() override { --alive; }

private:
    int& alive;
};

} // namespace

TEST(BucketTable, KeepsTheKeysOfABucketInOrder)
{
    BucketTable32<char> table;
    // The values are a to e in order of insertion. 5, 37 and 69 leave the same remainder by 32 and
    // share bucket 5, where they are sorted by key; of the two 37s the later one comes first. A
    // negative key must find a bucket as well.
    for (const int key : {37, 69, 5, -1, 37}) {
        table.Insert(key, static_cast<char>('a' + table.GetCount()));
    }
    std::string bucket;
    for (const auto& [key, value] : table.GetBucket(5)) {
        bucket += std::to_string(key) + value + ' ';
    }
    EXPECT_EQ(bucket, "5c 37e 37a 69b ");
    EXPECT_EQ(*table.Find(-1), 'd');
    // 101 would belong in bucket 5 too, so the search has to pass the other keys there and give
    // up.
    EXPECT_EQ(table.Find(101), nullptr);
    EXPECT_EQ(table.Find(6), nullptr);
}

TEST(BucketTable, FindsNamesWithoutCase)
{
    StringBucketTable8<int> table;
    for (int i = 0; i < 100; ++i) {
        table.Insert(YString::FromPrintf("Parameter %d", i), i);
    }
    for (int i = 0; i < 100; ++i) {
        // Hashing has to ignore case just as comparing does, or the search would look in the wrong
        // bucket.
        const int* found = table.Find(YString::FromPrintf("PARAMETER %d", i));
        ASSERT_NE(found, nullptr) << i;
        EXPECT_EQ(*found, i);
    }
    EXPECT_EQ(table.Find("Parameter 100"), nullptr);
    table.Clear();
    EXPECT_EQ(table.GetCount(), 0);
    EXPECT_EQ(table.Find("Parameter 1"), nullptr);
}

TEST(TaggedTable, TagsWithOneHomeSlotDoNotHideEachOther)
{
    constexpr int32_t kFirst = MakeTag("W3WD"), kSecond = MakeTag("WD3W");
    TaggedTable16 table;
    table.Attach(kFirst, AttachmentSlot(0));
    table.Attach(kSecond, AttachmentSlot(2));
    // The second tag had to move on from the home slot that the first one held. With that slot
    // free again, a search that stopped at the gap would miss it.
    table.Detach(kFirst);
    EXPECT_EQ(table.Find(kFirst), nullptr);
    ASSERT_NE(table.Find(kSecond), nullptr);

    // The free slot before it must not become a second place for the same tag.
    table.Attach(kSecond, AttachmentSlot(3));
    EXPECT_EQ(table.Find(kSecond)->GetNumber(), 3);
    table.Detach(kSecond);
    // Had the tag been stored twice, one Detach would leave the other copy to be found.
    EXPECT_EQ(table.Find(kSecond), nullptr);
}

TEST(TaggedTable, DeletesOwnedObjectsAlone)
{
    int alive = 0;
    Counted borrowed(alive);
    {
        TaggedTable8 table;
        table.Attach(1, AttachmentSlot(&borrowed));
        table.Attach(2, AttachmentSlot(std::make_unique<Counted>(alive)));
        table.Attach(2, AttachmentSlot(std::make_unique<Counted>(alive)));
        // One is the borrowed object, the other the replacement under tag 2. When the table goes,
        // just the borrowed one remains.
        EXPECT_EQ(alive, 2) << "the replaced one is gone";
        EXPECT_EQ(table.Find(1)->GetObject<Counted>(), &borrowed);
        table.Attach(3, AttachmentSlot(std::make_unique<Counted>(alive)));
        table.Detach(3);
        EXPECT_EQ(alive, 2);
    }
    EXPECT_EQ(alive, 1);
}

TEST(TaggedTable, RefusesMoreThanItHolds)
{
    TaggedTable8 table;
    for (int tag = 0; tag < 8; ++tag) {
        table.Attach(tag, AttachmentSlot(tag));
    }
    EXPECT_EQ(MessageOf([&] { table.Attach(8, AttachmentSlot(8)); }), "Too many attachments.");
    // A full table can still replace the value of a tag it has, as that needs no new slot.
    table.Attach(7, AttachmentSlot(70));
    EXPECT_EQ(table.Find(7)->GetNumber(), 70);
}
