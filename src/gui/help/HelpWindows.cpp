/*
 * Gathers what a control tells about itself into one record, turns that into markup and shows it
 * in a modal window. ComposeControlHelp joins two halves, the meaning of the control and its
 * usage, and an empty string stands for a missing half all the way up. ShowControlHelp decides
 * what an empty result leads to: a look at the parent, an apology or nothing. The documentation
 * opens only after the help window has closed, if its browser button was the way out.
 */
#include "gui/help/HelpWindows.h"

#include "core/text/Translation.h"
#include "gui/dialogs/YViewerWindow.h"
#include "gui/help/Documentation.h"
#include "gui/help/HelpMarkup.h"
#include "gui/layout/YLayout.h"
#include "gui/widgets/YButton.h"
#include "gui/window/ContentLoading.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YWindows.h"
#include "io/xml/YXMLItem.h"

namespace {

constexpr const char* kHint =
    "Move mouse cursor on a control and press F1 to get detailed info about it. If the F1 key is captured by "
    "another application, try using Ctrl+F1, Shift+F1 or another combination.";

constexpr const char* kBrowserButtonHelp =
    "<name>View in web browser button</name> generates the documentation as HTML and opens it in your web "
    "browser. There you control the layout and the font sizes as you are used to, and you can read the "
    "documentation offline, without having the software open, for instance on a mobile device.";

// A small empty line sets the text apart, and ends whatever alignment came before it.
YString ToEntry(const YString& help) { return help.IsEmpty() ? YString() : "<justify><s/></justify>" + help; }

YString ToHeading(const char* title)
{
    return "<center fillalpha=12 singleline=1><l2>" + TranslateText(title) + "</l2></center>";
}

YString ComposeMeaning(const YXMLItem& record, const YControl& owner)
{
    YString markup = ToEntry(record.GetAttribute("info"));
    if (const YString listed = CollectSubControlHelp(owner); !listed.IsEmpty()) {
        markup.Append(listed + "<p/><p><i><cgreen>" + TranslateText(kHint) + "</cgreen></i></p>");
    }
    return markup;
}

// Puts the description before the items and leaves out the heading when both are missing, so that
// ComposeControlHelp can test the result for being empty.
YString ComposeUsage(const YXMLItem& record)
{
    YString usage = record.GetAttribute("control");
    for (YXMLItemIterator items(record, "controlitem"); const YXMLItem* item = items.Next();) {
        usage.Append("<li>" + item->GetText() + "</li>");
    }
    return usage.IsEmpty()
        ? usage
        : ToHeading("General control usage") + "<tr><td><justify></justify>" + usage + "</td></tr>";
}

// Of broken markup it has what came before the fault.
YContentRef CreateHelpContent(const YString& markup)
{
    YContentRef content = YContentRef::Create();
    // The definitions must precede the markup that uses their tags; callers pass the markup
    // without them.
    RunGuarded("CreateHelpContent", [&] { SetDORU(content.MakeWritable(), DefineHelpTags() + markup); });
    return content;
}

class YHelpWindow : public YViewerWindow {
public:
    YHelpWindow(YControl* ownerControl, YContentRef content, const YString& title)
        : YViewerWindow(ownerControl, "help", std::move(content), title)
    {
        minClientSize.x = 400;
        autoSaveState = false;
    }

    void AddBrowserButton()
    {
        auto& button = buttonRow.layout->Add<YButton>("Generate", TranslateText("View in web browser"));
        button.modalValue = YModalValue::Yes;
        button.SetHelp(TranslateText(kBrowserButtonHelp));
        // PlaceControl takes the button out of the row and appends it again, behind the one just
        // added.
        buttonRow.layout->PlaceControl(*buttonRow.ok); // it stays the last
    }

    YModalValue Run()
    {
        const YCursorOverride usualCursors(std::nullopt);
        return ShowModal(GetOwner());
    }
};

} // namespace

void ShowControlHelp(YMissingHelp missing, YControl& control, YControl& opener)
{
    const YControlHelp help = ComposeControlHelp(control);
    // Other code runs while the modal window is open, and the owner may be destroyed by then, so
    // the watch is set up before it and tested after it.
    const YControlWatch owner(&help.owner);
    // Climbs one parent per call and ends at a window at the latest, whose empty help then shows
    // nothing.
    if (help.markup.IsEmpty() && missing == YMissingHelp::StaySilent && !help.owner.IsWindow()) {
        ShowControlHelp(missing, *help.owner.parent, opener); // what is around it may explain it
    } else if (!help.markup.IsEmpty()) {
        if (ShowHelpWindowWithDocumentation(CreateHelpContent(help.markup), &opener) && owner) {
            OpenDocumentation(*owner);
        }
    } else if (missing == YMissingHelp::SaySo) {
        ShowHelpWindow(
            YContentData::CreateWithText(TranslateText("Sorry, no help is defined for this control.")),
            &opener);
    }
}

YControlHelp ComposeControlHelp(YControl& control)
{
    YXMLItem record;
    YControl* owner = &control;
    // Every control on the way up writes into the same record; the loop stops before the one that
    // speaks for them, which is collected last and becomes the owner.
    for (; owner->useParentHelp && !owner->IsWindow(); owner = owner->parent) {
        owner->CollectHelp(record);
    }
    owner->CollectHelp(record);

    const YString meaning = ComposeMeaning(record, *owner);
    const YString usage = ComposeUsage(record);
    // With one half missing the sum is just the other, so the meaning then stands without its
    // heading; the usage brings its own.
    if (meaning.IsEmpty() || usage.IsEmpty()) {
        return {*owner, meaning + usage};
    }
    return {*owner, ToHeading("Control meaning") + meaning + "<p/>" + usage};
}

YString CollectSubControlHelp(const YControl& control)
{
    YString listed;
    if (!control.helpEnabled) {
        return listed;
    }
    for (const YCaptionButton* button : control.captionButtons) {
        if (button->visible) {
            listed.Append(ToEntry(button->help));
        }
    }
    for (YControl* child : control.children) {
        if (!child->visible || !child->documented) {
            continue;
        }
        // Such a child is replaced by its parts: its own info is not listed, only what the
        // recursion finds in it.
        if (child->helpUnit) {
            listed.Append(CollectSubControlHelp(*child));
        } else {
            YXMLItem record;
            child->CollectHelp(record);
            listed.Append(ToEntry(record.GetAttribute("info")));
        }
    }
    return listed;
}

void ShowHelpWindow(YContentRef content, YControl* owner, const YString& caption)
{
    YHelpWindow(owner, std::move(content), caption).Run();
}

bool ShowHelpWindowWithDocumentation(YContentRef content, YControl* owner, const YString& caption)
{
    YHelpWindow window(owner, std::move(content), caption);
    window.AddBrowserButton();
    return window.Run() == YModalValue::Yes;
}
