/*
 * Host indices run through the adapters in list order, and a call for an index finds the adapter
 * whose run holds it and passes on the index within that run. RebuildParameterIndex hands out
 * these runs, so it has to follow each change of the list or of a count before indices are looked
 * up. The getters share AskAdapter, which brings a fallback answer, and the name tables are
 * dropped whenever indices may have moved. Changes made by the plug-in itself go the other way,
 * through the host adapter.
 */
#include "core/RandomDraws.h"
#include "core/YException.h"
#include "plugin/YHostMessenger.h"
#include "plugin/frame/YProcessingFrame.h"
#include "plugin/parameters/AutomationUpdateRequestThread.h"
#include "plugin/parameters/YParameterDescriptor.h"

#include <cmath>

// The part of YAudioPlugin that deals with host parameters and the automation adapters behind them.

// ---- Adapters

YAudioPlugin::AutomationAdapter& YAudioPlugin::AddAutomationAdapter(
    std::unique_ptr<AutomationAdapter> adapter)
{
    // The defaults are copied from the adapter's present values, so its count and values must be
    // in place before it is added. Its firstIndex is not valid until the next
    // RebuildParameterIndex.
    adapter->plugin = this;
    adapter->TakeValuesAsDefaults();
    return *automationAdapters.Add(std::move(adapter));
}

void YAudioPlugin::AddAutomationAdapter(AutomationAdapter& adapter)
{
    // The unique_ptr only carries the adapter into the list. With owned off, removal takes it out
    // without deleting it, so the caller has to keep it alive until then.
    adapter.owned = false;
    AddAutomationAdapter(std::unique_ptr<AutomationAdapter>(&adapter));
}

void YAudioPlugin::RemoveTemporaryAutomationAdapters() { RemoveAutomationAdapters(true); }

void YAudioPlugin::ClearAutomationAdapters()
{
    // The thread stops first, so that it posts no further delivery while the adapters go away.
    StopAutomationUpdates();
    RemoveAutomationAdapters(false);
}

void YAudioPlugin::RemoveAutomationAdapters(bool temporaryOnly)
{
    // The request list points at adapters and the name tables hold their indices, so these are
    // emptied before any adapter is deleted.
    updates->ForgetRequests();
    frame->GetRamps().Clear();
    parameterNames.Clear();
    legacyParameterNames.Clear();
    // Going backwards, a removal shifts only the entries that were already visited.
    for (int32_t i = automationAdapters.GetCount(); i-- > 0;) {
        const AutomationAdapter& adapter = *automationAdapters[i];
        if (adapter.temporary || !temporaryOnly) {
            automationAdapters.RemoveAt(i, adapter.owned ? YListItem::Delete : YListItem::Keep);
        }
    }
}

void YAudioPlugin::RebuildParameterIndex()
{
    if (sortsAdapters) {
        SortAutomationAdapters();
    }
    // Counts of 3, 0 and 5 give first indices of 0, 3 and 3 and a total of 8. The first indices
    // never fall along the list, which the binary search in FindAutomationAdapter depends on.
    totalParameterCount = 0;
    visibleParameterCount = 0;
    for (AutomationAdapter* adapter : automationAdapters) {
        adapter->firstIndex = totalParameterCount;
        totalParameterCount += adapter->count;
        visibleParameterCount += adapter->temporary ? 0 : adapter->count;
    }
    frame->GetRamps().Rebuild();
    updates->Reserve(automationAdapters.GetCount());
    // The tables fill again at the next lookup, with the new indices.
    parameterNames.Clear();
    legacyParameterNames.Clear();
}

void YAudioPlugin::SortAutomationAdapters()
{
    AutomationAdapter** const adapters = automationAdapters.GetItems();
    // A stable sort leaves adapters with equal keys in the order they were added, so their host
    // indices stay predictable.
    std::stable_sort(adapters, adapters + automationAdapters.GetCount(),
        [](const AutomationAdapter* a, const AutomationAdapter* b) { return a->orderKey < b->orderKey; });
}

void YAudioPlugin::RequestAutomationUpdate(AutomationAdapter& adapter) { updates->Request(adapter); }

