#pragma once

#include <compare>
#include <cstdint>
#include <vector>

class YAudioPlugin;
class YString;
class YXMLItem;

// Notices when the user has changed anything that a save would write, and has the host told, which else hears
// of parameters alone and closes the project without a question. Where it has heard of one, it knows enough.
// It compares what there was before the user's input with what there is after it, so no control has to report
// anything. For the GUI thread.
class YEditWatch {
public:
    explicit YEditWatch(YAudioPlugin& plugin)
        : plugin(plugin)
    {
    }

    void OnInput(); // before a window of the plug-in gets it
    void OnTick(); // 20 times a second while the editor is open
    void Finish(); // as it closes

private:
    // Hashes of a text that a save would write, and of where it stands.
    struct Value {
        auto operator<=>(const Value&) const = default;

        uint64_t place;
        uint64_t text;
    };
    using Values = std::vector<Value>; // in order

    void RememberParameters();
    bool HasHostHeard(); // of an edit since then
    void Forget();
    Values Look() const;
    void Collect(const YXMLItem& item, uint64_t place, Values& values) const;
    void Add(uint64_t place, const YString& text, Values& values) const;
    static std::vector<uint64_t> FindChanges(const Values& former, const Values& later);
    void Judge(const Values& present);

    YAudioPlugin& plugin;
    Values before; // the first input; empty while there is nothing to judge
    Values after; // the first look behind the last input
    std::vector<double> parameters; // of the host, at the first input
    int32_t ticksToLook = 0;
    uint32_t loadedStateCount = 0; // at the first input
};
