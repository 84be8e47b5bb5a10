/*
 * Checks that contents are shared until someone writes to them, and who owns the objects inside.
 * Copying a YContentRef shares one YContentData; MakeWritable separates the writer from the other
 * holders, cloning the owned document but keeping the pointer to a borrowed object. YDrawing
 * counts its living instances, so a missing or doubled deletion shows in the count.
 */
#include "values/YContentData.h"
#include "tests/TextPrinting.h"

namespace {

struct YDrawing : YContentObject {
    explicit YDrawing(int& living)
        : living(living)
    {
        ++living;
    }
    ~YDrawing() override { --living; }
    // The clone reports to the same counter, which therefore has to outlive both.
    std::unique_ptr<YContentObject> Clone() const override { return std::make_unique<YDrawing>(living); }
    bool CanWrap() const override { return true; }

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

    // The two were separated above, so first is now the only holder and may be written in place.
    // The address must not change.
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
        first.MakeWritable().customObject = &borrowed;
        YContentRef second = first;
        second.MakeWritable();
        // The borrowed drawing, the document of first and its clone in second. A fourth would mean
        // that the borrowed one had been copied too.
        EXPECT_EQ(living, 3);
        EXPECT_NE(&*first->document, &*second->document);
        EXPECT_EQ(&*second->customObject, &borrowed);
    }
    EXPECT_EQ(living, 0);
}

TEST(YContentData, KnowsWhetherItMayTakeSeveralLines)
{
    int living = 0;
    YContentData content;
    EXPECT_FALSE(content.IsMultiLine());
    content.SetText("text");
    EXPECT_TRUE(content.IsMultiLine());
    content.textFlags = YContentData::kTextCentered | YContentData::kTextSingleLine;
    EXPECT_FALSE(content.IsMultiLine());
    // The document decides from here on: YDrawing says that it can wrap, so the single-line flag
    // set above no longer counts.
    content.SetDocument(std::make_unique<YDrawing>(living));
    EXPECT_TRUE(content.IsMultiLine());
    EXPECT_FALSE(content.hasText) << "a document takes the place of everything else";
}
