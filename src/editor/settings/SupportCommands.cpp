/*
 * Carries out the menu commands that need the web, a browser or a mail program. The update check
 * and the note hand a carrier function to the request code; it does each request under a progress
 * window and throws Cancelled when the user stops it, which the two commands swallow. Failures
 * leave as exceptions for the caller to show, except that of a mail program that does not start,
 * which gets a message here.
 */
#include "editor/settings/SupportCommands.h"

#include "core/files/YFile.h"
#include "core/text/Translation.h"
#include "editor/settings/YNoteWindow.h"
#include "gui/dialogs/YWebProgressWindow.h"
#include "io/Configuration.h"
#include "online/SupportRequests.h"

namespace {

// Has no base in common with YException, so handlers for that type do not take it.
struct Cancelled { };

// The returned function keeps the info pointer and a reference to the owner, not copies of what
// they point to, so both must outlive it. The callers pass a string literal and make the carrier
// for a single call.
YWebCarrier CarryUnderProgressWindow(const char* info, YControl& owner)
{
    return [info, &owner](const YString& url, const YWebForm& form) {
        std::optional<YWebReply> reply = RunWebRequest(TranslateText(info), url, form, &owner);
        if (!reply) {
            throw Cancelled();
        }
        return std::move(*reply);
    };
}

void OfferDownload(const YString& product, const YString& version, YControl& owner)
{
    const YString question = TranslateText(
        "There is a newer version {0} available. Would you like to proceed to the download page?");
    if (AskYesNoQuestion(FormatText(question, version), &owner)) {
        try {
            YFile::ExecuteWWW(GetDownloadPageURL(product));
        } catch (const YException&) {
            // Whatever went wrong in getting or opening the page reaches the user as a connection
            // error.
            ThrowConnectionError();
        }
    }
}

// None when the user thinks better of it.
std::optional<YSubmission> AskForNote(const YString& product, YControl& owner)
{
    YNoteWindow window(&owner, "note", {}, CreateNoteInfo());
    if (window.ShowModal(&owner) != YModalValue::OK) {
        return std::nullopt;
    }
    if (window.GetNote().IsEmpty()) {
        throw TranslatedError(YErrorKind::General, "You did not specify any note.");
    }
    // A product named Abc gives the subject "ABC (PROG)".
    return YSubmission{.subject = UpperCase(product + " (prog)"),
        .code = MakeSubmissionCode(),
        .text = window.GetNote(),
        .email = window.GetEmail()};
}

bool OpenMailClient(const YString& address, const YString& subject)
{
    try {
        YFile::ExecuteMail(address, subject);
        return true;
    } catch (const YException&) {
        return false;
    }
}

} // namespace

void CheckForUpdates(const YString& product, YControl& owner)
{
    try {
        if (const auto newer =
                AskForNewerVersion(product, CarryUnderProgressWindow("Checking for updates", owner))) {
            OfferDownload(product, *newer, owner);
        } else {
            ShowInformationMessage(TranslateText("No new updates have been found."), &owner);
        }
    } catch (const Cancelled&) {
    }
}

void OpenProductPage(const YString& product)
{
    YFile::ExecuteWWW(RequireWebServiceURL("plugins/product.php?id=" + product));
}

void OpenTutorialsPage() { YFile::ExecuteWWW(RequireWebServiceURL("audiotutorials/")); }

void RunNoteSubmission(const YString& product, YControl& owner)
{
    const YString url = RequireWebServiceURL(kSubmissionScript); // before anything is typed in vain
    const std::optional<YSubmission> note = AskForNote(product, owner);
    if (!note) {
        return;
    }
    try {
        PostSubmission(url, *note, CarryUnderProgressWindow("Sending your note", owner));
        ShowInformationMessage(TranslateText("Your note has successfully been posted."), &owner);
    } catch (const Cancelled&) {
    }
}

void RunMailSupport(const YString& product, YControl& owner)
{
    const YString address = TrimmedCopy(GetSupportMailAddress());
    // Trimmed first, so an address of spaces alone counts as not set.
    if (address.IsEmpty()) {
        throw TranslatedError(YErrorKind::General,
            "No support address is set. To use one, name it as \"SupportMailAddress\" in "
            "YPluginConfiguration.xml.");
    }
    if (!OpenMailClient(address, product)) {
        ShowInformationMessage(
            TranslateText(
                "Could not open your mail client. There is probably none configured in your system."),
            &owner);
    }
}
