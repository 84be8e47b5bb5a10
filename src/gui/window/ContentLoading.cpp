/*
 * Fills a content from the attributes of an XML element. Markup under "doru" makes it a rich text
 * document and shuts out "text", "icon" and "bitmap"; font, alignment, border and spacing are
 * applied after either kind.
 */
#include "gui/window/ContentLoading.h"

#include "core/text/NumberText.h"
#include "gui/richtext/YDORUContent.h"
#include "io/xml/YXMLItem.h"

void LoadContentFromXml(YContentData& content, const YXMLItem& item)
{
    const auto has = [&](const char* attribute) { return item.HasAttribute(attribute); };
    const auto getNumber = [&](const char* attribute, int32_t absent) {
        return has(attribute) ? static_cast<int32_t>(StringToInteger(item.GetAttribute(attribute))) : absent;
    };

    if (has("doru")) {
        SetDORU(content, item.GetAttribute("doru"));
    } else {
        if (has("text")) {
            content.SetText(item.GetAttribute("text"));
        }
        // With both attributes present the icon wins, and the bitmap's name is not even parsed.
        if (has("icon")) {
            content.SetStdIcon(ParseStdIcon(item.GetAttribute("icon")));
        } else if (has("bitmap")) {
            content.SetStdBitmap(ParseStdBitmap(item.GetAttribute("bitmap")));
        }
    }
    if (has("font")) {
        content.font = static_cast<int32_t>(ParseStdFont(item.GetAttribute("font")));
    }
    if (has("alignment")) {
        content.alignment = ParseAlignment(item.GetAttribute("alignment"));
    }
    // Both borders go in with one call, so the one that is absent is passed back with its present
    // value.
    if (has("borderx") || has("bordery")) {
        content.SetBorder(getNumber("borderx", content.borderX), getNumber("bordery", content.borderY));
    }
    content.spacing = getNumber("spacebetweentextandbitmap", content.spacing);
}

void SetDORU(YContentData& content, const YString& markup)
{
    auto document = std::make_unique<YDORUContent>();
    // Stays valid after the move below, which hands over the pointer and leaves the document where
    // it is.
    YDORU& text = document->text;
    text.singleLine = content.textFlags & YContentData::kTextSingleLine;
    content.SetDocument(std::move(document));
    text.SetText(markup);
}
