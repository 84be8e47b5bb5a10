#include "tests/TextPrinting.h"
#include "values/YValueNumber.h"

namespace {

struct YCounted : YObject {
    explicit YCounted(int& deleted)
        : deleted(deleted)
    {
    }
    ~YCounted() override { ++deleted; }

    int& deleted;
};

YString Scaled(YValue& value, const YString& text)
{
    YValueNumber<int32_t>& number = static_cast<YValueNumber<int32_t>&>(value);
    const int32_t factor = *value.GetAttachment<int32_t>();
    if (!text.IsEmpty()) {
        number.Set(text.GetLength() * factor);
    }
    return number.Get() == factor ? "once" : "often";
}

} // namespace

TEST(YValue, AConverterReplacesBothTexts)
{
    int32_t factor = 3;
    YValueNumber<int32_t> value(3, 0, 10);
    value.SetTextConverter(Scaled);
    value.Attach(&factor);
    EXPECT_EQ(value.GetText(), "once");
    EXPECT_EQ(value.GetContent()->GetText(), "once");
    EXPECT_TRUE(value.SetFromText(""));
    EXPECT_EQ(value.Get(), 3) << "without a text it only answers";
    EXPECT_TRUE(value.SetFromText("five!"));
    EXPECT_EQ(value.Get(), 10) << "fifteen, brought into the range";
}

TEST(YValue, StatesOfAContinuousValueAreItsLowerEnd)
{
    YValueNumber<double> value(0.5, 0.25, 1);
    EXPECT_EQ(value.GetStateText(3)->GetText(), "0.2500");
    EXPECT_TRUE(value.SetState(3));
    EXPECT_EQ(value.Get(), 0.25);
}

TEST(YStorable, DeletesAnOwnedAttachmentOnce)
{
    int deleted = 0;
    {
        YStorable item("item");
        item.Attach(std::make_unique<YCounted>(deleted));
        EXPECT_EQ(&item.GetAttachment<YCounted>()->deleted, &deleted);
        item.Attach(std::make_unique<YCounted>(deleted));
        EXPECT_EQ(deleted, 1);
    }
    EXPECT_EQ(deleted, 2);
}
