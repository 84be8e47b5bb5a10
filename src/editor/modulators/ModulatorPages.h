#pragma once

class YLFOEditor;

// One for each mode. Their controls write straight into the modulator, and bring what it holds into their
// ranges when they are made.
void AddModulatorPages(YLFOEditor& editor);
