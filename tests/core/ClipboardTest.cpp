/*
 * Checks clipboard reading and writing for custom formats, for text of both widths and after
 * errors. The clipboard outlives a single test, so the tests write what they want to find there
 * before they read it.
 */
#include "core/Clipboard.h"
#include "tests/TextPrinting.h"

#include "windows/Windows.h"

namespace {

std::string Read(int32_t format)
{
    YCharBuffer block;
    ReadClipboard(format, block);
    return std::string(block.GetChars(), block.GetSize());
}

} // namespace

TEST(Clipboard, HoldsTheLastBlockAlone)
{
    const int32_t first = RegisterClipboardFormatName("CorvelleColor");
    const int32_t second = RegisterClipboardFormatName("CorvelleModulator");
    EXPECT_EQ(RegisterClipboardFormatName("CorvelleColor"), first);
    EXPECT_NE(first, second);

    WriteClipboard(first, YCharBuffer::Borrow("<YColor/>", 9));
    EXPECT_EQ(Read(first), "<YColor/>");
    WriteClipboard(second, YCharBuffer::Borrow("a\0b", 3));
    // An empty block leaves the clipboard as it was: the second format can still be read. The
    // first is gone since the write before, because a write replaces whatever was there in other
    // formats.
    WriteClipboard(first, YCharBuffer());
    EXPECT_EQ(Read(second), std::string("a\0b", 3));
    EXPECT_EQ(MessageOf([&] { Read(first); }), "No data present in clipboard. There is no such element.\r\n");
}

TEST(Clipboard, ReadsTextOfBothWidths)
{
    WriteClipboard(CF_UNICODETEXT, YString(u"\u0419\u00E9").ToWideChars());
    EXPECT_EQ(GetClipboardText(), YString(u"\u0419\u00E9"));
    WriteClipboard(CF_UNICODETEXT, YString(u"open end").ToWideChars(false));
    EXPECT_EQ(GetClipboardText(), "open end");
    // A zero ends the text even when the block goes on, so the x is dropped.
    WriteClipboard(CF_TEXT, YCharBuffer::Borrow("\xE9\0x", 3));
    EXPECT_EQ(GetClipboardText(), YString(u"\u00E9"));
}

TEST(Clipboard, IsClosedAgainAfterAFailure)
{
    const YCharBuffer block = YCharBuffer::Borrow("x", 1);
    // Holding the clipboard open here makes both helpers fail.
    ASSERT_TRUE(OpenClipboard(nullptr));
    EXPECT_EQ(MessageOf([&] { WriteClipboard(CF_TEXT, block); }),
        "Error opening system clipboard. Access is denied.\r\n");
    EXPECT_TRUE(MessageOf([] { Read(CF_TEXT); }).starts_with("Error accessing clipboard. "));
    CloseClipboard();

    constexpr int32_t kNoFormat = 0;
    EXPECT_TRUE(
        MessageOf([&] { WriteClipboard(kNoFormat, block); }).starts_with("Error accessing clipboard. "));
    // This succeeds only if the failed write above has closed the clipboard again.
    WriteClipboard(CF_TEXT, block);
    EXPECT_EQ(Read(CF_TEXT), "x");
}
