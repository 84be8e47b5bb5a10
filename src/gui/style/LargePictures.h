#pragma once

// An archive with pictures of the library in twice their size. resources/pictures/make-archive.py writes it
// during the build.
extern const unsigned char kLargePictures[];
extern const int kLargePicturesSize;
