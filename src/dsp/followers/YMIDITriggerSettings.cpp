#include "dsp/followers/YMIDITriggerSettings.h"

#include "io/xml/StoredNumbers.h"

#include <type_traits>

void YMIDITriggerSettings::Store(const YStoreContext& context)
{
    const YMIDITriggerSettings defaults;
    const auto store = [&]<typename T>(const YString& name, YSharedValue<T> YMIDITriggerSettings::*setting) {
        using Number = std::conditional_t<std::is_same_v<T, bool>, int32_t, T>;
        Number number = this->*setting;
        StoreNumber(context, name, number, Number{defaults.*setting});
        if (!context.IsStoring()) { // saving must not undo a change made at this moment
            this->*setting = static_cast<T>(number);
        }
    };
    store("Enabled", &YMIDITriggerSettings::enabled);
    store("NoteOn", &YMIDITriggerSettings::noteOn);
    store("NoteOnOnlyFirst", &YMIDITriggerSettings::noteOnOnlyFirst);
    store("NoteOff", &YMIDITriggerSettings::noteOff);
    store("NoteOffOnlyLast", &YMIDITriggerSettings::noteOffOnlyLast);
    store("MinVelocity", &YMIDITriggerSettings::minVelocity);
    store("MaxVelocity", &YMIDITriggerSettings::maxVelocity);
    store("Channel", &YMIDITriggerSettings::channel);
    store("MinNote", &YMIDITriggerSettings::minNote);
    store("MaxNote", &YMIDITriggerSettings::maxNote);
    store("Phase", &YMIDITriggerSettings::phase);
}
