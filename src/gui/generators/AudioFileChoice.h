#pragma once

#include "core/text/YString.h"

#include <memory>
#include <optional>

class YControl;
class YSampleBuffer;

struct YChosenAudioFile {
    YString path;
    std::shared_ptr<const YSampleBuffer> sample; // never empty
};

// Lets the user choose a file, and reads it. Gives nothing after Cancel, after a failure, which it tells in a
// message, and when the window was deleted meanwhile.
std::optional<YChosenAudioFile> ChooseAudioFile(YControl& window, const YString& caption);
