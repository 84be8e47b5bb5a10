#pragma once

class YString;
class YXMLItem;
struct YContentData;

// Reads the attributes of a control's element that describe its content; what is absent stays. Throws for an
// alignment that does not exist and for broken markup.
void LoadContentFromXml(YContentData& content, const YXMLItem& item);

// Turns a content into a document of rich text. It keeps to one line if the content's text did.
void SetDORU(YContentData& content, const YString& markup);
