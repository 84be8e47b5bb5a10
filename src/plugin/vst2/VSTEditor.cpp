/*
 * Connects the host's editor calls to the plug-in's editor link and lets waiting messages be
 * delivered from the host's idle calls. CreateEditor hands the base class a YEditor if the plug-in
 * has an editor at all. Its `isOpen` is set by open and cleared by close, and idle, keys and
 * resizing do nothing while it is false.
 */
#include "core/YException.h"
#include "plugin/YEditorLink.h"
#include "plugin/YHostMessenger.h"
#include "plugin/vst2/YAudioPluginVSTAdapter.h"

// The editor of a VST 2 effect.

namespace Vst2 {

class YAudioPluginVSTAdapter::YEditor final : public AEffEditor {
public:
    YEditor(YEditorLink& editor, YHostMessenger& messenger)
        : editor(editor)
        , messenger(messenger)
    {
    }

    bool getRect(ERect** result) override
    {
        // Stays empty when GetSize fails, so the host gets false and no old rectangle.
        std::optional<YEditorSize> size;
        RunGuarded("YAudioPluginVSTAdapter::YEditor::getRect", [&] { size = editor.GetSize(); });
        if (!size || !result) {
            return false;
        }
        // The host's rectangle has 16-bit sides; a longer one stops at 32767 instead of turning
        // negative.
        const auto narrow = [](int32_t length) { return static_cast<int16_t>(std::min(length, INT16_MAX)); };
        rectangle = {.top = 0, .left = 0, .bottom = narrow(size->height), .right = narrow(size->width)};
        *result = &rectangle;
        return true;
    }

    bool open(void* parentWindow) override
    {
        RunGuarded("YAudioPluginVSTAdapter::YEditor::open", [&] { isOpen = editor.Open(parentWindow); });
        return isOpen;
    }

    void close() override
    {
        // The exchange makes a second close do nothing, and clears the flag before the editor
        // goes, so that idle and keys stay away from it meanwhile.
        if (isOpen.exchange(false)) {
            RunGuarded("YAudioPluginVSTAdapter::YEditor::close", [this] { editor.Close(); });
            messenger.DeliverTheRest();
        }
    }

    void idle() override
    {
        if (isOpen) {
            messenger.DeliverOnHostThread();
        }
    }

    bool onKeyDown(const VstKeyCode& key) override
    {
        return HandleKey({key.character, key.virtualKey, true});
    }
    bool onKeyUp(const VstKeyCode& key) override { return HandleKey({key.character, key.virtualKey, false}); }

    std::atomic<bool> isOpen = false;

private:
    bool HandleKey(const YHostKey& key)
    {
        bool isHandled = false;
        RunGuarded("ProcessVSTKeyDown", [&] { isHandled = isOpen && editor.HandleKey(key); });
        return isHandled;
    }

    YEditorLink& editor;
    YHostMessenger& messenger;
    ERect rectangle{}; // the host reads it until it asks again
};

void YAudioPluginVSTAdapter::CreateEditor()
{
    if (YEditorLink* const link = plugin->GetEditor()) {
        setEditor(std::make_unique<YEditor>(*link, *plugin->GetHostAdapter()));
    }
}

bool YAudioPluginVSTAdapter::ChangeEditorSize(const YEditorSize& size)
{
    // The cast relies on CreateEditor having set the editor, which is a YEditor.
    const auto* const view = static_cast<YEditor*>(getEditor());
    if (!view || !view->isOpen) {
        return false;
    }
    // If the host doesn't resize its window, the link resizes the parent window itself; the answer
    // is true either way.
    if (!sizeWindow(size.width, size.height)) {
        plugin->GetEditor()->ResizeParentWindow(size);
    }
    return true;
}

} // namespace Vst2
