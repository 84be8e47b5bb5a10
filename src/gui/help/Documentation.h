#pragma once

#include "core/text/YString.h"

class YControl;

// The manual that a control writes of itself and of all it holds: one web page with a picture, the name and
// the help text of each control, and then the use of each kind of control.

// Replaces the page, and deletes the folder of its pictures with all that is in it. A failure throws, and
// leaves the former page.
void WriteDocumentation(YControl& control, const YString& pagePath);

// The same for the user, who is shown a failure. Answers whether it succeeded.
bool GenerateDocumentation(YControl& control, const YString& pagePath);

// Generates it in the user's folder "Documentations", and opens it.
void OpenDocumentation(YControl& control);

YString GetDocumentationImagesFolder(const YString& pagePath);

// Of a control or a module: without the maker's name, and safe as one step of a path.
YString MakeDocumentationName(const YString& name);
