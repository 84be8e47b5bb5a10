#pragma once

class YControl;
class YLayout;

// Whether their parent is laid out and repainted after controls were shown and hidden.
enum class YRelayout : bool { No, Yes };

// Of the controls that a layout places, shows one, or none, and hides all others in one step.
void SwitchVisibleControl(const YLayout& layout, YControl* shown, YRelayout relayout = YRelayout::Yes);
