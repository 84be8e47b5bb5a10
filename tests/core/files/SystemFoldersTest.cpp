/*
 * Checks how the folders known to the system become paths with forward slashes. Machine supplies
 * them by number, so a test can replace one, or set it empty to show what happens when it is
 * unavailable.
 */
#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"

class SystemFolders : public testing::Test {
protected:
    // The replaced folders live in Machine rather than in the fixture and would otherwise carry
    // over to later tests.
    ~SystemFolders() override { Machine::ResetSpecialFolders(); }

    const ScratchFolder scratch;
};

TEST_F(SystemFolders, StandForTheShellsFolders)
{
    Machine::SetSpecialFolder(26, u"C:\\Users\\u\\AppData\\Roaming");
    Machine::SetSpecialFolder(35, u"C:\\ProgramData");
    Machine::SetSpecialFolder(5, u"C:\\Users\\u\\Documents");
    Machine::SetSpecialFolder(46, u"");
    Machine::SetSpecialFolder(20, u"");

    EXPECT_EQ(GetSystemFolder(YSystemFolder::UserData), "C:/Users/u/AppData/Roaming/Corvelle");
    EXPECT_EQ(GetSystemFolder(YSystemFolder::CommonData), "C:/ProgramData/Corvelle");
    EXPECT_EQ(GetSystemFolder(YSystemFolder::UserHome), "C:/Users/u");
    // An empty folder has two outcomes: common documents fall back to the user's Documents, while
    // fonts throw.
    EXPECT_EQ(GetSystemFolder(YSystemFolder::CommonDocuments), "C:/Users/u/Documents");
    EXPECT_EQ(GetSystemFolder(YSystemFolder::Temporary), "C:/tmp");
    EXPECT_TRUE(MessageOf([] {
        GetSystemFolder(YSystemFolder::Fonts);
    }).starts_with("Could not retrieve system path. "));
}

TEST_F(SystemFolders, AllExistInName)
{
    for (int folder = 0; folder <= 15; folder++) {
        const std::string path = ToStd(GetSystemFolder(static_cast<YSystemFolder>(folder)));
        // No slash may stand at the end, since callers append "/" and a name, as the next test
        // does.
        EXPECT_TRUE(path.starts_with("C:/") && !path.ends_with('/')) << folder << " gives " << path;
    }
}

TEST_F(SystemFolders, MakeTheFolderOfAPurpose)
{
    const YString folder = GetUserAppDataFolder("Brisalto");
    EXPECT_EQ(folder, GetSystemFolder(YSystemFolder::UserData) + "/Brisalto");
    EXPECT_TRUE(DirectoryExists(folder));
}
