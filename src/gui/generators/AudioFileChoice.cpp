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
    const YControlWatch asker(&window);
    try {
        YFileDialog dialog("AudioFileAnalysis", YFileDialogMode::Open, caption,
            CreateFileFilters(TranslateText("Audio files"), AudioExtensionList));
        if (dialog.ShowModal(&window) == YModalValue::OK && asker) {
            const auto sample = std::make_shared<YSampleBuffer>();
            LoadAudioFile(*sample, dialog.GetFilePath());
            return YChosenAudioFile{dialog.GetFilePath(), sample};
        }
    } catch (const YException& failure) {
        ShowErrorMessage(failure.GetMessage(), asker.Get());
    }
    return std::nullopt;
}
