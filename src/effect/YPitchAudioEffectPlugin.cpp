/*
 * Runs the audio side and the host side of a pitch effect that plays one sound on many keys at
 * once. Changes of parameters, keys and pitch bend pass through OnParametersChanged, which sets up
 * the mode and hands keys and tuning to the shared voices. Process then checks the input and lets
 * the granular or the spectral engine play those voices, while modeFade covers a change of mode.
 * InitProcessing has to come first, because OnParametersChanged does nothing without a sample
 * rate. Nested calls take the same lock again, so it must admit a thread that already holds it.
 */
#include "effect/YPitchAudioEffectPlugin.h"

#include "core/text/NumberText.h"
#include "dsp/VectorRoutines.h"
#include "dsp/spectra/RateMultiple.h"
#include "effect/YDryWet.h"
#include "io/xml/YStoreContext.h"
#include "values/ValueText.h"

#include <cmath>

using enum PitchParameter::Index;

// The first two modes are granular. These are the others.
static constexpr int32_t kFirstSpectralMode = 2;
// The mode less kFirstSpectralMode picks the row: mode 5 takes row 3, {1024, 4, true}. The order
// here therefore has to match that of the Mode parameter.
static constexpr YSpectralEngine::Quality kSpectralModes[] = {
    {1024, 4, false}, // vocoder, low latency
    {2048, 4, false}, // vocoder
    {2048, 8, false}, // vocoder, high quality
    {1024, 4, true}, // harmonizer, low latency
    {2048, 8, true}, // harmonizer
};

static constexpr double kLongestTail = 1 << 30; // leaves room for what others add

// The spectral engine takes a reference to the voices, which are declared ahead of it and so exist
// by then. Keep that order of members.
YPitchAudioEffectPlugin::YPitchAudioEffectPlugin()
    : automationAdapter(*this)
    , midiProcessor(*this)
    , spectralEngine(voices)
{
    DescribePitchParameters(descriptors);
    for (const int32_t index : {KeepPhase, Sharpness, Tune, KeepFormants, FormantShift}) {
        descriptors[index].flags.Set(YParameterDescriptor::Enabled, false);
    }
    // Keys that are on from the start must not look like changes by the user when ApplyKeyChanges
    // compares them.
    RememberKeys();

    harmonyGroup.kind = YSpecialParameter::Kind::Adapter;
    harmonyGroup.name = "Harmony";
    harmonyGroup.adapter = &automationAdapter;

    // The info only points to members of this object, so they have to stay in place as long as it
    // is in use.
    info.descriptors = descriptors;
    info.descriptorCount = PitchParameter::Count;
    info.specialParameters = &harmonyGroup;
    info.specialParameterCount = 1;
    info.midiProcessor = &midiProcessor;
    info.flags.Set(YPluginInfo::PanelWithoutScrolling);
}

// ---- Parameters

void YPitchAudioEffectPlugin::OnParametersChanged()
{
    bool hasNewMode;
    {
        const YLockGuard guard(lock);
        // Written this way round, the test also turns away a rate that is not a number.
        if (!(sampleRate > 0)) {
            return;
        }
        hasNewMode = SetUpMode();
        voices.Update(harmony.GetKeys(), GetTuning(), channelCount, adsrEnabled);
        double tail = kShortestTail * GetRateMultiple(sampleRate);
        if (currentMode < kFirstSpectralMode) {
            granularEngine.SetUp(static_cast<YGranularEngine::Algorithm>(currentMode),
                descriptors[GrainSize].GetFloat(), voices);
            // The upper limit keeps the cast to int32_t below in range, and the lower one keeps
            // short grains from reporting less than the shortest tail.
            tail = std::clamp(granularEngine.GetTail(voices), tail, kLongestTail);
        }
        tailSize = static_cast<int32_t>(tail);
    }
    // The guard above is gone by now, so this function does not hold its own lock while it
    // notifies.
    if (hasNewMode) {
        NotifyParametersChanged(); // of which can be used
    }
}

