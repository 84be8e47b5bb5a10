#include "io/xml/YMLParser.h"

#include "tests/TextPrinting.h"

#include "io/xml/YXMLItem.h"

// Notes what a markup text consists of; stops at an element called "stop".
class MarkupRecorder : public YMLParser {
public:
    std::string events;

private:
    bool OnElement(const YString& name, YAttributeList& attributes, bool closing) override
    {
        events += (closing ? "</" : "<") + ToStd(name);
        for (const YAttribute* attribute : attributes) {
            events += " " + ToStd(attribute->name) + "=" + ToStd(attribute->value);
        }
        events += ">";
        return ToStd(name) == "stop";
    }
    bool OnText(YString text) override
    {
        events += "[" + ToStd(text) + "]";
        return false;
    }
};

TEST(YMLParser, ReadsRichTextInMemory)
{
    const std::tuple<const char*, const char*, bool> cases[] = {
        {"one  two", "[one two]", false},
        {" <p>one\n <b>two</b>, three<br/>&lt;", "[ ]<p>[one ]<b>[two]</b>[, three]<br></br>[<]", true},
        {"<img file=a.png w=\"1 2\"/>", "<img file=a.png w=1 2></img file=a.png w=1 2>", true},
        {"<a><stop><b>", "<a><stop>", true},
        {"", "", false},
    };
    for (const auto& [text, events, found] : cases) {
        MarkupRecorder recorder;
        YMLParserState state(text);
        EXPECT_EQ(recorder.Parse(state), found) << text;
        EXPECT_EQ(recorder.events, events);
    }
}
