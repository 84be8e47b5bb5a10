/*
 * Checks that a random click mixes the settings of a modulator from its presets and that a click
 * with Shift brings the former ones back, once, from the backup passed to both. Both presets have
 * the frequency 0.5, so the mix is known in advance.
 */
#include "tests/adapter/modulators/ModulatorRig.h"
#include "tests/presets/LibraryFolder.h"

#include "plugin/HeldKeys.h"

TEST(ModulatorRandomClick, MixesPresetsAndBringsTheOldSettingsBack)
{
    const LibraryFolder folder;
    folder.Write("YModulatorpresets.xml",
        R"(<YModulatorpresets><preset name="a" Frequency="0.5"/><preset name="b" Frequency="0.5"/>
           </YModulatorpresets>)");
    ModulatorRig rig;
    rig.modulator.frequency.SetFloat(0.25);
    YSettingsBackup backup(rig.adapter);
    rig.modulator.OnRandomClick(YKey::Shift, backup);
    EXPECT_EQ(rig.modulator.frequency.GetFloat(), 0.25) << "there is nothing to bring back";

    rig.modulator.OnRandomClick(0, backup);
    EXPECT_EQ(rig.modulator.frequency.GetFloat(), 0.5);
    EXPECT_EQ(rig.modulator.GetFirstTarget().parameterIndex, rig.driven) << "targets stay";
    rig.modulator.OnRandomClick(YKey::Shift, backup);
    EXPECT_EQ(rig.modulator.frequency.GetFloat(), 0.25);
    rig.modulator.frequency.SetFloat(0.75);
    rig.modulator.OnRandomClick(YKey::Shift, backup);
    EXPECT_EQ(rig.modulator.frequency.GetFloat(), 0.75) << "once";

    rig.modulator.OnRandomClick(0, backup);
    rig.modulator.SwitchByBox(false);
    // The parameter changes between the two clicks. Bringing the settings back and stopping the
    // modulator must not bring back its earlier value as well.
    rig.adapter.SetParameter(rig.driven, 0.2, YParameterChange::Notify);
    rig.modulator.OnRandomClick(YKey::Shift, backup);
    rig.modulator.SwitchByBox(false);
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(rig.driven), 0.2) << "parameters stay";
}
