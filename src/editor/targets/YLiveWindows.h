#pragma once

#include "editor/frame/YAdapterEditor.h"
#include "gui/window/YWindow.h"

#include <vector>

using YEffectAdapter = YAudioEffectPluginToAudioPluginAdapter;

// A window beside the editor that edits settings of the plug-in while it plays. It blocks nothing, and keeps
// no state but its place.
class YLiveWindow : public YWindow {
public:
    YLiveWindow(const YString& name, const YString& caption);
    ~YLiveWindow() override;

    // The parts of YEffectAdapterView. It also comes while the window is closed or dismissed, and from the
    // modal runs of its own handlers; it starts none.
    virtual void Update(uint32_t parts) = 0;

    const YEditorLink* FindPluginEditor() const override;

    // It is about to be deleted, and long work gives up. True at once, whichever thread has caused it.
    bool IsDismissed() const;

protected:
    bool outlivesClosing = false; // it then stays, hidden, until it is dismissed

private:
    friend class YLiveWindows;
    struct Link;

    const std::shared_ptr<Link> link;
};

// Owns those windows for an editor. The adapter holds only a token of each in one of its places, such as
// `modulatorEditors[0]`: any thread may delete that, and so dismisses the window. A dismissed window is
// cancelled with its dialogs, and deleted once no handler runs.
class YLiveWindows : public YEditorPart {
public:
    using Place = std::unique_ptr<YObject>;

    explicit YLiveWindows(YEffectAdapter& adapter)
        : adapter(adapter)
    {
    }

    // Makes and shows one, which dismisses the last one of that place.
    template <typename Window, typename... Arguments> Window& Open(Place& place, Arguments&&... arguments)
    {
        return static_cast<Window&>(
            Adopt(place, std::make_unique<Window>(std::forward<Arguments>(arguments)...)));
    }

    YLiveWindow* Find(const Place& place) const; // null when it has none, or only dismissed ones

    void Update(uint32_t parts) override;
    void CloseWindows() override;

private:
    class Token;
    struct Entry {
        Place* place;
        std::unique_ptr<YLiveWindow> window;
    };

    YLiveWindow& Adopt(Place& place, std::unique_ptr<YLiveWindow> window);
    void OnWindowClose(YOnNotifyParams& closing);
    void Delete(const YLiveWindow& window);

    YEffectAdapter& adapter;
    std::vector<Entry> entries;
};
