/*
 * Runs one thread with the window system's message loop and passes it work from others. Post puts
 * a function straight into the desktop's queue; Call and CallWithKey wrap it in a SentCall and
 * wait on its Reply, which is answered once the function has run or was dropped. Closings and
 * outermost functions wait in lists under workLock until a loop asks for them, since they must not
 * run beneath handlers that may still use the editor. The chain of InnerLoop objects tells where
 * such handlers are.
 */
#include "gui/window/YGUIThread.h"

#include "core/YException.h"
#include "core/threads/YThread.h"
#include "gui/window/YControl.h"
#include "gui/window/YWindows.h"
#include "io/module/Module.h"
#include "windows/user/Desktop.h"

#include <chrono>
#include <condition_variable>
#include <exception>
#include <list>
#include <mutex>

namespace {

// Where the sender of a call waits for the GUI thread.
class Reply {
public:
    // False when the sender has given up.
    bool Begin()
    {
        const std::lock_guard lock(mutex);
        if (state == State::Waiting) {
            state = State::Running;
        }
        return state == State::Running;
    }

    // Only the first answer counts.
    void Give(bool newAnswer, std::exception_ptr newFailure = nullptr)
    {
        const std::lock_guard lock(mutex);
        if (state != State::Done) {
            state = State::Done;
            answer = newAnswer;
            failure = std::move(newFailure);
            changed.notify_all();
        }
    }

    // Waits for an answer until the limit is over. With 100 ms, a call begun after 40 ms stays
    // Running, and Await goes on waiting however long it takes; one still Waiting at the end
    // becomes Done with the answer false, and Begin then refuses to run it.
    void WithdrawUnlessBegunWithin(std::chrono::milliseconds limit)
    {
        std::unique_lock lock(mutex);
        changed.wait_for(lock, limit, [this] { return state == State::Done; });
        if (state == State::Waiting) {
            state = State::Done;
        }
    }

    bool Await()
    {
        std::unique_lock lock(mutex);
        changed.wait(lock, [this] { return state == State::Done; });
        if (failure) {
            std::rethrow_exception(std::exchange(failure, nullptr));
        }
        return answer;
    }

private:
    enum class State { Waiting, Running, Done };

    std::mutex mutex;
    std::condition_variable changed;
    State state = State::Waiting;
    bool answer = false;
    std::exception_ptr failure;
};

// A function on its way to the GUI thread. When it is dropped there, its sender hears false.
class SentCall {
public:
    explicit SentCall(std::function<bool()> function)
        : function(std::move(function))
    {
    }
    SentCall(const SentCall&) = delete;
    SentCall& operator=(const SentCall&) = delete;
    // After a run this answer comes second and is ignored. It counts for a call that was dropped,
    // whose sender would otherwise wait for ever.
    ~SentCall() { reply->Give(false); }

    void Run()
    {
        if (reply->Begin()) {
            std::exception_ptr failure;
            bool answer = false;
            try {
                answer = function();
            } catch (...) {
                failure = std::current_exception();
            }
            reply->Give(answer, std::move(failure));
        }
    }

    const std::shared_ptr<Reply> reply = std::make_shared<Reply>();

private:
    std::function<bool()> function;
};

class Thread final : public YThread {
public:
    explicit Thread(const std::function<void()>& initializeGUI)
        : initializeGUI(initializeGUI)
    {
    }
    ~Thread() override { Stop(); }

    Reply started;

private:
    int32_t Run() override;
    void RunWithHolder();

    const std::function<void()>& initializeGUI; // until `started` is given
};

constinit thread_local bool isGUIThread = false;
std::unique_ptr<Thread> thread;
Reply* keySender = nullptr; // who waits for the key that is being handled

YGUIThread::InnerLoop* innermostLoop = nullptr;

struct Closing {
    Closing(const YEditorLink* editor, std::function<bool()> function)
        : editor(editor)
        , call(std::move(function))
    {
    }

