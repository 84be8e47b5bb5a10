#include "editor/panels/SpecialEditors.h"

#include "adapter/SpecialParameters.h"
#include "gui/generators/YADSREditor.h"

namespace {

template <auto refresh>
void Connect(ParameterSpecialBase& parameters, YEvent<YOnNotifyParams>& onEdit, YControl& editor)
{
    onEdit.Disconnect(&parameters);
    onEdit.AddHandler<&ParameterSpecialBase::SendAllAutomation>(&parameters);
    parameters.onUpdate.Disconnect(&editor);
    parameters.onUpdate.AddHandler<refresh>(&editor);
}

void Repaint(YControl* control, YOnNotifyParams&) { control->Repaint(); }

} // namespace

void ConnectEditor(ParameterSpecialBase& parameters, YADSREditor& editor)
{
    Connect<&YControl::Actualise>(parameters, editor.OnChange, editor);
}

void ConnectEditor(ParameterSpecialBase& parameters, YEnvelopeGraph& graph, YControl& shownIn)
{
    Connect<Repaint>(parameters, graph.OnChange, shownIn);
}
