#pragma once

#include "gfx/YAlphaMask.h"

// A built-in icon brings itself along in twice the size, so that it stays sharp when it is enlarged.
inline constexpr int32_t kDoubledMaskTag = MakeTag("MKx2");

// The picture that is nearest to this size.
inline const YAlphaMask& GetMaskForSize(const YAlphaMask& mask, YSize size)
{
    const AttachmentSlot* const doubled = mask.attachments.Find(kDoubledMaskTag);
    return doubled && size.x > mask.GetWidth() ? *doubled->GetObject<YAlphaMask>() : mask;
}