    const YEditorLink* editor;
    SentCall call;
};

std::mutex workLock; // guards the next four
bool takesWork = false;
std::list<std::function<void()>> outermostFunctions;
std::list<Closing> closings;
std::vector<const YEditorLink*> closingEditors; // of those, and of the one that runs; null stands for all

void ForgetClosing(const YEditorLink* editor)
{
    const std::lock_guard lock(workLock);
    // Takes out one entry, so a second closing of the same editor goes on counting. The entry must
    // be there, since erasing at the end of a vector is undefined.
    closingEditors.erase(std::ranges::find(closingEditors, editor));
}

bool Concerns(const YEditorLink* closing, const YEditorLink* other)
{
    return !closing || !other || closing == other;
}

// A handler that has entered no loop has returned by the time anybody asks.
bool HasHandlerRunning(const YEditorLink* editor)
{
    const YGUIThread::InnerLoop* loop = innermostLoop;
    while (loop && !Concerns(editor, loop->editor)) {
        loop = loop->outer;
    }
    return loop != nullptr;
}

void WakeUp()
{
    Desktop::QueueCall([] {});
}

void SetTakesWork(bool takes)
{
    const std::lock_guard lock(workLock);
    takesWork = takes;
}

// Moves the first of a queue that may run now into a list of its own.
template <typename Work, typename MayRun> std::list<Work> TakeNext(std::list<Work>& queue, MayRun mayRun)
{
    // Splicing moves the node itself, which a Closing needs because its SentCall can be neither
    // copied nor moved. The work then runs from the caller's list with workLock free, so it may
    // queue more.
    const std::lock_guard lock(workLock);
    std::list<Work> next;
    if (const auto found = std::ranges::find_if(queue, mayRun); found != queue.end()) {
        next.splice(next.end(), queue, found);
    }
    return next;
}

bool RunNextClosing()
{
    auto closing =
        TakeNext(closings, [](const Closing& waiting) { return !HasHandlerRunning(waiting.editor); });
    if (!closing.empty()) {
        closing.front().call.Run();
    }
    return !closing.empty();
}

int32_t Thread::Run()
{
    isGUIThread = true;
    if (Desktop::Connect()) {
        RunGuarded("InitializeGUI", initializeGUI);
        if (YWindows::Find()) {
            RunWithHolder();
        }
        Desktop::Leave();
    }
    started.Give(false);
    return 0;
}

void Thread::RunWithHolder()
{
    YWindows& holder = YWindows::Get();
    SetTakesWork(true);
    WindowSystemLink = &holder;
    started.Give(true);

    holder.GetWindowSystem().RunMessageLoop();

    WindowSystemLink = nullptr;
    // From here on CallToClose runs closings on the caller's own thread. It reads this flag and
    // queues under one lock, so each closing that still got into the list is found by the last
    // round below.
    SetTakesWork(false);
    YGUIThread::RunOutermostWork();
    RunGuarded("YGUIThread::End", [] { GetModuleInstance().TakeGUIRoot(nullptr); });
}

} // namespace

bool YGUIThread::Start(const std::function<void()>& initializeGUI)
{
    {
        const std::lock_guard lock(WindowSystemStartLock);
        if (!IsRunning()) {
            thread = std::make_unique<Thread>(initializeGUI);
            thread->Start();
            if (!thread->started.Await()) {
                thread.reset();
                return false;
            }
            BeforeLastHoldGoes = End;

            // Made after all globals and after what the start has made, and so destroyed before them.
            static const struct AtUnloading {
                ~AtUnloading() { End(); }
            } atUnloading;
            return true;
        }
    }
    bool connected = false;
    Call([&] { connected = Desktop::Connect(); });
    return connected;
}

void YGUIThread::End()
{
    if (thread && !IsCurrent()) {
        BeforeLastHoldGoes = nullptr;
        {
            // Entered before Quit is posted: the null entry makes IsClosingPending true for all
            // windows, which tells modal runs to end so that the outermost loop can be left.
            const std::lock_guard lock(workLock);
            closingEditors.push_back(nullptr);
        }
        Post([] { YWindows::Get().GetWindowSystem().Quit(); });
        thread.reset();
        ForgetClosing(nullptr);
    }
}

bool YGUIThread::IsRunning()
{
    const std::lock_guard lock(workLock);
    return takesWork;
}

bool YGUIThread::IsCurrent() { return isGUIThread; }

// ---- Calls from other threads

bool YGUIThread::Post(std::function<void()> function)
{
    return IsRunning()
        && Desktop::QueueCall([function = std::move(function)] { RunGuarded("YGUIThread::Post", function); });
}

