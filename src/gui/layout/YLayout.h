#pragma once

#include "gui/window/YControl.h"

#include <vector>

class YXMLItem;

enum class YSide { Left, Top, Right, Bottom };

constexpr bool IsAtStart(YSide side) { return side == YSide::Left || side == YSide::Top; }
constexpr YAxis AxisAcross(YSide side)
{
    return side == YSide::Left || side == YSide::Right ? YAxis::Horizontal : YAxis::Vertical;
}

// The room that the layouts of a control take together. It starts empty, and each layout adds its own.
struct YLayoutRoom {
    YSize used; // by the bands that were cut off the sides, with the spaces after them
    YSize needed; // inside what the bands leave

    // Of the space after the innermost band of each side, what is not needed while nothing stands inside.
    YSize spareBefore; // left and top
    YSize spareAfter; // right and bottom

    void Use(YAxis axis, int32_t length); // covers as much of what was needed
    void Need(YAxis axis, int32_t length);
    void AddBand(YSide side, int32_t thickness, int32_t space, int32_t length);
    void KeepSpaces() { spareBefore = spareAfter = {}; }
};

// Places some children of a control in the rectangle that it is given, and hands the rest on to the control's
// next layout. It owns no controls.
class YLayout {
public:
    // How a control is measured, with its layout borders on both sides.
    using SizeComputer = YSize (*)(const YControl& control);
    static YSize CurrentSizeComputer(const YControl& control);
    static YSize MinimalSizeComputer(const YControl& control);

    explicit YLayout(YControl& owner)
        : owner(owner)
    {
    }
    YLayout(const YLayout&) = delete;
    YLayout& operator=(const YLayout&) = delete;
    virtual ~YLayout();

    // Makes a child of the owner and places it next.
    template <typename Control, typename... Arguments>
    Control& Add(const YString& name, Arguments&&... arguments)
    {
        Control& control = owner.Add<Control>(name, std::forward<Arguments>(arguments)...);
        PlaceControl(control);
        return control;
    }

    // Puts a child of the owner at the next position. It leaves the layout in which it stood.
    virtual void PlaceControl(YControl& control);

    // Throws "Index out of range." for a control that stands elsewhere. A control's destructor calls it.
    virtual void RemoveControl(YControl& control);

    // The attributes of the layout's own element, and those that a child's element carries for it.
    virtual void LoadFromXml(const YXMLItem& item);
    virtual void LoadControlAttributes(YControl& control, const YXMLItem& item);

    // Returns what remains for the following layouts.
    virtual YRect Arrange(const YRect& rect);

    // Each adds what the controls take to the room.
    virtual void ComputeSize(YLayoutRoom& room, SizeComputer measure);
    virtual void ComputeMinimalSize(YLayoutRoom& room) { ComputeSize(room, MinimalSizeComputer); }
    void ComputeCurrentSize(YLayoutRoom& room) { ComputeSize(room, CurrentSizeComputer); }

    // In which directions the controls may grow.
    virtual YPlasticity GetPlasticity() const;

    // Stretches or aligns a control in a cell, as its layout ratios, borders and placement ask.
    static void PlaceInCell(YControl& control, const YRect& cell);

    const std::vector<YControl*>& GetControls() const { return controls; }

    YControl& owner; // of the layout and of the controls

    int32_t layoutSpace = 0; // added to the style's space between neighbours
    YSize defaultBorder = {-1, -1}; // the layout border of each control that enters; -1 leaves it its own

protected:
    void AddControl(YControl& control);

    // Between neighbours; 0 without controls.
    int32_t GetSpace() const;

    // Of the visible controls, in the directions in which they have a layout ratio.
    YPlasticity GetStretchedPlasticity() const;

    // length * part / whole, for any ratios: a whole of 0 or less shares nothing.
    static int32_t Proportion(int64_t length, int64_t part, int64_t whole);

    std::vector<YControl*> controls;
};
