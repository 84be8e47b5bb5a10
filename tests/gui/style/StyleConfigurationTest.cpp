/*
 * Checks how a style is found by name, listed, stored and brought back, and what is left of it
 * when files are damaged. The fixture writes a small definition into the user's folder of styles,
 * and the tests then apply configurations that name it or other files. Whether it is in use shows
 * in its layout space of 77, and the main colour shows in the colour of its button.
 */
#include "core/files/Paths.h"
#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "core/text/ColorText.h"
#include "tests/ScratchFolder.h"
#include "tests/gui/style/StyleFixture.h"

namespace {

class StyleConfiguration : public StyleFixture {
protected:
    StyleConfiguration()
    {
        // The grey of the button is turned into the hue of the main colour, so a main colour of
        // 00FF00FF gives a button of 007F00FF.
        definition.Add("maincolor0='FF0000' deflayoutspace='77'",
            "<button><image changecolortomain0='255'><normal color='808080'/></image></button>");
        WriteFile(JoinPath(folder, "Small.yrf"), definition.GetBytes());
        style.LoadFromXml(nullptr);
    }

    // Makes the folders on the way, so tests can write to places that do not exist yet. The file
    // is closed before anything reads it.
    static void WriteFile(const YString& path, const std::string& bytes)
    {
        CreatePath(GetDirectoryPart(path));
        YStdFileStream file(path, YFileMode::Create);
        file.Write(bytes.data(), static_cast<int32_t>(bytes.size()));
        file.Close();
    }

    void Apply(std::initializer_list<std::pair<const char*, const char*>> attributes)
    {
        YXMLItem configuration;
        for (const auto& [name, value] : attributes) {
            configuration.SetAttribute(name, value);
        }
        style.ApplyConfiguration(configuration);
    }

    // The built-in style has another layout space. The value does not grow with the zoom, so this
    // also works for enlarged styles.
    static bool IsSmall(const YStyle& tested) { return tested.GetStdMetric(YStdMetric::LayoutSpace) == 77; }
    YString GetButtonColor() const { return ColorToHexText(style.GetImages().button.image.GetNormal().fill); }

