/*
 * Asks the web service for the newest version and posts users' notes to it. The network is left to
 * the carrier passed in; the code here builds the form and judges the reply. A version check
 * expects "OK" on the first line and the version on the second, while a note counts as taken when
 * the reply has a success status and no text.
 */
#include "online/SupportRequests.h"

#include "core/YDateTime.h"
#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "io/Configuration.h"
#include "io/network/YHTTPStream.h"
#include "io/streams/StreamText.h"
#include "io/streams/YMD5Stream.h"
#include "io/streams/YMemoryStream.h"
#include "online/WebService.h"
#include "plugin/ProductVersion.h"

namespace {

// The service's words go into a message, which a whole error page would burst.
YString Shortened(const YString& text)
{
    constexpr int32_t kLongest = 500;
    return text.GetLength() <= kLongest ? text : text.SubString(0, kLongest) + "...";
}

YString ReadReplyLine(YStream& body)
{
    YString line;
    if (!ReadTextLine(body, line)) {
        ThrowConnectionError();
    }
    return line;
}

YString HashSubmission(const YSubmission& submission)
{
    // The code goes out only within this digest, not as a field. Order and joining matter: any
    // change here gives another digest for the same note.
    const YCharBuffer bytes = (submission.code + submission.subject + submission.email).ToChars(false);
    YMD5Stream digest;
    digest.Write(bytes.GetBytes(), bytes.GetSize());
    digest.Finish();
    return digest.GetDigestText();
}

} // namespace

YString RequireWebServiceURL(const YString& path)
{
    // Also empty for a host with a slash in it, so that this message then appears too.
    YString url = GetWebServiceURL(path);
    if (url.IsEmpty()) {
        throw TranslatedError(YErrorKind::General,
            "No web service is set. To use one, name its host as \"WebServiceHost\" in "
            "YPluginConfiguration.xml.");
    }
    return url;
}

void ThrowConnectionError()
{
    throw TranslatedError(
        YErrorKind::HTTP, "Couldn't connect to Corvelle server. Please check your internet connection.");
}

std::optional<YString> AskForNewerVersion(const YString& product, const YWebCarrier& carry)
{
    const YWebReply reply = carry(RequireWebServiceURL(kUpdateCheckScript),
        {.fields = {{"cmd", "check"}, {"product", product}}, .method = YWebMethod::Get});
    if (!reply.hasSuccessStatus || !reply.body) {
        ThrowConnectionError();
    }
    YMemoryStream body;
    body.Attach(reply.body->data(), static_cast<int32_t>(reply.body->size()));
    if (CompareNoCase(ReadReplyLine(body), "OK") != 0) {
        return std::nullopt;
    }
    const YString newest = ReadReplyLine(body);
    // Only equality is tested, not which is newer: with 1.2 installed, a service that names 1.1
    // gets 1.1 returned.
    return CompareNoCase(newest, kProductVersion) == 0 ? std::nullopt : std::optional(Shortened(newest));
}

YString GetDownloadPageURL(const YString& product)
{
    return RequireWebServiceURL(kUpdateCheckScript) + "?cmd=redirect&product=" + EncodeURLValue(product);
}

YString MakeSubmissionCode()
{
    // Multiplied in 64 bits, then cut to the low 32. With a multiplier of 2000000, the year 2025
    // gives 4050000000, which becomes -244967296.
    const int64_t code = int64_t{YDateTime::NowUTC().date.year} * GetSubmissionMultiplier();
    return IntegerToString(static_cast<int32_t>(code)); // the service counts in 32 bits
}

void PostSubmission(const YString& url, const YSubmission& submission, const YWebCarrier& carry)
{
    const YWebReply reply = carry(url,
        {.fields = {{"email", submission.email}, {"text", submission.text}, {"subject", submission.subject},
             {"hash", HashSubmission(submission)}}});
    if (!reply.body) {
        ThrowConnectionError();
    }
    YMemoryStream body;
    body.Attach(reply.body->data(), static_cast<int32_t>(reply.body->size()));
    // Looked at before the status, so that the service's own words win over the general connection
    // error.
    if (const YString complaint = ReadStreamText(body, false); !complaint.IsEmpty()) {
        throw YException(Shortened(complaint), YErrorKind::HTTP);
    }
    if (!reply.hasSuccessStatus) {
        ThrowConnectionError();
    }
}
