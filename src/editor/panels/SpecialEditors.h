#pragma once

class ParameterSpecialBase;
class YADSREditor;
class YAudioPlugin;
class YControl;
class YEnvelopeGraph;
class YSignalGeneratorEditor;

// These tie the host parameters of an object (FindSpecialParameters) to an editor of it: edits reach the
// host, and the host's changes show in the editor. Either side may go first; a second call changes nothing.

void ConnectEditor(ParameterSpecialBase& parameters, YADSREditor& editor);
void ConnectEditor(ParameterSpecialBase& parameters, YEnvelopeGraph& graph, YControl& shownIn);
void ConnectEditor(YAudioPlugin& plugin, YSignalGeneratorEditor& editor); // all runs that its generator has
