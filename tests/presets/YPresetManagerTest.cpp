/*
 * Checks how a preset manager steps through its library, loads, mixes and saves presets, and takes
 * in an old library. The manager reads the file, hands a preset to the Target and keeps the
 * position in the Target's currentPresetIndex. News of a loaded preset goes through
 * GlobalEventProcessor, so tests must run the events before they look at told and drawn.
 */
#include "presets/YPresetManager.h"

#include "tests/presets/LibraryFolder.h"
#include "tests/presets/XMLTexts.h"

#include "dsp/generator/YSignalGenerator.h"
#include "presets/YControlLink.h"
#include "presets/YPresetTarget.h"
#include "presets/YSignalGeneratorPresets.h"

namespace {

// Notes what it is told to load, and takes over the number that a preset brings.
class Target : public YEventTarget, public YPresetTarget, public YControlLink {
public:
    bool LoadPreset(YXMLItem& preset, YControlLink*) override
    {
        loaded = ToXML(preset);
        // A wrong position on purpose: the tests find the right one afterwards only if the manager
        // sets it again after loading.
        currentPresetIndex = -100;
        return accepts;
    }
    bool AddPreset(YXMLItem& preset, int32_t count, YControlLink* owner, bool replacing) override
    {
        // Leads to PresetNameQuestion, which the tests set to play the user.
        return AskNewPresetName(preset, count, owner, replacing);
    }
    bool Suits(const YXMLItem& preset) const override { return preset.GetAttribute("other").IsEmpty(); }
    void Invalidate() override { ++drawn; }
    // Counts a notice only if it names this target as its sender.
    void OnLoaded(YOnNotifyParams& params) { told += params.sender == this; }

    YSharedValue<int32_t> currentPresetIndex = 0;
    bool accepts = true;
    std::string loaded;
    int drawn = 0;
    int told = 0;
};

class YPresetManagerTest : public testing::Test {
protected:
    YPresetManagerTest()
    {
        manager.refreshControl = &target;
        manager.OnPresetLoaded.AddHandler<&Target::OnLoaded>(&target);
    }
    // The question is global and would otherwise answer in later tests too.
    ~YPresetManagerTest() noexcept override { PresetNameQuestion = nullptr; }

    const LibraryFolder folder;
    Target target;
    // Declared after the target because it is built from it and from its index; it is also
    // destroyed first.
    YPresetManager manager{"Test", target, target.currentPresetIndex};
};

} // namespace

TEST_F(YPresetManagerTest, StepsThroughTheLibrary)
{
    // The numbers show the order: presets of a folder come before those of its subfolders, so the
    // second one at the root is 1 although a folder stands before it.
    folder.Write("Testpresets.xml",
        R"(<r><preset n="0"/><Directory><preset n="2"/><Directory><preset n="3"/></Directory></Directory>)"
        R"(<preset n="1"/><Directory><preset n="4"/></Directory></r>)");
    struct Case {
        int32_t current;
        int32_t offset;
        int32_t expected;
    };
    // Positions wrap around the 5 presets, also from outside the range: 7 + 1 = 8 gives 3, and -1
    // - 1 = -2 gives 3. INT32_MAX + 1 = 2147483648 gives 3 as well, which needs a sum wider than
    // 32 bits.
    for (const Case& step : std::initializer_list<Case>{{0, 1, 1}, {1, 1, 2}, {4, 1, 0}, {0, -1, 4},
             {7, 1, 3}, {-1, 1, 0}, {-1, -1, 3}, {0, -1000, 0}, {INT32_MAX, 1, 3}}) {
        target.currentPresetIndex = step.current;
        EXPECT_TRUE(manager.LoadPresetAtOffset(nullptr, step.offset));
        EXPECT_EQ(target.currentPresetIndex, step.expected) << step.current << " and " << step.offset;
        EXPECT_EQ(target.loaded, "<preset n=\"" + std::to_string(step.expected) + "\"/>");
    }
    EXPECT_TRUE(manager.LoadRandomPreset(nullptr));
    EXPECT_EQ(target.loaded, "<preset n=\"" + std::to_string(target.currentPresetIndex) + "\"/>");
}

