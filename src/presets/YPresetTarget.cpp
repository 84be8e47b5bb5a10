#include "presets/YPresetTarget.h"

#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "io/xml/YXMLItem.h"

YContentRef YPresetTarget::GetPresetCaption(const YXMLItem& preset, YControlLink*)
{
    const int32_t index = preset.GetAttributes().FindAttributeIndex("name");
    if (index < 0) {
        return {};
    }
    const YString& name = preset.GetAttributes()[index]->value;
    return YContentData::CreateWithText(name.IsEmpty() ? "Unnamed preset" : name);
}

bool AskNewPresetName(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing)
{
    if (replacing) {
        return true;
    }
    const YPresetNameQuestion question = PresetNameQuestion;
    YString name = TranslateText("Preset ") + IntegerToString(int64_t{presetCount} + 1);
    do {
        if (!question || !question(name, owner)) {
            return false;
        }
    } while (name.IsEmpty());
    preset.SetAttribute("name", name);
    return true;
}
