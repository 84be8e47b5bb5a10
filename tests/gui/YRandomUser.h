#pragma once

#include "tests/gui/YDesktopDriver.h"

#include <map>
#include <random>

// Clicks, drags, types and resizes without a plan, mostly in the topmost window. It prefers the
// controls that it has seldom hit. With the same seed and the same windows it does the same.
class YRandomUser {
public:
    YRandomUser(YDesktopDriver& desktop, uint32_t seed);
    YRandomUser(const YRandomUser&) = delete;
    YRandomUser& operator=(const YRandomUser&) = delete;
    ~YRandomUser();

    bool Act(); // one action; false when no window is shown
    const std::string& GetLastAction() const { return lastAction; }

private:
    struct Aim {
        YPoint point; // on the screen
        YRect window;
        bool invitesClick;
        bool isWellKnown; // its window, more than the main one
    };

    uint32_t Draw(size_t count) { return random() % count; }
    int32_t DrawBetween(int32_t from, int32_t to) { return from + static_cast<int32_t>(Draw(to - from + 1)); }
    template <typename T, size_t count> const T& DrawOf(const T (&choices)[count])
    {
        return choices[Draw(count)];
    }

    std::optional<Aim> ChooseAim();
    const char* ActAt(const Aim& aim);

    YDesktopDriver& desktop;
    std::mt19937 random;
    std::string lastAction;
    std::map<std::string, int> visits; // by the path of a control
    int round = 0; // the fewest visits in the main window
    const YControl* lastWindow = nullptr;
    std::string lastPath;
    std::vector<Machine::Opened> openedDocuments; // only noted, while the user exists
};

// So many random actions on a window and on what it opens. It is shown again whenever it was closed.
void UseAtRandom(YDesktopDriver& desktop, YControl& window, int actionCount, uint32_t seed = 1);
