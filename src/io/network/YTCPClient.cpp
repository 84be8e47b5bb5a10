/*
 * Runs a TCP connection over WinSock as a stream and turns its failures into network errors.
 * Connect makes a new socket, finds the address of the host and connects; Read and Write then loop
 * until the whole count is through or the connection fails. INVALID_SOCKET marks the closed state,
 * which both check first. A time-out is also remembered until the next read or Close, so that
 * CheckRead can report it later.
 */
#include "io/network/YTCPClient.h"

#include "core/text/Translation.h"
#include "core/text/YCharBuffer.h"
#include "io/module/Globals.h"

using namespace WinSock;

namespace {

template <typename... Arguments> YException NetworkError(const char* pattern, const Arguments&... arguments)
{
    return TranslatedError(YErrorKind::Network, pattern, arguments...);
}

} // namespace

void YNetEntity::Resolve(const YString& hostName)
{
    const hostent* entry = gethostbyname(hostName.ToUTF8().GetChars());
    if (!entry) {
        throw NetworkError("Could not resolve network name \"{0}\".", hostName);
    }
    // The entry belongs to WinSock, and the next lookup on this thread may overwrite it; hence
    // both values are copied at once.
    address = *entry->h_addr_list[0];
    name = YString::CopyFromChars(entry->h_name);
}

void YNetEntity::SetLocalHost()
{
    char hostName[256];
    if (gethostname(hostName, sizeof hostName) != 0) {
        throw NetworkError("Could not resolve host network name.");
    }
    Resolve(YString::CopyFromChars(hostName));
}

YSocketStream::~YSocketStream() { Close(); }

void YSocketStream::SetTimeOuts(uint32_t connecting, uint32_t transfer)
{
    connectTimeOut = connecting;
    transferTimeOut = transfer;
}

void YSocketStream::CreateSocket()
{
    if (!NetworkStart.HasSucceeded()) {
        throw NetworkError("WinSock could not be initialized.");
    }
    // Connecting again, as after an HTTP redirection, drops the former socket together with its
    // time-out mark.
    Close();
    const protoent* protocol = getprotobyname("tcp");
    if (!protocol) {
        throw NetworkError("Could not retrieve TCP protocol info.");
    }
    socket = WinSock::socket(AF_INET, SOCK_STREAM, protocol->p_proto);
    if (socket == INVALID_SOCKET) {
        throw NetworkError("Could not create TCP socket.");
    }
    // Set before connecting, since the first of the two limits that very wait.
    WinSock::SetTimeOuts(socket, connectTimeOut, transferTimeOut);
    localHost.SetLocalHost();
}

void YSocketStream::Close()
{
    if (socket != INVALID_SOCKET) {
        closesocket(socket);
        socket = INVALID_SOCKET;
    }
    timedOut = false;
}

int32_t YSocketStream::Read(void* buffer, int32_t count)
{
    CheckOpen();
    int32_t received = 0;
    while (received < count) {
        const int piece = recv(socket, static_cast<char*>(buffer) + received, count - received, 0);
        if (piece > 0) {
            received += piece;
            continue;
        }
        // A result of 0 means that the peer has closed in good order, which sets no error code to
        // ask for.
        const int error = piece == 0 ? 0 : WSAGetLastError();
        timedOut = error == WSAETIMEDOUT;
        CheckRead();
        // If the peer ends after 40 of 100 bytes, this call returns 40 and the next one -1. A
        // socket that would block before the first byte gives 0 instead.
        return received == 0 && error != WSAEWOULDBLOCK ? -1 : received;
    }
    return received;
}

void YSocketStream::Write(const void* bytes, int32_t count)
{
    if (socket == INVALID_SOCKET) {
        throw NetworkError("Could not write to socket stream.");
    }
    int32_t sent = 0;
    // send may take fewer bytes than offered, so the rest is offered again. Every failure throws;
    // a normal return means that WinSock has accepted all bytes, not that the peer has them.
    while (sent < count) {
        const int piece = send(socket, static_cast<const char*>(bytes) + sent, count - sent, 0);
        if (piece > 0) {
            sent += piece;
        } else if (sent == 0 && (piece == 0 || WSAGetLastError() != WSAEWOULDBLOCK)) {
            throw NetworkError("All data were not sent before target disconnected.");
        } else {
            throw NetworkError("Not all data have been sent.");
        }
    }
}

void YSocketStream::CheckRead() const
{
    if (timedOut) {
        throw NetworkError("The network connection timed out.");
    }
}

void YSocketStream::CheckOpen() const
{
    if (socket == INVALID_SOCKET) {
        throw NetworkError("The network socket stream has not been initialized.");
    }
}

void YTCPClient::Connect(uint16_t port, const YString& host)
{
    CreateSocket();
    const uint32_t address = inet_addr(host.ToChars().GetChars());
    // inet_addr gives INADDR_NONE for text that is no dotted address, so only then is the host
    // looked up by name.
    if (address == INADDR_NONE) {
        server.Resolve(host);
    } else {
        server.address = address;
    }
    ConnectToServer(port);
}

void YTCPClient::ConnectToServer(uint16_t port)
{
    if (port != 0) {
        server.port = port;
    }
    // The port is kept in the machine's byte order and swapped here, while the address is in
    // network order already.
    const sockaddr_in address = {AF_INET, htons(server.port), server.address, {}};
    const int result = connect(socket, &address, sizeof address);
    if (result == SOCKET_ERROR) {
        throw NetworkError("Could not connect to a TCP server (host {0}, port {1}, code {2}).",
            FormatIPv4Address(server.address), server.port, result);
    }
}

YString FormatIPv4Address(uint32_t address)
{
    return FormatText(
        "{0}.{1}.{2}.{3}", address & 0xFF, address >> 8 & 0xFF, address >> 16 & 0xFF, address >> 24);
}
