/*
 * Keeps the list of parameters that one modulator or multiparameter drives, and carries it through
 * editing, storing, automation and learning. The record at index 0 stays in place for good, so
 * removing it means copying its successor into it. The next few targets are tied by position to a
 * fixed set of range descriptors, whose new values wait there until ApplyRangeValues passes them
 * on. Learning collects parameter movements between StartLearn and FinishLearn and then turns them
 * into targets. Methods that need both locks take the owner's pluginMutex before the list's own
 * lock.
 */
#include "adapter/YParameterToEditContainer.h"

#include "adapter/ReentryGuard.h"
#include "adapter/StoredSettings.h"
#include "adapter/YEffectAdapter.h"
#include "core/text/YFormatter.h"
#include "io/xml/YStoreContext.h"
#include "plugin/parameters/ParameterTexts.h"
#include "plugin/parameters/YNameGuessingLimit.h"
#include "values/ValueText.h"

#include <algorithm>
#include <cmath>

// Far more than any user makes: a few damaged kilobytes may ask for gigabytes.
static constexpr int32_t kMostTargets = 4096;

template <typename Target>
YParameterToEditContainer<Target>::YParameterToEditContainer(YLock& lock)
    : lock(lock)
    , first(*targets.Add(std::make_unique<Target>()))
{
    // Switched off and without a name, the first target is what IsEmpty takes for an empty list.
    first.parameterEnabled = false;
    BindTexts(first);

    for (int32_t i = 0; i < kRangesCount; ++i) {
        // ranges[0] belongs to targets[1], which users count as the second parameter, hence i + 2.
        // The first target has no entry here, since it uses its own descriptors.
        const YString number = FormatText("Parameter {0} ", i + 2);
        const auto init = [&](Range& range, const char* name, double defaultValue) {
            InitPosition(range.descriptor, number + name, defaultValue);
            range.applied = defaultValue;
        };
        init(ranges[i].value, "Value", 0.5);
        init(ranges[i].maxValue, "MaxValue", 0.5);
        init(ranges[i].range, "Range", 1);
    }
}

// ---- The list

template <typename Target> bool YParameterToEditContainer<Target>::IsEmpty() const
{
    const YLockGuard guard(lock);
    return targets.GetCount() == 1 && !first.parameterEnabled && first.parameterName.IsEmpty();
}

template <typename Target>
Target& YParameterToEditContainer<Target>::AppendTarget(std::unique_ptr<Target> target)
{
    // Held across the call so that the count is still the end of the list when the target goes in.
    // InsertTarget locks again, so the lock has to be re-entrant.
    const YLockGuard guard(lock);
    return InsertTarget(targets.GetCount(), std::move(target));
}

// Waiting range values are handed out before the insertion because they belong to positions:
// afterwards the targets behind the new one have moved up by one and would receive their
// neighbour's values. Positions below 1 are raised to 1, which keeps index 0 for the first target.
template <typename Target>
Target& YParameterToEditContainer<Target>::InsertTarget(int32_t position, std::unique_ptr<Target> target)
{
    const YLockGuard guard(lock);
    ApplyRangeValues(); // the new target starts with its own ranges
    BindTexts(*target);
    return *targets[targets.Insert(std::max(position, 1), std::move(target))];
}

// Has value and maxValue shown in the units of the first target's parameter; range stays in
// percent, being a distance and not a position. The callback finds its container through userData.
template <typename Target> void YParameterToEditContainer<Target>::BindTexts(Target& target)
{
    for (YParameterDescriptor* descriptor : {&target.value, &target.maxValue}) {
        descriptor->userData = this;
        descriptor->converter = FirstTargetValueTextCallback;
    }
}

template <typename Target> void YParameterToEditContainer<Target>::RemoveTarget(int32_t index)
{
    const YLockGuard guard(lock);
    if (index >= 0 && index < targets.GetCount()) { // an editor may still show an older list
        DropTarget(index);
    }
}

