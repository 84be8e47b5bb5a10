/*
 * Starts the sockets when a static object is made; only a successful start is cleaned up.
 */
#include "io/module/Globals.h"

#include "core/Globals.h"

#include "windows/kernel/WinSock.h"

YNetworkStart::YNetworkStart()
    : result(WinSock::WSAStartup(0x0202))
{
}

YNetworkStart::~YNetworkStart()
{
    if (HasSucceeded()) {
        WinSock::WSACleanup();
    }
}

[[gnu::init_priority(kIOGlobals)]] const YNetworkStart NetworkStart;
