#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include <xcb/xcb.h>

// What was copied last, in a file that lasts as long as the user's login: the selection ends with the program
// that owns it. There is none without $XDG_RUNTIME_DIR.
namespace X11ClipboardFile {

using Entries = std::map<std::string, std::shared_ptr<const std::string>>; // by the names of their targets

struct Origin {
    xcb_window_t owner = XCB_NONE;
    int lastText = 0; // what MakeTextHash gave for the last text on the clipboard, if that is known
};

void Write(const Origin& origin, const Entries& entries);
void Delete();

std::optional<Origin> FindOrigin(); // none without a file
std::optional<std::string> Read(const std::string& target);

// From 1 to 255. The text may be a password, and so short a hash tells it to nobody who tries them all. That
// other texts sometimes have the same does no harm.
int MakeTextHash(std::string_view text);

} // namespace X11ClipboardFile
