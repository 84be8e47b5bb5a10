#include "core/files/SystemFolders.h"

#include "core/files/Paths.h"
#include "core/files/YFile.h"
#include "core/text/Translation.h"

#include "windows/Windows.h"

namespace {

constexpr const char* kMakerFolder = "Corvelle";

// The shell's numbers (CSIDL) of the folders, in the order of YSystemFolder. The home folder is found through
// the documents in it.
constexpr int kShellFolders[] = {35, 26, 5, 46, 5, 38, 43, 22, 11, 23, 2, 25, 16, 36, 20};

YString GetTemporaryFolder()
{
    char16_t path[kLongestPath];
    const uint32_t length = GetTempPathW(kLongestPath, path);
    if (length == 0 || length >= kLongestPath) {
        return JoinPath(GetSystemFolder(YSystemFolder::Windows), "temp");
    }
    return NormalizePath(YString(path));
}

} // namespace

YString GetSystemFolder(YSystemFolder folder)
{
    if (folder == YSystemFolder::Temporary) {
        return GetTemporaryFolder();
    }
    char16_t buffer[MAX_PATH];
    if (SHGetFolderPathW(nullptr, kShellFolders[static_cast<int>(folder)], nullptr, 0, buffer) != 0) {
        if (folder == YSystemFolder::CommonDocuments) {
            return GetSystemFolder(YSystemFolder::Documents);
        }
        throw SystemError("Could not retrieve system path.");
    }
    const YString path = NormalizePath(YString(buffer));
    switch (folder) {
    case YSystemFolder::CommonData:
    case YSystemFolder::UserData: return JoinPath(path, kMakerFolder);
    case YSystemFolder::UserHome: return GetDirectoryPart(path);
    default: return path;
    }
}

YString GetUserAppDataFolder(const YString& name)
{
    const YString folder = NormalizePath(JoinPath(GetSystemFolder(YSystemFolder::UserData), name));
    CreatePath(folder);
    return folder;
}
