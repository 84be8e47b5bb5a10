/*
 * Describes an effect with two groups of parameters and records what reaches it, so that panel
 * tests can compare clicks with their outcome. Single changes are collected in a list, while the
 * cutoff in use is updated by the general notification, which shows whether a loaded preset was
 * really announced.
 */
#pragma once

#include "plugin/YPlugin.h"
#include "plugin/parameters/YParameterDescriptor.h"
#include "presets/YPresetManagerPluginGroupBase.h"
#include "values/StyleIdentifiers.h"

// An effect with all that the parameter panel can show and the harmonizer lacks.
struct MadeUpEffect : YPlugin {
    using Descriptor = YParameterDescriptor;
    // These are indexes into `descriptors`, and tests also write them as plain numbers, so the
    // order matters. Parameters follow the group they belong to.
    enum { Group, Loud, Invert, Title, Fire, Depth, Filter, Cutoff, Slope, Order, Freeze, Count };

    MadeUpEffect()
    {
        static const char* const kSlopes[] = {"Soft", "Steep", "Wall"};

        descriptors[Group].InitGroup("Tone", {}, false, "Tone", &on);
        descriptors[Loud].InitSwitch("Loud", "Loud", {}, false);
        // The shift places this switch below the title, although its index comes first.
        descriptors[Loud].shift[0] = 2;
        descriptors[Invert].InitSwitch("Invert", "Invert", {}, false);
        descriptors[Invert].asSwitch.headerCheckBox = true;
        descriptors[Title].kind = Descriptor::Kind::Text;
        descriptors[Title].key = descriptors[Title].displayName = "Title";
        descriptors[Fire].kind = Descriptor::Kind::Action;
        descriptors[Fire].displayName = "Fire";
        // An action has no value, so it leaves its own index in orderKey as proof that it ran.
        descriptors[Fire].action = [](Descriptor& descriptor, int32_t index) { descriptor.orderKey = index; };
        descriptors[Depth].InitInteger("Amount", "Depth", "Deep.", 0, 10, 1, "{0} m");
        descriptors[Depth].flags.Set(Descriptor::InOrdinaryPanel, false);
        descriptors[Depth].flags.Set(Descriptor::InAdvancedPanel);

        descriptors[Filter].InitGroup("Filter", {}, true);
        descriptors[Filter].flags.Set(Descriptor::CollapsableGroup);
        descriptors[Filter].asGroup.iconIndex = static_cast<int32_t>(YStdIcon::Pencil);
        descriptors[Filter].asGroup.presets = YPluginPresetsLink(&filterPresets.manager);
        descriptors[Cutoff].InitFloat("Cutoff", "Cutoff", {}, 0, 16000, 1000, "{0.0} Hz");
        // The curve puts 1000 of 16000 in the middle, since 1/16 is the fourth power of 1/2.
        descriptors[Cutoff].asFloat.curve = Descriptor::Curve::FourthPower;
        descriptors[Slope].InitEnum("Slope", "Slope", {}, kSlopes, 3, 0);
        descriptors[Slope].asEnum.selector = true;
        descriptors[Order].InitInteger("Order", "Order", {}, 1, 8, 2);
        descriptors[Order].asInteger.switcher = true;
        descriptors[Freeze].InitSwitch("Freeze", "Freeze", {}, false);
        descriptors[Freeze].asSwitch.pushButton = true;

        info.descriptors = descriptors;
        info.descriptorCount = Count;
    }
    void OnParameterChange(int32_t index) override { heard.push_back(index); }
    void OnParametersChanged() override { usedCutoff = descriptors[Cutoff].GetFloat(); }

    YPresetManagerPluginGroupBase filterPresets{"MadeUpFilter", *this, Filter};
    Descriptor descriptors[Count];
    YSharedValue<bool> on = true;
    std::vector<int32_t> heard;
    double usedCutoff = 0;
};
