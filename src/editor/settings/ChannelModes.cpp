/*
 * Gives channel modes their texts for display and puts them together as a rich text help.
 */
#include "editor/settings/ChannelModes.h"

#include "core/text/Translation.h"

const YChannelModeTexts& GetChannelModeTexts(YChannelMode mode)
{
    // The value of the mode is the index, unchecked, so the rows have to follow the order of
    // YChannelMode, and a new mode needs a row at its place.
    static constexpr YChannelModeTexts kTexts[] = {
        {"Left + Right", "L+R", "Default setting for stereo (or mono) processing."},
        {"Left", "L", "Processes the left channel only."},
        {"Right", "R", "Processes the right channel only."},
        {"Mid", "M", "Processes the middle of the stereo picture only."},
        {"Side", "S", "Processes the sides of the stereo picture only."},
        {"Mid + Side", "M+S", "Processes the middle and the sides, each on its own."},
        {"Left + Right (neg)", "L+R-", "Processes both channels, but inverts the right one."},
        {"Surround", "7.1", "Surround processing of up to 8 channels."},
    };
    return kTexts[static_cast<int32_t>(mode)];
}

YString ChannelModeHelpText(YChannelMode mode)
{
    const YChannelModeTexts& texts = GetChannelModeTexts(mode);
    // Only the description is translated; the name stays as written.
    return YString("<p><b>") + texts.name + "</b><p>" + TranslateText(texts.description);
}
