/*
 * Drives a simulated desktop for GUI tests: it finds controls by name or text, moves the mouse,
 * types, and takes pictures. The test thread puts input into memory, while whatever reads controls
 * runs on the GUI thread. Input methods end in Settle, directly or through one another, which
 * waits until the GUI thread has handled everything and rethrows what a sent function threw. A
 * test can therefore check the result as soon as a call returns. Locate turns a target into a
 * screen point and refuses hidden or covered controls, as a user could not reach them either.
 */
#include "tests/gui/YDesktopDriver.h"

#include "core/YException.h"
#include "core/text/YCharBuffer.h"
#include "gfx/ImageFiles.h"
#include "gui/window/YControlContent.h"
#include "gui/window/YControlInvalidator.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YWindows.h"
#include "io/streams/YMemoryStream.h"
#include "tests/gui/YPlainStyle.h"
#include "windows/kernel/Drives.h"

#include <bit>
#include <fstream>
#include <future>
#include <iostream>
#include <sstream>

namespace {

constexpr uint32_t kPause = 600; // longer than a double click takes, or clicks are ignored after a window hid
constexpr int kDragSteps = 4;

std::string ToUTF8(const YString& text) { return text.ToUTF8().GetChars(); }

// The test can catch it as what it was, and GoogleTest can print it.
struct PrintableException : YException, std::runtime_error {
    explicit PrintableException(const YException& thrown)
        : YException(thrown)
        , std::runtime_error(ToUTF8(thrown.GetMessage()))
    {
    }
};

// ---- On the GUI thread

YWindowSystem& GetSystem() { return YWindows::Get().GetWindowSystem(); }

bool IsOnScreen(const YControl& control)
{
    // A control may be shown itself while its window is hidden, or be scrolled out of view
    // entirely, so all three are asked.
    return control.IsShown() && control.IsWindowVisible() && !control.visibleRect.IsEmpty();
}

YString GetShownText(const YControl& control)
{
    const auto* shows = dynamic_cast<const YControlContent*>(&control);
    // A control with content of its own is judged by that; the others by the content of their
    // caption. Without text the answer is an empty string.
    const YContentRef content = shows ? shows->GetContent() : control.captionContent;
    return content && content->hasText ? content->GetText() : YString();
}

YControl* FindBelow(const YControl& control, const std::function<bool(const YControl&)>& matches)
{
    // The control itself comes before its children, and a child's whole branch before the next
    // child, so an outer match wins over one inside it.
    if (matches(control)) {
        return const_cast<YControl*>(&control);
    }
    for (const YControl* child : control.children) {
        if (YControl* found = FindBelow(*child, matches)) {
            return found;
        }
    }
    return nullptr;
}

bool IsCalled(const YControl& control, const YString& text)
{
    // A name counts if the control was given its own. An empty text matches every control without
    // a caption.
    return (control.hasOwnName && control.name == text) || control.caption == text
        || GetShownText(control) == text;
}

void Describe(std::ostream& out, const YControl& control, int depth)
{
    // A window is placed on the desktop, any other control within its window.
    const YPoint place = control.parent ? control.windowPosition : control.position;
    const YSize size = control.GetEffectiveSize();
    out << std::string(2 * depth, ' ') << ToUTF8(control.name);
    for (const YString& text : {control.caption, GetShownText(control)}) {
        out << (text.IsEmpty() ? "" : " \"" + ToUTF8(text) + '"');
    }
    out << " at " << place.x << ',' << place.y << ' ' << size.x << 'x' << size.y
        << (IsOnScreen(control) ? "" : " hidden") << (control.enabled ? "" : " disabled")
        << (control.IsFocusedControl() ? " focused" : "") << '\n';
    for (const YControl* child : control.children) {
        Describe(out, *child, depth + 1);
    }
}

std::string DescribeAll()
{
    std::ostringstream out;
    for (const YControl* window : YWindows::Get().windows) {
        Describe(out, *window, 0);
    }
    return out.str();
}

// Adds the whole control tree to the reason, so it must run on the GUI thread. As it never
// returns, functions with a result may end with it.
[[noreturn]] void Fail(const std::string& reason) { throw std::runtime_error(reason + "\n" + DescribeAll()); }

YControl* FindWindowOf(HWND handle)
{
    for (YControl* window : YWindows::Get().windows) {
        if (GetSystem().GetNativeWindow(*window) == handle) {
            return window;
        }
    }
    // Windows of other programs end up here.
    return nullptr;
}

void CheckUncovered(const YControl& control, YPoint screenPoint, YPoint point)
{
    YControl* const window = FindWindowOf(WindowFromPoint({screenPoint.x, screenPoint.y}));
    // In the control's own window, the control under the point is looked up. If another window
    // lies on top, that window is the hit, or nothing if it is foreign.
    const YControl* const hit =
        window == control.root ? &window->FindControlAt(control.windowPosition + point) : window;
    // Hitting something inside the control is as good as hitting the control, so the search goes
    // up through the parents.
    for (const YControl* around = hit; around; around = around->parent) {
        if (around == &control) {
            return;
        }
    }
    Fail('"' + ToUTF8(control.name)
        + (hit ? "\" is covered by \"" + ToUTF8(hit->name) + "\"." : "\" is covered."));
}

// ---- Pictures

YBitmap Cut(const DesktopPicture& picture, const YRect& area)
{
    // Edges are inclusive, hence the last column is width - 1. What lies beyond the picture is
    // dropped.
    const YRect inside = area.ClippedTo({0, 0, picture.width - 1, picture.height - 1});
    if (inside.IsEmpty()) {
        throw std::runtime_error("There is nothing to take a picture of.");
    }
    YBitmap bitmap({inside.GetWidth(), inside.GetHeight()}, YBitmapMemory::Plain);
    for (int y = 0; y < bitmap.GetHeight(); ++y) {
        for (int x = 0; x < bitmap.GetWidth(); ++x) {
            // Sets the top byte, so that each pixel is opaque whatever the capture holds there:
            // 0x0000FF00 becomes 0xFF00FF00.
            bitmap.GetRow(y)[x] =
                std::bit_cast<YColor>(picture.GetPixel(inside.left + x, inside.top + y) | 0xFF000000);
        }
    }
    return bitmap;
}

} // namespace

