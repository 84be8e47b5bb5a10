/*
 * Asks for an audio file and loads it completely before returning, so a result always comes with
 * its samples.
 */
#include "gui/generators/AudioFileChoice.h"

#include "core/YException.h"
#include "core/text/Translation.h"
#include "dsp/samples/AudioFiles.h"
#include "dsp/samples/YSampleBuffer.h"
#include "gui/dialogs/Messages.h"
#include "gui/dialogs/YFileDialog.h"
#include "io/Configuration.h"

std::optional<YChosenAudioFile> ChooseAudioFile(YControl& window, const YString& caption)
{
    const std::optional<YString> path = AskForFile(window, "AudioFileAnalysis", YFileDialogMode::Open,
        caption, CreateFileFilters(TranslateText("Audio files"), AudioExtensionList));
    if (!path) {
        return std::nullopt;
    }
    // A YException from loading becomes a message over the window, and the caller sees the same
    // empty result as after Cancel.
    try {
        const auto sample = std::make_shared<YSampleBuffer>();
        LoadAudioFile(*sample, *path);
        return YChosenAudioFile{*path, sample};
    } catch (const YException& failure) {
        ShowErrorMessage(failure.GetMessage(), &window);
    }
    return std::nullopt;
}
