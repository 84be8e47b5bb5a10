/*
 * Carries out Windows file functions with system calls on the path that Machine::NativePath gives.
 * Failures pass through Fail or Outcome, which keep the code for GetLastError; the small stream
 * functions at the end hand back the C library's results instead. Attributes are worked out from
 * the file's mode, and several functions ask GetFileAttributesW first to treat links and folders
 * as Windows does. _wfsopen checks and locks a file before it empties it.
 */
#include "windows/Windows.h"
#include "windows/kernel/Errors.h"
#include "windows/kernel/Machine.h"

#include <string>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

constexpr mode_t kWriteBits = S_IWUSR | S_IWGRP | S_IWOTH;

// Another program may have moved the file away between opening and locking it.
bool LockAgainstOthers(int file, const char* path)
{
    // Only a lock held elsewhere counts as a conflict; a file system that has no locks does not
    // stop the opening. The lock lasts as long as the open file.
    if (flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        errno = EBUSY;
        return false;
    }
    struct stat opened, named;
    // The device is compared as well, since file numbers repeat between file systems.
    if (fstat(file, &opened) != 0 || stat(path, &named) != 0 || opened.st_ino != named.st_ino
        || opened.st_dev != named.st_dev) {
        errno = EBUSY;
        return false;
    }
    return true;
}

// Opening a folder succeeds here, and the superuser may write to protected files: both fail on Windows. A
// named pipe or a device, which may never end, is no file there.
bool MayOpen(int file, bool writing)
{
    struct stat status;
    if (fstat(file, &status) != 0) {
        return false;
    }
    if (!S_ISREG(status.st_mode) || (writing && !(status.st_mode & kWriteBits))) {
        errno = EACCES;
        return false;
    }
    return true;
}

} // namespace

uint32_t GetFileAttributesW(const char16_t* path)
{
    const std::string native = Machine::NativePath(path);
    struct stat status;
    // Looks at the link itself first, so that one with a missing target still counts as existing.
    if (lstat(native.c_str(), &status) != 0) {
        Fail(errno);
        return INVALID_FILE_ATTRIBUTES;
    }
    uint32_t attributes = 0;
    if (S_ISLNK(status.st_mode)) {
        attributes |= FILE_ATTRIBUTE_REPARSE_POINT;
        if (stat(native.c_str(), &status) != 0) {
            return attributes; // leads nowhere, but exists
        }
    }
    if (S_ISDIR(status.st_mode)) {
        attributes |= FILE_ATTRIBUTE_DIRECTORY;
    }
    // The mode is checked besides access, which lets the superuser write even where all write bits
    // are off.
    if (!(status.st_mode & kWriteBits) || access(native.c_str(), W_OK) != 0) {
        attributes |= FILE_ATTRIBUTE_READONLY;
    }
    return attributes;
}

int SetFileAttributesW(const char16_t* path, uint32_t attributes)
{
    const std::string native = Machine::NativePath(path);
    struct stat status;
    if (lstat(native.c_str(), &status) != 0) {
        return Fail(errno);
    }
    if (S_ISLNK(status.st_mode)) {
        return 1; // has no protection of its own, and that of its target is not meant
    }
    mode_t mode = status.st_mode & 07777;
    if (attributes & FILE_ATTRIBUTE_READONLY) {
        mode &= ~kWriteBits;
    } else if (!(mode & kWriteBits)) {
        // Gives writing back to the owner alone: 0664 made read-only is 0444, and then becomes
        // 0644. A mode with some write bit is left as it is.
        mode |= S_IWUSR;
    }
    return Outcome(chmod(native.c_str(), mode) == 0);
}

int CreateDirectoryW(const char16_t* path, void*)
{
    return Outcome(mkdir(Machine::NativePath(path).c_str(), 0777) == 0);
}

int RemoveDirectoryW(const char16_t* path)
{
    const std::string native = Machine::NativePath(path);
    constexpr uint32_t kFolderLink = FILE_ATTRIBUTE_DIRECTORY | FILE_ATTRIBUTE_REPARSE_POINT;
    // A link to a folder is removed by unlink, which leaves the target alone; rmdir would refuse
    // it.
    const bool link = (GetFileAttributesW(path) & kFolderLink) == kFolderLink;
    return Outcome((link ? unlink(native.c_str()) : rmdir(native.c_str())) == 0);
}

