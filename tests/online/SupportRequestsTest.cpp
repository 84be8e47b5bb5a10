/*
 * Checks the update check and the sending of notes against a small HTTP server on this machine.
 * GetOutcome points the configuration at the server's port, runs the call and returns its result
 * or the message it threw, so a table can list replies beside outcomes. Carry does the real
 * transfer and waits for it, which turns the asynchronous web request into a plain function call.
 */
#include "online/SupportRequests.h"

#include "core/YDateTime.h"
#include "tests/io/network/TestServer.h"
#include "tests/presets/LibraryFolder.h"
#include "tests/presets/XMLTexts.h"

#include <future>

namespace {

const std::string kFine = "HTTP/1.0 200 OK\r\n\r\n";
// Promises 99 bytes. The tests send fewer, so the reply ends early.
const std::string kCut = "HTTP/1.0 200 OK\r\nContent-Length: 99\r\n\r\n";
const std::string kNotFound = "HTTP/1.0 404 Not Found\r\n\r\n";
const std::string kLongText(500, 'x');
const std::string kNoConnection =
    "Couldn't connect to Corvelle server. Please check your internet connection.";

YWebReply Carry(const YString& url, const YWebForm& form)
{
    // Stands before the request, and thus outlives it, because the request's callback uses it.
    std::promise<void> finished;
    YWebRequest request(url, form, [&] { finished.set_value(); });
    finished.get_future().wait();
    return request.TakeReply();
}

class SupportRequests : public testing::Test {
protected:
    // Runs before the members are destroyed, so no worker is left when the scratch folder goes.
    ~SupportRequests() override { YWebRequest::WaitForWorkers(); }

    // What the function gives, or the message that it throws. Without a reply the port is closed.
    std::string GetOutcome(const std::string& reply, const std::function<std::string()>& ask)
    {
        TestServer server;
        files.Write("YPluginConfiguration.xml",
            R"(<Configuration WebServiceHost="127.0.0.1:)" + std::to_string(server.port) + "\"/>");
        if (!reply.empty()) {
            server.Answer({reply});
        }
        try {
            const std::string outcome = ask();
            // Stored only when the call succeeds. After a table, request therefore holds what the
            // last successful row sent, even if failing rows follow it.
            request = server.GetRequests().at(0);
            return outcome;
        } catch (const YException& error) {
            return ToStd(error.GetMessage());
        }
    }

    LibraryFolder files;
    std::string request;
};

TEST_F(SupportRequests, TheUpdateCheckTrustsOnlyAWholeReplyOfSuccess)
{
    // "none" means that the server answered and named no newer version. A reply that lacks the
    // version after OK, is cut or carries a 404 counts as no connection, even when, as with
    // "OK\n7.1", its text looks complete.
    const std::pair<std::string, std::string> cases[] = {
        {kFine + "OK\r\n7.20\r\n", "7.20"},
        {kFine + "OK\n7.0", "7.0"},
        {kFine + "ok\r\n7.10\r\n", "none"},
        {kFine + "ERROR\n7.20\n", "none"},
        {kFine + "OK\n", kNoConnection},
        {kFine, kNoConnection},
        {kCut + "OK\n7.1", kNoConnection},
        {kNotFound + "Not here\n", kNoConnection},
        {"", kNoConnection},
    };
    for (const auto& [reply, outcome] : cases) {
        EXPECT_EQ(
            GetOutcome(reply, [] { return ToStd(AskForNewerVersion("Brisalto", Carry).value_or("none")); }),
            outcome)
            << reply;
    }
    EXPECT_TRUE(request.starts_with("GET /updatecheck.php?cmd=check&product=Brisalto HTTP/1.0\r\n"))
        << request;
}

TEST_F(SupportRequests, ANoteIsTakenOnlyWithAnEmptyReplyOfSuccess)
{
    // A reply with text is an error even with status 200, and the text becomes the message.
    // Carriage returns alone count as empty. The long one has 508 characters, of which 500 are
    // kept before the dots.
    const std::pair<std::string, std::string> cases[] = {
        {kFine, "taken"},
        {kFine + "\r\r", "taken"},
        {kFine + "Wrong hash.", "Wrong hash."},
        {kNotFound + kLongText + "and more", kLongText + "..."},
        {kNotFound, kNoConnection},
        {kCut, kNoConnection},
        {"", kNoConnection},
    };
    // PostSubmission reports failure by throwing, so getting past it means that the note was
    // taken.
    const auto post = [] {
        PostSubmission(RequireWebServiceURL(kSubmissionScript),
            {.subject = "HI", .code = "2026", .text = "a b", .email = YString(u"r\u00E9@x")}, Carry);
        return "taken";
    };
    for (const auto& [reply, outcome] : cases) {
        EXPECT_EQ(GetOutcome(reply, post), outcome) << reply;
    }
    EXPECT_TRUE(request.starts_with("POST /submitnoteprog.php ")) << request;

    // The hash is what md5sum gives for "2026HIre@x".
    EXPECT_EQ(request.substr(request.find("\r\n\r\n") + 4),
        "email=r%C3%A9%40x&text=a%20b&subject=HI&hash=3A5D826295A0687224E006F98D8590EE");
}

TEST_F(SupportRequests, TheSubmissionCodeWrapsAt32Bits)
{
    const int32_t year = YDateTime::NowUTC().date.year;
    // Without a configured multiplier the code is the year itself.
    EXPECT_EQ(ToStd(MakeSubmissionCode()), std::to_string(year));

    files.Write("YPluginConfiguration.xml", R"(<Configuration SubmissionMultiplier="2147483647"/>)");
    // The multiplier is 2^31 - 1, so the product is year * 2^31 - year. Modulo 2^32 the first part
    // vanishes for an even year and leaves 2^31 for an odd one: 2026 gives -2026, and 2027 gives
    // 2147481621.
    EXPECT_EQ(ToStd(MakeSubmissionCode()), std::to_string(year % 2 == 0 ? -year : INT32_MAX - (year - 1)));
}

} // namespace
