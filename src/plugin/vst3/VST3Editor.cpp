/*
 * Shows the plug-in's editor in an X11 window of a VST 3 host and keeps both in agreement about
 * its size. createView makes a view, attached opens the editor and makes the view the adapter's
 * attachedView, and removed undoes this. Meanwhile a timer on the host's run loop lets the
 * messenger deliver on the host's thread. Sizes travel both ways: onSize brings the host's to the
 * editor, ChangeEditorSize takes the plug-in's to the host, and hostSize, askedSize and isAsking
 * tell an answer from a new wish.
 */
#include "core/YException.h"
#include "plugin/YEditorLink.h"
#include "plugin/YHostMessenger.h"
#include "plugin/vst3/YAudioPluginVST3Adapter.h"

#include "vst3/IPlugView.h"
#include "vst3/IRunLoop.h"

#include <string_view>

// The view of a VST 3 effect. Hosts call it on their GUI thread.

using namespace Steinberg;

namespace {

// At 20 ms the messenger gets about 50 chances a second to deliver.
constexpr uint64_t kTimerMilliseconds = 20;

// An object with one interface, which deletes itself with its last reference.
template <typename Interface> class Counted : public Interface {
public:
    // release deletes through a pointer to Counted, so the destructor must be virtual for that of
    // the derived class to run.
    virtual ~Counted() = default;

    Result queryInterface(const char* interfaceId, void** object) override
    {
        if (Interface::iid != interfaceId && FUnknown::iid != interfaceId) {
            *object = nullptr;
            return Result::NoInterface;
        }
        *object = static_cast<Interface*>(this);
        // The caller gets a reference of its own and has to release it. The refusal above leaves
        // the count alone.
        addRef();
        return Result::Success;
    }
    uint32_t addRef() override { return ++references; }
    uint32_t release() override
    {
        // Kept in a local, because the member is gone after the deletion. The atomic decrement
        // lets exactly one caller see zero.
        const uint32_t left = --references;
        if (left == 0) {
            delete this;
        }
        return left;
    }

private:
    // A new object belongs to whoever made it, so a Reference takes it over without addRef.
    std::atomic<uint32_t> references = 1;
};

// A host may keep it and call it after the view is gone.
class Timer final : public Counted<Linux::ITimerHandler> {
public:
    void onTimer() override
    {
        if (messenger) {
            messenger->DeliverOnHostThread();
        }
    }

    // StopTimer sets this to null before it lets go, so that a late tick does nothing.
    YHostMessenger* messenger = nullptr;
};

struct Release {
    void operator()(FUnknown* object) const { object->release(); }
};
// Owns one reference and releases it at the end. It never adds one, so it must be given a
// reference that is already counted.
template <typename Interface> using Reference = std::unique_ptr<Interface, Release>;

Result ResultOf(bool hasWorked) { return hasWorked ? Result::Success : Result::False; }

} // namespace

// An editor has at most one attached view, but a host may hold several views. The one that the
// adapter points to is the attached one.
class YAudioPluginVST3Adapter::YEditor final : public Counted<IPlugView> {
public:
    YEditor(YAudioPluginVST3Adapter& adapter, YEditorLink& editor)
        : adapter(adapter)
        , editor(editor)
    {
        // The host may release the effect before the view. This reference keeps the adapter, and
        // the plug-in with its editor, until the destructor has run.
        adapter.addRef();
    }
    ~YEditor() override
    {
        // Closes the editor if the host has not done so, and does nothing otherwise. It must come
        // before the release, which may destroy the adapter that removed still uses.
        removed();
        adapter.release();
    }

    Result isPlatformTypeSupported(const char* type) override
    {
        return ResultOf(type && std::string_view(type) == "X11EmbedWindowID");
    }
    Result setFrame(IPlugFrame* newFrame) override
    {
        // Kept without a reference, so the host has to replace it or set null before the frame
        // goes. StartTimer needs it, so it should be set before attached.
        frame = newFrame;
        return Result::Success;
    }
    Result attached(void* parent, const char* type) override;
    Result removed() override;

    Result onWheel(float) override { return Result::False; }
    Result onFocus(uint8_t) override { return Result::False; }
    Result onKeyDown(char16_t character, int16_t key, int16_t) override
    {
        return HandleKey({character, key, true});
    }
    Result onKeyUp(char16_t character, int16_t key, int16_t) override
    {
        return HandleKey({character, key, false});
    }

    Result canResize() override { return Result::Success; }
    Result getSize(ViewRect* rect) override;
    Result checkSizeConstraint(ViewRect* rect) override;
    Result onSize(ViewRect* rect) override;
    bool AskForSize(const YEditorSize& size);

private:
    // The adapter's pointer is the only record of this, so a view whose place another has taken
    // counts as detached at once.
    bool IsAttached() const { return adapter.attachedView == this; }
    void StartTimer();
    void StopTimer();
    Result HandleKey(const YHostKey& key);

    YAudioPluginVST3Adapter& adapter;
    YEditorLink& editor;
    IPlugFrame* frame = nullptr;
    Reference<Linux::IRunLoop> runLoop; // while the timer runs
    Reference<Timer> timer;

    YEditorSize hostSize; // as the host knows it
    std::optional<YEditorSize> askedSize; // until the host has answered
    bool isAsking = false; // inside the host's resizeView
};

Result YAudioPluginVST3Adapter::YEditor::attached(void* parent, const char* /*type*/)
{
    // The editor can be open in one window only, so a view that still has it gives it up first,
    // even if it is this one.
    if (adapter.attachedView) {
        adapter.attachedView->removed();
    }
    RunGuarded("YAudioPluginVST3Adapter::YEditor::attached", [&] {
        if (editor.Open(parent)) {
            // Set only after Open has worked. The result is read from here, so a failed opening is
            // reported as False.
            adapter.attachedView = this;
            hostSize = *editor.GetSize();
            StartTimer();
        }
    });
    return ResultOf(IsAttached());
}

