#pragma once

#include "core/text/YEncoding.h"
#include "io/xml/XMLDocuments.h"

// Writes an item tree as the text of an XML document.
class YXMLWriter {
public:
    YXMLWriter(YStream& target, const YEncoding::Codec& codec, YXMLForm form);

    void WriteDocument(const YXMLItem& root, const YString& encoding);

private:
    void WriteElement(const YXMLItem& item, int32_t level);
    void WriteWrappedText(const YString& text, int32_t tabs);

    void Append(char16_t unit)
    {
        if (filled == kRunLength) {
            EncodeRun();
        }
        run[filled++] = unit;
    }
    void Append(const YString& text);
    void AppendTabs(int32_t count);
    void AppendEscaped(const YString& text);
    int32_t AppendEscapedCharacter(const YString& text, int32_t index); // returns the index behind it
    void EncodeRun();

    static constexpr int32_t kRunLength = 1024;

    const YEncoding::Codec& codec;
    const YXMLForm form;
    YTextWriter writer;

    // The codec gets the text in runs, not in the small pieces of which it consists.
    char16_t run[kRunLength];
    int32_t filled = 0;
    int64_t encoded = 0;
};
