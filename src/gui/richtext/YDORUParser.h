#pragma once

#include "gui/richtext/YDORUParagraph.h"
#include "gui/richtext/YDORUTableRow.h"
#include "io/xml/YMLParser.h"
#include "io/xml/YXMLItem.h"

// Builds the items of a rich text from its markup. Unknown tags and attributes are ignored.
//
//   b i s l1 l2 l3 l4 normal            fonts; the innermost one counts, and any closing tag ends it
//   cd cred cgreen cblue clight cdark   colours, likewise
//   alpha (value), ci                   faint text, inverted text
//   p left center right justify         paragraphs (singleline, background); an alignment outlives its tag
//   tr                                  a row (height, cellspaces, frame)
//   td                                  a cell (width, autosize, valign, frame, background)
//   li                                  a row with a bullet (size: 1 to 3)
//   img                                 in the text (icon, bitmap, number or id; place)
//   hline                               (size, color, alpha, hspace, vspace; place)
//   rectangle, indicator                (color, bordercolor; place), the second with value, min, max, middle
//   tagset (name)                       makes a new tag of the tags inside it
//
// background: invert, fillalpha, fill. frame: padding, border, borderalpha. place: width, height, align,
// valign. Sizes are pixels, "50%" or the name of a metric; fillalpha, borderalpha and colours are
// hexadecimal.
class YDORUParser final : public YMLParser {
public:
    YDORUParser(YDORUContainer& root, bool singleLine)
        : root(root)
        , singleLine(singleLine)
        , container(&root)
    {
    }

    static bool IsBuiltInTag(const YString& name);

private:
    struct TagRecord {
        YString name;
        YAttributeList attributes;
        bool closing;
    };
    struct TagSet {
        YString name;
        std::vector<TagRecord> records;
    };

    bool OnElement(const YString& name, YAttributeList& attributes, bool closing) override;
    bool OnText(YString text) override;

    // These answer whether the tag is one of theirs.
    bool ApplyFormatTag(const YString& name, const YAttributeList& attributes, bool closing);
    bool ApplyParagraphTag(const YString& name, const YAttributeList& attributes, bool closing);
    bool ApplyTableTag(const YString& name, const YAttributeList& attributes, bool closing);
    bool ApplyObjectTag(const YString& name, const YAttributeList& attributes, bool closing);
    void Replay(TagSet& tagSet, bool closing);

    void NewParagraph();
    void SyncRun();
    YDORUTableRow& OpenRow();
    void OpenListRow(const YAttributeList& attributes);
    void CloseRow();
    void Enter(YDORUContainer* newContainer);

    YDORUContainer& root;
    const bool singleLine;

    YDORUContainer* container; // null inside a row, outside its cells, where all content is dropped
    YDORUParagraph* paragraph = nullptr;
    std::vector<YDORUTableRow*> openRows;
    YDORUAlignment alignment = YDORUAlignment::Justify;

    std::vector<YStdFont> fonts;
    std::vector<YStdColor> colors;
    std::vector<uint8_t> alphas;
    int32_t inversions = 0;

    std::vector<TagSet> tagSets;
    bool isRecording = false; // into the last of them
    int32_t replayDepth = 0;
    int32_t replayedRecords = 0;
};
