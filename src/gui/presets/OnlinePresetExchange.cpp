/*
 * Runs one exchange of presets with a web service as a sequence of forms under a progress window.
 * The exchange object supplies the first form, takes in each reply that the window receives and
 * names the form that follows, and it holds the count of added presets at the end. The handler for
 * the button turns the outcome into a message.
 */
#include "gui/presets/OnlinePresetExchange.h"

#include "core/text/Translation.h"
#include "gui/dialogs/YWebProgressWindow.h"
#include "online/SupportRequests.h"
#include "online/WebService.h"
#include "online/YPresetExchange.h"

namespace {

constexpr double kStageCount = 5;
constexpr double kReceivingStage = 1;
constexpr double kSendingStage = 4;

class YExchangeWindow : public YWebProgressWindow {
public:
    YExchangeWindow(YPresetExchange& exchange, const YString& url, YControl* parent)
        : YWebProgressWindow(TranslateText("Searching for internet connection for online preset exchange"),
            url, parent, {.maximum = kStageCount, .initial = kReceivingStage})
        , exchange(exchange)
    {
    }

private:
    const YWebForm* HandleReply(const YWebReply& reply) override
    {
        // The reply goes in first, so that the choice of the next form can depend on it.
        exchange.HandleReply(reply);
        return exchange.GetNextForm();
    }

    void ShowNextStage() override
    {
        SetInfo(TranslateText("Performing online preset exchange"));
        SetProgress(kSendingStage);
    }

    YPresetExchange& exchange;
};

} // namespace

std::optional<int32_t> PerformOnlinePresetExchange(
    const YPresetManager& manager, const YString& url, YControl* parent)
{
    if (url.IsEmpty()) {
        ThrowExchangeServerError();
    }
    YPresetExchange exchange(manager);
    // The window is a temporary that is gone after this condition. The exchange is declared before
    // it and outlives it, which keeps the window's reference valid and lets the count be read
    // below.
    if (!YExchangeWindow(exchange, url, parent).Run(*exchange.GetNextForm())) {
        return std::nullopt;
    }
    return exchange.GetAddedCount();
}

void OnOnlinePresetExchangeNow(const YPresetManager& manager, YControl* parent)
{
    // The parent may be deleted while the exchange runs, so the messages ask this watch for their
    // owner and do not use the pointer again.
    const YControlWatch owner(parent);
    try {
        const auto added =
            PerformOnlinePresetExchange(manager, RequireWebServiceURL(kPresetExchangeScript), parent);
        // An empty optional compares as less than 0 and is false in the second test, so a
        // cancelled exchange shows no message. A result of 0 fails here but does hold a value, and
        // gets the other text.
        if (added > 0) {
            ShowInformationMessage(
                FormatText(TranslateText("{0} presets have been added."), *added), owner.Get());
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
