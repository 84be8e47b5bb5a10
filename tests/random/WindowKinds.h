#pragma once

#include <iosfwd>
#include <map>
#include <string>
#include <vector>

class YControl;

// Which kinds of window were seen, and how often. A kind is a class; plain windows go by their name.
class WindowKinds {
public:
    void Note(const std::vector<YControl*>& shownWindows);
    bool Report(std::ostream& out) const; // whether all that the product has were among them

private:
    std::map<std::string, int> counts;
};
