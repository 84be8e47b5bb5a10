/*
 * Wires the change events of envelope and signal generator editors to the automation of host
 * parameters, and the parameters' update event back to the control that shows them. Connect is the
 * one place where both directions are tied; the ConnectEditor overloads choose which send function
 * answers which event. For the signal generator, each run of parameters is looked up by its part,
 * and a run that is not found is passed over.
 */
#include "editor/panels/SpecialEditors.h"

#include "adapter/SpecialParameters.h"
#include "gui/generators/YADSREditor.h"
#include "gui/generators/YSignalGeneratorEditor.h"

namespace {

constexpr auto kSendAll = &ParameterSpecialBase::SendAllAutomation;

template <auto send, auto refresh, typename Edit>
void Connect(ParameterSpecialBase& parameters, YEvent<Edit>& onEdit, YControl& editor)
{
    // Taking the old handler off first keeps a repeated call from leaving two, which would send an
    // edit twice. It also matters within one call: a run tied to several events passes here
    // several times with the same onUpdate.
    onEdit.Disconnect(&parameters);
    onEdit.template AddHandler<send>(&parameters);
    parameters.onUpdate.Disconnect(&editor);
    parameters.onUpdate.AddHandler<refresh>(&editor);
}

void Repaint(YControl* control, YOnNotifyParams&) { control->Repaint(); }

template <int32_t count> void SendFirst(ParameterSpecialBase* parameters, YOnNotifyParams&)
{
    for (int32_t index = 0; index < count; ++index) {
        parameters->SendAutomation(index);
    }
}

// An editor may have more items than hosts know.
template <int32_t first, int32_t stride>
void SendItem(ParameterSpecialBase* parameters, YOnItemParams<int>& edit)
{
    // In the harmonics run, levels (first 10) and phases (first 11) alternate: with stride 2, item
    // 3 gives 16 and 17.
    if (const int32_t index = first + stride * edit.item; index < parameters->count) {
        parameters->SendAutomation(index);
    }
}

void SendStepType(ParameterSpecialBase* parameters, YOnItemParams<int>& edit)
{
    if (edit.item < parameters->count) {
        parameters->SendAutomationValueWithChange(edit.item, parameters->GetParameter(edit.item));
    }
}

} // namespace

void ConnectEditor(ParameterSpecialBase& parameters, YADSREditor& editor)
{
    Connect<kSendAll, &YControl::Actualise>(parameters, editor.OnChange, editor);
}

void ConnectEditor(ParameterSpecialBase& parameters, YEnvelopeGraph& graph, YControl& shownIn)
{
    // The graph reports the edits, but the control around it is what gets repainted.
    Connect<kSendAll, Repaint>(parameters, graph.OnChange, shownIn);
}

void ConnectEditor(YAudioPlugin& plugin, YSignalGeneratorEditor& editor)
{
    using enum YSignalGeneratorPart;
    constexpr int32_t kHarmonicsSettings = 10; // before the levels and phases

    const auto tie = [&]<auto send>(YSignalGeneratorPart part, auto& onEdit)
    {
        if (ParameterSpecialBase* const parameters =
                FindSpecialParameters(plugin, editor.GetGenerator(), part)) {
            Connect<send, &YControl::Actualise>(*parameters, onEdit, editor);
        }
    };
    tie.operator()<kSendAll>(Layers, editor.OnMainSettingsChange);
    tie.operator()<SendItem<0, 1>>(StepValues, editor.OnStepSequenceChange);
    tie.operator()<SendStepType>(StepTypes, editor.OnStepTypesChange);
    tie.operator()<SendFirst<1>>(Transformations, editor.OnPhaseChange);
    tie.operator()<kSendAll>(Transformations, editor.OnOperationsChange);
    tie.operator()<SendItem<0, 2>>(ShapeHarmonics, editor.OnHarmonicAmplitudeChange);
    tie.operator()<SendItem<1, 2>>(ShapeHarmonics, editor.OnHarmonicPhaseChange);
    tie.operator()<SendFirst<kHarmonicsSettings>>(Harmonics, editor.OnHarmonicsGeneratorChange);
    tie.operator()<SendItem<kHarmonicsSettings, 2>>(Harmonics, editor.OnMagnitudesItemChange);
    tie.operator()<SendItem<kHarmonicsSettings + 1, 2>>(Harmonics, editor.OnPhasesItemChange);
    // Replacing the steps as a whole changes values and types, so both runs are sent in full.
    for (const YSignalGeneratorPart part : {StepValues, StepTypes}) {
        tie.operator()<kSendAll>(part, editor.OnStepsReplaced);
    }
    for (const YSignalGeneratorPart part :
        {Layers, StepValues, StepTypes, Transformations, ShapeHarmonics, Harmonics}) {
        tie.operator()<kSendAll>(part, editor.OnSignalReplaced);
    }
}
