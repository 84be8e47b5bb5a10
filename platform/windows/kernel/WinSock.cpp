/*
 * Carries out the Windows socket calls with the Linux ones and turns errno into Windows codes that
 * WSAGetLastError reads back. A socket handle is the file descriptor itself, and the time-outs are
 * kept in the kernel's socket options, so there is no table of sockets. send and recv ask the
 * system not to wait and do the waiting in TransferInTime and WaitUntilReady; connect uses the
 * latter as well. SetTimeOuts belongs before connect, which uses up the limit for connecting.
 */
#include "windows/kernel/WinSock.h"

#include "windows/Windows.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#undef htons // with optimisation the C library has a macro of this name

namespace WinSock {
namespace {

constexpr uint32_t kConnectionReset = 10054;
constexpr uint32_t kConnectionRefused = 10061;
constexpr uint32_t kHostNotFound = 11001;
constexpr uint32_t kOtherFailure = 10050; // the network is down

// Returns SOCKET_ERROR so that a caller can report and return in one step. Errors without a case,
// such as EPIPE from a send to a closed peer, become 10050.
int Fail(int error)
{
    switch (error) {
    case EAGAIN: SetLastError(WSAEWOULDBLOCK); break;
    case ETIMEDOUT: SetLastError(WSAETIMEDOUT); break;
    case ECONNRESET: SetLastError(kConnectionReset); break;
    case ECONNREFUSED: SetLastError(kConnectionRefused); break;
    default: SetLastError(kOtherFailure);
    }
    return SOCKET_ERROR;
}

// INVALID_SOCKET narrows to -1, which the system calls refuse with EBADF.
int ToDescriptor(SOCKET socket) { return static_cast<int>(socket); }

bool IsBlocking(int descriptor) { return !(fcntl(descriptor, F_GETFL) & O_NONBLOCK); }

void SetBlocking(int descriptor, bool blocking)
{
    const int flags = fcntl(descriptor, F_GETFL);
    fcntl(descriptor, F_SETFL, blocking ? flags & ~O_NONBLOCK : flags | O_NONBLOCK);
}

timeval GetTimeOut(int descriptor, int option)
{
    // If the option can't be read, the time stays zero, which WaitUntilReady takes as no limit.
    timeval time = {};
    socklen_t size = sizeof time;
    getsockopt(descriptor, SOL_SOCKET, option, &time, &size);
    return time;
}

void SetTimeOut(int descriptor, int option, const timeval& time)
{
    setsockopt(descriptor, SOL_SOCKET, option, &time, sizeof time);
}

// Waits as long as the socket's time-out allows. The time-outs of the system's own calls start anew after
// each signal, and a host may send itself many.
bool WaitUntilReady(int descriptor, short event, int timeOutOption)
{
    using namespace std::chrono;
    const timeval time = GetTimeOut(descriptor, timeOutOption);
    const auto timeOut = seconds(time.tv_sec) + microseconds(time.tv_usec);
    const auto deadline = steady_clock::now() + timeOut;
    for (;;) {
        // Rounded up, since poll counts whole milliseconds: with 0.4 ms left, 0 would end the wait
        // too early, while 1 covers the rest.
        const auto left = ceil<milliseconds>(deadline - steady_clock::now()).count();
        pollfd state = {descriptor, event, 0};
        const int ready = poll(&state, 1, timeOut.count() == 0 ? -1 : static_cast<int>(std::max(left, 0L)));
        // A poll error other than EINTR counts as ready, so that the caller goes on to its next
        // socket call and gets the error from there.
        if (ready >= 0 || errno != EINTR) {
            return ready != 0;
        }
    }
}

// Repeats a transfer that the system refused to do without waiting.
template <typename Transfer>
int TransferInTime(int descriptor, short event, int timeOutOption, const Transfer& transfer)
{
    for (;;) {
        const ssize_t count = transfer();
        if (count >= 0) {
            return static_cast<int>(count);
        }
        if (errno == EINTR) {
            continue;
        }
        // The transfers pass MSG_DONTWAIT, so EAGAIN comes from blocking sockets too. Only for
        // those is it a reason to wait; on a non-blocking one the caller gets WSAEWOULDBLOCK.
        if (errno != EAGAIN || !IsBlocking(descriptor)) {
            return Fail(errno);
        }
        if (!WaitUntilReady(descriptor, event, timeOutOption)) {
            return Fail(ETIMEDOUT);
        }
    }
}

} // namespace

int WSAStartup(uint16_t) { return 0; }

int WSACleanup() { return 0; }

int WSAGetLastError() { return static_cast<int>(GetLastError()); }

const protoent* getprotobyname(const char* name)
{
    // Not every machine has the list of protocols.
    static constexpr protoent kTCP = {"tcp", IPPROTO_TCP};
    return std::strcmp(name, kTCP.p_name) == 0 ? &kTCP : nullptr;
}

int gethostname(char* name, int size)
{
    return ::gethostname(name, static_cast<size_t>(size)) == 0 ? 0 : Fail(errno);
}

const hostent* gethostbyname(const char* name)
{
    // Plain memory: a thread_local object with a destructor would keep the library from being unloaded.
    static thread_local char officialName[NI_MAXHOST];
    static thread_local uint32_t address;
    static thread_local uint32_t* addresses[2];
    static thread_local hostent entry;

    if (::gethostname(officialName, sizeof officialName) == 0 && std::strcmp(officialName, name) == 0) {
        address = htonl(INADDR_LOOPBACK); // asking a name server could take long, or fail
    } else {
        addrinfo wanted = {};
        wanted.ai_family = AF_INET;
        wanted.ai_socktype = SOCK_STREAM;
        wanted.ai_flags = AI_CANONNAME;
        addrinfo* found = nullptr;
        if (getaddrinfo(name, nullptr, &wanted, &found) != 0) {
            SetLastError(kHostNotFound);
            return nullptr;
        }
        // Only the first address is used. It is copied, like the name, because freeaddrinfo
        // releases what found points to.
        address = reinterpret_cast<const ::sockaddr_in*>(found->ai_addr)->sin_addr.s_addr;
        strncpy(officialName, found->ai_canonname ? found->ai_canonname : name, sizeof officialName - 1);
        freeaddrinfo(found);
    }
    // The second element is never set and stays null, which ends the list.
    addresses[0] = &address;
    entry = {officialName, addresses};
    return &entry;
}

uint32_t inet_addr(const char* text) { return ::inet_addr(text); }

uint16_t htons(uint16_t port) { return ::htons(port); }

SOCKET socket(int family, int type, int protocol)
{
    // SOCK_CLOEXEC keeps the descriptor from passing to programs that the process starts.
    const int descriptor = ::socket(family, type | SOCK_CLOEXEC, protocol);
    if (descriptor < 0) {
        Fail(errno);
        return INVALID_SOCKET;
    }
    return static_cast<SOCKET>(descriptor);
}

int connect(SOCKET socket, const sockaddr_in* address, int)
{
    ::sockaddr_in target = {};
    target.sin_family = address->sin_family;
    target.sin_port = address->sin_port;
    target.sin_addr.s_addr = address->sin_addr;

    const int descriptor = ToDescriptor(socket);
    // Non-blocking for the moment, so that the system's connect returns EINPROGRESS and
    // WaitUntilReady can keep the time limit.
    SetBlocking(descriptor, false);
    int error = 0;
    if (::connect(descriptor, reinterpret_cast<const sockaddr*>(&target), sizeof target) != 0) {
        error = errno;
    }
    // An interrupted connect goes on in the background, just like one in progress. POLLOUT tells
    // that it has ended but not how; SO_ERROR gives the outcome and overwrites error, with 0 on
    // success.
    if (error == EINPROGRESS || error == EINTR) {
        socklen_t size = sizeof error;
        if (!WaitUntilReady(descriptor, POLLOUT, SO_SNDTIMEO)) {
            error = ETIMEDOUT;
        } else if (getsockopt(descriptor, SOL_SOCKET, SO_ERROR, &error, &size) != 0) {
            error = errno;
        }
    }
    SetBlocking(descriptor, true);
    // This has to follow the wait above, which still reads the limit for connecting from
    // SO_SNDTIMEO.
    SetTimeOut(descriptor, SO_SNDTIMEO, GetTimeOut(descriptor, SO_RCVTIMEO));
    return error == 0 ? 0 : Fail(error);
}

int ioctlsocket(SOCKET socket, uint32_t, uint32_t* nonBlocking)
{
    SetBlocking(ToDescriptor(socket), *nonBlocking == 0);
    return 0;
}

int send(SOCKET socket, const char* bytes, int count, int)
{
    const int descriptor = ToDescriptor(socket);
    // MSG_NOSIGNAL makes a closed connection an EPIPE error; otherwise SIGPIPE would by default
    // end the process. The result may be less than count.
    return TransferInTime(descriptor, POLLOUT, SO_SNDTIMEO,
        [&] { return ::send(descriptor, bytes, static_cast<size_t>(count), MSG_DONTWAIT | MSG_NOSIGNAL); });
}

int recv(SOCKET socket, char* bytes, int count, int)
{
    const int descriptor = ToDescriptor(socket);
    return TransferInTime(descriptor, POLLIN, SO_RCVTIMEO,
        [&] { return ::recv(descriptor, bytes, static_cast<size_t>(count), MSG_DONTWAIT); });
}

int closesocket(SOCKET socket) { return close(ToDescriptor(socket)) == 0 ? 0 : Fail(errno); }

void SetTimeOuts(SOCKET socket, uint32_t connectMilliseconds, uint32_t transferMilliseconds)
{
    const auto toTime = [](uint32_t milliseconds) {
        // 2500 ms becomes 2 s and 500000 µs; 0 becomes a zero time, which means no limit.
        return timeval{milliseconds / 1000, milliseconds % 1000 * 1000};
    };
    // Connecting waits like a send; connect then puts the time-out of transfers in this one's place.
    SetTimeOut(ToDescriptor(socket), SO_SNDTIMEO, toTime(connectMilliseconds));
    SetTimeOut(ToDescriptor(socket), SO_RCVTIMEO, toTime(transferMilliseconds));
}

} // namespace WinSock
