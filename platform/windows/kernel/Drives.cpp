/*
 * Translates between paths with drive letters and native ones by a table of drives, each showing
 * one native folder. Machine changes the table through SetDrive and RemoveDrive; NativePath and
 * ShownPath read it in the two directions. The Windows functions below list the drives, test one
 * or give the current folder, and use GivePath to fill the caller's buffer. The table has no lock
 * of its own.
 */
#include "windows/kernel/Drives.h"
#include "windows/Windows.h"
#include "windows/kernel/Machine.h"
#include "windows/kernel/NativeText.h"

#include <algorithm>
#include <filesystem>

namespace {

// SetDrive keeps letters in upper case, one entry for each and sorted, which the search and the
// list of drives rely on.
struct Drive {
    char16_t letter;
    std::string folder; // without a slash at the end, so "/" is empty
    bool volumeFails;
};

// Constructed before and destroyed after the globals of all other folders, which may read files.
[[gnu::init_priority(101)]] std::vector<Drive> drives{{u'C', "", false}};

char16_t UpperLetter(char16_t letter) { return letter >= u'a' && letter <= u'z' ? letter - 32 : letter; }

// The pointer holds until the table changes.
const Drive* FindDrive(char16_t letter)
{
    const auto found = std::find_if(drives.begin(), drives.end(),
        [&](const Drive& drive) { return drive.letter == UpperLetter(letter); });
    return found == drives.end() ? nullptr : &*found;
}

void SetDrive(char16_t letter, const std::string& nativeFolder, bool volumeFails)
{
    // Links are resolved because ShownPath compares plain text. The folder need not exist yet.
    std::string folder = std::filesystem::weakly_canonical(nativeFolder).string();
    while (folder.ends_with('/')) {
        folder.pop_back();
    }
    // Takes out an earlier drive of this letter, so that setting it again replaces it.
    Machine::RemoveDrive(static_cast<char>(letter));
    drives.push_back({UpperLetter(letter), folder, volumeFails});
    std::sort(
        drives.begin(), drives.end(), [](const Drive& a, const Drive& b) { return a.letter < b.letter; });
}

bool HasDrive(std::u16string_view path) { return path.size() >= 2 && path[1] == u':'; }

std::u16string CurrentFolder()
{
    std::error_code failed;
    const std::u16string folder = ShownPath(std::filesystem::current_path(failed).string());
    // A current folder that no drive shows, or that cannot be read, is given as the root of C.
    return folder.empty() ? u"C:\\" : folder;
}

} // namespace

std::u16string ShownPath(const std::string& nativePath)
{
    const Drive* shownBy = nullptr;
    for (const Drive& drive : drives) {
        // The next character must be a slash, or a drive on "/home/a" would also show "/home/ab".
        const bool inside = nativePath.starts_with(drive.folder)
            && (nativePath.size() == drive.folder.size() || nativePath[drive.folder.size()] == '/');
        // The deepest folder wins: with C on "/" and D on "/mnt/d", the path "/mnt/d/x" becomes
        // "D:\x", not "C:\mnt\d\x".
        if (inside && (!shownBy || drive.folder.size() > shownBy->folder.size())) {
            shownBy = &drive;
        }
    }
    if (!shownBy) {
        return {};
    }
    std::u16string path = FromNativeText(std::string_view(nativePath).substr(shownBy->folder.size()));
    std::replace(path.begin(), path.end(), u'/', u'\\');
    return std::u16string{shownBy->letter, u':'} + (path.empty() ? u"\\" : path);
}

bool ShowsWholeMachine()
{
    const Drive* drive = FindDrive(u'C');
    return drive && drive->folder.empty();
}

uint32_t GivePath(std::u16string_view path, char16_t* buffer, uint32_t units)
{
    // The closing zero needs room too: a path of 3 units fits a buffer of 4, and a smaller one
    // gets the answer 4 and stays untouched.
    if (path.size() >= units) {
        return static_cast<uint32_t>(path.size() + 1);
    }
    buffer[path.copy(buffer, units)] = 0;
    return static_cast<uint32_t>(path.size());
}

// Steps back are taken in the text, before any link is followed, and never lead above the drive.
std::string Machine::NativePath(const char16_t* path)
{
    std::u16string text(path);
    if (text.empty()) {
        return {};
    }
    // What starts with a slash is no relative path; it belongs to drive C below.
    if (!HasDrive(text) && text[0] != u'/' && text[0] != u'\\') {
        text = CurrentFolder() + u'/' + text;
    }
    std::replace(text.begin(), text.end(), u'\\', u'/');
    const Drive* drive = FindDrive(HasDrive(text) ? text[0] : u'C');
    if (!drive) {
        return {};
    }

    std::string native = drive->folder;
    const std::string rest = ToNativeText(std::u16string_view(text).substr(HasDrive(text) ? 2 : 0));
    for (size_t start = 0; start < rest.size();) {
        const size_t end = std::min(rest.find('/', start), rest.size());
        const std::string_view step = std::string_view(rest).substr(start, end - start);
        if (step == "..") {
            // Cuts off the last step but stops at the drive's folder. With "/mnt/d", 6 long,
            // "/mnt/d/a" is cut to 6, and another step back leaves it at 6.
            native.resize(std::max(native.rfind('/') + 1, drive->folder.size() + 1) - 1);
        } else if (!step.empty() && step != ".") {
            native.append("/").append(step);
        }
        start = end + 1;
    }
    // Only a drive on the root of the machine can end up empty here.
    return native.empty() ? "/" : native;
}

void Machine::ShowFolder(const std::string& nativeFolder) { SetDrive(u'C', nativeFolder, false); }

void Machine::AddDrive(char letter, const std::string& nativeFolder, bool volumeFails)
{
    SetDrive(static_cast<char16_t>(letter), nativeFolder, volumeFails);
}

void Machine::RemoveDrive(char letter)
{
    std::erase_if(drives,
        [&](const Drive& drive) { return drive.letter == UpperLetter(static_cast<char16_t>(letter)); });
}

uint32_t GetLogicalDriveStringsW(uint32_t units, char16_t* buffer)
{
    std::u16string roots;
    for (const Drive& drive : drives) {
        // Each root keeps its own zero and GivePath adds the one that ends the list. C and D make
        // 8 units and need a buffer of 9.
        roots.append({drive.letter, u':', u'\\', u'\0'});
    }
    return GivePath(roots, buffer, units);
}

int GetVolumeInformationW(
    const char16_t* root, char16_t*, uint32_t, uint32_t*, uint32_t*, uint32_t* flags, char16_t*, uint32_t)
{
    const Drive* drive = HasDrive(root) ? FindDrive(root[0]) : nullptr;
    std::error_code failed;
    // The slash is needed for a drive on the root, whose folder is stored as an empty text.
    if (!drive || drive->volumeFails || !std::filesystem::is_directory(drive->folder + "/", failed)) {
        constexpr uint32_t kNotReady = 21;
        SetLastError(kNotReady);
        return 0;
    }
    *flags = 0;
    return 1;
}

uint32_t GetCurrentDirectoryW(uint32_t units, char16_t* buffer)
{
    return GivePath(CurrentFolder(), buffer, units);
}