void YAudioPlugin::StartAutomationUpdates()
{
    updates->SetPriority(YThread::Priority::Lowest);
    updates->Start();
}

void YAudioPlugin::StopAutomationUpdates() { updates->Stop(); }

// Null when none holds the index.
YAudioPlugin::AutomationAdapter* YAudioPlugin::FindAutomationAdapter(int32_t index) const
{
    // This finds the first adapter that starts behind the index, so the one before it is the last
    // that starts at or below it. With first indices 0, 3, 3 and counts 3, 0, 5, index 3 leads to
    // the third adapter and passes over the empty one.
    AutomationAdapter* const* const behind =
        std::upper_bound(automationAdapters.begin(), automationAdapters.end(), index,
            [](int32_t wanted, const AutomationAdapter* adapter) { return wanted < adapter->firstIndex; });
    // A negative index ends here, as does an empty list.
    if (behind == automationAdapters.begin()) {
        return nullptr;
    }
    AutomationAdapter* const nearest = behind[-1];
    // Index 8 in that example is 5 behind the start of a run of 5, so it belongs to no adapter.
    return index - nearest->firstIndex < nearest->count ? nearest : nullptr;
}

// ---- Parameters

// The answer of the adapter that holds the index. The given one stays when there is none or it fails.
template <typename Answer, typename Question>
Answer YAudioPlugin::AskAdapter(int32_t index, Answer answer, const Question& question) const
{
    RunGuarded("YAudioPlugin::AskAdapter", [&] {
        if (AutomationAdapter* adapter = FindAutomationAdapter(index)) {
            answer = question(*adapter, index - adapter->firstIndex);
        }
    });
    return answer;
}

void YAudioPlugin::SetParameter(int32_t index, double value, YParameterChange change)
{
    if (std::isnan(value)) {
        return;
    }
    // The answer is not used; AskAdapter serves here for its lookup and its guard against
    // exceptions.
    AskAdapter(index, false, [&](AutomationAdapter& adapter, int32_t local) {
        adapter.SetParameter(local, value, change);
        return true;
    });
}

// Hosts save values as floats, or with six digits, and give them back after loading.
static bool IsRounded(double value, double present)
{
    // If the present value is 0.12345678 and the host returns 0.123457, they differ by 2.2e-7, too
    // much for float rounding. The present value rounded to six digits is 0.123457 as well, so it
    // counts as unchanged.
    constexpr double kFloatRounding = 1e-7;
    constexpr double kDigits = 1e6;
    return std::abs(value - present) <= kFloatRounding
        || std::abs(value - std::round(present * kDigits) / kDigits) <= kFloatRounding;
}

void YAudioPlugin::SetParameterIfChanged(int32_t index, double value, YParameterChange change)
{
    AutomationAdapter* const adapter = FindAutomationAdapter(index);
    if (!adapter) {
        return;
    }
    RunGuarded("YAudioPlugin::SetParameterIfChanged", [&] {
        const int32_t local = index - adapter->firstIndex;
        // Skipping a rounded copy keeps the exact value that was loaded. The adapter's own
        // SetParameterIfChanged would not do, since its far smaller tolerance takes the rounding
        // for a change.
        if (!IsRounded(value, adapter->GetParameter(local))) {
            adapter->SetParameter(local, value, change);
        }
    });
}

double YAudioPlugin::GetParameter(int32_t index) const
{
    return AskAdapter(index, 0.0,
        [](const AutomationAdapter& adapter, int32_t local) { return adapter.GetParameter(local); });
}

double YAudioPlugin::GetLastingValue(int32_t index) const
{
    return AskAdapter(index, 0.0,
        [](const AutomationAdapter& adapter, int32_t local) { return adapter.GetLastingValue(local); });
}

YString YAudioPlugin::GetParameterName(int32_t index) const
{
    return AskAdapter(index, YString(),
        [](const AutomationAdapter& adapter, int32_t local) { return adapter.GetParameterName(local); });
}