bool YGUIThread::Call(const std::function<void()>& function)
{
    const auto run = [&] {
        function();
        return true;
    };
    if (IsCurrent()) {
        return run();
    }
    auto call = std::make_shared<SentCall>(run);
    const std::shared_ptr<Reply> reply = call->reply;
    // The call is moved and only its reply is kept. If Post refuses it, or the queue drops it, the
    // last owner goes, ~SentCall answers false and Await returns; a copy held here would keep the
    // call alive and the wait would not end.
    Post([call = std::move(call)] { call->Run(); });
    return reply->Await();
}

bool YGUIThread::CallWithKey(std::function<bool()> handleKey)
{
    constexpr std::chrono::milliseconds kPatience{100};

    if (IsCurrent()) {
        return handleKey();
    }
    auto call = std::make_shared<SentCall>(std::move(handleKey));
    const std::shared_ptr<Reply> reply = call->reply;
    Post([call = std::move(call)] {
        // An InnerLoop that opens during the handling answers through this pointer and sets it to
        // null, so a further loop inside it does not answer again.
        keySender = call->reply.get();
        call->Run();
        keySender = nullptr;
    });
    reply->WithdrawUnlessBegunWithin(kPatience);
    return reply->Await();
}

void YGUIThread::CallToClose(const YEditorLink* editor, const std::function<void()>& closing)
{
    std::unique_lock lock(workLock);
    if (!takesWork || IsCurrent()) {
        lock.unlock();
        closing();
        return;
    }
    // The entry is taken out by a destructor, so also when closing throws, and before the reply is
    // given. The references to the caller's variables hold because the caller waits for that
    // reply.
    const auto close = [&] {
        const struct Ended {
            ~Ended() { ForgetClosing(editor); }
            const YEditorLink* editor;
        } ended{editor};
        closing();
        return true;
    };
    closingEditors.push_back(editor);
    // The reply is fetched under the lock: once that is free, the GUI thread may run the closing
    // and destroy its node.
    const std::shared_ptr<Reply> reply = closings.emplace_back(editor, close).call.reply;
    lock.unlock();
    WakeUp();
    reply->Await();
}

bool YGUIThread::IsClosingPending(const YControl& window)
{
    const YEditorLink* const editor = window.FindPluginEditor();
    const std::lock_guard lock(workLock);
    // A loop of another editor must end too while one that blocks a closing is on the stack: with
    // a dialog of B opened inside a loop of A, A cannot close until B's dialog has returned.
    return std::ranges::any_of(closingEditors,
        [&](const YEditorLink* closing) { return Concerns(closing, editor) || HasHandlerRunning(closing); });
}

void YGUIThread::PostToOutermostLoop(std::function<void()> function)
{
    std::unique_lock lock(workLock);
    if (takesWork || IsCurrent()) {
        outermostFunctions.push_back(std::move(function));
        lock.unlock();
        WakeUp();
    } else {
        lock.unlock();
        function(); // no loop, so no handler that could be on the stack
    }
}

// ---- For the loops

void YGUIThread::ExecuteEvents()
{
    // A handler that throws leaves done false, so another round takes up the events behind it.
    for (bool done = false; !done;) {
        RunGuarded("YEventProcessor::ExecuteEvents", [&] {
            GlobalEventProcessor.ExecuteEvents();
            done = true;
        });
    }
}

void YGUIThread::RunOutermostWork()
{
    for (;;) {
        ExecuteEvents();
        // One piece of work per round, with the posted events run before each. A closing is looked
        // for only when no function waits.
        if (const auto function = TakeNext(outermostFunctions, [](const auto&) { return true; });
            !function.empty()) {
            RunGuarded("YWindows::RunFromOutermostLoop", function.front());
        } else if (!RunNextClosing()) {
            return;
        }
    }
}

YGUIThread::InnerLoop::InnerLoop(const YControl* window)
    : editor(window ? window->FindPluginEditor() : nullptr)
    , outer(std::exchange(innermostLoop, this))
{
    if (keySender) { // it would wait for the whole loop
        std::exchange(keySender, nullptr)->Give(true);
    }
}

YGUIThread::InnerLoop::~InnerLoop() { innermostLoop = outer; }

void YGUIThread::InnerLoop::RunWork()
{
    do {
        ExecuteEvents();
    } while (RunNextClosing());
}
