/*
 * Holds a control's help text, passes a request for help up to the window, and drops the help
 * button from a caption when there is nothing to show.
 */
#include "gui/help/HelpWindows.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YControl.h"
#include "io/xml/YXMLItem.h"

void YControl::SetHelp(const YString& text)
{
    const YWindowLock lock(*this);
    help = text;
}

void YControl::CollectHelp(YXMLItem& item)
{
    if (!help.IsEmpty()) {
        item.SetAttribute("info", help);
    }
}

bool YControl::HasBuiltInHelp() const { return false; }

void YControl::ShowHelp(YMissingHelp missing, YControl& control)
{
    if (IsWindow()) {
        ShowControlHelp(missing, control, *this);
    } else {
        root->ShowHelp(missing, control);
    }
}

void YControl::UpdateHelpButton()
{
    const auto buttonHasHelp = [](const YCaptionButton* button) {
        return button->visible && !button->help.IsEmpty();
    };
    const auto childHasHelp = [](const YControl* child) {
        return child->visible && (child->helpUnit || !child->help.IsEmpty());
    };

    // The control's own help is enough to keep the button.
    if (!help.IsEmpty() || HasBuiltInHelp()) {
        return;
    }
    // A help unit does not look at its parts: without help of its own it loses the button. For its
    // parent, though, it counts as a child with help, even if its text is empty.
    if (helpUnit
        || (std::ranges::none_of(captionButtons, buttonHasHelp)
            && std::ranges::none_of(children, childHasHelp))) {
        captionFlags.help = false;
    }
}
