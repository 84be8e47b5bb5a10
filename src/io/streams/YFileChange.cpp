#include "io/streams/YFileChange.h"

#include "core/files/Paths.h"
#include "core/files/YFile.h"
#include "core/text/Translation.h"
#include "core/text/YCharBuffer.h"

#include "windows/Windows.h"
#include "windows/kernel/Places.h"

// Beside the file itself, since several links may lead to it. Links of that name are somebody else's.
static YString GetLockPath(const YString& path)
{
    YString lockPath(Machine::FollowLink(path.ToWideChars().GetWideChars()).c_str());
    do {
        lockPath.Append(".lock");
    } while (IsLink(lockPath));
    return lockPath;
}

YFileChange::YFileChange(const YString& path)
    : lockPath(GetLockPath(path))
{
    constexpr uint32_t kFileInUse = 32;
    constexpr uint32_t kPause = 2; // milliseconds
    constexpr uint32_t kLongestWait = 10000;

    CreatePath(GetDirectoryPart(path));
    const uint32_t start = timeGetTime();
    while (!(lockFile = _wfsopen(lockPath.ToWideChars().GetWideChars(), u"wb", _SH_DENYRW))) {
        if (GetLastError() != kFileInUse) {
            return; // nobody can write here, as whoever tries will hear
        }
        if (timeGetTime() - start > kLongestWait) {
            throw SystemError("Error writing to file \"{0}\".", ToMachinePath(path));
        }
        Sleep(kPause);
    }
}

YFileChange::~YFileChange()
{
    if (lockFile) {
        // Before it is closed: then others may take the name.
        DeleteFileW(lockPath.ToWideChars().GetWideChars());
        std::fclose(lockFile);
    }
}
