#pragma once

#include "core/Globals.h"
#include "ipp/ipp.h"

#include <gtest/gtest.h>

// Runs a test on the plain paths and on the fast ones.
class BothPaths : public testing::TestWithParam<bool> {
protected:
    void SetUp() override
    {
        AllowFastPaths(GetParam());
        ProcessorFeatures.sse = GetParam() && features.sse;
    }
    void TearDown() override
    {
        AllowFastPaths(true);
        ProcessorFeatures = features;
    }

private:
    const YProcessorFeatures features = ProcessorFeatures;
};

inline std::string PathName(const testing::TestParamInfo<bool>& path)
{
    return path.param ? "Fast" : "Plain";
}