// Returns false and touches nothing while the mode stays the same. After InitProcessing
// currentMode is -1, so whatever mode is chosen counts as new and gets its engine set up.
bool YPitchAudioEffectPlugin::SetUpMode()
{
    const int32_t mode = descriptors[Mode].asEnum.value;
    if (mode == currentMode) {
        return false;
    }
    const bool wasSpectral = currentMode >= kFirstSpectralMode;
    const bool isSpectral = mode >= kFirstSpectralMode;
    // The table is read only once both modes are known to be spectral; a granular mode would give
    // a negative index. If the engine can play on with its frames, no fade is needed.
    const bool playsOn = wasSpectral && isSpectral
        && !spectralEngine.IsFrameSizeNew(kSpectralModes[mode - kFirstSpectralMode]);
    // Has to happen before currentMode changes and before the engines are set up, because PlayMode
    // still has to play the old mode here. With currentMode at -1 there is nothing to fade from.
    if (currentMode >= 0 && channelCount > 0 && !playsOn) {
        FadeModeOut();
    }
    currentMode = mode;
    voices.ForgetReleasedKeys();
    voices.ForgetWaitingKeys();
    const bool tracksPitch = isSpectral && kSpectralModes[mode - kFirstSpectralMode].tracksPitch;
    // An engine that did not play still holds the sound of long ago.
    if (!isSpectral) {
        granularEngine.ForgetSound();
    } else {
        spectralEngine.SetUp(kSpectralModes[mode - kFirstSpectralMode]);
        if (!wasSpectral) {
            spectralEngine.ForgetSound();
        }
    }
    latency = isSpectral ? spectralEngine.GetLatency() : 0;

    const auto enable = [&](std::initializer_list<int32_t> indices, bool on) {
        for (const int32_t index : indices) {
            descriptors[index].flags.Set(YParameterDescriptor::Enabled, on);
        }
    };
    enable({GrainSize, Strumming}, !isSpectral);
    enable({KeepPhase, Sharpness, KeepFormants, FormantShift}, isSpectral);
    enable({Tune}, tracksPitch);
    return true;
}

void YPitchAudioEffectPlugin::FadeModeOut()
{
    // Read before PlayMode, which overwrites blockStartValue with the value at the end of its
    // block.
    const YDryWet gains(descriptors[DryWet].asFloat.blockStartValue);
    float* const* const rest = modeFade.GetRest();
    // The rest is input and output at once. A glide share of 1 takes the dry/wet value all the way
    // to its target.
    PlayMode(rest, rest, modeFade.GetLength(), 1);
    modeFade.Start(currentMode < kFirstSpectralMode ? gains.dry : 0);
}

// Grains sound once they are recorded.
bool YPitchAudioEffectPlugin::KnowsLatency() const { return currentMode >= kFirstSpectralMode; }

YHarmonyVoices::Tuning YPitchAudioEffectPlugin::GetTuning() const
{
    // All pitch sources add up in semitones: 3 semitones, a bend of -0.5, 1 octave and 20 cents
    // make 3 - 0.5 + 12 + 0.2 = 14.7. Strumming goes from seconds to samples, so 0.25 at 48 kHz
    // becomes 12000.
    return {
        .pitch = descriptors[Semitones].GetInteger() + pitchBend + 12 * descriptors[Octaves].GetInteger()
            + 0.01 * descriptors[Cents].GetFloat() + descriptors[Pitch].GetFloat(),
        .width = descriptors[Width].GetFloat(),
        .strumming = static_cast<int32_t>(sampleRate * descriptors[Strumming].GetFloat()),
    };
}

// ---- Settings

bool YPitchAudioEffectPlugin::SaveSettings(YXMLItem& item)
{
    YPlugin::SaveSettings(item);
    StoreHarmony({YStoreMode::Store, item});
    return false;
}

bool YPitchAudioEffectPlugin::LoadSettings(YXMLItem& item)
{
    StoreHarmony({YStoreMode::Load, item});
    // Makes the loaded keys the known state, or the next ApplyKeyChanges would send them to the
    // host as if the user had just set them.
    RememberKeys();
    ResetEnvelopes();
    return YPlugin::LoadSettings(item);
}

void YPitchAudioEffectPlugin::StoreHarmony(const YStoreContext& context)
{
    harmony.Store(context);

    const YLockGuard guard(lock);
    YADSR& adsr = voices.adsr;
    if (context.IsStoring()) {
        context.item->SetIntAttribute("ADSREnabled", adsrEnabled);
        adsr.Store({context.mode, context.item->GetOrAddSubItem("ADSR")});
        return;
    }
    adsrEnabled = StringToInteger(context.GetAttribute("ADSREnabled")) != 0;
    if (YXMLItem* const stored = context.item->FindSubItem("ADSR")) {
        adsr.Store({context.mode, *stored});
    } else {
        // Settings without an envelope bring back the default one. Sample rate and lock belong to
        // the running plugin, not to the settings, and are carried over before the assignment
        // replaces everything.
        YADSR defaults;
        defaults.sampleRate = adsr.sampleRate;
        defaults.lock = adsr.lock;
        defaults.Update();
        adsr = defaults;
    }
}

