/*
 * Writes item trees as XML and reads them back, through memory, compressed chunks, files and the
 * clipboard. ToText and ToBody write an item, Parse reads one, and ParseToBody joins the two, so
 * that a case can be stated as text in and text out. Compressed chunks are zlib data, which one
 * test packs itself with YZLibStream. Failures are compared by message, and MessageOf gives
 * "(nothing thrown)" when there was none.
 */
#include "io/xml/XMLDocuments.h"

#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"

#include "core/text/NumberText.h"
#include "io/streams/YMemoryStream.h"
#include "io/streams/YZLibStream.h"
#include "io/xml/YXMLItem.h"

#include <fstream>
#include <sstream>

static std::string ToText(const YXMLItem& item, YXMLForm form = YXMLForm::Compact)
{
    YMemoryStream stream;
    WriteXMLDocument(item, stream, form);
    // Reads the buffer from its start, so the position left by writing does not matter. The length
    // comes from the stream, as the buffer may be larger.
    return {
        reinterpret_cast<const char*>(stream.GetBuffer().GetBytes()), static_cast<size_t>(stream.GetSize())};
}

// The document without its declaration.
static std::string ToBody(const YXMLItem& item, YXMLForm form = YXMLForm::Compact)
{
    const std::string text = ToText(item, form);
    // Without a line break find gives npos, and npos + 1 is 0, so the text then comes back whole.
    return text.substr(text.find('\n') + 1);
}

// Gives false when the text holds no element at all, and lets exceptions pass. The stream is gone
// before the text whose bytes it was given.
static bool Parse(const std::string& text, YXMLItem& item)
{
    YMemoryStream stream;
    stream.Attach(text.data(), static_cast<int32_t>(text.size()));
    return ReadXMLFromStream(item, stream);
}

// What a document reads as, in the compact form; the message when it fails.
static std::string ParseToBody(const std::string& text)
{
    YXMLItem item;
    const std::string failure = MessageOf([&] { Parse(text, item); });
    return failure == "(nothing thrown)" ? ToBody(item) : failure;
}

static YXMLItem MakeSettings()
{
    YXMLItem settings("settings");
    // Fifty values go to each sub-item, so 2000 values make 40 of them, "Effect0" to "Effect39".
    // GetOrAddSubItem finds the same one again for the next 49 values.
    for (int i = 0; i < 2000; ++i) {
        settings.GetOrAddSubItem(YString("Effect") + IntegerToString(i / 50))
            .SetDoubleAttribute(YString("Value") + IntegerToString(i), i * 0.37 - 100);
    }
    // Brings together what a writer can get wrong: letters beyond ASCII, a character that takes
    // two UTF-16 units, markup characters, quotes and a line break.
    settings.AddSubItem("Name").SetText(YString(u"Größe <&> \"\U0001D11E\" it's\nhere"));
    return settings;
}

TEST(XMLDocuments, WritesBothForms)
{
    YXMLItem root("settings");
    root.SetAttribute("b", "");
    root.SetAttribute("a", "<&>'\"\n\t");
    root.AddSubItem("first");
    YXMLItem& second = root.AddSubItem("second");
    second.SetText("some text");
    second.AddSubItem("inner").SetAttribute("x", "1");

    // Attributes come out sorted by name, although "b" was set first. The line break in the value
    // is written as &#10; because the reader drops a bare one there, while the tab can stay as it
    // is.
    EXPECT_EQ(ToText(root),
        "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n"
        "<settings a=\"&lt;&amp;&gt;&apos;&quot;&#10;\t\" b=\"\"><first/>\n"
        "<second>some text<inner x=\"1\"/></second>\n"
        "</settings>\n");
    EXPECT_EQ(ToBody(root, YXMLForm::Indented),
        "<settings a=\"&lt;&amp;&gt;&apos;&quot;&#10;\t\" b=\"\">\n"
        "\t<first/>\n"
        "\t<second>\n"
        "\t\tsome text\n"
        "\t\t<inner x=\"1\"/>\n"
        "\t</second>\n"
        "</settings>\n");
}

