/*
 * Shows the editor of the MIDI reset processor in three editor modes side by side, each bound to a
 * processor of its own.
 */
#include "gui/generators/YMIDIResetProcessorEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "plugin/midi/YMIDIResetProcessor.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

class YMIDIResetWindow : public YWindow {
public:
    YMIDIResetWindow()
        : YWindow({}, "MIDI reset")
    {
        auto& row = AddLayout<YLayoutHorizontal>();
        for (const YEditorMode kind : {YEditorMode::Sliders, YEditorMode::Knobs, YEditorMode::Buttons}) {
            // The mode's number is the index, so these three modes must have the values 0 to 2.
            Processor& processor = processors[static_cast<size_t>(kind)];
            // Leaves one processor off, so one picture has both states.
            processor.settings.enabled = kind != YEditorMode::Buttons;
            row.PlaceControl(Add<YMIDIResetProcessorEditor>(processor, kind));
        }
    }
    // The editors refer to the processors, which are members.
    ~YMIDIResetWindow() override { DeleteChildren(); }

private:
    struct Processor final : YMIDIResetProcessor {
        void Reset() override { }
    };

    Processor processors[3];
};

const YGalleryPage page("generators-midi-reset", YGalleryPage::Make<YMIDIResetWindow>);

} // namespace