YTarget::YTarget(const char* text, std::optional<YPoint> point)
    : YTarget(YString::CopyFromChars(text), point)
{
}

YDesktopDriver::YDesktopDriver()
    : YDesktopDriver([] { return std::make_unique<YPlainStyle>(); })
{
}

YDesktopDriver::YDesktopDriver(const StyleMaker& makeStyle)
    : scratch(ShowsWholeMachine() ? std::make_optional<ScratchFolder>() : std::nullopt)
{
    // With an empty makeStyle no GUI thread is started here, and a Send from the test then throws
    // unless one runs already.
    if (makeStyle && !YGUIThread::Start([&] { InitializeYWindows(GetModuleInstance(), makeStyle()); })) {
        throw std::runtime_error("The GUI thread did not start: its style may have failed to load.");
    }
}

YDesktopDriver::~YDesktopDriver()
{
    // The adopted windows are deleted from the last to the first before the thread is ended, as
    // they belong to the driver.
    YGUIThread::CallToClose(nullptr, [this] {
        for (; !windows.empty(); windows.pop_back()) {
            delete windows.back().Get();
        }
    });
    YGUIThread::End();
}

// ---- The GUI thread

void YDesktopDriver::Send(std::function<void()> function)
{
    // A function that already runs on the GUI thread is called directly. Posting it and waiting
    // would make the thread wait for itself. Its exceptions go straight to the caller.
    if (YGUIThread::IsCurrent()) {
        function();
        return;
    }
    // Exceptions must not leave the posted function, as the test could not catch them on the other
    // thread. They are kept in failure until Settle throws them on the waiting side.
    const bool isSent = YGUIThread::Post([this, function = std::move(function)] {
        try {
            function();
        } catch (const YException& thrown) {
            failure = std::make_exception_ptr(PrintableException(thrown));
        } catch (...) {
            failure = std::current_exception();
        }
    });
    if (!isSent) {
        throw std::runtime_error("There is no GUI thread.");
    }
    Settle();
}

