#pragma once

#include "core/YException.h"
#include "io/xml/YXMLItem.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

enum class YWebMethod { Post, Get };

// A form to be sent.
struct YWebForm {
    std::vector<YAttribute> fields;
    bool firstLineOnly = false; // of the reply's body
    YWebMethod method = YWebMethod::Post;
};

struct YWebReply {
    std::optional<std::string> body; // none unless it came whole, whatever the status
    std::optional<YException> connectionError;
    bool hasSuccessStatus = false;
};

// Sends a form on a thread of its own. All requests are made and destroyed by one thread, which never waits.
class YWebRequest {
public:
    // The worker calls the function once the reply is there, but never after this object has gone.
    YWebRequest(const YString& url, YWebForm form, std::function<void()> onFinished);
    YWebRequest(const YWebRequest&) = delete;
    YWebRequest& operator=(const YWebRequest&) = delete;
    ~YWebRequest(); // nothing more is sent

    YWebReply TakeReply(); // a failure while the request still runs

    // A name look-up cannot be broken off, so a worker may outlive its request, though not the module.
    static void WaitForWorkers();

private:
    class Worker;

    static void DeleteEndedWorkers(int milliseconds);

    static Worker* abandoned; // a chain, since no destructor of a global may wait for them
    std::unique_ptr<Worker> worker;
};
