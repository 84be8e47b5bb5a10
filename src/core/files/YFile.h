#pragma once

#include "core/text/YString.h"

class YStringList;

// Files and folders apart from their contents, and the start of programs. Paths may use either separator.
// What fails throws a message that names the path and the system's reason.

// The empty path stands for the list of all drives, which exists.
bool FileExists(const YString& path); // as a file or a folder
bool IsFileMissing(const YString& path); // for certain: false also when the system cannot reach the place
bool DirectoryExists(const YString& path);
bool IsLink(const YString& path); // wherever it leads
bool IsAccessibleDirectory(const YString& path); // asks the drive as well; needs an absolute path

YString GetCurrentDirectory();
void ListLogicalDrives(YStringList& drives); // appends "C:" and its like

void MakeDirectory(const YString& path);
void CreatePath(const YString& path); // with all missing parents, which slashes separate
void RenameFile(const YString& from, const YString& to); // never replaces another file
void DeleteFile(const YString& path); // even when it is write-protected
void RemoveEmptyDirectory(const YString& path);

namespace YFile {

// Starts a program, or opens a document with the user's program for it. Gives the exit code when it waits. A
// working folder becomes the current folder of the whole process.
int32_t Execute(const YString& file, const YStringList& arguments, const YString& workingFolder, bool wait);

void ExecuteWWW(const YString& address);
void ExecuteMail(const YString& address, const YString& subject);

} // namespace YFile
