/*
 * Lets YHTTPStream talk to a TestServer on the local machine and compares both sides of the
 * exchange. A stream is opened with its target and fields, SendRequest sends and takes in the
 * status and headers, and the body is then read line by line. Requests are compared byte for byte.
 * Asking the server for them stops it and joins its thread, so this comes after the client is
 * done.
 */
#include "io/network/YHTTPStream.h"

#include "tests/TextPrinting.h"
#include "tests/io/network/TestServer.h"

#include <gtest/gtest.h>

namespace {

// The bare \n line ends are deliberate in effect: the client accepts them as well as \r\n.
constexpr char kSuccess[] = "HTTP/1.0 200 OK\n\n";

// Copies each pair, because the elements of an initializer list are const and the unique pointers
// cannot be moved out of one.
YHTTPStream::Fields MakeFields(std::initializer_list<YAttribute> pairs)
{
    YHTTPStream::Fields fields;
    for (const YAttribute& pair : pairs) {
        fields.Add(std::make_unique<YAttribute>(pair));
    }
    return fields;
}

// The system picks the port at run time, so the expected line has to be put together afterwards.
std::string HostLine(const TestServer& server) { return "Host: 127.0.0.1:" + std::to_string(server.port); }

} // namespace

TEST(YHTTPStream, GetsAReplyLineByLine)
{
    TestServer server;
    // Blanks around names, values and the reason are dropped. The length of 9 fits the body: 4
    // bytes for OK\r\n and 5 for 7.20\n.
    server.Answer({"HTTP/1.1 200 Fine \r\n Content-Length : 9\r\nB: 2\r\nA: 1\r\n\r\nOK\r\n7.20\n"});
    YHTTPStream stream;
    stream.OpenGet("127.0.0.1", "/up date.php",
        MakeFields({{"cmd", "check"}, {"value", YString(u"a b&c=d+e/\u00E9\u0161")}}), server.port);
    EXPECT_EQ(stream.GetStatus(), -1);
    // The argument is the number of redirections that may be followed.
    EXPECT_TRUE(stream.SendRequest(0));
    EXPECT_EQ(stream.GetStatus(), 200);
    EXPECT_EQ(stream.GetReason(), YString("Fine"));
    EXPECT_EQ(stream.GetSize(), 9);
    EXPECT_EQ(stream.GetHeader("a"), YString("1"));
    EXPECT_EQ(MessageOf([&] { stream.GetHeader("C"); }), "Requested HTTP header not found.");
    EXPECT_EQ(ReadRequiredLine(stream), YString("OK"));
    EXPECT_EQ(ReadRequiredLine(stream), YString("7.20"));
    EXPECT_EQ(MessageOf([&] { ReadRequiredLine(stream); }), "Could not load a line from stream.");
    EXPECT_EQ(server.GetRequests()[0],
        "GET /up%20date.php?cmd=check&value=a%20b%26c%3Dd%2Be%2F%E9%61 HTTP/1.0\r\n" + HostLine(server)
            + "\r\nConnection: Close\r\n\r\n");
}

TEST(YHTTPStream, PostsItsFieldsAgainAfterARedirection)
{
    TestServer server;
    server.Answer({"HTTP/1.0 307 Moved\nLocation: new.php\n\n", kSuccess});
    YHTTPStream stream;
    stream.OpenPost(
        "127.0.0.1", "/dir/old.php", MakeFields({{"id", "x1"}, {"text", YString(u"\u00E9 ")}}), server.port);
    EXPECT_TRUE(stream.SendRequest(1));
    // Both requests must be alike except for the path: after a 307 the method and the body are
    // repeated. The body has 20 bytes, 11 up to the second equals sign and 9 for the encoded text.
    const auto request = [&](const std::string& path) {
        return "POST " + path + " HTTP/1.0\r\nContent-Type: application/x-www-form-urlencoded\r\n"
            + "Content-Length: 20\r\n" + HostLine(server)
            + "\r\nConnection: Close\r\n\r\nid=x1&text=%C3%A9%20";
    };
    EXPECT_EQ(server.GetRequests(), (std::vector{request("/dir/old.php"), request("/dir/new.php")}));
}