void YDesktopDriver::Settle()
{
    // The first wait lets pending input do its work, so that ProcessAll finds the changes it
    // caused. The second wait covers ProcessAll itself and what follows from it.
    WaitUntilIdle();
    YGUIThread::Post(YControlInvalidator::ProcessAll); // in place of waiting for their thread
    WaitUntilIdle();
    if (failure) {
        // Cleared while it is thrown, so the next Settle does not report the same failure again.
        std::rethrow_exception(std::exchange(failure, nullptr));
    }
}

void YDesktopDriver::WaitUntilIdle()
{
    // Without a GUI thread there is nothing to wait for. When pumping is accepted, an empty queue
    // is enough.
    if (!YGUIThread::IsRunning()
        || (acceptsPumping ? memory.WaitUntilQueueIsEmpty() : memory.WaitUntilIdle())) {
        return;
    }
    // Asks the thread for the control tree to learn whether it still answers. The task is shared
    // because a packaged_task cannot be copied, and because it must outlive this call if the
    // thread runs it late.
    const auto describe = std::make_shared<std::packaged_task<std::string()>>(DescribeAll);
    std::future<std::string> tree = describe->get_future();
    YGUIThread::Post([describe] { (*describe)(); });
    // An answer means that the thread is busy without end but alive, so the test can fail
    // normally. Without one the tree is read from here, as the GUI thread will not do it.
    if (tree.wait_for(std::chrono::seconds(5)) == std::future_status::ready) {
        throw std::runtime_error("The GUI thread does not come to rest.\n" + tree.get());
    }
    std::cerr << "The GUI thread hangs.\n" << DescribeAll();
    std::abort(); // nothing could end it
}

// ---- Windows

YControl& YDesktopDriver::Adopt(const std::function<std::unique_ptr<YControl>()>& create)
{
    // The new control passes to windows, from which the destructor deletes it; the caller gets a
    // mere reference.
    return Run([&]() -> YControl& { return *windows.emplace_back(create().release()).Get(); });
}

YWindow& YDesktopDriver::Show(const std::function<void(YWindow&)>& fill)
{
    YWindow& window = Make();
    // Filled before it is shown, within a single call, so no half-built window is displayed in
    // between.
    Run([&] {
        fill(window);
        window.ShowWindow();
    });
    return window;
}

// ---- Finding

YControl& YDesktopDriver::FindMatching(const YString& text, const YControl* within, Filter accepts)
{
    return Run([&]() -> YControl& {
        // Controls on screen are tried first, so a hidden one of the same name cannot win over a
        // visible one. The second pass also accepts hidden controls, so a test can ask for their
        // state.
        for (const bool mustShow : {true, false}) {
            const auto matches = [&](const YControl& control) {
                return IsCalled(control, text) && accepts(&control) && (!mustShow || IsOnScreen(control));
            };
            const YArray<YControl*>& all = YWindows::Get().windows;
            // A given control limits the search to itself and what it holds. Otherwise the first
            // pass goes through the shown windows, topmost first, and the second through all
            // windows.
            const std::vector<YControl*> places = within ? std::vector{const_cast<YControl*>(within)}
                : mustShow                               ? GetShownWindows()
                                                         : std::vector<YControl*>(all.begin(), all.end());
            for (const YControl* place : places) {
                if (YControl* found = FindBelow(*place, matches)) {
                    return *found;
                }
            }
        }
        Fail("There is no such control as \"" + ToUTF8(text) + "\".");
    });
}

bool YDesktopDriver::IsShown(const YString& text)
{
    return Run([&] {
        return std::ranges::any_of(GetShownWindows(), [&](const YControl* window) {
            return FindBelow(*window,
                [&](const YControl& control) { return IsCalled(control, text) && IsOnScreen(control); });
        });
    });
}

std::vector<YControl*> YDesktopDriver::GetShownWindows()
{
    return Run([&] {
        std::vector<YControl*> shown;
        for (const HWND handle : memory.GetShownWindows()) {
            if (YControl* window = FindWindowOf(handle)) {
                // Inserting at the front reverses the order of the handles, which puts the topmost
                // window first. GetTopWindow relies on that.
                shown.insert(shown.begin(), window);
            }
        }
        return shown;
    });
}

YControl& YDesktopDriver::GetTopWindow()
{
    return Run([&]() -> YControl& {
        const std::vector<YControl*> shown = GetShownWindows();
        if (shown.empty()) {
            Fail("No window is shown.");
        }
        return *shown.front();
    });
}

