/*
 * Raises the error for a table with no slot left for a new tag.
 */
#include "core/TaggedTable.h"

#include "core/YException.h"

void ThrowTableFull() { throw YException("Too many attachments."); }
