#pragma once

#include <vector>

class YAudioPlugin;

// Stands around a command of the user that sets values behind the back of their host parameters. At its end
// the host hears of those that are different, and of no others: some hosts save the values that they know of,
// and one that is recording would write all that it hears. Within a change that holds all locks it does
// nothing, since that is reported as a whole or taken back. It is for the GUI thread.
class YReportedChange {
public:
    explicit YReportedChange(YAudioPlugin& plugin);
    YReportedChange(const YReportedChange&) = delete;
    YReportedChange& operator=(const YReportedChange&) = delete;
    ~YReportedChange();

private:
    YAudioPlugin& plugin;
    std::vector<double> before;
};