TEST(YHTTPStream, FollowsEveryKindOfLocation)
{
    // A location may be a full address, with or without a path, or relative to the folder of the
    // old path. The last case has an address inside its query, which must not be taken for the
    // target.
    const struct {
        const char *path, *location, *newPath;
    } cases[] = {
        {"/old.php", "http://127.0.0.1:PORT/a/b", "/a/b"},
        {"/old.php", "HTTP://127.0.0.1:PORT", "/"},
        {"/old.php", "x.php", "/x.php"},
        {"/dir/old.php", "../x.php", "/x.php"},
        {"/dir/old.php", "/x.php?next=http://elsewhere/", "/x.php?next=http://elsewhere/"},
    };
    for (const auto& each : cases) {
        TestServer server;
        std::string location = each.location;
        if (const size_t port = location.find("PORT"); port != std::string::npos) {
            location.replace(port, 4, std::to_string(server.port));
        }
        server.Answer({"HTTP/1.0 302 Found\nLocation: " + location + "\n\n", kSuccess});
        YHTTPStream stream;
        stream.OpenGet("127.0.0.1", YString::CopyFromChars(each.path), MakeFields({{"a", "b"}}), server.port);
        EXPECT_TRUE(stream.SendRequest(1));
        // Stops here if the second request is missing, since the next line indexes it.
        ASSERT_EQ(server.GetRequests().size(), 2u);
        // The field a=b is not appended again: the location alone makes up the new request.
        EXPECT_EQ(server.GetRequests()[1],
            "GET " + std::string(each.newPath) + " HTTP/1.0\r\n" + HostLine(server)
                + "\r\nConnection: Close\r\n\r\n");
    }
}

TEST(YHTTPStream, TellsFailuresFromRefusals)
{
    // A 404 is a valid reply, so SendRequest returns false and throws nothing. A 301 is handled
    // alike when no redirection is allowed, but with one allowed the missing Location is an error.
    // The status stays -1 until a status line was understood and outlasts a later error in the
    // headers.
    const struct {
        const char* reply;
        int redirects;
        const char* message;
        int status;
    } cases[] = {
        {"HTTP/1.1 404 Not Found\n\n", 1, "(nothing thrown)", 404},
        {"HTTP/1.1 301 Moved\n\n", 0, "(nothing thrown)", 301},
        {"HTTP/1.1 301 Moved\n\n", 1, "Requested HTTP header not found.", 301},
        {"", 0, "Invalid HTTP reply header.", -1},
        {"nonsense\n", 0, "Invalid HTTP reply header line.", -1},
        {"HTTP/1.0 200\nA: 1\n", 0, "YHTTPStream reading HTTP reply header.", 200},
        {"HTTP/1.0 200\nA\n\n", 0, "YHTTPStream invalid HTTP reply header line.", 200},
    };
    for (const auto& each : cases) {
        TestServer server;
        server.Answer({each.reply});
        YHTTPStream stream;
        stream.OpenGet("127.0.0.1", "/", {}, server.port);
        // The inner check counts only if SendRequest returns. If it throws, the message is what is
        // compared.
        EXPECT_EQ(MessageOf([&] { EXPECT_FALSE(stream.SendRequest(each.redirects)); }), each.message);
        EXPECT_EQ(stream.GetStatus(), each.status) << each.reply;
    }
}

TEST(YHTTPStream, ASilentServerIsNotTakenForTheEndOfTheReply)
{
    // The replies break off before the status line, within the headers and within a line of the
    // body. As the server keeps the connection open, the client gets neither more bytes nor an
    // end.
    for (const char* reply : {"", "HTTP/1.0 200 OK\nA: 1", "HTTP/1.0 200 OK\n\nhalf a li"}) {
        TestServer server;
        server.Answer({reply}, TestServer::After::StaySilent);
        YHTTPStream stream;
        stream.SetTimeOuts(10000, 20);
        stream.OpenGet("127.0.0.1", "/", {}, server.port);
        // The first two replies already fail in SendRequest, the third only when its line is read,
        // so both calls share one check.
        EXPECT_EQ(MessageOf([&] {
            stream.SendRequest(0);
            ReadRequiredLine(stream);
        }),
            "The network connection timed out.");
    }
}

TEST(YHTTPStream, SplitsAddresses)
{
    const struct {
        const char *url, *host, *path;
        uint16_t port;
    } cases[] = {
        {"https://host:8080/a/b", "host", "/a/b", 8080},
        {"host", "host", "/", 80},
        {"host:0/x", "host", "/x", 80},
        {"", "", "/", 80},
    };
    for (const auto& each : cases) {
        const YURLParts parts = SplitURL(each.url);
        EXPECT_EQ(ToStd(parts.host), each.host);
        EXPECT_EQ(ToStd(parts.path), each.path);
        EXPECT_EQ(parts.port, each.port);
    }
    // The question mark, the equals sign and an existing percent sign stay, so an encoded path is
    // not encoded twice. The double percent sign is the old one followed by %E9.
    EXPECT_EQ(EncodeURLPath(YString(u"/a b\t?c=%\u00E9\u0161")), YString(u"/a%20b%09?c=%%E9\u0161"));
}
