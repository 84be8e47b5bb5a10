/*
 * Checks how two XML items are mixed and how the parents of a new preset are chosen, with chance
 * under control. A test lists the random draws it wants, PrepareDraws restarts SharedRandom from a
 * seed that yields them, the tested function runs, and CountDraws tells how many values it took. A
 * right result with another number of draws still fails.
 */
#include "presets/Crossbreeding.h"

#include "tests/presets/XMLTexts.h"

#include "core/Globals.h"

#include <vector>

namespace {

struct Draw {
    uint32_t below;
    uint32_t value;
};

Draw Coin(uint32_t value) { return {2, value}; }
Draw Choice(uint32_t value) { return {8, value}; }

// Tries seeds from 0 upward until the first draws come out as listed; an empty list takes seed 0.
// The listed ranges multiply: Coin, Choice, Choice, Coin, Coin need about 2 * 8 * 8 * 2 * 2 = 512
// tries. A value that is not below its range would keep this loop running forever.
uint32_t PrepareDraws(const std::vector<Draw>& draws)
{
    for (uint32_t seed = 0;; ++seed) {
        YRandom<uint32_t> trial(seed);
        if (std::all_of(draws.begin(), draws.end(),
                [&](const Draw& draw) { return (trial.Next() >> 16) % draw.below == draw.value; })) {
            std::construct_at(&SharedRandom, seed);
            return seed;
        }
    }
}

// Replays the seed until it meets the next value of SharedRandom; the values passed on the way are
// those already used. This takes a value itself, so a second call would count one more.
int CountDraws(uint32_t seed)
{
    YRandom<uint32_t> counter(seed);
    const uint32_t now = SharedRandom.Next();
    int count = 0;
    while (counter.Next() != now) {
        ++count;
    }
    return count;
}

std::string MakePresets(int count)
{
    std::string presets;
    for (int i = 0; i < count; ++i) {
        presets += "<preset name=\"" + std::to_string(i) + "\"/>";
    }
    return presets;
}

} // namespace

TEST(Crossbreeding, DrawsForEachPartInOrder)
{
    struct Case {
        const char* item;
        const char* partner;
        std::vector<Draw> draws;
        const char* mixture;
    };
    // The text draws first, then each attribute of the partner: in the third case b and c come
    // over, e does not, and d, which the partner lacks, costs no draw. For children of the same
    // name, whatever its case, 0 keeps the old one, 1 takes the partner's and 7 mixes them. Such
    // pairs draw before the partner's unpaired children.
    const Case cases[] = {
        {"<a>old</a>", "<a>new</a>", {Coin(0)}, "<a>old</a>"},
        {"<a>old</a>", "<a/>", {Coin(1)}, "<a/>"},
        {R"(<a b="1" d="1"/>)", R"(<a b="2" c="2" e="2"/>)", {Coin(0), Coin(1), Coin(1), Coin(0)},
            R"(<a b="2" c="2" d="1"/>)"},
        {R"(<a><s x="1"/></a>)", R"(<a><S x="2"/></a>)", {Coin(0), Choice(0)}, R"(<a><s x="1"/></a>)"},
        {R"(<a><s x="1" y="1"/></a>)", R"(<a><s x="2"><t/></s></a>)", {Coin(0), Choice(1)},
            R"(<a><s x="2"><t/></s></a>)"},
        {R"(<a><s x="1"/><u/></a>)", R"(<a><s x="2" y="2"/></a>)",
            {Coin(0), Choice(7), Coin(0), Coin(0), Coin(1)}, R"(<a><s x="1" y="2"/><u/></a>)"},
        {R"(<a><s x="1"/><s x="2"/></a>)", R"(<a><s x="3"/><t/><s x="4"/><s x="5">text<deep/></s></a>)",
            {Coin(0), Choice(1), Choice(1), Coin(0), Coin(1)},
            R"(<a><s x="3"/><s x="4"/><s x="5">text</s></a>)"},
    };
    for (const Case& breed : cases) {
        YXMLItem item = Parse(breed.item);
        YXMLItem partner = Parse(breed.partner);
        const uint32_t seed = PrepareDraws(breed.draws);
        CrossbreedXMLItems(item, partner);
        EXPECT_EQ(ToXML(item), ToXML(Parse(breed.mixture)));
        EXPECT_EQ(CountDraws(seed), breed.draws.size()) << breed.mixture;
    }
}

TEST(Crossbreeding, ChoosesTheParentsByTheFoldersOfTheLibrary)
{
    const auto randomizer = [](int count) {
        return "<Directory Name=\"randomizer\">" + MakePresets(count) + "</Directory>";
    };
    const auto multi = [](int count) {
        return "<Directory Name=\"Randomizer Multi\"><Directory>" + MakePresets(count)
            + "</Directory></Directory>";
    };
    struct Case {
        std::string library;
        std::vector<Draw> draws;
        int32_t result;
        int partners;
    };
    // A multi folder counts as the square of its presets, 20 * 20 = 400. A randomizer folder is
    // special directly below the root; one level deeper its 3 presets just join the other 9.
    const Case cases[] = {
        {"", {}, 0, 0},
        {MakePresets(1), {}, 0, 0},
        {MakePresets(8), {}, 8, 1},
        {MakePresets(9), {}, 9, 2},
        {MakePresets(27), {}, 27, 2},
        {MakePresets(28), {}, 28, 3},
        {MakePresets(500), {}, 500, 5},
        {MakePresets(9) + "<Directory>" + randomizer(3) + "</Directory>", {}, 12, 2},
        {MakePresets(9) + randomizer(5), {Coin(1)}, 5, 1},
        {MakePresets(9) + randomizer(1), {Coin(0)}, 0, 0},
        {MakePresets(9) + multi(3), {}, 9, 1},
        {multi(20), {}, 400, 8},
        {randomizer(5) + multi(20), {Coin(0)}, 5, 1},
        {randomizer(5) + multi(20), {Coin(1)}, 400, 8},
    };
    for (const Case& breed : cases) {
        const uint32_t seed = PrepareDraws(breed.draws);
        YXMLItem preset;
        EXPECT_EQ(BreedPreset(Parse("<r>" + breed.library + "</r>"), preset), breed.result);
        // One for the first parent, and for each partner its own, the text and the name.
        const int parentDraws = breed.result > 0 ? 1 + 3 * breed.partners : 0;
        // With both special folders and Coin(1) that makes 1 + 1 + 3 * 8 = 26 draws.
        EXPECT_EQ(CountDraws(seed), breed.draws.size() + parentDraws) << breed.library;
    }
}
