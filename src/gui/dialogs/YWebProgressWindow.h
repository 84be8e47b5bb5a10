#pragma once

#include "gui/dialogs/YProgressWindow.h"
#include "online/YWebRequest.h"

// Carries forms to one address, one after the other, during its modal run. It waits for a minute at most.
class YWebProgressWindow : public YProgressWindow {
public:
    YWebProgressWindow(
        const YMessage& info, const YString& url, YControl* ownerControl, const YProgressOptions& options);

    // False when it was cancelled. Else it throws what HandleReply has thrown.
    bool Run(const YWebForm& firstForm);

    void OnTimer() override;

protected:
    // Gives the next form, or null. When the wait is given up, the reply is an empty one.
    virtual const YWebForm* HandleReply(const YWebReply& reply) = 0;
    virtual void ShowNextStage() { } // while each further form is on its way

private:
    void OnCancelled() override { EndModal(YModalValue::Cancel); }
    void Send(const YWebForm& form);
    void FinishRequest(const YWebReply& reply);
    void OnReplyHandler();

    const YString url;
    uint32_t startTime = 0; // milliseconds
    std::optional<YException> failure;
    YEvent<YOnNotifyParams> OnReply;
    std::optional<YWebRequest> request; // goes before the event that it posts
};

// A single form under such a window. None when it was cancelled.
std::optional<YWebReply> RunWebRequest(
    const YMessage& info, const YString& url, const YWebForm& form, YControl* owner);
