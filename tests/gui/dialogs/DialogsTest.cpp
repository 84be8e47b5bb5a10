/*
 * Tests message boxes, button rows, text and value entry and the progress window from the user's
 * side. A call that blocks until its dialog closes is started with desktop.Begin, which hands back
 * an answer while the dialog is open; the test then clicks or types through `desktop` and reads
 * the answer at the end. The fixture supplies an owner window, to which Add brings controls, and
 * two values to bind them to. LongWork builds on it for work that keeps running while the test
 * acts.
 */
#include "gui/dialogs/YEditTextDialog.h"
#include "gui/dialogs/YProgressWindow.h"
#include "gui/dialogs/YViewerWindow.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YKnob.h"
#include "gui/widgets/YProgressBar.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YTracker.h"
#include "gui/widgets/YValueButton.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindows.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"
#include "values/YValueNumber.h"
#include "windows/kernel/Machine.h"

namespace {

using Action = std::function<void()>;

class Dialogs : public testing::Test {
protected:
    // Some tests stop Machine's clock, which is not part of the fixture, so it is released here
    // lest the next test inherit a standing time.
    ~Dialogs() noexcept override { Machine::StopClock(nullptr); }

    template <typename Control, typename... Arguments>
    Control& Add(const YString& name, Arguments... arguments)
    {
        // The lambda may capture by reference because Run hands back its result before Add
        // returns. The owner is already on show when a control arrives, hence the call of
        // OnStyleChanged after adding it.
        return desktop.Run([&]() -> Control& {
            Control& control = owner.layouts[0]->Add<Control>(name, arguments...);
            owner.OnStyleChanged();
            return control;
        });
    }

    bool IsOnlyTheOwnerShown() { return desktop.GetShownWindows() == std::vector<YControl*>{&owner}; }
    YString GetText(const YString& name)
    {
        return desktop.Find<YControlContent>(name).GetContent()->GetText();
    }

