/*
 * Drives the editor of a reset processor with simulated input and compares the processor's
 * settings afterwards. ListSettings flattens the settings into numbers, so that a whole state can
 * be compared at once. One test works the controls one by one in three modes of the editor; the
 * other feeds it random input while a second thread delivers notes, then checks the ranges.
 */
#include "gui/generators/YMIDIResetProcessorEditor.h"

#include "gui/widgets/YControlValue.h"
#include "gui/window/YStyle.h"
#include "plugin/midi/YMIDIResetProcessor.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gui/YRandomUser.h"

#include <thread>

namespace {

struct Processor final : YMIDIResetProcessor {
    void Reset() override { }
};

std::vector<double> ListSettings(const YMIDITriggerSettings& s)
{
    // The order is shared: rows and most below are matched to these values by index, so a new
    // setting must go to the same place in all three.
    return {1.0 * s.noteOn, 1.0 * s.noteOnOnlyFirst, 1.0 * s.noteOff, 1.0 * s.noteOffOnlyLast, s.minVelocity,
        s.maxVelocity, 1.0 * s.minNote, 1.0 * s.maxNote, s.phase, 1.0 * s.channel};
}

TEST(YMIDIResetProcessorEditor, EachControlEditsItsSettingWhileTheResetIsOn)
{
    // In the order of ListSettings. Switches are clicked; numbers get a key.
    const struct {
        const char* name;
        YKeyCode key;
        double result;
    } rows[] = {{"NoteOn", {}, 0}, {"NoteOnOnlyFirst", {}, 1}, {"NoteOff", {}, 1}, {"NoteOffOnlyLast", {}, 1},
        {"MinVelocity", YKeyCode::End, 1}, {"MaxVelocity", YKeyCode::Home, 0},
        {"MinNote", YKeyCode::End, 127}, {"MaxNote", YKeyCode::Home, 0}, {"Phase", YKeyCode::End, 1},
        {"Channel", YKeyCode::Up, 1}};

    for (const YEditorMode kind : {YEditorMode::Sliders, YEditorMode::Knobs, YEditorMode::Buttons}) {
        Processor processor;
        std::vector<double> expected = ListSettings(processor.settings);
        YDesktopDriver desktop([] { return CreateGalleryStyle(); });
        auto& editor = desktop.Show<YMIDIResetProcessorEditor>(nullptr, processor, kind);
        EXPECT_FALSE(desktop.Find("NoteOn").IsEnabled());
        desktop.Click(*editor.GetStyle().GetSpecialCaptionButtons(*editor.captionButtons[0]));
        EXPECT_TRUE(processor.settings.enabled);

        for (size_t i = 0; i < std::size(rows); ++i) {
            if (rows[i].key == YKeyCode::None) {
                desktop.Click(rows[i].name);
            } else {
                YControl& control = desktop.Find(rows[i].name);
                desktop.Run([&] { control.SetFocus(); });
                desktop.PressKey(rows[i].key);
            }
            // Earlier results stay in the list, so each comparison also shows that this control
            // left the other nine settings alone.
            expected[i] = rows[i].result;
            EXPECT_EQ(ListSettings(processor.settings), expected) << rows[i].name;
        }

        // The settings change behind the editor's back here; Actualise makes it show the default
        // state, in which the reset is off.
        processor.settings = {};
        desktop.Run([&] { editor.Actualise(); });
        EXPECT_FALSE(desktop.Find("Phase").IsEnabled());
        EXPECT_TRUE(desktop.IsShown("All"));
    }
}

TEST(YMIDIResetProcessorEditor, RandomInputKeepsTheSettingsInRangeWhileNotesArrive)
{
    Processor processor;
    // Declared after the processor, the thread is stopped and joined before the processor is
    // destroyed. It keeps switching the reset on, since a random click may turn it off.
    const std::jthread player([&](std::stop_token stop) {
        for (; !stop.stop_requested(); std::this_thread::sleep_for(std::chrono::milliseconds(1))) {
            processor.settings.enabled = true;
            processor.ProcessNote({});
        }
    });
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    UseAtRandom(
        desktop, desktop.Show<YMIDIResetProcessorEditor>(nullptr, processor, YEditorMode::Knobs), 100);

    const std::vector<double> settings = ListSettings(processor.settings),
                              most = {1, 1, 1, 1, 1, 1, 127, 127, 1, 16};
    for (size_t i = 0; i < most.size(); ++i) {
        EXPECT_TRUE(settings[i] >= 0 && settings[i] <= most[i]) << i;
    }
}

} // namespace
