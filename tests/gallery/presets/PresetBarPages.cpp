/*
 * Offers a preset bar with its menu open, an online preset exchange and a morph pad. The first two
 * windows derive from SamplePresets ahead of YWindow, so the preset manager exists before the
 * window part and outlasts it. The pad works on a target that does nothing.
 */
#include "core/text/YFormatter.h"
#include "gui/presets/OnlinePresetExchange.h"
#include "gui/presets/PresetBar.h"
#include "gui/presets/YMorphWindow.h"
#include "presets/YMorphTarget.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gallery/presets/SamplePresets.h"
#include "tests/io/network/TestServer.h"

namespace {

struct BarWindow final : SamplePresets, YWindow {
    BarWindow()
        : YWindow({}, "Generator")
    {
        YPresetLibrary shelf = manager.GetLibrary();
        shelf.Change([&] {
            shelf.root.Clear();
            for (const char* preset : {"Slow sweep", "Stairs", "Tremolo"}) {
                shelf.root.AddSubItem("preset").SetAttribute("name", preset);
            }
        });
        minClientSize = {480, 60};
        CreateRandomButton(manager, *this);
        CreatePresetBar(manager, *this, YPresetNavigation::With, YPresetsClick::OpensMenu);
    }
};

// Reports its corners and ignores what the pad sends. It is a global object, so it outlives the
// window that uses it.
struct NoSlots final : YMorphTarget {
    int32_t BeginMorph() override { return kCornerCount; }
    void ApplyMorph(double, double) override { }
    void EndMorph(YMorphEnd) override { }
} noSlots;

struct ExchangeOwner final : SamplePresets, YWindow {
    ExchangeOwner()
        : YWindow("owner", "Editor")
    {
        silentService.Ignore();
    }
    // A member, so the server stays up as long as the window that uses its port.
    TestServer silentService;
};

void BeginExchange(YDesktopDriver& desktop)
{
    desktop.Run([&owner = desktop.Find<ExchangeOwner>("owner")] {
        // The braces reject a port type that does not fit without loss.
        const YString url = FormatText("http://127.0.0.1:{0}/", int32_t{owner.silentService.port});
        PerformOnlinePresetExchange(owner.manager, url, &owner);
    });
}

const YGalleryPage exchange("preset-exchange", YGalleryPage::Make<ExchangeOwner>, BeginExchange);
const YGalleryPage bar(
    "preset-bar", YGalleryPage::Make<BarWindow>, [](YDesktopDriver& desktop) { desktop.Click("Presets"); });
const YGalleryPage pad(
    "morph-pad", [] { return std::make_unique<YMorphWindow>(noSlots, noSlots.BeginMorph(), nullptr); });

} // namespace
