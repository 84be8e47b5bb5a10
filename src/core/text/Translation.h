#pragma once

#include "core/YException.h"
#include "core/text/YFormatter.h"

class YTranslator;

// Null, so that texts stay as they are. Whoever installs one does so before other threads translate.
extern YTranslator* InstalledTranslator;

// The hook that messages pass through before the user sees them.
YString TranslateText(const YString& text, const YString& context = {});

// The failure whose translated pattern is filled with the arguments.
template <typename... Arguments>
YException TranslatedError(YErrorKind kind, const char* pattern, const Arguments&... arguments)
{
    return YException(FormatText(TranslateText(pattern), arguments...), kind);
}

// For an operation that only some derived classes have.
[[noreturn]] void ThrowNotImplemented(const char* service);

// The system's text for the calling thread's last failed call, with its line break.
YString GetLastErrorText();

// The same failure with a blank and the system's text behind the message, when there is one.
template <typename... Arguments> YException SystemError(const char* pattern, const Arguments&... arguments)
{
    const YString reason = GetLastErrorText();
    YString message = FormatText(TranslateText(pattern), arguments...);
    if (!reason.IsEmpty()) {
        message.Append(" ").Append(reason);
    }
    return YException(message);
}
