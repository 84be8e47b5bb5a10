#include "gui/presets/PresetBar.h"

#include "core/text/ColorText.h"
#include "gui/dialogs/YColorEditor.h"
#include "gui/generators/YEnvelopeEditor.h"
#include "gui/lists/YListBox.h"
#include "gui/presets/PresetGains.h"
#include "gui/presets/YMorphWindow.h"
#include "gui/window/YStyle.h"
#include "plugin/YAudioPlugin.h"
#include "presets/YMorphTarget.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/presets/LibraryFolder.h"
#include "tests/presets/XMLTexts.h"

namespace {

struct Target final : YPresetTarget {
    bool LoadPreset(YXMLItem& preset, YControlLink*) override
    {
        loaded += ToStd(preset.GetAttribute("name"));
        return true;
    }
    bool AddPreset(YXMLItem& preset, int32_t, YControlLink*, bool) override
    {
        preset.SetAttribute("name", "new");
        return true;
    }
    std::string loaded;
};

class PresetBar : public testing::Test {
protected:
    ~PresetBar() noexcept override { }

    YWindow& Open(YPresetsClick click = YPresetsClick::OpensWindow)
    {
        files.Write("Testpresets.xml",
            R"(<p><preset name="a"/><preset name="b"/><Directory Name="X"><preset name="c"/></Directory></p>)");
        return desktop.Show([&](YWindow& window) {
            window.SetCaption("Host");
            window.minClientSize = {500, 100};
            CreatePresetBar(manager, window, YPresetNavigation::With, click);
        });
    }

    void ClickInBar(const char* button)
    {
        for (const YControl* child : desktop.Find("Presets").parent->children) {
            if (child->name == button) {
                return desktop.Click(*child);
            }
        }
    }

