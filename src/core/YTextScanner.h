#pragma once

#include "core/YString.h"

#include <memory>

// The fields of a text that was matched against a pattern of YFormatter's kind, read in the order of their
// numbers. A field that the match did not reach, and every one after a field without digits, leaves its
// target unchanged.
class YTextScanner {
public:
    YTextScanner(const YString& pattern, const YString& text);
    ~YTextScanner();

    void ReadArgument(int64_t& value);
    void ReadArgument(int32_t& value);
    void ReadArgument(int16_t& value);
    void ReadArgument(int8_t& value);

private:
    struct Block;
    std::unique_ptr<Block> block;
};

YTextScanner ScanFormattedText(const YString& pattern, const YString& text);