// Returns false if the only target was left, which is switched off instead of removed. Loops that
// drop targets must stop then, as the list no longer gets shorter. With A, B and C, dropping index
// 0 copies B into the first record and removes the second, which leaves B and C.
template <typename Target> bool YParameterToEditContainer<Target>::DropTarget(int32_t index)
{
    if (targets.GetCount() == 1) {
        first.parameterEnabled = false;
        return false;
    }
    if (index == 0) {
        first.CopyFrom(*targets[1]);
        index = 1;
    }
    RemoveAt(index);
    return true;
}

template <typename Target> void YParameterToEditContainer<Target>::RemoveAt(int32_t index)
{
    std::unique_ptr<Target> target(targets[index]);
    // Keep, because the unique_ptr above already owns the record; it then passes to the owner
    // instead of being deleted here.
    targets.RemoveAt(index, YListItem::Keep);
    owner->TargetsReplaced(std::move(target));
}

template <typename Target> void YParameterToEditContainer<Target>::RemoveOthers()
{
    while (targets.GetCount() > 1) {
        RemoveAt(targets.GetCount() - 1);
    }
}

template <typename Target> void YParameterToEditContainer<Target>::KeepFirstTarget()
{
    const YLockGuard guard(lock);
    RemoveOthers();
    first.parameterEnabled = false;
    first.parameterName = {};
}

// Looks the indices up again from the names and drops targets whose parameter is missing or
// unavailable. After a drop, i stays where it is, since the next target has moved to that place.
template <typename Target> void YParameterToEditContainer<Target>::ResolveTargets()
{
    const YLockGuard guard(lock);
    for (int32_t i = 0; i < targets.GetCount();) {
        Target& target = *targets[i];
        target.parameterIndex = owner->FindParameterIndex(target.parameterName);
        if (target.parameterIndex >= 0 && owner->IsParameterAvailable(target.parameterIndex)) {
            ++i;
            continue;
        }
        // Matters when the record cannot be dropped: the last one left then stands, switched off,
        // on parameter 0 and not on a negative index.
        target.parameterIndex = 0;
        target.parameterName = owner->GetParameterID(0);
        if (!DropTarget(i)) {
            break;
        }
    }
}

template <typename Target> void YParameterToEditContainer<Target>::StoreTargets(const YStoreContext& context)
{
    static const YString kItemName = "Parameter";

    const YLockGuard guard(lock);
    if (context.IsStoring()) {
        StoreRangeValues(context);
        for (int32_t i = 0; i < targets.GetCount(); ++i) {
            const YStoreContext part(context.mode, context.item->AddSubItem(kItemName));
            StoreTarget(*targets[i], part);
            // Has to follow StoreTarget, whose range attributes it replaces when a newer value is
            // still waiting. Index 0 has no entry in ranges, so target i uses ranges[i - 1].
            if (i > 0 && i <= kRangesCount) {
                SaveNewRanges(ranges[i - 1], part);
            }
        }
        return;
    }
    const YNameGuessingLimit guesses;
    RemoveOthers();
    // Comes before the targets are appended: it marks the range values as applied, so the
    // ApplyRangeValues inside AppendTarget does not write them over what the targets load
    // themselves.
    StoreRangeValues(context);
    YXMLItemIterator items(*context.item, kItemName);
    YXMLItem* item = items.Next();
    Target loaded; // a new one, since missing attributes may leave a target as it is
    // Without a "Parameter" item, the settings of a single target are read from the enclosing item
    // itself.
    StoreTarget(loaded, {context.mode, item ? *item : *context.item});
    first.CopyFrom(loaded);
    while (item && (item = items.Next())) {
        StoreTarget(AppendTarget(std::make_unique<Target>()), {context.mode, *item});
        if (targets.GetCount() == kMostTargets) {
            break;
        }
    }
}

template <typename Target>
void YParameterToEditContainer<Target>::StoreRangeValues(const YStoreContext& context)
{
    for (int32_t i = 0; i < kRangesCount; ++i) {
        const auto store = [&](Range& range, const char* name) {
            // The numbers match the display names: the value of ranges[0] is stored as
            // "AutomatedValue2".
            StoreRangedSetting(context, FormatText("Automated{0}{1}", name, i + 2), range.descriptor,
                range.descriptor.asFloat.defaultValue);
            if (!context.IsStoring()) {
                range.applied = range.descriptor.GetFloat(); // the targets have their own
            }
        };
        store(ranges[i].value, "Value");
        store(ranges[i].maxValue, "MaxValue");
        store(ranges[i].range, "Range");
    }
}

