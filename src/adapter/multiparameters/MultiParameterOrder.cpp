/*
 * Lists the named multiparameters for display, and moves the settings of one to another place. The
 * objects themselves never move, so pointers from the list stay with their places and show other
 * settings after a move.
 */
#include "adapter/multiparameters/MultiParameterOrder.h"

#include "adapter/YEffectAdapter.h"
#include "core/Globals.h"
#include "core/text/TextComparison.h"
#include "io/xml/YStoreContext.h"

#include <algorithm>

YArray<YMultiParameter*> ListNamedMultiParameters(YEffectAdapter& adapter)
{
    const YLockGuard guard(MultiParametersLock);
    YArray<YMultiParameter*> named;
    for (YMultiParameter& multiParameter : adapter.multiParameters) {
        if (!multiParameter.name.IsEmpty() && multiParameter.name[0] != u'*') {
            named.Add(&multiParameter);
        }
    }
    // Being stable, the sort keeps those of one group in the order of their places; "Bass" and
    // "bass" count as one group.
    std::stable_sort(named.begin(), named.end(), [](const YMultiParameter* a, const YMultiParameter* b) {
        return CompareNoCase(a->group, b->group) < 0;
    });
    return named;
}

void MoveMultiParameter(YEffectAdapter& adapter, int32_t from, int32_t to)
{
    constexpr int32_t kCount = YEffectAdapter::kMultiParameterCount;

    from = std::clamp(from, 0, kCount - 1);
    to = std::clamp(to, 0, kCount - 1);
    {
        const YLockGuard mutex(adapter.pluginMutex); // the sound goes from the old order to the new one
        const YLockGuard guard(MultiParametersLock);
        // All settings are stored before any are loaded, since loading overwrites a place whose
        // settings another one still needs. Only the pointers in `order` are rearranged: moving 1
        // to 3 makes 0 1 2 3 into 0 2 3 1.
        YXMLItem items[kCount];
        YArray<YXMLItem*> order;
        for (int32_t i = 0; i < kCount; ++i) {
            adapter.multiParameters[i].Store({YStoreMode::Store, items[i]});
            order.Add(&items[i]);
        }
        YXMLItem* const moved = order[from];
        order.RemoveAt(from);
        order.Insert(to, moved);
        for (int32_t i = 0; i < kCount; ++i) {
            adapter.multiParameters[i].Store({YStoreMode::Load, *order[i]});
        }
    }
    for (YMultiParameter& multiParameter : adapter.multiParameters) {
        multiParameter.FinishGlide();
    }
    adapter.UpdateMultiParameterCaptions();
    adapter.RefreshMultiParameterEditors();
}
