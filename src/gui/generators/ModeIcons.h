#pragma once

// Streams of alpha masks. resources/pictures/make-mode-icons.py writes them during the build.
extern const unsigned char kShapeModeIcon[];
extern const int kShapeModeIconSize;
extern const unsigned char kHarmonicsModeIcon[];
extern const int kHarmonicsModeIconSize;
