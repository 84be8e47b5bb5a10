#pragma once

#include "core/text/YPlaceholder.h"

// The fields of a text that was matched against a pattern of YFormatter's kind, read in the order of their
// numbers. A field that the match did not reach leaves its target unchanged.
class YTextScanner {
public:
    YTextScanner(const YString& pattern, const YString& text);

    // The placeholders that the match reached.
    int GetFieldCount() const { return fieldCount; }

    void ReadArgument(int64_t& value);
    void ReadArgument(double& value);
    void ReadArgument(float& value);

    // A field without digits reads as 0 and ends the reading: it and all later ones no longer count.
    void ReadArgument(int32_t& value) { ReadNarrow(value); }
    void ReadArgument(int16_t& value) { ReadNarrow(value); }
    void ReadArgument(int8_t& value) { ReadNarrow(value); }

private:
    struct Field {
        YString text;
        int radix = 10;
    };

    template <typename Integer> void ReadNarrow(Integer& value);

    Field fields[kMaxPlaceholders];
    int fieldCount = 0;
    int next = 0;
};

YTextScanner ScanFormattedText(const YString& pattern, const YString& text);
