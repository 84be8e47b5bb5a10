#include "windows/user/x11/X11Clipboard.h"

#include "windows/kernel/NativeText.h"
#include "windows/user/x11/X11ClipboardFile.h"
#include "windows/user/x11/X11Transfer.h"

#include <xcb/xfixes.h>

namespace {

using namespace std::chrono_literals;

constexpr auto kLongestWait = 1s;
constexpr auto kSilenceRemembered = 200ms; // pasting tries a second format at once
constexpr size_t kPieceBytes = 1 << 18;

std::string TargetOf(const ClipboardFormat& format)
{
    switch (format.number) {
    case CF_UNICODETEXT: return "UTF8_STRING";
    case CF_TEXT: return "STRING";
    default: return ToNativeText(format.name);
    }
}

// Text travels without its closing zero.
std::string ToWire(const ClipboardEntry& entry)
{
    if (entry.format.number == CF_UNICODETEXT) {
        std::u16string text(entry.bytes.size() / sizeof(char16_t), 0);
        entry.bytes.copy(reinterpret_cast<char*>(text.data()), text.size() * sizeof(char16_t));
        return ToNativeText(text.c_str());
    }
    return entry.format.number == CF_TEXT ? entry.bytes.c_str() : entry.bytes;
}

std::string FromWire(const ClipboardFormat& format, std::string bytes)
{
    if (format.number == CF_UNICODETEXT) {
        const std::u16string text = FromUtf8Text(bytes);
        return {reinterpret_cast<const char*>(text.c_str()), (text.size() + 1) * sizeof(char16_t)};
    }
    return format.number == CF_TEXT ? std::move(bytes) + '\0' : std::move(bytes);
}

} // namespace

X11Clipboard::X11Clipboard(X11Connection& connection)
    : connection(connection)
{
}

void X11Clipboard::WatchOwner()
{
    xcb_xfixes_select_selection_input(connection, connection.GetRoot(), connection.GetAtom("CLIPBOARD"),
        XCB_XFIXES_SELECTION_EVENT_MASK_SET_SELECTION_OWNER);
    ownerEvent = xcb_get_extension_data(connection, &xcb_xfixes_id)->first_event;
    NoteOwner(GetOwner());
}

void X11Clipboard::Offer(const std::vector<ClipboardEntry>& entries)
{
    X11ClipboardFile::Entries kept;
    offered.clear();
    for (const ClipboardEntry& entry : entries) {
        if (const std::string target = TargetOf(entry.format); !target.empty()) {
            kept[target] = offered[connection.GetAtom(target)] =
                std::make_shared<const std::string>(ToWire(entry));
        }
    }
    if (!window) {
        window = connection.CreateUnseenWindow();
    }
    X11ClipboardFile::Write(window, kept); // before others hear of the new owner
    xcb_set_selection_owner(connection, window, connection.GetAtom("CLIPBOARD"), XCB_CURRENT_TIME);
    connection.Synchronize();
}

void X11Clipboard::Handle(const xcb_generic_event_t& event)
{
    if (ownerEvent && TypeOf(event) == ownerEvent) {
        return NoteOwner(As<xcb_xfixes_selection_notify_event_t>(event).owner);
    }
    switch (TypeOf(event)) {
    case XCB_SELECTION_REQUEST: {
        const auto& request = As<xcb_selection_request_event_t>(event);
        const xcb_atom_t property =
            request.property ? request.property : request.target; // old programs name none
        const bool isAnswered = Answer(request.requestor, property, request.target);
        connection.Send(request.requestor,
            xcb_selection_notify_event_t{XCB_SELECTION_NOTIFY, 0, 0, request.time, request.requestor,
                request.selection, request.target, isAnswered ? property : 0});
        break;
    }
    case XCB_PROPERTY_NOTIFY:
        if (const auto& change = As<xcb_property_notify_event_t>(event);
            change.state == XCB_PROPERTY_DELETE) {
            SendNextPiece(change.window, change.atom);
        }
        break;
    case XCB_DESTROY_NOTIFY:
        std::erase_if(deliveries, [&](const Delivery& delivery) {
            return delivery.window == As<xcb_destroy_notify_event_t>(event).window;
        });
        break;
    }
}

