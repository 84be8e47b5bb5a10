/*
 * Runs LevelBanks behind a progress window that also serves as its callback object. The work
 * reports each step through OnStep and pauses through Wait, which handles pending messages so that
 * the program keeps responding. Cancelling leaves Wait as an exception, which breaks off the
 * levelling.
 */
#include "editor/multiparameters/AutoGain.h"

#include "adapter/YEffectAdapter.h"
#include "adapter/multiparameters/MultiParameterBanks.h"
#include "core/text/Translation.h"
#include "gui/dialogs/YProgressWindow.h"
#include "gui/window/YWindows.h"
#include "windows/Windows.h"

namespace {

class YLevelingWindow : public YProgressWindow, public YBankLeveling {
public:
    // The maximum is the number of steps for all banks together, to match the 1 that each OnStep
    // adds.
    YLevelingWindow(YMultiParameter& multiParameter, YControl& ownerControl, std::function<bool()> isObsolete)
        : YProgressWindow(TranslateText("Computing optimal output gain using AGC"), &ownerControl,
            {.maximum = static_cast<double>(kStepsPerBank * multiParameter.bankCount)})
        , adapter(*multiParameter.owner)
        , isObsolete(std::move(isObsolete))
    {
    }

    void OnStep() override
    {
        adapter.RefreshMultiParameterControls(); // the knob goes from bank to bank
        AddProgress(1);
    }

    // It checks last: a bank is written right after its last wait.
    void Wait(int32_t milliseconds) override
    {
        constexpr uint32_t kNapMilliseconds = 5;

        // The unsigned difference stays right when the clock wraps: from 0xFFFFFFFE to 3 is 5.
        // Even a wait of 0 naps and checks once.
        const uint32_t start = timeGetTime();
        do {
            Sleep(kNapMilliseconds);
            YWindows::Get().GetWindowSystem().ProcessPendingMessages(this);
            CheckCancelled();
            // Asked after the messages, since handling them may be what made the work obsolete.
            if (isObsolete()) {
                throw TranslatedError(YErrorKind::General, "Processing has been cancelled.");
            }
        } while (timeGetTime() - start < static_cast<uint32_t>(milliseconds));
    }

private:
    YEffectAdapter& adapter;
    const std::function<bool()> isObsolete;
};

} // namespace

void RunAutoGain(YMultiParameter& multiParameter, YControl& owner, std::function<bool()> isObsolete)
{
    const YCursorOverride busy(YStdCursor::Wait);
    YLevelingWindow progress(multiParameter, owner, std::move(isObsolete));
    progress.Show(&owner);
    RunGuarded("RunAutoGain", [&] { LevelBanks(multiParameter, progress); });
    progress.Close();
}