TEST_F(YPresetManagerTest, PassesOverThePresetsOfOtherTargets)
{
    folder.Write("Testpresets.xml",
        R"(<r><preset other="1"/><preset n="1"/><preset other="1"/><preset other="1"/><preset n="4"/></r>)");
    // Unsuitable presets are skipped in the direction of the step: from 0 back to 4, from 4
    // forward past 0 to 1, and from 1 back past 0 to 4.
    for (const int32_t expected : {4, 1, 4}) {
        EXPECT_TRUE(manager.LoadPresetAtOffset(nullptr, expected == 4 ? -1 : 1));
        EXPECT_EQ(target.currentPresetIndex, expected);
    }
    EXPECT_TRUE(manager.LoadPresetAtOffset(nullptr, -1));
    EXPECT_EQ(target.currentPresetIndex, 1);
    for (int i = 0; i < 20; ++i) {
        EXPECT_TRUE(manager.LoadRandomPreset(nullptr));
        // Of the positions 0 to 4 just 1 and 4, the suitable ones, leave a remainder of 1.
        EXPECT_EQ(target.currentPresetIndex % 3, 1);
    }

    folder.Write("Testpresets.xml", R"(<r><preset other="1"/></r>)");
    // The search has to end after a full round when no preset suits.
    EXPECT_FALSE(manager.LoadPresetAtOffset(nullptr, 1));
    EXPECT_FALSE(manager.LoadRandomPreset(nullptr));
}

TEST_F(YPresetManagerTest, StepsPastADamagedPreset)
{
    folder.Write(
        "Testpresets.xml", R"(<r><preset n="0"/><preset compressed="1">AB12</preset><preset n="2"/></r>)");
    // The position moves to 1 although loading throws. If it stayed at 0, the next step would meet
    // the same damaged preset again.
    EXPECT_THROW(manager.LoadPresetAtOffset(nullptr, 1), YException);
    EXPECT_EQ(target.loaded, "");
    EXPECT_TRUE(manager.LoadPresetAtOffset(nullptr, 1));
    EXPECT_EQ(target.loaded, R"(<preset n="2"/>)");
}

TEST_F(YPresetManagerTest, TellsOnlyOfPresetsThatWereTaken)
{
    folder.Write("Testpresets.xml", R"(<r><preset n="0"/><preset n="1"/></r>)");
    target.accepts = false;
    // The result tells that a preset was found and offered, not that the target took it.
    EXPECT_TRUE(manager.LoadPresetAtOffset(nullptr, 1));
    EXPECT_EQ(target.currentPresetIndex, 1) << "the next step goes on from here";
    EXPECT_EQ(manager.RandomizeFromPresets(), 0);
    GlobalEventProcessor.ExecuteEvents();
    EXPECT_EQ(target.told + target.drawn, 0);

    target.accepts = true;
    // Returns the number of presets it could choose from, or 0 as above when the target refuses
    // the mixture.
    EXPECT_EQ(manager.RandomizeFromPresets(), 2);
    EXPECT_NE(target.loaded.find("<ActivePreset Edit=\"1\"/>"), std::string::npos) << target.loaded;
    EXPECT_EQ(target.told, 0) << "not before the events run";
    GlobalEventProcessor.ExecuteEvents();
    EXPECT_EQ(target.told, 1);
    EXPECT_EQ(target.drawn, 1);
}

TEST_F(YPresetManagerTest, DoesNothingWithoutPresets)
{
    const auto expectNothing = [&](const char* library) {
        EXPECT_FALSE(manager.LoadPresetAtOffset(nullptr, 1)) << library;
        EXPECT_FALSE(manager.LoadRandomPreset(nullptr)) << library;
        EXPECT_EQ(manager.RandomizeFromPresets(), 0) << library;
    };
    expectNothing("no file");
    for (const char* text : {"", "<r/>", "<r><preset"}) {
        folder.Write("Testpresets.xml", text);
        expectNothing(text);
    }
    EXPECT_EQ(target.loaded, "");
    // LoadPreset would have left another value here, so the target was not called at all.
    EXPECT_EQ(target.currentPresetIndex, 0);
}

