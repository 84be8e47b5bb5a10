/*
 * Copies at most 127 units and puts a zero behind them.
 */
#include "vst3/Text.h"

#include <iterator>

namespace Steinberg {

void CopyText(std::u16string_view text, char16_t* target)
{
    target[text.copy(target, std::size(Text{}) - 1)] = 0;
}

} // namespace Steinberg
