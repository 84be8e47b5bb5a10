/*
 * Shows the progress of work that runs on the same thread as the window. A report first checks for
 * cancellation, then stores its value or text; the bars and statistics are worked out from the
 * stored values, and at intervals the window is painted and waiting messages are handled. Through
 * those messages a click on Cancel arrives, which only sets a flag, and the next report throws to
 * unwind the work. A timer refreshes the statistics between reports.
 */
#include "gui/dialogs/YProgressWindow.h"

#include "core/YDateTime.h"
#include "core/text/Translation.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YPanelGradient.h"
#include "gui/widgets/YProgressBar.h"
#include "gui/window/YWindows.h"
#include "windows/Windows.h"

#include <cmath>

namespace {

constexpr int32_t kMargin = 8;
// UpdateBars paints and pumps about ten times a second at most, so a loop that reports very often
// does not spend its time on the window.
constexpr uint32_t kPumpMilliseconds = 100;
// Below this share no estimate is made, as dividing by almost nothing would give absurd or
// overflowing durations.
constexpr double kLeastFractionToEstimate = 1e-8;

int64_t GetWallClockSeconds() { return YDateTime::NowLocal().ToSeconds(); }

} // namespace

YProgressWindow::YProgressWindow(
    const YMessage& info, YControl* ownerControl, const YProgressOptions& options)
    : YControl(nullptr)
    , startTime(GetWallClockSeconds())
{
    MakeTopLevelWindow(ownerControl,
        options.caption.IsEmpty() ? TranslateText("Wait please...") : options.caption, YWindowKind::Normal);
    captionType = YCaptionType::None;
    captionFlags = {.minimize = true};
    autoSaveState = closeOnEscape = closeOnFocusLoss = movableByCaption = sizeAdapted = false;
    styleBorderMetrics = true;

    AddHeader();
    AddLayout<YLayoutOccupyBorder>(kMargin);
    AddCancelButton(options.cancel);
    AddStatistics();
    AddRows(info.content, options);
    // This and ShowProgress need the pointers that AddStatistics and AddRows set, so they come
    // after them.
    SetBarCount(options.rowCount);
    ShowProgress();
}

void YProgressWindow::AddHeader()
{
    YContentRef title = YContentData::CreateWithText(caption);
    title.MakeWritable().SetBorder(kMargin + kMargin / 2, kMargin);
    YPanelGradient& header = AddLayout<YLayoutTop>().Add<YPanelGradient>("gradient", title);
    header.bottom = header.top; // flat, like all surfaces
    header.SetFont(YStdFont::Large3);
}

void YProgressWindow::AddCancelButton(YCancelButton cancel)
{
    YButton& button = AddLayout<YLayoutBottom>().Add<YButton>("cancel", YStdButton::Cancel);
    // The button has no modal value of its own, since OnCancelClick first asks the user. Without
    // cancelling it is still made, but hidden.
    button.modalValue = YModalValue::None;
    button.OnClick.AddHandler<&YProgressWindow::OnCancelClick>(this);
    button.SetVisible(cancel == YCancelButton::With);
}

void YProgressWindow::AddStatistics()
{
    YControl& area = AddLayout<YLayoutBottom>().Add<YContainer>("StatisticsContainer");
    area.AddLayout<YLayoutLeft>().Add<YStatic>(
        "image", YContentData::CreateWithStdBitmap(YStdBitmap::Notice));
    statistics = &area.AddLayout<YLayoutHorizontal>().Add<YStatic>("Statistics", YString(), YWidth::Growing);
    statistics->minClientSize = {320, 60};
}

void YProgressWindow::AddRows(const YContentRef& info, const YProgressOptions& options)
{
    YLayout& column = AddLayout<YLayoutVertical>();
    // All kMostRows rows are made at once, so SetBarCount can change their number later by showing
    // and hiding alone.
    for (Row& row : rows) {
        const bool isFirst = &row == &rows.front();
        row.info =
            &column.Add<YStatic>("info", isFirst ? info : YContentData::CreateWithText({}), YWidth::Growing);
        row.info->minClientSize.y = 24;

        row.bar = &column.Add<YProgressBar>("progress");
        row.bar->minimum = options.minimum;
        row.bar->maximum = options.maximum;
        row.bar->layoutBorder.y = 3;
        row.value = isFirst ? options.initial : options.minimum;
    }
}

void YProgressWindow::SetBarCount(int32_t count)
{
    const YWindowLock lock(*this);
    // A count of 0 gives one row and 9 gives four. Hidden rows keep their values, but ShowProgress
    // passes over them.
    rowCount = std::clamp(count, 1, kMostRows);
    for (int32_t i = 0; i < kMostRows; ++i) {
        rows[i].info->SetVisible(i < rowCount);
        rows[i].bar->SetVisible(i < rowCount);
    }
    MeasureAnew();
}

