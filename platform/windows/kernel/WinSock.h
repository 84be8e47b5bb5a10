#pragma once

// The Windows socket calls that the system uses. They stand in a namespace, since the C library has the same
// names; include this header before any of the C library's network headers, whose macros bear some of them
// too.

#include <cstdint>

namespace WinSock {

using SOCKET = uintptr_t;
inline constexpr SOCKET INVALID_SOCKET = ~SOCKET{0};
inline constexpr int SOCKET_ERROR = -1;
inline constexpr int AF_INET = 2;
inline constexpr int SOCK_STREAM = 1;
inline constexpr uint32_t INADDR_NONE = 0xFFFFFFFF;
inline constexpr uint32_t FIONBIO = 0x8004667E;
inline constexpr int WSAEWOULDBLOCK = 10035;
inline constexpr int WSAETIMEDOUT = 10060;

struct sockaddr_in {
    uint16_t sin_family;
    uint16_t sin_port; // network byte order, like the address
    uint32_t sin_addr;
    char sin_zero[8];
};

struct protoent {
    const char* p_name;
    int16_t p_proto;
};

struct hostent {
    const char* h_name;
    uint32_t** h_addr_list; // IPv4 addresses in network byte order, ended by null
};

int WSAStartup(uint16_t version);
int WSACleanup();
int WSAGetLastError();
const protoent* getprotobyname(const char* name);
int gethostname(char* name, int size);
const hostent* gethostbyname(const char* name); // valid until the thread's next call
uint32_t inet_addr(const char* text);
uint16_t htons(uint16_t port);

SOCKET socket(int family, int type, int protocol);
int connect(SOCKET socket, const sockaddr_in* address, int size);
int ioctlsocket(SOCKET socket, uint32_t command, uint32_t* argument);
int send(SOCKET socket, const char* bytes, int count, int flags);
int recv(SOCKET socket, char* bytes, int count, int flags);
int closesocket(SOCKET socket);

// How long connecting, and each send and receive, may take (0: for ever); then the call fails with
// WSAETIMEDOUT. Stands for the socket options SO_SNDTIMEO and SO_RCVTIMEO and a timed connect.
void SetTimeOuts(SOCKET socket, uint32_t connectMilliseconds, uint32_t transferMilliseconds);

} // namespace WinSock