// In place of the target's own, which take them over in the next block.
template <typename Target>
void YParameterToEditContainer<Target>::SaveNewRanges(Ranges& target, const YStoreContext& context)
{
    const auto save = [&](Range& range, const char* name, double defaultValue) {
        if (range.IsNew()) {
            StoreRangedSetting(context, name, range.descriptor, defaultValue);
        }
    };
    // These defaults are the ones YParameterToEdit::Store uses for the same attributes, so both
    // must change together.
    save(target.value, "Value", 0.5);
    save(target.maxValue, "MaxValue", 1);
    save(target.range, "Range", 1);
}

// ---- What the user does with targets. Those who take records out of the list hold `pluginMutex`, or are the
// user's own thread.

template <typename Target> Target* YParameterToEditContainer<Target>::FindTarget(int32_t index) const
{
    // The lock covers the lookup only. The pointer stays good afterwards just as long as nobody
    // takes the record out of the list.
    const YLockGuard guard(lock);
    return index >= 0 && index < targets.GetCount() ? targets[index] : nullptr;
}

template <typename Target>
void YParameterToEditContainer<Target>::AddTarget(int32_t selected, int32_t parameterIndex)
{
    const YLockGuard mutex(owner->pluginMutex);
    auto target = std::make_unique<Target>();
    target->AssignParameter(*owner, parameterIndex);
    const YLockGuard guard(lock);
    // A selected index of -1 gives position 0, which InsertTarget raises to 1. The target is taken
    // only once it is in the list and has its parameter and backup.
    TakeTarget(InsertTarget(selected + 1, std::move(target)));
}

// False means that only one target is left, which cannot be deleted. An outdated index changes
// nothing but still gives true.
template <typename Target> bool YParameterToEditContainer<Target>::DeleteTarget(int32_t index)
{
    const YLockGuard mutex(owner->pluginMutex);
    if (!FindTarget(1)) {
        return false;
    }
    if (const Target* const target = FindTarget(index)) {
        // Released while the record is still in the list; RemoveTarget gives it away or overwrites
        // it with its successor.
        ReleaseTarget(*target);
        RemoveTarget(index);
    }
    return true;
}

template <typename Target>
void YParameterToEditContainer<Target>::AssignTarget(int32_t index, int32_t parameterIndex)
{
    const YLockGuard mutex(owner->pluginMutex);
    if (Target* const target = FindTarget(index)) {
        // Must come before AssignParameter, which replaces the index, the name and the backup
        // value of the parameter driven so far.
        ReleaseTarget(*target);
        const YLockGuard guard(lock);
        target->AssignParameter(*owner, parameterIndex);
        TakeTarget(*target);
    }
}

template <typename Target> void YParameterToEditContainer<Target>::EnableTarget(Target& target, bool on)
{
    const YLockGuard mutex(owner->pluginMutex);
    if (!on) {
        ReleaseTarget(target);
    }
    const YLockGuard guard(lock);
    if (on && target.parameterName.IsEmpty()) {
        // A target that never had a parameter gets its present index, or parameter 0 if that is
        // negative, so that there is something to drive.
        target.AssignParameter(*owner, std::max<int32_t>(target.parameterIndex, 0));
    }
    // Only the change from off to on takes the target, so enabling it twice does not take it
    // twice.
    if (on && !target.parameterEnabled) {
        TakeTarget(target);
    }
    target.parameterEnabled = on;
}

template <typename Target> void YParameterToEditContainer<Target>::RebuildShape(Target& target)
{
    const YLockGuard guard(lock);
    target.shapeComputer.Build(target.shape);
}

