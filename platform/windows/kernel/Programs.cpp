/*
 * Starts programs and sees to it that they are collected after they end. StartProgram yields a
 * process number, which then goes one of three ways: CollectProgram waits for it at once, LetRun
 * keeps it for later, or a Process owns it behind a handle. On top of these stand the Windows
 * calls that run a command, open a document or show a message. While a list is set for recording,
 * documents are noted instead of opened.
 */
#include "windows/Windows.h"
#include "windows/kernel/Errors.h"
#include "windows/kernel/Handle.h"
#include "windows/kernel/Machine.h"
#include "windows/kernel/NativeText.h"

#include <csignal>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <optional>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// Not owned: the list must live until RecordOpened is given another one or null.
constinit std::vector<Machine::Opened>* recordedOpened = nullptr;

// The process, or -1. A host may have blocked or ignored signals that the program relies on.
pid_t StartProgram(const char* file, const char* const* arguments, const char* folder = nullptr)
{
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    // Without these flags the mask and the default set below would be ignored.
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);
    sigset_t signals;
    sigemptyset(&signals);
    // The set must still be empty here, which unblocks every signal in the program. It is copied,
    // so the same variable can then collect the signals to reset.
    posix_spawnattr_setsigmask(&attributes, &signals);
    sigaddset(&signals, SIGPIPE);
    sigaddset(&signals, SIGCHLD);
    posix_spawnattr_setsigdefault(&attributes, &signals);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    if (folder) {
        posix_spawn_file_actions_addchdir_np(&actions, folder);
    }

    pid_t process = -1;
    // posix_spawnp returns its error number instead of setting errno, hence Fail(failure). A file
    // without a slash is looked up in PATH.
    const int failure =
        posix_spawnp(&process, file, &actions, &attributes, const_cast<char* const*>(arguments), environ);
    posix_spawn_file_actions_destroy(&actions);
    posix_spawnattr_destroy(&attributes);
    if (failure != 0) {
        Fail(failure);
        return -1;
    }
    return process;
}

// The exit code once the program has ended. `options` is WNOHANG to ask without waiting.
std::optional<uint32_t> CollectProgram(pid_t process, int options)
{
    int status = 0;
    pid_t ended;
    // A signal handler may interrupt the wait without the program having ended.
    do {
        ended = waitpid(process, &status, options);
    } while (ended < 0 && errno == EINTR);
    // waitpid gives 0 only under WNOHANG, while the program still runs. Without that option the
    // result therefore has a value.
    if (ended == 0) {
        return std::nullopt;
    }
    if (ended < 0) {
        return 0; // the host has programs collected by itself
    }
    // An exit with 3 gives 3; a program killed by signal 9 gives 137, as in a shell.
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

// Ended programs stay in the machine's table until they are collected. Those that nobody waits for are kept
// here and looked at when the next one comes.
void LetRun(pid_t process)
{
    static constinit std::mutex lock;
    static std::vector<pid_t> running;
    const std::lock_guard guard(lock);
    // Each call first collects the earlier programs that have ended meanwhile, so the list does
    // not grow with finished ones.
    std::erase_if(running, [](pid_t earlier) { return CollectProgram(earlier, WNOHANG).has_value(); });
    running.push_back(process);
}

// Owns the duty to collect one program. The exit code is remembered because waitpid gives it only
// once, and the number may belong to another process afterwards.
class Process : public Handle {
public:
    explicit Process(pid_t process)
        : process(process)
    {
    }
    ~Process() override
    {
        // A program that still runs when its handle is closed goes on, and LetRun takes over its
        // collection.
        if (!GetExitCode()) {
            LetRun(process);
        }
    }

    uint32_t Wait(uint32_t milliseconds) override
    {
        // Blocks in waitpid instead of polling. The exit code is then set, so the loop below ends
        // at its first test.
        if (milliseconds == INFINITE && !exitCode) {
            exitCode = CollectProgram(process, 0);
        }
        const uint32_t start = timeGetTime();
        while (!GetExitCode()) {
            // The unsigned difference survives the wrap of the clock: from 0xFFFFFFF0 to 0x10 is
            // 32 milliseconds. With a limit of 0 the program is looked at once, without sleeping.
            if (timeGetTime() - start >= milliseconds) {
                return WAIT_TIMEOUT;
            }
            usleep(1000);
        }
        return WAIT_OBJECT_0;
    }

    std::optional<uint32_t> GetExitCode()
    {
        if (!exitCode) {
            exitCode = CollectProgram(process, WNOHANG);
        }
        return exitCode;
    }

private:
    pid_t process;
    std::optional<uint32_t> exitCode;
};

// An address begins with a scheme; a single letter before the colon is a drive.
bool IsAddress(const std::u16string& text)
{
    // "C:\a" has its colon at 1 and is a path, "mailto:x" is an address, and in "/a:b" the slash
    // comes before the colon. Without any slash the search gives npos, which is greater than every
    // position.
    const size_t colon = text.find(u':');
    return colon != text.npos && colon > 1 && text.find_first_of(u"/\\") > colon;
}

} // namespace

