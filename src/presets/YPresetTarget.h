#pragma once

#include "values/YContentData.h"

#include <atomic>

class YControlLink;
class YXMLItem;

// Whatever has presets: it stores its settings in them and loads them again.
class YPresetTarget {
public:
    // False when the target cannot take the settings now. Windows that it may show stand over the owner.
    virtual bool LoadPreset(YXMLItem& preset, YControlLink* owner) = 0;

    // Fills a preset that is new or, when replacing, was just emptied. False when there is nothing to keep.
    // Most targets ask for a name first, with the same arguments.
    virtual bool AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing) = 0;

    // False for a preset of the library that is meant for other targets: steps pass over it.
    virtual bool Suits(const YXMLItem&) const { return true; }

    // What lists show for a preset, by default its name; no content for one that they leave out.
    virtual YContentRef GetPresetCaption(const YXMLItem& preset, YControlLink* list);

protected:
    ~YPresetTarget() = default;
};

// Lets the user name a new preset, unless it replaces one. False when the question is cancelled.
bool AskNewPresetName(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing);

// Shows the question with the name in it and takes over what the user made of it; false when cancelled. The
// window system sets it: null while there is none, which cancels.
using YPresetNameQuestion = bool (*)(YString& name, YControlLink* owner);
inline constinit std::atomic<YPresetNameQuestion> PresetNameQuestion = nullptr;