TEST(XMLDocuments, WrapsLongTextsAtBlanks)
{
    // Puts blanks at the given places, writes the text in the indented form, and gives the lengths
    // of the lines that begin with a tab, without counting that tab. The tags begin at the margin
    // and so are left out.
    const auto lines = [](std::string text, std::initializer_list<int> blanks) {
        for (const int blank : blanks) {
            text[blank] = ' ';
        }
        YXMLItem item("t");
        item.SetText(YString::CopyFromChars(text.c_str()));
        std::istringstream body(ToBody(item, YXMLForm::Indented));
        std::string line, lengths;
        while (std::getline(body, line)) {
            lengths += line[0] == '\t' ? std::to_string(line.size() - 1) + " " : "";
        }
        return lengths;
    };
    // A text of 60 characters stays on one line, so its blank at 30 is kept.
    EXPECT_EQ(lines(std::string(60, 'x'), {30}), "60 ");
    EXPECT_EQ(lines(std::string(61, 'x'), {60}), "60 ");
    // Without a blank there is no place to break, however long the line becomes.
    EXPECT_EQ(lines(std::string(150, 'x'), {}), "150 ");
    // The blank at a break is not written: 70 + 1 + 69 + 1 + 59 = 200. The first line runs past 60
    // until it meets a blank.
    EXPECT_EQ(lines(std::string(200, 'x'), {70, 140}), "70 69 59 ");
}

TEST(XMLDocuments, NeverBreaksACharacterApart)
{
    // Pairs at every place of the writer's blocks, and halves that nothing completes.
    for (int before = 0; before < 3; ++before) {
        YString text;
        // Zero to two leading letters shift the pairs, so that a block edge falls at different
        // places within them.
        for (int i = 0; i < before; ++i) {
            text.Append(u'x');
        }
        // 1500 pairs are 3000 UTF-16 units and 6000 bytes in UTF-8.
        for (int i = 0; i < 1500; ++i) {
            text.Append(YString(u"\U0001D11E"));
        }
        YXMLItem item("a"), back;
        item.SetAttribute("x", text);
        ASSERT_TRUE(Parse(ToText(item), back));
        EXPECT_EQ(back.GetAttribute("x"), text);
    }
    YXMLItem item("a");
    // The first half of a pair with nothing after it is left out of the value.
    item.SetAttribute("x", YString(u"cut\xD834"));
    EXPECT_EQ(ToBody(item), "<a x=\"cut\"/>\n");

    // Names come from files too.
    YXMLItem back;
    // The names hold the halves D834 and DD1E, spelled as three bytes each, which valid UTF-8 does
    // not allow. After one round of writing and reading they are U+FFFD. Leaving them out, as in a
    // value, would give the sub-item an empty name, which cannot be written.
    ASSERT_TRUE(Parse("<a\xED\xA0\xB4 x\xED\xA0\xB4='1'><\xED\xB4\x9E/></a\xED\xA0\xB4>", item));
    ASSERT_TRUE(Parse(ToText(item), back));
    EXPECT_EQ(ToBody(back), "<a\uFFFD x\uFFFD=\"1\"><\uFFFD/>\n</a\uFFFD>\n");
}

TEST(XMLDocuments, KeepsWhatCameBeforeAnElementWithoutName)
{
    YXMLItem root("a");
    root.AddSubItem("b").AddSubItem("");
    YMemoryStream stream;
    EXPECT_EQ(MessageOf([&] { WriteXMLDocument(root, stream, YXMLForm::Compact); }),
        "XML entity cannot have empty name.");
    // What was written before the failure must have reached the stream, not be lost in a buffer.
    stream.Seek(-6, YSeekOrigin::End);
    EXPECT_EQ(std::string(reinterpret_cast<const char*>(stream.GetCurrentData()), 6), "<a><b>");
    // The compressed data is unfinished at this moment, but a complaint about that must not
    // replace the real message.
    EXPECT_EQ(MessageOf([&] { WriteXMLCompressed(root, stream); }), "XML entity cannot have empty name.");
}

