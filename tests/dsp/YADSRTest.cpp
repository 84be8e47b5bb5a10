#include "dsp/YADSR.h"

#include "tests/TextPrinting.h"
