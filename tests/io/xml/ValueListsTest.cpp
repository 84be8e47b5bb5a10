/*
 * Checks lists kept as numbered attributes, such as "Flag0" and "Flag1". The same functions store
 * and load, depending on the mode in the context. The tests cover left-out defaults, rounding, and
 * entries in an unusual form.
 */
#include "io/xml/ValueLists.h"

#include "tests/TextPrinting.h"

#include <cmath>

TEST(ValueLists, LeaveOutBytesThatAreAsTheDefault)
{
    YXMLItem item;
    item.SetAttribute("Flag1", "0");
    const YStoreContext store(YStoreMode::Store, item), load(YStoreMode::Load, item);
    int8_t flags[16] = {1, 2, 0, -1};
    // Of 1, 2, 0 and -1 just the 0 is written, because the other nonzero bytes count as the
    // default 1. The old "Flag1" has to go too, or it would load as 0.
    StoreByteArray(store, flags, 4, "Flag", 0, 1);
    ASSERT_EQ(item.GetAttributes().GetCount(), 1);
    EXPECT_EQ(item.GetRequiredAttribute("Flag2"), "0");

    // The name is found despite its different case, and missing entries load as 1.
    StoreByteArray16(load, flags, "FLAG", 0, 1);
    for (int i = 0; i < 16; ++i) {
        EXPECT_EQ(flags[i], i == 2 ? 0 : 1) << i;
    }
}

TEST(ValueLists, KeepSixDecimalsOfFloats)
{
    YXMLItem item;
    item.SetAttribute("Item5", "7");
    float values[] = {0.1f, -2.5f, 1e-9f};
    StoreFloatArray({YStoreMode::Store, item}, values, 3, "Item", 1);
    EXPECT_EQ(item.GetRequiredAttribute("Item1"), "0.100000");
    EXPECT_EQ(item.GetRequiredAttribute("Item5"), "7") << "entries behind the list stay";

    float loaded[6] = {9, 9, 9, 9, 9, 9};
    // Storing began at number 1 and loading begins at 0, so the values move up one place. 1e-9 was
    // lost to the six decimals.
    StoreFloatArray({YStoreMode::Load, item}, loaded, 6, "Item", 0);
    const float expected[] = {0, 0.1f, -2.5f, 0, 0, 7};
    EXPECT_TRUE(std::equal(loaded, loaded + 6, expected));
}

TEST(ValueLists, ReadOddEntries)
{
    YXMLItem item;
    item.SetAttribute("I0", "3");
    item.AddSubItem("I0").SetAttribute("value", "7");
    item.SetAttribute("I1", "300");
    item.SetAttribute("I2", " 5");
    item.SetAttribute("I3", "1e99");
    const YStoreContext load(YStoreMode::Load, item);
    int8_t bytes[3];
    StoreByteArray(load, bytes, 3, "I");
    EXPECT_EQ(bytes[0], 7) << "sub-items win";
    EXPECT_EQ(bytes[1], 44) << "the low byte";
    EXPECT_EQ(bytes[2], 0) << "a blank is no digit";
    float values[4];
    StoreFloatArray(load, values, 4, "I");
    // The same " 5" that gave a byte of 0 gives 5 here, as the float reader passes over the blank.
    EXPECT_EQ(values[2], 5);
    // 1e99 is beyond the range of a float but must not load as infinity.
    EXPECT_TRUE(std::isfinite(values[3]));

    // A sub-item without a value is an error; the attribute "300" does not step in for it.
    item.AddSubItem("I1");
    EXPECT_EQ(MessageOf([&] { StoreByteArray(load, bytes, 3, "I"); }),
        "Could not find required attribute (value).");
}
