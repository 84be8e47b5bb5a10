#pragma once

#include "io/network/YTCPClient.h"
#include "io/xml/YXMLItem.h"

// One HTTP/1.0 request: open it, send it, then read the reply's body from the stream until it ends.
class YHTTPStream : public YTCPClient {
public:
    using Fields = YList<YAttribute>; // in the order in which they are sent

    // Connect already. The fields go into the address or, for POST, into the request's body.
    void OpenGet(const YString& host, const YString& path, const Fields& fields, uint16_t port = 80);
    void OpenPost(const YString& host, const YString& path, const Fields& fields, uint16_t port = 80);

    // Follows at most that many redirections. True when the server reports success (200 to 299).
    bool SendRequest(int redirects);

    int32_t GetStatus() const { return status; } // -1 before the reply
    const YString& GetReason() const { return reason; }
    YString GetHeader(const YString& name) const; // throws when the reply has none of that name
    int64_t GetSize() override { return contentLength; } // 0 when the server did not tell

protected:
    virtual void AddHeader(const YString& name, const YString& value);

private:
    enum class Method { Get, Post };

    void Open(Method method, const YString& host, const YString& path, uint16_t port);
    void WriteRequest();
    void ReadReplyHead();
    void FollowRedirection();

    Method method = Method::Get;
    YString host;
    uint16_t port = 0;
    YString path;
    YString encodedFields;
    int32_t status = -1;
    YString reason;
    YAttributeList headers; // sorted once the head is complete
    int64_t contentLength = 0;
};

// "%" and two hexadecimal digits for all but ASCII letters and digits; only the low byte of a unit counts.
YString EncodeURLValue(const YString& text);

// The same for control characters, blanks and low bytes from 0x80 alone.
YString EncodeURLPath(const YString& text);

// "http://host:8080/path"; the port is 80 and the path "/" when they are missing.
struct YURLParts {
    YString host;
    YString path;
    uint16_t port;
};
YURLParts SplitURL(const YString& url);
