#include "gui/generators/YBandClipboardManager.h"

#include "core/Clipboard.h"
#include "core/files/Paths.h"
#include "core/text/Translation.h"
#include "core/text/YFormatter.h"
#include "gui/dialogs/Messages.h"
#include "gui/dialogs/YFileDialog.h"
#include "gui/generators/YEqualizerBandGraph.h"
#include "gui/window/YCaptionButton.h"
#include "io/streams/YMemoryStream.h"
#include "io/streams/YStdFileStream.h"
#include "io/xml/XMLDocuments.h"
#include "io/xml/YStoreContext.h"

namespace {

constexpr char kName[] = "EqBand"; // of the document and of the clipboard's format

std::optional<YString> ChooseFile(YControl& owner, YFileDialogMode mode, const char* caption)
{
    return AskForFile(owner, YString(kName) + "io", mode, TranslateText(caption),
        CreateFileFilters("Equalizer band", "yeqb"));
}

} // namespace

template <auto handler> YCaptionButton& YBandClipboardManager::AddButton(const YString& name, YStdIcon icon)
{
    YCaptionButton& button = window.AddCaptionButton(
        std::make_unique<YCaptionButton>(name, YContentData::CreateWithStdIcon(icon)));
    button.OnClick.AddHandler<handler>(this);
    return button;
}

void YBandClipboardManager::CreateButtons(Buttons wanted)
{
    YCaptionButton* last = nullptr;
    if (wanted.copyAndPaste) {
        AddButton<&YBandClipboardManager::OnCopy>("copy", YStdIcon::ClipboardCopy);
        last = &AddButton<&YBandClipboardManager::OnPaste>("paste", YStdIcon::ClipboardPaste);
    }
    if (wanted.loadAndSave) {
        AddButton<&YBandClipboardManager::OnLoad>("load", YStdIcon::Load);
        last = &AddButton<&YBandClipboardManager::OnSave>("save", YStdIcon::Save);
    }
    if (last) {
        last->separatorBefore = true;
    }
}

void YBandClipboardManager::OnCopy()
{
    RunGuarded("YBandClipboardManager::OnCopy", [this] {
        YXMLItem document(kName);
        StoreBand(document);
        CopyXMLToClipboard(RegisterClipboardFormatName(kName), document);
    });
}

void YBandClipboardManager::OnPaste()
{
    RunGuarded("YBandClipboardManager::OnPaste", [this] {
        YCharBuffer content;
        ReadClipboard(RegisterClipboardFormatName(kName), content);
        YMemoryStream source;
        source.ShareBuffer(content);
        LoadBand(source);
    });
}

void YBandClipboardManager::OnLoad()
{
    const auto path = ChooseFile(window, YFileDialogMode::Open, "Load");
    if (!path) {
        return;
    }
    bool isLoaded = false;
    RunGuarded("YBandClipboardManager::OnLoad", [&] {
        YStdFileStream file(*path, YFileMode::Read);
        isLoaded = LoadBand(file);
    });
    if (!isLoaded) {
        ShowErrorMessage(
            FormatText(TranslateText("Error loading file \"{0}\"."), ToMachinePath(*path)), &window);
    }
}

void YBandClipboardManager::OnSave()
{
    const auto path = ChooseFile(window, YFileDialogMode::Save, "Save");
    if (!path) {
        return;
    }
    bool isSaved = false;
    RunGuarded("YBandClipboardManager::OnSave", [&] {
        YXMLItem document(kName);
        StoreBand(document);
        WriteXMLCompressedFile(document, *path);
        isSaved = true;
    });
    if (!isSaved) {
        ShowErrorMessage(
            FormatText(TranslateText("Error saving file \"{0}\"."), ToMachinePath(*path)), &window);
    }
}

void YBandClipboardManager::StoreBand(YXMLItem& document) const
{
    YEqualizerBase::BandPoint copy = CopyBand(equalizer, band);
    StoreBandPoint(copy, {YStoreMode::Store, document});
}

bool YBandClipboardManager::LoadBand(YStream& source)
{
    YXMLItem document;
    if (!ReadXMLCompressed(document, source)) {
        return false;
    }
    YEqualizerBase::BandPoint copy = CopyBand(equalizer, band);
    StoreBandPoint(copy, {YStoreMode::Load, document});
    {
        const YLockGuard guard(equalizer.lock);
        equalizer.bands[band] = copy;
    }
    OnChange.Post({this});
    return true;
}
