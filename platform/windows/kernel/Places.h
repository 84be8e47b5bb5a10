#pragma once

// What the text of a path cannot tell on this machine, where links and mounts lead anywhere. But for
// FollowLink, a link is only itself here, never what it leads to.

#include <cstdint>
#include <string>

inline constexpr uint32_t ERROR_ACCESS_DENIED = 5; // for those who refuse to touch such places

namespace Machine {

// Whether a file system or a drive begins at this folder.
bool IsMountPoint(const char16_t* path);

// Whether the way to `inner`, which need not exist, leads to or through the folder.
bool IsOrHolds(const char16_t* folder, const char16_t* inner);

// The path under which a linked file lies, or would if it existed. Any other path comes back as it is.
std::u16string FollowLink(const char16_t* path);

// Gives a file the same rights for owner, group and others as another one has. A missing one changes nothing.
void CopyRights(const char16_t* from, const char16_t* to);

} // namespace Machine
