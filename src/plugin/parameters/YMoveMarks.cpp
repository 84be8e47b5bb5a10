/*
 * Clears the moved flag or, while storing, writes the mark in the value's place; the answer tells
 * the caller whether the attribute is already written.
 */
#include "plugin/parameters/YMoveMarks.h"

#include "io/xml/YStoreContext.h"
#include "plugin/parameters/YParameterDescriptor.h"

bool YMoveMarks::TakePlace(YSharedFlags& flags, const YStoreContext& context, const YString& name)
{
    if (present == Mode::Forget) {
        flags.Set(YParameterDescriptor::Moved, false);
    }
    const bool isMarked = present == Mode::Store && flags.Has(YParameterDescriptor::Moved);
    if (isMarked) {
        context.item->SetAttribute(name, kMark);
    }
    return isMarked;
}
