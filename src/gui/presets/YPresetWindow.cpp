/*
 * Shows a copy of the manager's library as a tree of folders and a list of the presets in the
 * selected one. A selection in the tree leads to Actualise, which has ListPresets fill the rows,
 * while Reload reads a new copy and carries the closed folders, the selection and the scroll
 * position over. The nodes, listedFolder and listedPresets all point into the copy, so they are
 * replaced along with it, and what has to survive is passed on as a path. While commandRunning is
 * set, Reload and Actualise do nothing, which keeps those pointers steady during a command.
 */
#include "gui/presets/YPresetWindow.h"

#include "core/text/Translation.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/lists/YListBox.h"
#include "gui/presets/OnlinePresetExchange.h"
#include "gui/trees/YTreeControlBase.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YSplitter.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "online/YPresetExchange.h"
#include "presets/PresetChanges.h"
#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"
#include "presets/YPresetTree.h"

namespace {

constexpr YSize kLeastListSize{150, 300};
constexpr int32_t kColumnGap = 10;

// Also under the scroll bar.
YLayout& AddRowBelow(YControl& control)
{
    YLayout& row = control.AddLayout<YLayoutBottom>();
    control.MoveLastLayoutTo(0);
    return row;
}

// The handler is fixed at compile time. The window passes instances of OnCommand, so a click goes
// through Run and not straight to the command.
template <auto handler>
YButton* AddCommand(YLayout& row, const char* name, const char* text, YStdIcon icon, YPresetWindow* window)
{
    auto& button = row.Add<YButton>(name, YContentData::CreateWithTextAndIcon(TranslateText(text), icon));
    button.tabStop = false;
    button.minimalSizeToLayoutRatio = true;
    button.OnClick.AddHandler<handler>(window);
    return &button;
}

void CollectClosedFolders(YPresetTree& node, std::vector<YFolderPath>& paths)
{
    // Folders without subfolders are skipped, as there is nothing to close. The search goes on
    // below closed folders, so that one closed inside another is remembered too.
    if (!node.open && node.HasChildren()) {
        paths.push_back(GetFolderPath(*node.folder));
    }
    for (int32_t i = 0; i < node.GetChildCount(); ++i) {
        CollectClosedFolders(node.GetChild(i), paths);
    }
}

YFolderPath GetNodePath(const YTreeNode* node)
{
    // No node gives the empty path, which FindNearestFolder takes as the root.
    return node ? GetFolderPath(*static_cast<const YPresetTree*>(node)->folder) : YFolderPath();
}

// The folder, or else the nearest above it that is left.
YXMLItem* FindNearestFolder(YXMLItem& root, YFolderPath path)
{
    // The path is a copy and loses its last part at each try: if the third of three folders is
    // gone, the second is tried, then the first. The empty path has to lead to the root, since
    // there is nothing left to pop after it.
    while (!FindFolder(root, path)) {
        path.pop_back();
    }
    return FindFolder(root, path);
}

YString MakeTitle(const YString& subject)
{
    const YString presets = TranslateText("Presets");
    return subject.IsEmpty() ? presets : presets + ": " + subject;
}

std::unique_ptr<YPresetTree> CreateNodes(YXMLItem& root)
{
    auto node = std::make_unique<YPresetTree>();
    node->LoadFromXml(root);
    return node;
}

} // namespace

YPresetWindow::YPresetWindow(YPresetManager& manager, YControl* ownerControl, const YString& subject)
    : YWindow(manager.key + "presets", MakeTitle(subject))
    , manager(manager)
    , library(std::make_shared<YPresetLibrary>(manager.GetLibrary()))
{
    SetOwner(ownerControl);
    SetHelp(TranslateText("<name>Preset management window</name> loads, saves and arranges your presets."));
    // This also reads the library, so it has to come before the tree is built from its root.
    CompressLibrary();
    OnExchangeDue.AddHandler<&YPresetWindow::OnCommand<&YPresetWindow::OnExchangePresets>>(this);

    auto& splitter = Add<YSplitter>("splitter");
    splitter.SetGridSize(2, 1);
    SetClientControl(&splitter);
    AddFolderTree(splitter);
    AddPresetList(splitter);
    splitter.SetCellControl(0, 0, folderTree);
    splitter.SetCellControl(1, 0, presetList);
    CreateCloseButtonRow(*this);
    presetList->SetFocus();

    YArray<YXMLItem*> presets;
    CollectPresetItems(library->root, presets);
    // The index counts the presets of all folders in the order they are collected. A negative one,
    // or one beyond the end, selects nothing.
    if (const int32_t index = manager.currentPresetIndex; index >= 0 && index < presets.GetCount()) {
        // Selected now, and remembered because LoadState may still bring another selection.
        pendingPreset = presets[index];
        SelectPreset(*pendingPreset);
    }
    Actualise();
}

