/*
 * Drives the preset bar and what opens from it with clicks, keys and clock moves on a simulated
 * desktop, then checks the files, pixels and recorded calls. Tests write a small preset file
 * first, since the bar, its menu and its window work on what is stored there. Loading goes through
 * the manager to a recording target, or straight into the colour, style or envelope being edited.
 * Gain processing and morphing have targets of their own, and their dialogs are started so that
 * the test can go on clicking while they are open.
 */
#include "gui/presets/PresetBar.h"

#include "core/text/ColorText.h"
#include "gui/dialogs/YBaseStyleConfiguration.h"
#include "gui/dialogs/YColorEditor.h"
#include "gui/generators/YEnvelopeEditor.h"
#include "gui/lists/YListBox.h"
#include "gui/presets/PresetFormats.h"
#include "gui/presets/PresetGains.h"
#include "gui/presets/YMorphWindow.h"
#include "gui/style/YBaseStyle.h"
#include "gui/widgets/YButton.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindows.h"
#include "plugin/YAudioPlugin.h"
#include "presets/YMorphTarget.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/presets/LibraryFolder.h"
#include "tests/presets/XMLTexts.h"

#include <random>

namespace {

// Records instead of applying: the names are strung together, so that "cab" shows both which
// presets were loaded and in what order. Stored presets are named "new", which tells them from
// those in the file.
struct Target final : YPresetTarget, YEventTarget {
    bool LoadPreset(YXMLItem& preset, YControlLink*) override
    {
        loaded += ToStd(preset.GetAttribute("name"));
        last = preset;
        // A refused preset has been recorded all the same. With no name set, every load succeeds.
        return refused.IsEmpty() || preset.GetAttribute("name") != refused;
    }
    bool AddPreset(YXMLItem& preset, int32_t, YControlLink*, bool) override
    {
        preset.SetAttribute("name", "new");
        return true;
    }
    void CountChange() { ++changeCount; }

    std::string loaded;
    YXMLItem last;
    YString refused;
    int32_t changeCount = 0;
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

    // Searches only next to "Presets", because other windows may have buttons of the same name.
    // Without a match nothing is clicked, and the test fails at its next expectation.
    void ClickInBar(const char* button)
    {
        for (const YControl* child : desktop.Find("Presets").parent->children) {
            if (child->name == button) {
                return desktop.Click(*child);
            }
        }
    }

    // The pictures of the open preset window
    std::vector<const YBitmap*> GetPictures()
    {
        // The bitmaps still belong to the list's items, so the pointers are good only as long as
        // those items are.
        std::vector<const YBitmap*> pictures;
        for (const YListBoxItem* item : desktop.Find<YListBox>("listbox").GetItems()) {
            pictures.push_back(item->GetContent()->bitmap);
        }
        return pictures;
    }
    void PressUnderList(const char* button)
    {
        desktop.Click(desktop.Find<YButton>(button, &desktop.Find("listbox")));
    }

    LibraryFolder files;
    YEnvelope envelope;
    Target target;
    YSharedValue<int32_t> index = 0;
    // Stands below the target and the index because members are built in this order and the
    // constructor is given both.
    YPresetManager manager{"Test", target, index};
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
};

TEST_F(PresetBar, StepsThroughTheLibraryAndLoadsAtRandomWithCtrl)
{
    Open();
    // The index starts at 0, preset "a". One step back wraps round to "c", which lies in the
    // folder, and two steps forward wrap to "a" and reach "b".
    ClickInBar("Button1");
    ClickInBar("Button2");
    ClickInBar("Button2");
    EXPECT_EQ(target.loaded, "cab");

    desktop.Click("Presets", YKey::Ctrl);
    // Which preset comes is left to chance, so only the length is compared: three names before,
    // one more now.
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

TEST_F(PresetBar, ItsWindowIsNotReplacedDuringAQuestion)
{
    YWindow& host = Open();
    desktop.Click("Presets");
    PressUnderList("delete");
    // Turns false if the window is destroyed. The question belongs to that window, so opening the
    // presets again must leave it alone until "Yes" has been answered.
    const YControlWatch asking(&desktop.Find("Testpresets"));
    desktop.Run([&] { OpenPresetWindow(manager, host); });
    ASSERT_TRUE(asking);
    desktop.Click("Yes");
    EXPECT_EQ(files.Read("Testpresets.xml").find("\"a\""), std::string::npos);
}

TEST_F(PresetBar, ItsMenuLoadsAddsAndLeadsToTheWindow)
{
    Open(YPresetsClick::OpensMenu);
    const auto choose = [&](int32_t row) {
        desktop.Click("Presets");
        // The cast throws if anything but the menu is on top, so a menu that failed to open ends
        // the test here.
        auto& menu = dynamic_cast<YListBoxBase&>(desktop.GetTopWindow());
        const YRect rect = desktop.Run([&] { return menu.GetItemRect(row); });
        desktop.Click({menu, YPoint{rect.left + 5, rect.top + 5}});
    };
    choose(1);
    EXPECT_EQ(target.loaded, "b");
    // Loading from the menu leaves the shared index alone, although "b" is the second preset.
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
        editor->OnChange.AddHandler<&Target::CountChange>(&target);
        window.SetClientControl(editor);
    });
    ClickInBar("Button3");
    EXPECT_EQ(ColorToHexText(editor->GetColor()), "10203080");
    EXPECT_EQ(target.changeCount, 1);