YPoint YDesktopDriver::Locate(const YTarget& target)
{
    // Neither control nor text: the point is meant on the screen already. It must be there, as
    // value() throws otherwise.
    if (!target.control && target.text.IsEmpty()) {
        return target.point.value();
    }
    return Run([&] {
        const YControl& control = target.control ? *target.control : Find(target.text);
        if (!IsOnScreen(control)) {
            Fail('"' + ToUTF8(control.name) + "\" is hidden.");
        }
        const YRect& shown = control.visibleRect;
        // Without a point the middle of the visible part is taken, so a control half scrolled away
        // can still be hit. Visible columns 10 to 29 give 19.
        const YPoint point =
            target.point.value_or(YPoint{(shown.left + shown.right) / 2, (shown.top + shown.bottom) / 2});
        const YPoint screenPoint = control.GetScreenPosition() + point;
        // A point outside the visible part is allowed, and then there is nothing to check. While
        // the mouse is captured, its messages go to the capturing window whatever lies on top.
        if (shown.Contains(point) && !GetCapture()) {
            CheckUncovered(control, screenPoint, point);
        }
        return screenPoint;
    });
}

std::string YDesktopDriver::DescribeWindows() { return Run(DescribeAll); }

// ---- The mouse

void YDesktopDriver::MoveTo(const YTarget& target)
{
    const YPoint point = Locate(target);
    memory.MovePointer({point.x, point.y});
    Settle();
}

void YDesktopDriver::MoveBy(YPoint distance)
{
    MoveTo(YTarget::OnScreen(Run([] { return GetSystem().GetScreenCursorPos(); }) + distance));
}

void YDesktopDriver::Press(const YTarget& target, MouseButton button)
{
    // Keeps this press from joining an earlier click to form a double click.
    AdvanceClock(kPause);
    MoveTo(target);
    memory.PressButton(button);
    Settle();
}

void YDesktopDriver::Release(MouseButton button)
{
    memory.ReleaseButton(button);
    Settle();
}

void YDesktopDriver::Click(const YTarget& target, uint32_t keys, MouseButton button)
{
    // A drag over no distance: the loop of moves is skipped, which leaves press and release.
    DragBy(target, {}, keys, button);
}

void YDesktopDriver::DoubleClick(const YTarget& target, uint32_t keys, MouseButton button)
{
    SetKeysHeld(keys, true);
    // The keys are held already, so none are passed on; Click would release them before the second
    // press.
    Click(target, 0, button);
    // Not through Press, which would advance the clock and turn this into two single clicks.
    memory.PressButton(button);
    Settle();
    Release(button);
    SetKeysHeld(keys, false);
}

// Each move starts from where the pointer is then: a knob may have put it back.
void YDesktopDriver::DragBy(const YTarget& from, YPoint distance, uint32_t keys, MouseButton button)
{
    SetKeysHeld(keys, true);
    Press(from, button);
    YPoint covered;
    for (int step = 1; covered != distance; ++step) {
        // Multiplying first keeps the rounding from adding up: a distance of 10 reaches 2, 5, 7
        // and 10, so the moves are 2, 3, 2 and 3. The last step always lands on the full distance,
        // which ends the loop.
        const YPoint next{distance.x * step / kDragSteps, distance.y * step / kDragSteps};
        MoveBy(next - std::exchange(covered, next));
    }
    Release(button);
    SetKeysHeld(keys, false);
}

void YDesktopDriver::DragTo(const YTarget& from, const YTarget& to, uint32_t keys, MouseButton button)
{
    // Both ends are located before the button goes down, so the target must be uncovered at that
    // time.
    DragBy(from, Locate(to) - Locate(from), keys, button);
}

void YDesktopDriver::TurnWheel(const YTarget& target, int notches, uint32_t keys)
{
    SetKeysHeld(keys, true);
    AdvanceClock(kPause);
    MoveTo(target);
    memory.TurnWheel(notches);
    Settle();
    SetKeysHeld(keys, false);
}

