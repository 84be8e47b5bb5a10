#pragma once

// The Windows functions that the system calls, on Linux: the same names, with the behaviour that its callers
// rely on. "C:" shows a folder of this machine (Machine.h tells and sets which) in every path taken or given,
// and slash and backslash both separate. Failures leave their code for GetLastError.

#include <cstddef>
#include <cstdint>
#include <cstdio>

using HANDLE = void*;

// ---- Errors

uint32_t GetLastError();
void SetLastError(uint32_t code);

inline constexpr uint32_t FORMAT_MESSAGE_ALLOCATE_BUFFER = 0x100;
inline constexpr uint32_t FORMAT_MESSAGE_IGNORE_INSERTS = 0x200;
inline constexpr uint32_t FORMAT_MESSAGE_FROM_SYSTEM = 0x1000;

// Serves the three flags above together: `buffer` is the address of a pointer, which LocalFree releases.
// The text ends with a line break. 0 for a code without text.
uint32_t FormatMessageW(uint32_t flags, const void* source, uint32_t code, uint32_t language,
    char16_t* buffer, uint32_t size, void* arguments);
void* LocalFree(void* block);

// ---- Files and folders

inline constexpr uint32_t INVALID_FILE_ATTRIBUTES = 0xFFFFFFFF;
inline constexpr uint32_t FILE_ATTRIBUTE_READONLY = 1;
inline constexpr uint32_t FILE_ATTRIBUTE_DIRECTORY = 16;
inline constexpr uint32_t FILE_ATTRIBUTE_REPARSE_POINT = 0x400; // a link
inline constexpr uint32_t MOVEFILE_REPLACE_EXISTING = 1;
inline constexpr int MAX_PATH = 260;

uint32_t GetFileAttributesW(const char16_t* path);
int SetFileAttributesW(const char16_t* path, uint32_t attributes);
int CreateDirectoryW(const char16_t* path, void* security);
int RemoveDirectoryW(const char16_t* path);
int DeleteFileW(const char16_t* path);
int MoveFileW(const char16_t* from, const char16_t* to);
int MoveFileExW(const char16_t* from, const char16_t* to, uint32_t flags);

struct WIN32_FIND_DATAW {
    uint32_t dwFileAttributes;
    char16_t cFileName[MAX_PATH];
};

// `pattern` is "folder/*". Gives "." and ".." too, sorted by name without regard to case.
HANDLE FindFirstFileW(const char16_t* pattern, WIN32_FIND_DATAW* entry);
int FindNextFileW(HANDLE search, WIN32_FIND_DATAW* entry);
int FindClose(HANDLE search);
inline const HANDLE INVALID_HANDLE_VALUE = reinterpret_cast<HANDLE>(intptr_t{-1});

uint32_t GetLogicalDriveStringsW(uint32_t units, char16_t* buffer);
int GetVolumeInformationW(const char16_t* root, char16_t* name, uint32_t nameUnits, uint32_t* serial,
    uint32_t* longestComponent, uint32_t* flags, char16_t* system, uint32_t systemUnits);

uint32_t GetCurrentDirectoryW(uint32_t units, char16_t* buffer);
uint32_t GetTempPathW(uint32_t units, char16_t* buffer);

// `folder` is a CSIDL number; 0 on success.
int32_t SHGetFolderPathW(HANDLE owner, int folder, HANDLE token, uint32_t flags, char16_t* path);

// The C runtime's files and folders.
// Fails while somebody else has the file open in this way. What is created so is never a link's target.
inline constexpr int _SH_DENYRW = 0x10;
inline constexpr int _SH_DENYNO = 0x40;
std::FILE* _wfsopen(const char16_t* path, const char16_t* mode, int sharing);
int _fseeki64(std::FILE* file, int64_t offset, int origin);
int64_t _ftelli64(std::FILE* file);
int _fileno(std::FILE* file);
int _chsize_s(int descriptor, int64_t size);
int _commit(int descriptor); // waits until the disk holds what was written
int _chdir(const char* path); // UTF-8, like all 8-bit text here

// ---- Time

struct SYSTEMTIME {
    uint16_t wYear, wMonth, wDayOfWeek, wDay, wHour, wMinute, wSecond, wMilliseconds;
};

uint32_t timeGetTime(); // milliseconds that wrap: compare unsigned differences
void Sleep(uint32_t milliseconds);
int SwitchToThread();
void GetSystemTime(SYSTEMTIME* time);
void GetLocalTime(SYSTEMTIME* time);

