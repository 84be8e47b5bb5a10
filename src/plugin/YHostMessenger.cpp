/*
 * Carries what a plug-in tells its host, directly from most threads but through a queue from the
 * GUI thread. Deliver empties the queue on a thread that may call the host, one delivery at a
 * time, and wraps the edits of each parameter in a gesture. Other threads tell the host at once,
 * unless a Postponement on their stack collects their edits until it ends. The lock guards the
 * queue and the waiting size, while atomic counts beside the queue let IsEcho and Send ask without
 * it.
 */
#include "plugin/YHostMessenger.h"

#include "core/YException.h"
#include "plugin/YWindowSystemLink.h"

namespace {

// Some hosts ignore a repeated value, so an edit may be sent as two.
constexpr uint8_t kMostWaitingValues = 2;

// Some hosts only hide an editor that is closed, and then stop calling it.
constexpr std::chrono::seconds kLongestHostAbsence(1);

// Notches of the wheel and repeats of a key that come faster are one gesture.
constexpr std::chrono::milliseconds kGesturePause(250);

// What the calling thread is telling a host right now.
struct Telling {
    const YHostMessenger* messenger = nullptr;
    int32_t index = 0;
};
thread_local constinit Telling telling;

thread_local constinit YHostMessenger::Postponement* postponement = nullptr; // of the calling thread

} // namespace

// One count more than there are parameters: CountOf subtracts kBypass, so the bypass has slot 0
// and parameter 5 has slot 6.
YHostMessenger::YHostMessenger(int32_t parameterCount)
    : parameterCount(parameterCount)
    , waitingCounts(parameterCount - kBypass)
{
}

void YHostMessenger::SendAutomation(int32_t index, double value)
{
    if (index >= 0 && index < parameterCount) {
        Send({index, value});
    }
}

void YHostMessenger::SendEdit(int32_t index, double value)
{
    if (index >= 0 && index < parameterCount) {
        NoteEdited(index);
        Send({index, value});
    }
}

void YHostMessenger::SendBypassAutomation(bool bypass)
{
    NoteEdited(kBypass);
    Send({kBypass, bypass ? 1.0 : 0.0});
}

void YHostMessenger::NoteEdited(int32_t index)
{
    // The set has no lock and belongs to the GUI thread, so edits from other threads are not
    // noted.
    if (IsGUIThread()) {
        edited.insert(index);
    }
}

// Queues on any thread, even where Send would go straight to the host.
void YHostMessenger::SendLater(int32_t index, double value)
{
    if (index >= 0 && index < parameterCount) {
        Queue({index, value});
    }
}

void YHostMessenger::GenerateMIDIEvent(int32_t offset, const YMIDIMessage& message)
{
    host->GenerateMIDIEvent(offset, message);
}

void YHostMessenger::ReportLatency()
{
    if (IsGUIThread()) {
        // Several reports before the next delivery become one.
        isLatencyWaiting = true;
    } else {
        host->ReportLatency();
    }
}

bool YHostMessenger::ChangeEditorSize(const YEditorSize& newSize)
{
    if (!IsGUIThread()) {
        return host->ChangeEditorSize(newSize);
    }
    const YLockGuard guard(lock);
    size = newSize;
    // This says only that the size waits, not that the host agrees. A newer size replaces it.
    return true;
}

void YHostMessenger::ReportUnsavedEdit()
{
    if (IsGUIThread()) {
        isUnsavedEditWaiting = true;
    } else {
        host->ReportUnsavedEdit();
    }
}

bool YHostMessenger::IsEcho(int32_t index) const
{
    if (index < kBypass || index >= parameterCount) {
        return false;
    }
    // The count has to be read before indexUnderWay. TakeOldest sets them in the opposite order,
    // so an edit that leaves the queue in between is still noticed.
    return CountOf(index) > 0 || indexUnderWay == index
        || (telling.messenger == this && telling.index == index);
}

void YHostMessenger::Send(const Edit& edit)
{
    if (IsGUIThread()) {
        Queue(edit);
        return;
    }
    if (postponement && postponement->messenger == this) {
        postponement->Add(edit);
        return;
    }
    // Older values in the queue would reach the host after this one and undo it. The first check
    // spares the audio thread the lock when nothing waits; the loop checks again, as a delivery
    // may have taken the edit meanwhile.
    if (CountOf(edit.index) > 0) {
        const YLockGuard guard(lock);
        while (CountOf(edit.index) > 0) {
            RemoveOldest(edit.index);
        }
    }
    Tell(edit);
}

void YHostMessenger::Queue(const Edit& edit)
{
    const YLockGuard guard(lock);
    edits.push_back(edit);
    // After 0.1, 0.2 and 0.3 for one parameter, 0.2 and 0.3 remain. This also bounds the queue,
    // however long no one delivers.
    if (++CountOf(edit.index) > kMostWaitingValues) {
        RemoveOldest(edit.index);
    }
}