YPresetWindow::~YPresetWindow() = default;

void YPresetWindow::Open(YControl& host)
{
    const YControlWatch self(this);
    ShowBeside(host);
    if (self && IsPresetExchangeDue(manager, library->root)) {
        // The handler goes through OnCommand, so the exchange counts as a command: no other can
        // start meanwhile, and the window reloads after it.
        OnExchangeDue.Post({this});
    }
}

// The user did not ask for it, so a failure is not told.
void YPresetWindow::OnExchangePresets(const YControlWatch&)
{
    if (IsWindowShown()) {
        // The guard catches the failure here, before Run could turn it into a message.
        RunGuarded("YPresetWindow::OnExchangePresets",
            [&] { PerformOnlinePresetExchange(manager, manager.exchangeURL, this); });
    }
}

void YPresetWindow::AddFolderTree(YControl& splitter)
{
    using Window = YPresetWindow;
    folderTree = &splitter.Add<YTreeControlT<YPresetTree>>("tree");
    folderTree->SetCaption(TranslateText("Folders"), YCaptionType::Small);
    folderTree->SetRootItem(CreateNodes(library->root));
    folderTree->OnSelect.AddHandler<&Window::Actualise>(this);
    folderTree->OnItemOpen.AddHandler<&Window::Actualise>(this); // closing may move the selection
    folderTree->SetHelp(
        TranslateText("<name>Folders tree</name> lets you organize your presets into any number of folders. "
                      "Use the buttons at the bottom to create, rename or delete subfolders."));

    YLayout& row = AddRowBelow(*folderTree);
    AddCommand<&Window::OnCommand<&Window::OnAddFolder>>(row, "add", "Add", YStdIcon::Add, this);
    subFolderButtons = {AddCommand<&Window::OnCommand<&Window::OnRenameFolder>>(
                            row, "rename", "Rename", YStdIcon::Process, this),
        AddCommand<&Window::OnCommand<&Window::OnDeleteFolder>>(
            row, "delete", "Delete", YStdIcon::Delete, this)};
    AddCommand<&Window::OnCommand<&Window::OnExportPresetDirectory>>(
        row, "export", "Export", YStdIcon::Save, this);
    AddCommand<&Window::OnCommand<&Window::OnImportPresetDirectory>>(
        row, "import", "Import", YStdIcon::Load, this);
}

void YPresetWindow::AddPresetList(YControl& splitter)
{
    using Window = YPresetWindow;
    // Double-click, Enter and the button share this one handler.
    constexpr auto load = &Window::OnCommand<&Window::OnLoadPreset>;
    presetList = &splitter.Add<YListBox>("listbox");
    presetList->SetCaption(TranslateText("Presets"), YCaptionType::Small);
    // A target may give text or a picture as the caption, so the height of the rows is measured.
    presetList->SetItemHeight(YListBox::kMeasuredHeight);
    presetList->SetComputeColumnCount(true);
    presetList->minClientSize = kLeastListSize;
    presetList->OnLeftDoubleClick.AddHandler<load>(this);
    presetList->OnEnterKey.AddHandler<load>(this);
    presetList->SetHelp(
        TranslateText("<name>Presets list</name> contains the presets of the selected folder. "
                      "<control>Double-click</control> a preset to load it, or use the "
                      "<control>Load</control> button. The buttons at the bottom of the list do the rest."));

    YLayout& row = AddRowBelow(*presetList);
    presetButtons.push_back(AddCommand<load>(row, "load", "Load", YStdIcon::Load, this));
    // Not among presetButtons, since adding works in an empty folder too.
    AddCommand<&Window::OnCommand<&Window::OnAddPreset>>(row, "add", "Add", YStdIcon::Add, this);
    presetButtons.push_back(AddCommand<&Window::OnCommand<&Window::OnReplacePreset>>(
        row, "replace", "Replace", YStdIcon::Process, this));
    presetButtons.push_back(AddCommand<&Window::OnCommand<&Window::OnDeletePreset>>(
        row, "delete", "Delete", YStdIcon::Delete, this));
}