// Passes a user's edit on to the host. Targets 1 to kRangesCount report through the range
// descriptor of their position, later ones through their own descriptor if that has a custom
// parameter.
template <typename Target>
void YParameterToEditContainer<Target>::ReportTargetEdit(
    Target& target, YParameterDescriptor YParameterToEdit::*setting)
{
    ParameterBaseCustom* parameter = (target.*setting).customParameter; // the first target has its own
    {
        const YLockGuard guard(lock);
        for (int32_t i = 0; i < kRangesCount; ++i) {
            if (FindTarget(i + 1) == &target) {
                Range& range = setting == &YParameterToEdit::value ? ranges[i].value
                    : setting == &YParameterToEdit::maxValue       ? ranges[i].maxValue
                                                                   : ranges[i].range;
                // Setting both together keeps the edit from counting as a new range value that
                // ApplyRangeValues would hand to the target again.
                range.applied = (target.*setting).GetFloat();
                range.descriptor.asFloat.value = range.applied;
                parameter = range.descriptor.customParameter;
            }
        }
    }
    // The guard has ended by now, so the automation goes out without the list's lock.
    if (parameter) {
        parameter->SendAllAutomation();
    }
}

// ---- Driving

template <typename Target> void YParameterToEditContainer<Target>::ApplyRangeValues()
{
    const YLockGuard guard(lock);
    for (int32_t i = 0; i < kRangesCount; ++i) {
        Target* const target = i + 1 < targets.GetCount() ? targets[i + 1] : nullptr;
        const auto apply = [target](Range& range, YParameterDescriptor YParameterToEdit::*descriptor) {
            if (!range.IsNew()) {
                return;
            }
            const double value = range.descriptor.GetFloat();
            // Marked as applied even if there is no target at this position, so an old value does
            // not wait for one that is added later.
            range.applied = value;
            if (target) {
                (target->*descriptor).asFloat.value = value;
                (target->*descriptor).flags.Set(YParameterDescriptor::Moved);
            }
        };
        apply(ranges[i].value, &YParameterToEdit::value);
        apply(ranges[i].maxValue, &YParameterToEdit::maxValue);
        apply(ranges[i].range, &YParameterToEdit::range);
    }
}

template <typename Target>
double YParameterToEditContainer<Target>::MapTarget(const Target& target, double position) const
{
    return target.Map(position, target.useFirstRange ? first : target);
}

// ---- Learning

template <typename Target> void YParameterToEditContainer<Target>::StartLearn(YLearn learn)
{
    CloseEditor();
    {
        const YLockGuard mutex(owner->pluginMutex); // no block drives a target that was released
        // Every target has to be released before RemoveOthers takes the records away, including
        // the first, which stays in the list.
        for (int32_t i = 0; learn == YLearn::ClearTargets && FindTarget(i); ++i) {
            ReleaseTarget(*FindTarget(i));
        }
        const YLockGuard guard(lock);
        moves.clear();
        // One place for each parameter is enough, because OnLearnParameterChange keeps a single
        // entry per index and adds none beyond the capacity. So it never allocates.
        moves.reserve(owner->GetTotalParameterCount()); // the audio thread adds to them
        learnsAnew = learn == YLearn::ClearTargets;
        learning = true;
        if (learnsAnew) {
            RemoveOthers();
        }
    }
    owner->UpdateMultiParameterCaptions();
    owner->UpdateModulatorCaptions();
}

template <typename Target>
void YParameterToEditContainer<Target>::OnLearnParameterChange(int32_t parameterIndex, double value)
{
    // Checked before locking, so that parameter changes outside of learning do not wait for the
    // lock.
    if (!learning) {
        return;
    }
    const YLockGuard guard(lock);
    const auto move = std::ranges::find(moves, parameterIndex, &Move::parameterIndex);
    if (move != moves.end()) {
        // Repeated changes widen one entry: 0.3, 0.7 and 0.5 leave lowest 0.3 and highest 0.7.
        move->lowest = std::min(move->lowest, value);
        move->highest = std::max(move->highest, value);
    } else if (moves.size() < moves.capacity()) {
        moves.push_back({parameterIndex, value, value});
    }
}

