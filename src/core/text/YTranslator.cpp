/*
 * Keeps translations in hashed buckets, each sorted by text and then by context. Add and Find
 * share BucketOf and CompareTo, so both look in the same place.
 */
#include "core/text/YTranslator.h"

#include "core/containers/Sorting.h"
#include "core/text/TextComparison.h"

void YTranslator::Add(const YString& text, const YString& context, const YString& translation)
{
    YArray<Entry>& bucket = buckets[BucketOf(text, context)];
    int32_t index = 0;
    while (index < bucket.GetCount() && bucket[index].CompareTo(text, context) < 0) {
        ++index;
    }
    bucket.Insert(index, {text, context, translation});
}

const YString* YTranslator::Find(const YString& text, const YString& context) const
{
    const YArray<Entry>& bucket = buckets[BucketOf(text, context)];
    const int32_t found = FindInSorted(
        0, bucket.GetCount() - 1, [&](int32_t index) { return bucket[index].CompareTo(text, context); });
    // The pointer leads into the bucket, so a later Add can shift another entry under it.
    return found < 0 ? nullptr : &bucket[found].translation;
}

int YTranslator::Entry::CompareTo(const YString& soughtText, const YString& soughtContext) const
{
    const int order = CompareNoCase(text, soughtText);
    return order != 0 ? order : CompareNoCase(context, soughtContext);
}

uint32_t YTranslator::BucketOf(const YString& text, const YString& context)
{
    // The cast comes before the remainder, which could otherwise be negative: -1 gives bucket 255.
    return static_cast<uint32_t>(text.GetHash() ^ context.GetHash()) % kBuckets;
}
