#pragma once

#include "tests/gui/YDesktopDriver.h"

#include <map>
#include <random>

// A class; plain windows go by their name.
std::string GetWindowKind(const YControl& window);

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

    // Half of the actions now go for the first of these that is in sight: parts of targets' paths, as
    // GetLastAction tells them.
    void Seek(std::vector<std::string> steps) { way = std::move(steps); }

    // A control, or an item of a menu or a tab set.
    struct Target {
        YControl* control;
        YRect place; // in the control
        std::string path;
        bool invitesClick;
    };

private:
    struct Aim {
        YPoint point; // on the screen
        YRect window;
        int earlierTries; // at places like this
        bool invitesClick;
        bool isWellKnown; // its window, more than the main one
    };

    uint32_t Draw(size_t count) { return random() % count; }
    int32_t DrawBetween(int32_t from, int32_t to) { return from + static_cast<int32_t>(Draw(to - from + 1)); }
    template <typename T, size_t count> const T& DrawOf(const T (&choices)[count])
    {
        return choices[Draw(count)];
    }

    struct Spot {
        YPoint point; // in the control
        int earlierTries = 0;
    };

    std::optional<Aim> ChooseAim();
    const Target* FindOnWay(const std::vector<Target>& targets) const;
    Spot ChooseSpot(YControl& control, const YRect& place);
    const char* ActAt(const Aim& aim);

    YDesktopDriver& desktop;
    std::mt19937 random;
    std::string lastAction;
    std::map<std::string, int> visits; // by the path of a control
    std::map<std::pair<std::string, YStdCursor>, int> tries; // also by the pointer's shape
    int round = 0; // the fewest visits in the main window
    const YControl* lastWindow = nullptr;
    size_t lastWindowCount = 0;
    std::vector<std::string> way;
    std::string windowPath; // that of a menu goes on from what has opened it
    std::string lastPath;
    std::vector<Machine::Opened> openedDocuments; // only noted, while the user exists
};

// So many random actions on a window and on what it opens. It is shown again whenever it was closed.
void UseAtRandom(YDesktopDriver& desktop, YControl& window, int actionCount, uint32_t seed = 1);
