#include "core/YException.h"

void ReportSystemException(const char*) { }
