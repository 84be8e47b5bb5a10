#pragma once

class YControl;

// Hides a control that may be in use, as by its value entry, and deletes it once no handler runs.
void RetireControl(YControl& control);
