#pragma once

#include <iosfwd>
#include <map>
#include <string>
#include <vector>

class YControl;

// Which kinds of window were on top, and for how long.
class WindowKinds {
public:
    void Note(const std::vector<YControl*>& shownWindows); // after each action
    std::vector<std::string> FindWayToMissing() const; // for YRandomUser::Seek; empty when nothing is missing
    bool Report(std::ostream& out) const; // whether all that the product has were among them

private:
    struct Stay {
        int begin, length; // in actions
    };

    std::map<std::string, Stay> stays;
    int actionCount = 0;
};
