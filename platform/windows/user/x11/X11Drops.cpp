/*
 * Follows a drag by its XDND messages and, once the files are dropped, fetches the list of their
 * addresses from the source. XdndEnter starts `drag`, each XdndPosition is answered with a status,
 * and XdndDrop starts `transfer`, which later events carry on until the bytes are there. Only then
 * does Handle return a drop, with the addresses turned into paths. While a transfer runs, `drag`
 * must stay, for the result and the closing message are both made from it.
 */
#include "windows/user/x11/X11Drops.h"

#include "windows/kernel/Drives.h"
#include "windows/user/Messages.h"

#include <charconv>
#include <climits>

#include <unistd.h>

namespace {

constexpr uint32_t kVersion = 5;
constexpr char kFileList[] = "text/uri-list";

bool IsThisMachine(std::string_view name)
{
    // One byte more than gethostname may fill, so that the name ends in a zero even when it is cut
    // short.
    char own[HOST_NAME_MAX + 1] = {};
    gethostname(own, HOST_NAME_MAX);
    return name.empty() || name == "localhost" || name == own;
}

std::string DecodePercents(std::string_view text)
{
    std::string bytes;
    for (size_t i = 0; i < text.size(); ++i) {
        const char* digits = text.data() + i + 1;
        uint8_t byte = text[i];
        // Two characters must follow the sign and both must be hexadecimal: "%41" becomes "A",
        // while "%4" at the end and "%4G" stay as they are.
        if (uint8_t coded = 0; byte == '%' && i + 2 < text.size()
            && std::from_chars(digits, digits + 2, coded, 16).ptr == digits + 2) {
            byte = coded;
            i += 2;
        }
        bytes += static_cast<char>(byte);
    }
    return bytes;
}

// Empty for all that is no file of this machine.
std::u16string PathOf(std::string_view address)
{
    constexpr std::string_view kScheme = "file:";
    if (!address.starts_with(kScheme)) {
        return {};
    }
    address.remove_prefix(kScheme.size());
    if (address.starts_with("//")) {
        const size_t end = std::min(address.find('/', 2), address.size());
        if (!IsThisMachine(address.substr(2, end - 2))) {
            return {};
        }
        address.remove_prefix(end);
    }
    const std::string path = DecodePercents(address);
    // Checked after the decoding, since "%00" becomes a zero byte only there.
    return path.starts_with('/') && path.find('\0') == std::string::npos ? ShownPath(path) : u"";
}

std::vector<std::u16string> ListFiles(std::string_view addresses)
{
    std::vector<std::u16string> files;
    while (!addresses.empty()) {
        // Between "\r" and "\n" lies an empty piece, which PathOf turns down like a comment line.
        const size_t end = std::min(addresses.find_first_of(std::string_view("\r\n\0", 3)), addresses.size());
        if (std::u16string path = PathOf(addresses.substr(0, end)); !path.empty()) {
            files.push_back(std::move(path));
        }
        addresses.remove_prefix(std::min(end + 1, addresses.size()));
    }
    return files;
}

} // namespace

X11Drops::X11Drops(X11Connection& connection)
    : connection(connection)
{
}

void X11Drops::Accept(xcb_window_t window, bool accepts)
{
    if (accepts) {
        connection.SetWords(window, connection.GetAtom("XdndAware"), XCB_ATOM_ATOM, {kVersion});
    } else {
        xcb_delete_property(connection, window, connection.GetAtom("XdndAware"));
    }
}

std::optional<X11Drops::Drop> X11Drops::Handle(const xcb_generic_event_t& event)
{
    if (TypeOf(event) == XCB_CLIENT_MESSAGE) {
        HandleMessage(As<xcb_client_message_event_t>(event));
    }
    if (!transfer || !transfer->Handle(event) || !transfer->IsOver()) {
        return std::nullopt;
    }
    // Copied out before Finish, which resets `drag`.
    const Drop drop{drag->target, drag->position, ListFiles(transfer->TakeBytes().value_or(""))};
    Finish(!drop.files.empty());
    return drop.files.empty() ? std::nullopt : std::optional(drop);
}

void X11Drops::HandleMessage(const xcb_client_message_event_t& message)
{
    const uint32_t* words = message.data.data32;
    const auto is = [&](const char* type) { return message.type == connection.GetAtom(type); };
    if (is("XdndEnter")) {
        // A new drag replaces one whose transfer is still under way.
        transfer.reset();
        drag = {words[0], message.window, OffersFiles(words)};
    } else if (!drag || drag->source != words[0] || transfer) {
        return;
    } else if (is("XdndPosition")) {
        drag->position = {GET_Y_LPARAM(words[2]), GET_X_LPARAM(words[2])}; // x comes first here
        const uint32_t action = drag->hasFiles ? connection.GetAtom("XdndActionCopy") : 0;
        connection.Send(drag->source,
            connection.MakeMessage(drag->source, "XdndStatus", {drag->target, drag->hasFiles, 0, 0, action}));
    } else if (is("XdndDrop") && drag->hasFiles) {
        transfer.emplace(
            connection, connection.GetAtom("XdndSelection"), connection.GetAtom(kFileList), words[2]);
    } else if (is("XdndDrop")) {
        Finish(false);
    } else if (is("XdndLeave")) {
        drag.reset();
    }
}

// Up to three types stand in the message, more in a property of the source.
bool X11Drops::OffersFiles(const uint32_t* enterWords)
{
    // The lowest bit of the second word tells that the source has more than three types.
    const std::vector<uint32_t> types = enterWords[1] & 1
        ? connection.GetProperty(enterWords[0], connection.GetAtom("XdndTypeList")).GetWords()
        : std::vector<uint32_t>(enterWords + 2, enterWords + 5);
    return std::ranges::count(types, connection.GetAtom(kFileList)) > 0;
}

void X11Drops::Finish(bool wasTaken)
{
    const uint32_t action = wasTaken ? connection.GetAtom("XdndActionCopy") : 0;
    // Must come before the resets, as the message names both windows of the drag.
    connection.Send(
        drag->source, connection.MakeMessage(drag->source, "XdndFinished", {drag->target, wasTaken, action}));
    transfer.reset();
    drag.reset();
}
