#pragma once

#include <atomic>
#include <cstdint>
#include <cstdlib>
#include <functional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

// A server on a port that the system chose. It answers each connection in turn with one of the given replies.
class TestServer {
public:
    enum class After { Close, StaySilent, Drip }; // Drip: digit after digit, until the client leaves
    using Service = std::function<std::string(const std::string& request)>;

    TestServer()
        : listener(socket(AF_INET, SOCK_STREAM, 0))
    {
        sockaddr_in address = {};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(listener, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
    }
    TestServer(const TestServer&) = delete;
    TestServer& operator=(const TestServer&) = delete;
    ~TestServer()
    {
        GetRequests();
        for (const int connection : silentConnections) {
            close(connection);
        }
        close(listener);
    }

    // Until then connections are refused.
    void Answer(std::vector<std::string> replies, After after = After::Close)
    {
        const size_t count = replies.size();
        Serve(
            [this, replies = std::move(replies)](const std::string&) { return replies[requests.size() - 1]; },
            after, count);
    }

    // The same with replies that depend on the requests. The service runs on the server's thread.
    void Serve(Service service, After after = After::Close, size_t count = SIZE_MAX)
    {
        listen(listener, 8);
        worker = std::thread([this, service = std::move(service), after, count] {
            while (requests.size() < count) {
                const int connection = accept(listener, nullptr, nullptr);
                if (connection < 0) {
                    return; // the test is over
                }
                requests.push_back(ReadRequest(connection));
                const std::string reply = service(requests.back());
                send(connection, reply.data(), reply.size(), MSG_NOSIGNAL);
                if (after == After::Drip) {
                    Drip(connection);
                }
                if (after == After::StaySilent) {
                    silentConnections.push_back(connection);
                } else {
                    close(connection);
                }
            }
        });
    }

    // Takes no connection, and the system itself only a few.
    void Ignore() { listen(listener, 0); }

    // Ends the server and gives what it was sent.
    const std::vector<std::string>& GetRequests()
    {
        if (worker.joinable()) {
            shutdown(listener, SHUT_RDWR);
            worker.join();
        }
        return requests;
    }

    uint16_t port;
    std::atomic<int> drops = 0; // on the present connection; 0 again once its client has left

private:
    void Drip(int connection)
    {
        pollfd client{connection, POLLRDHUP, 0};
        while (poll(&client, 1, 2) == 0 && send(connection, "2", 1, MSG_NOSIGNAL) == 1) {
            ++drops;
        }
        drops = 0;
    }

    static std::string ReadRequest(int connection)
    {
        static const std::string kLength = "Content-Length: ";
        std::string request;
        size_t size = std::string::npos;
        char piece[4096];
        while (request.size() < size) {
            const ssize_t count = recv(connection, piece, sizeof piece, 0);
            if (count <= 0) {
                break;
            }
            request.append(piece, static_cast<size_t>(count));
            const size_t headEnd = request.find("\r\n\r\n");
            if (headEnd != std::string::npos) {
                const size_t length = request.find(kLength);
                size = headEnd + 4
                    + (length > headEnd ? 0
                                        : strtoul(request.c_str() + length + kLength.size(), nullptr, 10));
            }
        }
        return request;
    }

    int listener;
    std::thread worker;
    std::vector<std::string> requests;
    std::vector<int> silentConnections;
};
