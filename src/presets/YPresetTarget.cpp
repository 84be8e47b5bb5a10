/*
 * Gives presets their caption and asks for the name of a new one.
 */
#include "presets/YPresetTarget.h"

#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "io/xml/YXMLItem.h"

YContentRef YPresetTarget::GetPresetCaption(const YXMLItem& preset, YControlLink*)
{
    const YString* const name = preset.FindAttribute("name");
    if (!name) {
        return {};
    }
    return YContentData::CreateWithText(name->IsEmpty() ? "Unnamed preset" : *name);
}

bool AskNewPresetName(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing)
{
    if (replacing) {
        return true;
    }
    // Read once, so that the test for null and the call see the same function.
    const YPresetNameQuestion question = PresetNameQuestion;
    // A count of 0 offers "Preset 1"; adding in 64 bits cannot overflow.
    YString name = TranslateText("Preset ") + IntegerToString(int64_t{presetCount} + 1);
    do {
        if (!question || !question(name, owner)) {
            return false;
        }
    } while (name.IsEmpty());
    preset.SetAttribute("name", name);
    return true;
}
