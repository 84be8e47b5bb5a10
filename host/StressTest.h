#pragma once

#include <vector>

struct HostOptions;

// Treats a plug-in at random as many hosts do in years, in rounds that each open and close its library.
// Throws std::runtime_error when it crashes, hangs, keeps memory or plays what no speaker should, and names
// the round. Each round starts with these states to load.
void RunStressTest(const HostOptions& options, const std::vector<std::vector<char>>& states);