TEST(XMLDocuments, ReadsItsOwnMarkup)
{
    // Each pair is a document and what ParseToBody makes of it. Runs of blanks in a text shrink to
    // one, while values keep theirs and lose only line breaks. References are decoded once, so
    // "&AMP;lt;" becomes the text "&lt;" and not "<". Unknown or impossible ones stay as text, and
    // their "&" is escaped on output: 1114112 is one past the last Unicode character, 1114111.
    const std::pair<const char*, const char*> cases[] = {
        // Texts and values
        {"<a>\n  one\n\ttwo   three </a>", "<a>one two three</a>\n"},
        {"<a>x<b/>y</a>", "<a>x y<b/>\n</a>\n"},
        {"<a x=\" 1  2\n3 \" y=5 z='6'/>", "<a x=\" 1  23 \" y=\"5\" z=\"6\"/>\n"},
        {"<a x=\"1\"y=\"2\"X=\"3\"/>", "<a X=\"3\" x=\"1\" y=\"2\"/>\n"},
        {"<a>&AMP;lt; &nbsp; &lt;&#10;&</a>", "<a>&amp;lt; &amp;nbsp; &lt;&#10;&amp;</a>\n"},
        {"<a>&#233;&#xe9;&#xE9;&#0233;&#x1F3B5;&amp;#65;</a>",
            "<a>\u00E9\u00E9\u00E9\u00E9\U0001F3B5&amp;#65;</a>\n"},
        {"<a>&#0;&#xD800;&#1114112;&#;&#65&#-5;&#xg;</a>",
            "<a>&amp;#0;&amp;#xD800;&amp;#1114112;&amp;#;&amp;#65&amp;#-5;&amp;#xg;</a>\n"},
        // As other programs write it
        {"\xEF\xBB\xBF<?xml version='1.0' encoding='UTF-8' standalone='yes'?>\r\n<a x='\"1\" > 2'\r\n y='' "
         "/>\r\n",
            "<a x=\"&quot;1&quot; &gt; 2\" y=\"\"/>\n"},
        {"<?xml version='1.0' encoding='us-ascii'?>\n<a x=\"&#252;&#09;\"/>", "<a x=\"\u00FC\t\"/>\n"},
        // What is passed over
        {"<?xml version=\"1.0\"?><!DOCTYPE a><!-- <b> --><a><!- x --><></a>", "<a/>\n"},
        {"<a><![CDATA[ 1 &lt; 2 ]]><![OTHER[ 3 ]]></a>", "<a>1 &amp;lt; 2</a>\n"},
        {"<a></A><b/>", "<a/>\n"},
        {"<a/>trailing < \" bytes", "<a/>\n"},
        // The rest is missing
        {"<a><b x=\"1\"/><c><d>text", "<a><b x=\"1\"/>\n<c><d>text</d></c>\n</a>\n"},
        // Another encoding from the second line on
        {"<?xml encoding=\"windows-1252\"?>\n<a x=\"\xFC\"/>", "<a x=\"\xC3\xBC\"/>\n"},
        // Failures
        {"<a><b x></a>", "Invalid file contents. Invalid character found where attribute expected."},
        {"<a x=\"1\"", "Invalid file contents. Invalid character found where attribute expected."},
        {"<a \"x\">", "Invalid file contents. Special character found where attribute expected."},
        {"<a / b>", "Invalid file contents. Invalid element finishing sequence."},
        {"<?xml ? >x", "Text outside of any element."},
        {"<?xml ?x", "Invalid file contents. Invalid character found where attribute expected."},
        {"<a></a x>", "Invalid file contents. Invalid closing element syntax."},
        {"<a><b></a>", "Invalid file contents. Invalid closing element name."},
        {"</a>", "Invalid file contents. Invalid closing element name."},
        {"<a><", "Invalid file contents. No element name found."},
        {"<a x=\"1 2", "Invalid file contents. No ending delimiter found."},
        {"<a><!-- x", "Invalid file contents. No ending delimiter found."},
        {"text", "Text outside of any element."},
        {"<?xml version=\"1.0\"?>", "The XML does not contain any elements."},
        {"<?xml encoding=\"none\"?><a/>", "No codec found for encoding none."},
    };
    // X and x are two attributes, yet </A> closes <a>. Elements still open when the text ends are
    // closed silently, but an end inside a tag, value or comment is a failure. What follows the
    // root element is not read, so even broken markup there does no harm.
    for (const auto& [text, expected] : cases) {
        EXPECT_EQ(ParseToBody(text), expected) << text;
    }
}

