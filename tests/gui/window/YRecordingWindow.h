/*
 * Gives window tests a control that records its events, timer ticks and dropped files, a window
 * around it, and a way to run code as an event handler. YRecorder stores what reaches it before it
 * calls the test's functions, so a test can steer it and still look afterwards.
 */
#pragma once

#include "core/text/YStringList.h"
#include "gfx/YDrawer.h"
#include "tests/gui/YDesktopDriver.h"

// A control of one colour that notes what reaches it, and does what a test asks.
class YRecorder : public YControl {
public:
    using YControl::YControl;

    bool HandleEvent(const YSystemEvent& event) override
    {
        events.push_back(event);
        const auto handle = onEvent; // it may delete this control
        // Without a function the answer is false, yet the event has been recorded. No member may
        // be touched after this call.
        return handle && handle(event);
    }
    void OnTimer() override
    {
        ++ticks;
        // The copy keeps the function alive should it delete this control or replace onTimer while
        // it runs.
        if (const auto tick = onTimer) {
            tick();
        }
    }
    void Paint(YDrawer& drawer) override
    {
        drawer.FillRectangle(innerRect, color, YColorOp::Copy);
        if (onPaint) {
            onPaint();
        }
    }
    bool OnFilesDropped(const YStringList& files, YPoint) override
    {
        dropped = files;
        return true;
    }

    std::vector<YSystemEvent> GetEvents(YEventType type) const
    {
        std::vector<YSystemEvent> found;
        std::ranges::copy_if(
            events, std::back_inserter(found), [&](const auto& event) { return event.type == type; });
        return found;
    }
    size_t Count(YEventType type) const { return GetEvents(type).size(); }

    std::vector<YSystemEvent> events;
    std::function<bool(const YSystemEvent&)> onEvent;
    std::function<void()> onTimer, onPaint;
    int ticks = 0;
    YStringList dropped;
    YColor color{10, 20, 200, 255};
};

// A window that such a control fills.
class YRecordingWindow : public YWindow {
public:
    explicit YRecordingWindow(YPoint place = {100, 100})
    {
        SetClientControl(&recorder);
        minClientSize = {200, 100};
        moveToScreenCenter = false;
        SetScreenPosition(place);
    }

    // Initialised before the constructor's body runs, which hands its address to SetClientControl.
    YRecorder& recorder = Add<YRecorder>("recorder");
};

// Runs a function as the handler of a posted event.
class YPostedCall : public YEventTarget {
public:
    explicit YPostedCall(std::function<void()> function)
        : function(std::move(function))
    {
        // The handler is bound to this object's address, so the object must stay alive and in
        // place until the event has run.
        event.AddHandler<&YPostedCall::Call>(this);
    }

    YEvent<YOnNotifyParams> event;

private:
    void Call() { function(); }

    std::function<void()> function;
};
