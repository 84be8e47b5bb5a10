#pragma once

#include "core/YStream.h"

#include "windows/kernel/WinSock.h"

// One host on the network.
struct YNetEntity {
    void Resolve(const YString& hostName); // takes the official name and its first address
    void SetLocalHost();

    YString name;
    uint32_t address = 0; // IPv4, in network byte order
    uint16_t port = 0;
};

// The bytes that go to and come from a connected peer. Every call waits until the work is done, the peer has
// gone or the time is up.
class YSocketStream : public YStream {
public:
    YSocketStream() = default;
    YSocketStream(const YSocketStream&) = delete;
    YSocketStream& operator=(const YSocketStream&) = delete;
    ~YSocketStream() override;

    // In milliseconds, for the next socket: for connecting, and for each wait while sending or receiving.
    void SetTimeOuts(uint32_t connecting, uint32_t transfer);

    void CreateSocket();
    void Close();

    // A short count means that the peer has ended the connection, -1 that it did so before the first byte. A
    // peer that has fallen silent throws.
    int32_t Read(void* buffer, int32_t count) override;
    void Write(const void* bytes, int32_t count) override;

    // Text readers take a failed read for the end of the text: this throws it after them.
    void CheckRead() const;

protected:
    void CheckOpen() const;

    WinSock::SOCKET socket = WinSock::INVALID_SOCKET;
    YNetEntity localHost;

private:
    uint32_t connectTimeOut = 10000;
    uint32_t transferTimeOut = 30000;
    bool timedOut = false;
};

// A stream that connects to a server.
class YTCPClient : public YSocketStream {
public:
    void Connect(uint16_t port, const YString& host); // by name or dotted address
    void ConnectToServer(uint16_t port); // port 0 keeps the last one

protected:
    YNetEntity server;
};

YString FormatIPv4Address(uint32_t address); // "192.168.1.20"
