/*
 * Takes a snapshot of the parameters on construction and sends the host an edit for each that
 * differs on destruction.
 */
#include "adapter/YReportedChange.h"

#include "core/YException.h"
#include "plugin/YAudioPlugin.h"
#include "plugin/YHostMessenger.h"

#include <cmath>

// Without a host, or with the frame guard held, the snapshot is empty and the destructor compares
// nothing.
YReportedChange::YReportedChange(YAudioPlugin& plugin)
    : plugin(plugin)
    , before(plugin.GetHostAdapter() && !plugin.HoldsFrameGuard() ? plugin.GetParameterCount() : 0)
{
    for (int32_t i = 0; i < std::ssize(before); ++i) {
        before[i] = plugin.GetParameter(i);
    }
}

// Pasted and loaded values come from texts, which hold some with six digits.
static bool IsDifferent(double value, double before) { return std::abs(value - before) >= 1e-6; }

YReportedChange::~YReportedChange()
{
    RunGuarded("YReportedChange::~YReportedChange", [this] {
        // Asked for again, since the loop needs a host now.
        YHostMessenger* const host = plugin.GetHostAdapter();
        for (int32_t i = 0; host && i < std::ssize(before); ++i) {
            if (const double value = plugin.GetParameter(i); IsDifferent(value, before[i])) {
                host->SendEdit(i, value);
            }
        }
    });
}
