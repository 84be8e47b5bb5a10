#include "core/YArray.h"

#include "core/YException.h"

void ThrowIndexOutOfRange() { throw YException("Index out of range."); }

void ThrowOutOfMemory() { throw YException("Out of memory."); }
