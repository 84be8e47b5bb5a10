#pragma once

// What the Windows functions show of this machine. The plug-in itself only asks for native paths; tests show
// a scratch folder, fixed times and recorded calls in place of the user's own.

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

struct SYSTEMTIME;

namespace Machine {

// The UTF-8 path by which libraries such as FreeType open the file.
std::string NativePath(const char16_t* path);

// Shows a native folder as "C:". Unless it is "/", the special folders and the temporary one then lie inside
// it.
void ShowFolder(const std::string& nativeFolder);

// Adds or removes a further drive; one whose volume fails is listed but gives no information.
void AddDrive(char letter, const std::string& nativeFolder, bool volumeFails = false);
void RemoveDrive(char letter);

// Gives the special folder of a CSIDL number another path ("C:\..."); an empty one makes the call fail.
void SetSpecialFolder(int folder, const std::u16string& path);
void ResetSpecialFolders();

// Stops the wall clock (both the UTC and the local one) at a time; null lets it run again.
void StopClock(const SYSTEMTIME* time);

// The same for the milliseconds of timeGetTime, from any thread.
void StopTicks(std::optional<uint32_t> milliseconds);

// While a list is given, opened documents are noted in it instead of being shown.
struct Opened {
    std::u16string file, parameters;
};
void RecordOpened(std::vector<Opened>* list);

} // namespace Machine
