#pragma once

// The resource archive inside the library; resources/pictures/make-archive.py writes it during the build.
extern const unsigned char kEmbeddedArchive[];
extern const int kEmbeddedArchiveSize;