// ---- Processing

int32_t YPitchAudioEffectPlugin::InitProcessing(int32_t newChannelCount, double newSampleRate)
{
    const YLockGuard guard(lock);
    channelCount = std::clamp(newChannelCount, 0, YHarmonyVoices::kChannels);
    sampleRate = newSampleRate;
    granularEngine.InitProcessing(channelCount, sampleRate);
    spectralEngine.InitProcessing(channelCount, sampleRate);
    voices.adsr.lock = lock;
    voices.adsr.sampleRate = sampleRate;
    voices.adsr.Update();
    ResetEnvelopes();
    // Forces the next OnParametersChanged through SetUpMode, even if the Mode parameter is the
    // same as before.
    currentMode = -1;
    modeFade.Reset(channelCount, sampleRate);
    return 0;
}

void YPitchAudioEffectPlugin::Process(
    const YPluginTimeInfo* time, const float* const* inputs, float* const* outputs, int32_t count)
{
    const YLockGuard guard(lock);
    // Comes before the early return, so that an empty block also ends the time in which a key
    // counts as new.
    newKeys.reset();
    if (count <= 0 || channelCount == 0) { // the user may have switched all channels off
        return;
    }
    TakeInputs(inputs, count);
    modeFade.FadeIn(checkedInputs, count);
    PlayMode(checkedInputs, outputs, count, time ? time->glideShare : 1);
    modeFade.FadeOut(outputs, count);
}

void YPitchAudioEffectPlugin::PlayMode(
    const float* const* inputs, float* const* outputs, int32_t count, double glideShare)
{
    YSharedValue<double>& blockStartValue = descriptors[DryWet].asFloat.blockStartValue;
    // The glide goes on from where the last block ended: from 0 towards 1 with a share of 0.25,
    // this block ends at 0.25 and the next one at 0.4375.
    const double dryWetStart = blockStartValue;
    const double dryWet = std::lerp(dryWetStart, descriptors[DryWet].GetFloat(), glideShare);
    blockStartValue = dryWet;

    if (currentMode < kFirstSpectralMode) {
        granularEngine.Process(voices, dryWetStart, dryWet, inputs, outputs, count);
        return;
    }
    spectralEngine.settings = {
        .dryWet = dryWetStart,
        .keepFormants = descriptors[KeepFormants].GetFloat(),
        .formantShift = descriptors[FormantShift].GetFloat(),
        .tune = descriptors[Tune].GetFloat(),
        .sharpness = descriptors[Sharpness].GetFloat(),
        .keepPhase = descriptors[KeepPhase].GetFloat(),
    };
    // Middle and sides are used only for two channels with a width of practically zero.
    const bool asMidSide = channelCount == 2 && std::abs(descriptors[Width].GetFloat()) < 1e-50;
    spectralEngine.Process(inputs, outputs, count, asMidSide);
}

// A single damaged sample would stay in the phases of the voices for good.
void YPitchAudioEffectPlugin::TakeInputs(const float* const* inputs, int32_t count)
{
    constexpr float kLoudest = 1e6f;
    for (int32_t c = 0; c < channelCount; ++c) {
        checkedInputs[c] = inputs[c];
        float sum = 0;
        SumAbsSSE(inputs[c], count, &sum);
        // A sum that is not a number fails the comparison too, so it leads to the repair. Loud but
        // sound blocks may also get here: 2000 samples of 600 add up to 1.2 million, and are
        // copied unchanged.
        if (!(sum < kLoudest)) {
            YArray<float>& repaired = repairedInputs[c];
            if (repaired.GetCount() < count) {
                repaired.SetCount(count);
            }
            // Works on a copy, since the inputs are const. Samples that are infinite, not a number
            // or at least a million become 0, and the others stay as they are.
            std::transform(inputs[c], inputs[c] + count, repaired.begin(),
                [](float sample) { return std::abs(sample) < kLoudest ? sample : 0; });
            checkedInputs[c] = repaired.GetItems();
        }
    }
}

