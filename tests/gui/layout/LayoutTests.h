#pragma once

#include "gui/window/YControl.h"
#include "gui/window/YWindows.h"
#include "io/module/Module.h"
#include "tests/ScratchFolder.h"
#include "tests/gfx/Pictures.h"
#include "tests/gui/YPlainStyle.h"
#include "tests/presets/XMLTexts.h"
#include "windows/user/memory/MemoryDesktop.h"

// Controls in the plain style that are laid out but never shown.
class WithPlainStyle : public testing::Test {
protected:
    WithPlainStyle() { InitializeYWindows(GetModuleInstance(), std::make_unique<YPlainStyle>()); }

    ScratchFolder folder;
    MemoryDesktop desktop;
    YModuleHold module;
};

// A control of 200 x 100 without a border, which holds what the elements describe.
class Panel : public YControl {
public:
    explicit Panel(const std::string& elements = "")
        : YControl(nullptr)
    {
        controlType = YControlType::Empty;
        size = {200, 100};
        LoadFromXml(Parse("<panel>" + elements + "</panel>"));
    }

    // Where the children stand afterwards.
    std::vector<YRect> Arrange()
    {
        ArrangeClientArea();
        std::vector<YRect> places;
        for (const YControl* child : children) {
            places.push_back(child->ComputeRectangle());
        }
        return places;
    }
};

inline std::string Element(const std::string& name, const std::string& attributes, const std::string& inside)
{
    return "<" + name + " " + attributes + ">" + inside + "</" + name + ">";
}

inline std::string Number(const std::string& attribute, int64_t value)
{
    return " " + attribute + "=\"" + std::to_string(value) + "\" ";
}

// Elements of controls: one that fills its cell, one that fills its width, and one that keeps its size.
inline std::string Stretched(const std::string& attributes = "")
{
    return Element("control", attributes, "");
}

inline std::string Wide(int height, const std::string& attributes = "")
{
    return Stretched(Number("sizey", height) + Number("layoutratioy", 0) + attributes);
}

inline std::string Fixed(int width, int height, const std::string& attributes = "")
{
    return Wide(height, Number("sizex", width) + Number("layoutratiox", 0) + attributes);
}
