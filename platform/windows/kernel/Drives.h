#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The path under which the system sees a native one ("C:\\..."); empty when no drive shows it.
std::u16string ShownPath(const std::string& nativePath);

// Whether "C:" shows the whole machine rather than a scratch folder.
bool ShowsWholeMachine();

// Copies a path to the caller's buffer. Returns its length, or the room it needs when it does not fit.
uint32_t GivePath(std::u16string_view path, char16_t* buffer, uint32_t units);
