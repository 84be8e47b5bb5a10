/*
 * Ties the life of each live window to a token in one of the adapter's places. Adopt stores the
 * window, hands its token to the adapter and shows it. When a token dies, on whichever thread, it
 * marks the shared Link as dismissed and leaves the cancelling and deleting to the GUI thread. A
 * window that closes first has its place cleared by OnWindowClose.
 */
#include "editor/targets/YLiveWindows.h"

#include "adapter/YEffectAdapter.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YWindows.h"

// What a window and its token share.
struct YLiveWindow::Link {
    // Atomic, because a token may set it on one thread while the window reads it on another.
    std::atomic<bool> dismissed = false;

    // These belong to the GUI thread, and count while the window lives.
    YLiveWindow* window = nullptr;
    YLiveWindows* keeper = nullptr;
    const YEditorLink* editor = nullptr;
};

YLiveWindow::YLiveWindow(const YString& name, const YString& caption)
    : YWindow(name, caption)
    , link(std::make_shared<Link>())
{
    link->window = this;
    saveSubControlState = false;
}

// Posted tasks can hold the link longer than the window lives; the null tells them that it is
// gone.
YLiveWindow::~YLiveWindow() { link->window = nullptr; }

const YEditorLink* YLiveWindow::FindPluginEditor() const { return link->editor; }

bool YLiveWindow::IsDismissed() const { return link->dismissed; }

class YLiveWindows::Token : public YObject {
public:
    explicit Token(const YLiveWindow& window)
        : link(window.link)
    {
    }

    ~Token() override
    {
        link->dismissed = true;
        // The task captures its own copy of the shared link, since the token no longer exists when
        // it runs.
        YGUIThread::Post([link = link] {
            if (link->window) {
                link->window->CancelWindow();
            }
            // A handler of the window may still be on the stack here, so the deletion waits for
            // the outermost loop. The window is tested again there, as it may have died in
            // between.
            YWindows::RunFromOutermostLoop([link] {
                if (link->window) {
                    link->keeper->Delete(*link->window);
                }
            });
        });
    }

private:
    const std::shared_ptr<YLiveWindow::Link> link;
};

YLiveWindow& YLiveWindows::Adopt(Place& place, std::unique_ptr<YLiveWindow> window)
{
    // Another thread may have taken its token, and not deleted it yet. Its closing must leave the new one be.
    if (YLiveWindow* const last = Find(place)) {
        // OnWindowClose passes over dismissed windows, so the mark has to come before the
        // cancelling.
        last->link->dismissed = true;
        last->CancelWindow(); // it saves its place, which the new one takes
    }
    YLiveWindow& adopted = *entries.emplace_back(&place, std::move(window)).window;
    adopted.link->keeper = this;
    adopted.link->editor = adapter.GetEditor();
    adopted.OnClose.AddHandler<&YLiveWindows::OnWindowClose>(this);
    adapter.SetWindow(place, std::make_unique<Token>(adopted));
    adopted.ShowWindow();
    adopted.Activate();
    return adopted;
}

YLiveWindow* YLiveWindows::Find(const Place& place) const
{
    const auto found = std::ranges::find_if(
        entries, [&](const Entry& entry) { return entry.place == &place && !entry.window->IsDismissed(); });
    return found == entries.end() ? nullptr : found->window.get();
}

void YLiveWindows::Update(uint32_t parts)
{
    for (const Entry& entry : entries) {
        RunGuarded("YLiveWindow::Update", [&] { entry.window->Update(parts); });
    }
}

void YLiveWindows::CloseWindows()
{
    // The list is emptied first, so handlers that run during the cancelling find no entries. The
    // windows live on in the temporary until the loop ends.
    for (const Entry& entry : std::exchange(entries, {})) {
        if (!entry.window->IsDismissed()) {
            adapter.SetWindow(*entry.place, nullptr);
        }
        entry.window->CancelWindow();
    }
}

void YLiveWindows::OnWindowClose(YOnNotifyParams& closing)
{
    for (const Entry& entry : entries) {
        const YLiveWindow& window = *entry.window;
        if (&window == closing.sender && !window.outlivesClosing && !window.IsDismissed()) {
            adapter.SetWindow(*entry.place, nullptr);
        }
    }
}

void YLiveWindows::Delete(const YLiveWindow& window)
{
    const auto found =
        std::ranges::find(entries, &window, [](const Entry& entry) { return entry.window.get(); });
    const std::unique_ptr<YLiveWindow> deleted = std::move(found->window); // once the list is whole again
    entries.erase(found);
}
