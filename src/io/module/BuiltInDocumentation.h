#pragma once

#include <span>

struct YDocumentationText {
    const char* section;
    const char* text;
};

// The files resources/documentation/SECTION.txt, which the build puts into the library.
extern const std::span<const YDocumentationText> kBuiltInDocumentation;
