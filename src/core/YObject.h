#pragma once

// The root of the framework's classes, so that every object can be deleted through one pointer type.
// Destructors may throw: a compressing stream that was never ended says so from its own.
class YObject {
public:
    virtual ~YObject() noexcept(false) = default;
};
