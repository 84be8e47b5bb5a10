/*
 * Turns MIDI events into parameter changes, preset steps and messages to the GUI. Controllers,
 * aftertouch, pitch bend and velocity become a value that ApplyControllerValue maps through the
 * range of each matching slot, while note slots go by the key or its frequency. The handlers let
 * the base class process an event first and then work through the slots, with `pluginMutex` held.
 * ProcessNote keeps `heldNotes` and `lastNote`, from which a later pitch bend moves the pitch
 * slots. The rest stores the slots, gives free ones their defaults and creates their host
 * parameters.
 */
#include "adapter/StoredSettings.h"
#include "adapter/YEffectAdapter.h"
#include "core/Globals.h"
#include "core/YException.h"
#include "core/text/NumberText.h"
#include "dsp/spectra/NotePitch.h"
#include "io/xml/StoredParts.h"
#include "plugin/YWindowSystemLink.h"

#include <cmath>

// MIDI comes on the audio thread, but outside the blocks, so that each event takes `pluginMutex`.

// ---- Setting parameters

static void SetTarget(YEffectAdapter& adapter, const YControllerTarget& slot, double value)
{
    // A negative index means that the slot has no parameter, so nothing is set.
    if (slot.parameterIndex >= 0) {
        adapter.SetParameter(slot.parameterIndex, value, YParameterChange::Notify);
    }
}

// All slots in their order, so that of two with the same target the later one wins.
template <typename AcceptsCode>
static void ApplyControllerValue(
    YEffectAdapter& adapter, int32_t channel, const AcceptsCode& acceptsCode, double value)
{
    // This switch stops only the controller slots; the callers still step presets and tell the
    // GUI.
    if (!adapter.controllersEnabled) {
        return;
    }
    for (const YController& slot : adapter.controllers) {
        if (slot.enabled.asSwitch.value && slot.AcceptsChannel(channel) && acceptsCode(slot.controller)) {
            // ApplyRangeMode gets the position stretched from 0..1 to -1..1: 0.25 becomes -0.5,
            // and the middle, 0.5, becomes 0.
            SetTarget(adapter, slot,
                ApplyRangeMode(2 * value - 1, slot.value.asFloat.value, slot.maxValue.asFloat.value,
                    slot.range.asFloat.value, slot.rangeMode, slot.invert.asSwitch.value));
        }
    }
}

// These modes follow the frequency of a note and the pitch bend. The others react to single keys
// in SetTargetFromKey.
static bool IsPitchMode(YNoteControllerMode mode)
{
    return mode == YNoteControllerMode::Linear || mode == YNoteControllerMode::Logarithmic;
}

// The note may lie between two keys.
static void SetTargetFromPitch(YEffectAdapter& adapter, const YNoteController& slot, double note)
{
    constexpr double kMinFrequency = 20;
    constexpr double kMaxFrequency = 20000;

    const double frequency = NoteToFrequency(note);
    // Both scales run from 0 at 20 to 1 at 20000. A frequency of 440 lies at 420 / 19980, about
    // 0.02, on the linear one and at log10(22) / 3, about 0.45, on the logarithmic one.
    const double position = slot.mode == YNoteControllerMode::Linear
        ? (frequency - kMinFrequency) / (kMaxFrequency - kMinFrequency)
        : std::log10(frequency / kMinFrequency) / std::log10(kMaxFrequency / kMinFrequency);
    // Position 0 gives `value` and 1 gives `maxValue`, so the parameter falls with rising pitch if
    // `value` is the larger one.
    const double value = slot.value.asFloat.value;
    SetTarget(adapter, slot, value + (slot.maxValue.asFloat.value - value) * position);
}

static bool IsItsNote(const YNoteController& slot, int32_t note)
{
    const bool anyOctave = slot.mode == YNoteControllerMode::OnOffAllOctaves
        || slot.mode == YNoteControllerMode::SwitchAllOctaves;
    // The remainder by 12 drops the octave: a slot with note 60 also takes 48 and 72.
    return anyOctave ? note % 12 == slot.note % 12 : note == slot.note;
}

static bool IsNearerToValue(const YNoteController& slot, double present)
{
    constexpr double kRounding = 1e-6; // of the parameter, which may not give back quite what it was set to
    // The margin makes a tie count as not nearer, so a parameter halfway between the two, or a
    // slot with equal ends, goes to `value`.
    return std::abs(slot.value.asFloat.value - present) + kRounding
        < std::abs(slot.maxValue.asFloat.value - present);
}

