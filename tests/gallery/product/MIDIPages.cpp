/*
 * Registers a gallery page that shows the controller editor over a plug-in with three parameters
 * reserved for controllers. Make builds the window, and Learn then starts learning on controller
 * 1.
 */
#include "adapter/midi/ControllerSlots.h"
#include "editor/midi/YControllerEditor.h"
#include "product/YCorvelleAudioEffectPlugin.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

// A base of the window, so that it comes first and goes last.
struct YControlledProduct {
    YControlledProduct()
    {
        plugin.Initialize();
        for (const char* name : {"MultiParameter 1", "Band limit 1", "Output gain"}) {
            ReserveController(plugin, name);
        }
        plugin.controllers[1].controller = 71;
        plugin.controllers[1].value.asFloat.value = 0.3;
        plugin.presetTrigger.enabled = true;
    }

    YCorvelleAudioEffectPlugin plugin;
};

struct YMIDIWindow : YControlledProduct, YControllerEditor {
    YMIDIWindow()
        : YControllerEditor(plugin)
    {
    }
};

std::unique_ptr<YControl> Make() { return std::make_unique<YMIDIWindow>(); }

// The cast is evaluated before Run is called and throws std::bad_cast if another kind of window is
// on top.
void Learn(YDesktopDriver& desktop)
{
    desktop.Run(
        [&window = dynamic_cast<YControllerEditor&>(desktop.GetTopWindow())] { window.LearnController(1); });
}

const YGalleryPage page{"midi-settings", Make, Learn};

} // namespace
