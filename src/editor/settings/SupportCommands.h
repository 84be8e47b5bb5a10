#pragma once

class YControl;
class YString;

// The commands that reach the maker. Their windows stand over the owner. They throw what the user is to read
// of a failure; a wait that is cancelled ends them without a word.

void CheckForUpdates(const YString& product, YControl& owner);
void OpenProductPage(const YString& product);
void OpenTutorialsPage();
void RunNoteSubmission(const YString& product, YControl& owner);
void RunMailSupport(const YString& product, YControl& owner);
