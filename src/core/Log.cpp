#include "core/Log.h"

void WriteToLog(const YString&) { }
