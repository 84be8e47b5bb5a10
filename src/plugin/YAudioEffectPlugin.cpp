/*
 * Unpacks numbered calls and their arguments into the virtual methods of an effect; opcodes
 * without a case here go on to YPlugin.
 */
#include "plugin/YAudioEffectPlugin.h"

int64_t YAudioEffectPlugin::Dispatch(uint64_t opcode, YPluginCallArgs& arguments)
{
    switch (opcode) {
    case YPluginOpcode::InitProcessing: {
        const int32_t result = InitProcessing(arguments.Get<int32_t>(0), *arguments.Get<const double*>(1));
        // The parameters follow the new channel count and rate, and are committed after that as
        // the start values of a block.
        OnParametersChanged();
        CommitBlockStartValues();
        return result;
    }
    case YPluginOpcode::Process:
        Process(arguments.Get<const YPluginTimeInfo*>(0), arguments.Get<const float* const*>(1),
            arguments.Get<float* const*>(2), arguments.Get<int32_t>(3));
        return 0;
    case YPluginOpcode::Unused102:
    case YPluginOpcode::Unused104: return 0;
    case YPluginOpcode::GetLatency: return GetLatency();
    case YPluginOpcode::GetTailSize: return GetTailSize();
    // The caller's arguments are not read; the effect gets three zeros.
    case YPluginOpcode::ProcessUpdate: ProcessUpdate(0, 0, 0); return 0;
    case YPluginOpcode::InitProcessingGUI: InitProcessingGUI(); return 0;
    default: return YPlugin::Dispatch(opcode, arguments);
    }
}
