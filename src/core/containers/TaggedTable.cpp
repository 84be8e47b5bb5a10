/*
 * Raises the error with which Attach refuses a new tag when every slot is taken.
 */
#include "core/containers/TaggedTable.h"

#include "core/YException.h"

void ThrowTableFull() { throw YException("Too many attachments."); }
