#pragma once

// An archive with the pictures of the bands' buttons in twice their size. resources/pictures/make-archive.py
// writes it during the build.
extern const unsigned char kLargeButtons[];
extern const int kLargeButtonsSize;
