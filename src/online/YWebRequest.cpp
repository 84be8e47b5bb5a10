/*
 * Sends a form on a thread of its own and keeps the reply until it is fetched. The worker gathers
 * its result without the lock, publishes it under the lock and then reports the end. Destroying a
 * request does not wait for the network: its worker is told to stop and joins a list of abandoned
 * ones, which later requests clear of those that have ended. WaitForWorkers clears the rest.
 */
#include "online/YWebRequest.h"

#include "core/threads/YThread.h"
#include "io/network/YHTTPStream.h"
#include "io/xml/XMLLimits.h"

namespace {

constexpr uint32_t kConnectMilliseconds = 10000;
// Each receive or send gives up after this time, so a request to stop is noticed within about a
// tenth of a second.
constexpr uint32_t kStopCheckMilliseconds = 100;
constexpr int64_t kMostReplyBytes = kMostXMLBytes;

// No YException, which text readers would take for the end of the text.
struct BrokenOff { };

// Waits in short steps for as long as its thread is wanted, and takes no endless reply.
class StoppableStream : public YHTTPStream {
public:
    explicit StoppableStream(const YThread& thread)
        : thread(thread)
    {
        SetTimeOuts(kConnectMilliseconds, kStopCheckMilliseconds);
    }

    // Gives what has come so far, and 0 at the end.
    int32_t ReadSome(char* bytes, int32_t count)
    {
        const int32_t received = Transfer([&] { return WinSock::recv(socket, bytes, count, 0); });
        // Summed over all reads of the stream, so that many small pieces run into the limit too.
        if ((total += received) > kMostReplyBytes) {
            throw BrokenOff();
        }
        return received;
    }

    int32_t Read(void* buffer, int32_t count) override
    {
        int32_t received = 0;
        while (received < count) {
            const int32_t piece = ReadSome(static_cast<char*>(buffer) + received, count - received);
            if (piece == 0) {
                break;
            }
            received += piece;
        }
        return received;
    }

    void Write(const void* bytes, int32_t count) override
    {
        for (int32_t sent = 0; sent < count;) {
            // A send may take only part of the bytes; the rest is offered again.
            sent += Transfer([&] {
                return WinSock::send(socket, static_cast<const char*>(bytes) + sent, count - sent, 0);
            });
        }
    }

private:
    template <typename Call> int32_t Transfer(const Call& call)
    {
        while (!thread.IsStopRequested()) {
            // Zero counts as a result, since recv reports the end of the connection that way. Only
            // a timeout leads to another attempt; other errors and a stop request end in
            // BrokenOff.
            if (const int32_t count = call(); count >= 0) {
                return count;
            }
            if (WinSock::WSAGetLastError() != WinSock::WSAETIMEDOUT) {
                break;
            }
        }
        throw BrokenOff();
    }

    const YThread& thread;
    int64_t total = 0;
};

std::optional<std::string> ReadBody(StoppableStream& stream, bool firstLineOnly)
{
    const int64_t announced = stream.GetSize();
    std::string body;
    char piece[4096];
    while (announced <= 0 || std::ssize(body) < announced) {
        const std::string_view received(piece, stream.ReadSome(piece, sizeof piece));
        if (received.empty()) {
            // With 5000 bytes announced and 3000 received, the reply is incomplete and there is no
            // body. Without a size, the end of the connection is the regular end.
            return announced > 0 ? std::nullopt : std::optional(std::move(body));
        }
        if (const size_t end = received.find('\n'); firstLineOnly && end != received.npos) {
            // Earlier pieces had no line break, so together with them this is the whole first
            // line. It returns without waiting for the service to close the connection.
            return body.append(received.substr(0, end));
        }
        body.append(received);
    }
    return body;
}

} // namespace

class YWebRequest::Worker : public YThread {
public:
    Worker(const YString& url, YWebForm form, std::function<void()> onFinished)
        : onFinished(std::move(onFinished))
        , address(SplitURL(url))
        , form(std::move(form))
    {
    }
    // Has to happen here: when the base class's destructor runs, the members that Run uses are
    // already gone.
    ~Worker() override { Stop(); }

    YLock lock; // for the next two
    std::function<void()> onFinished;
    YWebReply reply;
    Worker* nextAbandoned = nullptr;

private:
    int32_t Run() override
    {
        YWebReply result;
        try {
            Send(result);
        } catch (const YException& failure) { // the reply has no body then
            WriteToLog("YWebRequest::Worker::Run", failure.GetMessage());
        } catch (...) {
            WriteToLog("YWebRequest::Worker::Run", "The connection broke off, or the user gave up.");
        }
        // Held during the callback as well, so the request's destructor waits until a running
        // callback has returned, and none starts afterwards. The callback runs on this thread and
        // must not wait for the one that destroys the request.
        const YLockGuard guard(lock);
        reply.body = std::move(result.body);
        reply.hasSuccessStatus = result.hasSuccessStatus;
        if (result.connectionError) {
            reply.connectionError.emplace(*result.connectionError);
        }
        if (onFinished) {
            onFinished();
        }
        return 0;
    }

    void Send(YWebReply& result)
    {
        YHTTPStream::Fields fields;
        for (const YAttribute& field : form.fields) {
            fields.Add(std::make_unique<YAttribute>(field));
        }
        StoppableStream stream(*this);
        try {
            if (form.method == YWebMethod::Get) {
                stream.OpenGet(address.host, address.path, fields, address.port);
            } else {
                stream.OpenPost(address.host, address.path, fields, address.port);
            }
        } catch (const YException& error) {
            // Only a failure to open reaches the caller as an error. Later ones are logged by Run
            // and show as a missing body.
            result.connectionError.emplace(error);
            return;
        }
        result.hasSuccessStatus = stream.SendRequest(1);
        result.body = ReadBody(stream, form.firstLineOnly);
    }

    const YURLParts address;
    const YWebForm form;
};

YWebRequest::Worker* YWebRequest::abandoned = nullptr;

YWebRequest::YWebRequest(const YString& url, YWebForm form, std::function<void()> onFinished)
    : worker(std::make_unique<Worker>(url, std::move(form), std::move(onFinished)))
{
    DeleteEndedWorkers(0);
    // Not in the Worker's constructor, since Run needs the finished object.
    worker->Start();
}

YWebRequest::~YWebRequest()
{
    worker->RequestStop();
    // The guard still uses the worker's lock after the release below, which works because the
    // worker is not deleted here. This lock does not cover the list, so requests should be
    // created, destroyed and waited for on one thread.
    const YLockGuard guard(worker->lock);
    worker->onFinished = nullptr;
    worker->nextAbandoned = abandoned;
    abandoned = worker.release();
}

YWebReply YWebRequest::TakeReply()
{
    const YLockGuard guard(worker->lock);
    // Moves the reply out, so it can be fetched only once; before the worker has finished it has
    // no body.
    return std::move(worker->reply);
}

void YWebRequest::WaitForWorkers() { DeleteEndedWorkers(-1); }

void YWebRequest::DeleteEndedWorkers(int milliseconds)
{
    // Points to the link rather than the worker, so that the first one is unlinked like any other.
    // After a removal the same link is looked at again, as it now leads to the next worker.
    for (Worker** link = &abandoned; *link;) {
        if (Worker* candidate = *link; candidate->Wait(milliseconds)) {
            *link = candidate->nextAbandoned;
            delete candidate;
        } else {
            link = &candidate->nextAbandoned;
        }
    }
}