    // The values stand before `desktop`, so they are destroyed after it and outlive the controls
    // that hold their addresses.
    YValueNumber<double> value{20.0, 0, 100}, maximum{80.0, 0, 100};
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    YWindow& owner = desktop.Show([](YWindow& window) {
        window.AddLayout<YLayoutVertical>();
        window.minClientSize = {300, 100};
    });
};

// ---- Messages

TEST_F(Dialogs, AQuestionIsAnsweredWithYesOnlyByItsButtonOrAsItsDefault)
{
    const auto enter = [&] { desktop.PressKey(YKeyCode::Enter); };
    // Yes takes either its button or Enter while it is the default. Tab moves the focus off the
    // default, so Enter then answers No, and closing the window or the whole thread means No even
    // where Yes is the default.
    const struct {
        YDefaultAnswer standard;
        Action act;
        bool isYes;
    } cases[] = {
        {YDefaultAnswer::No, [&] { desktop.Click("Yes"); }, true},
        {YDefaultAnswer::Yes, [&] { desktop.Click("No"); }, false},
        {YDefaultAnswer::Yes, enter, true},
        {YDefaultAnswer::No, enter, false},
        {YDefaultAnswer::Yes, [&] { desktop.PressKey(YKeyCode::Tab), enter(); }, false},
        {YDefaultAnswer::Yes, [&] { desktop.RequestClose(desktop.GetTopWindow()); }, false},
        {YDefaultAnswer::Yes, [&] { YGUIThread::CallToClose(nullptr, [] {}), desktop.Settle(); }, false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        const auto answer =
            desktop.Begin([&] { return AskYesNoQuestion(YString("Sure?"), &owner, each.standard); });
        EXPECT_EQ(desktop.GetTopWindow().caption, "Question");
        each.act();
        EXPECT_EQ(answer.Get(), each.isYes);
    }
}

TEST_F(Dialogs, AQuestionOutlastsEscapeAndOtherProgramsAndTellsOfNeverAgainWithAnyAnswer)
{
    const auto answer =
        desktop.Begin([&] { return AskYesNoQuestionWithNeverAgain(YString("Sure?"), &owner); });
    desktop.PressKey(YKeyCode::Escape);
    desktop.Click("NeverAgain");
    desktop.FocusOtherProgram();
    ASSERT_FALSE(answer.IsGiven());
    // The box ticked above must count although the question is closed without a button: the answer
    // is No, yet neverAgain is set.
    desktop.RequestClose(desktop.GetTopWindow());
    EXPECT_FALSE(answer.Get().yes);
    EXPECT_TRUE(answer.Get().neverAgain);
}

TEST_F(Dialogs, ALongMessageWrapsAsItIsAndSuspendsTheWaitCursor)
{
    YString text;
    for (int32_t i = 0; i < 60; ++i) {
        // The pieces look like markup and a placeholder, and must appear literally. Sixty of them
        // make 900 characters, which fit a window narrower than 800 only when wrapped.
        text.Append("<b>R&B</b> {0} ");
    }
    const YContentRef message = YContentData::CreateWithText(text);
    // The override lives until the lambda returns. While the message is open the test expects no
    // override, and the value returned after it has closed shows that the wait cursor came back.
    const auto cursorAfter = desktop.Begin([&] {
        const YCursorOverride waiting(YStdCursor::Wait);
        ShowErrorMessage(message, &owner);
        return YWindows::Get().cursorOverride;
    });
    EXPECT_EQ(GetText("Info"), text);
    EXPECT_GT(desktop.Find("Info").size.y, 80);
    EXPECT_LT(desktop.GetTopWindow().size.x, 800);
    EXPECT_FALSE(message->IsMultiLine()) << "the caller's content stays";
    EXPECT_FALSE(YWindows::Get().cursorOverride);

    desktop.PressKey(YKeyCode::Escape);
    EXPECT_EQ(cursorAfter.Get(), YStdCursor::Wait);
}

TEST_F(Dialogs, AnEndlessWordLeavesTheButtonsOnTheScreen)
{
    // 600 letters without a space offer no place to wrap, so the width has to be limited in
    // another way for the buttons to stay in reach.
    const std::string path(600, 'x');
    const auto answer = desktop.Begin([&] { return AskYesNoQuestion(YString(path.c_str()), &owner); });
    EXPECT_LT(desktop.GetTopWindow().size.x, 1000);
    desktop.Click("No");
    EXPECT_FALSE(answer.Get());
}

TEST_F(Dialogs, AnEditTellsWhyNothingWasPasted)
{
    YEdit& edit = Add<YEdit>("edit", "kept");
    desktop.Click(edit);
    desktop.PressKey(KeyCodeOf('V'), YKey::Ctrl);
    EXPECT_EQ(desktop.GetTopWindow().caption, "Error");

    // The edit goes while its error message is still open; the message must not need it in order
    // to close.
    desktop.Run([&] { delete &edit; });
    desktop.Click("Close");
    EXPECT_TRUE(IsOnlyTheOwnerShown());
}

// ---- Rows of buttons and the viewer

TEST_F(Dialogs, EnterClicksTheDefaultButtonOfEachRow)
{
    // The case without a result has to be the last: Enter leaves its window open, and the click on
    // buttoncancel after the loop is what closes it.
    const struct {
        void (*addRow)(YControl&);
        std::optional<YModalValue> result;
    } cases[] = {
        {[](YControl& window) { CreateOkCancelButtonRow(window); }, YModalValue::OK},
        {[](YControl& window) { CreateCloseButtonRow(window); }, YModalValue::Cancel},
        {[](YControl& window) { CreateOkCancelIconButtonRow(window); }, YModalValue::OK},
        {[](YControl& window) { CreateOkCancelIconButtonRow(window, YEnterKey::DoesNothing); }, std::nullopt},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        const auto result = desktop.Begin([&] {
            YWindow window;
            // The focus lies in an edit, so Enter has to find its way from there to the default
            // button.
            window.AddLayout<YLayoutBottom>().Add<YEdit>("field").SetFocus();
            each.addRow(window);
            return window.ShowModal(&owner);
        });
        if (!each.result) {
            EXPECT_GT(desktop.Locate("buttonok").y, desktop.Locate("field").y) << "it takes the very bottom";
        }
        desktop.PressKey(YKeyCode::Enter);
        EXPECT_EQ(result.IsGiven() ? std::optional(result.Get()) : std::nullopt, each.result);
    }
    desktop.Click("buttoncancel");
    EXPECT_TRUE(IsOnlyTheOwnerShown());
}

TEST_F(Dialogs, TheViewerShowsItsTextAboveOk)
{
    const auto result = desktop.Begin([&] {
        // The temporary viewer lives until the end of the full expression, so it outlasts
        // ShowModal.
        return YViewerWindow(&owner, "help", YContentData::CreateWithText("Read me")).ShowModal(&owner);
    });
    EXPECT_EQ(desktop.GetTopWindow().caption, "Information");
    EXPECT_LT(desktop.Locate("Read me").y, desktop.Locate("Ok").y);
    desktop.Click("Ok");
    EXPECT_EQ(result.Get(), YModalValue::OK);
}

// ---- Entering texts and values

TEST_F(Dialogs, AnEnteredTextComesBackOnlyWhenItIsConfirmed)
{
    // The dialog starts with 999, which the typing replaces. The filter drops the x of "1x2",
    // leaving 12, and the button "7" adds its digit at the caret, giving 127.
    const struct {
        Action end;
        std::optional<YString> text;
    } cases[] = {
        {[&] { desktop.PressKey(YKeyCode::Enter); }, "12"},
        {[&] { desktop.Click("7"), desktop.Click("Ok"); }, "127"},
        {[&] { desktop.Click("Cancel"); }, std::nullopt},
        {[&] { desktop.PressKey(YKeyCode::Escape); }, std::nullopt},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        const auto text = desktop.Begin([&] {
            return RunEditTextDialog(
                YString(), "999", &owner, {.filter = &YCharFilter::IntegerFilter, .password = true});
        });
        EXPECT_FALSE(desktop.IsShown("Info"));
        desktop.Type("1x2");
        EXPECT_EQ(desktop.Find<YEdit>("Editor").GetDisplayText(), YString(u"\u25CF\u25CF"));
        desktop.FocusOtherProgram();
        desktop.Click("Editor");
        // End puts the caret behind the text after the click in the editor, so that the 7 lands
        // last.
        desktop.PressKey(YKeyCode::End);
        each.end();
        EXPECT_EQ(text.Get(), each.text);
    }
}

TEST_F(Dialogs, TheEntryOfOneLineRemembersItsWidthAndThatOfANumberHasItsOwn)
{
    // Opens a dialog, widens it on demand and closes it with Enter. The size is copied before
    // Enter, since `dialog` refers to a window that closes then.
    const auto measure = [&](const YCharFilter::Interface& filter, int32_t stretch = 0) {
        const auto text =
            desktop.Begin([&] { return RunEditTextDialog(YString(), "1", &owner, {.filter = &filter}); });
        const YControl& dialog = desktop.GetTopWindow();
        if (stretch > 0) {
            desktop.DragBy({dialog, YPoint{dialog.size.x - 2, dialog.size.y - 2}}, {stretch, stretch});
        }
        const YSize size = dialog.size;
        desktop.PressKey(YKeyCode::Enter);
        return size;
    };
    // The two are measured from left to right and before any stretching, so they show the sizes
    // that the dialogs have by themselves.
    const YSize number = measure(YCharFilter::IntegerFilter), name = measure(YCharFilter::AllFilter);
    EXPECT_GT(name.x, number.x);
    // The corner is dragged by 50 both ways, but only the width may grow. The next entry of text
    // opens as wide, while that of a number keeps its size.
    const YSize wide = measure(YCharFilter::AllFilter, 50);
    EXPECT_GT(wide.x, name.x);
    EXPECT_EQ(wide.y, name.y);
    EXPECT_EQ(measure(YCharFilter::AllFilter), wide);
    EXPECT_EQ(measure(YCharFilter::IntegerFilter), number);
}

TEST_F(Dialogs, TheDialogOfSeveralLinesTellsItsHandlerOfAcceptedTexts)
{
    struct Listener : YEventTarget {
        void OnText(YOnStringParams& accepted) { texts.push_back(accepted.text); }
        std::vector<YString> texts;
    } listener;
    for (const char* button : {"Cancel", "Ok"}) {
        // Here the dialog is returned while still open and handed to `desktop`; its text comes
        // through the handler instead of an answer. Enter starts a new line in it, so a button has
        // to end it.
        desktop.Adopt([&] {
            return ShowEditTextDialog(
                YString("Notes"), "one", YHandler<YOnStringParams>::To<&Listener::OnText>(&listener), &owner);
        });
        desktop.PressKey(YKeyCode::End);
        desktop.PressKey(YKeyCode::Enter);
        desktop.Type("two");
        desktop.Click(button);
    }
    // One text after two rounds shows that Cancel told the handler nothing.
    EXPECT_EQ(listener.texts, std::vector<YString>{"one\ntwo"});
}

TEST_F(Dialogs, ClicksOnValueControlsLetOneTypeTheValue)
{
    auto& tracker = Add<YTracker>("tracker", &value, &maximum);
    auto& knob = Add<YKnob>("knob", &value);
    auto& button = Add<YValueButton>("button", &value);
    // `typed` is the value whose dialog must open, or null when none may. The tracker has a
    // maximum, so a right click with Shift reaches that, whereas the same click on the knob opens
    // nothing. The last case switches typing off for the tracker and does not restore it, so cases
    // that need it must come before.
    const struct {
        Action click;
        YValueNumber<double>* typed;
    } cases[] = {
        {[&] {
             desktop.Click({tracker, YPoint{20, 10}}, YKey::Shift);
         },
            &value},
        {[&] {
             desktop.Click({tracker, YPoint{tracker.size.x - 10, 10}});
         },
            &value},
        {[&] { desktop.RightClick(tracker, YKey::Shift); }, &maximum},
        {[&] {
             desktop.Click({knob, YPoint{90, 20}});
         },
            &value},
        {[&] { desktop.DoubleClick(button); }, &value},
        {[&] {
             desktop.DragBy({tracker, YPoint{20, 10}}, {tracker.size.x - 30, 0});
         },
            nullptr},
        {[&] { desktop.RightClick(knob, YKey::Shift); }, nullptr},
        {[&] { tracker.typingEnabled = false, desktop.Click(tracker, YKey::Shift); }, nullptr},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        // Earlier rounds have typed into the values or dragged the tracker, so both start afresh.
        value.Set(20);
        maximum.Set(80);
        each.click();
        if (each.typed) {
            EXPECT_EQ(desktop.Find<YEdit>("Editor").GetText(), each.typed->GetText());
            desktop.Type("42.5");
            desktop.FocusOtherProgram();
            desktop.Click("Ok");
            EXPECT_EQ(each.typed->Get(), 42.5);
        }
        EXPECT_TRUE(IsOnlyTheOwnerShown());
    }
}

TEST_F(Dialogs, AValueThatMovesUnderItsDialogIsNotSetBackAndItsControlMayGo)
{
    auto& tracker = Add<YTracker>("tracker", &value);
    desktop.Click(tracker, YKey::Shift);
    // The dialog was opened at 20. Enter without any typing must leave the 33 alone rather than
    // write the old text back.
    value.Set(33);
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(value.Get(), 33);

    desktop.Click(tracker, YKey::Shift);
    // With the tracker its open dialog has to vanish too, as nothing else closes it before the
    // check.
    desktop.Run([&] { delete &tracker; });
    EXPECT_TRUE(IsOnlyTheOwnerShown());
}

// ---- Progress

TEST_F(Dialogs, ProgressCarriesFractionsUpAndEstimatesTheTime)
{
    const auto setClock = [](uint16_t minute) {
        // SYSTEMTIME has the day of the week before the day of the month: the 3 is the weekday,
        // the 1 after it the day.
        const SYSTEMTIME time{2020, 1, 3, 1, 12, minute, 0, 0};
        Machine::StopClock(&time);
    };
    // The clock stands still before the window is shown, so the elapsed time starts at exactly 0.
    setClock(0);
    auto& progress = desktop.Show<YProgressWindow>(
        YString("Working"), nullptr, YProgressOptions{.maximum = 10, .rowCount = 2});
    const auto& whole = desktop.Find<YProgressBar>("progress");
    const auto set = [&](double to, int32_t row) { desktop.Run([&] { progress.SetProgress(to, row); }); };
    EXPECT_EQ(GetText("Statistics"), "Elapsed: 0 min, 0 sec\nEstimated: \nRemaining: ");
    desktop.Run([&] { progress.SetInfo(YString("Second step"), 1); });
    EXPECT_TRUE(desktop.IsShown("Second step"));

    set(4, 0);
    set(5, 1);
    // The second row divides one unit of the first: 4 + 5 / 10 = 4.5.
    EXPECT_EQ(whole.value, 4.5);
    set(5, 0);
    EXPECT_EQ(whole.value, 5) << "the second row starts anew";

    // Half of the work, 5 of 10, took one minute, so the whole is estimated at two and one
    // remains. The text follows Machine's clock: AdvanceClock goes 1000 further, yet the elapsed
    // time reads one minute even.
    setClock(1);
    desktop.AdvanceClock(1000);
    EXPECT_EQ(
        GetText("Statistics"), "Elapsed: 1 min, 0 sec\nEstimated: 2 min, 0 sec\nRemaining: 1 min, 0 sec");
    set(-3, 1);
    set(15, 0);
    // Values outside the range are held at its ends, so 15 counts as 10 and -3 adds nothing. At
    // the maximum the statistics read zero, although the clock still stands a minute on.
    EXPECT_EQ(whole.value, 10);
    EXPECT_EQ(
        GetText("Statistics"), "Elapsed: 0 min, 0 sec\nEstimated: 0 min, 0 sec\nRemaining: 0 min, 0 sec");
}

class LongWork : public Dialogs {
protected:
    // It ends with the message of its exception.
    YAnswer<YString> BeginWork(YCancelButton cancel)
    {
        // The work pumps messages without a pause, so `desktop` has to be told before it begins.
        desktop.AcceptPumping(true);
        // `cancel` is captured by value because the work goes on after BeginWork has returned and
        // its parameter is gone.
        return desktop.Begin([this, cancel]() -> YString {
            try {
                YProgressWindow progress(YString("Working"), &owner, {.cancel = cancel});
                progress.Show(&owner);
                // The loop has no exit of its own: an exception thrown from within ends it,
                // destroys the progress window on the way out and supplies the message that is
                // returned.
                for (;;) {
                    progress.SetInfo(YString("Still working"));
                }
            } catch (const YException& failure) {
                return failure.GetMessage();
            }
        });
    }

    // Call this once the work is bound to end, after a confirmed cancel or a call to close; the
    // loop in BeginWork does not finish by itself.
    void WaitForTheEnd()
    {
        desktop.AcceptPumping(false);
        desktop.Settle();
    }
};

TEST_F(LongWork, EndsOnlyByAConfirmedCancel)
{
    const auto end = BeginWork(YCancelButton::With);
    desktop.PressKey(YKeyCode::Escape);
    desktop.RequestClose(desktop.GetTopWindow());
    desktop.Click("cancel");
    // The click on cancel has opened a question, and Enter gives its default answer, which lets
    // the work go on.
    desktop.PressKey(YKeyCode::Enter);
    desktop.FocusOtherProgram();
    EXPECT_FALSE(end.IsGiven());

    desktop.Click("cancel");
    desktop.Click("Yes");
    WaitForTheEnd();
    EXPECT_EQ(end.Get(), "Processing has been cancelled.");
    EXPECT_TRUE(IsOnlyTheOwnerShown());
}

TEST_F(LongWork, GivesUpBeforeAnEditorCloses)
{
    const auto end = BeginWork(YCancelButton::Without);
    EXPECT_FALSE(desktop.IsShown("cancel"));
    // The callback runs when closing is due and checks that the work has ended by then. It refers
    // to `end`, so the wait below must come before `end` goes out of scope.
    YGUIThread::CallToClose(nullptr, [&] { EXPECT_TRUE(end.IsGiven()); });
    WaitForTheEnd();
}

} // namespace
