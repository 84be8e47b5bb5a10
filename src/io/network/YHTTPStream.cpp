/*
 * Sends a GET or POST request over a TCP connection and parses the head of the reply, which leaves
 * the stream at the first byte of the body. Opening stores the parts of the request and connects
 * at once. SendRequest then writes the request from those members and reads the head; for a
 * redirection it changes the members, connects anew and repeats both steps. An open call must
 * therefore come before each SendRequest.
 */
#include "io/network/YHTTPStream.h"

#include "core/files/Paths.h"
#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "core/text/YCharBuffer.h"
#include "core/text/YEncoding.h"

namespace {

YException HTTPError(const char* message) { return TranslatedError(YErrorKind::HTTP, message); }

// Each byte of the text's UTF-8 form stands for itself.
YString EncodeUTF8Value(const YString& text)
{
    // EncodeURLValue looks at 16-bit units and writes only two digits for each, so the text is
    // first spread to one unit per UTF-8 byte: U+00E9 becomes C3 A9 and then "%C3%A9".
    const YCharBuffer bytes = text.ToUTF8(false);
    return EncodeURLValue(YString::CopyFromChars(bytes.GetChars(), bytes.GetSize()));
}

// Only the values pass through the encoder, so names must already be fit for an address. The
// fields a = "1" and b = "x y" give "a=1&b=x%20y".
YString EncodeFields(const YHTTPStream::Fields& fields, YString (*encode)(const YString&))
{
    YString text;
    for (const YAttribute* field : fields) {
        if (!text.IsEmpty()) {
            text.Append("&");
        }
        text.Append(field->name).Append("=").Append(encode(field->value));
    }
    return text;
}

template <typename MustEscape> YString EscapeUnits(const YString& text, const MustEscape& mustEscape)
{
    static constexpr char kDigits[] = "0123456789ABCDEF";
    YString result;
    for (int i = 0; i < text.GetLength(); ++i) {
        const char16_t unit = text[i];
        if (mustEscape(unit)) {
            const char16_t escaped[] = {u'%', static_cast<char16_t>(kDigits[unit >> 4 & 15]),
                static_cast<char16_t>(kDigits[unit & 15])};
            result.AppendUnits(escaped, 3);
        } else {
            result.Append(unit);
        }
    }
    return result;
}

} // namespace

void YHTTPStream::OpenGet(const YString& host, const YString& path, const Fields& fields, uint16_t port)
{
    Open(Method::Get, host, path, port);
    encodedFields = EncodeFields(fields, EncodeURLValue);
}

void YHTTPStream::OpenPost(const YString& host, const YString& path, const Fields& fields, uint16_t port)
{
    Open(Method::Post, host, path, port);
    encodedFields = EncodeFields(fields, EncodeUTF8Value);
}

void YHTTPStream::Open(Method newMethod, const YString& newHost, const YString& newPath, uint16_t newPort)
{
    method = newMethod;
    host = newHost;
    path = newPath;
    port = newPort;
    // Until a reply is read, -1 / 100 is 0, which counts neither as a redirection nor as success.
    status = -1;
    Connect(port, host);
}

bool YHTTPStream::SendRequest(int redirects)
{
    WriteRequest();
    ReadReplyHead();
    // The division leaves the class of the status: 302 / 100 is 3. When the redirections are used
    // up, the last 3xx reply stays in place and the result is false.
    for (; redirects > 0 && status / 100 == 3; --redirects) {
        FollowRedirection();
        WriteRequest();
        ReadReplyHead();
    }
    return status / 100 == 2;
}

void YHTTPStream::WriteRequest()
{
    const YEncoding::Codec& codec = YEncoding::GetCodec("utf-8");
    YTextWriter writer(*this, 1024);
    const auto writeLine = [&](const YString& line) { codec.WriteText(writer, line + "\r\n"); };
    YCharBuffer body;
    if (method == Method::Post) {
        // Converted before the head is written, because Content-Length counts UTF-8 bytes and not
        // units of the text.
        body = encodedFields.ToUTF8(false);
        writeLine(FormatText("POST {0} HTTP/1.0", EncodeURLPath(path)));
        writeLine("Content-Type: application/x-www-form-urlencoded");
        writeLine(FormatText("Content-Length: {0}", body.GetSize()));
    } else {
        YString target = EncodeURLPath(path);
        if (!encodedFields.IsEmpty()) {
            target.Append("?").Append(encodedFields);
        }
        writeLine(FormatText("GET {0} HTTP/1.0", target));
    }
    writeLine(FormatText("Host: {0}:{1}", host, port));
    writeLine("Connection: Close");
    writeLine({});
    // The writer holds the head back in its buffer, while the body goes straight to the socket.
    // Without the flush the body could overtake the head.
    writer.Flush();
    Write(body.GetBytes(), body.GetSize());
}

