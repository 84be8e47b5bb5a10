/*
 * Tallies which kind of window is on top after each action and compares the tally with a table of
 * the kinds to be reached. Note fills the tally, FindWayToMissing picks the steps to a kind that
 * is not in it yet, and Report prints both sides. The names in the table must equal what
 * GetWindowKind returns, or a kind counts as missing forever.
 */
#include "tests/random/WindowKinds.h"

#include "tests/gui/YRandomUser.h"

#include <ostream>

namespace {

// What leads to a kind, the last step first: parts of the paths that YRandomUser gives to its targets. Kinds
// without steps are met by chance.
struct Way {
    const char* kind;
    std::vector<std::string> steps;
};

// All that the product can show. YWindowMenu itself would offer the states of a value that come in groups,
// and the product has no such value.
const std::vector<Way>& GetWays()
{
    static constexpr const char* kMainMenu = "YEditor/CaptionPanel/1";
    static constexpr const char* kModulator = "/LFOs/lfo";
    static constexpr const char* kMode = "YLFOEditor/CRight/Mode#";
    // Read the steps from the right: YEnvelopeEditor needs the modulator, then its mode, then the
    // edit button. YStepSequencerEditor has the same steps, so these alone do not settle which of
    // the two opens.
    static const std::vector<Way> ways{
        {"Envelope", {}},
        {"QuestionWindow", {}},
        {"SingleRequestWindow", {kMainMenu}},
        {"YBandMenu", {"/top/bands"}},
        {"YBandWindow",
            {"/EqEditor", "/SideChainEq/CaptionPanel/1", "/Follower/Advanced", kMode, kModulator}},
        {"YColorEditor", {"/colors/maincoloreditor", kMainMenu}},
        {"YControllerEditor", {kMainMenu}},
        {"YDynamicsProcessorAdvancedSettings", {"/Follower/Advanced", kMode, kModulator}},
        {"YEditTextDialog", {}},
        {"YEditor", {}},
        {"YEnvelopeEditor", {"/ModeNormal/Trackers/edit", kMode, kModulator}},
        {"YEnvelopeGraphMenu", {"YLFOEditor/LFOParameters/Shape/Graph", kModulator}},
        {"YExchangeWindow", {"/general/onlinepresetexchangenow", kMainMenu}},
        {"YFileDialog", {}},
        {"YHelpWindow", {}},
        {"YKeyboardControl", {}},
        {"YLFOEditor", {kModulator}},
        {"YLevelingWindow", {"/Banks/Auto-gain", "YMultiParameterEditor/global/Mode", "/multiparam"}},
        {"YMeasuringWindow", {"/SetAGC"}},
        {"YMenu", {}},
        {"YMessageDialogWindow", {}},
        {"YModulatorMenu", {"/LFOMenu"}},
        {"YMorphWindow", {"/Morph"}},
        {"YMultiParameterEditor", {"/multiparam"}},
        {"YNoteWindow", {kMainMenu}},
        {"YPresetGainsWindow", {"/SetAGC"}},
        {"YPresetWindow", {}},
        {"YSettingsWindow", {kMainMenu}},
        {"YSignalGeneratorEditorAdvanced", {"/ModeNormal/Trackers/Advanced", kMode, kModulator}},
        {"YSignalGeneratorEditorHarmonicsGenerator",
            {"/ModeHarmonics/Generator", "/SignalGenerator/CaptionPanel/", kMode, kModulator}},
        {"YStepSequencerEditor", {"/ModeNormal/Trackers/edit", kMode, kModulator}},
        {"YStringListBoxWithTreeWindow", {"/List/add", "/multiparam"}},
        {"YSurroundSettingsWindow", {"/Channel/SurroundSettings", kMainMenu}},
        {"YTexturedStyleConfiguration", {kMainMenu}},
    };
    return ways;
}

} // namespace

void WindowKinds::Note(const std::vector<YControl*>& shownWindows)
{
    // Counts without a shown window too, because `begin` and the turns in FindWayToMissing are
    // measured in actions.
    ++actionCount;
    if (!shownWindows.empty()) {
        // An entry that exists is left as it is, so `begin` stays at the first sight while
        // `length` adds up: on top after actions 7 and 9 gives 7 and 2.
        Stay& stay =
            stays.try_emplace(GetWindowKind(*shownWindows.front()), Stay{actionCount, 0}).first->second;
        ++stay.length;
    }
}

// They take turns: what is missing may be out of reach for a while.
std::vector<std::string> WindowKinds::FindWayToMissing() const
{
    constexpr int kTurn = 60;

    // Kinds without steps are left out, as there is no path to give. Report still lists them.
    std::vector<const Way*> missing;
    for (const Way& way : GetWays()) {
        if (!way.steps.empty() && !stays.contains(way.kind)) {
            missing.push_back(&way);
        }
    }
    // The turn number rises every 60 actions and its remainder picks the kind: with five missing,
    // actions 120 to 179 are turn 2 and give index 2. Reaching a kind shortens the list, so the
    // pick can change within a turn.
    return missing.empty() ? std::vector<std::string>()
                           : missing[actionCount / kTurn % missing.size()]->steps;
}

bool WindowKinds::Report(std::ostream& out) const
{
    for (const auto& [kind, stay] : stays) {
        out << "Reached " << kind << " for " << stay.length << " actions, first after " << stay.begin << '\n';
    }
    bool isComplete = true;
    // Only the table decides the result. A noted kind that is not in it is printed above and
    // changes nothing here.
    for (const Way& way : GetWays()) {
        if (!stays.contains(way.kind)) {
            out << "Not reached: " << way.kind << '\n';
            isComplete = false;
        }
    }
    return isComplete;
}
