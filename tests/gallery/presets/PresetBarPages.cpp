#include "gui/presets/PresetBar.h"
#include "gui/presets/YMorphWindow.h"
#include "presets/YMorphTarget.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gallery/presets/SamplePresets.h"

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

struct NoSlots final : YMorphTarget {
    int32_t BeginMorph() override { return kCornerCount; }
    void ApplyMorph(double, double) override { }
    void EndMorph(YMorphEnd) override { }
} noSlots;

const YGalleryPage bar(
    "preset-bar", YGalleryPage::Make<BarWindow>, [](YDesktopDriver& desktop) { desktop.Click("Presets"); });
const YGalleryPage pad(
    "morph-pad", [] { return std::make_unique<YMorphWindow>(noSlots, noSlots.BeginMorph(), nullptr); });

} // namespace
