/*
 * Fills a modal tree window with the plug-in's parameters and returns the index of the chosen one.
 */
#include "editor/targets/ParameterSelector.h"

#include "core/text/Translation.h"
#include "core/text/YStringList.h"
#include "gui/trees/YStringListBoxWithTree.h"
#include "plugin/YAudioPlugin.h"

int32_t SelectParameter(const YAudioPlugin& plugin, YControl& owner, int32_t currentIndex)
{
    YStringListBoxWithTreeWindow window(
        "ParameterSelector", TranslateText("Select parameter"), TranslateText("Global"));
    window.minClientSize = {480, 420}; // there are thousands
    const int32_t count = plugin.GetTotalParameterCount();
    for (int32_t index = 0; index < count; ++index) {
        YStringList segments;
        // An ID such as "A - B" gives two segments, A and B.
        plugin.GetParameterID(index).SplitByText(" - ", segments);
        window.AddString(segments, index);
    }
    // An index outside 0 to count - 1, such as kNoParameterChosen, starts at the first parameter.
    window.SelectValue(currentIndex >= 0 && currentIndex < count ? currentIndex : 0);

    // The owner can be deleted during the modal run, so the watch must exist before it.
    const YControlWatch asking(&owner);
    if (window.ShowModal(&owner) != YModalValue::OK || !asking) {
        return kNoParameterChosen;
    }
    return static_cast<int32_t>(window.GetSelectedValue().value_or(kNoParameterChosen));
}