static void SetTargetFromKey(
    YEffectAdapter& adapter, const YNoteController& slot, const YMIDINoteEvent& event)
{
    if (!IsItsNote(slot, event.note)) {
        return;
    }
    bool on = event.on;
    // A switch changes sides with each press and ignores the release. The on/off modes go on with
    // `on` as it came, so that their release returns to `value`.
    if (slot.mode == YNoteControllerMode::Switch || slot.mode == YNoteControllerMode::SwitchAllOctaves) {
        if (!event.on) {
            return;
        }
        // The parameter itself tells which side is next, as the slot keeps no state. With ends 0.2
        // and 0.8, a press at 0.2 leads to 0.8, and the next one finds it there and leads back.
        on = IsNearerToValue(slot, adapter.GetLastingValue(slot.parameterIndex));
    }
    SetTarget(adapter, slot, on ? slot.maxValue.asFloat.value : slot.value.asFloat.value);
}

// ---- Stepping through presets

void YAudioEffectPluginToAudioPluginAdapter::PostPresetStep(int32_t offset)
{
    // While rendering offline nothing is posted. Those steps, and any that can't be posted, are
    // summed instead: two forward and one back leave 1.
    if (rendersOffline || !PostToGUI(presetStepEvent, {.item = offset})) {
        pendingPresetSteps += offset;
    }
}

template <typename AcceptsCode>
static bool StepsPresets(
    const YEffectAdapter::PresetTrigger& trigger, int32_t channel, const AcceptsCode& acceptsCode)
{
    // Channel 0 of the trigger accepts all channels, which is why callers pass theirs counted from
    // 1.
    return trigger.enabled && (trigger.channel == 0 || trigger.channel == channel)
        && acceptsCode(trigger.controller);
}

// Up through the upper third is the next preset, down through the lower third the previous one.
static void StepPresetsByValue(YEffectAdapter& adapter, double value)
{
    constexpr double kLow = 1.0 / 3;
    constexpr double kHigh = 2.0 / 3;

    double& lastValue = adapter.presetTrigger.lastValue;
    // Only crossing a threshold counts. From 0.5 to 0.7 is a step forward, 0.9 after that does
    // nothing, nor does going back to 0.5, and 0.3 is then a step back. The gap between the
    // thresholds keeps a trembling controller from stepping to and fro.
    if (lastValue >= kLow && value < kLow) {
        adapter.PostPresetStep(-1);
    } else if (lastValue < kHigh && value >= kHigh) {
        adapter.PostPresetStep(1);
    }
    // Kept after each value, even without a step, because the next crossing is measured from here.
    lastValue = value;
}

// ---- Events

static void ProcessValue(YEffectAdapter& adapter, uint8_t eventChannel, int32_t code, double value)
{
    // Events count channels from 0, slots and the preset trigger from 1.
    const int32_t channel = eventChannel + 1;
    const auto isCode = [code](int32_t slotCode) { return slotCode == code; };
    ApplyControllerValue(adapter, channel, isCode, value);
    if (StepsPresets(adapter.presetTrigger, channel, isCode)) {
        StepPresetsByValue(adapter, value);
    }
    // Posted even if no slot has taken the value.
    PostToGUI(adapter.midiEvent, {.item = {channel, code}});
}

bool YAudioEffectPluginToAudioPluginAdapter::ProcessMIDIEvent(int32_t offset, const YMIDIMessage& message)
{
    const YLockGuard guard(pluginMutex); // the sample rate may be changing
    return YAudioPlugin::ProcessMIDIEvent(offset, message);
}

bool YAudioEffectPluginToAudioPluginAdapter::ProcessMIDIController(
    int32_t offset, double time, uint8_t channel, uint8_t controller, double value)
{
    RunGuarded("YAudioEffectPluginToAudioPluginAdapter::ProcessMIDIController", [&] {
        const YLockGuard guard(pluginMutex);
        YAudioPlugin::ProcessMIDIController(offset, time, channel, controller, value);
        ProcessValue(*this, channel, controller, value);
    });
    // The answer is the same whether or not a slot has taken the controller.
    return true;
}

