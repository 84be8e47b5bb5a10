#pragma once

#include "core/containers/YArray.h"
#include "core/text/YString.h"

// Texts in another language, found by the English text and the context it stands in.
class YTranslator {
public:
    void Add(const YString& text, const YString& context, const YString& translation);
    const YString* Find(const YString& text, const YString& context) const; // null when there is none

private:
    struct Entry {
        YString text;
        YString context;
        YString translation;

        int CompareTo(const YString& soughtText, const YString& soughtContext) const;
    };
    static constexpr uint32_t kBuckets = 256;

    static uint32_t BucketOf(const YString& text, const YString& context);

    YArray<Entry> buckets[kBuckets]; // each in ascending order
};
