/*
 * Runs an exchange as up to two rounds, "receive" and "send", with HandleReply as the step between
 * them. The first reply is decoded, cleared of presets from earlier exchanges and merged into a
 * working copy, from which the offer is made. Store then repeats the merge inside the library's
 * Change, either at once when there is nothing to offer or after the service has confirmed the
 * offer. Indexes on the root and on the presets carry the state from one exchange to the next.
 */
#include "online/YPresetExchange.h"

#include "core/YDateTime.h"
#include "core/files/Paths.h"
#include "core/files/YFile.h"
#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "io/Configuration.h"
#include "io/streams/YHexaStream.h"
#include "io/streams/YMemoryStream.h"
#include "io/xml/XMLDocuments.h"
#include "online/WebService.h"
#include "presets/PresetMerge.h"
#include "presets/YPresetManager.h"

namespace {

// On the library's root, the first index not yet received. On a preset, its mere presence keeps it
// from being offered.
constexpr const char* kIndex = "ExchangeIndex";
constexpr const char* kDate = "LastOnlineExchange";
constexpr int64_t kSecondsPerDay = 86400;

bool IsPreset(const YXMLItem& item) { return CompareNoCase(item.GetName(), "preset") == 0; }

bool IsFolder(const YXMLItem& item) { return CompareNoCase(item.GetName(), "Directory") == 0; }

bool IsBare(const YXMLItem& item) { return item.GetAttributes().IsEmpty() && item.GetSubItems().IsEmpty(); }

// An item without an index counts as -1, so the lower bound decides what it gets: 0 for a library
// that never exchanged, -1 for a preset.
int32_t GetIndex(const YXMLItem& item, int32_t least)
{
    return static_cast<int32_t>(StringToLimitedInteger(item.GetAttribute(kIndex, "-1"), least, INT32_MAX));
}

template <typename Predicate> bool AnyItem(YXMLItem& root, const Predicate& matches)
{
    // The walk begins below the root, so the root itself is not tested.
    YXMLTreeIterator items(root);
    while (YXMLItem* item = items.Next()) {
        if (matches(*item)) {
            return true;
        }
    }
    return false;
}

// The path of a sample tells the name of the user's account. False for a preset that cannot be looked into.
bool RemoveSamplePaths(YXMLItem& preset)
{
    // The walk below skips its root. With this holder above it, the decoded preset is visited as
    // well and not only its sub-items.
    YXMLItem holder;
    YXMLItem& plain = holder.AddSubItem({}); // a name would pass for a decoded one
    try {
        DecodePreset(preset, plain);
    } catch (const YException& failure) {
        WriteToLog("RemoveSamplePaths", failure.GetMessage());
        return false;
    }
    YXMLTreeIterator items(holder);
    while (YXMLItem* item = items.Next()) {
        if (item->HasAttribute("SampleFilePath")) {
            item->SetAttribute("SampleFilePath", {});
        }
    }
    plain.SetName("preset");
    plain.SetAttribute("name", preset.GetAttribute("name"));
    CompressPresets(holder);
    // Assign keeps the item's place in the tree, so the walk in EncodeOffer can go on from it.
    preset.Assign(plain);
    return true;
}

// Presets that still bear the proposed name are taken for drafts.
bool IsWorthOffering(YXMLItem& preset)
{
    if (preset.HasAttribute(kIndex)) {
        return false;
    }
    const YString name = preset.GetRequiredAttribute("name");
    // The word counts anywhere and in any case: "My Preset 3" is held back.
    return !name.IsEmpty() && name.FindNoCase("preset") < 0;
}

// The digits of the library's presets that may go out; empty when there are none.
YString EncodeOffer(YXMLItem tree)
{
    bool hasPresets = false;
    // The tree came by value, so what is blanked or deleted here stays in the library.
    YXMLTreeIterator items(tree);
    while (YXMLItem* item = items.Next()) {
        if (IsPreset(*item) && IsWorthOffering(*item) && RemoveSamplePaths(*item)) {
            hasPresets = true;
        } else if (IsPreset(*item) || (IsFolder(*item) && IsBare(*item))) {
            // Also reached by a preset whose sample paths could not be removed: it is left out
            // rather than sent with them.
            items.DeleteCurrent();
        }
    }
    if (!hasPresets) {
        return {};
    }
    YMemoryStream document;
    WriteXMLCompressed(tree, document);
    return ReadStreamAsHexText(document, true);
}

template <typename Action> void ForEachUnofferedPreset(const YXMLItem& root, const Action& action)
{
    YArray<YXMLItem*> presets;
    CollectPresetItems(root, presets);
    for (YXMLItem* preset : presets) {
        if (!preset->HasAttribute(kIndex)) {
            // Name and text together identify a preset in both HandleReceived and Store, which see
            // different copies of the library.
            const YCharBuffer content =
                (preset->GetAttribute("name") + "\n" + preset->GetText()).ToUTF8(false);
            action(*preset, std::string(content.GetChars(), content.GetSize()));
        }
    }
}

bool IsConfirmation(const std::string& line)
{
    return CompareNoCase(TrimmedCopy(YString::CopyFromChars(line.c_str())), "OK") == 0;
}

} // namespace

