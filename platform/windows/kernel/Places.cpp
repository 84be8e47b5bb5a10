/*
 * Asks the file system where paths really lead, for callers that know only the shown path. Each
 * function first translates its arguments with NativePath. Errors do not throw but end in a plain
 * answer: false, the path as it was given, or no change.
 */
#include "windows/kernel/Places.h"
#include "windows/kernel/Drives.h"
#include "windows/kernel/Machine.h"

#include <filesystem>

#include <fcntl.h>
#include <sys/stat.h>

namespace {

namespace fs = std::filesystem;

// The path itself comes first, and "/" last.
template <typename Predicate> bool AnyUpwards(const fs::path& path, const Predicate& holds)
{
    // Tries /a/b, then /a, then /. The recursion ends where no relative part is left, which also
    // holds for an empty path.
    return holds(path) || (path.has_relative_path() && AnyUpwards(path.parent_path(), holds));
}

} // namespace

bool Machine::IsMountPoint(const char16_t* path)
{
    const std::string native = NativePath(path);
    struct stat own, above;
    // lstat does not follow a final link, so a link to a mount point is not one itself.
    if (lstat(native.c_str(), &own) != 0 || !S_ISDIR(own.st_mode)) {
        return false;
    }
    if (ShownPath(native).ends_with(u":\\")) {
        return true;
    }

    // Only this also knows a folder that is mounted a second time within its file system.
    struct statx more;
    // The mask tells whether the kernel reports this attribute at all; a clear bit in
    // stx_attributes alone would prove nothing. AT_NO_AUTOMOUNT keeps the question from mounting
    // something.
    if (statx(AT_FDCWD, native.c_str(), AT_NO_AUTOMOUNT, 0, &more) == 0
        && (more.stx_attributes_mask & STATX_ATTR_MOUNT_ROOT)) {
        return more.stx_attributes & STATX_ATTR_MOUNT_ROOT;
    }
    // Otherwise a device number that differs from the parent's marks the border.
    return stat(fs::path(native).parent_path().c_str(), &above) == 0 && above.st_dev != own.st_dev;
}

bool Machine::IsOrHolds(const char16_t* folder, const char16_t* inner)
{
    struct stat wanted;
    if (lstat(NativePath(folder).c_str(), &wanted) != 0) {
        return false;
    }
    // Device and inode together identify a folder, however its path is spelled.
    const auto isWanted = [&](const fs::path& path) {
        struct stat met;
        return lstat(path.c_str(), &met) == 0 && met.st_dev == wanted.st_dev && met.st_ino == wanted.st_ino;
    };
    // Each step is tried as written and then from where it really lies. If /home/link leads to
    // /data/sub, the path /home/link/new is found to pass through /data, although "new" does not
    // exist. A missing step has an empty canonical path, which matches nothing.
    return AnyUpwards(NativePath(inner), [&](const fs::path& step) {
        std::error_code missing;
        return isWanted(step) || AnyUpwards(fs::canonical(step, missing), isWanted);
    });
}

std::u16string Machine::FollowLink(const char16_t* path)
{
    constexpr int kMostLinks = 40; // as the system itself allows
    std::error_code failed;
    fs::path place = NativePath(path);
    // The limit also ends links that lead in a circle.
    for (int i = 0; i < kMostLinks && fs::is_symlink(place, failed); ++i) {
        // A relative target counts from the link's folder; an absolute one replaces the left side
        // of the slash.
        const fs::path target = place.parent_path() / fs::read_symlink(place, failed);
        // Only the folder is resolved. The last name stays as it is, so that the next round can
        // see whether it is a link as well.
        const fs::path folder = fs::weakly_canonical(target.parent_path(), failed);
        place = failed ? target : folder / target.filename(); // a folder out of reach has no other path
    }
    const std::u16string shown = place == NativePath(path) ? std::u16string() : ShownPath(place);
    return shown.empty() ? path : shown;
}

void Machine::CopyRights(const char16_t* from, const char16_t* to)
{
    std::error_code failed;
    if (const fs::file_status status = fs::status(NativePath(from), failed); fs::exists(status)) {
        fs::permissions(NativePath(to), status.permissions(), failed);
    }
}
