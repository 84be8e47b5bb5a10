#include "gui/presets/OnlinePresetExchange.h"

#include "core/text/Translation.h"
#include "gui/dialogs/YProgressWindow.h"
#include "gui/window/YWindows.h"
#include "online/WebService.h"
#include "online/YPresetExchange.h"
#include "windows/Windows.h"

namespace {

constexpr uint32_t kLongestMilliseconds = 60000;
constexpr double kStageCount = 5;
constexpr double kReceivingStage = 1;
constexpr double kSendingStage = 4;

// Carries the forms of an exchange to the service, one after the other, during its modal run.
class YExchangeWindow : public YProgressWindow {
public:
    YExchangeWindow(YPresetExchange& exchange, const YString& url, YControl* parent)
        : YProgressWindow(TranslateText("Searching for internet connection for online preset exchange"),
            parent, {.maximum = kStageCount, .initial = kReceivingStage})
        , exchange(exchange)
        , url(url)
    {
        OnReply.AddHandler<&YExchangeWindow::OnReplyHandler>(this);
    }

    // False when cancelled.
    bool Run()
    {
        PostNextForm();
        ShowModal(owner);
        const bool cancelled = request.has_value();
        if (cancelled) {
            FinishRequest({});
        } else if (failure) {
            throw *failure;
        }
        return !cancelled;
    }

    void OnTimer() override
    {
        YProgressWindow::OnTimer();
        if (request && timeGetTime() - startTime >= kLongestMilliseconds) {
            FinishRequest({});
            EndModalOk();
        }
    }

private:
    void OnCancelled() override { EndModal(YModalValue::Cancel); }

    void PostNextForm()
    {
        request.emplace(url, *exchange.GetNextForm(), [this] {
            OnReply.Post({});
            YWindows::Get().SetWorkPending();
        });
    }

    void FinishRequest(const YWebReply& reply)
    {
        request.reset();
        try {
            exchange.HandleReply(reply);
            if (exchange.GetNextForm()) {
                PostNextForm();
            }
        } catch (const YException& error) {
            failure.emplace(error);
        }
    }

    void OnReplyHandler()
    {
        if (!request || IsCancelled() || modalResult != YModalValue::None) {
            return;
        }
        FinishRequest(request->TakeReply());
        if (!request) {
            EndModalOk();
            return;
        }
        RunGuarded("YExchangeWindow::OnReplyHandler", [&] { // they throw once the user cancels
            SetInfo(TranslateText("Performing online preset exchange"));
            SetProgress(kSendingStage);
        });
    }

    YPresetExchange& exchange;
    const YString url;
    const uint32_t startTime = timeGetTime();
    std::optional<YException> failure;
    YEvent<YOnNotifyParams> OnReply;
    std::optional<YWebRequest> request; // goes before the event that it posts
};

} // namespace

std::optional<int32_t> PerformOnlinePresetExchange(
    const YPresetManager& manager, const YString& url, YControl* parent)
{
    if (url.IsEmpty()) {
        ThrowExchangeServerError();
    }
    YPresetExchange exchange(manager);
    if (!YExchangeWindow(exchange, url, parent).Run()) {
        return std::nullopt;
    }
    return exchange.GetAddedCount();
}

void OnOnlinePresetExchangeNow(const YPresetManager& manager, YControl* parent)
{
    const YControlWatch owner(parent);
    try {
        const auto added =
            PerformOnlinePresetExchange(manager, GetWebServiceURL(kPresetExchangeScript), parent);
        if (added > 0) {
            ShowInformationMessage(
                FormatText(TranslateText("{0} presets have been added."), *added), nullptr);
        } else if (added) {
            ShowInformationMessage(
                TranslateText("There are no new presets available. Note that presets are managed by our "
                              "administrators and this is done usually once a week."),
                owner.Get());
        }
    } catch (const YException& error) {
        ShowErrorMessage(error.GetMessage(), owner.Get());
    }
}
