/*
 * Sets up holders for other controls, passive and outside the Tab order; a container is also a
 * help unit.
 */
#include "gui/widgets/YPanel.h"

YPanel::YPanel(YControl* parent, const YString& name, YBackground background)
    : YControl(parent, name)
{
    tabStop = false;
    passive = true;
    SetPanelBackground(background == YBackground::Panel);
}

YContainer::YContainer(YControl* parent, const YString& name)
    : YPanel(parent, name, YBackground::None)
{
    helpUnit = true;
}
