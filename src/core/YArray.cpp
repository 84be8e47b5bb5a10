/*
 * Throws the errors for a bad index and for exhausted memory.
 */
#include "core/YArray.h"

#include "core/Translation.h"

void ThrowIndexOutOfRange() { throw YException("Index out of range."); }

void ThrowOutOfMemory() { throw TranslatedError(YErrorKind::General, "Out of memory."); }