// ---- Keys and envelopes

void YPitchAudioEffectPlugin::ApplyKeyChanges()
{
    for (int32_t key = 0; key < YHarmonyVoices::kKeys; ++key) {
        const bool isOn = harmony.keys[key];
        if (previousKeys[key] != isOn) {
            previousKeys[key] = isOn;
            automationAdapter.SendAutomationValue(key, !isOn); // some hosts ignore a value that they know
            automationAdapter.SendAutomationValue(key, isOn);
            OnKeySet(key);
        }
    }
    // Once for all keys, after the loop, so that the voices are updated with the complete chord.
    OnParametersChanged();
}

void YPitchAudioEffectPlugin::OnRootNoteClick(int32_t root)
{
    {
        const YLockGuard guard(lock);
        harmony.BuildChord(root);
    }
    ApplyKeyChanges();
    OnHarmonyChanged.Fire({this});
}

// Ends the notes of all bands first: the release of a key may have been lost, and it would count as held for
// ever.
void YPitchAudioEffectPlugin::OnResetClick()
{
    if (automationAdapter.plugin) {
        const YLockGuard guard(lock);
        automationAdapter.plugin->ReleaseKeysAndPedal();
    }
    harmony.Reset();
    ResetEnvelopes();
    ApplyKeyChanges();
    ResetAnalysis();
    OnHarmonyChanged.Fire({this});
}

void YPitchAudioEffectPlugin::OnEnvelopeEnabledChange()
{
    ResetEnvelopes();
    OnParametersChanged();
}

void YPitchAudioEffectPlugin::RememberKeys()
{
    std::copy(std::begin(harmony.keys), std::end(harmony.keys), previousKeys);
}

// What notes play sounds on.
void YPitchAudioEffectPlugin::OnKeySet(int32_t key)
{
    const YLockGuard guard(lock);
    if (!harmony.playedKeys[key]) {
        StartEnvelope(key);
    }
}

// What is on by hand sounds on.
void YPitchAudioEffectPlugin::OnKeyPlayed(int32_t key, bool wasOn)
{
    // The caller tells the state from before the note, since harmony already holds the new one. A
    // key that is still on by hand after its note ends shows no change and is not released.
    const bool isOn = harmony.IsOn(key);
    if (isOn != wasOn) {
        if (!isOn) {
            StartEnvelope(key);
        }
        automationAdapter.SendPlayedValue(key, !isOn);
        automationAdapter.SendPlayedValue(key, isOn);
        OnParametersChanged();
    }
    RequestHarmonyUpdate();
}

void YPitchAudioEffectPlugin::EndNotes()
{
    const YLockGuard guard(lock);
    for (int32_t key = 0; key < YHarmonyVoices::kKeys; ++key) {
        if (harmony.playedKeys[key]) {
            harmony.EndNotes(key);
            OnKeyPlayed(key, true);
        }
    }
}

void YPitchAudioEffectPlugin::StartEnvelope(int32_t key)
{
    const YLockGuard guard(lock);
    YADSR::Voice& envelope = voices.envelopes[key];
    if (adsrEnabled && harmony.IsOn(key)) {
        // Only the first start within a block saves the envelope. A second one would overwrite the
        // saved state with one that has never been heard.
        if (!newKeys[key]) {
            newKeys.set(key);
            envelopesBefore[key] = envelope;
        }
        voices.adsr.Trigger(envelope);
    } else {
        // If a note starts and ends between two blocks, the envelope goes back to its state before
        // the start and is released from there, so a silent key stays silent.
        if (newKeys[key]) {
            envelope = envelopesBefore[key]; // or it would play what nobody could hear
        }
        voices.adsr.Release(envelope);
    }
}

// All voices start anew, but held notes sound on.
void YPitchAudioEffectPlugin::ResetEnvelopes()
{
    const YLockGuard guard(lock);
    voices.ForgetWaitingKeys();
    if (!adsrEnabled) {
        return;
    }
    // The copy is needed because the reset overwrites all envelopes, including those of held notes
    // that are put back below.
    const YHarmonyVoices::Envelopes before = voices.envelopes;
    voices.ResetEnvelopes(harmony.GetKeys());
    for (int32_t key = 0; key < YHarmonyVoices::kKeys; ++key) {
        if (harmony.playedKeys[key] && YADSR::IsHeld(before[key])) {
            voices.envelopes[key] = before[key];
        }
    }
}