    const ScratchFolder scratch;
    const YString folder = JoinPath(GetSystemFolder(YSystemFolder::UserData), "YTexturedStyles");
};

TEST_F(StyleConfiguration, LoadsTheNamedStyleOrElseTheDefaultOne)
{
    // A valid definition just outside the folder. If a name with two dots were followed, with
    // either kind of slash, it would load and IsSmall would be true.
    WriteFile(JoinPath(GetDirectoryPart(folder), "Outside.yrf"), definition.GetBytes());
    for (const char* name : {"", "Missing", "../Outside", "..\\Outside"}) {
        SCOPED_TRACE(name);
        // Goes back to the small style in each round, so that the change to the default one is an
        // effect of the name under test.
        Apply({{"Style", "Small"}});
        EXPECT_TRUE(IsSmall(style));
        EXPECT_EQ(style.GetStyleName(), "Small");
        Apply({{"Style", name}});
        EXPECT_FALSE(IsSmall(style));
        EXPECT_EQ(style.GetStyleName(), "Default");
    }
    WriteFile(JoinPath(folder, "Default.yrf"), definition.GetBytes());
    Apply({{"Style", "Missing"}});
    EXPECT_TRUE(IsSmall(style)) << "the file comes before the built-in style";
}

TEST_F(StyleConfiguration, ListsTheUsersStylesOrElseTheCommonOnes)
{
    WriteFile(JoinPath(folder, "amber.v2.yrf"), "");
    WriteFile(JoinPath(folder, "notes.txt"), "");
    WriteFile(JoinPath(folder, "more/Deep.yrf"), "");
    // Only the last extension is cut off, other files and subfolders are passed over, and the
    // built-in Default is listed without a file. Upper and lower case do not matter for the order.
    EXPECT_EQ(style.ListStyleNames().Join(","), "amber.v2,Default,Small");

    RenameFile(folder, folder + "Away");
    EXPECT_EQ(style.ListStyleNames().Join(","), "Default");
    WriteFile(JoinPath(GetSystemFolder(YSystemFolder::CommonData), "YTexturedStyles/default.yrf"), "");
    // The file takes the place of the built-in entry although its name is in lower case, so there
    // is one entry and not two.
    EXPECT_EQ(style.ListStyleNames().Join(","), "default");
}

TEST_F(StyleConfiguration, ComesBackFromAStoredConfigurationAndFromAStoredDefinition)
{
    Apply({{"Style", "Small"}, {"maincolor0", "00FF00FF"}, {"ResizeY", "1.3"}});
    const YString green = GetButtonColor();
    EXPECT_EQ(green, "007F00FF");
    YXMLItem stored;
    style.StoreConfiguration(stored);
    EXPECT_EQ(stored.GetAttribute("maincolor2"), "FFFFFFFF") << "which the definition does not name";
    // Stored before the zoom is reset below, so the file still holds the 1.3.
    style.SaveDefinitionFile("C:/saved.yrf");

    YXMLItem empty;
    style.ApplyColorsAndZoom(empty);
    EXPECT_EQ(GetButtonColor(), green) << "colours stay";
    EXPECT_EQ(style.ScaleY(100), 100) << "the zoom does not";

    const std::function<void()> ways[] = {
        [&] { style.ApplyConfiguration(stored); }, [&] { style.ApplyDefinitionFile("C:/saved.yrf"); }};
    for (const auto& goBack : ways) {
        // Leaves the small style, its colour and its zoom first, so that each way has to restore
        // all three.
        Apply({});
        goBack();
        EXPECT_TRUE(IsSmall(style));
        EXPECT_EQ(GetButtonColor(), green);
        EXPECT_EQ(style.ScaleY(100), 130);
    }
}

TEST_F(StyleConfiguration, ChangesNothingWhenAFileIsDamaged)
{
    Apply({{"Style", "Small"}, {"maincolor0", "00FF00FF"}, {"ResizeY", "2"}});
    // The address is kept to see that a failed attempt does not even replace the font by an equal
    // one.
    const YFont* const font = &style.GetStdFont(YStdFont::Normal);

    // Small.yrf is already written and keeps its 77. The damaged files say 5, so a style that had
    // taken over only a part of them would fail IsSmall.
    definition.Add("deflayoutspace='5'");
    const std::string whole = definition.GetBytes();
    // Copied before the splitter is removed, so that the picture is the only thing wrong with it.
    SmallDefinition badPicture = definition;
    badPicture.AddResource("iconok", "no picture");
    definition.root.RemoveSubItems("splitter"); // the last that is read
    // From the earliest failure to the latest: no archive, one byte too few, a picture that cannot
    // be read, and an element missing at the very end, when everything else has been read.
    for (const std::string& bytes : {std::string("no archive at all"), whole.substr(0, whole.size() - 1),
             badPicture.GetBytes(), definition.GetBytes()}) {
        WriteFile(JoinPath(folder, "Bad.yrf"), bytes);
        EXPECT_THROW(Apply({{"Style", "Bad"}, {"maincolor0", "0000FFFF"}}), YException);
        EXPECT_THROW(style.ApplyDefinitionFile(JoinPath(folder, "Bad.yrf")), YException);

        EXPECT_TRUE(IsSmall(style));
        EXPECT_EQ(style.GetStyleName(), "Small");
        EXPECT_EQ(GetButtonColor(), "007F00FF");
        EXPECT_EQ(style.ScaleY(100), 200);
        EXPECT_EQ(&style.GetStdFont(YStdFont::Normal), font);
        // Three letters of 10 each. The font must still work, and not only be at the same address.
        EXPECT_EQ(style.GetStdFont(YStdFont::Normal).GetTextWidth("abc"), 30);
    }
}

TEST_F(StyleConfiguration, StartsWithALookWhateverTheUsersFilesHold)
{
    WriteFile(JoinPath(folder, "Cut.yrf"), definition.GetBytes().substr(0, 500));
    definition.root.RemoveSubItems("splitter");
    WriteFile(JoinPath(folder, "Incomplete.yrf"), definition.GetBytes());
    EXPECT_EQ(CreateConfiguredStyle()->GetStyleName(), "Default") << "without a file";
    // Creating a style only reads; it leaves no configuration behind.
    EXPECT_FALSE(FileExists(GetStyleConfigurationPath()));

    // The percentage is what ScaleX makes of 100. A zoom of 0 or 1e9 is dropped while the style's
    // name still counts, and a style that cannot be loaded leaves the zoom in force, so Cut gives
    // Default at 150. If the XML itself is broken, nothing of it is used, not even the part before
    // the error.
    const struct {
        const char* file;
        const char* name;
        int32_t percent;
    } cases[] = {
        {R"(<StyleConfiguration Style="Small" ResizeX="1.5"/>)", "Small", 150},
        {R"(<StyleConfiguration Style="Small" ResizeX="0"/>)", "Small", 100},
        {R"(<StyleConfiguration ResizeX="1e9"/>)", "Default", 100},
        {R"(<StyleConfiguration Style="Cut" ResizeX="1.5"/>)", "Default", 150},
        {R"(<StyleConfiguration Style="Incomplete"/>)", "Default", 100},
        {R"(<StyleConfiguration Style="Small" ResizeX="1.5"><a></b>)", "Default", 100},
        {"", "Default", 100},
    };
    for (const auto& [file, name, percent] : cases) {
        SCOPED_TRACE(file);
        WriteFile(GetStyleConfigurationPath(), file);
        const std::unique_ptr<YTexturedStyle> created = CreateConfiguredStyle();
        EXPECT_EQ(created->GetStyleName(), name);
        EXPECT_EQ(IsSmall(*created), created->GetStyleName() == "Small");
        EXPECT_EQ(created->ScaleX(100), percent);
        // Whatever the file holds, text can be measured, so a font has been loaded.
        EXPECT_GT(created->GetStdFont(YStdFont::Normal).GetTextWidth("a"), 0);
    }
}

} // namespace