// The members are initialised in the order of their declaration, so the key must stay declared
// before the form that uses it.
YPresetExchange::YPresetExchange(const YPresetManager& manager)
    : key(manager.key)
    , date(YDateTime::NowLocal().ToString())
    , library(manager.GetLibrary())
    , nextForm(YWebForm{{{"id", key}, {"cmd", "receive"}}})
{
    // A missing file is merely a new library. Only a file that exists and cannot be read stops the
    // exchange, before anything could overwrite it.
    if (const YString path = manager.GetPresetFilePath(); !library.Read() && FileExists(path)) {
        throw TranslatedError(
            YErrorKind::StreamData, "Error reading from file \"{0}\".", ToMachinePath(path));
    }
    CompressPresets(library.root); // later it would drop the stamps
    library.root.SetAttribute(kDate, date);
}

void YPresetExchange::HandleReply(const YWebReply& reply)
{
    // Cleared first, so that the exchange is over after any exception. Only HandleReceived sets
    // another form.
    nextForm.reset();
    if (!sending) {
        HandleReceived(reply);
    } else if (reply.connectionError) {
        throw *reply.connectionError;
    } else if (reply.body && IsConfirmation(*reply.body)) {
        Store();
    } else {
        ThrowExchangeServerError();
    }
}

void YPresetExchange::HandleReceived(const YWebReply& reply)
{
    if (!reply.body || !ReadReceived(*reply.body)) {
        library.Change([&] { library.root.SetAttribute(kDate, date); });
        ThrowExchangeServerError();
    }
    // Ends the exchange without an error: nothing is stored, not even the date.
    if (!DropKnownPresets()) {
        return;
    }
    RequireFolderNames(received);
    CompressPresets(received);
    // Serves only to make the offer, hence the ignored count. Store merges anew and counts then.
    MergePresetTrees(library.root, received, nextIndex);

    const YString offer = EncodeOffer(library.root);
    if (offer.IsEmpty()) {
        Store();
        return;
    }
    ForEachUnofferedPreset(
        library.root, [&](YXMLItem&, const std::string& content) { offered.insert(content); });
    nextForm = YWebForm{{{"id", key}, {"cmd", "send"}, {"data", offer}}, true};
    sending = true;
}

// Half a reply counts as none: the index would move past presets that never came.
bool YPresetExchange::ReadReceived(const std::string& digits)
{
    try {
        YMemoryStream text, document;
        text.Attach(digits.data(), static_cast<int32_t>(digits.size()));
        YHexaStream(text).CopyTo(document);
        // Copying leaves the position at the end, where there would be nothing to read.
        document.Seek(0, YSeekOrigin::Start);
        if (!ReadXMLCompressed(received, document)) {
            return false;
        }
    } catch (const YException& failure) {
        WriteToLog("YPresetExchange::ReadReceived", failure.GetMessage());
        return false;
    }
    // DropKnownPresets adds one to the highest index, which would overflow at 2147483647.
    const auto hasLastIndex = [](YXMLItem& item) {
        return IsPreset(item) && GetIndex(item, -1) == INT32_MAX;
    };
    return !IsBare(received) && !AnyItem(received, hasLastIndex);
}

// False at a preset without a name.
bool YPresetExchange::DropKnownPresets()
{
    const int32_t firstNew = GetIndex(library.root, 0);
    int32_t highest = 0;
    YXMLTreeIterator items(received);
    while (YXMLItem* item = items.Next()) {
        if (!IsPreset(*item)) {
            continue;
        }
        if (!item->HasAttribute("name")) {
            return false;
        }
        // With 41 in the library, presets 39 and 40 are dropped, 41 and 43 stay, and the next
        // index is 44. Dropped ones count towards the highest too, and a preset without an index
        // is dropped.
        const int32_t index = GetIndex(*item, -1);
        highest = std::max(highest, index);
        if (index < firstNew) {
            items.DeleteCurrent();
        }
    }
    nextIndex = highest + 1;
    return true;
}

void YPresetExchange::Store()
{
    library.Change([&] {
        // Must come before the stamps, which it would drop, and gives the texts the form in which
        // their contents were remembered.
        CompressPresets(library.root);
        addedCount = MergePresetTrees(library.root, received, nextIndex);
        ForEachUnofferedPreset(library.root, [&](YXMLItem& preset, const std::string& content) {
            // A preset changed since the offer no longer matches and stays without a stamp, so
            // that it can be offered later.
            if (offered.contains(content)) {
                preset.SetAttribute(kIndex, "0");
            }
        });
        library.root.SetIntAttribute(kIndex, nextIndex);
        library.root.SetAttribute(kDate, date);
    });
}

bool IsPresetExchangeDue(const YPresetManager& manager, const YXMLItem& libraryRoot)
{
    if (manager.exchangeURL.IsEmpty() || GetWebServiceURL(kPresetExchangeScript).IsEmpty()
        || !IsOnlinePresetExchangeEnabled()) {
        return false;
    }
    try {
        const YDateTime last = YDateTime::FromString(libraryRoot.GetAttribute(kDate));
        // An interval of 7 days is 604800 seconds, and the exchange is due only once more than
        // that has passed.
        return YDateTime::NowLocal().ToSeconds() - last.ToSeconds()
            > manager.exchangeIntervalDays * kSecondsPerDay;
    } catch (const YException&) {
        return true; // no date
    }
}

void ThrowExchangeServerError()
{
    throw TranslatedError(YErrorKind::Network, "Could not access the preset exchange server.");
}
