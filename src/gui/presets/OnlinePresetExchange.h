#pragma once

#include "core/text/YString.h"

#include <optional>

class YControl;
class YPresetManager;

// Exchanges presets with the web service under a progress window. Gives the number of presets that were
// added, or none when it was cancelled; throws when it failed. Manager and parent may be gone afterwards.
std::optional<int32_t> PerformOnlinePresetExchange(
    const YPresetManager& manager, const YString& url, YControl* parent);

// The button "Exchange now!": one exchange, whether automatic ones are on or off, and a message on how it
// went.
void OnOnlinePresetExchangeNow(const YPresetManager& manager, YControl* parent);
