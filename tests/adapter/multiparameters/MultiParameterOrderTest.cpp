/*
 * Checks how multiparameters are listed for display and how their settings move to another place.
 * Both tests name all of them and join the names of the result into one string, so the order can
 * be compared at a glance.
 */
#include "adapter/multiparameters/MultiParameterOrder.h"

#include "tests/adapter/multiparameters/TestMultiParameter.h"

TEST(MultiParameterOrder, ListsNamedOnesByTheirGroups)
{
    TestAdapter plugin;
    static constexpr struct {
        // A name with a leading asterisk is left out of the list. Those without a group come
        // first, then the groups without regard to case: by character codes "B" would precede "a".
        const char* name;
        const char* group;
    } settings[] = {{"First", "B"}, {"Second", ""}, {"Third", "a"}, {"*Fourth", "a"}};
    for (YMultiParameter& multiParameter : plugin.multiParameters) {
        multiParameter.name = settings[multiParameter.index].name;
        multiParameter.group = settings[multiParameter.index].group;
    }
    std::string names;
    for (const YMultiParameter* multiParameter : ListNamedMultiParameters(plugin)) {
        names += ToStd(multiParameter->name) + " ";
    }
    EXPECT_EQ(names, "Second Third First ");
}

TEST(MultiParameterOrder, MovesSettingsToAnotherPlace)
{
    static constexpr struct {
        int32_t from, to;
        // Moving 2 to 0 turns 0123 into 2013. Places out of range are limited, so -4 to 99 acts
        // like 0 to 3.
        const char* names;
    } cases[] = {{2, 0, "2013"}, {0, 3, "1230"}, {1, 1, "0123"}, {-4, 99, "1230"}};
    for (const auto& each : cases) {
        TestMultiParameter test;
        static const char* const kNames[] = {"0", "1", "2", "3"};
        for (YMultiParameter& multiParameter : test.plugin.multiParameters) {
            multiParameter.name = kNames[multiParameter.index];
        }
        test.AddBankTarget(kGain, {0.25f, 0.75f});

        MoveMultiParameter(test.plugin, each.from, each.to);
        std::string names;
        for (const YMultiParameter& multiParameter : test.plugin.multiParameters) {
            names += ToStd(multiParameter.name);
            // The mode has to travel with the name, which shows that whole settings move and not
            // just captions.
            EXPECT_EQ(multiParameter.mode == YMultiParameterMode::Banks, multiParameter.name == "0");
        }
        EXPECT_EQ(names, each.names);
    }
}