// Whether the file can be written or not, the window shows it as it is: commands compare the two.
void YPresetWindow::CompressLibrary()
{
    if (!library->Read()) {
        return;
    }
    // The compression is tried on a copy, just to learn whether it gains anything. The change
    // itself is guarded, and the library is read again whether or not it worked, so what is shown
    // matches the file.
    if (YXMLItem trial = library->root; CompressPresets(trial) > 0) { // it may do some and yet answer 0
        RunGuarded("YPresetWindow::CompressLibrary", [&] { library->Change([] {}); });
        library->Read();
    }
}

void YPresetWindow::Reload()
{
    if (commandRunning) {
        return;
    }
    // A separate object, so that the old items stay valid while their paths are looked up in the
    // new root.
    auto present = std::make_shared<YPresetLibrary>(manager.GetLibrary());
    present->Read();

    const YWindowLock lock(*this);
    std::vector<YFolderPath> closed;
    CollectClosedFolders(*folderTree->GetRootItem(), closed);
    YXMLItem* selected = FindNearestFolder(present->root, GetNodePath(folderTree->GetSelectedItem()));
    YXMLItem* top = FindNearestFolder(present->root, GetNodePath(folderTree->GetFirstVisibleItem()));
    // The addresses differ between the two copies, so the old folder is compared by where its path
    // leads in the new one.
    const bool listsSameFolder =
        listedFolder && FindFolder(present->root, GetFolderPath(*listedFolder)) == selected;

    // Pointing to the new item tells ListPresets that the folder is the same, so it keeps the top
    // row; null makes it treat the folder as another one.
    listedFolder = listsSameFolder ? selected : nullptr;
    listedPresets.clear();
    pendingPreset = nullptr;
    // Without this, Actualise would find the same folder listed already and leave the rows as they
    // are.
    rowsOutdated = true;
    // The old nodes go before the library they point into is released in the next step. Moving the
    // pointer leaves the new items where they are, so selected and top remain valid.
    folderTree->SetRootItem(CreateNodes(present->root));
    library = std::move(present);

    for (const YFolderPath& path : closed) {
        // A folder that has gone has no node and is passed over.
        if (YPresetTree* node = FindNode(FindFolder(library->root, path))) {
            node->open = false;
        }
    }
    folderTree->SetSelectedItem(FindNode(selected));
    folderTree->Actualise();
    folderTree->SetFirstVisibleItem(FindNode(top));
    if (afterReload) {
        // Emptied as it is called, so it runs for one reload only. It comes after the old
        // selection is restored, to override it, and before the last Actualise, which lists the
        // folder it has chosen.
        std::exchange(afterReload, nullptr)();
    }
    folderTree->Actualise();
    Actualise();
}

void YPresetWindow::Actualise()
{
    // The tree is created before the list and its events lead here, so the list may not exist yet.
    if (!presetList || commandRunning) {
        return;
    }
    const YWindowLock lock(*this);
    if (!folderTree->GetSelectedItem()) {
        folderTree->SetSelectedItem(folderTree->GetRootItem());
    }
    YXMLItem& folder = *folderTree->GetSelectedItem()->folder;
    if (&folder == listedFolder && !rowsOutdated) {
        return;
    }
    rowsOutdated = false;
    // The order matters: ListPresets compares the folder with the previous listedFolder to decide
    // what to keep.
    ListPresets(folder);
    listedFolder = &folder;
    for (YButton* button : subFolderButtons) {
        button->SetEnabled(folder.GetParent() != nullptr);
    }
    for (YButton* button : presetButtons) {
        button->SetEnabled(!listedPresets.empty());
    }
}