// Without any owner, what was copied before this connection still counts: here or, by the file, anywhere.
bool X11Clipboard::IsForeign()
{
    const xcb_window_t owner = GetOwner();
    return !connection.IsLost() && (owner != window || (!owner && X11ClipboardFile::FindOwner()));
}

void X11Clipboard::NoteOwner(xcb_window_t owner)
{
    if (owner && X11ClipboardFile::FindOwner() != owner) {
        X11ClipboardFile::Delete();
    }
}

std::optional<std::string> X11Clipboard::Fetch(const ClipboardFormat& format)
{
    const xcb_window_t owner = GetOwner();
    const std::string target = TargetOf(format);
    if (target.empty() || (owner && owner == silentOwner && X11Clock::now() < silentUntil)) {
        return std::nullopt;
    }
    if (!owner) {
        auto kept = X11ClipboardFile::Read(target);
        return kept ? std::optional(FromWire(format, std::move(*kept))) : std::nullopt;
    }
    X11Transfer transfer(
        connection, connection.GetAtom("CLIPBOARD"), connection.GetAtom(target), XCB_CURRENT_TIME);
    for (auto limit = X11Clock::now() + kLongestWait; !transfer.IsOver();) {
        X11Event event = connection.AwaitNewEvent(limit);
        if (!event) {
            silentOwner = owner;
            silentUntil = X11Clock::now() + kSilenceRemembered;
            return std::nullopt;
        }
        if (transfer.Handle(*event)) {
            limit = X11Clock::now() + kLongestWait;
        } else {
            connection.Defer(std::move(event));
        }
    }
    auto bytes = transfer.TakeBytes();
    return bytes ? std::optional(FromWire(format, std::move(*bytes))) : std::nullopt;
}

xcb_window_t X11Clipboard::GetOwner()
{
    const auto answer = connection.Await(
        xcb_get_selection_owner_reply, xcb_get_selection_owner(connection, connection.GetAtom("CLIPBOARD")));
    return answer ? answer->owner : 0;
}

bool X11Clipboard::Answer(xcb_window_t requestor, xcb_atom_t property, xcb_atom_t target)
{
    if (target == connection.GetAtom("TARGETS")) {
        std::vector<uint32_t> targets{target};
        for (const auto& [type, bytes] : offered) {
            targets.push_back(type);
        }
        connection.SetWords(requestor, property, XCB_ATOM_ATOM, targets);
        return true;
    }
    const auto found = offered.find(target);
    if (found == offered.end()) {
        return false;
    }
    const Bytes& bytes = found->second;
    std::erase_if(
        deliveries, [&](const Delivery& old) { return old.window == requestor && old.property == property; });
    if (bytes->size() <= GetPieceBytes()) {
        connection.SetBytes(requestor, property, target, *bytes);
        return true;
    }
    const uint32_t events = XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_STRUCTURE_NOTIFY;
    xcb_change_window_attributes(connection, requestor, XCB_CW_EVENT_MASK, &events);
    connection.SetWords(
        requestor, property, connection.GetAtom("INCR"), {static_cast<uint32_t>(bytes->size())});
    deliveries.push_back({requestor, property, target, bytes});
    return true;
}

// An empty piece ends the delivery.
void X11Clipboard::SendNextPiece(xcb_window_t requestor, xcb_atom_t property)
{
    const auto delivery = std::ranges::find_if(deliveries,
        [&](const Delivery& each) { return each.window == requestor && each.property == property; });
    if (delivery == deliveries.end()) {
        return;
    }
    const std::string_view piece = std::string_view(*delivery->bytes).substr(delivery->sent, GetPieceBytes());
    connection.SetBytes(requestor, property, delivery->type, piece);
    delivery->sent += piece.size();
    if (piece.empty()) {
        deliveries.erase(delivery);
    }
}

size_t X11Clipboard::GetPieceBytes() const { return std::min(kPieceBytes, connection.GetMostRequestBytes()); }
