#pragma once

#include <string_view>

namespace Steinberg {

// The room for a text in records and in the answers to a host, its end mark included.
using Text = char16_t[128];

// Cuts a text that is too long. The target has the room of a Text.
void CopyText(std::u16string_view text, char16_t* target);

} // namespace Steinberg