    LibraryFolder files;
    YEnvelope envelope;
    Target target;
    YSharedValue<int32_t> index = 0;
    YPresetManager manager{"Test", target, index};
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
};

TEST_F(PresetBar, StepsThroughTheLibraryAndLoadsAtRandomWithCtrl)
{
    Open();
    ClickInBar("Button1");
    ClickInBar("Button2");
    ClickInBar("Button2");
    EXPECT_EQ(target.loaded, "cab");

    desktop.Click("Presets", YKey::Ctrl);
    EXPECT_EQ(target.loaded.size(), 4u);
    EXPECT_FALSE(manager.presetWindow);
}

TEST_F(PresetBar, ItsWindowGoesWithTheHost)
{
    YWindow& host = Open();
    desktop.Click("Presets");
    EXPECT_TRUE(desktop.IsShown("Testpresets"));
    desktop.Run([&] { OpenPresetWindow(manager, host); });
    EXPECT_EQ(desktop.GetShownWindows().size(), 2u);
    desktop.Run([&] { delete &host; });
    EXPECT_FALSE(manager.presetWindow);
}

TEST_F(PresetBar, ItsMenuLoadsAddsAndLeadsToTheWindow)
{
    Open(YPresetsClick::OpensMenu);
    const auto choose = [&](int32_t row) {
        desktop.Click("Presets");
        auto& menu = dynamic_cast<YListBoxBase&>(desktop.GetTopWindow());
        const YRect rect = desktop.Run([&] { return menu.GetItemRect(row); });
        desktop.Click({menu, YPoint{rect.left + 5, rect.top + 5}});
    };
    choose(1);
    EXPECT_EQ(target.loaded, "b");
    EXPECT_EQ(index, 0);
    choose(2);
    EXPECT_NE(files.Read("Testpresets.xml").find("\"new\""), std::string::npos);
    choose(4);
    EXPECT_TRUE(desktop.IsShown("Testpresets"));
}

TEST_F(PresetBar, TheColorEditorLoadsItsPresetsAndShowsThemAsSwatches)
{
    files.Write("ycolorpresets.xml", R"(<p><preset value="000000"/><preset value="10203080"/></p>)");
    YColorEditor* editor = nullptr;
    desktop.Show([&](YWindow& window) {
        editor = &window.Add<YColorEditor>("editor", YColor{});
        editor->SetCaption("Color");
        window.SetClientControl(editor);
    });
    ClickInBar("Button3");
    EXPECT_EQ(ColorToHexText(editor->GetColor()), "10203080");

    const YContentRef caption =
        desktop.Run([&] { return editor->GetPresetCaption(Parse(R"(<preset value="A0B0C0"/>)"), nullptr); });
    EXPECT_EQ(ColorToHexText(caption->bitmap->GetRow(23)[47]), "A0B0C0FF");
}

TEST_F(PresetBar, TheEnvelopeEditorListsAndLoadsPresetsOfItsRanges)
{
    envelope.AddEndPoints(0.25, 1);
    auto& editor = desktop.Show<YEnvelopeEditor>("envelope", "Envelope", envelope, nullptr);
    desktop.Run([&] {
        YPresetLibrary library = YPresetManager("yenvelope", target, index).GetLibrary();
        library.Change([&] {
            library.root.AddSubItem("preset").SetAttribute("maxy", "4");
            editor.graph.StoreToPreset(library.root.AddSubItem("preset"));
        });
        envelope.points[0]->y = 0.75;
    });
    ClickInBar("Button2");
    EXPECT_EQ(envelope.points[0]->y, 0.25);
    desktop.Click("Presets");
    EXPECT_EQ(desktop.Find<YListBox>("listbox").GetItemCount(), 1);
}

TEST_F(PresetBar, TheGainBatchStoresEachPresetUntilTheSoundStops)
{
    struct Plugin : YAudioPlugin {
        void Process(float* const*, float* const*, int32_t) override { }
        bool ApplyGainCorrection(double) override { return ++corrections < 3; }
        int32_t corrections = 0;
    } plugin;
    YWindow& host = Open();
    desktop.Run([&] { ProcessPresetGains(plugin, manager, &host); });
    desktop.AdvanceClock(4000);
    EXPECT_EQ(plugin.corrections, 0);
    for (int32_t i = 0; i < 3; ++i) {
        desktop.AdvanceClock(5000);
    }
    EXPECT_EQ(target.loaded, "abc");
    EXPECT_TRUE(desktop.IsShown("No sound has been processed."));
    desktop.PressKey(YKeyCode::Escape);

    std::string names;
    YPresetLibrary library = manager.GetLibrary();
    for (const YXMLItem* preset : library.ReadPresets()) {
        names += ToStd(preset->GetAttribute("name"));
    }
    EXPECT_EQ(names, "newnewc");
}

struct Slots final : YMorphTarget {
    int32_t BeginMorph() override { return active; }
    void ApplyMorph(double x, double y) override { blend = {x, y}; }
    void EndMorph(YMorphEnd how) override { end = how; }

    int32_t active = 0;
    std::pair<double, double> blend{-1, -1};
    std::optional<YMorphEnd> end;
};

TEST(MorphWindow, BlendsWhileDraggedAndEndsAsTheUserSays)
{
    const struct {
        int32_t slot;
        std::vector<const char*> clicks;
        YMorphEnd end;
    } cases[] = {{1, {"cancelbutton"}, YMorphEnd::Restore}, {1, {"okbutton", "Yes"}, YMorphEnd::KeepAsSlotE},
        {3, {"okbutton", "No"}, YMorphEnd::Keep}, {5, {"okbutton"}, YMorphEnd::Keep}};
    Slots slots;
    YDesktopDriver desktop;
    for (const auto& [slot, clicks, end] : cases) {
        slots = {};
        slots.active = slot;
        desktop.Run([&] { OnPresetMorph(slots, nullptr); });
        auto& pad = desktop.Find<YMorphWindow>("ABCDEditor");
        const YTarget marker(pad, desktop.Run([&] { return pad.GetMarkerCenter(); }));
        desktop.Click(marker);
        EXPECT_EQ(slots.blend.first, -1) << "grabbing moves nothing";
        desktop.DragBy(marker, {-pad.size.x, pad.size.y});
        EXPECT_EQ(slots.blend, std::pair(0.0, 1.0));
        desktop.Click({pad, YPoint{pad.clientRect.left + 7, pad.clientRect.top + 7}});
        EXPECT_EQ(slots.blend, std::pair(0.0, 0.0));
        for (const char* button : clicks) {
            desktop.Click(button);
        }
        EXPECT_EQ(slots.end, end);
    }
}

} // namespace
