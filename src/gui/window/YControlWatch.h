#pragma once

class YControl;

// A pointer to a control that turns null when the control is deleted. Whatever runs handlers or a modal
// window may delete any control, so who goes on afterwards asks one of these first.
class YControlWatch {
public:
    explicit YControlWatch(YControl* watched = nullptr) { *this = watched; }
    YControlWatch(const YControlWatch& other) { *this = other.control; }
    YControlWatch& operator=(const YControlWatch& other) { return *this = other.control; }
    YControlWatch& operator=(YControl* watched);
    ~YControlWatch() { *this = nullptr; }

    explicit operator bool() const { return control != nullptr; }
    YControl* Get() const { return control; }
    YControl* operator->() const { return control; }
    YControl& operator*() const { return *control; }

private:
    YControl* control = nullptr;
    YControlWatch* next = nullptr; // of the same control
};
