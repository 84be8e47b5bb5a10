/*
 * Serves copied data to other X programs through the selection CLIPBOARD and fetches theirs, with
 * a file to fall back on once the program that copied has ended. Offer fills the map of offered
 * bytes and the file, then takes the selection; from then on Handle answers requests and feeds
 * large data piece by piece. Fetch asks the present owner first, and turns to the file only
 * without an owner or behind one that has put the last text back. WatchOwner has to run before
 * later owners are noticed and an outdated file is dropped.
 */
#include "windows/user/x11/X11Clipboard.h"

#include "windows/kernel/NativeText.h"
#include "windows/user/x11/X11Transfer.h"

#include <xcb/xfixes.h>

namespace {

using namespace std::chrono_literals;

constexpr auto kLongestWait = 1s;
constexpr auto kLongestWaitForLastText = 500ms; // in all
constexpr auto kSilenceRemembered = 200ms; // pasting tries a second format at once
constexpr size_t kPieceBytes = 1 << 18;
constexpr char kTextTarget[] = "UTF8_STRING";

// Offer skips an entry whose target comes out empty, and Fetch gives nothing for such a format.
std::string TargetOf(const ClipboardFormat& format)
{
    switch (format.number) {
    case CF_UNICODETEXT: return kTextTarget;
    case CF_TEXT: return "STRING";
    default: return ToNativeText(format.name);
    }
}

// Text travels without its closing zero.
std::string ToWire(const ClipboardEntry& entry)
{
    if (entry.format.number == CF_UNICODETEXT) {
        // An odd last byte is dropped, and c_str() ends the text at its first zero: the six bytes
        // of "ab" with its zero travel as two characters.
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
        // The count takes in the zero behind c_str(), so "ab" becomes six bytes.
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
    // The end of the owner's window or connection counts too, so NoteOwner also sees the selection
    // fall vacant.
    xcb_xfixes_select_selection_input(connection, connection.GetRoot(), connection.GetAtom("CLIPBOARD"),
        XCB_XFIXES_SELECTION_EVENT_MASK_SET_SELECTION_OWNER
            | XCB_XFIXES_SELECTION_EVENT_MASK_SELECTION_WINDOW_DESTROY
            | XCB_XFIXES_SELECTION_EVENT_MASK_SELECTION_CLIENT_CLOSE);
    ownerEvent = xcb_get_extension_data(connection, &xcb_xfixes_id)->first_event;
    // The server tells only of changes from now on, so the present owner is looked up once here.
    NoteOwner();
}

void X11Clipboard::Offer(const std::vector<ClipboardEntry>& entries)
{
    X11ClipboardFile::Entries kept;
    // Deliveries under way share their bytes, so they go on with the old data.
    offered.clear();
    for (const ClipboardEntry& entry : entries) {
        if (const std::string target = TargetOf(entry.format); !target.empty()) {
            kept[target] = offered[connection.GetAtom(target)] =
                std::make_shared<const std::string>(ToWire(entry));
        }
    }
    const int lastText = FindLastText(kept);
    successor = XCB_NONE;
    if (!window) {
        window = connection.CreateUnseenWindow();
    }
    X11ClipboardFile::Write({window, lastText}, kept); // before others hear of the new owner
    xcb_set_selection_owner(connection, window, connection.GetAtom("CLIPBOARD"), XCB_CURRENT_TIME);
    connection.Synchronize();
}

void X11Clipboard::Handle(const xcb_generic_event_t& event)
{
    // Errors arrive with type 0, so without the first test they would pass for news of an owner
    // while nothing is watched.
    if (ownerEvent && TypeOf(event) == ownerEvent) {
        return NoteOwner();
    }
    switch (TypeOf(event)) {
    case XCB_SELECTION_REQUEST: {
        const auto& request = As<xcb_selection_request_event_t>(event);
        const xcb_atom_t property =
            request.property ? request.property : request.target; // old programs name none
        const bool isAnswered = Answer(request.requestor, property, request.target);
        // A property of 0 tells the requestor that it was refused; without any answer it would go
        // on waiting.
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
        // Nobody is left to delete the property, so the delivery would never come to its end.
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
    // A lost connection also yields owner 0, which must not pass for a foreign clipboard. Before
    // the first offer our window is 0 as well, so without an owner the file decides.
    return !connection.IsLost() && (owner != window || (!owner && X11ClipboardFile::FindOrigin()));
}

// Another owner ends what the file holds. Only the first one after the program that copied may be a clipboard
// manager. It is asked when somebody pastes, and not now: it may be the host, waiting for us.
void X11Clipboard::NoteOwner()
{
    const xcb_window_t owner = GetOwner();
    const auto kept = X11ClipboardFile::FindOrigin();
    if (!kept || kept->owner == owner) {
        successor = XCB_NONE;
    } else if (owner != successor) {
        // If window 5 copied and its program ended, owner 0 changes nothing and owner 9 becomes
        // the successor with the file kept. Any change after 9, even to 0, deletes the file. It
        // goes at once if we copied ourselves and were replaced, or if no last text is known to
        // compare with.
        if (successor || kept->owner == window || !kept->lastText) {
            X11ClipboardFile::Delete();
        }
        successor = owner;
    }
}

// Called before the selection is taken, for its owner alone can tell.
int X11Clipboard::FindLastText(const X11ClipboardFile::Entries& copied)
{
    if (const auto text = copied.find(kTextTarget); text != copied.end()) {
        return X11ClipboardFile::MakeTextHash(*text->second);
    }
    const xcb_window_t owner = GetOwner();
    const auto kept = X11ClipboardFile::FindOrigin();
    // Without an owner, or while the program that wrote the file still owns the selection, the
    // file already has the hash and nobody need be asked.
    if (!owner || (kept && kept->owner == owner)) {
        return kept ? kept->lastText : 0;
    }
    const auto text = Ask(owner, kTextTarget, X11Clock::now() + kLongestWaitForLastText);
    return text ? X11ClipboardFile::MakeTextHash(*text) : 0;
}

bool X11Clipboard::HasPutBackLastText(xcb_window_t owner)
{
    const auto kept = X11ClipboardFile::FindOrigin();
    // An owner that wrote the file itself has put nothing back, so its refusal stands.
    if (!kept || kept->owner == owner) {
        return false;
    }
    const auto text = Ask(owner, kTextTarget, X11Clock::now() + kLongestWaitForLastText);
    const bool isPutBack = text && X11ClipboardFile::MakeTextHash(*text) == kept->lastText;
    // A different text means that something else was copied since, so the file is out of date. A
    // refusal or silence proves nothing and leaves it.
    if (text && !isPutBack) {
        X11ClipboardFile::Delete();
    }
    return isPutBack;
}

std::optional<std::string> X11Clipboard::Fetch(const ClipboardFormat& format)
{
    const xcb_window_t owner = GetOwner();
    const std::string target = TargetOf(format);
    if (target.empty()) {
        return std::nullopt;
    }
    auto bytes = owner ? Ask(owner, target) : std::nullopt;
    // Say a picture and a text were copied, and a manager restored only the text: it refuses the
    // picture, its text matches the hash, and the picture comes from the file.
    if (!bytes && (!owner || HasPutBackLastText(owner))) {
        bytes = X11ClipboardFile::Read(target);
    }
    return bytes ? std::optional(FromWire(format, std::move(*bytes))) : std::nullopt;
}

// None when the owner refuses or is silent.
std::optional<std::string> X11Clipboard::Ask(
    xcb_window_t owner, const std::string& target, X11Clock::time_point end)
{
    if (owner == silentOwner && X11Clock::now() < silentUntil) {
        return std::nullopt;
    }
    X11Transfer transfer(
        connection, connection.GetAtom("CLIPBOARD"), connection.GetAtom(target), XCB_CURRENT_TIME);
    // Each event that moves the transfer on renews the limit, so large data may take longer than a
    // second in all; only the given end caps the whole.
    for (auto limit = X11Clock::now() + kLongestWait; !transfer.IsOver();) {
        X11Event event = connection.AwaitNewEvent(std::min(limit, end));
        if (!event) {
            silentOwner = owner;
            silentUntil = X11Clock::now() + kSilenceRemembered;
            return std::nullopt;
        }
        if (transfer.Handle(*event)) {
            limit = X11Clock::now() + kLongestWait;
        } else {
            // Foreign events do not renew the limit. They cannot come round again in this loop,
            // for AwaitNewEvent passes over what was deferred.
            connection.Defer(std::move(event));
        }
    }
    return transfer.TakeBytes();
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
    // The new answer overwrites this property, and an older delivery would mix its pieces into it.
    std::erase_if(
        deliveries, [&](const Delivery& old) { return old.window == requestor && old.property == property; });
    if (bytes->size() <= GetPieceBytes()) {
        connection.SetBytes(requestor, property, target, *bytes);
        return true;
    }
    // Chosen before the property is set, or its first deletion, which calls for the first piece,
    // could be missed. The mask is our own and leaves the requestor's as it is.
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
    // With pieces of 262144 bytes, 600000 bytes go as 262144, 262144 and 75712. Then sent equals
    // the size, substr gives an empty piece, and that one closes the delivery.
    const std::string_view piece = std::string_view(*delivery->bytes).substr(delivery->sent, GetPieceBytes());
    connection.SetBytes(requestor, property, delivery->type, piece);
    delivery->sent += piece.size();
    if (piece.empty()) {
        deliveries.erase(delivery);
    }
}

size_t X11Clipboard::GetPieceBytes() const { return std::min(kPieceBytes, connection.GetMostRequestBytes()); }
