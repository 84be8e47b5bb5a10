#pragma once

#include <string>
#include <string_view>

// UTF-16 and the bytes of this machine's names. Bytes that are no UTF-8, and a backslash, which would
// separate, become the lone surrogates U+DC00 + byte and back, so that every name leads to its own file.
std::u16string FromNativeText(std::string_view text);
std::string ToNativeText(std::u16string_view text);

// For text that names no file: a backslash stays, and what is no UTF-8 becomes U+FFFD.
std::u16string FromUtf8Text(std::string_view text);
