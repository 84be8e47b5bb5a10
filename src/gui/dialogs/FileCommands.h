#pragma once

class YControl;

// The buttons under the directory tree and the file list, whose handlers stand in this folder since they ask
// and report through dialogs, have this in common with the file dialog.

void ReportInaccessibleFolder(YControl* owner);
