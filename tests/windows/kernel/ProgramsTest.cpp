/*
 * Starts real processes and checks what reaches them and what comes back. A shell script placed
 * first on the path plays the desktop's opener: it records its arguments and ends with a code of
 * its own, so the test sees both that it ran and what it was given. The last test asks the running
 * program about its own file and functions.
 */
#include "tests/EnvironmentVariable.h"
#include "tests/ScratchFolder.h"
#include "windows/Windows.h"

#include <gtest/gtest.h>

#include <fstream>

TEST(Programs, AreFoundOnThePathAndGiveTheirExitCode)
{
    // The shell takes "name" as $0, so $# counts the two arguments after it. Splitting "a b" at
    // the blank would give 3 instead. The null pointer ends the list.
    const char* const arguments[] = {"sh", "-c", "exit $#", "name", "a b", "$(exit 9)", nullptr};
    EXPECT_EQ(_spawnvp(_P_WAIT, "sh", arguments), 2);
    EXPECT_EQ(_spawnvp(_P_WAIT, "no such program", arguments), -1);
}

TEST(Programs, OpenDocumentsAndAddressesThroughTheDesktop)
{
    const ScratchFolder scratch;
    const std::string root = std::filesystem::canonical(scratch.path).string();
    // Each argument is followed by a bar, so one split in two would show in the record.
    std::ofstream(scratch.path / "xdg-open") << "#!/bin/sh\nprintf '%s|' \"$@\" >> \"$OPENED\"\nexit 7\n";
    std::filesystem::permissions(scratch.path / "xdg-open", std::filesystem::perms::owner_all);
    const EnvironmentVariable path("PATH", root + ":" + std::getenv("PATH"));
    const EnvironmentVariable opened("OPENED", root + "/opened");
    std::ofstream(scratch.path / "manual.txt") << "text";

    const auto open = [](const char16_t* file) {
        SHELLEXECUTEINFOW request = {};
        request.fMask = SEE_MASK_NOCLOSEPROCESS;
        request.lpFile = file;
        // Stays 0 if nothing was started, which the script's 7 cannot be mistaken for.
        uint32_t exitCode = 0;
        if (ShellExecuteExW(&request)) {
            // Waiting keeps the record in the order of the calls and makes the exit code final
            // before it is read.
            EXPECT_EQ(WaitForSingleObject(request.hProcess, INFINITE), WAIT_OBJECT_0);
            EXPECT_TRUE(GetExitCodeProcess(request.hProcess, &exitCode));
            CloseHandle(request.hProcess);
        }
        return exitCode;
    };
    EXPECT_EQ(open(u"C:\\manual.txt"), 7u);
    EXPECT_EQ(open(u"http://example.org/?a=1&b=$(id)"), 7u);
    EXPECT_EQ(open(u"C:/missing.txt"), 0u);
    // Kept at once, before a later call can replace it.
    const uint32_t missing = GetLastError();
    {
        const EnvironmentVariable noDesktop("PATH", root + "/missing");
        EXPECT_EQ(open(u"C:\\manual.txt"), 0u);
        EXPECT_NE(GetLastError(), missing) << "it is the program that is missing, not the document";
    }

    std::string calls;
    std::getline(std::ifstream(scratch.path / "opened"), calls);
    // The address arrives whole and unexpanded, and the missing document never got as far as the
    // script.
    EXPECT_EQ(calls, root + "/manual.txt|http://example.org/?a=1&b=$(id)|");
}

TEST(Programs, KnowTheFileOfTheirOwnCode)
{
    char16_t path[MAX_PATH];
    const HANDLE module = GetModuleHandleW(nullptr);
    ASSERT_GT(GetModuleFileNameW(module, path, MAX_PATH), 0u);
    EXPECT_EQ(Machine::NativePath(path), std::filesystem::canonical("/proc/self/exe"));
    EXPECT_TRUE(GetProcAddress(module, "malloc"));
    EXPECT_FALSE(GetProcAddress(module, "no such function"));

    const ScratchFolder scratch; // does not hold the program, which then seems to lie on its drive
    // Asked again because the path depends on the folder shown at the time. A last backslash at
    // index 2 means the file name follows the drive directly.
    GetModuleFileNameW(module, path, MAX_PATH);
    EXPECT_EQ(std::u16string_view(path).find_last_of(u"\\"), 2u);
}
