/*
 * Ties an editor window, which lives on the GUI thread, to a host that calls from threads of its
 * own. Opening starts that thread if need be, builds the window unless it exists and embeds it in
 * the host's; closing only detaches and hides it, so the next opening finds it built. While it is
 * embedded, a timer drives the plug-in's updates, the fitting to the monitor and the watch on the
 * host's visibility. Sizes are copied under sizesLock whenever the window's rectangle is updated,
 * so once published they can be read without waiting for the GUI thread.
 */
#include "gui/window/YPluginEditor.h"

#include "core/YException.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindowFrame.h"
#include "io/Configuration.h"
#include "io/module/Module.h"
#include "plugin/YAudioPlugin.h"
#include "plugin/YHostMessenger.h"
#include "windows/user/User.h"

namespace {

constexpr int32_t kUpdateMilliseconds = 50;
// Both counts are in timer ticks of 50 ms, so FitToHost is tried for about 5 seconds after opening
// and then given up.
constexpr int32_t kTicksToFit = 100;
constexpr int32_t kTicksToClose = 10;

YEditorSize ForHost(YSize size) { return {size.x, size.y}; }

YKeyCode VSTKeyToWindowsKey(int32_t virtualKey)
{
    using enum YKeyCode;
    // The place in the table is the host's key number, so the order matters: 1 gives Backspace and
    // 7 Space, while -1 and 24 lie outside and give None.
    constexpr YKeyCode kKeys[] = {None, Backspace, Tab, None, Enter, None, Escape, Space, PageDown, End, Home,
        Left, Up, Right, Down, PageUp, PageDown, None, Print, Enter, None, Insert, Delete, Help};
    return virtualKey >= 0 && virtualKey < std::ssize(kKeys) ? kKeys[virtualKey] : None;
}

// Hosts tell the character as if Shift were not held.
char16_t WithShift(char16_t character)
{
    if (character >= u'0' && character <= u'9') {
        return u")!@#$%^&*("[character - u'0'];
    }
    return character >= u'a' && character <= u'z' ? static_cast<char16_t>(character - u'a' + u'A')
                                                  : character;
}

YKeyCode KeyOfCharacter(char16_t character)
{
    if (character >= u'a' && character <= u'z') {
        return KeyCodeOf(static_cast<char>(character - u'a' + u'A'));
    }
    const bool isOwnKey =
        (character >= u'A' && character <= u'Z') || (character >= u'0' && character <= u'9');
    return isOwnKey ? KeyCodeOf(static_cast<char>(character)) : YKeyCode::None;
}

} // namespace

bool ProcessVSTKeyDown(const YHostKey& key, YControl& window)
{
    // The character is sent first, and its handler may delete the window, so this watch decides
    // whether the key event may follow. A plain c pressed down gives a Character and then a
    // KeyDown; with Ctrl held it gives the KeyDown alone, and its release gives only a KeyUp.
    const YControlWatch target(&window);
    const YPoint pointer = window.GetCursorWindowPosition();
    YSystemEvent event{YEventType::Character, pointer.x, pointer.y, WindowSystem().GetKeyModifiers()};
    YKeyCode code = key.character == 0 ? VSTKeyToWindowsKey(key.virtualKey) : YKeyCode::None;
    bool isHandled = false;

    if (key.character != 0 || code == YKeyCode::Space) {
        const auto character = static_cast<char16_t>(code == YKeyCode::Space ? u' ' : key.character);
        event.character = event.IsHeld(YKey::Shift) ? WithShift(character) : character;
        const bool isShortcut = event.IsHeld(YKey::Ctrl) && !event.IsHeld(YKey::Alt); // both are AltGr
        isHandled = key.isDown && !isShortcut && window.DispatchEvent(event);
        code = KeyOfCharacter(std::exchange(event.character, 0));
    }
    if (target && code != YKeyCode::None) {
        event.type = key.isDown ? YEventType::KeyDown : YEventType::KeyUp;
        event.key = code;
        // DispatchEvent stands on the left so that the key event is sent even when the character
        // was already handled.
        isHandled = window.DispatchEvent(event) || isHandled;
    }
    return isHandled;
}

