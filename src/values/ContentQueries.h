#pragma once

#include "values/YContentData.h"

// False for a content that has at most an empty text.
inline bool ShowsAnything(const YContentData& content)
{
    return content.imageKind != YContentImage::None || content.document || content.customObject
        || content.drawCallback || (content.hasText && !content.GetText().IsEmpty());
}
