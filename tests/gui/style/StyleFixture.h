/*
 * Gives style tests a textured style that needs no window. A test puts pictures and elements into
 * the definition and calls Load, which adds its own arguments, writes the definition out as bytes
 * and fills the style's tables from them. The control points at that style.
 */
#pragma once

#include "gui/style/YTexturedStyle.h"
#include "gui/window/YControl.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "io/module/Module.h"
#include "tests/TextPrinting.h"
#include "tests/gfx/Pictures.h"
#include "tests/gui/style/SmallDefinition.h"

// A textured style with a small definition, and one control that has it. There is no window system.
class StyleFixture : public testing::Test {
protected:
    // The channels run blue, green, red, alpha, so red is the third number.
    static constexpr YColor kRed{0, 0, 255, 255};
    static constexpr YColor kGreen{0, 255, 0, 255};
    static constexpr YColor kBlue{255, 0, 0, 255};
    static constexpr YColor kWhite{255, 255, 255, 255};
    static constexpr YVisualState kEnabled{.enabled = true};

    StyleFixture() { control.style = &style; }
    ~StyleFixture() noexcept override { }

    // Additions stay in the definition, so a second Load in a test builds on the first one.
    void Load(const std::string& attributes = {}, const std::string& elements = {})
    {
        const std::string bytes = definition.Add(attributes, elements).GetBytes();
        YMemoryStream stream;
        stream.Attach(bytes.data(), static_cast<int32_t>(bytes.size()));
        style.LoadDefinition(stream);
        style.LoadFromXml(nullptr);
    }

    const YModuleHold module;
    SmallDefinition definition;
    YTexturedStyle style;
    YControl control{nullptr};
};
