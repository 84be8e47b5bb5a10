#pragma once

#include "gui/widgets/YButton.h"

// A button that shows a colour: its own, or that of the variable to which it is bound.
//
// One that is bound to a live setting overwrites it when a window's state loads: such windows clear
// `saveSubControlState`.
class YColorButton : public YButton {
public:
    YColorButton(YControl* parent, const YString& name, const YValueStorage<YColor>& source = nullptr);

    YColor GetShownColor() const { return color.Get(); }
    void SetColor(const YValueStorage<YColor>& source); // posts nothing

    YSize GetMinimalContentSize() override;
    void Paint(YDrawer& drawer) override;
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

private:
    void ReadColor(const YXMLItem& item);

    YValueStorage<YColor> color;
};
