#pragma once

#include "gui/widgets/YStatic.h"

// A header: a content on a gradient from top to bottom. A press on it posts OnChange.
class YPanelGradient : public YStatic {
public:
    // A standard colour, with its red, green and blue multiplied.
    struct Tone {
        YStdColor color;
        float brightness = 1;
    };

    YPanelGradient(YControl* parent, const YString& name, YContentRef shown);

    void Paint(YDrawer& drawer) override;
    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    virtual void OnPress() { PostChange(); }

    Tone top{YStdColor::Light}, bottom{YStdColor::Dark};
    YColor ownTop, ownBottom; // in their place, unless the alpha is 0
    std::optional<Tone> leftEdge, rightEdge, topEdge, bottomEdge;
};

// With white text.
class YPanelGradientRed : public YPanelGradient {
public:
    YPanelGradientRed(YControl* parent, const YString& name, YContentRef shown);
};

class YPanelGradientBlack : public YPanelGradient {
public:
    YPanelGradientBlack(YControl* parent, const YString& name, YContentRef shown);
};
