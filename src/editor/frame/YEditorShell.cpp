/*
 * Ties the life of an adapter's editor to the host's window: the function given at construction
 * makes it, and later calls show, hide and dismantle it.
 */
#include "editor/frame/YEditorShell.h"

#include "core/text/Translation.h"
#include "core/text/YCharBuffer.h"
#include "editor/frame/YAdapterEditor.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/window/YWindows.h"
#include "io/module/Module.h"
#include "windows/Windows.h"

// The system's own box, which needs no style.
static void ShowWarningBox(const YString& text)
{
    MessageBoxW(nullptr, text.ToWideChars().GetWideChars(), nullptr, MB_ICONWARNING);
}

YEditorShell::YEditorShell(YAudioPlugin& plugin, YSize contentSize, Create create)
    : YPluginEditor(plugin, contentSize)
    , create(std::move(create))
{
}

YEditorShell::~YEditorShell()
{
    DestroyEditor();
    // Gives the object up without running its destructor, as its window no longer exists. Normally
    // the pointer is null by now and nothing happens.
    static_cast<void>(contents.release()); // still there only if the window system has gone first
}

void YEditorShell::InitializeGUI()
{
    try {
        InitializeYWindows(GetModuleInstance(), CreateConfiguredStyle());
    } catch (const YException&) {
        ShowWarningBox(
            TranslateText("Could not load required resources. The software hasn't been installed correctly. "
                          "Please reinstall it, and contact our support if that does not help."));
    }
}

void YEditorShell::CreateEditorContents(YControl& window)
{
    contents = create(window);
    // An embedded window is shown at once; any other waits for SetEditorVisible.
    if (window.IsEmbedded()) {
        contents->Show();
    } else {
        contents->Update(YEffectAdapterView::Everything); // the host asks for the size before it shows it
    }
}

void YEditorShell::DestroyEditorContents()
{
    // DestroyContents must precede the deletion, and a second call finds a null pointer.
    if (contents) {
        contents->DestroyContents();
        contents.reset();
    }
}

void YEditorShell::SetEditorVisible(bool visible)
{
    // The host may report visibility while there are no contents.
    if (contents) {
        visible ? contents->Show() : contents->Hide();
    }
}
