/*
 * Checks how contents are shared, copied and asked whether they may wrap. Copies of a YContentRef
 * point to one content until MakeWritable is called on one of them, which is when the objects
 * inside are cloned or merely pointed to again. YDrawing makes that visible by counting its living
 * instances in an int of the test.
 */
#include "values/YContentData.h"
#include "gfx/YRect.h"
#include "tests/TextPrinting.h"

namespace {

struct YDrawing : YContentObject {
    explicit YDrawing(int& living)
        : living(living)
    {
        ++living;
    }
    ~YDrawing() override { --living; }
    // A clone counts into the same int, so the int has to outlive the copies too.
    std::unique_ptr<YContentObject> Clone() const override { return std::make_unique<YDrawing>(living); }
    bool CanWrap() const override { return true; }
    YSize ComputeSize(const YContentData&, YDrawer&) override { return {}; }
    int32_t ComputeHeight(const YContentData&, YDrawer&) override { return 0; }
    int32_t ComputeMinimalWidth(const YContentData&, YDrawer&) override { return 0; }
    int32_t ComputeWidthForHeight(const YContentData&, YDrawer&, int32_t) override { return 0; }
    YSize ComputeSizeForWidth(const YContentData&, YDrawer&, int32_t) override { return {}; }
    void Draw(const YContentData&, YDrawer&, const YRect&) override { }

    int& living;
};

} // namespace

TEST(YContentRef, WriterGetsAContentOfItsOwn)
{
    YContentRef first = YContentData::CreateWithText("shared");
    YContentRef second = first;
    EXPECT_EQ(&*first, &*second);

    second.MakeWritable().SetText("changed");
    EXPECT_EQ(first->GetText(), "shared");
    EXPECT_EQ(second->GetText(), "changed");

    const YContentData* const before = &*first;
    first.MakeWritable().SetText("alone");
    EXPECT_EQ(&*first, before) << "nobody else held it";
}

TEST(YContentData, CopiesOwnTheirObjectsAndShareBorrowedOnes)
{
    int living = 0;
    {
        YDrawing borrowed(living);
        YContentRef first = YContentRef::Create();
        first.MakeWritable().SetDocument(std::make_unique<YDrawing>(living));
        // A plain address is borrowed, in contrast to the document, which is handed over as a
        // unique_ptr.
        first.MakeWritable().customObject = &borrowed;
        YContentRef second = first;
        second.MakeWritable();
        // The borrowed one, the document and its clone; cloning the borrowed one as well would
        // make it 4.
        EXPECT_EQ(living, 3);
        EXPECT_NE(&*first->document, &*second->document);
        EXPECT_EQ(&*second->customObject, &borrowed);
    }
    EXPECT_EQ(living, 0);
}

TEST(YContentData, KnowsWhetherItMayTakeSeveralLines)
{
    int living = 0;
    // Declared after the count, which the document still changes when the content is destroyed.
    YContentData content;
    EXPECT_FALSE(content.IsMultiLine());
    content.SetText("text");
    EXPECT_TRUE(content.IsMultiLine());
    content.textFlags = YContentData::kTextCentered | YContentData::kTextSingleLine;
    EXPECT_FALSE(content.IsMultiLine());
    // From here CanWrap of the drawing decides, not the single line asked for above.
    content.SetDocument(std::make_unique<YDrawing>(living));
    EXPECT_TRUE(content.IsMultiLine());
    EXPECT_FALSE(content.hasText) << "a document takes the place of everything else";
}
