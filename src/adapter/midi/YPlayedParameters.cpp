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
        indices.clear();
        for (const YString& number : numbers) {
            indices.insert(static_cast<int32_t>(StringToInteger(number)));
        }
        secondsLeft = indices.empty() ? 0 : 1;
        return;
    }
    YString text;
    for (int32_t i = 0; i < plugin.GetParameterCount(); ++i) {
        if (IsExpected(i) || plugin.GetParameter(i) != plugin.GetLastingValue(i)) {
            text.Append(IntegerToString(i)).Append(u' ');
        }
    }
    context.item->RemoveAttribute(kName);
    if (!text.IsEmpty()) {
        context.item->SetAttribute(kName, text);
    }
}

void YPlayedParameters::PassTime(double seconds)
{
    if (AreExpected()) {
        secondsLeft = secondsLeft - seconds;
    }
}