// ---- Threads and synchronisation

struct CRITICAL_SECTION {
    void* section;
};

void InitializeCriticalSection(CRITICAL_SECTION* section);
void EnterCriticalSection(CRITICAL_SECTION* section);
int TryEnterCriticalSection(CRITICAL_SECTION* section);
void LeaveCriticalSection(CRITICAL_SECTION* section);
void DeleteCriticalSection(CRITICAL_SECTION* section);

HANDLE CreateMutexW(void* security, int owned, const char16_t* name);
int ReleaseMutex(HANDLE mutex);
HANDLE CreateSemaphoreW(void* security, int32_t count, int32_t maximum, const char16_t* name);
int ReleaseSemaphore(HANDLE semaphore, int32_t count, int32_t* previous);

inline constexpr uint32_t INFINITE = 0xFFFFFFFF;
inline constexpr uint32_t WAIT_OBJECT_0 = 0;
inline constexpr uint32_t WAIT_ABANDONED = 0x80;
inline constexpr uint32_t WAIT_TIMEOUT = 258;
inline constexpr uint32_t WAIT_FAILED = 0xFFFFFFFF;

// For mutexes, semaphores, threads and processes.
uint32_t WaitForSingleObject(HANDLE object, uint32_t milliseconds);
int CloseHandle(HANDLE object);

inline constexpr uint32_t TLS_OUT_OF_INDEXES = 0xFFFFFFFF;
uint32_t TlsAlloc();
int TlsFree(uint32_t slot);
void* TlsGetValue(uint32_t slot);
int TlsSetValue(uint32_t slot, void* value);

inline constexpr uint32_t CREATE_SUSPENDED = 4;
HANDLE CreateThread(
    void* security, size_t stack, uint32_t (*routine)(void*), void* argument, uint32_t flags, uint32_t* id);
uint32_t ResumeThread(HANDLE thread);
int SetThreadPriority(HANDLE thread, int priority);
int TerminateThread(HANDLE thread, uint32_t exitCode);

// ---- Programs, documents and libraries

inline constexpr int _P_WAIT = 0;
inline constexpr int _P_NOWAIT = 1;
intptr_t _spawnvp(int mode, const char* file, const char* const* arguments);

inline constexpr uint32_t SEE_MASK_NOCLOSEPROCESS = 0x40;
inline constexpr uint32_t SEE_MASK_FLAG_NO_UI = 0x400;
inline constexpr int SW_SHOWNORMAL = 1;

struct SHELLEXECUTEINFOW {
    uint32_t fMask;
    const char16_t* lpVerb;
    const char16_t* lpFile;
    const char16_t* lpParameters;
    const char16_t* lpDirectory;
    int nShow;
    HANDLE hProcess;
};

int ShellExecuteExW(SHELLEXECUTEINFOW* request);
int GetExitCodeProcess(HANDLE process, uint32_t* exitCode);

HANDLE GetModuleHandleW(const char16_t* name); // always null: the library that holds this code
uint32_t GetModuleFileNameW(HANDLE module, char16_t* path, uint32_t units);
void* GetProcAddress(HANDLE module, const char* name);
int FreeLibrary(HANDLE module);

inline constexpr uint32_t MB_ICONWARNING = 0x30;
int MessageBoxW(HANDLE owner, const char16_t* text, const char16_t* caption, uint32_t flags);

int32_t CoInitialize(void* reserved);
void CoUninitialize();

// ---- Clipboard

inline constexpr uint32_t CF_TEXT = 1;
inline constexpr uint32_t CF_UNICODETEXT = 13;
inline constexpr uint32_t GMEM_MOVEABLE = 2;
inline constexpr uint32_t GMEM_DDESHARE = 0x2000;

int OpenClipboard(HANDLE owner);
int EmptyClipboard();
HANDLE SetClipboardData(uint32_t format, HANDLE memory);
HANDLE GetClipboardData(uint32_t format);
int CloseClipboard();
uint32_t RegisterClipboardFormatW(const char16_t* name);

HANDLE GlobalAlloc(uint32_t flags, size_t size);
void* GlobalLock(HANDLE memory);
int GlobalUnlock(HANDLE memory);
size_t GlobalSize(HANDLE memory);
HANDLE GlobalFree(HANDLE memory);
