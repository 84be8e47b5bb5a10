/*
 * Finds out whether input has changed what a save would write, by comparing hashed snapshots of
 * the stored state. The first input takes the snapshot to compare with; once input has paused, a
 * tick takes another, and if that differs, a third one a pause later. Judge then reports an edit
 * if some place has changed without still moving by itself. The watch ends early, without a
 * report, when the host has already heard of a changed parameter. Each verdict forgets the
 * snapshots, and the next input begins anew.
 */
#include "plugin/YEditWatch.h"

#include "core/YException.h"
#include "io/xml/YStoreContext.h"
#include "plugin/YAudioPlugin.h"
#include "plugin/YHostMessenger.h"
#include "plugin/parameters/YMoveMarks.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace {

// Each input restarts the count, so at 20 ticks a second a look comes about a quarter of a second
// after the last one.
constexpr int32_t kPause = 5; // in ticks

// What changes by itself: the number when a preset is stored, the others while notes and modulators play.
constexpr const char* kNoEdits[] = {"CurrentPresetIndex", "PlayedParameters", "ValueBackup", "Gliding"};

uint64_t Mix(uint64_t hash, uint64_t added)
{
    // The order of calls matters to the result, so a path of names differs from the same names
    // rearranged. The odd factor loses no bits, and the shift, which binds tighter than the ^,
    // brings high bits down.
    hash = (hash ^ added) * 0x9E3779B97F4A7C15;
    return hash ^ hash >> 32;
}

uint64_t MixText(uint64_t hash, const YString& text)
{
    const char* const literal = text.GetLiteral();
    const char16_t* const units = text.GetUnits();
    for (int i = 0; i < text.GetLength(); ++i) {
        hash = Mix(hash, literal ? WidenUnit(literal[i]) : units[i]);
    }
    return Mix(hash, static_cast<uint64_t>(text.GetLength()));
}

} // namespace

void YEditWatch::OnInput()
{
    // Further input keeps the first snapshot, so that edits add up until they are judged.
    if (before.empty()) {
        loadedStateCount = plugin.loadedStateCount;
        const YMoveMarks marks(YMoveMarks::Mode::Forget);
        before = Look();
        RememberParameters();
    }
    // This input may change again what the first look saw, so both looks have to be repeated.
    after.clear();
    ticksToLook = kPause;
}

// What changes without input, from the first look to the second, is no edit of the user's.
void YEditWatch::OnTick()
{
    if (before.empty() || --ticksToLook > 0) {
        return;
    }
    // Asked first, as it may spare storing the whole state for a look.
    if (HasHostHeard()) {
        return Forget();
    }
    const YMoveMarks marks(YMoveMarks::Mode::Store);
    Values present = Look();
    // Without a difference there is nothing to tell apart, and Judge ends the watch at once.
    if (after.empty() && present != before) {
        after = std::move(present);
        ticksToLook = kPause;
    } else {
        Judge(present);
    }
}

void YEditWatch::Finish()
{
    if (!before.empty() && !HasHostHeard()) {
        const YMoveMarks marks(YMoveMarks::Mode::Store);
        // There is no time for another look. If there was no first one either, any change counts
        // as an edit.
        Judge(Look());
    }
    Forget();
}

void YEditWatch::Forget()
{
    before.clear();
    after.clear();
}

void YEditWatch::Judge(const Values& present)
{
    const std::vector<uint64_t> changes = FindChanges(before, present);
    const std::vector<uint64_t> moves = after.empty() ? std::vector<uint64_t>() : FindChanges(after, present);
    // If places 3 and 8 differ from before and only 8 has moved on since the first look, 3 is
    // missing from the moves and counts as an edit.
    const bool isEdited = !std::ranges::includes(moves, changes);
    // After a state has been loaded, the differences come from that and not from the user.
    const bool isSameProject = plugin.loadedStateCount == loadedStateCount;
    Forget();
    if (YHostMessenger* const host = plugin.GetHostAdapter(); host && isEdited && isSameProject) {
        host->ReportUnsavedEdit();
    }
}

// ---- What the host hears of parameters

void YEditWatch::RememberParameters()
{
    if (YHostMessenger* const host = plugin.GetHostAdapter()) {
        // Drops the edits from before this input, which HasHostHeard would otherwise count.
        host->TakeEdited();
    }
    parameters.resize(plugin.GetParameterCount());
    for (int32_t i = 0; i < std::ssize(parameters); ++i) {
        parameters[i] = plugin.GetParameter(i);
    }
}

// Editors may tell it more parameters than have changed, and some hosts ignore those.
bool YEditWatch::HasHostHeard()
{
    const auto isEdited = [this](int32_t index) {
        // The bypass comes first because its index, -1, has no place in the vector.
        return index == YHostMessenger::kBypass
            || std::abs(plugin.GetParameter(index) - parameters[index]) >= 1e-6;
    };
    YHostMessenger* const host = plugin.GetHostAdapter();
    return host && std::ranges::any_of(host->TakeEdited(), isEdited);
}

// ---- Looking

// Most clicks change nothing, so no block waits for a look.
YEditWatch::Values YEditWatch::Look() const
{
    Values values;
    values.reserve(before.size());
    RunGuarded("YEditWatch::Look", [&] {
        const YBlockLock::Bypass noWaitForBlocks;
        const YStoreDocument state(YStoreMode::Store, "settings");
        plugin.Store(state);
        Collect(state.root, 0, values);
    });
    // The search in Add and the set operations in FindChanges and Judge depend on this order.
    std::ranges::sort(values);
    return values;
}

void YEditWatch::Collect(const YXMLItem& item, uint64_t place, Values& values) const
{
    Add(place, item.GetText(), values);
    for (const YAttribute* attribute : item.GetAttributes()) {
        if (std::ranges::find(kNoEdits, attribute->name) == std::end(kNoEdits)) {
            Add(MixText(place, attribute->name), attribute->value, values);
        }
    }
    const YXMLItem* last = nullptr;
    uint64_t number = 0; // among those of one name, which stand together
    for (const YXMLItem* subItem : item.GetSubItems()) {
        // Items named A, A, B get the numbers 0, 1, 0, so that equal names side by side have
        // places of their own.
        number = last && last->GetName() == subItem->GetName() ? number + 1 : 0;
        Collect(*subItem, Mix(MixText(place, subItem->GetName()), number), values);
        last = subItem;
    }
}

// What others have moved counts as it was before.
void YEditWatch::Add(uint64_t place, const YString& text, Values& values) const
{
    if (text == YMoveMarks::kMark) {
        const auto former = std::ranges::lower_bound(before, place, {}, &Value::place);
        if (former != before.end() && former->place == place) {
            // Being equal to the entry in before, it makes no difference in FindChanges.
            values.push_back(*former);
        }
    } else {
        values.push_back({place, MixText(0, text)});
    }
}

std::vector<uint64_t> YEditWatch::FindChanges(const Values& former, const Values& later)
{
    Values different;
    // A changed text leaves two entries with one place, an added or removed one leaves a single
    // entry. They come out in order, so unique can fold the pairs.
    std::ranges::set_symmetric_difference(former, later, std::back_inserter(different));
    std::vector<uint64_t> places;
    std::ranges::transform(different, std::back_inserter(places), &Value::place);
    places.erase(std::ranges::unique(places).begin(), places.end());
    return places;
}