void YAudioEffectPluginToAudioPluginAdapter::ProcessAftertouch(
    int32_t offset, double time, uint8_t channel, uint8_t note, double value)
{
    RunGuarded("YAudioEffectPluginToAudioPluginAdapter::ProcessAftertouch", [&] {
        const YLockGuard guard(pluginMutex);
        YAudioPlugin::ProcessAftertouch(offset, time, channel, note, value);
        // The note is not passed on, so aftertouch of any key drives the same slots.
        ProcessValue(*this, channel, YControllerCode::Aftertouch, value);
    });
}

void YAudioEffectPluginToAudioPluginAdapter::ProcessPitchBend(
    int32_t offset, double time, uint8_t channel, double value)
{
    RunGuarded("YAudioEffectPluginToAudioPluginAdapter::ProcessPitchBend", [&] {
        const YLockGuard guard(pluginMutex);
        YAudioPlugin::ProcessPitchBend(offset, time, channel, value);
        // This comes after the base class has had the original channel. For the slots, such a bend
        // counts as one on channel 1.
        if (channel == kNoChannel) {
            channel = 0; // for assignments, which know only the sixteen
        }
        // A bend runs from -1 to 1, but slots take 0 to 1, so a wheel at rest gives 0.5.
        ProcessValue(*this, channel, YControllerCode::PitchBend, (value + 1) * 0.5);
        // `lastNote` outlives its key, so without this test a bend would move pitch slots with no
        // note held.
        if (!noteControllersEnabled || heldNotes == 0) {
            return;
        }
        for (const YNoteController& slot : noteControllers) {
            if (slot.enabled.asSwitch.value && IsPitchMode(slot.mode) && slot.AcceptsChannel(channel + 1)) {
                // A full bend counts as one key here: note 60 with a bend of 0.5 becomes 60.5.
                SetTargetFromPitch(*this, slot, lastNote + value);
            }
        }
    });
}

static void ProcessNoteControllers(YEffectAdapter& adapter, const YMIDINoteEvent& event, uint8_t& lastNote)
{
    for (const YNoteController& slot : adapter.noteControllers) {
        if (!slot.enabled.asSwitch.value || !slot.AcceptsChannel(event.channel + 1)) {
            continue;
        }
        // Key slots get the release too, since the on/off modes need it. Pitch slots take only
        // presses and stay where they are afterwards.
        if (!IsPitchMode(slot.mode)) {
            SetTargetFromKey(adapter, slot, event);
        } else if (event.on) {
            // A wheel that is already bent counts from the start of the note. `lastNote` is the
            // note without the bend, because ProcessPitchBend adds its own.
            SetTargetFromPitch(adapter, slot, event.note + adapter.GetPitchBend());
            lastNote = event.note;
        }
    }
}

void YAudioEffectPluginToAudioPluginAdapter::ProcessNote(const YMIDINoteEvent& event)
{
    RunGuarded("YAudioEffectPluginToAudioPluginAdapter::ProcessNote", [&] {
        const YLockGuard guard(pluginMutex);
        YAudioPlugin::ProcessNote(event);

        const int32_t channel = event.channel + 1;
        // One code matches presses and releases, the other presses alone.
        const auto isVelocity = [&event](int32_t code) {
            return code == YControllerCode::VelocityOnAndOff
                || (event.on && code == YControllerCode::VelocityOn);
        };
        ApplyControllerValue(*this, channel, isVelocity, event.velocity);
        if (StepsPresets(presetTrigger, channel, isVelocity)) {
            // Velocity gives no direction, unlike a controller that crosses thresholds, so each
            // matching event goes one preset forward.
            PostPresetStep(1);
        }
        PostToGUI(midiEvent, {.item = {channel, YControllerCode::VelocityOn}});

        if (noteControllersEnabled) {
            if (event.on) {
                ++heldNotes;
            } else if (!event.sustained && heldNotes > 0) { // the pedal's release ends a sustained note again
                // The test for a positive count matters when the slots are enabled while a key is
                // down: its release was never counted as a press.
                --heldNotes;
            }
            ProcessNoteControllers(*this, event, lastNote);
        }
        PostToGUI(midiNoteEvent, {.item = {channel, event.note}});
    });
}

// ---- Storage

