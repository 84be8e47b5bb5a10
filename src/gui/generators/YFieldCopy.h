#pragma once

// What a control is bound to in place of a setting that only changes under a lock. A control tells of an edit
// a moment later, so a refresh in between leaves the copy alone unless the setting itself has changed.
template <typename T> class YFieldCopy {
public:
    explicit YFieldCopy(T initial = {})
        : shown(initial)
        , known(initial)
    {
    }

    // Tells whether that was news.
    bool Follow(T setting)
    {
        if (setting == known) {
            return false;
        }
        shown = known = setting;
        return true;
    }

    bool IsEdited() const { return shown != known; }
    T TakeEdit() { return known = shown; } // for the setting

    T shown;

private:
    T known;
};
