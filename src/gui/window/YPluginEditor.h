#pragma once

#include "gui/window/YControl.h"
#include "plugin/YEditWatch.h"
#include "plugin/YEditorLink.h"

#include <mutex>

class YAudioPlugin;

// The window of a plug-in inside its host. A plug-in owns one of a derived class, which fills the window; it
// is destroyed with the plug-in, on the GUI thread.
class YPluginEditor : public YEditorLink {
public:
    // The window itself.
    class YEditor : public YControl {
    public:
        YEditor(const YString& name, YPluginEditor& editor);

        void UpdateWindowRect() override;
        void OnResize(YSize oldSize, YSize newSize) override;
        void OnTimer() override;
        void BeforeInput() override;
        const YEditorLink* FindPluginEditor() const override { return &editor; }

        int32_t ticksToFit = 0; // while the host's window may yet appear

    private:
        void FitToHost();
        bool IsHostVisible() const;
        void CloseWithHost();

        YPluginEditor& editor;
        int32_t ticksToClose = 0; // the windows beside it, once the host's is hidden
    };

    // The content size is the least one, in the style's units.
    explicit YPluginEditor(YAudioPlugin& plugin, YSize contentSize = {});
    virtual ~YPluginEditor() noexcept(false);

    // ---- On the host's threads

    std::optional<YEditorSize> GetSize() override;
    std::optional<YEditorSize> GetMinimalSize() const override;
    bool Open(void* parentWindow) override;
    void Close() override;
    void TakeHostSize(const YEditorSize& size) override;
    void ResizeParentWindow(const YEditorSize& size) override;
    bool HandleKey(const YHostKey& key) override;

    // ---- On the GUI thread

    YEditor* GetControl() const { return control.get(); } // null before it is made
    void ChangeEditorSize(YSize size); // the host follows
    void RecreateEditorContents();

protected:
    // The hooks run on the GUI thread, with no lock of the plug-in held, and start no modal run.
    virtual void InitializeGUI(); // for the first editor of the process
    virtual std::unique_ptr<YEditor> CreateEditorControl(const YString& name);
    virtual void CreateEditorContents(YControl& window) = 0;
    virtual void DestroyEditorContents() { } // before the controls go
    virtual void SetEditorVisible(bool visible);

    void DestroyEditor(); // for the destructor of a class that overrides DestroyEditorContents

    YAudioPlugin& plugin;

private:
    struct Sizes {
        YEditorSize present;
        YEditorSize minimal;
    };

    bool CreateEditor();
    void BuildWindow();
    void ApplyDefaultEditorSize();
    void Detach();
    void PublishSizes();
    void PostToWindow(void (*action)(YPluginEditor& editor, YSize size), const YEditorSize& size);
    std::optional<Sizes> ReadSizes() const;

    const YSize contentSize;
    YEditWatch editWatch;
    std::unique_ptr<YEditor> control;
    bool isTakingHostSize = false;
    const std::shared_ptr<YPluginEditor*> self = std::make_shared<YPluginEditor*>(this); // for posted calls

    mutable std::mutex sizesLock;
    std::optional<Sizes> sizes; // a copy for the host, who must not wait for the GUI thread
};

// Gives a window the events of a key that came through the host. Tells whether any was handled.
bool ProcessVSTKeyDown(const YHostKey& key, YControl& window);
