/*
 * Adds preset buttons to the caption of a host control and carries out what they do. Each button
 * stores a plain function that receives the manager and the host: it steps through the presets,
 * loads or mixes a random one, shows a menu or opens the preset window. That window is owned by
 * the manager, while a list attached to the host deletes it when the host goes first.
 */
#include "gui/presets/PresetBar.h"

#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "gui/dialogs/Messages.h"
#include "gui/lists/YMenu.h"
#include "gui/presets/YPresetWindow.h"
#include "gui/window/YCaptionButton.h"
#include "plugin/HeldKeys.h"
#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

namespace {

// Binds a function to a manager and a host, so that one class serves all buttons here. It keeps
// references, so both must exist whenever the button can be clicked. The action is a plain
// function pointer: a lambda passed for it cannot capture anything.
class YPresetButton : public YCaptionButton {
public:
    using Action = void (*)(YPresetManager& manager, YControl& host);

    YPresetButton(
        const char* name, YContentRef content, YPresetManager& manager, YControl& host, Action action)
        : YCaptionButton(name, std::move(content))
        , manager(manager)
        , host(host)
        , action(action)
    {
        OnClick.AddHandler<&YPresetButton::Perform>(this);
    }

private:
    void Perform() { action(manager, host); }

    YPresetManager& manager;
    YControl& host;
    const Action action;
};

// The help arrives untranslated and is translated here, whereas a text inside the content must
// already be translated by the caller.
YCaptionButton& AddButton(YPresetManager& manager, YControl& host, const char* name, YContentRef content,
    const char* help, YPresetButton::Action action)
{
    auto button = std::make_unique<YPresetButton>(name, std::move(content), manager, host, action);
    button->help = TranslateText(help);
    return host.AddCaptionButton(std::move(button));
}

void OnPresetsButton(YPresetManager& manager, YControl& host)
{
    if (HeldKeys & YKey::Ctrl) {
        manager.LoadRandomPreset(&host);
    } else {
        OpenPresetWindow(manager, host);
    }
}

void OnPresetsButtonMenu(YPresetManager& manager, YControl& host)
{
    // True comes back when the user picks the edit row, but also when the library could not be
    // read, so the window opens in both cases.
    if (ShowPresetMenu(manager, host)) {
        OpenPresetWindow(manager, host);
    }
}

// Empty for the editor as a whole.
YString DescribeHost(const YControl& host)
{
    if (host.pluginEditorWindow) {
        return {};
    }
    // Only a control inside an ordinary window is prefixed with the caption of that window. A
    // control "Filter" in a window "Synth" gives "Synth - Filter"; if either caption is empty,
    // joining them leaves just the other, without a dash.
    const bool standsInWindow = !host.IsWindow() && !host.root->pluginEditorWindow;
    const YString window = standsInWindow ? host.root->caption : YString();
    return window.IsEmpty() || host.caption.IsEmpty() ? window + host.caption : window + " - " + host.caption;
}

// Hangs on a host and takes the preset windows along that were opened over it: their managers may live on
// long after the GUI thread has ended.
class YHostedPresetWindows : public YObject {
public:
    // Creates the list on first use and finds it under the same tag later, so a host has one list
    // for all managers that open windows over it.
    static YHostedPresetWindows& Of(YControl& host)
    {
        constexpr int32_t kTag = MakeTag("PRSW");
        if (!host.attachments.Find(kTag)) {
            host.attachments.Attach(kTag, AttachmentSlot(std::make_unique<YHostedPresetWindows>()));
        }
        return *host.attachments.Find(kTag)->GetObject<YHostedPresetWindows>();
    }

    ~YHostedPresetWindows() override
    {
        // A window that was closed or replaced has an empty watch, and its entry is skipped
        // without touching the manager pointer, which may no longer be valid. This also spares a
        // newer window that the same manager has opened over another host.
        for (const Entry& entry : entries) {
            if (entry.window) { // so its manager lives too
                entry.manager->presetWindow.reset();
            }
        }
    }

    void Add(YPresetManager& manager, YControl& window)
    {
        // Entries whose window is gone are dropped first, so opening windows again and again does
        // not make the list grow.
        std::erase_if(entries, [](const Entry& entry) { return !entry.window; });
        entries.push_back({&manager, YControlWatch(&window)});
    }

private:
    struct Entry {
        YPresetManager* manager;
        YControlWatch window;
    };
    std::vector<Entry> entries;
};

} // namespace

