/*
 * Gives parameters to the slots for MIDI controllers and lists the names of controllers for
 * display. ReserveController finds or takes over a slot and switches it on, while the two
 * functions after it bring a slot's name in line with its parameter index. All three hold
 * `pluginMutex`, under which MIDI events read the slots.
 */
#include "adapter/midi/ControllerSlots.h"

#include "adapter/YEffectAdapter.h"
#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"

int32_t ReserveController(YEffectAdapter& adapter, const YString& parameterName)
{
    constexpr int32_t kModulationWheel = 1;

    const YLockGuard guard(adapter.pluginMutex);
    auto& slots = adapter.controllers;
    // A slot that already has this parameter keeps its controller, channel and range, and is only
    // switched on below.
    YController* slot = std::ranges::find_if(slots,
        [&](const YController& other) { return CompareNoCase(other.parameterName, parameterName) == 0; });
    if (slot == std::end(slots)) {
        // Next best is a free slot, and after that the first one that is switched off.
        slot = std::ranges::find_if(slots, [&](YController& other) { return other.IsFree(adapter); });
        if (slot == std::end(slots)) { // one that the user may still want is better than none
            slot = std::ranges::find_if(
                slots, [](const YController& other) { return !other.enabled.asSwitch.value; });
        }
        // Thrown before anything has changed, so a failure leaves all slots as they were.
        if (slot == std::end(slots)) {
            throw YException(TranslateText("Sorry, all controllers are already in use."));
        }
        // A slot taken over may hold settings for another parameter, so each that shapes the value
        // or picks the event is set anew.
        slot->Assign(parameterName, adapter);
        slot->value.asFloat.value = 0;
        slot->maxValue.asFloat.value = 1;
        slot->channel = 0;
        slot->controller = kModulationWheel;
        slot->invert.asSwitch.value = false;
        slot->rangeMode = YRangeMode::Interval;
    }
    // A slot reacts only with its own switch and the common one both on.
    slot->enabled.asSwitch.value = true;
    adapter.controllersEnabled = true;
    return static_cast<int32_t>(slot - slots);
}

void AssignSlotParameter(YEffectAdapter& adapter, YControllerTarget& slot, int32_t parameterIndex)
{
    const YLockGuard guard(adapter.pluginMutex);
    // Events go by the index, while searching for a slot goes by the name, so both change under
    // one lock.
    slot.parameterIndex = parameterIndex;
    slot.parameterName = adapter.GetParameterID(parameterIndex);
}

void NameUnusedSlots(YEffectAdapter& adapter)
{
    const auto name = [&adapter](YControllerTarget& slot) {
        // Slots with a name, or without a parameter, stay as they are. One that gets the name of
        // parameter 0 here still matches the pattern for unused slots in StoreSlots.
        if (slot.parameterName.IsEmpty() && slot.parameterIndex >= 0) {
            slot.parameterName = adapter.GetParameterID(slot.parameterIndex);
        }
    };
    const YLockGuard guard(adapter.pluginMutex);
    std::ranges::for_each(adapter.controllers, name);
    std::ranges::for_each(adapter.noteControllers, name);
}

YStringList ListControllerNames()
{
    static constexpr struct Use {
        int32_t number;
        const char* name;
    } kUses[] = {{0, "Bank select"}, {1, "Modulation wheel"}, {2, "Breath controller"},
        {4, "Foot controller"}, {5, "Portamento time"}, {6, "Data entry MSB"}, {7, "Main volume"},
        {8, "Balance"}, {10, "Pan"}, {12, "Effect control 1"}, {13, "Effect control 2"},
        {16, "General purpose 1"}, {17, "General purpose 2"}, {18, "General purpose 3"},
        {19, "General purpose 4"}, {64, "Damper pedal"}, {65, "Portamento"}, {66, "Sostenuto"},
        {67, "Soft pedal"}, {68, "Legato footswitch"}, {69, "Hold 2"}, {70, "Sound variation"},
        {71, "Timbre/harmonic content"}, {72, "Release time"}, {73, "Attack time"}, {74, "Brightness"},
        {80, "General purpose 5"}, {81, "General purpose 6"}, {82, "General purpose 7"},
        {83, "General purpose 8"}, {84, "Portamento control"}, {91, "Effects 1 depth"},
        {92, "Effects 2 depth"}, {93, "Effects 3 depth"}, {94, "Effects 4 depth"}, {95, "Effects 5 depth"},
        {96, "Data increment"}, {97, "Data decrement"}, {121, "Reset controllers"}, {122, "Local control"},
        {123, "All notes off"}, {124, "Omni off"}, {125, "Omni on"}, {126, "Mono on"}, {127, "Poly on"}};

    YStringList names;
    // Numbers without a known use are listed too, so that a position in the list equals its
    // controller number: 1 gives "1 - Modulation wheel", 3 just "3".
    for (int32_t number = 0; number < YControllerCode::Aftertouch; ++number) {
        const Use* const use = std::ranges::find(kUses, number, &Use::number);
        const YString digits = IntegerToString(number);
        names.Add(use == std::end(kUses) ? digits : digits + " - " + use->name);
    }
    // These follow without a gap, which puts "Aftertouch" at the position of its own code.
    for (const char* name : {"Aftertouch", "Pitch-bend", "Velocity (on & off)", "Velocity (on)"}) {
        names.Add(TranslateText(name));
    }
    return names;
}
