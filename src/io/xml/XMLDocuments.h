#pragma once

#include "core/text/YString.h"

class YStream;
class YXMLItem;

// Whole XML documents in and out of the system.

// Files, the clipboard and what people may read are indented; the state chunk and the like are compact.
enum class YXMLForm { Indented, Compact };

void WriteXMLDocument(const YXMLItem& item, YStream& stream, YXMLForm form = YXMLForm::Indented,
    const YString& encoding = "utf-8");
void WriteXMLFile(const YXMLItem& item, const YString& path);

// A zlib stream of the compact document: the plug-in's state chunk.
void WriteXMLCompressed(const YXMLItem& item, YStream& target);
void WriteXMLCompressedFile(const YXMLItem& item, const YString& path);
void CopyXMLToClipboard(int32_t format, const YXMLItem& item);

// Reading replaces everything inside the item, and its name by the root element's. False when there was no
// markup. More than 64 MB, unpacked, or a million elements or attributes are refused.
bool ReadXMLFromStream(YXMLItem& item, YStream& source);
bool ReadXMLFile(YXMLItem& item, const YString& path); // false when it is cut off, or more follows the root
bool ReadXMLCompressed(YXMLItem& item, YStream& source); // plain XML too; false also when it is cut off
void ReadXMLFromClipboard(int32_t format, YXMLItem& item);