YCaptionButton& CreatePresetBar(
    YPresetManager& manager, YControl& host, YPresetNavigation navigation, YPresetsClick click)
{
    const bool navigates = navigation == YPresetNavigation::With;
    YContentRef content = navigates
        ? YContentData::CreateWithTextAndIcon(TranslateText("Presets"), YStdIcon::Process)
        : YContentData::CreateWithStdIcon(YStdIcon::Process);
    YCaptionButton& presets = AddButton(manager, host, "presetbutton", std::move(content),
        "<name>Presets button</name> displays the window where you load and manage presets. Hold "
        "<control>Ctrl</control> to load a random preset instead.",
        click == YPresetsClick::OpensMenu ? OnPresetsButtonMenu : OnPresetsButton);

    // The button added last gets the separator: the presets button when it stands alone, otherwise
    // the one for the next preset.
    YCaptionButton* last = &presets;
    if (navigates) {
        AddButton(manager, host, "presetprevious", YContentData::CreateWithStdIcon(YStdIcon::Left),
            "<name><img icon=left> button</name> loads the previous preset.",
            [](YPresetManager& stepped, YControl& owner) { stepped.LoadPresetAtOffset(&owner, -1); });
        last = &AddButton(manager, host, "presetnext", YContentData::CreateWithStdIcon(YStdIcon::Right),
            "<name><img icon=right> button</name> loads the next preset.",
            [](YPresetManager& stepped, YControl& owner) { stepped.LoadPresetAtOffset(&owner, 1); });
    }
    last->separatorBefore = true; // captions are filled from the right, so the gap follows the bar
    return presets;
}

void CreateRandomButton(YPresetManager& manager, YControl& host)
{
    YCaptionButton& button =
        AddButton(manager, host, "Random", YContentData::CreateWithText(TranslateText("Random")),
            "<name>Random button</name> generates random settings using existing presets.", MixPresets);
    button.separatorBefore = true;
}

void MixPresets(YPresetManager& manager, YControl& host)
{
    // The host may go while the presets are mixed, so it is checked again before a message is
    // opened over it. A result of 0 is taken to mean that there were too few presets.
    const YControlWatch watch(&host);
    if (manager.RandomizeFromPresets() == 0 && watch) {
        TellThatPresetsAreMissing(host);
    }
}

void TellThatPresetsAreMissing(YControl& host)
{
    ShowInformationMessage(
        TranslateText("Random settings are a mixture of presets. Save at least two presets first."), &host);
}

void OpenPresetWindow(YPresetManager& manager, YControl& host, const YString& subject)
{
    auto* const last = dynamic_cast<YPresetWindow*>(manager.presetWindow.get());
    // While a command runs, the existing window stays and is only brought forward; the new host
    // and subject are then ignored.
    if (last && last->IsCommandRunning()) {
        last->Activate();
        return;
    }
    auto created =
        std::make_unique<YPresetWindow>(manager, &host, subject.IsEmpty() ? DescribeHost(host) : subject);
    YPresetWindow& window = *created;
    if (last) {
        last->CancelWindow(); // it stores its place and its folders, which the new one takes
    }
    // The assignment deletes the previous window. Its watch is therefore empty by the time Add
    // sweeps the list of this host, and only the new window remains there for this manager.
    manager.presetWindow = std::move(created);
    YHostedPresetWindows::Of(host).Add(manager, window);
    window.Open(host);
}

bool ShowPresetMenu(YPresetManager& manager, YControl& host)
{
    // Ids below 100000 are indices into the list of presets, and the two commands take 100000 and
    // 100001. The limit in the loop keeps an index from ever reaching them.
    constexpr int64_t kMostPresets = 100000, kEdit = kMostPresets, kAdd = kEdit + 1;

    // The pointers collected below lead into this library, so it must stay alive until the chosen
    // preset has been loaded.
    YPresetLibrary library = manager.GetLibrary();
    if (!library.Read()) {
        return true;
    }
    YMenu menu;
    std::vector<const YXMLItem*> presets;
    for (const YXMLItem* item : library.root.GetSubItems()) {
        if (CompareNoCase(item->GetName(), "preset") == 0 && std::ssize(presets) < kMostPresets) {
            const YContentRef caption = manager.target.GetPresetCaption(*item, &host);
            // The id is the size before the item is added, hence its index: the third preset gets
            // 2, even if elements of other names stand between. A row must have a content, so a
            // missing caption is replaced by an empty one.
            menu.AddItem(caption ? caption : YContentRef::Create(), std::ssize(presets));
            presets.push_back(item);
        }
    }
    menu.AddItem("Add", YStdIcon::Add, kAdd);
    menu.AddItem("Edit", TranslateText("Shows a preset editor providing additional features."),
        YStdIcon::Process, kEdit);
    menu.AddItem("Close", TranslateText("Closes this menu."), YStdIcon::Close, YMenu::kNothingChosen);

    const YControlWatch owner(&host);
    // The host can be deleted while the menu is open. In that case nothing after this line may use
    // it, whatever was chosen.
    if (menu.ShowModal(&host) != YModalValue::OK || !owner) {
        return false;
    }
    if (menu.chosenId == kAdd) {
        manager.SaveNewPreset();
    } else if (menu.chosenId >= 0 && menu.chosenId < std::ssize(presets)) {
        manager.LoadPresetItem(*presets[menu.chosenId], &host);
    }
    return menu.chosenId == kEdit;
}
