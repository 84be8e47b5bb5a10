/*
 * Connects the change event of a control to the host parameter behind its setting, so that each
 * change sends that parameter's automation.
 */
#include "editor/targets/HostAutomation.h"

#include "adapter/ParameterBase.h"
#include "gui/window/YControl.h"
#include "plugin/parameters/YParameterDescriptor.h"

void TieControlToAutomation(YControl& control, const YParameterDescriptor& setting)
{
    if (setting.customParameter) {
        control.OnChange.AddHandler<&ParameterBaseCustom::SendAllAutomation>(setting.customParameter);
    }
}
