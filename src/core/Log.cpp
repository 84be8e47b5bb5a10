#include "core/Log.h"

void WriteToLog([[maybe_unused]] const char* place, [[maybe_unused]] const YString& message) { }
