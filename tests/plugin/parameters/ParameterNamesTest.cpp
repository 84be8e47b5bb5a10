/*
 * Checks how a plug-in finds parameters by name. Adapters supply the names, RebuildParameterIndex
 * gathers them, and two searches are compared: one by present names, and one for old names that
 * may settle for a similar one and then reports the present name.
 */
#include "plugin/parameters/AutomationAdapter.h"
#include "tests/TextPrinting.h"

#include <vector>

namespace {

class Parameters : public YAudioPlugin::AutomationAdapter {
public:
    explicit Parameters(std::vector<YString> names)
        : names(std::move(names))
    {
        // Needs this->, as the parameter of the same name has been moved from and hides the
        // member.
        count = static_cast<int32_t>(this->names.size());
    }
    YString GetParameterName(int32_t index) const override { return names[index]; }

    const std::vector<YString> names;
};

class Plugin : public YAudioPlugin {
public:
    void Process(float* const*, float* const*, int32_t) override { }
};

} // namespace

TEST(ParameterNames, FindsParametersByTheirNamesOfAnyVersion)
{
    Plugin plugin;
    plugin.AddAutomationAdapter(std::make_unique<Parameters>(std::vector<YString>{"Dry/wet", "Band 1 - Gain",
        "Band 2 - Gain", "Band 1 dB Gain", "LFO 1 - Shape - Shape - Depth", "Width"}));
    plugin.RebuildParameterIndex();

    // Starts like the name that is guessed as Width below, but its length of 1012 characters must
    // make the search give up with -1.
    const std::string tooLong = "Stereo width" + std::string(1000, '!');
    const struct {
        const char* name;
        int32_t index; // by the present names
        int32_t legacyIndex;
        const char* currentName; // when it is another one
    } cases[] = {
        {"", 0, 0, ""},
        {"DRY/WET", 0, 0, ""},
        {"band 2 - gain", 2, 2, ""},
        {"dB Gain", 3, 3, ""}, // from a plug-in with one band
        {"Band 2 Gain", -1, 2, "Band 2 - Gain"},
        {"LFO 1 Shape Depth", -1, 4, "LFO 1 - Shape - Shape - Depth"},
        {"Band 1 Gain (dB)", -1, 3, "Band 1 dB Gain"},
        {"Gain (dB)", -1, 3, "Band 1 dB Gain"},
        {"Stereo width", -1, 5, "Width"}, // the best guess
        {"(Nothing) (alike", -1, 0, "Dry/wet"},
        {tooLong.c_str(), -1, -1, ""},
    };
    for (const auto& test : cases) {
        YString currentName;
        EXPECT_EQ(plugin.FindParameterIndex(test.name), test.index) << test.name;
        EXPECT_EQ(plugin.FindParameterIndexByLegacyName(test.name, &currentName), test.legacyIndex)
            << test.name;
        EXPECT_EQ(currentName, test.currentName) << test.name;
    }
}

TEST(ParameterNames, FollowChangesOfTheParameters)
{
    Plugin plugin;
    EXPECT_EQ(plugin.FindParameterIndexByLegacyName("Extra"), -1) << "there is nothing to guess from";
    plugin.AddAutomationAdapter(std::make_unique<Parameters>(std::vector<YString>{"Gain"}));
    plugin.AddAutomationAdapter(std::make_unique<Parameters>(std::vector<YString>{"Extra"})).temporary = true;
    plugin.RebuildParameterIndex();
    // Indices run on through the adapters in the order they were added, so the second adapter
    // starts at 1.
    EXPECT_EQ(plugin.FindParameterIndex("Extra"), 1);
    plugin.RemoveTemporaryAutomationAdapters();
    // The index must be rebuilt after each change of the adapters. The exact search is used next
    // because the legacy one might guess another parameter.
    plugin.RebuildParameterIndex();
    EXPECT_EQ(plugin.FindParameterIndex("Extra"), -1);
}
