#pragma once

#include "core/threads/YSynchronizer.h"
#include "io/YEditorSize.h"
#include "plugin/YAudioPluginAdapter.h"

#include <atomic>
#include <chrono>
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <vector>

// Stands between a plug-in and its host adapter. The GUI thread must never call the host, so what it has to
// tell waits here until a thread that may comes by. All other threads are passed through.
class YHostMessenger final : public YAudioPluginAdapter {
public:
    static constexpr int32_t kBypass = -1; // in place of a parameter's index

    explicit YHostMessenger(int32_t parameterCount);
    void SetHost(YAudioPluginAdapter& adapter) { host = &adapter; } // before anything is sent

    void SendAutomation(int32_t index, double value) override;
    void SendEdit(int32_t index, double value); // by hand, or by a note that is played
    void SendLater(int32_t index, double value); // from inside a call of the host's
    void SendBypassAutomation(bool bypass) override;
    void GenerateMIDIEvent(int32_t offset, const YMIDIMessage& message) override;
    void PlayParameterPoint(const YParameterPoint& point) override { host->PlayParameterPoint(point); }
    void ReportLatency() override;
    bool ChangeEditorSize(const YEditorSize& size) override;
    void ReportUnsavedEdit() override;

    // The parameters, or the bypass, that the user has edited since the last call. For the GUI thread.
    std::set<int32_t> TakeEdited() { return std::exchange(edited, {}); }

    // Whether the host's change of a parameter is to be ignored: it answers what this thread is just telling
    // it, or it is older than a value that waits.
    bool IsEcho(int32_t index) const;

    // A gesture begins with the editor's first edit of a parameter. It ends once its edits have paused and no
    // drag goes on.
    void SetDragging(bool isOn) { isDragging = isOn; }

    // Stands before the locks of a call in which the plug-in may change parameters.
    class Postponement;

    // ---- Delivering, with no lock held

    void DeliverOnHostThread(); // from its timer or its idle call
    void DeliverTheRest(); // when the editor closes
    void DeliverUnlessHostDoes(); // from a thread of our own; never a size

private:
    using Clock = std::chrono::steady_clock;
    static constexpr int32_t kNone = -2;

    struct Edit {
        int32_t index;
        double value;
    };
    enum class Sizes { Deliver, Keep };
    enum class Gestures { EndPaused, EndAll };

    void Send(const Edit& edit);
    void NoteEdited(int32_t index);
    void Queue(const Edit& edit);
    void Tell(const Edit& edit);
    void RemoveOldest(int32_t index);
    void Deliver(Sizes sizes, Gestures ending = Gestures::EndPaused);
    void ContinueGesture(int32_t index);
    void EndGestures(Gestures ending);
    std::optional<Edit> TakeOldest();
    std::atomic<uint8_t>& CountOf(int32_t index) const { return waitingCounts[index - kBypass]; }

    YAudioPluginAdapter* host = nullptr;
    const int32_t parameterCount;

    YLock lock; // never held while the host is called
    std::deque<Edit> edits;
    std::optional<YEditorSize> size;

    std::set<int32_t> edited; // of the GUI thread

    std::map<int32_t, Clock::time_point> gestures; // with their last edits; of the thread that delivers
    std::atomic<bool> isDragging = false;

    mutable std::vector<std::atomic<uint8_t>> waitingCounts; // the audio thread asks without the lock
    std::atomic<int32_t> indexUnderWay = kNone;
    std::atomic<bool> isLatencyWaiting = false;
    std::atomic<bool> isUnsavedEditWaiting = false;
    std::atomic<bool> isDelivering = false;
    std::atomic<Clock::time_point> lastHostVisit;
};

// What its thread has to tell the host meanwhile waits for its end.
class YHostMessenger::Postponement {
public:
    explicit Postponement(YHostMessenger* messenger); // null does nothing
    Postponement(const Postponement&) = delete;
    Postponement& operator=(const Postponement&) = delete;
    ~Postponement();

private:
    friend YHostMessenger;
    void Add(const Edit& edit);
    void TellAll();

    YHostMessenger* const messenger;
    Postponement* const outer;
    size_t count = 0;
    Edit edits[1024]; // the audio thread must not allocate; when they are full, they are told at once
};
