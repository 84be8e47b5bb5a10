#pragma once

class YControl;

// The help button in the caption of a window or a panel. With Ctrl, Alt and Shift it serves those who write
// manuals.

void OnCaptionHelpClick(YControl& captioned); // its help; with the keys its manual, into a chosen file
void OnCaptionHelpRightClick(YControl& captioned); // with the keys a screenshot

// A numbered PNG of the control's window: in the root folder, or else in the user's documents.
void SaveWindowScreenshot(YControl& control);
