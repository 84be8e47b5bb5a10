/*
 * Drives YTCPClient against a local TestServer to fix what its calls return or throw. Read gathers
 * bytes until the buffer is full or the peer closes, and reports the end as -1. Missing
 * connections, refused ones and expired waits are reported as exceptions.
 */
#include "io/network/YTCPClient.h"

#include "tests/TextPrinting.h"
#include "tests/io/network/TestServer.h"

#include <gtest/gtest.h>

#include <list>

TEST(YTCPClient, ReadsToTheEndOfTheConnection)
{
    TestServer server;
    server.Answer({"0123456789"});
    YTCPClient client;
    client.Connect(server.port, "localhost");
    // The server reads up to a blank line before it replies, so without these bytes both sides
    // would wait.
    client.Write("\r\n\r\n", 4);
    client.Write("", 0);

    char buffer[4096];
    // Asking for nothing gives 0, which stays distinct from the -1 at the end.
    EXPECT_EQ(client.Read(buffer, 0), 0);
    EXPECT_EQ(client.Read(buffer, sizeof buffer), 10);
    EXPECT_EQ(std::string(buffer, 10), "0123456789");
    EXPECT_EQ(client.Read(buffer, sizeof buffer), -1);
}

TEST(YTCPClient, TellsWhyItHasNoConnection)
{
    YTCPClient client;
    char byte;
    EXPECT_EQ(
        MessageOf([&] { client.Read(&byte, 0); }), "The network socket stream has not been initialized.");
    EXPECT_EQ(MessageOf([&] { client.Write(&byte, 0); }), "Could not write to socket stream.");

    // This server has bound its port but does not listen, so the system refuses the connection.
    const TestServer refusing;
    EXPECT_EQ(MessageOf([&] { client.Connect(refusing.port, "127.0.0.1"); }),
        "Could not connect to a TCP server (host 127.0.0.1, port " + std::to_string(refusing.port)
            + ", code -1).");

    // A label in a host name may have at most 63 characters.
    const std::string tooLong(70, 'x'); // no name server is asked for it
    EXPECT_EQ(MessageOf([&] { client.Connect(80, YString::CopyFromChars(tooLong.c_str())); }),
        "Could not resolve network name \"" + tooLong + "\".");
}

TEST(YTCPClient, GivesUpOnASilentServer)
{
    TestServer server;
    server.Answer({"half a re"}, TestServer::After::StaySilent);
    YTCPClient client;
    client.SetTimeOuts(10000, 20);
    client.Connect(server.port, "127.0.0.1");
    client.Write("\r\n\r\n", 4);
    char buffer[4096];
    // The 9 bytes that did arrive are not returned as a short result: the wait for the rest ends
    // in an exception.
    EXPECT_EQ(MessageOf([&] { client.Read(buffer, sizeof buffer); }), "The network connection timed out.");
}

TEST(YTCPClient, GivesUpOnAServerThatTakesNoConnection)
{
    TestServer server;
    server.Ignore();
    std::list<YTCPClient> clients;
    std::string message;
    // The system accepts a few connections by itself, so clients are added until one fails. The
    // list keeps the earlier ones connected, and the limit of 100 ends the loop if none fails.
    do {
        clients.emplace_back().SetTimeOuts(20, 20);
        message = MessageOf([&] { clients.back().Connect(server.port, "127.0.0.1"); });
    } while (message == "(nothing thrown)" && clients.size() < 100);
    // Compares just the 33 characters before the host, port and code.
    EXPECT_EQ(message.substr(0, 33), "Could not connect to a TCP server");
}
