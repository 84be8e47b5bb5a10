#pragma once

#include "gui/window/YPluginEditor.h"

#include <functional>

class YAdapterEditor;

// Puts the editor of an adapter into a host's window, in the user's style, and tells it when it is shown.
class YEditorShell final : public YPluginEditor {
public:
    using Create = std::function<std::unique_ptr<YAdapterEditor>(YControl& window)>;

    YEditorShell(YAudioPlugin& plugin, YSize contentSize, Create create);
    ~YEditorShell() override;

private:
    void InitializeGUI() override;
    void CreateEditorContents(YControl& window) override;
    void DestroyEditorContents() override;
    void SetEditorVisible(bool visible) override;

    const Create create;
    std::unique_ptr<YAdapterEditor> contents;
};
