#pragma once

#include "gui/generators/YSettingCopies.h"
#include "gui/graphs/YEnvelopeGraph.h"
#include "gui/window/YWindow.h"
#include "values/SoundIdentifiers.h"

class YSideChainFilter;
struct YAttackReleaseSettings;
namespace YDynamicsProcessorFollower {
class YAttackReleaseProcessor;
}

// The window of a level follower's detector, its attack and release shapes, and its equalizer. It borrows
// what it edits, and writes under the lock.
//
// After OnChange its opener sets the follower up again; the equalizer's bands need none of that and fire
// none. Who changes the settings from outside calls Actualise.
class YDynamicsProcessorAdvancedSettings : public YWindow {
public:
    YDynamicsProcessorAdvancedSettings(YDynamicsProcessorFollower::YAttackReleaseProcessor& follower,
        YAttackReleaseSettings& settings, YSideChainFilter& sideChain, YSynchronizer* lock,
        const YString& caption, const YString& name);
    ~YDynamicsProcessorAdvancedSettings() override;

    void Actualise() override;

private:
    // The attack or the release.
    struct Stage {
        YAttackReleaseMode* mode = nullptr;
        YControl* switcher = nullptr;
        YControl* editor = nullptr;
        YEnvelopeGraph graph;
        YAxisRendererPercents distanceAxis, speedAxis;
    };

    void AddLevelDetector(YControl& column, YAttackReleaseSettings& settings, YSideChainFilter& sideChain);
    void AddEnvelopeDetector(YControl& column, YDynamicsProcessorFollower::YAttackReleaseProcessor& follower,
        YAttackReleaseSettings& settings);
    void AddEqualizer(YLayout& row, YSideChainFilter& sideChain);

    void EnableParts();
    void OnSettingChange();

    YSynchronizer* const lock;
    YSettingCopies copies;
    Stage attack, release;
    bool* equalizerEnabled = nullptr;
    YControl* equalizerPanel = nullptr;
    YControl* equalizerEditor = nullptr;
};