Result YAudioPluginVST3Adapter::YEditor::removed()
{
    // A second call, or one to a view that never opened the editor, changes nothing. The
    // destructor relies on that.
    if (!IsAttached()) {
        return Result::False;
    }
    // Cleared before the editor closes, so that keys and size wishes that arrive during the
    // closing find no attached view.
    adapter.attachedView = nullptr;
    askedSize.reset();
    StopTimer();
    RunGuarded("YAudioPluginVST3Adapter::YEditor::removed", [this] { editor.Close(); });
    // The timer no longer ticks, so this is the last delivery for this view. createView has
    // checked that there is a host adapter.
    adapter.plugin->GetHostAdapter()->DeliverTheRest();
    return Result::Success;
}

void YAudioPluginVST3Adapter::YEditor::StartTimer()
{
    void* found = nullptr;
    // A frame without a run loop is no error: the editor then works without the timer.
    if (!frame || frame->queryInterface(Linux::IRunLoop::iid.bytes, &found) != Result::Success || !found) {
        return;
    }
    // queryInterface has already counted this reference, and runLoop takes it over.
    runLoop.reset(static_cast<Linux::IRunLoop*>(found));
    timer.reset(new Timer);
    timer->messenger = adapter.plugin->GetHostAdapter();
    runLoop->registerTimer(timer.get(), kTimerMilliseconds);
}

void YAudioPluginVST3Adapter::YEditor::StopTimer()
{
    // runLoop and timer are set and cleared together, so one test covers both.
    if (runLoop) {
        timer->messenger = nullptr;
        runLoop->unregisterTimer(timer.get());
        timer.reset();
        runLoop.reset();
    }
}

Result YAudioPluginVST3Adapter::YEditor::HandleKey(const YHostKey& key)
{
    bool isHandled = false;
    RunGuarded("ProcessVSTKeyDown", [&] { isHandled = IsAttached() && editor.HandleKey(key); });
    return ResultOf(isHandled);
}

// ---- Sizes

// A host that is asked for a size compares it with the one that the view has.
Result YAudioPluginVST3Adapter::YEditor::getSize(ViewRect* rect)
{
    std::optional<YEditorSize> size;
    RunGuarded(
        "YAudioPluginVST3Adapter::YEditor::YEditor", [&] { size = isAsking ? hostSize : editor.GetSize(); });
    if (size && rect) {
        *rect = {0, 0, size->width, size->height};
    }
    return ResultOf(size && rect);
}

Result YAudioPluginVST3Adapter::YEditor::checkSizeConstraint(ViewRect* rect)
{
    const std::optional<YEditorSize> least = editor.GetMinimalSize();
    // Only enlarges, and keeps the top left corner. With a least size of 400 x 300, the rectangle
    // 100, 50, 300, 500 gets 500 as its right edge and keeps 500 as its bottom, since 350 would
    // do.
    if (least && rect) {
        rect->right = std::max(rect->right, rect->left + least->width);
        rect->bottom = std::max(rect->bottom, rect->top + least->height);
    }
    return ResultOf(least && rect);
}

Result YAudioPluginVST3Adapter::YEditor::onSize(ViewRect* rect)
{
    if (!rect || !editor.GetMinimalSize()) {
        return Result::False;
    }
    const YEditorSize size{rect->right - rect->left, rect->bottom - rect->top};

    // Some hosts tell the old size once more before the new one.
    if (isAsking && size == hostSize) {
        return Result::Success;
    }
    hostSize = size;
    // The wish is used up in any case. If the editor asked for 1000 x 600 and gets just that, it
    // need not be told; if it gets 900 x 600, or had not asked at all, it must adapt.
    if (std::exchange(askedSize, {}) != size) {
        RunGuarded("YAudioPluginVST3Adapter::YEditor::YEditor", [&] { editor.TakeHostSize(size); });
    }
    return Result::Success;
}

bool YAudioPluginVST3Adapter::YEditor::AskForSize(const YEditorSize& size)
{
    if (!frame) {
        return false;
    }
    // A wish from inside the host's resizeView is not passed on, so calls cannot nest, and a size
    // that the host already has needs no call.
    if (isAsking || size == hostSize) {
        return true;
    }
    addRef(); // the host may close the editor meanwhile
    // Gives the reference back on return. Without it, isAsking could be written below into a view
    // that is already deleted.
    const Reference<YEditor> self(this);
    ViewRect rect{0, 0, size.width, size.height};
    // Must be set before resizeView, since the host may call onSize from inside it. A host that
    // answers later finds it still set.
    askedSize = size;
    isAsking = true;
    frame->resizeView(this, &rect);
    isAsking = false;
    // True says that there was a host to ask, not that it agreed.
    return true;
}

// ---- The adapter's side

IPlugView* YAudioPluginVST3Adapter::createView(const char* name)
{
    YEditorLink* const editor = plugin->GetEditor();
    const bool isWanted = name && std::string_view(name) == "editor";
    // The view's first reference goes to the host. There is no view for another name, without an
    // editor, or while the plug-in has no host adapter, which initialize sets.
    return isWanted && editor && plugin->GetHostAdapter() ? new (std::nothrow) YEditor(*this, *editor)
                                                          : nullptr;
}

bool YAudioPluginVST3Adapter::ChangeEditorSize(const YEditorSize& size)
{
    return attachedView && attachedView->AskForSize(size);
}
