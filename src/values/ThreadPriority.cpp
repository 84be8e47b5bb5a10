/*
 * Lists seven names from "Idle" at 0 to "Critical" at 6, an order that YThread::Priority must
 * share.
 */
#include "values/ThreadPriority.h"

#include "values/YIdentifierIndex.h"

const YIdentifierTable& IdentifiersOf(YThread::Priority)
{
    static constexpr YIdentifierIndex identifiers(
        {"Idle", "Lowest", "Low", "Normal", "High", "Highest", "Critical"});
    return identifiers;
}
