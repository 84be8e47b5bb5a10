/*
 * Writes MIDI trigger settings twice into one document and reads them back, which shows that an
 * attribute whose value returns to its default is removed and not just left as it was.
 */
#include "dsp/followers/YMIDITriggerSettings.h"

#include "io/xml/YStoreContext.h"
#include "tests/TextPrinting.h"

TEST(YMIDITriggerSettings, StoresWhatDiffersFromTheDefaults)
{
    YStoreDocument stored(YStoreMode::Store, "MIDIReset");
    YMIDITriggerSettings settings;
    settings.enabled = true;
    settings.phase = 0.25;
    settings.Store(stored);

    settings = {};
    settings.noteOn = false;
    settings.channel = 10;
    settings.maxNote = 60;
    settings.maxVelocity = 0.5;
    settings.Store(stored);
    EXPECT_EQ(stored.root.GetAttributes().GetCount(), 4) << "those at their defaults are gone";
    EXPECT_EQ(stored.GetAttribute("NoteOn"), "0");
    EXPECT_EQ(stored.GetAttribute("Channel"), "10");
    EXPECT_EQ(stored.GetAttribute("MaxNote"), "60");
    EXPECT_EQ(stored.GetAttribute("MaxVelocity"), "0.5");

    YMIDITriggerSettings loaded;
    // The document has no MinNote, so loading must put this back to the default of 0 instead of
    // keeping 50.
    loaded.minNote = 50;
    loaded.Store({YStoreMode::Load, stored.root});
    EXPECT_FALSE(loaded.noteOn);
    EXPECT_EQ(loaded.channel, 10);
    EXPECT_EQ(loaded.minNote, 0);
    EXPECT_EQ(loaded.maxNote, 60);
    EXPECT_EQ(loaded.maxVelocity, 0.5);
}
