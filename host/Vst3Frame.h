/*
 * Gives a view both the frame that it asks for a new size and, through queryInterface, the run
 * loop where it leaves its timers.
 */
#pragma once

#include "host/HostedPlugin.h"
#include "host/Vst3HostObjects.h"

#include "vst3/IPlugView.h"
#include "vst3/IRunLoop.h"

// The host's side of a view, with a run loop whose timers all tick at every idle call.
class Vst3Frame final : public HostObject<Steinberg::IPlugFrame> {
public:
    explicit Vst3Frame(EditorResize onResize);

    Steinberg::Result queryInterface(const char* interfaceId, void** object) override;
    Steinberg::Result resizeView(Steinberg::IPlugView* view, Steinberg::ViewRect* newSize) override;
    void RunTimers();

private:
    class RunLoop final : public HostObject<Steinberg::Linux::IRunLoop> {
    public:
        using Result = Steinberg::Result;

        // Only timers are kept; the refusal tells a plug-in that no file descriptor is watched for
        // it.
        Result registerEventHandler(Steinberg::Linux::IEventHandler*, int) override
        {
            return Result::NotImplemented;
        }
        Result unregisterEventHandler(Steinberg::Linux::IEventHandler*) override
        {
            return Result::NotImplemented;
        }
        Result registerTimer(Steinberg::Linux::ITimerHandler* handler, uint64_t) override;
        Result unregisterTimer(Steinberg::Linux::ITimerHandler* handler) override;

        // Not owned, so a handler must unregister before it is destroyed.
        std::vector<Steinberg::Linux::ITimerHandler*> timers;
    };

    const EditorResize onResize;
    // Lives inside the frame, so a view must let go of it before the frame goes.
    RunLoop runLoop;
};
