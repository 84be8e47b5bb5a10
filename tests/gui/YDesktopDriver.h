#pragma once

#include "gfx/YBitmap.h"
#include "gui/window/YSystemEvent.h"
#include "gui/window/YWindow.h"
#include "io/module/Module.h"
#include "tests/ScratchFolder.h"
#include "windows/user/memory/MemoryDesktop.h"

#include <functional>
#include <list>
#include <stdexcept>

// Where the pointer goes: a control, or the name, caption or text of one. Without a point, which counts from
// the control's corner and may lie outside it, to the middle of what shows of it.
struct YTarget {
    YTarget(const YControl& control, std::optional<YPoint> point = {})
        : control(&control)
        , point(point)
    {
    }
    YTarget(const YString& text, std::optional<YPoint> point = {})
        : text(text)
        , point(point)
    {
    }
    YTarget(const char* text, std::optional<YPoint> point = {});
    static YTarget OnScreen(YPoint point) { return {YString(), point}; }

    const YControl* control = nullptr;
    YString text;
    std::optional<YPoint> point;
};

// What a function will answer once its modal run is over.
template <typename Value> class YAnswer {
public:
    bool IsGiven() const { return value->has_value(); }
    Value Get() const
    {
        return IsGiven() ? **value : throw std::runtime_error("The function has not returned.");
    }

private:
    friend class YDesktopDriver;

    std::shared_ptr<std::optional<Value>> value = std::make_shared<std::optional<Value>>();
};

// Uses windows as a person does, on a desktop in memory, through the real GUI thread and window procedure:
//
//     YDesktopDriver desktop;
//     auto& window = desktop.Show<YSettingsWindow>(settings);
//     desktop.Click("Rename");
//     desktop.Type("Lead");
//     desktop.PressKey(YKeyCode::Enter);
//     EXPECT_EQ(settings.name, "Lead");
//
// Each step returns once the GUI thread is idle, also inside a modal run. Between the steps a test may read
// the fields of controls; whatever changes or measures one goes through Run. What cannot be done throws, with
// the tree of controls in the message. What handlers refer to is declared before the driver, whose end still
// closes windows.
class YDesktopDriver {
public:
    using StyleMaker = std::function<std::unique_ptr<YStyle>()>; // runs on the GUI thread

    // Unless the test has a ScratchFolder already, the driver has one for the windows' state files.
    YDesktopDriver(); // with the plain style
    explicit YDesktopDriver(const StyleMaker& makeStyle); // empty: a plug-in's editor will start the thread
    YDesktopDriver(const YDesktopDriver&) = delete;
    YDesktopDriver& operator=(const YDesktopDriver&) = delete;
    ~YDesktopDriver();

    // ---- The GUI thread

    // Gives what the function gives, and throws what it throws. One without a result may stay in a modal run.
    template <typename Function> decltype(auto) Run(Function function)
    {
        using Result = std::invoke_result_t<Function>;
        if constexpr (std::is_void_v<Result>) {
            Send(std::move(function));
        } else if constexpr (std::is_reference_v<Result>) {
            return *Begin([function] { return &function(); }).Get();
        } else {
            return Begin(std::move(function)).Get();
        }
    }

    // For a function that stays in a modal run: Begin([&] { return dialog.ShowModal(&window); }).
    template <typename Function> auto Begin(Function function)
    {
        YAnswer<std::invoke_result_t<Function>> answer;
        Send([function, value = answer.value] { value->emplace(function()); });
        return answer;
    }

    // Has all handled that waits, also what other threads posted or invalidated. Every step ends with it.
    void Settle();

    // From now on the steps also return while long work only pumps messages, as under a progress window.
    void AcceptPumping(bool accept) { acceptsPumping = accept; }

    // ---- Windows. The driver deletes those that are left at its end.

    YControl& Adopt(const std::function<std::unique_ptr<YControl>()>& create);