template <typename Slot>
static void StoreSlots(const YStoreContext& context, const char* listName, const YString& slotName,
    Slot (&slots)[YEffectAdapter::kControllerCount], YAudioPlugin& plugin)
{
    YXMLItem& list = context.item->GetOrAddSubItem(listName);
    YXMLItem newSlot;
    // The pattern of an unused slot is always written in Store mode, even while loading, so that
    // StoreUnlessNew has it in both directions.
    Slot().Store({YStoreMode::Store, newSlot}, plugin);
    const YString firstParameter = plugin.GetParameterID(0);
    for (int32_t i = 0; i < YEffectAdapter::kControllerCount; ++i) {
        Slot& slot = slots[i];
        if (context.IsStoring()) { // the editor names what a new slot stands on
            // An unused slot has no name, or that of parameter 0 once it has been named. The
            // pattern follows suit, so that this alone doesn't make the slot differ; any other
            // name does.
            const bool isFirst = slot.parameterName == firstParameter;
            newSlot.SetAttribute("ParameterName", isFirst ? firstParameter : YString());
        }
        // Items count from 0, unlike the names of the host parameters, which count from 1.
        StoreUnlessNew({context.mode, list}, slotName + IntegerToString(i), newSlot,
            [&](const YStoreContext& item) { slot.Store(item, plugin); });
    }
}

bool YAudioEffectPluginToAudioPluginAdapter::StoreControllers(const YStoreContext& context)
{
    return StoreGuarded("YAudioEffectPluginToAudioPluginAdapter::StoreControllers", [&] {
        const YLockGuard guard(pluginMutex);
        StoreSlots(context, "Controllers", "Controller", controllers, *this);
        StoreSlots(context, "NoteControllers", "NoteController", noteControllers, *this);
    });
}

// The first slot leads the first multiparameter from the modulation wheel; the next ones lead those that have
// a name, each from a controller of its own. All wait for the user to switch them on, and leave alone what is
// assigned.
void YAudioEffectPluginToAudioPluginAdapter::AssignDefaultControllers()
{
    constexpr int32_t kControllerOfFirstSlot = 20;

    // `pluginMutex` comes first, as the order of locks for targets demands.
    const YLockGuard mutex(pluginMutex);
    const YLockGuard guard(MultiParametersLock);
    const auto assign = [this](YController& slot, int32_t multiParameterIndex) {
        slot.Assign("MultiParameter " + IntegerToString(multiParameterIndex + 1), *this);
        slot.value.asFloat.value = 0;
        slot.maxValue.asFloat.value = 1;
        slot.rangeMode = YRangeMode::Interval;
    };
    // The controller number of this slot stays as it is; only those below get a new one.
    if (controllers[0].IsFree(*this)) {
        assign(controllers[0], 0);
    }
    // Slots are used up by named multiparameters, not by their indices. If only the first and
    // third have names, `controllers[1]` leads MultiParameter 1 from controller 21 and
    // `controllers[2]` leads MultiParameter 3 from 22.
    int32_t slotIndex = 1;
    for (const YMultiParameter& multiParameter : multiParameters) {
        if (multiParameter.name.IsEmpty()) {
            continue;
        }
        YController& slot = controllers[slotIndex];
        if (slot.IsFree(*this)) {
            assign(slot, multiParameter.index);
            slot.controller = kControllerOfFirstSlot + slotIndex;
        }
        // A slot in use is passed over but still counted, so the pairing of the later ones doesn't
        // depend on what is assigned.
        ++slotIndex;
    }
}

// ---- Host parameters

void YAudioEffectPluginToAudioPluginAdapter::CreateControllerParameters()
{
    constexpr int32_t kOrderKey = 73;

    const auto create = [this](const YString& slotName, const YString& groupName,
                            std::initializer_list<YParameterDescriptor*> descriptors) {
        for (YParameterDescriptor* descriptor : descriptors) {
            // This changes the descriptor itself, so a second run would put the prefix there
            // twice.
            descriptor->displayName = slotName + descriptor->displayName;
            CreateCustomParameter(*descriptor, groupName, kOrderKey)
                .onUpdate.AddHandler<&YEffectAdapter::RefreshControllerEditor>(this);
        }
    };
    for (int32_t i = 0; i < kControllerCount; ++i) {
        YController& slot = controllers[i];
        create("Controller " + IntegerToString(i + 1) + " ", "MIDI controllers",
            {&slot.enabled, &slot.value, &slot.maxValue, &slot.range, &slot.invert});
    }
    // Range and invert are left out, since the note functions work with `value` and `maxValue`
    // alone.
    for (int32_t i = 0; i < kControllerCount; ++i) {
        YNoteController& slot = noteControllers[i];
        create("Note controller " + IntegerToString(i + 1) + " ", "MIDI note controllers",
            {&slot.enabled, &slot.value, &slot.maxValue});
    }
}
