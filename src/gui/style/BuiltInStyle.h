#pragma once

// The definition of the style "Default", a resource archive inside the library.
// resources/style/make-style.py writes it during the build.
extern const unsigned char kBuiltInStyle[];
extern const int kBuiltInStyleSize;
