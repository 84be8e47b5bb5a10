#pragma once

#include "core/YException.h"
#include "core/text/YCharBuffer.h"
#include "core/text/YString.h"

#include <gtest/gtest.h>

#include <ostream>
#include <string>

// For tests that compare texts: every test file of core and above includes this instead of <gtest/gtest.h>.

inline std::string ToStd(const YString& text)
{
    const YCharBuffer bytes = text.ToUTF8(false);
    return std::string(bytes.GetChars(), bytes.GetSize());
}

inline void PrintTo(const YString& text, std::ostream* out) { *out << '"' << ToStd(text) << '"'; }

// The message of the failure that an action throws; "(nothing thrown)" when it succeeds.
template <typename Action> std::string MessageOf(const Action& action)
{
    try {
        action();
    } catch (const YException& failure) {
        return ToStd(failure.GetMessage());
    }
    return "(nothing thrown)";
}
