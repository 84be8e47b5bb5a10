#pragma once

#include "ipp/ipp.h"

#include <gtest/gtest.h>
#include <string>

// A suite derived from this runs on the plain or the fast path, as its parameter says:
// INSTANTIATE_TEST_SUITE_P(, Suite, testing::Bool(), PathName).
class BothPaths : public testing::TestWithParam<bool> {
protected:
    void SetUp() override { AllowFastPaths(GetParam()); }
    void TearDown() override { AllowFastPaths(true); }
};

inline std::string PathName(const testing::TestParamInfo<bool>& path)
{
    return path.param ? "Fast" : "Plain";
}
