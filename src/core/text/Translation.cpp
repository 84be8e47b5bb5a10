#include "core/text/Translation.h"

#include "core/text/YTranslator.h"
#include "windows/Windows.h"

YTranslator* InstalledTranslator = nullptr;

YString TranslateText(const YString& text, const YString& context)
{
    const YString* translation = InstalledTranslator ? InstalledTranslator->Find(text, context) : nullptr;
    return translation ? *translation : text;
}

void ThrowNotImplemented(const char* service)
{
    throw TranslatedError(YErrorKind::NotImplemented, "Service \"{0}\" is not implemented.", service);
}

YString GetLastErrorText()
{
    constexpr uint32_t kUserLanguage = 1024;
    char16_t* text = nullptr;
    const uint32_t length = FormatMessageW(
        FORMAT_MESSAGE_FROM_SYSTEM | FORMAT_MESSAGE_IGNORE_INSERTS | FORMAT_MESSAGE_ALLOCATE_BUFFER, nullptr,
        GetLastError(), kUserLanguage, reinterpret_cast<char16_t*>(&text), 0, nullptr);
    if (length == 0) {
        return "No error description available.";
    }
    const YString description = YString::CopyFromUnits(text, static_cast<int>(length));
    LocalFree(text);
    return description;
}
