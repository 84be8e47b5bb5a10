#pragma once

#include "gui/widgets/YControlValue.h"
#include "io/YEditorMode.h"

#include <vector>

YContentRef MakeLabel(const YString& text); // translated; buttons take it too

// A value control of the kind that the user prefers, with its label. Together they take two cells of a grid.
YControlValue& CreateValueControl(
    YLayout& form, YEditorMode kind, YContentRef label, const YString& name, YValueHolder value);

// The same, but with a tracker in place of a knob.
YControlValue& CreateTrackerWithLabel(
    YLayout& form, YEditorMode kind, YContentRef label, const YString& name, YValueHolder value);

// The sliders of a form have value boxes of one width, so that their grooves end in a line.
void ShareValueWidth(const std::vector<YControlValue*>& controls);
