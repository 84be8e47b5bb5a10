#pragma once

#include <cerrno>

// Keeps the code that belongs to an errno value for GetLastError. Returns 0, as a failed function does.
int Fail(int systemError);

// Turns the outcome of a system call, which left its errno, into that of a Windows function.
inline int Outcome(bool succeeded) { return succeeded ? 1 : Fail(errno); }
