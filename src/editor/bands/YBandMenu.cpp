/*
 * Builds the menu of one band and carries out what is picked from it. The constructor fills the
 * list from the adapter's present state and ties OnChosen to the closing of the menu. OnChosen
 * takes the chosen id as a command, asks first if GetQuestion has a text for it, and passes it to
 * the adapter with the band and the new limit. Item ids are the adapter's own command numbers, so
 * building, asking and performing must agree on them.
 */
#include "editor/bands/YBandMenu.h"

#include "adapter/YReportedChange.h"
#include "adapter/multiband/YMultiBandAdapter.h"
#include "core/text/Translation.h"
#include "core/text/YFormatter.h"
#include "gui/dialogs/Messages.h"
#include "io/Configuration.h"

namespace {

using Command = YMultiBandAdapter::BandCommand;

// Empty for a command that needs none.
YString GetQuestion(int32_t command)
{
    if (command == Command::ResetAllGains) {
        return TranslateText("Are you sure you want to reset the gain of all bands?");
    }
    if (command == Command::ResetAllPanoramas) {
        return TranslateText("Are you sure you want to reset the panorama of all bands?");
    }
    // The creating commands are consecutive, so the distance from CreateOneBand plus one is the
    // number of bands: CreateOneBand + 3 gives 4. A result outside 1 to kMaxBands belongs to
    // another command, which gets the empty answer below.
    if (const int32_t count = command - Command::CreateOneBand + 1; count >= 1 && count <= kMaxBands) {
        return FormatText(
            TranslateText(count == 1
                    ? "Are you sure you want to clear the current band settings and create 1 default band?"
                    : "Are you sure you want to clear the current band settings and create {0} default "
                      "bands?"),
            count);
    }
    return {};
}

} // namespace

YBandMenu::YBandMenu(YControl& graph, YMultiBandAdapter& adapter, int32_t band, double newLimit)
    : graph(graph)
    , adapter(adapter)
    , band(band)
    , newLimit(newLimit)
{
    AddCommands();
    OnClose.AddHandler<&YBandMenu::OnChosen>(this);
}

void YBandMenu::AddCommands()
{
    using enum YStdIcon;
    const auto add = [this](const char* text, YStdIcon icon, int32_t command, bool isPossible = true) {
        AddItem(TranslateText(text), icon, command).enabled = isPossible;
    };
    // Labels, check marks and enabled items are settled once, here, so a menu shows the state at
    // its construction. `band` must be a valid index by then.
    const YMultiBandAdapter::Band& state = adapter.bands[band];
    const int32_t count = adapter.GetBandCount();

    add("Insert band (before)", Plus, Command::InsertBefore, count < kMaxBands);
    add("Insert band (after)", Plus, Command::InsertAfter, count < kMaxBands);
    add("Delete band", Minus, Command::Delete, count > 1);
    AddSeparator();
    add("Copy limits, mutes and bypasses", ClipboardCopy, Command::CopyLayout);
    add("Paste limits, mutes and bypasses", ClipboardPaste, Command::PasteLayout);
    AddSeparator();
    add(state.solo ? "Unsolo band" : "Solo band", Play, Command::Solo);
    add(state.mute ? "Unmute band" : "Mute band", Pause, Command::Mute);
    add(state.bypass ? "Unbypass band" : "Bypass band", Process, Command::Bypass);
    AddSeparator();
    add("Reset input gain", Process, Command::ResetGain);
    add("Reset input gain of all bands", Process, Command::ResetAllGains);
    AddSeparator();
    add("Edit input panorama", adapter.editBandPanorama ? CheckBoxOn : CheckBoxOff, Command::EditPanorama);
    add("Reset input panorama", Process, Command::ResetPanorama);
    add("Reset input panorama of all bands", Process, Command::ResetAllPanoramas);
    AddSeparator();
    add("Expand band", adapter.GetExpandedBand() == band ? CheckBoxOn : CheckBoxOff, Command::Expand);
    AddSeparator();
    add("Default 1 band", Process, Command::CreateOneBand);
    // The inverse of the sum in GetQuestion: 2 bands become CreateOneBand + 1.
    for (int32_t bands = 2; bands <= kMaxBands; ++bands) {
        AddItem(FormatText(TranslateText("Default {0} bands"), bands), Process,
            Command::CreateOneBand + bands - 1);
    }
}

void YBandMenu::OnChosen()
{
    // A negative id is no command, and the band may have gone since the menu was built.
    if (chosenId < 0 || band >= adapter.GetBandCount()) {
        return;
    }
    const auto command = static_cast<int32_t>(chosenId);
    const YString question = GetQuestion(command);
    // Set up before the question, because this menu may be deleted while the dialog is open.
    // `self` is tested after the answer and before any member is used again.
    const YControlWatch self(this);
    if ((question.IsEmpty() || ConfirmBandCommand(question, graph)) && self) {
        const YReportedChange reported(adapter);
        adapter.OnBandMenu(command, band, newLimit);
    }
}

bool ConfirmBandCommand(const YString& question, YControl& owner)
{
    if (!IsConfirmationEnabled()) {
        return true;
    }
    const YControlWatch asker(&owner);
    const YNeverAgainAnswer answer = AskYesNoQuestionWithNeverAgain(question, &owner);
    // "Never again" counts only together with yes. After a no it is dropped, or later commands
    // would run unasked although the user had just refused one.
    if (answer.yes && answer.neverAgain) {
        // A configuration that cannot be written is no reason to refuse the command.
        RunGuarded("ConfirmBandCommand", [] { SetConfirmationEnabled(false); });
    }
    return answer.yes && asker;
}
