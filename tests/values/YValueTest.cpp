/*
 * Checks what YValue offers to its subclasses: a converter that takes over both writing and
 * reading of texts, and the states of a value that has no separate steps.
 */
#include "tests/TextPrinting.h"
#include "values/YValueNumber.h"

namespace {

// Does both jobs of a converter: a text that isn't empty sets the number to its length times the
// attached factor, and the answer is the text to show. An empty text must not change the number,
// since showing uses it too.
YString Scaled(YValue& value, const YString& text)
{
    YValueNumber<int32_t>& number = static_cast<YValueNumber<int32_t>&>(value);
    const int64_t factor = value.attachment.GetNumber();
    if (!text.IsEmpty()) {
        number.Set(text.GetLength() * static_cast<int32_t>(factor));
    }
    return number.Get() == factor ? "once" : "often";
}

} // namespace

TEST(YValue, AConverterReplacesBothTexts)
{
    YValueNumber<int32_t> value(3, 0, 10);
    value.SetTextConverter(Scaled);
    value.attachment = AttachmentSlot(3);
    EXPECT_EQ(value.GetText(), "once");
    EXPECT_EQ(value.GetContent()->GetText(), "once");
    EXPECT_TRUE(value.SetFromText(""));
    EXPECT_EQ(value.Get(), 3) << "without a text it only answers";
    EXPECT_TRUE(value.SetFromText("five!"));
    // "five!" has five characters, and 5 * 3 = 15 is held at the upper end.
    EXPECT_EQ(value.Get(), 10) << "fifteen, brought into the range";
}

TEST(YValue, StatesOfAContinuousValueAreItsLowerEnd)
{
    YValueNumber<double> value(0.5, 0.25, 1);
    // Asking for state 3 is no error here; the lower end 0.25 answers for it.
    EXPECT_EQ(value.GetStateText(3)->GetText(), "0.2500");
    EXPECT_TRUE(value.SetState(3));
    EXPECT_EQ(value.Get(), 0.25);
}