TEST(XMLDocuments, ReplaceWhatTheItemHeldButNotItsPlace)
{
    YXMLItem root("root");
    YXMLItem& item = root.AddSubItem("old");
    item.SetAttribute("x", "1");
    item.SetText("text");
    item.AddSubItem("inner");
    root.AddSubItem("next");

    // Blank input is no failure, it gives just false. A declaration without an element, as in the
    // table above, does throw.
    EXPECT_FALSE(Parse(" \n ", item));
    // The name, attribute, text and sub-item from before are gone, but the item still stands ahead
    // of "next" in its parent.
    EXPECT_TRUE(Parse("<new/><second/>", item));
    EXPECT_EQ(ToBody(root), "<root><new/>\n<next/>\n</root>\n");
}

TEST(XMLDocuments, RefuseToNestWithoutEnd)
{
    // The elements stay open, which the reader accepts at the end of a text, so depth is the only
    // thing that can be refused.
    const auto nest = [](int levels) {
        std::string text;
        for (int i = 0; i < levels; ++i) {
            text += "<a>";
        }
        return text;
    };
    YXMLItem item;
    // 1000 levels are the most that is accepted. Copying and indented writing must cope with that
    // depth as well.
    ASSERT_TRUE(Parse(nest(1000), item));
    const YXMLItem copy(item);
    EXPECT_EQ(ToText(copy, YXMLForm::Indented), ToText(item, YXMLForm::Indented));

    EXPECT_EQ(ParseToBody(nest(1001)), "Invalid file contents. Elements are nested too deeply.");
    // Far beyond the limit the same message must come, rather than an exhausted stack.
    EXPECT_EQ(ParseToBody(nest(1000000)), "Invalid file contents. Elements are nested too deeply.");
}

TEST(XMLDocuments, RefuseWhatUnpacksBeyondTheLimits)
{
    std::string blankLine(1024, ' ');
    blankLine.back() = '\n';
    // Each case is too large in its own way: a million elements plus the root, 500,001 x 2 =
    // 1,000,002 attributes, or 65,536 x 1,024 = 67,108,864 bytes of blank lines plus the two outer
    // tags. Repeated pieces pack well, so a small chunk can unpack to this much.
    const struct {
        std::string piece;
        int count;
    } cases[] = {{"<b/>", 1'000'000}, {"<b x=1 y=2 />", 500'001}, {blankLine, 65'536}};
    for (const auto& [piece, count] : cases) {
        std::string text = "<a>";
        for (int i = 0; i < count; ++i) {
            text += piece;
        }
        text += "</a>";
        YMemoryStream chunk;
        YZLibStream packer;
        packer.Open(chunk, YZLibMode::Compress);
        packer.Write(text.data(), static_cast<int32_t>(text.size()));
        packer.Terminate();
        chunk.Seek(0, YSeekOrigin::Start);

        YXMLItem item, holder;
        EXPECT_EQ(MessageOf([&] { ReadXMLCompressed(item, chunk); }), "The XML document is too large.")
            << count;
        // The refusal must not leave a partly filled tree behind.
        EXPECT_TRUE(item.GetSubItems().IsEmpty());

        // The first read has moved the position, and the chunk is needed again from its start.
        chunk.Seek(0, YSeekOrigin::Start);
        holder.SetCompressedTextFromStream(chunk, false);
        EXPECT_EQ(MessageOf([&] { holder.GetCompressedXML(item, true); }), "The XML document is too large.")
            << "inside another document";
    }
}

TEST(XMLDocuments, StateGoesThroughTheChunkUnchanged)
{
    const YXMLItem settings = MakeSettings();
    YMemoryStream chunk;
    WriteXMLCompressed(settings, chunk);
    // The same two bytes that the best quality gives in the zlib stream's own tests.
    EXPECT_EQ(chunk.GetBuffer().GetBytes()[0], 0x78);
    EXPECT_EQ(chunk.GetBuffer().GetBytes()[1], 0xDA);

    YXMLItem loaded;
    chunk.Seek(0, YSeekOrigin::Start);
    ReadXMLCompressed(loaded, chunk);
    EXPECT_EQ(ToText(loaded), ToText(settings));

    // Hosts and people may hand in the same document uncompressed, with a mark before it.
    const std::string plain = "\xEF\xBB\xBF" + ToText(settings);
    YMemoryStream text;
    text.Attach(plain.data(), static_cast<int32_t>(plain.size()));
    YXMLItem fromText;
    // The same call takes packed and plain documents, so a caller need not know which one it
    // holds.
    ReadXMLCompressed(fromText, text);
    EXPECT_EQ(ToText(fromText), ToText(settings));
}