    template <typename Window = YWindow, typename... Arguments> Window& Make(Arguments&&... arguments)
    {
        return static_cast<Window&>(
            Adopt([&] { return std::make_unique<Window>(std::forward<Arguments>(arguments)...); }));
    }

    // Shown like the editor: it blocks nothing, and stays when it loses the focus.
    template <typename Window, typename... Arguments> Window& Show(Arguments&&... arguments)
    {
        Window& window = Make<Window>(std::forward<Arguments>(arguments)...);
        Run([&] { window.ShowWindow(); });
        return window;
    }

    // A plain window without a name that `fill` has filled.
    YWindow& Show(const std::function<void(YWindow&)>& fill);

    // ---- Finding: by name, caption or shown text, in the topmost window first, and shown before hidden

    template <typename Control = YControl>
    Control& Find(const YString& text, const YControl* within = nullptr)
    {
        return dynamic_cast<Control&>(FindMatching(text, within,
            [](const YControl* control) { return dynamic_cast<const Control*>(control) != nullptr; }));
    }
    bool IsShown(const YString& text);
    std::vector<YControl*> GetShownWindows(); // the topmost first
    YControl& GetTopWindow();
    YPoint Locate(const YTarget& target); // on the screen; fails for a hidden or covered one
    std::string DescribeWindows();

    // ---- The mouse. Keys are those of YKey, held meanwhile. A pause on the clock comes before each press
    // and each turn of the wheel, so two clicks are no double click.

    void MoveTo(const YTarget& target);
    void MoveBy(YPoint distance);
    void Press(const YTarget& target, MouseButton button = MouseButton::Left);
    void Release(MouseButton button = MouseButton::Left);
    void Click(const YTarget& target, uint32_t keys = 0, MouseButton button = MouseButton::Left);
    void RightClick(const YTarget& target, uint32_t keys = 0) { Click(target, keys, MouseButton::Right); }
    void DoubleClick(const YTarget& target, uint32_t keys = 0, MouseButton button = MouseButton::Left);
    void DragBy(
        const YTarget& from, YPoint distance, uint32_t keys = 0, MouseButton button = MouseButton::Left);
    void DragTo(
        const YTarget& from, const YTarget& to, uint32_t keys = 0, MouseButton button = MouseButton::Left);
    void TurnWheel(const YTarget& target, int notches, uint32_t keys = 0); // positive: away from the user
    void DropFiles(const YTarget& target, const std::vector<YString>& paths);

    // ---- The keyboard

    void PressKey(YKeyCode key, uint32_t keys = 0); // down and up
    void HoldKey(YKeyCode key); // again: it repeats
    void ReleaseKey(YKeyCode key);
    void Type(const YString& text);

    // ---- The rest of the desktop

    void AdvanceClock(uint32_t milliseconds); // however far, each timer ticks once
    void FocusOtherProgram();
    void RequestClose(const YControl& window); // as a window manager does
    MemoryDesktop& GetMemory()
    {
        return memory;
    } // hosts' windows, monitors, input without pauses; then Settle

    // ---- What the screen shows. Nothing is repainted for it.

    YBitmap TakePicture(const YControl& control); // also where other windows cover it
    YBitmap TakePicture(); // the part of the screen that holds all windows
    YColor GetPixel(const YTarget& target);

private:
    using Filter = bool (*)(const YControl*);

    void Send(std::function<void()> function);
    void WaitUntilIdle();
    YControl& FindMatching(const YString& text, const YControl* within, Filter accepts);
    void SetKeysHeld(uint32_t keys, bool held);

    std::optional<ScratchFolder> scratch;
    MemoryDesktop memory;
    YModuleHold module;
    std::list<YControlWatch> windows;
    std::exception_ptr failure; // of a function on the GUI thread
    HWND otherProgram = nullptr;
    bool acceptsPumping = false;
};

// As a PNG, under a path of this machine: to be looked at.
void SavePicture(const YBitmap& picture, const std::filesystem::path& file);
