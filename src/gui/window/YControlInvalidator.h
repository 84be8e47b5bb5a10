#pragma once

#include "core/threads/YThread.h"

#include <atomic>

class YControl;

// Lets any thread, the audio thread too, ask that a control is repainted. Who binds a control unbinds it
// before the control goes.
class YControlInvalidator : public YEventTarget {
public:
    explicit YControlInvalidator(YControl* control = nullptr);
    ~YControlInvalidator() override;

    void SetControl(YControl* bound) { control = bound; } // on the GUI thread; null unbinds
    bool IsActive() const;

    // Neither waits nor allocates. The repaint follows within some 50 ms.
    void InvalidateAll()
    {
        if (control.load(std::memory_order_relaxed)) {
            pending.store(true, std::memory_order_release);
        }
    }

    // Hands the waiting requests of all invalidators to the GUI thread.
    static void ProcessAll();

private:
    void OnInvalidateHandler();

    std::atomic<YControl*> control;
    std::atomic<bool> pending = false;
    YEvent<YOnNotifyParams> OnInvalidate;
};

// Looks at all invalidators 20 times a second, from Start on and for as long as it lives.
class YControlInvalidatorThread final : public YThread {
public:
    YControlInvalidatorThread() { SetPriority(Priority::Idle); }
    ~YControlInvalidatorThread() override { Stop(); }

private:
    int32_t Run() override;
};