void YDesktopDriver::DropFiles(const YTarget& target, const std::vector<YString>& paths)
{
    std::vector<std::u16string> names;
    for (const YString& path : paths) {
        // Makes a copy of its own, since the converted text is a temporary that ends with this
        // statement.
        names.emplace_back(path.ToWideChars().GetWideChars());
    }
    MoveTo(target);
    memory.DropFiles(names);
    Settle();
}

// ---- The keyboard

void YDesktopDriver::PressKey(YKeyCode key, uint32_t keys)
{
    SetKeysHeld(keys, true);
    HoldKey(key);
    ReleaseKey(key);
    SetKeysHeld(keys, false);
}

void YDesktopDriver::HoldKey(YKeyCode key)
{
    memory.PressKey(static_cast<int>(key));
    Settle();
}

void YDesktopDriver::ReleaseKey(YKeyCode key)
{
    memory.ReleaseKey(static_cast<int>(key));
    Settle();
}

void YDesktopDriver::Type(const YString& text)
{
    memory.TypeText(text.ToWideChars().GetWideChars());
    Settle();
}

void YDesktopDriver::SetKeysHeld(uint32_t keys, bool held)
{
    // Bits other than these three are ignored, and 0 presses nothing. The keys go up in the same
    // order as they went down.
    static constexpr std::pair<uint32_t, YKeyCode> kCodes[] = {
        {YKey::Ctrl, YKeyCode::Ctrl}, {YKey::Alt, YKeyCode::Alt}, {YKey::Shift, YKeyCode::Shift}};

    for (const auto& [key, code] : kCodes) {
        if (keys & key) {
            held ? HoldKey(code) : ReleaseKey(code);
        }
    }
}

// ---- The rest of the desktop

void YDesktopDriver::AdvanceClock(uint32_t milliseconds)
{
    memory.AdvanceClock(milliseconds);
    Settle();
}

void YDesktopDriver::FocusOtherProgram()
{
    constexpr int kMiddle = 4;
    constexpr RECT kCorner{0, 0, 2 * kMiddle, 2 * kMiddle};

    // The foreign window is made on the first call and used again later.
    if (!otherProgram) {
        otherProgram = memory.AddForeignWindow(kCorner, u"Other program");
    }
    // The pointer moves onto the other program too, so it no longer rests on a control of the
    // test.
    MoveTo(YTarget::OnScreen({kMiddle, kMiddle}));
    memory.FocusForeignWindow(otherProgram);
    Settle();
}

void YDesktopDriver::RequestClose(const YControl& window)
{
    // The handle is looked up on the GUI thread, but the request is made from outside, like other
    // input.
    memory.RequestClose(Run([&] { return GetSystem().GetNativeWindow(window); }));
    Settle();
}

// ---- What the screen shows

YBitmap YDesktopDriver::TakePicture(const YControl& control)
{
    const HWND handle = Run([&] { return GetSystem().GetNativeWindow(control); });
    // visibleRect counts from the control's own corner, so it is moved to its place in the window
    // before cutting.
    return Cut(memory.CaptureWindow(handle), control.visibleRect.MovedBy(control.windowPosition));
}

YBitmap YDesktopDriver::TakePicture()
{
    // The smallest area that holds all shown windows. It is cut from the screen, so windows that
    // overlap appear as they do there.
    const YRect area = Run([&] {
        YRect all;
        for (const YControl* window : GetShownWindows()) {
            all = all.JoinedWith(GetSystem().GetWindowRect(*window));
        }
        return all;
    });
    return Cut(memory.CaptureScreen(), area);
}

YColor YDesktopDriver::GetPixel(const YTarget& target)
{
    const YPoint point = Locate(target);
    // Inclusive edges make this an area of one pixel. The colour is copied out before the
    // temporary bitmap ends.
    return *Cut(memory.CaptureScreen(), {point.x, point.y, point.x, point.y}).GetPixels();
}

void SavePicture(const YBitmap& picture, const std::filesystem::path& file)
{
    YMemoryStream stream;
    SavePng(picture, stream);
    // A file that cannot be opened fails here as well, since writing to it does nothing and the
    // stream stays failed. The flush brings out write errors before the check; without it they
    // could be lost when the file closes.
    if (!std::ofstream(file, std::ios::binary)
             .write(stream.GetBuffer().GetChars(), stream.GetSize())
             .flush()) {
        throw std::runtime_error("Could not write " + file.string());
    }
}
