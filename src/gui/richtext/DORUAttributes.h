#pragma once

#include "gui/richtext/YDORUParagraph.h"
#include "gui/richtext/YDORUTableRow.h"

class YAttributeList;

// What the attributes of a tag mean for its item. Of two with one name the later in the list counts; fields
// without an attribute stay as they are.

YString GetLastAttribute(const YAttributeList& attributes, const char* name, const char* otherwise);

void ReadAttributes(const YAttributeList& attributes, YDORUParagraph& paragraph);
void ReadAttributes(const YAttributeList& attributes, YDORUTableRow& row);
void ReadAttributes(const YAttributeList& attributes, YDORUTableCell& cell);
void ReadAttributes(const YAttributeList& attributes, YDORULine& line);
void ReadAttributes(const YAttributeList& attributes, YDORURectangle& rectangle);
void ReadAttributes(const YAttributeList& attributes, YDORUIndicator& indicator);
void ReadAttributes(const YAttributeList& attributes, YDORUImage& image);
