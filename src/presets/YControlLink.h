#pragma once

// All that presets know of a control: they have it drawn anew, and hand it to those who may open a window
// over it.
class YControlLink {
public:
    virtual void Invalidate() = 0;

protected:
    ~YControlLink() = default;
};
