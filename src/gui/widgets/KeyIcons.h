#pragma once

// Streams of alpha masks. resources/pictures/make-key-icons.py writes them during the build.
extern const unsigned char kKeyboardIcon[];
extern const int kKeyboardIconSize;
extern const unsigned char kEnterIcon[];
extern const int kEnterIconSize;
extern const unsigned char kBackspaceIcon[];
extern const int kBackspaceIconSize;
