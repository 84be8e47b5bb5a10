/*
 * Lets a thread priority, whose type belongs to YThread, be parsed and named like the enumerations
 * of the other tables.
 */
#pragma once

#include "core/threads/YThread.h"
#include "values/YIdentifierTable.h"

// The names of thread priorities.
const YIdentifierTable& IdentifiersOf(YThread::Priority);
inline constexpr YIdentifierParser<YThread::Priority> ParseThreadPriority;
inline constexpr YIdentifierName<YThread::Priority> GetThreadPriorityName;
