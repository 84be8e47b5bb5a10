#include "gui/window/YWindows.h"

#include "core/YException.h"
#include "gui/presets/YPresetWindow.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/window/YControl.h"
#include "gui/window/YControlInvalidator.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YWindowSystemMSWindows.h"
#include "online/YWebRequest.h"
#include "presets/YPresetTarget.h"

// Turns the mark that the audio thread may set into the message that it may not send. It sleeps on
// the mark: to look 100 times a second would be most of what an editor costs at rest.
class YWindows::YForceExecuteEventsThread final : public YThread {
public:
    explicit YForceExecuteEventsThread(YWindows& owner)
        : owner(owner)
    {
        SetPriority(Priority::Low);
    }
    ~YForceExecuteEventsThread() override
    {
        RequestStop();
        owner.workPending = true;
        owner.workPending.notify_one();
        Stop();
    }

private:
    int32_t Run() override
    {
        constexpr int kPause = 10; // milliseconds, in which further work gathers

        while (!IsStopRequested()) {
            owner.workPending.wait(false);
            owner.workPending = false;
            owner.windowSystem->SendForceExecuteEvents();
            WaitForWakeUp(kPause);
        }
        return 0;
    }

    YWindows& owner;
};

YWindows::YWindows(YModule* module, std::unique_ptr<YStyle> style, std::unique_ptr<YWindowSystem> system)
    : module(module)
    , windowSystem(system ? std::move(system) : std::make_unique<YWindowSystemMSWindows>())
    , defaultStyle(style ? std::move(style) : std::make_unique<YTexturedStyle>())
    , invalidatorThread(std::make_unique<YControlInvalidatorThread>())
    , forceExecuteThread(std::make_unique<YForceExecuteEventsThread>(*this))
{
    windowSystem->Initialize(*this);
    defaultStyle->LoadFromXml(this);
    PresetNameQuestion = AskPresetNameInDialog;
}

YWindows::~YWindows()
{
    PresetNameQuestion = nullptr;
    YWebRequest::WaitForWorkers();
}

void YWindows::StartThreads()
{
    invalidatorThread->Start();
    forceExecuteThread->Start();
}

int32_t YWindows::GetWorkAreaWidth() { return windowSystem->GetWorkArea().GetWidth(); }

void YWindows::SetWorkPending()
{
    if (IsGUIThread()) { // spares an editor at rest the other thread's wake-ups at each of its ticks
        windowSystem->SendForceExecuteEvents();
    } else if (!workPending.exchange(true)) {
        workPending.notify_one(); // takes no lock
    }
}

bool YWindows::IsGUIThread() const { return YGUIThread::IsCurrent(); }

void YWindows::RunClosing(const YEditorLink* editor, const std::function<void()>& closing)
{
    YGUIThread::CallToClose(editor, closing);
}

bool YWindows::AreRunsEnding(const YControl& window) { return YGUIThread::IsClosingPending(window); }

void YWindows::RunFromOutermostLoop(std::function<void()> function)
{
    YGUIThread::PostToOutermostLoop(std::move(function));
}

void YWindows::UpdateCursor()
{
    // For an editor, the window in the foreground is the host's.
    const auto focused = std::ranges::find_if(windows, &YControl::IsWindowFocused);
    if (YControl* window = focused != windows.end() ? *focused : windowSystem->GetForegroundControl()) {
        window->UpdateCursor();
    }
}

void InitializeYWindows(
    YWindowsModule& module, std::unique_ptr<YStyle> style, std::unique_ptr<YWindowSystem> system)
{
    if (!YWindows::Find()) {
        module.TakeGUIRoot(std::make_unique<YWindows>(&module, std::move(style), std::move(system)));
        YWindows::Get().StartThreads();
    }
}

YCursorOverride::YCursorOverride(std::optional<YStdCursor> cursor)
    : previous(std::exchange(YWindows::Get().cursorOverride, cursor))
{
    RunGuarded("YCursorOverride", [] { YWindows::Get().UpdateCursor(); });
}

YCursorOverride::~YCursorOverride()
{
    YWindows::Get().cursorOverride = previous;
    RunGuarded("YCursorOverride", [] { YWindows::Get().UpdateCursor(); });
}
