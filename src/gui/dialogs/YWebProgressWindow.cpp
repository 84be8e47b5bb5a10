/*
 * Runs an exchange of forms and replies inside a modal progress window. The request's callback
 * posts OnReply, whose handler passes the reply to HandleReply and sends the form it returns, or
 * ends the run on null. An engaged `request` means that an answer is still awaited.
 */
#include "gui/dialogs/YWebProgressWindow.h"

#include "gui/window/YWindows.h"
#include "windows/Windows.h"

namespace {

constexpr uint32_t kLongestMilliseconds = 60000;

class SingleRequestWindow : public YWebProgressWindow {
public:
    using YWebProgressWindow::YWebProgressWindow;

    std::optional<YWebReply> received;

private:
    const YWebForm* HandleReply(const YWebReply& reply) override
    {
        received.emplace(reply);
        return nullptr;
    }
};

} // namespace

YWebProgressWindow::YWebProgressWindow(
    const YMessage& info, const YString& url, YControl* ownerControl, const YProgressOptions& options)
    : YProgressWindow(info, ownerControl, options)
    , url(url)
{
    OnReply.AddHandler<&YWebProgressWindow::OnReplyHandler>(this);
}

bool YWebProgressWindow::Run(const YWebForm& firstForm)
{
    startTime = timeGetTime();
    Send(firstForm);
    ShowModal(GetOwner());
    // A request left after the modal run means that the user broke it off. The derived class then
    // gets an empty reply.
    const bool cancelled = request.has_value();
    if (cancelled) {
        FinishRequest({});
    } else if (failure) {
        throw *failure;
    }
    return !cancelled;
}

void YWebProgressWindow::OnTimer()
{
    YProgressWindow::OnTimer();
    // The minute counts from Run and covers all forms together.
    if (request && timeGetTime() - startTime >= kLongestMilliseconds) {
        FinishRequest({});
        EndModalOk();
    }
}

void YWebProgressWindow::Send(const YWebForm& form)
{
    request.emplace(url, form, [this] {
        OnReply.Post({});
        YWindows::Get().SetWorkPending();
    });
}

void YWebProgressWindow::FinishRequest(const YWebReply& reply)
{
    // Cleared before HandleReply, so that afterwards it tells whether another form was sent.
    request.reset();
    try {
        if (const YWebForm* const next = HandleReply(reply)) {
            Send(*next);
        }
    } catch (const YException& error) {
        // Kept until the modal run is over, when Run throws it to its caller.
        failure.emplace(error);
    }
}

void YWebProgressWindow::OnReplyHandler()
{
    // A posted notice may arrive after a time-out or a cancel, and is then dropped.
    if (!request || IsCancelled() || GetModalResult() != YModalValue::None) {
        return;
    }
    FinishRequest(request->TakeReply());
    if (request) {
        RunGuarded("YWebProgressWindow::OnReplyHandler", [&] { ShowNextStage(); }); // throws once cancelled
    } else {
        EndModalOk();
    }
}

std::optional<YWebReply> RunWebRequest(
    const YMessage& info, const YString& url, const YWebForm& form, YControl* owner)
{
    SingleRequestWindow window(info, url, owner, {.maximum = 2, .initial = 1});
    // A cancelled run also leaves an empty reply in `received`, so the result of Run decides.
    // After a time-out the caller gets that empty reply.
    return window.Run(form) ? std::move(window.received) : std::nullopt;
}
