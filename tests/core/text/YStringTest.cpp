#include "core/text/YStringList.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

#include <functional>
#include <thread>

namespace {

YString Text(const char* text) { return YString::CopyFromChars(text); }

YString Repeated(const char* text, int times)
{
    YString repeated;
    for (int i = 0; i < times; ++i) {
        repeated.Append(text);
    }
    return repeated;
}

std::string Bytes(const YCharBuffer& buffer) { return {buffer.GetChars(), size_t(buffer.GetSize())}; }

std::string Joined(const YStringList& pieces)
{
    return pieces.IsEmpty() ? "" : "[" + ToStd(pieces.Join("][")) + "]";
}

} // namespace

TEST(YString, KeepsLiteralsUntilTheFirstWrite)
{
    static const char literal[] = "level";
    YString text = literal;
    const YString copy = text;
    EXPECT_EQ(copy.GetLiteral(), literal);

    text.Append("s");
    EXPECT_EQ(text, "levels");
    EXPECT_EQ(text.GetLiteral(), nullptr);
    EXPECT_EQ(copy, "level");
    EXPECT_EQ(YString(static_cast<const char*>(nullptr)), "");
    EXPECT_EQ(YString(char16_t{0}).GetLength(), 0);
}

TEST(YString, SharesItsUnitsUntilTheFirstWrite)
{
    YString text = Text("abcde");
    const YString copy = text;
    EXPECT_EQ(copy.GetUnits(), text.GetUnits());
    EXPECT_EQ(text.SubString(0, 5).GetUnits(), text.GetUnits());

    text.Remove(0, 1);
    EXPECT_EQ(text, "bcde");
    EXPECT_EQ(copy, "abcde");

    const char16_t* own = text.GetUnits();
    EXPECT_EQ(text.Reserve(5), own) << "room enough in a block of its own";
    const YString second = text;
    text.Reserve(3);
    EXPECT_EQ(text, "bc") << "a shared text is cut to the room asked for";
    EXPECT_EQ(second, "bcde");
}

TEST(YString, CopiesMayLiveOnManyThreads)
{
    const YString shared = Text("shared");
    std::vector<std::thread> threads;
    for (int i = 0; i < 8; ++i) {
        threads.emplace_back([&shared] {
            for (int round = 0; round < 2000; ++round) {
                YString copy = shared;
                const YString second = copy;
                copy.Append("!");
                ASSERT_EQ(copy.GetLength(), second.GetLength() + 1);
            }
        });
    }
    for (std::thread& thread : threads) {
        thread.join();
    }
    EXPECT_EQ(shared, "shared");
}

TEST(YString, EditsItsText)
{
    struct {
        const char* text;
        std::function<void(YString&)> edit;
        const char* expected;
    } const cases[] = {
        {"abcde", [](YString& s) { s.Remove(3, 10); }, "abc"},
        {"abcde", [](YString& s) { s.Remove(-1, 2); }, "abcde"},
        {"abcde", [](YString& s) { s.Remove(2, 0); }, "abcde"},
        {"abcde", [](YString& s) { s = s.SubString(2, 100); }, "cde"},
        {"abcde", [](YString& s) { s = s.SubString(-1, 3); }, ""},
        {"abcde", [](YString& s) { s.Insert(2, "--"); }, "ab--cde"},
        {"abcde", [](YString& s) { s.Insert(9, "--"); }, "abcde--"},
        {"aXa", [](YString& s) { EXPECT_EQ(s.ReplaceChar(u'a', "aa"), 2); }, "aaXaa"},
        {"aXa", [](YString& s) { EXPECT_EQ(s.ReplaceChar(u'b', "aa"), 0); }, "aXa"},
        {"One ONE on", [](YString& s) { EXPECT_EQ(s.ReplaceNoCase("one", "one1"), 2); }, "one1 one1 on"},
        {"abc", [](YString& s) { EXPECT_EQ(s.ReplaceNoCase("", "x"), 0); }, "abc"},
        {" \t a b\r\n", [](YString& s) { s.Trim(); }, "a b"},
        {"  ", [](YString& s) { s.Trim(); }, ""},
        {" a ", [](YString& s) { s.TrimLeft(); }, "a "},
    };
    for (const auto& row : cases) {
        YString literal = row.text;
        YString own = Text(row.text);
        row.edit(literal);
        row.edit(own);
        EXPECT_EQ(literal, row.expected) << row.text;
        EXPECT_EQ(own, row.expected) << row.text;
    }
}

TEST(YString, TakesItselfOrAPartOfItselfAsArgument)
{
    for (YString text : {YString("ab"), Text("ab")}) {
        text = static_cast<const YString&>(text);
        text.Append(text);
        EXPECT_EQ(text, "abab");
        text.Insert(1, text);
        EXPECT_EQ(text, "aababbab");
        EXPECT_EQ(text.ReplaceChar(u'a', text), 4);
        EXPECT_EQ(text.GetLength(), 4 * 8 + 4);
        EXPECT_EQ(text.ReplaceNoCase(text, text), 1);
    }
}

