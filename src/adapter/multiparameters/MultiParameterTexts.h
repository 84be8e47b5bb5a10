#pragma once

#include "adapter/multiparameters/YMultiParameter.h"

// What users write about a multiparameter. Both functions take its lock.

struct YMultiParameterTexts {
    bool operator==(const YMultiParameterTexts&) const = default;

    YString name;
    YString group;
    YString info;
};

YMultiParameterTexts GetMultiParameterTexts(const YMultiParameter& multiParameter);

// The view hears of it.
void SetMultiParameterText(
    YMultiParameter& multiParameter, YString YMultiParameter::*field, const YString& text);
