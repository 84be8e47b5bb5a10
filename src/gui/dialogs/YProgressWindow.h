#pragma once

#include "gui/dialogs/ButtonRows.h"
#include "gui/dialogs/Messages.h"

#include <array>

class YProgressBar;
class YStatic;

struct YProgressOptions {
    double minimum = 0; // of every bar
    double maximum = 100;
    double initial = 0; // of the first
    YCancelButton cancel = YCancelButton::With;
    int32_t rowCount = 1;
    YString caption = {};
};

// What long work on the GUI thread shows meanwhile. The first row is the whole task, and each further one a
// step inside the row above.
//
//     YProgressWindow progress(info, this, {.maximum = count});
//     progress.Show(this);
//     for (...) {
//         progress.AddProgress(1); // throws once the work is cancelled
//     }
//
// The calls that report also paint and handle messages, so their caller holds no lock. Work that only waits
// calls UpdateBars at least every 100 ms.
class YProgressWindow : public YControl {
public:
    static constexpr int32_t kMostRows = 4;

    YProgressWindow(const YMessage& info, YControl* ownerControl, const YProgressOptions& options = {});

    void SetBarCount(int32_t count);

    // Each begins with CheckCancelled.
    void SetProgress(
        double value, int32_t row = 0); // the rows below start anew; the minimum restarts the clock
    void AddProgress(double delta, int32_t row = 0);
    void SetInfo(const YMessage& info, int32_t row = 0);
    void UpdateBars();

    bool IsCancelled(); // by the user, or since an editor waits to be closed
    void CheckCancelled();

    void UpdateWindowRect() override;
    void OnTimer() override { UpdateStatistics(); }
    bool QueryClose() override { return false; } // the work would go on unseen

protected:
    virtual void OnCancelled() { } // by the user

private:
    struct Row {
        YStatic* info = nullptr;
        YProgressBar* bar = nullptr;
        double value = 0; // without the fraction that the row below adds
    };

    void AddHeader();
    void AddCancelButton(YCancelButton cancel);
    void AddStatistics();
    void AddRows(const YContentRef& info, const YProgressOptions& options);

    Row& GetRow(int32_t row);
    void ShowProgress();
    void UpdateStatistics();
    void PaintAndPump();
    void OnCancelClick();

    std::array<Row, kMostRows> rows;
    int32_t rowCount = 1;
    YStatic* statistics = nullptr;
    int64_t startTime; // seconds
    std::optional<uint32_t> lastPumpTime; // milliseconds
    bool cancelled = false;
};
