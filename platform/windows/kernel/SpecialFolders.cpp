#include "windows/Windows.h"
#include "windows/kernel/Drives.h"
#include "windows/kernel/Errors.h"
#include "windows/kernel/Machine.h"
#include "windows/kernel/NativeText.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <map>

#include <pwd.h>
#include <unistd.h>

namespace {

// Constructed before and destroyed after the globals of all other folders, which may read files.
[[gnu::init_priority(101)]] std::map<int, std::u16string> replacedFolders;

// A folder that the user's surroundings name. Scratch folders have the same places at their usual names.
std::string NamedFolder(const char* variable, const std::string& usual)
{
    const char* named = ShowsWholeMachine() ? std::getenv(variable) : nullptr;
    return named && named[0] == '/' ? named : usual;
}

std::string HomeFolder()
{
    std::string usual = "/home/user";
    if (ShowsWholeMachine()) {
        passwd entry, *found = nullptr;
        char texts[4096];
        if (getpwuid_r(getuid(), &entry, texts, sizeof texts, &found) == 0 && found) {
            usual = found->pw_dir;
        }
    }
    return NamedFolder("HOME", usual);
}

// Desktops name these folders in the user's language, in lines such as XDG_DESKTOP_DIR="$HOME/Bureau". The
// home folder itself stands for none.
std::string UserFolder(const std::string& key, const std::string& usual)
{
    const std::string home = HomeFolder();
    if (ShowsWholeMachine()) {
        std::ifstream settings(NamedFolder("XDG_CONFIG_HOME", home + "/.config") + "/user-dirs.dirs");
        const std::string start = key + "=\"";
        for (std::string line; std::getline(settings, line);) {
            if (!line.starts_with(start)) {
                continue;
            }
            std::string folder = line.substr(start.size(), line.rfind('"') - start.size());
            if (folder.starts_with("$HOME/")) {
                folder.replace(0, 5, home);
            }
            if (folder.starts_with('/') && folder != home + "/") {
                return folder;
            }
        }
    }
    return home + "/" + usual;
}

std::string DataFolder() { return NamedFolder("XDG_DATA_HOME", HomeFolder() + "/.local/share"); }

// The place that serves the purpose of a CSIDL number on this machine; empty when there is none.
std::string FolderFor(int folder)
{
    switch (folder) {
    case 2: // the user's programs menu
    case 11: // and start menu
        return DataFolder() + "/applications";
    case 5: return UserFolder("XDG_DOCUMENTS_DIR", "Documents");
    case 16: // the user's desktop
    case 25: // that of all users
        return UserFolder("XDG_DESKTOP_DIR", "Desktop");
    case 20: return "/usr/share/fonts";
    case 22: // the start menu of all users
    case 23: // and their programs menu
        return "/usr/share/applications";
    case 26: return DataFolder();
    case 35: return "/usr/local/share"; // data for all users
    case 36: return "/usr"; // the system itself
    case 38: return "/usr/bin"; // programs
    case 43: return "/usr/share"; // files that programs share
    default: return {}; // among them 46, the documents of all users
    }
}

std::u16string WithDrive(const std::string& path)
{
    std::u16string shown = u"C:" + FromNativeText(path);
    std::replace(shown.begin(), shown.end(), u'/', u'\\');
    return shown;
}

} // namespace

void Machine::SetSpecialFolder(int folder, const std::u16string& path) { replacedFolders[folder] = path; }

void Machine::ResetSpecialFolders() { replacedFolders.clear(); }

int32_t SHGetFolderPathW(HANDLE, int folder, HANDLE, uint32_t, char16_t* path)
{
    const auto replaced = replacedFolders.find(folder);
    std::u16string found;
    if (replaced != replacedFolders.end()) {
        found = replaced->second;
    } else if (const std::string native = FolderFor(folder); !native.empty()) {
        found = WithDrive(native);
    }
    if (found.empty() || GivePath(found, path, MAX_PATH) >= MAX_PATH) {
        Fail(found.empty() ? ENOENT : ENAMETOOLONG);
        constexpr int32_t kFailed = static_cast<int32_t>(0x80004005);
        return kFailed;
    }
    return 0;
}

uint32_t GetTempPathW(uint32_t units, char16_t* buffer)
{
    std::u16string path = WithDrive(NamedFolder("TMPDIR", "/tmp"));
    if (!path.ends_with(u'\\')) {
        path += u'\\';
    }
    return GivePath(path, buffer, units);
}