    desktop.Click("Presets");
    PressUnderList("add");
    desktop.Click("Presets");
    const auto pictures = GetPictures();
    ASSERT_EQ(pictures.size(), 3u);
    // Opposite corners are read, the first pixel of one swatch and column 47 of row 23 in another,
    // so the colour has to fill the picture. A preset without alpha digits counts as opaque.
    EXPECT_EQ(ColorToHexText(pictures[0]->GetRow(0)[0]), "000000FF");
    EXPECT_EQ(ColorToHexText(pictures[2]->GetRow(23)[47]), "10203080");
}

TEST_F(PresetBar, RandomMakesSettingsFromThePresets)
{
    // Both presets hold the same value, so whatever is drawn from them has to be 7.
    files.Write("Testpresets.xml", R"(<p><preset name="a" v="7"/><preset name="a" v="7"/></p>)");
    desktop.Show([&](YWindow& window) {
        window.SetCaption("Host");
        window.minClientSize = {500, 100};
        CreateRandomButton(manager, window);
    });
    desktop.Click("Random");
    EXPECT_EQ(target.last.GetAttribute("v"), "7");
}

TEST_F(PresetBar, BothStyleWindowsLoadAddAndShowMainColors)
{
    auto& style = static_cast<YBaseStyle&>(YWindows::Get().GetDefaultStyle());
    YWindow& host = Open();
    // The first round names the base class in the call and so bypasses the override that the
    // second round runs. The file is written anew each time because adding a preset extends it.
    for (const bool isBase : {true, false}) {
        files.Write("ybasestyleconfigurationpresets.xml", R"(<p><preset value0="804020"/></p>)");
        const YString second = ColorToHexText(style.GetMainColors()[1]);
        const YColor before = desktop.GetPixel({host, YPoint{20, 90}});
        desktop.Begin([&] {
            return isBase ? style.YBaseStyle::ShowConfigurationWindow(&host)
                          : style.ShowConfigurationWindow(&host);
        });
        ClickInBar("Button2");
        EXPECT_EQ(ColorToHexText(style.GetMainColors()[0]), "804020FF");
        EXPECT_EQ(ColorToHexText(style.GetMainColors()[1]), second) << "the preset has none";
        EXPECT_FALSE(desktop.TakePicture(host).GetRow(90)[20] == before) << "all windows show it";

        desktop.Click("Presets");
        PressUnderList("add");
        desktop.Click("Presets");
        const auto pictures = GetPictures();
        ASSERT_EQ(pictures.size(), 2u);
        // The two colours meet between columns 23 and 24. The first preset has no second colour
        // and shows black there, while the added one holds both.
        EXPECT_EQ(ColorToHexText(pictures[0]->GetRow(0)[24]), "000000FF");
        EXPECT_EQ(ColorToHexText(pictures[1]->GetRow(0)[23]), "804020FF");
        EXPECT_EQ(ColorToHexText(pictures[1]->GetRow(0)[24]), second);
        desktop.PressKey(YKeyCode::Escape);
        // Cancelling has to put the old colours back. Otherwise the next round would find the
        // pixel already in the preset's colour and see no change.
        desktop.Click("cancel");
    }
}

