#pragma once

#include "io/streams/YStdFileStream.h"

// The standard input and output of the process, which stay open when it goes.
class YConsoleStream : public YStdFileStream {
public:
    explicit YConsoleStream(std::FILE* input = stdin, std::FILE* output = stdout);
    ~YConsoleStream() override { Close(); }

    void Close() override { readHandle = writeHandle = nullptr; }

    void Write(const void* bytes, int32_t count) override; // a closed output is no failure
    int32_t Read(void* buffer, int32_t count) override;
    YLineResult ReadLine(char* buffer, int32_t size) override; // a longer line comes in several pieces
};
