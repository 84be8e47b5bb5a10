#pragma once

// What all instances share of streams and the network; core/Globals.h tells when it is made.

// Starts the sockets when the library is loaded. A failure waits for the first connection that needs them.
class YNetworkStart {
public:
    YNetworkStart();
    YNetworkStart(const YNetworkStart&) = delete;
    YNetworkStart& operator=(const YNetworkStart&) = delete;
    ~YNetworkStart();

    bool HasSucceeded() const { return result == 0; }

private:
    const int result;
};

extern const YNetworkStart NetworkStart;
