/*
 * Runs the settings functions against real XML files below the user data folder. Settings common
 * to all plugins live in one shared file, while editor size, editor mode and default settings
 * belong to the product's own configuration. The fixture is itself the plugin that those functions
 * question, so a test steers them through its overrides and hasEditor. Expected results are
 * compared with the file's bytes as well as with the getters.
 */
#include "io/Configuration.h"

#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"

#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "io/YConfiguredPlugin.h"
#include "io/module/Module.h"
#include "io/xml/YStoreContext.h"

#include <fstream>
#include <thread>

class ConfigurationTest : public testing::Test, public YConfiguredPlugin {
protected:
    // This body runs before the members are destroyed, so the module is gone while the scratch
    // folder still exists.
    ~ConfigurationTest() override { DestroyModuleInstance(); }

    YString GetCompactName() const override { return "Harmonizer"; }
    YEditorMode GetDefaultEditorMode() const override { return YEditorMode::Buttons; }
    bool GetEditorSize(YEditorSize& size) const override
    {
        // The size is filled in even when the result is false, so a caller has to go by the
        // result.
        size = {800, 600};
        return hasEditor;
    }
    bool Store(const YStoreContext& context) override
    {
        context.item->SetAttribute("Depth", "7");
        return true;
    }

    void WriteFile(const YString& path, const std::string& text) const
    {
        // One test removes this folder altogether, so it is made again before a write.
        CreatePath(GetSystemFolder(YSystemFolder::UserData));
        // The temporary stream closes at the end of this statement, so the text is on disk when
        // the method returns. Binary mode keeps line ends as given.
        std::ofstream(Native(path), std::ios::binary) << text;
    }
    static std::string ReadFile(const YString& path)
    {
        std::ifstream file(Native(path), std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    static std::string Native(const YString& path)
    {
        return Machine::NativePath(path.ToWideChars().GetWideChars());
    }

    // Members are built in the order of declaration: the scratch folder is set up before the path
    // below is asked for.
    const ScratchFolder folder;
    const YString shared = GetAllPluginsConfigurationPath();
    bool hasEditor = false;
};

TEST_F(ConfigurationTest, HasDefaultsWithoutFiles)
{
    EXPECT_TRUE(IsConfirmationEnabled());
    EXPECT_FALSE(GetSurroundSetting());
    EXPECT_EQ(GetEditorMode(*this), YEditorMode::Buttons);
    EXPECT_EQ(GetDefaultSize(*this).width, 0);
    EXPECT_FALSE(FileExists(shared));
}

TEST_F(ConfigurationTest, ChangesOneSettingAndKeepsTheOthers)
{
    // Neither the missing quotes nor the lower-case name prevents reading, and 257 counts as true.
    WriteFile(shared, "<Configuration surround=257 Other=\"x\"/>");
    EXPECT_TRUE(GetSurroundSetting());
    SetConfirmationEnabled(false);
    EXPECT_FALSE(IsConfirmationEnabled());
    // The unknown attribute survives, and 257 is kept as it was instead of being reduced to 1.
    EXPECT_EQ(ReadFile(shared),
        "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n"
        "<Configuration ConfirmationEnabled=\"0\" Other=\"x\" surround=\"257\"/>\n");

    TabletMode = true;
    LoadTabletMode();
    EXPECT_TRUE(TabletMode) << "an absent setting changes nothing";
    StoreTabletMode();
    // Cleared between storing and loading, so that the true found afterwards can come from the
    // file alone.
    TabletMode = false;
    LoadTabletMode();
    EXPECT_TRUE(TabletMode);
    TabletMode = false;
}

TEST_F(ConfigurationTest, TwoInstancesThatWriteAtOnceKeepEachOthersSettings)
{
    // Both threads rewrite the same file, each for its own setting. The value flips every round,
    // so an overwritten change shows: if round 2 stores true and the other thread puts back what
    // it read in round 1, get() gives false.
    const auto keepsItsSetting = [](void (*set)(bool), bool (*get)()) {
        for (int32_t round = 0; round < 40; ++round) {
            set(round % 2 == 0);
            ASSERT_EQ(get(), round % 2 == 0) << round;
        }
    };
    // The jthread joins when it goes out of scope, before the fixture and its folder are
    // destroyed.
    const std::jthread other(keepsItsSetting, SetSurroundSetting, GetSurroundSetting);
    keepsItsSetting(SetConfirmationEnabled, IsConfirmationEnabled);
}

TEST_F(ConfigurationTest, NeverLosesAFileItCannotRead)
{
    const std::string damaged = "<Configuration Surround=\"1\"><a></b>";
    WriteFile(shared, damaged);
    EXPECT_TRUE(GetSurroundSetting()) << "reads as far as it goes";
    SetConfirmationEnabled(false);
    EXPECT_TRUE(GetSurroundSetting());
    // The setter replaced the damaged file, carried Surround over and left the old bytes beside it
    // under .bak.
    EXPECT_EQ(ReadFile(shared + ".bak"), damaged);

    WriteFile(shared, damaged);
    YXMLItem unwritable;
    unwritable.AddSubItem("");
    const YConfigurationFile met = YConfigurationFile::Damaged;
    // MessageOf gives this text when no exception came, so the comparison demands a failure
    // without fixing its wording.
    EXPECT_NE(MessageOf([&] { WriteAllPluginsConfiguration(unwritable, met); }), "(nothing thrown)");
    EXPECT_EQ(ReadFile(shared), damaged) << "stays until the new one is whole";

    std::filesystem::remove(Native(shared));
    std::filesystem::create_directory(Native(shared)); // exists, but is no file to read
    EXPECT_TRUE(IsConfirmationEnabled());
    EXPECT_NE(MessageOf([] { SetConfirmationEnabled(false); }), "(nothing thrown)");
    EXPECT_TRUE(std::filesystem::is_directory(Native(shared)));

    const std::string place = Native(GetSystemFolder(YSystemFolder::UserData));
    std::filesystem::remove_all(place);
    YXMLItem item;
    EXPECT_EQ(ReadAllPluginsConfiguration(item), YConfigurationFile::Missing);
    // The path can no longer be resolved, which does not prove that the file is absent. Hence the
    // result differs from Missing, which the removed folder gave.
    std::filesystem::create_directory_symlink(place, place); // leads in a circle
    const YConfigurationFile unreadable = ReadAllPluginsConfiguration(item);
    EXPECT_EQ(unreadable, YConfigurationFile::Unreadable) << "may hold one all the same";
    // Removes the link itself without following it, which clears the way for the real folder.
    std::filesystem::remove(place);
    WriteFile(shared, damaged); // it was there, and can be read again
    // What counts is the state met when item was read. The file is readable again by now, but item
    // holds nothing of it, so writing would lose its content.
    EXPECT_NE(MessageOf([&] { WriteAllPluginsConfiguration(item, unreadable); }), "(nothing thrown)");
    EXPECT_EQ(ReadFile(shared), damaged);
}

TEST_F(ConfigurationTest, KeepsTheSizeAndModeOfTheEditor)
{
    StoreEditorSizeAsDefault(*this);
    EXPECT_FALSE(FileExists(GetProductConfigurationPath())) << "there is no editor";
    hasEditor = true;
    StoreEditorSizeAsDefault(*this);
    SetEditorMode(YEditorMode::Knobs);

    struct Root : YGUIRoot {
        int32_t GetWorkAreaWidth() override { return 700; }
    } root;
    GUIRoot = &root;
    // The limit is 32 less than the work area: 700 - 32 = 668. It applies on reading and leaves
    // the stored 800 alone, as the next check shows.
    EXPECT_EQ(GetDefaultSize(*this).width, 668) << "fits the screen";
    // The root is a local object, so the global pointer must be cleared before it goes.
    GUIRoot = nullptr;
    EXPECT_EQ(GetDefaultSize(*this).width, 800);
    EXPECT_EQ(GetDefaultSize(*this).height, 600);
    EXPECT_EQ(GetEditorMode(*this), YEditorMode::Knobs);

    RemoveDefaultSize(*this);
    EXPECT_EQ(GetDefaultSize(*this).width, 0);
}

TEST_F(ConfigurationTest, KeepsTheDefaultSettings)
{
    StoreDefaultSettings(*this);
    YXMLItem configuration, settings;
    ReadProductConfiguration(configuration);
    // The settings lie compressed inside the product's configuration and have to be unpacked into
    // an item of their own. Store() wrote Depth, and the lookup by depth finds it regardless of
    // case.
    configuration.GetRequiredSubItem("DefaultSettings").GetCompressedXML(settings, true);
    EXPECT_EQ(settings.GetName(), "Settings");
    EXPECT_EQ(settings.GetAttribute("depth"), "7");
}

TEST(Configuration, ParsesSizesAndModes)
{
    // A comma and a semicolon both separate. A height left out becomes 0, and so does text that is
    // no number.
    const std::tuple<const char*, int, int> sizes[] = {
        {"900,500", 900, 500}, {"900;500", 900, 500}, {"900", 900, 0}, {"", 0, 0}, {"x", 0, 0}};
    for (const auto& [text, width, height] : sizes) {
        const YEditorSize size = ParseEditorSize(text);
        EXPECT_EQ(size.width, width) << text;
        EXPECT_EQ(size.height, height) << text;
    }
    EXPECT_EQ(ParseEditorMode("knobs"), YEditorMode::Knobs);
    // A near miss is not matched to Knobs but falls back to Sliders.
    EXPECT_EQ(ParseEditorMode("Knob"), YEditorMode::Sliders);
}
