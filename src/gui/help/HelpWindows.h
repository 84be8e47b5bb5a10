#pragma once

#include "core/text/YString.h"

class YContentRef;
class YControl;
enum class YMissingHelp;

// What F1 and the help button of a caption show. All windows here are modal.

// Shows the help of a control, and then its manual if the user asks for that. The opener is the window that
// has the keys, and gets them back.
void ShowControlHelp(YMissingHelp missing, YControl& control, YControl& opener);

struct YControlHelp {
    YControl& owner; // the control itself, or the one that it is a part of
    YString markup; // empty when there is no help; else it needs DefineHelpTags before it
};
YControlHelp ComposeControlHelp(YControl& control);

// The help texts of its caption's buttons and of the controls that it shows.
YString CollectSubControlHelp(const YControl& control);

// Without a caption they have a standard one. The second answers whether it was left by "View in web
// browser".
void ShowHelpWindow(YContentRef content, YControl* owner, const YString& caption = {});
bool ShowHelpWindowWithDocumentation(YContentRef content, YControl* owner, const YString& caption = {});