YString YAudioPlugin::GetParameterID(int32_t index) const
{
    return AskAdapter(index, YString(), [](const AutomationAdapter& adapter, int32_t local) {
        // The identifier is put together here from the adapter's prefix, full name and name, and
        // the adapter's own GetParameterID is not asked. The name tables use it as their key, so a
        // change to any part changes what stored identifiers find.
        return JoinParameterName(JoinParameterName(adapter.prefix, adapter.GetParameterFullName(local)),
            adapter.GetParameterName(local));
    });
}

YString YAudioPlugin::GetParameterValueName(int32_t index) const
{
    return AskAdapter(index, YString(),
        [](const AutomationAdapter& adapter, int32_t local) { return adapter.GetParameterValueName(local); });
}

YString YAudioPlugin::GetParameterValueNameFrom01(int32_t index, double value) const
{
    if (std::isnan(value)) {
        return {};
    }
    return AskAdapter(index, YString(), [&](const AutomationAdapter& adapter, int32_t local) {
        return adapter.GetParameterValueNameFrom01(local, value);
    });
}

double YAudioPlugin::ParseParameterValueName(int32_t index, const YString& text) const
{
    // NaN stands for text that gives no number, so the fallback looks the same as an adapter that
    // cannot parse.
    return AskAdapter(index, std::nan(""), [&](const AutomationAdapter& adapter, int32_t local) {
        return adapter.ParseParameterValueName(local, text);
    });
}

YString YAudioPlugin::GetParameterUnitsName(int32_t index) const
{
    return AskAdapter(index, YString(),
        [](const AutomationAdapter& adapter, int32_t local) { return adapter.GetParameterUnitsName(local); });
}

YParameterType YAudioPlugin::GetParameterType(int32_t index) const
{
    return AskAdapter(index, YParameterType::Float,
        [](const AutomationAdapter& adapter, int32_t local) { return adapter.GetParameterType(local); });
}

double YAudioPlugin::GetParameterDefaultValue(int32_t index) const
{
    return AskAdapter(index, 0.5, [](const AutomationAdapter& adapter, int32_t local) {
        return adapter.GetParameterDefaultValue(local);
    });
}

bool YAudioPlugin::IsParameterRandomizable(int32_t index) const
{
    return AskAdapter(index, false,
        [](const AutomationAdapter& adapter, int32_t local) { return adapter.IsRandomizable(local); });
}

// Case counts here.
static bool Contains(const YString& text, const YString& part)
{
    const int length = part.GetLength();
    for (int start = 0; start + length <= text.GetLength(); ++start) {
        int matching = 0;
        while (matching < length && text[start + matching] == part[matching]) {
            ++matching;
        }
        if (matching == length) {
            // An empty part matches at once but counts as not contained, so an empty excluded text
            // excludes nothing.
            return length > 0;
        }
    }
    return false;
}

int32_t YAudioPlugin::PickRandomParameter(const YStringList& excludedTexts) const
{
    YArray<int32_t> candidates;
    for (int32_t i = 0; i < totalParameterCount; ++i) {
        if (!IsParameterRandomizable(i)) {
            continue;
        }
        const YString identifier = GetParameterID(i);
        const bool isExcluded = std::any_of(excludedTexts.begin(), excludedTexts.end(),
            [&](const YString& excluded) { return Contains(identifier, excluded); });
        if (!isExcluded && IsParameterAvailable(i)) {
            candidates.Add(i);
        }
    }
    // The draw is among the remaining candidates only, and -1 tells the caller that none was left.
    return candidates.IsEmpty() ? -1 : candidates[DrawBelow(candidates.GetCount())];
}

void YAudioPlugin::OnParameterChange(int32_t index, double value)
{
    if (hostAdapter) {
        GetHostAdapter()->SendEdit(index, value);
    }
}

void YAudioPlugin::SendAllAutomation()
{
    // While the frame guard is held, nothing is sent and only a mark is left in untold.
    if (HoldsFrameGuard()) {
        untold.parameters = true;
        return;
    }
    // The range leaves out temporary adapters as long as they stand last in the list.
    for (int32_t i = 0; hostAdapter && i < visibleParameterCount; ++i) {
        GetHostAdapter()->SendAutomation(i, GetParameter(i));
    }
}
