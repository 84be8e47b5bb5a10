/*
 * Finds faults in help texts and controls that lack an explanation. The overloads lead into each
 * other: a control collects its record, the record hands over its texts, and each text goes
 * through YTagChecker and then through YDORU. Both report by throwing a YException, which the
 * innermost overload turns into a line of text, so one faulty text does not stop the search
 * through the rest.
 */
#include "tests/gui/HelpCheck.h"

#include "core/YException.h"
#include "core/text/YCharBuffer.h"
#include "gui/help/HelpMarkup.h"
#include "gui/richtext/YDORU.h"
#include "gui/widgets/YControlValue.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YControl.h"
#include "io/xml/YMLParser.h"
#include "io/xml/YXMLItem.h"

namespace {

class YTagChecker final : public YMLParser {
public:
    void Check(const YString& markup)
    {
        YMLParserState state(markup);
        Parse(state);
        // Tags still on the stack after the whole text has been read were never closed; the
        // innermost is named.
        if (!open.empty()) {
            throw YException("<" + open.back() + "> is left open.");
        }
    }

private:
    bool OnElement(const YString& name, YAttributeList&, bool closing) override
    {
        constexpr const char* kNeedNoEnd[] = {"p", "img", "hline", "rectangle", "indicator"};
        const YString tag = LowerCase(name);
        if (!IsHelpMarkupTag(tag)) {
            throw YException("<" + tag + "> is unknown.");
        }
        // These tags never reach the stack, so both their opening and their closing form pass at
        // any place.
        if (std::ranges::any_of(kNeedNoEnd, [&](const char* each) { return tag == each; })) {
            return false;
        }
        if (!closing) {
            open.push_back(tag);
        } else if (!open.empty() && open.back() == tag) {
            open.pop_back();
        } else {
            throw YException("</" + tag + "> comes out of turn.");
        }
        return false;
    }

    bool OnText(YString) override { return false; }

    std::vector<YString> open;
};

} // namespace

std::string FindHelpFaults(YControl& control)
{
    YXMLItem record;
    control.CollectHelp(record);
    std::string faults = FindHelpFaults(record);
    // Caption buttons carry their own help and are not among the children, so they need a loop of
    // their own.
    for (const YCaptionButton* button : control.captionButtons) {
        faults += FindHelpFaults(button->help);
    }
    for (YControl* child : control.children) {
        faults += FindHelpFaults(*child);
    }
    return faults;
}

std::string FindUnexplainedControls(YControl& control)
{
    std::string found;
    YXMLItem record;
    control.CollectHelp(record);
    // Controls that use the help of their parent are exempt, and so are those that hold no value.
    if (dynamic_cast<YControlValue*>(&control) && !control.useParentHelp
        && record.GetAttribute("info").IsEmpty()) {
        found = (control.GetName() + "\n").ToUTF8().GetChars();
    }
    for (YControl* child : control.children) {
        found += FindUnexplainedControls(*child);
    }
    return found;
}

std::string FindHelpFaults(const YXMLItem& record)
{
    std::string faults;
    for (const YAttribute* attribute : record.GetAttributes()) {
        faults += FindHelpFaults(attribute->value);
    }
    for (const YXMLItem* item : record.GetSubItems()) {
        faults += FindHelpFaults(item->GetText());
    }
    return faults;
}

std::string FindHelpFaults(const YString& markup)
{
    try {
        // A new checker for each text, so that no open tags are carried over from the one before.
        YTagChecker().Check(markup);
        // The definitions go in front so that the help tags mean something to YDORU.
        YDORU().SetText(DefineHelpTags() + markup);
        return {};
    } catch (const YException& failure) {
        return (failure.GetMessage() + " In: " + markup + "\n").ToUTF8().GetChars();
    }
}