// ---- The window

YPluginEditor::YEditor::YEditor(const YString& name, YPluginEditor& editor)
    : YControl(nullptr, name)
    , editor(editor)
{
    pluginEditorWindow = true;
}

void YPluginEditor::YEditor::UpdateWindowRect()
{
    YControl::UpdateWindowRect();
    editor.PublishSizes();
}

void YPluginEditor::YEditor::OnResize(YSize, YSize)
{
    YHostMessenger* const host = editor.plugin.GetHostAdapter();
    // A size that came from the host is not reported back to it, or each side could keep resizing
    // the other.
    if (host && IsEmbedded() && !editor.isTakingHostSize) {
        host->ChangeEditorSize(ForHost(GetEffectiveSize()));
    }
}

void YPluginEditor::YEditor::BeforeInput()
{
    if (IsEmbedded()) {
        editor.editWatch.OnInput();
        if (ticksToClose == 0 && IsHostVisible()) {
            ticksToClose = kTicksToClose; // the host may hide what this opens before the next tick
        }
    }
}

void YPluginEditor::YEditor::OnTimer()
{
    if (YHostMessenger* const host = editor.plugin.GetHostAdapter()) {
        host->SetDragging(GetCapture() != nullptr);
    }
    editor.editWatch.OnTick();
    editor.plugin.ProcessUpdate();
    if (ticksToFit > 0) {
        --ticksToFit;
        FitToHost();
    }
    CloseWithHost();
}

// The host asks for the size before its window shows. Only then it is known what the title and bars there
// take of the monitor.
void YPluginEditor::YEditor::FitToHost()
{
    if (WindowSystem().GetHostFrame(*this) == YSize{}) {
        return;
    }
    ticksToFit = 0;
    const YSize room = GetRoomOnMonitor(*this);
    if (ScrollsOnMonitor(*this) || minimalSize.x > room.x || minimalSize.y > room.y) {
        editor.ApplyDefaultEditorSize();
    }
}

bool YPluginEditor::YEditor::IsHostVisible() const
{
    return ::IsWindowVisible(GetParent(WindowSystem().GetNativeWindow(*this)));
}

// Some hosts only hide their window when the user closes it. A window manager that is replaced also hides it,
// but only for a moment.
void YPluginEditor::YEditor::CloseWithHost()
{
    YArray<YControl*> beside;
    for (YControl* window : YWindows::Get().windows) {
        if (window != this && window->IsWindowShown() && window->FindPluginEditor() == &editor) {
            beside.Add(window);
        }
    }
    if (beside.IsEmpty()) {
        return;
    }
    // Each tick with the host visible sets the count to 10 again. Once it is hidden the count
    // falls 9, 8 and so on, and the step to 0 on the tenth tick, after about half a second,
    // cancels the windows. At 0 nothing more happens until the count is set anew.
    if (IsHostVisible()) {
        ticksToClose = kTicksToClose;
    } else if (ticksToClose > 0 && --ticksToClose == 0) {
        ForEachRemaining(beside, [](YControl& window) { window.CancelWindow(); });
    }
}

// ---- Life

YPluginEditor::YPluginEditor(YAudioPlugin& plugin, YSize contentSize)
    : plugin(plugin)
    , contentSize(contentSize)
    , editWatch(plugin)
{
}

YPluginEditor::~YPluginEditor() noexcept(false) { DestroyEditor(); }

void YPluginEditor::InitializeGUI() { InitializeYWindows(GetModuleInstance(), nullptr); }

std::unique_ptr<YPluginEditor::YEditor> YPluginEditor::CreateEditorControl(const YString& name)
{
    return std::make_unique<YEditor>(name, *this);
}

void YPluginEditor::SetEditorVisible(bool visible) { plugin.SetEditorVisible(visible); }

