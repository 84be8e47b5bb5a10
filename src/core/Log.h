#pragma once

class YString;

// The one sink for failures that nobody is shown, with the place that met each. It writes nothing, since the
// process and its output are the host's; it is the place for a breakpoint.
void WriteToLog(const char* place, const YString& message);
