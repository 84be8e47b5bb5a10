#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include <xcb/xcb.h>

// What was copied last, in a file that lasts as long as the user's login: the selection ends with the program
// that owns it. There is none without $XDG_RUNTIME_DIR.
namespace X11ClipboardFile {

using Entries = std::map<std::string, std::shared_ptr<const std::string>>; // by the names of their targets

void Write(xcb_window_t owner, const Entries& entries);
void Delete();

std::optional<xcb_window_t> FindOwner(); // none without a file
std::optional<std::string> Read(const std::string& target);

} // namespace X11ClipboardFile