TEST_F(YPresetManagerTest, SavesAPresetUnderTheNameThatTheUserGives)
{
    manager.SaveNewPreset();
    EXPECT_FALSE(std::filesystem::exists(folder.GetPath("Testpresets.xml"))) << "nobody could be asked";

    // Empties the proposal first, then gives a name.
    PresetNameQuestion = [](YString& name, YControlLink*) {
        // An empty name makes the manager ask again. The second question must not propose "Preset
        // 1" once more, or this would empty it forever.
        name = name == "Preset 1" ? "" : "Mine";
        return true;
    };
    manager.SaveNewPreset();
    YPresetLibrary library = manager.GetLibrary();
    ASSERT_EQ(library.ReadPresets().GetCount(), 1);
    EXPECT_EQ(library.ReadPresets()[0]->GetAttribute("name"), "Mine");

    const std::string saved = folder.Read("Testpresets.xml");
    // Answering false cancels, and the library stays as it was.
    PresetNameQuestion = [](YString&, YControlLink*) { return false; };
    manager.SaveNewPreset();
    EXPECT_EQ(folder.Read("Testpresets.xml"), saved);
}

TEST_F(YPresetManagerTest, TakesInTheLibraryOfOlderVersions)
{
    const std::string old = R"(<r><preset name="a" x="2"/><preset name="b"/></r>)";
    // The old library lies one folder above the current one.
    folder.Write("../Testpresets.xml", old);
    manager.GetLibrary();
    EXPECT_EQ(folder.Read("../Testpresets.xml"), old) << "without a library to take it in";

    folder.Write("Testpresets.xml", R"(<r><preset name="a" x=)");
    manager.GetLibrary();
    EXPECT_EQ(folder.Read("../Testpresets.xml"), old) << "the library is damaged";

    folder.Write("Testpresets.xml", R"(<r><preset name="a" x="1"/></r>)");
    // Takes the first backup name, so the old file has to move to the next one instead of
    // replacing this.
    folder.Write("../Testpresets.xml.bak", "other");
    YPresetLibrary library = manager.GetLibrary();
    EXPECT_TRUE(library.Read());
    // The a of the current library wins with x="1", and b is added with the stamp 0. The old a
    // with x="2" survives in the backup.
    EXPECT_EQ(ToXML(library.root), R"(<r><preset name="a" x="1"/><preset ExchangeIndex="0" name="b"/></r>)");
    EXPECT_FALSE(std::filesystem::exists(folder.GetPath("../Testpresets.xml")));
    EXPECT_EQ(folder.Read("../Testpresets.xml.bak"), "other");
    EXPECT_EQ(folder.Read("../Testpresets.xml.bak2"), old) << "its \"a\" is only there";
}

TEST_F(YPresetManagerTest, RestoresASignalGenerator)
{
    // Accepts the proposed name unchanged.
    PresetNameQuestion = [](YString&, YControlLink*) { return true; };
    YSignalGenerator generator;
    YSignalGeneratorPresets presets(generator);
    generator.shapePosition = 0.25;
    presets.manager.SaveNewPreset();
    generator.Compute();
    const float saved = generator.GetPeriod()[10];

    generator.shapePosition = 3;
    generator.Compute();
    // Without a difference here the last check would pass even if nothing were restored.
    ASSERT_NE(generator.GetPeriod()[10], saved);
    // With a single preset a step of 1 wraps around to it.
    EXPECT_TRUE(presets.manager.LoadPresetAtOffset(nullptr, 1));
    // Compute is not called here, so loading must have computed the period anew. The values can be
    // compared exactly because 0.25 has an exact binary form.
    EXPECT_EQ(generator.GetPeriod()[10], saved);
}
