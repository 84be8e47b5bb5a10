/*
 * Offers three editors with their preset lists open. Each maker first replaces the presets in the
 * library its key names and then creates the editor; the shared script clicks "Presets"
 * afterwards. The stored attributes differ by editor: one colour, four colours or a whole curve.
 */
#include "core/text/NumberText.h"
#include "gui/dialogs/YBaseStyleConfiguration.h"
#include "gui/dialogs/YColorEditor.h"
#include "gui/generators/YEnvelopeEditor.h"
#include "gui/style/YBaseStyle.h"
#include "gui/window/YWindows.h"
#include "io/xml/YStoreContext.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gallery/presets/SamplePresets.h"

// The libraries whose presets have pictures in place of names.

namespace {

// The last entry has eight digits, the others six.
constexpr const char* kColors[] = {
    "1B1F27", "2E3440", "5E81AC", "88C0D0", "A3BE8C", "EBCB8B", "D08770", "BF616A80"};

void FillLibrary(const char* key, int32_t count, void (*fill)(YXMLItem& preset, int32_t index))
{
    // The manager needs an owner for its presets and an index. This object only supplies them and
    // is gone when the function returns.
    struct Presets final : SamplePresets {
    } unused;
    YPresetLibrary library = YPresetManager(key, unused, unused.currentPresetIndex).GetLibrary();
    library.Change([&] {
        // Without this, the presets would pile up each time the page is made.
        library.root.Clear();
        for (int32_t i = 0; i < count; ++i) {
            fill(library.root.AddSubItem("preset"), i);
        }
    });
}

std::unique_ptr<YControl> MakeColorEditor()
{
    FillLibrary(
        "ycolor", 8, [](YXMLItem& preset, int32_t index) { preset.SetAttribute("value", kColors[index]); });
    auto window = std::make_unique<YWindow>(YString(), "Colors");
    auto& editor = window->Add<YColorEditor>("editor", YColor{});
    editor.SetCaption("Color");
    window->SetClientControl(&editor);
    return window;
}

std::unique_ptr<YControl> MakeStyleWindow()
{
    FillLibrary("ybasestyleconfiguration", 4, [](YXMLItem& preset, int32_t index) {
        for (int32_t i = 0; i < 4; ++i) {
            // Neighbouring presets overlap: the first takes colours 0 to 3, the last 3 to 6. With
            // eight colours, more than five presets would read past the end.
            preset.SetAttribute("value" + IntegerToString(i), kColors[index + i]);
        }
    });
    // The cast requires the default style to be a YBaseStyle.
    return std::make_unique<YBaseStyleConfiguration>(
        nullptr, static_cast<YBaseStyle&>(YWindows::Get().GetDefaultStyle()));
}

std::unique_ptr<YControl> MakeEnvelopeEditor()
{
    FillLibrary("yenvelope", 12, [](YXMLItem& preset, int32_t index) {
        YEnvelope curve;
        // Even presets run from 0 to 1 and odd ones from 1 to 0.
        curve.AddEndPoints(index % 2, 1 - index % 2);
        curve.points[0]->type = static_cast<YEnvelopePointType>(index);
        curve.points[0]->c = index < 7 ? 0.6 : 0.22;
        curve.Store({YStoreMode::Store, preset});
    });
    // Static because the editor is given a reference and outlives this function.
    static YEnvelope envelope;
    return std::make_unique<YEnvelopeEditor>(YString(), "Edit signal shape", envelope, nullptr);
}

void OpenPresets(YDesktopDriver& desktop) { desktop.Click("Presets"); }

const YGalleryPage colors("preset-colors", MakeColorEditor, OpenPresets);
const YGalleryPage styles("preset-styles", MakeStyleWindow, OpenPresets);
const YGalleryPage envelopes("preset-envelopes", MakeEnvelopeEditor, OpenPresets);

} // namespace
