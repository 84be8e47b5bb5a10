/*
 * Carries repaint requests from whatever thread to the GUI thread in two hops. A request only sets
 * a flag; a periodic pass then posts an event for each flagged invalidator, and the handler of
 * that event repaints the control. The flag stays set until that handler runs, so when an event
 * cannot be posted a later pass tries again.
 */
#include "gui/window/YControlInvalidator.h"

#include "core/YException.h"
#include "gui/window/YControl.h"
#include "gui/window/YWindows.h"

#include <vector>

namespace {

constexpr int kPeriod = 50; // milliseconds

YLock invalidatorsLock; // held for a whole pass, so that none goes while it is looked at
std::vector<YControlInvalidator*> invalidators;

} // namespace

YControlInvalidator::YControlInvalidator(YControl* control)
    : control(control)
{
    OnInvalidate.AddHandler<&YControlInvalidator::OnInvalidateHandler>(this);
    const YLockGuard guard(invalidatorsLock);
    invalidators.push_back(this);
}

YControlInvalidator::~YControlInvalidator()
{
    const YLockGuard guard(invalidatorsLock);
    std::erase(invalidators, this);
}

bool YControlInvalidator::IsActive() const { return control && YWindows::Find(); }

void YControlInvalidator::ProcessAll()
{
    const YLockGuard guard(invalidatorsLock);
    for (YControlInvalidator* invalidator : invalidators) {
        if (invalidator->pending && invalidator->OnInvalidate.Post({})) {
            if (YWindows* windows = YWindows::Find()) {
                windows->SetWorkPending();
            }
        }
    }
}

void YControlInvalidator::OnInvalidateHandler()
{
    // Cleared before the repaint, so a request that comes in during Repaint is kept for the next
    // pass, and a second event for the same request does nothing.
    if (pending.exchange(false) && control) {
        control.load()->Repaint();
    }
}

int32_t YControlInvalidatorThread::Run()
{
    while (!IsStopRequested()) {
        RunGuarded("YControlInvalidatorThread::Thread", YControlInvalidator::ProcessAll);
        WaitForWakeUp(kPeriod);
    }
    return 0;
}
