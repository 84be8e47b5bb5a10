/*
 * Turns XML text into items and back, so that tests can compare items as strings.
 */
#pragma once

#include "tests/TextPrinting.h"

#include "io/streams/YMemoryStream.h"
#include "io/xml/XMLDocuments.h"
#include "io/xml/YXMLItem.h"

// Items in tests are written as the XML that makes them.

inline YXMLItem Parse(const std::string& text)
{
    YMemoryStream document;
    document.Attach(text.data(), static_cast<int32_t>(text.size()));
    YXMLItem item;
    ReadXMLFromStream(item, document);
    return item;
}

inline std::string ToXML(const YXMLItem& item)
{
    YMemoryStream document;
    WriteXMLDocument(item, document, YXMLForm::Compact);
    document.Compact();
    const YCharBuffer& buffer = document.GetBuffer();
    std::string text(buffer.GetChars(), buffer.GetSize());
    // Line breaks inside texts go too, so a comparison cannot see them.
    std::erase(text, '\n');
    // Cuts off the XML declaration, which must be there for the position to be right.
    return text.substr(text.find("?>") + 2);
}
