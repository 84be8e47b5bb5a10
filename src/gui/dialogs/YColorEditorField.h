#pragma once

#include "gfx/YBitmap.h"
#include "gui/window/YControl.h"

enum class YHSVChannel { Hue, Saturation, Value };

struct YHSVColor {
    uint8_t& operator[](YHSVChannel channel);
    void Follow(YColor color); // grey keeps the hue, and black the saturation too
    YColor ToColor(uint8_t alpha = 255) const;
    bool operator==(const YHSVColor&) const = default;

    uint8_t hue = 0;
    uint8_t saturation = 0;
    uint8_t value = 0;
};

// Where a colour is picked with the mouse: one channel on a strip, and the other two in a plane at its left.
// One pixel is one step, whatever the zoom. Each step of the mouse posts OnChange.
class YColorEditorField : public YControl {
public:
    YColorEditorField(YControl* parent, const YString& name);

    YHSVColor GetPicked() const { return picked; }
    void SetPicked(YHSVColor color);
    void SetStripChannel(YHSVChannel channel);

    YSize GetMinimalContentSize() override;
    void Paint(YDrawer& drawer) override;
    bool HandleEvent(const YSystemEvent& event) override;

private:
    YHSVChannel GetChannelAlong(YAxis axis) const; // of the plane
    YRect GetPlaneRect() const;
    YRect GetStripRect() const;

    void Pick(YPoint point);
    void DrawPlane();
    void DrawStrip();

    YHSVColor picked{0, 128, 128};
    YHSVChannel stripChannel = YHSVChannel::Hue;
    YBitmap plane;
    YBitmap strip;
};
