#pragma once

// An exception that nobody expects and that an entry for hosts swallows fails the test during which it comes.
// While one of these lives, there has to be at least one.
class ExpectSystemExceptions {
public:
    ExpectSystemExceptions();
    ~ExpectSystemExceptions();
    ExpectSystemExceptions(const ExpectSystemExceptions&) = delete;
    ExpectSystemExceptions& operator=(const ExpectSystemExceptions&) = delete;
};