TEST_F(PresetBar, BothEnvelopeEditorsKeepCurvesAndListThoseOfTheirRanges)
{
    // How high the curve starts, from 0 to 1
    const auto getStart = [](const YBitmap& picture) {
        // Finds the row with the highest alpha in column 2, leaving out the top and bottom rows;
        // of equal rows the upper one wins. In a picture 24 rows high, row 18 gives 1 - 18 / 24 =
        // 0.25.
        int32_t strongest = 1;
        for (int32_t y = 1; y < picture.GetHeight() - 1; ++y) {
            strongest = picture.GetRow(y)[2].alpha > picture.GetRow(strongest)[2].alpha ? y : strongest;
        }
        return 1 - strongest / static_cast<double>(picture.GetHeight());
    };
    envelope.AddEndPoints(0, 0);
    for (const bool isWindow : {true, false}) {
        files.Write("yenvelopepresets.xml", R"(<p><preset maxy="4"/></p>)");
        envelope.points[0]->y = 0.25;
        // Stays null in the round with the editor window, where the window itself reports the
        // changes.
        YControl* editor = nullptr;
        YWindow& window = isWindow
            ? desktop.Show<YEnvelopeEditor>("envelope", "Envelope", envelope, nullptr)
            : desktop.Show([&](YWindow& host) {
                  editor = &host.Add<YEnvelopeEditorControl>("shape", &envelope, nullptr);
                  editor->SetCaption("Shape");
                  host.SetClientControl(editor);
                  host.minClientSize = {400, 200};
              });
        desktop.Run([&] { (editor ? editor : &window)->OnChange.AddHandler<&Target::CountChange>(&target); });
        desktop.Click("Presets");
        PressUnderList("add");

        // Moves the curve away from the stored 0.25, so that only a load can bring that value
        // back.
        envelope.points[0]->y = 0.75;
        ClickInBar("Button2");
        EXPECT_EQ(envelope.points[0]->y, 0.25) << "the first preset has another range";

        envelope.points[0]->y = 0.75;
        target.changeCount = 0;
        desktop.Click("Presets");
        const auto pictures = GetPictures();
        ASSERT_EQ(pictures.size(), 1u);
        EXPECT_NEAR(getStart(*pictures[0]), 0.25, 0.06);
        PressUnderList("load");
        EXPECT_EQ(envelope.points[0]->y, 0.25);
        EXPECT_EQ(target.changeCount, 1);
        // The preset window must go along with its owner, which is why no window at all may be
        // left.
        desktop.Run([&] { delete &window; });
        EXPECT_TRUE(desktop.GetShownWindows().empty());
    }
}

TEST(StepPreset, HoldsAllValuesAndTheTypesOfTheStepsInUse)
{
    float values[32] = {0.25f};
    // The last value lies far beyond the count of 2 and must be stored nonetheless, whereas the
    // third type is not: its attribute reads as empty.
    values[31] = -1;
    int8_t types[] = {3, 1, 2};
    YXMLItem withTypes, without;
    StoreStepPreset(withTypes, 2, values, types);
    StoreStepPreset(without, 2, values, nullptr);
    const std::pair<const char*, const char*> expected[] = {{"Count", "2"}, {"Item0", "0.250000"},
        {"Item31", "-1.000000"}, {"Types0", "3"}, {"Types1", "1"}, {"Types2", ""}};
    for (const auto& [name, text] : expected) {
        EXPECT_EQ(ToStd(withTypes.GetAttribute(name)), text) << name;
    }
    EXPECT_FALSE(without.HasAttribute("Types0"));
}

class PresetGains : public PresetBar {
protected:
    struct Plugin : YAudioPlugin {
        void Process(float* const*, float* const*, int32_t) override { }
        // Reports success each time, so a processed preset gets stored and shows up as "new".
        bool ApplyGainCorrection(double) override { return true; }
    };

    ~PresetGains() noexcept override { }

    YAnswer<bool> Begin()
    {
        return desktop.Begin([&] {
            ProcessPresetGains(plugin, manager, &host, [] { return false; });
            return true;
        });
    }
    std::string GetNames() // "new" for those that were stored
    {
        std::string names;
        YPresetLibrary library = manager.GetLibrary();
        for (const YXMLItem* preset : library.ReadPresets()) {
            names += ToStd(preset->GetAttribute("name")) + " ";
        }
        return names;
    }

    Plugin plugin;
    YWindow& host = Open();
};

TEST_F(PresetGains, SkipsWhatDidNotLoadOrWasLeftMeanwhile)
{
    target.refused = "a";
    const auto ended = Begin();
    // "a" was refused, so the processing is at "b" without the clock having moved. Setting the
    // index back to 0 then acts as a user choosing another preset, and "b" is not stored.
    EXPECT_EQ(index, 1);
    index = 0;
    desktop.AdvanceClock(5000);
    // Each preset takes 5 seconds. "b" ends at 5, so "c" is still running at 9 and is stored at
    // 10.
    desktop.AdvanceClock(4000);
    EXPECT_EQ(GetNames(), "a b c ");
    desktop.AdvanceClock(1000);
    EXPECT_EQ(GetNames(), "a b new ");
    EXPECT_TRUE(ended.IsGiven());
}

TEST_F(PresetGains, CancelFinishesThePresetAtHand)
{
    const auto ended = Begin();
    desktop.AdvanceClock(5000);
    // "a" is done and "b" has begun. Its 5 seconds still run to the end and it is stored, but "c"
    // is not started.
    desktop.Click("cancel");
    desktop.Click("Yes");
    desktop.AdvanceClock(5000);
    EXPECT_TRUE(desktop.IsShown("Processing has been cancelled."));
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_TRUE(ended.IsGiven());
    EXPECT_EQ(GetNames(), "new new c ");
}