// ---- What the work reports

void YProgressWindow::SetProgress(double value, int32_t row)
{
    CheckCancelled();
    Row& changed = GetRow(row);
    const double minimum = changed.bar->minimum;
    // With the arguments in this order, a value that is not a number ends as the minimum.
    value = std::max(minimum, std::min(value, changed.bar->maximum));
    // Stands before the check for an unchanged value, so setting the minimum again restarts the
    // clock again.
    if (value == minimum) {
        startTime = GetWallClockSeconds();
    }
    // An unchanged value neither paints nor handles messages, which is why work that only waits
    // has to call UpdateBars.
    if (std::exchange(changed.value, value) == value) {
        return;
    }
    for (int32_t i = row + 1; i < rowCount; ++i) {
        rows[i].value = minimum;
    }
    UpdateBars();
}

// Adds to the stored value and not to what the bar shows, which may include a fraction from the
// row below.
void YProgressWindow::AddProgress(double delta, int32_t row) { SetProgress(GetRow(row).value + delta, row); }

void YProgressWindow::SetInfo(const YMessage& info, int32_t row)
{
    CheckCancelled();
    GetRow(row).info->SetContent(info.content);
    PaintAndPump();
}

void YProgressWindow::UpdateBars()
{
    CheckCancelled();
    ShowProgress();
    // The first call pumps at once because no time is stored yet. The unsigned difference stays
    // right when the counter wraps: from 4294967200 to 20 it gives 116.
    if (const uint32_t now = timeGetTime(); !lastPumpTime || now - *lastPumpTime >= kPumpMilliseconds) {
        // Set before pumping, so a report made by a handler within that time does not pump again.
        lastPumpTime = now;
        PaintAndPump();
    }
}

bool YProgressWindow::IsCancelled()
{
    // Once true it stays true, even if the runs are no longer ending.
    cancelled = cancelled || YWindows::AreRunsEnding(*this);
    return cancelled;
}

void YProgressWindow::CheckCancelled()
{
    if (IsCancelled()) {
        throw TranslatedError(YErrorKind::General, "Processing has been cancelled.");
    }
}

void YProgressWindow::UpdateWindowRect()
{
    YControl::UpdateWindowRect();
    resizableX = resizableY = false; // measuring has set them by what the window holds
    if (!timerRunning) {
        SetTimer(1000);
    }
    ShowProgress();
}

YProgressWindow::Row& YProgressWindow::GetRow(int32_t row)
{
    // Hidden rows are valid too; only an index outside the array throws.
    if (row < 0 || row >= kMostRows) {
        ThrowIndexOutOfRange();
    }
    return rows[row];
}

void YProgressWindow::ShowProgress()
{
    // Goes from the lowest row up, since a full bar counts as one unit of the row above. With two
    // rows from 0 to 100 at 3 and 50, the lower bar passes on 0.5 and the upper one shows 3.5.
    double carried = 0;
    for (int32_t i = rowCount; i-- > 0;) {
        rows[i].bar->SetValue(rows[i].value + carried);
        carried = rows[i].bar->GetNormalizedValue();
    }
    UpdateStatistics();
}

void YProgressWindow::UpdateStatistics()
{
    // The carried fraction can push the first bar past its maximum, hence the limit.
    const double done = std::min(rows.front().bar->GetNormalizedValue(), 1.0);
    const int64_t elapsed = std::max<int64_t>(0, GetWallClockSeconds() - startTime); // clocks are set back
    YString estimated, remaining;
    if (done > kLeastFractionToEstimate) {
        // After 30 seconds with a quarter done, the total is 120 and 90 remain.
        const auto total = static_cast<int64_t>(static_cast<double>(elapsed) / done);
        estimated = FormatDuration(total);
        remaining = FormatDuration(total - elapsed);
    }
    const YString text = FormatText(TranslateText("Elapsed: {0}\nEstimated: {1}\nRemaining: {2}"),
        FormatDuration(elapsed), estimated, remaining);
    // Reports come far more often than the seconds change, so equal text is not set again.
    if (text != statistics->GetContent()->GetText()) {
        statistics->SetContent(YContentData::CreateWithText(text, YContentData::kTextCentered));
    }
}

void YProgressWindow::PaintAndPump()
{
    UpdateWindow();
    YWindows::Get().GetWindowSystem().ProcessPendingMessages(this);
}

void YProgressWindow::OnCancelClick()
{
    // The question handles messages while it is open, and the window may be deleted meanwhile. So
    // `self` is tested after the answer and before any member is touched.
    const YControlWatch self(this);
    if (AskYesNoQuestion(
            TranslateText("Are you sure you want to cancel the operation?"), this, YDefaultAnswer::No)
        && self) {
        cancelled = true;
        OnCancelled();
    }
}
