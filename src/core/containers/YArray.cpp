#include "core/containers/YArray.h"

#include "core/text/Translation.h"

void ThrowIndexOutOfRange() { throw YException("Index out of range."); }

void ThrowOutOfMemory() { throw TranslatedError(YErrorKind::General, "Out of memory."); }