void YPitchAudioEffectPlugin::ResetAnalysis()
{
    const YLockGuard guard(lock);
    spectralEngine.ResetAnalysis();
}

// From any thread
void YPitchAudioEffectPlugin::RequestHarmonyUpdate()
{
    if (automationAdapter.plugin) {
        automationAdapter.plugin->RequestAutomationUpdate(automationAdapter);
    }
}

// ---- Host parameters

YPitchAudioEffectPlugin::AutomationAdapterType::AutomationAdapterType(YPitchAudioEffectPlugin& effect)
    : effect(effect)
{
    count = YHarmonyVoices::kKeys;
    // The adapter is a member of the effect and must not be deleted by whoever gets the pointer.
    owned = false;
}

void YPitchAudioEffectPlugin::AutomationAdapterType::SetParameter(
    int32_t index, double value, YParameterChange change)
{
    const bool isOn = value > 0.5;
    if (effect.harmony.keys[index] != isOn) {
        // Both change together, so ApplyKeyChanges does not send the host's own value back to it.
        effect.harmony.keys[index] = effect.previousKeys[index] = isOn;
        effect.OnKeySet(index);
    }
    if (change == YParameterChange::Notify) {
        effect.harmony.keyFlags.Set(YParameterDescriptor::Moved);
        effect.OnParametersChanged();
        effect.RequestHarmonyUpdate();
    }
}

YString YPitchAudioEffectPlugin::AutomationAdapterType::GetParameterValueName(int32_t index) const
{
    return GetParameterValueNameFrom01(index, GetParameter(index));
}

YString YPitchAudioEffectPlugin::AutomationAdapterType::GetParameterValueNameFrom01(
    int32_t, double value) const
{
    return value > 0.5 ? "On" : "Off";
}

double YPitchAudioEffectPlugin::AutomationAdapterType::ParseParameterValueName(
    int32_t, const YString& text) const
{
    return ReadSwitch(text);
}

void YPitchAudioEffectPlugin::AutomationAdapterType::Randomize(double amount)
{
    // Keys are only on or off, so an amount below 1 leaves them alone.
    if (amount >= 1) {
        effect.harmony.Randomize();
        effect.RememberKeys();
        effect.ResetEnvelopes();
    }
}

// ---- MIDI

void YPitchAudioEffectPlugin::MIDIProcessorType::ProcessNote(const YMIDINoteEvent& event)
{
    const int32_t key = event.note - YHarmony::kFirstNote;
    if (key < 0) {
        // Notes below the first key go to the base class. Those above the last key are ignored, as
        // is a release while pressedCount is not 0.
        YMIDIProcessorBase::ProcessNote(event);
    } else if (key < YHarmonyVoices::kKeys && (event.on || event.pressedCount == 0)) {
        const YLockGuard guard(effect.lock);
        // Has to be read before PlayKey changes it, or OnKeyPlayed could not tell whether the key
        // switched.
        const bool wasOn = effect.harmony.IsOn(key);
        effect.harmony.PlayKey(key, event.channel, event.on);
        if (event.on) {
            effect.StartEnvelope(key); // also of a key that is on
        }
        effect.OnKeyPlayed(key, wasOn);
    }
}

void YPitchAudioEffectPlugin::MIDIProcessorType::ProcessAllNotesOff(int32_t offset, double time)
{
    YMIDIProcessorBase::ProcessAllNotesOff(offset, time);
    effect.EndNotes();
}

void YPitchAudioEffectPlugin::MIDIProcessorType::ProcessPitchBend(
    int32_t offset, double time, uint8_t channel, double value)
{
    YMIDIProcessorBase::ProcessPitchBend(offset, time, channel, value);
    const double range = effect.descriptors[PitchBendRange].GetFloat();
    effect.pitchBend = IsWheelCentred(value) ? 0 : value * range; // exactly: the pitch has to stay as it is
    effect.OnParametersChanged();
}

// ---- Entry

int64_t YPitchAudioEffectPluginInterface(
    void* plugin, uint64_t opcode, YPluginCallArgs& arguments, int64_t reserved)
{
    return EnterPlugin<YPitchAudioEffectPlugin>(plugin, opcode, arguments, reserved);
}