// Turns a learned movement into an interval, on the target that already has this parameter or on a
// new one at the end.
template <typename Target> void YParameterToEditContainer<Target>::TakeMove(const Move& move)
{
    const auto known = std::ranges::find(
        targets, move.parameterIndex, [](const Target* target) { return int32_t{target->parameterIndex}; });
    Target* target = known != targets.end() ? *known : nullptr;
    if (!target) {
        auto added = std::make_unique<Target>();
        added->parameterEnabled = false; // as one that has yet to come on
        target = &AppendTarget(std::move(added));
    }
    if (target->parameterName.IsEmpty()) { // a new one stands on the first parameter
        target->AssignParameter(*owner, move.parameterIndex);
    }
    // A movement between 0.2 and 0.6 gives value 0.2, maxValue 0.6 and range 0.4. Without shape or
    // inversion, position 0 then leads to 0.2 and position 1 to 0.6.
    target->value.asFloat.value = move.lowest;
    target->maxValue.asFloat.value = move.highest;
    target->range.asFloat.value = move.highest - move.lowest;
    target->rangeMode = YRangeMode::Interval;
}

// Those that went through a range, and what was there before and was not touched.
template <typename Target>
bool YParameterToEditContainer<Target>::StaysAfterLearning(const Target& target) const
{
    const auto move = std::ranges::find(moves, int32_t{target.parameterIndex}, &Move::parameterIndex);
    const bool wasTouched = move != moves.end();
    const bool hasInterval = std::abs(target.value.asFloat.value - target.maxValue.asFloat.value) >= 1e-50;
    const bool wasChosen = !learnsAnew && !target.parameterName.IsEmpty();
    // When learning anew, only a parameter that was moved through a range counts. Otherwise a
    // named target also stays if it was not touched, or if it was touched without a range but its
    // own value and maxValue differ.
    return (wasTouched && move->IsRange()) || (wasChosen && (!wasTouched || hasInterval));
}

template <typename Target> void YParameterToEditContainer<Target>::FinishLearn()
{
    {
        const YLockGuard mutex(owner->pluginMutex);
        const YLockGuard guard(lock);
        learning = false;
        // Movements become targets before the sorting out below, so that a learned target can move
        // up into the first record when that one is dropped.
        for (const Move& move : moves) {
            if (move.IsRange()) {
                TakeMove(move);
            }
        }
        for (int32_t i = 0; i < targets.GetCount();) {
            Target& target = *targets[i];
            if (StaysAfterLearning(target)) {
                // StartLearn released all targets when learning anew, so even those still marked
                // as enabled have to be taken again.
                if (!target.parameterEnabled || learnsAnew) {
                    TakeTarget(target);
                }
                target.parameterEnabled = true;
                ++i;
            } else if (!DropTarget(i)) {
                break;
            }
        }
    }
    owner->UpdateMultiParameterCaptions();
    owner->UpdateModulatorCaptions();
}

// ---- Texts. Asking for one takes no lock: it may lead to the other kind.

template <typename Target>
YString YParameterToEditContainer<Target>::FormatFirstTargetValue(double position) const
{
    // The text of the first target's parameter may depend on this container again. The nested call
    // then answers in percent, which ends the recursion.
    const ReentryGuard guard(this, ReentryGuard::Work::TargetText);
    return guard.IsFirst() ? owner->GetParameterValueNameFrom01(first.parameterIndex, position)
                           : FormatPercents(position);
}

// Works both ways: an empty text asks for the present value as text, any other text is parsed into
// the descriptor and the result is empty.
template <typename Target>
YString YParameterToEditContainer<Target>::FirstTargetValueTextCallback(
    YParameterDescriptor& descriptor, const YString& text)
{
    const auto& container = *static_cast<const YParameterToEditContainer*>(descriptor.userData);
    if (text.IsEmpty()) {
        return container.FormatFirstTargetValue(descriptor.asFloat.value);
    }
    const ReentryGuard guard(&container, ReentryGuard::Work::TargetParsing);
    if (!guard.IsFirst()) {
        return PercentsParameterText(descriptor, text);
    }
    const double position = container.owner->ParseParameterValueName(container.first.parameterIndex, text);
    // NaN stands for a text that could not be read, and the old value stays.
    if (!std::isnan(position)) {
        descriptor.asFloat.value = position;
    }
    return {};
}

// The member templates are defined in this source file, so a further kind of target needs its own
// instantiation here to link.
template class YParameterToEditContainer<YLFOParameter>;
template class YParameterToEditContainer<YMultiParameterParameter>;
