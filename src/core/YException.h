#pragma once

#include "core/Log.h"
#include "core/text/YString.h"

// The high byte names the area, the low byte the kind of failure within it.
enum class YErrorKind : int32_t {
    General = 0,
    NotImplemented = 1,
    InvalidArgument = 2,
    StreamData = 256,
    CannotOpen = 257,
    NotOpen = 258,
    Network = 512,
    HTTP = 513,
    Graphics = 768,
};

// What every failure throws, by value: the message that the user will read, and its kind.
class YException {
public:
    explicit YException(const YString& message, YErrorKind kind = YErrorKind::General)
        : message(message)
        , kind(kind)
    {
    }
    YException(const YString& detail, const YString& message, YErrorKind kind)
        : detail(detail)
        , message(message)
        , kind(kind)
    {
    }
    YException(const YException&) = default;
    virtual ~YException() = default;

    const YString& GetDetail() const { return detail; }
    const YString& GetMessage() const { return message; }
    YErrorKind GetKind() const { return kind; }

private:
    YString detail;
    YString message;
    YErrorKind kind;
};

// Where an exception ends that is none of ours, so a fault: hosts and users hear nothing of it. It goes to
// the log, and tests listen.
void ReportSystemException(const char* entry);

using SystemExceptionListener = void (*)(const char* entry); // called within the handler, on any thread
void ListenToSystemExceptions(SystemExceptionListener listener);

// Runs what no exception may leave: a YException ends in the log, any other is reported.
template <typename Action> void RunGuarded(const char* entry, const Action& action) noexcept
{
    try {
        action();
    } catch (const YException& failure) { // the caller sees what is missing
        WriteToLog(entry, failure.GetMessage());
    } catch (...) {
        ReportSystemException(entry);
    }
}
