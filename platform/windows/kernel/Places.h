#pragma once

// What the text of a path cannot tell on this machine, where links and mounts lead anywhere. A link is only
// itself here, never the folder that it leads to.

#include <cstdint>

inline constexpr uint32_t ERROR_ACCESS_DENIED = 5; // for those who refuse to touch such places

namespace Machine {

// Whether a file system or a drive begins at this folder.
bool IsMountPoint(const char16_t* path);

// Whether the way to `inner`, which need not exist, leads to or through the folder.
bool IsOrHolds(const char16_t* folder, const char16_t* inner);

} // namespace Machine