TEST_F(PresetGains, AClosingEditorEndsItAtOnce)
{
    const auto ended = Begin();
    desktop.AdvanceClock(5000);
    // The answer has to be there by the time the callback runs. "b" was under way and is dropped,
    // so the further 5 seconds change nothing.
    YGUIThread::CallToClose(nullptr, [&] { EXPECT_TRUE(ended.IsGiven()); });
    desktop.AdvanceClock(5000);
    EXPECT_EQ(GetNames(), "new b c ");
}

// Records the calls of the morph window. A blend lies between 0 and 1, so -1 means that none has
// been applied, and an empty end means that the morph still runs.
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
    // y grows downwards: slot 1 starts at the top right, slot 3 at the bottom right and slot 5 in
    // the centre. Keeping the result brings up a question for the first two but not for slot 5.
    const struct {
        int32_t slot;
        std::vector<const char*> clicks;
        YMorphEnd end;
        double x, y; // where the marker begins
    } cases[] = {{1, {"cancelbutton"}, YMorphEnd::Restore, 1, 0},
        {1, {"okbutton", "Yes"}, YMorphEnd::KeepAsSlotE, 1, 0},
        {3, {"okbutton", "No"}, YMorphEnd::Keep, 1, 1}, {5, {"okbutton"}, YMorphEnd::Keep, 0.5, 0.5}};
    Slots slots;
    YDesktopDriver desktop;
    for (const auto& [slot, clicks, end, x, y] : cases) {
        slots = {};
        slots.active = slot;
        desktop.Run([&] { OnPresetMorph(slots, nullptr); });
        auto& pad = desktop.Find<YMorphWindow>("ABCDEditor");
        const YTarget marker(pad, desktop.Run([&] { return pad.GetMarkerCenter(); }));
        // The marker's centre stays some pixels inside the edge, hence the wide tolerance.
        EXPECT_NEAR(marker.point->x, pad.clientRect.left + x * pad.clientRect.GetWidth(), 10);
        EXPECT_NEAR(marker.point->y, pad.clientRect.top + y * pad.clientRect.GetHeight(), 10);
        desktop.Click(marker);
        EXPECT_EQ(slots.blend.first, -1) << "grabbing moves nothing";
        // A drag by the pad's full size overshoots from each starting place, so the blend has to
        // stop at the left and bottom edges.
        desktop.DragBy(marker, {-pad.size.x, pad.size.y});
        EXPECT_EQ(slots.blend, std::pair(0.0, 1.0));
        // 7 pixels from the corner is nearer than the marker can get, so the blend is clamped to 0
        // on both axes.
        desktop.Click({pad, YPoint{pad.clientRect.left + 7, pad.clientRect.top + 7}});
        EXPECT_EQ(slots.blend, std::pair(0.0, 0.0));
        for (const char* button : clicks) {
            desktop.Click(button);
        }
        EXPECT_EQ(slots.end, end);
    }
}

TEST(MorphWindow, ItsMarkerStaysUnderThePointerThroughRandomDrags)
{
    Slots slots;
    YDesktopDriver desktop;
    auto& pad = desktop.Show<YMorphWindow>(slots, 4, nullptr);
    const auto getMarker = [&] { return desktop.Run([&] { return pad.GetMarkerCenter(); }); };
    const YRect& area = pad.clientRect;
    // A fixed seed repeats the same drags in each run, so a failing round can be reproduced.
    std::mt19937 random(20);
    const auto draw = [&](int32_t from, int32_t to) {
        return std::uniform_int_distribution(from, to)(random);
    };
    for (int32_t round = 0; round < 40; ++round) {
        const YPoint marker = getMarker();
        const YPoint distance{draw(-200, 200), draw(-200, 200)};
        // The marker is grabbed up to 5 pixels off its centre and must keep that offset, so it
        // moves by the distance and does not jump to the pointer.
        desktop.DragBy({pad, marker + YPoint{draw(-5, 5), draw(-5, 5)}}, distance);
        EXPECT_NEAR(getMarker().x, std::clamp(marker.x + distance.x, area.left + 8, area.right - 7), 1);
        EXPECT_NEAR(getMarker().y, std::clamp(marker.y + distance.y, area.top + 8, area.bottom - 7), 1);
        // The centre travels 16 pixels less than the width. In an area 216 wide, a marker 108 from
        // the left gives (108 - 8) / 200 = 0.5.
        EXPECT_NEAR(slots.blend.first, (getMarker().x - area.left - 8.0) / (area.GetWidth() - 16), 0.01);
    }
}

} // namespace
