/*
 * Notes at saving which parameters are off their lasting values, so that what the host sets soon
 * after loading can be told from real changes. Loading fills the map and starts a countdown of one
 * second, TakeBack claims the first value for each index, and PassTime counts down.
 */
#include "adapter/midi/YPlayedParameters.h"

#include "core/text/NumberText.h"
#include "io/xml/YStoreContext.h"
#include "plugin/YAudioPlugin.h"

void YPlayedParameters::Store(const YStoreContext& context, const YAudioPlugin& plugin)
{
    static const YString kName = "PlayedParameters";

    if (!context.IsStoring()) {
        YStringList numbers;
        context.GetAttribute(kName).Split(u' ', numbers);
        cameBack.clear();
        for (const YString& number : numbers) {
            cameBack[static_cast<int32_t>(StringToInteger(number))] = false;
        }
        secondsLeft = cameBack.empty() ? 0 : 1;
        return;
    }
    YString text;
    for (int32_t i = 0; i < plugin.GetParameterCount(); ++i) {
        const bool mayComeBackAgain = AreExpected() && cameBack.contains(i); // if the host saves it now
        if (mayComeBackAgain || plugin.GetParameter(i) != plugin.GetLastingValue(i)) {
            text.Append(IntegerToString(i)).Append(u' ');
        }
    }
    // The item may still hold the list of an earlier save, which would otherwise outlive an empty
    // new one.
    context.item->RemoveAttribute(kName);
    if (!text.IsEmpty()) {
        context.item->SetAttribute(kName, text);
    }
}

bool YPlayedParameters::TakeBack(int32_t index)
{
    const auto found = AreExpected() ? cameBack.find(index) : cameBack.end();
    // The exchange marks the index as used: the first call for it returns true, the next false.
    return found != cameBack.end() && !std::exchange(found->second, true);
}

void YPlayedParameters::PassTime(double seconds)
{
    if (AreExpected()) {
        secondsLeft = secondsLeft - seconds;
    }
}