void Machine::RecordOpened(std::vector<Opened>* list) { recordedOpened = list; }

intptr_t _spawnvp(int mode, const char* file, const char* const* arguments)
{
    // A bare name is left to the search in PATH; anything with a separator or drive is translated
    // first.
    const bool isPath = std::strpbrk(file, "/\\:");
    const std::string program = isPath ? Machine::NativePath(FromNativeText(file).c_str()) : file;
    const pid_t process = StartProgram(program.c_str(), arguments);
    if (process < 0) {
        return -1;
    }
    if (mode == _P_WAIT) {
        // Never empty, since a wait without WNOHANG returns only with a result.
        return *CollectProgram(process, 0);
    }
    // The caller gets the number, but the collection stays here.
    LetRun(process);
    return process;
}

int _chdir(const char* path)
{
    return Outcome(chdir(Machine::NativePath(FromNativeText(path).c_str()).c_str()) == 0) ? 0 : -1;
}

int ShellExecuteExW(SHELLEXECUTEINFOW* request)
{
    // Cleared first, so that a caller finds no handle after a failure or when it did not ask for
    // one.
    request->hProcess = nullptr;
    const std::u16string file = request->lpFile;
    if (recordedOpened) {
        recordedOpened->push_back({file, request->lpParameters ? request->lpParameters : u""});
        return 1;
    }
    if (!IsAddress(file) && GetFileAttributesW(file.c_str()) == INVALID_FILE_ATTRIBUTES) {
        return 0;
    }
    const std::string target = IsAddress(file) ? ToNativeText(file) : Machine::NativePath(file.c_str());
    const std::string folder = request->lpDirectory ? Machine::NativePath(request->lpDirectory) : "";
    // The target is one argument of its own and passes through no shell, so spaces in it need no
    // quotes.
    const char* const arguments[] = {"xdg-open", target.c_str(), nullptr};
    const pid_t process = StartProgram(arguments[0], arguments, folder.empty() ? nullptr : folder.c_str());
    if (process < 0) {
        constexpr uint32_t kMissing = 2, kNothingOpensIt = 1155;
        if (GetLastError() == kMissing) { // the desktop's program, not the document
            SetLastError(kNothingOpensIt);
        }
        return 0;
    }
    if (request->fMask & SEE_MASK_NOCLOSEPROCESS) {
        // A HANDLE is a void pointer, so it must be made from the same Handle pointer type to
        // which it is later cast back.
        request->hProcess = static_cast<Handle*>(new Process(process));
    } else {
        LetRun(process);
    }
    return 1;
}

int GetExitCodeProcess(HANDLE process, uint32_t* exitCode)
{
    // Stands for a program that has not ended yet. The cast is unchecked, so the handle must come
    // from ShellExecuteExW.
    constexpr uint32_t kStillActive = 259;
    *exitCode = static_cast<Process*>(static_cast<Handle*>(process))->GetExitCode().value_or(kStillActive);
    return 1;
}

// Nobody waits for the answer, so the box is left to a program of the desktop.
int MessageBoxW(HANDLE, const char16_t* text, const char16_t*, uint32_t)
{
    constexpr int kOk = 1;
    const std::string message = ToNativeText(text);
    // The message reaches stderr even where there is no display or zenity cannot be started.
    std::fprintf(stderr, "%s\n", message.c_str());
    if (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY")) {
        const char* const arguments[] = {
            "zenity", "--warning", "--no-markup", "--text", message.c_str(), nullptr};
        if (const pid_t process = StartProgram(arguments[0], arguments); process >= 0) {
            LetRun(process);
        }
    }
    return kOk;
}

// 0 is S_OK, so callers go on; nothing is set up and there is nothing to undo.
int32_t CoInitialize(void*) { return 0; }

void CoUninitialize() { }
