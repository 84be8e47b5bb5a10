/*
 * Builds skipping and the test for the end out of the Read and Peek that a derived source
 * supplies.
 */
#include "mpeg/YMPEGSource.h"

#include <algorithm>

void YMPEGSource::Skip(int64_t count)
{
    char discarded[4096];
    while (count > 0) {
        const int wanted = static_cast<int>(std::min<int64_t>(count, sizeof discarded));
        if (Read(discarded, wanted) < wanted) {
            return;
        }
        count -= wanted;
    }
}

bool YMPEGSource::IsEnd()
{
    char next;
    return Peek(&next, 1) < 1;
}