void YPresetWindow::UpdateWindowRect()
{
    YWindow::UpdateWindowRect();
    Actualise();
    if (IsWindowStateLoaded()) {
        // Forgotten once the stored state is in, so that a later LoadState does not jump back to
        // this preset.
        pendingPreset = nullptr;
    }
}

// A window that is in use is measured again when its style has changed, and so are the rows.
void YPresetWindow::ComputeMinimalSize()
{
    // This only marks the rows. They are listed and measured anew by the next Actualise, such as
    // the one in UpdateWindowRect.
    rowsOutdated = rowsOutdated || (geometryUpdated && !IsMeasured());
    YWindow::ComputeMinimalSize();
}

// What the list has stored means the presets of the folder that the tree has stored.
void YPresetWindow::LoadState(YXMLItem& item)
{
    const YWindowLock lock(*this);
    // The state is loaded twice. The first pass leaves out the list and restores the tree, and
    // Actualise then lists its folder; the second leaves out the tree and restores the list, whose
    // stored selection now meets the right rows.
    for (YControl* leftOut : std::initializer_list<YControl*>{presetList, folderTree}) {
        leftOut->enableSaveState = false;
        YWindow::LoadState(item);
        leftOut->enableSaveState = true;
        Actualise();
    }
    if (pendingPreset) {
        SelectPreset(*std::exchange(pendingPreset, nullptr));
    }
}

YPresetTree* YPresetWindow::FindNode(const YXMLItem* folder) const
{
    return folder ? folderTree->GetRootItem()->FindByItem(*folder) : nullptr;
}

// The selection keeps its position. The same folder also keeps its top row, and a selection at its end.
void YPresetWindow::ListPresets(const YXMLItem& folder)
{
    // Both are read before the rows are removed, which would lose them.
    const int32_t current = presetList->GetCurrentIndex();
    const int32_t top = presetList->GetFirstVisible();
    presetList->RemoveAllItems();
    listedPresets.clear();

    YDrawerUsingStyle drawer(*presetList);
    int32_t widest = 0;
    YXMLItemIterator presets(folder, "preset");
    while (const YXMLItem* preset = presets.Next()) {
        // A preset with an empty caption gets no row. Row and pointer are added together, so a
        // row's index fits listedPresets but not always the folder: of three presets with the
        // second left out, row 1 is the third.
        if (YContentRef content = manager.target.GetPresetCaption(*preset, this)) {
            widest = std::max(widest, YContentPainter(*content, drawer).ComputeSize().x);
            presetList->GetItems().Add(std::make_unique<YListBoxItem>(std::move(content)));
            listedPresets.push_back(preset);
        }
    }
    presetList->columnWidth = widest + kColumnGap;
    presetList->Actualise();
    if (&folder == listedFolder) {
        presetList->SetFirstVisible(top);
        // After the last of five rows was deleted, position 4 becomes 3. An empty list gives -1.
        presetList->SetSelected(std::min(current, presetList->GetItemCount() - 1));
    } else {
        presetList->SetSelected(current);
    }
}

void YPresetWindow::SelectPreset(const YXMLItem& preset)
{
    YPresetTree* node = FindNode(preset.GetParent());
    for (YPresetTree* above = node->GetParent(); above; above = above->GetParent()) {
        above->open = true; // the tree cannot do it before it is laid out
    }
    folderTree->SetSelectedItem(node);
    folderTree->EnsureVisible(node);
    // Lists the folder just selected, so that the preset is searched for among its own rows. It is
    // found by address, so it has to be an item of the shown library.
    Actualise();
    presetList->SetSelected(
        static_cast<int32_t>(std::ranges::find(listedPresets, &preset) - listedPresets.begin()));
}

const YXMLItem* YPresetWindow::GetSelectedPreset() const
{
    // The row's index can be used directly, as ListPresets keeps one pointer for each row. An
    // empty list has no valid index and gives null, which the commands test for.
    return listedPresets.empty() ? nullptr : listedPresets[presetList->GetCurrentIndex()];
}