void YHostMessenger::Tell(const Edit& edit)
{
    // Restores the outer state even if the host throws. Calls can nest, when the host calls back
    // and that leads to another Tell.
    const struct Scope {
        ~Scope() { telling = outer; }
        Telling outer;
    } scope{std::exchange(telling, {this, edit.index})};
    edit.index == kBypass ? host->SendBypassAutomation(edit.value != 0)
                          : host->SendAutomation(edit.index, edit.value);
}

void YHostMessenger::RemoveOldest(int32_t index)
{
    // The caller holds the lock and knows that such an edit waits, since erasing the end of the
    // deque is undefined. The count has to match the queue.
    edits.erase(std::ranges::find(edits, index, &Edit::index));
    --CountOf(index);
}

// ---- Postponing

YHostMessenger::Postponement::Postponement(YHostMessenger* messenger)
    : messenger(messenger)
    , outer(std::exchange(postponement, this))
{
}

YHostMessenger::Postponement::~Postponement()
{
    TellAll();
    postponement = outer;
}

void YHostMessenger::Postponement::Add(const Edit& edit)
{
    // Edit 1025 first sends the 1024 before it, then takes slot 0.
    if (count == std::size(edits)) {
        TellAll();
    }
    edits[count++] = edit;
}

void YHostMessenger::Postponement::TellAll()
{
    // Steps aside, or Send would add the edits to this object again. If an outer one serves the
    // same messenger, they move on to that.
    postponement = outer;
    for (size_t i = 0; i < count; ++i) {
        RunGuarded("YHostMessenger::Postponement::TellAll", [&] { messenger->Send(edits[i]); });
    }
    count = 0;
    postponement = this;
}

// ---- Delivering

void YHostMessenger::DeliverOnHostThread()
{
    lastHostVisit = Clock::now();
    Deliver(Sizes::Deliver);
}

void YHostMessenger::DeliverTheRest()
{
    {
        const YLockGuard guard(lock);
        // The editor is closing, so a size that still waits has no more use.
        size.reset();
    }
    isDragging = false;
    Deliver(Sizes::Keep, Gestures::EndAll);
    // The clock's epoch stands for a visit long ago, so that DeliverUnlessHostDoes need not wait
    // out the absence first.
    lastHostVisit = Clock::time_point();
}

void YHostMessenger::DeliverUnlessHostDoes()
{
    if (Clock::now() > lastHostVisit.load() + kLongestHostAbsence) {
        Deliver(Sizes::Keep);
    }
}

// Hosts idle from inside our calls, and two threads would mix up the order.
void YHostMessenger::Deliver(Sizes sizes, Gestures ending)
{
    // Whoever comes during a delivery leaves at once, and what is still queued waits for a later
    // call.
    if (isDelivering.exchange(true)) {
        return;
    }
    RunGuarded("YHostMessenger::Deliver", [&] {
        std::optional<YEditorSize> newSize;
        size_t count = 0; // so that a long drag does not keep the host's thread here
        {
            const YLockGuard guard(lock);
            count = edits.size();
            newSize = sizes == Sizes::Deliver ? std::exchange(size, {}) : std::nullopt;
        }
        for (; count > 0; --count) {
            // May find nothing, as Send on another thread can remove edits that were counted
            // above.
            if (const std::optional<Edit> edit = TakeOldest()) {
                RunGuarded("YHostMessenger::Tell", [&] {
                    ContinueGesture(edit->index);
                    Tell(*edit);
                });
            }
        }
        indexUnderWay = kNone;
        EndGestures(ending);
        // Cleared before the call, so that a report made while the host is busy with this one
        // waits for the next delivery. The same holds for the latency.
        if (isUnsavedEditWaiting.exchange(false)) {
            host->ReportUnsavedEdit();
        }
        if (isLatencyWaiting.exchange(false)) {
            host->ReportLatency();
        }
        if (newSize) {
            host->ChangeEditorSize(*newSize);
        }
    });
    isDelivering = false;
}

void YHostMessenger::ContinueGesture(int32_t index)
{
    // True only for a new entry, so the host hears of the beginning once, before the first value;
    // later edits just renew the time. The bypass has no parameter index to begin a gesture with.
    if (index != kBypass && gestures.insert_or_assign(index, Clock::now()).second) {
        host->BeginGesture(index);
    }
}

void YHostMessenger::EndGestures(Gestures ending)
{
    const Clock::time_point pausedSince = Clock::now() - kGesturePause;
    for (auto next = gestures.begin(); next != gestures.end();) {
        // Copies the entry and steps on before the erase, which invalidates only the iterator of
        // the erased one. Without a drag, a last edit 300 ms ago ends the gesture and one 200 ms
        // ago does not.
        const auto [index, lastEdit] = *next++;
        if (ending == Gestures::EndAll || (!isDragging && lastEdit < pausedSince)) {
            gestures.erase(index);
            host->EndGesture(index);
        }
    }
}

std::optional<YHostMessenger::Edit> YHostMessenger::TakeOldest()
{
    const YLockGuard guard(lock);
    if (edits.empty()) {
        return {};
    }
    const Edit oldest = edits.front();
    // Set before the count drops, so that IsEcho sees no gap between waiting and being told.
    indexUnderWay = oldest.index;
    RemoveOldest(oldest.index);
    return oldest;
}
