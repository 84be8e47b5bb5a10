/*
 * Follows the one module of the process through its life: it is shared by its holders, dropped
 * with the last of them and made anew on demand. The other tests use that instance to look up
 * documentation and to answer calls from a host. Since module and host meet in global pointers,
 * the tests put these back before the objects behind them go out of scope.
 */
#include "io/module/Module.h"

#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"

#include "core/Globals.h"
#include "io/module/LibraryEntry.h"
#include "io/module/YDynamicLibrary.h"

#include <fstream>

// Leaves the process without a module, as a host does.
class ModuleTest : public testing::Test {
protected:
    ~ModuleTest() override { DestroyModuleInstance(); }

    const ScratchFolder folder;
};

TEST_F(ModuleTest, LivesAsLongAsAnyInstance)
{
    auto vst2 = std::make_unique<YModuleHold>();
    auto vst3 = std::make_unique<YModuleHold>();
    // The name serves as a mark: it lasts while one hold is left, and its absence later proves
    // that a new module was made.
    GetModuleInstance().SetName("marked");
    vst2.reset();
    EXPECT_EQ(GetModuleInstance().GetName(), "marked");
    vst3.reset();
    EXPECT_EQ(FontLibrary, nullptr);

    const YModuleHold next;
    EXPECT_NE(GetModuleInstance().GetName(), "marked") << "a fresh one";
    EXPECT_NE(FontLibrary, nullptr);
    EXPECT_EQ(GetModuleInstance().GetName(), "tests_io") << "called after its file";
    EXPECT_EQ(GetModuleInstance().GetResources().GetResource("logo").GetMemoryStream().GetSize(), 4140);
    EXPECT_EQ(DocumentationInsertFiles.GetCount(), 3) << "listed once for all modules";
}

TEST_F(ModuleTest, ReadsDocumentationFromTheMakersFolderBeforeTheBuiltInOne)
{
    // No hold is needed here, since asking for the instance creates it.
    const Module& module = GetModuleInstance();
    EXPECT_TRUE(module.LoadDocumentation("Unknown").IsEmpty());
    EXPECT_GT(module.LoadDocumentation("DTAGS").FindNoCase("<style>"), 0);

    const std::string data = Machine::NativePath(module.GetDataFolder().ToWideChars().GetWideChars());
    std::filesystem::create_directories(data + "/DocEffects");
    std::ofstream(data + "/DocEffects/DTAGS.txt", std::ios::binary) << "<b>Presets</b>\r\n\ttext";
    // The file wins although the built-in text was served just before, so the earlier answer is
    // not reused. Its \r\n arrives as \n, while the tab stays.
    EXPECT_EQ(module.LoadDocumentation("DTAGS"), "<b>Presets</b>\n\ttext");
}

TEST_F(ModuleTest, ServesOtherLibraries)
{
    // What a host of the framework does, with what it shares.
    YLock hostLock;
    // Emptied first, so that the lock found after the initialization can only be the one from the
    // record.
    YSynchronizer* const ownLock = std::exchange(GlobalEventLock, nullptr);
    YLibraryInitRecord record = {&AllocatorTable, &hostLock, "C:/library.so"};
    YDynamicLibrary library("C:/library.so", nullptr);
    YServiceArguments arguments;
    EXPECT_EQ(
        MessageOf([&] { library.CallService("x", arguments); }), "Dynamic link library has not been loaded.");
    // Stands in for loading a file: the entry point is called directly and its result is put where
    // a loaded library keeps its module.
    library.module = YLibraryDLLInitialize(&record);
    EXPECT_EQ(GlobalEventLock, &hostLock);
    // hostLock ends with this test, so the global must not go on pointing to it.
    GlobalEventLock = ownLock;
    ASSERT_EQ(library.module, &GetModuleInstance());

    struct HostRoot : YGUIRoot {
        int32_t GetWorkAreaWidth() override { return 1000; }
    } root;
    arguments.entries[0].value = &root;
    // The host's root travels in the first argument and ends up in GUIRoot. A known service
    // returns 0, an unknown name -1.
    EXPECT_EQ(YModule::CallService(*library.module, "ywindowsconfiguration", arguments), 0);
    EXPECT_EQ(GUIRoot, &root);
    DestroyModuleInstance();
    EXPECT_EQ(GUIRoot, &root) << "the host's own root stays";
    GUIRoot = nullptr;

    EXPECT_EQ(YModule::CallService(GetModuleInstance(), "unknown", arguments), -1);
}
