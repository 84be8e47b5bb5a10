#pragma once

#include "core/text/YString.h"

class YValue;

// Sets a value from what a user entered in a text field. The text that the field was given, or else the
// value's present one, changes nothing, not even by rounding; nor does an empty one.
bool SetFromEnteredText(YValue& value, const YString& entered, const YString& given = {});