void YHTTPStream::ReadReplyHead()
{
    const YEncoding::Codec& codec = YEncoding::GetCodec("utf-8");
    YTextReader reader(*this, 1); // a larger buffer would take the begin of the body along
    const auto readLine = [&](YString& line) {
        const bool found = codec.ReadText(reader, line);
        // Without this, a time-out would be reported as an invalid header by the callers below.
        CheckRead();
        return found;
    };

    YString line;
    if (!readLine(line)) {
        throw HTTPError("Invalid HTTP reply header.");
    }
    const int blank = line.Find(u' ');
    if (blank < 0) {
        throw HTTPError("Invalid HTTP reply header line.");
    }
    // In "HTTP/1.0 404 Not Found" the blank is at 8: the three characters from 9 on are the
    // status, and the rest from 12 on, once trimmed, is the reason.
    status = static_cast<int32_t>(StringToInteger(line.SubString(blank + 1, 3)));
    reason = TrimmedCopy(line.SubString(blank + 4, line.GetLength()));

    // After a redirection this runs again on the same object, so headers and length of the former
    // reply must go first.
    headers.Clear();
    contentLength = 0;
    for (;;) {
        if (!readLine(line)) {
            throw HTTPError("YHTTPStream reading HTTP reply header.");
        }
        if (line.IsEmpty()) {
            break;
        }
        const int colon = line.Find(u':');
        if (colon < 0) {
            throw HTTPError("YHTTPStream invalid HTTP reply header line.");
        }
        const YString name = TrimmedCopy(line.SubString(0, colon));
        const YString value = TrimmedCopy(line.SubString(colon + 1, line.GetLength()));
        AddHeader(name, value);
        if (CompareNoCase(name, "Content-length") == 0) {
            contentLength = StringToInteger(value);
        }
    }
    headers.Sort();
}

// Replaces the parts of the address that Location names and connects to the result. A path from
// the root or a relative one keeps host and port. A 3xx reply without Location ends in the
// exception of GetHeader.
void YHTTPStream::FollowRedirection()
{
    const YString location = GetHeader("Location");
    if (location.Find(u'/') == 0) {
        path = location; // a whole address may stand in its query
    } else if (location.FindNoCase("://") >= 0) {
        const YURLParts parts = SplitURL(location);
        host = parts.host;
        path = parts.path;
        port = parts.port;
    } else {
        path = ResolveRelativePath(path, location);
        if (path.Find(u'/') != 0) {
            path.Insert(0, "/"); // the root folder has no name
        }
    }
    // The new location brings its own query, and WriteRequest would append the old fields to it
    // after another "?". A POST keeps its fields and sends them again.
    if (method == Method::Get) {
        encodedFields.Clear();
    }
    // This closes the former socket, and with it goes the unread body of the redirecting reply.
    Connect(port, host);
}

YString YHTTPStream::GetHeader(const YString& name) const
{
    const int32_t index = headers.FindAttributeIndex(name);
    if (index < 0) {
        throw HTTPError("Requested HTTP header not found.");
    }
    return headers[index]->value;
}

void YHTTPStream::AddHeader(const YString& name, const YString& value)
{
    headers.Add(std::make_unique<YAttribute>(YAttribute{name, value}));
}

YString EncodeURLValue(const YString& text)
{
    return EscapeUnits(text, [](char16_t unit) {
        // Setting bit 0x20 turns upper case into lower, 'A' (0x41) into 'a' (0x61), so one range
        // covers both.
        const bool isLetter = (unit | 0x20) >= u'a' && (unit | 0x20) <= u'z';
        return !isLetter && (unit < u'0' || unit > u'9');
    });
}

YString EncodeURLPath(const YString& text)
{
    // As a signed byte, 0x80 to 0xFF are negative, so one comparison catches them too: 0xE9
    // becomes -23. A "%" passes unchanged, which keeps a path that is already escaped as it is.
    return EscapeUnits(text, [](char16_t unit) { return static_cast<int8_t>(unit) <= 32; });
}

YURLParts SplitURL(const YString& url)
{
    const int scheme = url.FindNoCase("://");
    const YString address = scheme < 0 ? url : url.SubString(scheme + 3, url.GetLength());
    const int slash = address.Find(u'/');
    YURLParts parts = {address, "/", 80};
    if (slash >= 0) {
        parts.host = address.SubString(0, slash);
        parts.path = address.SubString(slash, address.GetLength());
    }
    const int colon = parts.host.Find(u':');
    if (colon >= 0) {
        const auto port =
            static_cast<uint16_t>(StringToInteger(parts.host.SubString(colon + 1, parts.host.GetLength())));
        // Port 0 must not get through, since ConnectToServer would take it for the last port used.
        parts.port = port == 0 ? 80 : port;
        parts.host = parts.host.SubString(0, colon);
    }
    return parts;
}