TEST(YString, FindsUnitsAndTexts)
{
    const YString path = "a/b/c";
    EXPECT_EQ(path.Find(u'/'), 1);
    EXPECT_EQ(path.Find(u'/', 2), 3);
    EXPECT_EQ(path.ReverseFind(u'/', 100), 3);
    EXPECT_EQ(path.ReverseFind(u'/', 0), -1);
    EXPECT_EQ(path.ReverseFind(u'/', -5), -1);
    EXPECT_EQ(Text("abc").FindNoCase("B"), 1);
    EXPECT_EQ(Text("abc").FindNoCase("b", 4), -1);
    EXPECT_EQ(Text("abc").FindNoCase("cd"), -1);
    EXPECT_EQ(Text("abc").FindNoCase(""), -1);
}

TEST(YString, SplitsAtUnitsAndAtTexts)
{
    struct {
        const char *text, *byUnit, *byText;
    } const cases[] = {
        {",a,,b,", "[a][][b]", "[][a][][b]"},
        {"a,b", "[a][b]", "[a][b]"},
        {"ab", "[ab]", "[ab]"},
        {",", "", "[]"},
        {"", "", ""},
    };
    for (const auto& row : cases) {
        YStringList byUnit, byText;
        YString(row.text).Split(u',', byUnit);
        YString(row.text).SplitByText(",", byText);
        EXPECT_EQ(Joined(byUnit), row.byUnit) << row.text;
        EXPECT_EQ(Joined(byText), row.byText) << row.text;
    }
    YStringList list;
    list.Add("kept");
    Text("1 AND 2 and ").SplitByText(" and ", list);
    EXPECT_EQ(Joined(list), "[kept][1][2]");
}

TEST(YString, HashesFewUnitsWithoutCase)
{
    EXPECT_EQ(YString("Name").GetHash(), Text("NAME").GetHash());
    EXPECT_EQ(YString("ab").GetHash(), 'a' ^ ('b' << 1));
    EXPECT_EQ(YString("0123x567890123456789").GetHash(), YString("0___x_______________").GetHash());
    EXPECT_NE(YString("0123x567890123456789").GetHash(), YString("0123y567890123456789").GetHash());
    EXPECT_EQ(YString("0123x56789012345678").GetHash(), YString("0123y56789012345678").GetHash());
    EXPECT_NE(YString(u"r\u00E9sum\u00E9").GetHash(), YString("resume").GetHash());
}

TEST(YString, ConvertsToBytesAndWideUnits)
{
    EXPECT_EQ(Bytes(YString(u"\u00E9\u00E6\u0419").ToChars(false)), "e\xE6\x18");
    EXPECT_EQ(Text("\xE9")[0], 0xFFE9);
    EXPECT_EQ(Bytes(Text("\xE9").ToChars(true)), std::string("\xE9\0", 2));
    EXPECT_EQ(Bytes(YString("ab").ToWideChars(true)), std::string("a\0b\0\0\0", 6));

    static const char literal[] = "lent";
    EXPECT_EQ(YString(literal).ToChars().GetChars(), literal);
    const YString own = Text("own");
    EXPECT_EQ(own.ToWideChars().GetWideChars(), own.GetUnits());
}

TEST(YString, ConvertsToUTF8)
{
    struct {
        std::u16string units;
        const char* expected;
    } const cases[] = {
        {u"a\u00E9\u20AC", "a\xC3\xA9\xE2\x82\xAC"},
        {{0xD834, 0xDD1E, 0x41}, "\xF0\x9D\x84\x9E\x41"},
        {{0xD834, 0x41, 0x42}, "B"},
        {{0xDD1E, 0x41}, "A"},
        {{0x41, 0xD834}, "A"},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(Bytes(YString(row.units.c_str()).ToUTF8(false)), row.expected);
    }
    EXPECT_EQ(Bytes(YString("ab").ToUTF8(true)), std::string("ab\0", 3));
}

TEST(YString, CutsLongPrintfTexts)
{
    EXPECT_EQ(YString::FromPrintf("%d %s %.2f", 5, "bands", 1.5), "5 bands 1.50");
    EXPECT_EQ(YString::FromPrintf("%9000d", 1).GetLength(), 8191);
}

TEST(YString, RefusesToGrowBeyondMemory)
{
    YString text = Repeated("0123456789", 100);
    EXPECT_EQ(MessageOf([&] { text.AppendUnits(u"", 0x7FFFFFFF); }), "Out of memory.");
    EXPECT_EQ(text.GetLength(), 1000);
}

TEST(YCharBuffer, CopiesBeforeItWrites)
{
    const char borrowed[] = "host";
    YCharBuffer first = YCharBuffer::Borrow(borrowed, 4);
    first.MakeWritable()[0] = 'm';
    EXPECT_EQ(Bytes(first), "most");
    EXPECT_STREQ(borrowed, "host");

    YCharBuffer second = first;
    second.Resize(5);
    second.MakeWritable()[4] = 's';
    EXPECT_EQ(Bytes(first), "most");
    EXPECT_EQ(Bytes(second), "mosts");
}