// Also connects anew to a display that was lost.
bool YPluginEditor::CreateEditor()
{
    LoadTabletMode();
    // The pointer is tested on the GUI thread, where it is also set, so two openings at once
    // cannot both build a window.
    const bool exists = YGUIThread::Start([this] { InitializeGUI(); }) && YGUIThread::Call([this] {
        if (!control) {
            BuildWindow();
        }
    });
    if (exists) {
        plugin.StartAutomationUpdates();
    }
    return exists;
}

void YPluginEditor::BuildWindow()
{
    std::unique_ptr<YEditor> window = CreateEditorControl(GetModuleInstance().GetName());
    window->MakeTopLevelWindow(nullptr, {}, YWindowKind::Tool);
    window->minClientSize = contentSize; // the contents may raise it
    {
        // Only the change of the pointer is done under editorLock. The window is made before and
        // filled after, so nobody waits for the lock while contents are built.
        const YLockGuard guard(plugin.editorLock);
        control = std::move(window);
    }
    try {
        CreateEditorContents(*control);
        ApplyDefaultEditorSize();
    } catch (...) {
        DestroyEditor(); // the next opening tries again
        throw;
    }
}

void YPluginEditor::ApplyDefaultEditorSize()
{
    // Realize has to work out the minimal size anew, so the old sizes and the frame's mark that
    // they are known are cleared first. A default width of 0 or less leaves the size that Realize
    // found.
    control->size = control->minimalSize = {};
    control->frame->minimalSizeComputed = false;
    control->autoSaveState = control->closeOnEscape = control->moveToScreenCenter = false;
    control->captionFlags = {.help = true};
    control->Realize();
    if (const YEditorSize wanted = GetDefaultSize(plugin); wanted.width > 0) {
        control->SetSize(Larger({wanted.width, wanted.height}, control->minimalSize));
    }
}

void YPluginEditor::RecreateEditorContents()
{
    if (!control) {
        return BuildWindow();
    }
    const YSuspendedUpdates suspended(*control);
    // The contents are taken down while their controls still exist, and only then are the children
    // deleted. The window itself stays, and with it the tie to the host.
    DestroyEditorContents();
    control->DeleteChildren();
    control->minClientSize = contentSize;
    CreateEditorContents(*control);
    ApplyDefaultEditorSize();
}

void YPluginEditor::DestroyEditor()
{
    // At the end of the process the window system may have gone first, and all that controls need with it.
    if (!YGUIThread::IsCurrent()) {
        // Released and not deleted, so that no control's destructor runs outside the GUI thread;
        // the test below then ends the work.
        static_cast<void>(control.release());
    }
    if (!control) {
        return;
    }
    Detach();
    DestroyEditorContents();
    std::unique_ptr<YEditor> window;
    {
        const YLockGuard guard(plugin.editorLock);
        window = std::move(control);
    }
    window.reset();
    const std::lock_guard guard(sizesLock);
    // Without sizes the editor counts as not built: GetSize creates it again, while Close and
    // TakeHostSize do nothing.
    sizes.reset();
}

// ---- Opening and closing

bool YPluginEditor::Open(void* parentWindow)
{
    if (!parentWindow || !CreateEditor()) {
        return false;
    }
    bool isShown = false;
    YGUIThread::Call([&] {
        // A host may open again without having closed, so an earlier tie is undone first.
        Detach();
        control->AttachToHostWindow(parentWindow);
        SetEditorVisible(true);
        control->ShowWindow();
        control->SetTimer(kUpdateMilliseconds);
        control->ticksToFit = kTicksToFit;
        isShown = control->IsWindowVisible();
        if (!isShown) {
            Detach();
        }
    });
    return isShown;
}

void YPluginEditor::Close()
{
    // The published sizes tell whether there is an editor, as the control itself belongs to the
    // GUI thread. CallToClose then waits until no handler loop of this editor is left.
    if (ReadSizes() && YGUIThread::IsRunning()) {
        YGUIThread::CallToClose(this, [this] { Detach(); });
    }
}