int DeleteFileW(const char16_t* path)
{
    const uint32_t attributes = GetFileAttributesW(path);
    if (attributes == INVALID_FILE_ATTRIBUTES) {
        return 0;
    }
    // Holds for links to folders too, as they carry the attribute of their target.
    // RemoveDirectoryW takes those.
    if (attributes & FILE_ATTRIBUTE_DIRECTORY) {
        return Fail(EISDIR);
    }
    return Outcome(unlink(Machine::NativePath(path).c_str()) == 0);
}

int MoveFileW(const char16_t* from, const char16_t* to)
{
    const std::string source = Machine::NativePath(from);
    const std::string target = Machine::NativePath(to);
    // Check and move are one step here, so no other program can create the target in between.
    if (renameat2(AT_FDCWD, source.c_str(), AT_FDCWD, target.c_str(), RENAME_NOREPLACE) == 0) {
        return 1;
    }
    if (errno != EINVAL && errno != ENOSYS) {
        return Fail(errno);
    }
    // Some file systems cannot refuse an existing target themselves.
    if (GetFileAttributesW(to) != INVALID_FILE_ATTRIBUTES) {
        return Fail(EEXIST);
    }
    return Outcome(rename(source.c_str(), target.c_str()) == 0);
}

int MoveFileExW(const char16_t* from, const char16_t* to, uint32_t flags)
{
    if (!(flags & MOVEFILE_REPLACE_EXISTING)) {
        return MoveFileW(from, to);
    }
    // A rename replaces an existing target in one step, without a moment in which neither file is
    // there.
    return Outcome(rename(Machine::NativePath(from).c_str(), Machine::NativePath(to).c_str()) == 0);
}

std::FILE* _wfsopen(const char16_t* path, const char16_t* mode, int sharing)
{
    const std::string name = Machine::NativePath(path);
    const std::u16string_view wanted(mode);
    const bool create = wanted.starts_with(u'w');
    const bool both = wanted.find(u'+') != wanted.npos;
    const int access = both ? O_RDWR : create ? O_WRONLY : O_RDONLY;
    // O_TRUNC is left out on purpose: the file must keep its contents until the checks below have
    // passed. With _SH_DENYRW a link in the last place is refused rather than followed.
    const int creation = create ? O_CREAT | (sharing == _SH_DENYRW ? O_NOFOLLOW : 0) : 0;

    // Pipes and devices would wait for their other end. To a file O_NONBLOCK means nothing.
    const int file = open(name.c_str(), access | creation | O_CLOEXEC | O_NONBLOCK | O_NOCTTY, 0666);
    if (file < 0) {
        Fail(errno);
        return nullptr;
    }
    std::FILE* opened = nullptr;
    // The order matters: a file that may not be opened or is locked by another must not be
    // emptied. _SH_DENYNO goes without a lock.
    if (MayOpen(file, access != O_RDONLY) && (sharing == _SH_DENYNO || LockAgainstOthers(file, name.c_str()))
        && (!create || ftruncate(file, 0) == 0)) {
        // The "w" of fdopen does not empty the file; that has been done above.
        opened = fdopen(file, both ? (create ? "w+b" : "r+b") : create ? "wb" : "rb");
    }
    if (!opened) {
        // Comes before close, which may change errno.
        Fail(errno);
        close(file);
    }
    return opened;
}

int _fseeki64(std::FILE* file, int64_t offset, int origin) { return fseeko(file, offset, origin); }

int64_t _ftelli64(std::FILE* file) { return ftello(file); }

int _fileno(std::FILE* file) { return fileno(file); }

// Returns the errno value itself and does not set the code of GetLastError.
int _chsize_s(int descriptor, int64_t size) { return ftruncate(descriptor, size) == 0 ? 0 : errno; }

int _commit(int descriptor) { return fsync(descriptor); }
