/*
 * Checks that values equal to their default are left out of an item and come back as that default.
 */
#include "io/xml/StoredNumbers.h"

#include "tests/TextPrinting.h"

// Whatever an earlier state has left in the item.
TEST(StoredNumbers, LeaveOutTheirDefaults)
{
    YXMLItem item;
    // Serves both directions. The parameters are copies, so after loading the tuple shows what the
    // calls put into them.
    const auto pass = [&item](YStoreMode mode, double number, int32_t whole, bool flag) {
        const YStoreContext context(mode, item);
        StoreNumber(context, "Number", number, 0.5);
        StoreNumber(context, "Whole", whole, 7);
        StoreFlag(context, "Flag", flag, true);
        return std::tuple(number, whole, flag);
    };
    pass(YStoreMode::Store, 0.25, -3, false);
    EXPECT_EQ(item.GetAttributes().GetCount(), 3);
    EXPECT_EQ(pass(YStoreMode::Load, 0, 0, true), std::tuple(0.25, -3, false));
    // Storing defaults must also remove the three attributes of the first pass, or loading would
    // find 0.25 again.
    pass(YStoreMode::Store, 0.5, 7, true);
    EXPECT_TRUE(item.GetAttributes().IsEmpty());
    EXPECT_EQ(pass(YStoreMode::Load, 0, 0, false), std::tuple(0.5, 7, true));
}