void YPluginEditor::Detach()
{
    if (!control->IsEmbedded()) {
        return;
    }
    // Stopped first, so that no tick finds the editor half detached. The windows it owns are
    // cancelled while it is still shown and embedded, and it is hidden before it leaves the host's
    // window.
    control->StopTimer();
    ForEachRemaining(control->GetOwnedWindows(), [](YControl& owned) { owned.CancelWindow(); });
    editWatch.Finish();
    SetEditorVisible(false);
    control->HideWindow();
    control->AttachToHostWindow(nullptr);
}

bool YPluginEditor::HandleKey(const YHostKey& key)
{
    // The key is captured by value: when its handler enters a modal loop, the host's call returns
    // early and the reference would no longer hold.
    return YGUIThread::CallWithKey([this, key] {
        if (!control || !control->IsEmbedded()) {
            return false;
        }
        YControl* const blocking = control->GetBlockingWindow();
        return ProcessVSTKeyDown(key, blocking ? *blocking : *control);
    });
}

// ---- Sizes

std::optional<YEditorSize> YPluginEditor::GetSize()
{
    if (!ReadSizes()) {
        CreateEditor();
    }
    const std::optional<Sizes> known = ReadSizes();
    return known ? std::optional(known->present) : std::nullopt;
}

std::optional<YEditorSize> YPluginEditor::GetMinimalSize() const
{
    const std::optional<Sizes> known = ReadSizes();
    return known ? std::optional(known->minimal) : std::nullopt;
}

void YPluginEditor::ChangeEditorSize(YSize size) { control->SetSize(Larger(size, control->minimalSize)); }

// Not every host asks first which sizes are allowed.
void YPluginEditor::TakeHostSize(const YEditorSize& size)
{
    YEditorSize allowed;
    {
        const std::lock_guard guard(sizesLock);
        if (!sizes) {
            return;
        }
        // The new size is published at once, so a host that asks straight afterwards hears it
        // before the GUI thread has resized anything. With a minimum of 640 x 480, an offer of 500
        // x 900 becomes 640 x 900.
        allowed = sizes->present = {
            std::max(size.width, sizes->minimal.width), std::max(size.height, sizes->minimal.height)};
    }
    PostToWindow(
        [](YPluginEditor& editor, YSize hostSize) {
            editor.isTakingHostSize = true;
            // The guard keeps an exception from skipping the reset of the flag, after which no
            // later resize would reach the host.
            RunGuarded("YPluginEditor::TakeHostSize", [&] { editor.ChangeEditorSize(hostSize); });
            editor.isTakingHostSize = false;
        },
        allowed);
}

void YPluginEditor::ResizeParentWindow(const YEditorSize& size)
{
    PostToWindow(
        [](YPluginEditor& editor, YSize wanted) {
            if (const HWND parent = GetParent(WindowSystem().GetNativeWindow(*editor.control))) {
                SetWindowPos(parent, nullptr, 0, 0, wanted.x + 1, wanted.y + 1,
                    SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
            }
        },
        size);
}

// The editor may be gone by the time the call runs.
void YPluginEditor::PostToWindow(void (*action)(YPluginEditor& editor, YSize size), const YEditorSize& size)
{
    // Only a weak pointer travels with the call, so a waiting call does not keep self alive. The
    // window is tested as well, since an editor can exist without one.
    YGUIThread::Post([target = std::weak_ptr(self), action, size] {
        if (const std::shared_ptr<YPluginEditor*> editor = target.lock(); editor && (*editor)->control) {
            action(**editor, {size.width, size.height});
        }
    });
}

void YPluginEditor::PublishSizes()
{
    const std::lock_guard guard(sizesLock);
    sizes = {ForHost(control->GetEffectiveSize()), ForHost(control->minimalSize)};
}

std::optional<YPluginEditor::Sizes> YPluginEditor::ReadSizes() const
{
    const std::lock_guard guard(sizesLock);
    return sizes;
}
