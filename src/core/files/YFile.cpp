#include "core/files/YFile.h"

#include "core/files/DirectorySearch.h"
#include "core/files/Paths.h"
#include "core/text/Translation.h"
#include "core/text/YCharBuffer.h"
#include "core/text/YStringList.h"

#include "windows/Windows.h"
#include "windows/kernel/Places.h"

namespace {

bool HasAttribute(const YString& path, uint32_t attribute)
{
    const uint32_t attributes = GetFileAttributesW(path.ToWideChars().GetWideChars());
    return attributes != INVALID_FILE_ATTRIBUTES && (attributes & attribute);
}

int32_t OpenWithShell(const YString& file, const YString& parameters, const YString& workingFolder, bool wait)
{
    const YCharBuffer wideFile = file.ToWideChars();
    const YCharBuffer wideParameters = parameters.ToWideChars();
    const YCharBuffer wideFolder = workingFolder.ToWideChars();
    SHELLEXECUTEINFOW request = {};
    request.fMask = SEE_MASK_NOCLOSEPROCESS | SEE_MASK_FLAG_NO_UI;
    request.lpVerb = u"open";
    request.lpFile = wideFile.GetWideChars();
    request.lpParameters = wideParameters.GetWideChars();
    request.lpDirectory = workingFolder.IsEmpty() ? nullptr : wideFolder.GetWideChars();
    request.nShow = SW_SHOWNORMAL;
    if (!ShellExecuteExW(&request)) {
        throw SystemError("Could not execute file \"{0}\".", ToMachinePath(file));
    }

    uint32_t exitCode = 0;
    if (request.hProcess) { // none when a running program took the document
        if (wait) {
            WaitForSingleObject(request.hProcess, INFINITE);
            GetExitCodeProcess(request.hProcess, &exitCode);
        }
        CloseHandle(request.hProcess);
    }
    return static_cast<int32_t>(exitCode);
}

} // namespace

bool FileExists(const YString& path)
{
    return path.IsEmpty() || GetFileAttributesW(path.ToWideChars().GetWideChars()) != INVALID_FILE_ATTRIBUTES;
}

// A link may be there, and lead to a file that has yet to come.
bool IsFileMissing(const YString& path)
{
    constexpr uint32_t kNoFile = 2, kNoFolder = 3;
    const YString file(Machine::FollowLink(path.ToWideChars().GetWideChars()).c_str());
    if (FileExists(file)) {
        return false;
    }
    const uint32_t reason = GetLastError();
    return reason == kNoFile || reason == kNoFolder;
}

bool DirectoryExists(const YString& path)
{
    const bool bareDrive = path.GetLength() == 2 && path[1] == u':';
    return path.IsEmpty() || bareDrive || HasAttribute(path, FILE_ATTRIBUTE_DIRECTORY);
}

bool IsLink(const YString& path) { return HasAttribute(path, FILE_ATTRIBUTE_REPARSE_POINT); }

bool IsAccessibleDirectory(const YString& path)
{
    if (path.IsEmpty()) {
        return true;
    }
    const char16_t root[] = {path[0], u':', u'\\', 0};
    uint32_t flags = 0;
    return GetVolumeInformationW(root, nullptr, 0, nullptr, nullptr, &flags, nullptr, 0)
        && HasAttribute(path, FILE_ATTRIBUTE_DIRECTORY);
}

YString GetCurrentDirectory()
{
    char16_t path[kLongestPath] = u"";
    GetCurrentDirectoryW(kLongestPath, path);
    return NormalizePath(YString(path));
}

void ListLogicalDrives(YStringList& drives)
{
    DirectorySearch search("", {.folders = true});
    for (DirectoryEntry drive; search.Next(drive);) {
        drives.Add(drive.name);
    }
}

void MakeDirectory(const YString& path)
{
    if (DirectoryExists(path) || CreateDirectoryW(path.ToWideChars().GetWideChars(), nullptr)) {
        return;
    }
    const YException failure = SystemError("Could not create path \"{0}\".", ToMachinePath(path));
    if (!DirectoryExists(path)) { // else somebody else was faster
        throw failure;
    }
}

void CreatePath(const YString& path)
{
    if (DirectoryExists(path)) {
        return;
    }
    for (int slash = path.Find(u'/'); slash >= 0; slash = path.Find(u'/', slash + 1)) {
        MakeDirectory(path.SubString(0, slash));
    }
    MakeDirectory(path);
}

void RenameFile(const YString& from, const YString& to)
{
    if (!(from == to) && !MoveFileW(from.ToWideChars().GetWideChars(), to.ToWideChars().GetWideChars())) {
        throw SystemError(
            "Could not rename file \"{0}\" to \"{1}\".", ToMachinePath(from), ToMachinePath(to));
    }
}

void DeleteFile(const YString& path)
{
    const YCharBuffer file = path.ToWideChars();
    SetFileAttributesW(file.GetWideChars(), 0);
    if (!DeleteFileW(file.GetWideChars())) {
        throw SystemError("Could not delete file \"{0}\".", ToMachinePath(path));
    }
}

void RemoveEmptyDirectory(const YString& path)
{
    if (!RemoveDirectoryW(path.ToWideChars().GetWideChars())) {
        throw SystemError("Could not remove directory \"{0}\".", ToMachinePath(path));
    }
}

int32_t YFile::Execute(
    const YString& file, const YStringList& arguments, const YString& workingFolder, bool wait)
{
    if (!workingFolder.IsEmpty()) {
        _chdir(workingFolder.ToUTF8().GetChars());
    }
    YArray<YCharBuffer> texts;
    texts.Add(file.ToUTF8());
    for (const YString& argument : arguments) {
        texts.Add(argument.ToUTF8());
    }
    YArray<const char*> list;
    for (const YCharBuffer& text : texts) {
        list.Add(text.GetChars());
    }
    list.Add(nullptr);

    const intptr_t result = _spawnvp(wait ? _P_WAIT : _P_NOWAIT, list[0], list.GetItems());
    return result == -1 ? OpenWithShell(file, arguments.Join(" "), workingFolder, wait)
                        : static_cast<int32_t>(result);
}

// Addresses are no programs: they go straight to the shell.
void YFile::ExecuteWWW(const YString& address)
{
    if (!address.IsEmpty()) {
        OpenWithShell(address.Find(u':') < 0 ? "http://" + address : address, "", "", false);
    }
}

void YFile::ExecuteMail(const YString& address, const YString& subject)
{
    YString link = "mailto: " + address;
    if (!subject.IsEmpty()) {
        link.Append("?subject=").Append(subject);
    }
    OpenWithShell(link, "", "", false);
}
