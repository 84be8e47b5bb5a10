#pragma once

#include "core/text/YString.h"

// The system's own paths are absolute, begin with a drive letter and a colon, use the slash alone and have no
// slash at their end. Both separators are accepted on input; a backslash anywhere wins over a later slash.

// The room for a path that the system's calls give, its end included.
inline constexpr uint32_t kLongestPath = 4096;

// This drive holds the whole machine.
inline constexpr const char* kMachineRoot = "C:";

// The user reads and types the machine's own form: "/home/ann" for "C:/home/ann". Other texts stay as they
// are.
YString ToMachinePath(const YString& path);
YString FromMachinePath(const YString& typed);

YString NormalizePath(const YString& path);
YString GetDirectoryPart(const YString& path);
YString GetFileName(const YString& path);
YString GetFileNameWithoutExtension(const YString& path);
YString GetFileExtension(const YString& path);
YString RemoveExtension(const YString& path);
YString AddExtension(const YString& text, const YString& extension);
YString ChangeExtension(const YString& path, const YString& extension);

// Appends a relative path, taking its leading ".." steps back from the base.
YString JoinPath(const YString& base, const YString& relative);
YString MakeRelativePath(const YString& path, const YString& base);

// A reference that stands in a file, resolved against the folder of that file.
YString ResolveRelativePath(const YString& file, const YString& relative);
