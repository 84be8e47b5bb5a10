#pragma once

#include "gui/window/YControl.h"

class YButton;

// Holds the buttons in the caption of its parent, a window or a panel. A style makes it and keeps it up to
// date; it lies over the caption, outside the parent's layouts.
class YCaptionPanel : public YControl {
public:
    static YCaptionPanel* Find(const YControl& captioned); // or null
    static YControl* FindButton(const YCaptionButton& record); // the one that was made for it, or null
    static int32_t MeasureButtons(const YControl& captioned); // their width, also before they are made

    explicit YCaptionPanel(YControl* captioned);
    ~YCaptionPanel() override;

    // Takes this place in the parent, and shows the buttons that the parent asks for now. An empty place
    // hides it.
    void UpdateButtons(const YRect& place);

    YRect GetFreeRect() const { return clientRect.MovedBy(position); } // left of the buttons, in the parent

private:
    void UpdateStandardButtons();
    void UpdateSpecialButtons();
    template <auto action, auto rightAction = action>
    void UpdateStandardButton(YButton*& button, bool isWanted, const char* buttonName, YStdIcon icon);
    void Place(YButton& button);

    void OnCloseClick() { parent->OnCloseButton(); }
    void OnMaximizeClick();
    void OnMinimizeClick() { parent->Minimize(); }
    void OnCollapseClick() { parent->OnCollapseButton(); }
    void OnHelpClick();
    void OnHelpRightClick();
    void OnDoubleClick();

    // Each is made when it is first wanted.
    YButton* closeButton = nullptr;
    YButton* maximizeButton = nullptr;
    YButton* minimizeButton = nullptr;
    YButton* collapseButton = nullptr;
    YButton* helpButton = nullptr;
};