TEST(XMLDocuments, SurviveDamagedChunks)
{
    YMemoryStream chunk;
    WriteXMLCompressed(MakeSettings(), chunk);
    const std::string bytes(reinterpret_cast<const char*>(chunk.GetBuffer().GetBytes()), chunk.GetSize());

    bool isWhole = true;
    // Gives the root's name after a successful read and the message after a failed one, so an
    // empty result means that neither came. The assignment to isWhole is skipped when reading
    // throws.
    const auto load = [&isWhole](const std::string& damaged) {
        YMemoryStream source;
        source.Attach(damaged.data(), static_cast<int32_t>(damaged.size()));
        YXMLItem item;
        const std::string failure = MessageOf([&] { isWhole = ReadXMLCompressed(item, source); });
        return failure == "(nothing thrown)" ? ToStd(item.GetName()) : failure;
    };
    EXPECT_EQ(load(""), "");
    EXPECT_EQ(load(bytes.substr(0, 20)), "Text outside of any element.");

    // Anything may be wrong with the content, but it ends in a document or a message.
    for (size_t i = 0; i < bytes.size(); i += bytes.size() / 100) {
        std::string flipped = bytes;
        flipped[i] = static_cast<char>(flipped[i] ^ 0x55);
        EXPECT_NE(load(flipped), "") << i;
        // If the next load throws, the value from the round before would otherwise remain.
        isWhole = false;
        EXPECT_NE(load(bytes.substr(0, i + 1)), "") << i;
        // A cut inside the last ten bytes may still count as whole, because the document itself
        // can be complete by then.
        EXPECT_FALSE(isWhole && i < bytes.size() - 10) << i; // the end is a checksum
    }
}

TEST(XMLDocuments, ReplaceFilesWholeOrNotAtAll)
{
    const ScratchFolder folder;
    const auto content = [&] {
        std::ifstream file(folder.path / "a.xml", std::ios::binary);
        return std::string(std::istreambuf_iterator<char>(file), {});
    };
    const YXMLItem settings = MakeSettings();
    WriteXMLFile(settings, "C:/a.xml");
    // The second document is much shorter, so remains of the first would show behind it.
    WriteXMLFile(YXMLItem("short"), "C:/a.xml");
    EXPECT_EQ(content(), "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<short/>\n");

    YXMLItem nameless("a");
    // The empty name makes writing fail after the root's tag, when part of the document is already
    // out. Both writers must then leave "<short/>" in place.
    nameless.AddSubItem("");
    EXPECT_NE(MessageOf([&] { WriteXMLFile(nameless, "C:/a.xml"); }), "(nothing thrown)");
    EXPECT_NE(MessageOf([&] { WriteXMLCompressedFile(nameless, "C:/a.xml"); }), "(nothing thrown)");
    YXMLItem item;
    ReadXMLFile(item, "C:/a.xml");
    EXPECT_EQ(ToBody(item), "<short/>\n");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path), {}), 1)
        << "nothing is left behind";
    EXPECT_NE(MessageOf([&] { ReadXMLFile(item, "C:/missing.xml"); }), "(nothing thrown)");
}

TEST(XMLDocuments, PassThroughTheClipboard)
{
    CopyXMLToClipboard(0xC123, MakeSettings());
    YXMLItem item;
    // What was copied under one number is found under that number, and below not under the next
    // one.
    ReadXMLFromClipboard(0xC123, item);
    EXPECT_EQ(ToText(item), ToText(MakeSettings()));
    // Compares the first 29 characters, the length of the expected sentence, whatever may follow
    // it.
    EXPECT_EQ(MessageOf([&] { ReadXMLFromClipboard(0xC124, item); }).substr(0, 29),
        "No data present in clipboard.");
}
