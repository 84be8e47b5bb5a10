/*
 * Lets the first caller of a group set phase and rate for later callers, until ClosePass clears
 * the marks.
 */
#include "adapter/modulators/YPhaseSyncGroups.h"

void YPhaseSyncGroups::ClosePass()
{
    for (Group& group : groups) {
        group.isSet = false;
    }
}

void YPhaseSyncGroups::Sync(int32_t group, double& phase, double& rate)
{
    if (group < 1 || group > kCount) {
        return;
    }
    // Group 1 is in slot 0.
    Group& shared = groups[group - 1];
    if (!shared.isSet) {
        shared = {.isSet = true, .phase = phase, .rate = rate};
    }
    phase = shared.phase;
    rate = shared.rate;
}
