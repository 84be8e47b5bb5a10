#pragma once

#include "core/threads/YSharedValue.h"
#include "gui/widgets/YColorSetting.h"
#include "gui/window/YControl.h"
#include "values/YValueStorage.h"

#include <span>

class YScrollBar;

// A keyboard of whole octaves on which keys are marked. Key 0 is the first C. It scrolls when it is wider
// than the control.
class YPiano : public YControl {
public:
    enum class Navigation { ScrollBar, Buttons };

    YPiano(YControl* parent, const YString& name, Navigation navigation = Navigation::ScrollBar);

    void SetNavigationVisible(bool isVisible); // without it, the control asks for room for all keys
    int32_t GetScrollPosition() const; // pixels
    void SetScrollPosition(int32_t pixels);

    int32_t GetKeyAt(YPoint point) const; // or -1
    void ClickAt(YPoint point);

    YSize GetMinimalContentSize() override;
    YPlasticity GetPlasticity() override { return {.horizontal = true}; }
    void UpdateWindowRect() override;
    void Paint(YDrawer& drawer) override;
    bool HandleEvent(const YSystemEvent& event) override;
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }

    YEvent<YOnNotifyParams> OnKeyClick; // after each click, also beside the keys; OnChange only for a change

    // Who changes these, or the keys in them, calls Actualise; Refresh for the count. The arrays are
    // borrowed.
    int32_t octaveCount = 10;
    bool fillsWidth = false; // the keys grow with the control
    int32_t firstOctaveNumber = -2;
    std::span<const char* const> octaveLabels; // in place of the numbers
    std::span<YSharedValue<bool>> selection; // a click switches its key
    YValueStorage<int32_t> selectedKey; // counts while there is no such array
    std::span<const YSharedValue<bool>> highlights;
    YColorSetting selectionColor{YStdColor::Red};
    YColorSetting highlightColor{YStdColor::Blue};

private:
    enum class Zone { Upper, Lower }; // black keys end with the upper one
    struct Palette;

    int32_t GetOctaveWidth() const;
    int32_t ScaleColumn(int32_t column) const; // of an octave, to pixels
    int32_t GetOctaveLeft(int32_t octave) const;
    YRect GetLabelRect(int32_t octave) const;
    YRect GetKeyRect(int32_t key, Zone zone) const;

    void PaintKey(YDrawer& drawer, int32_t key, const Palette& palette) const;
    void PaintLabel(YDrawer& drawer, int32_t octave, const Palette& palette) const;
    bool IsSelected(int32_t key) const;
    void SetHotKey(int32_t key);
    void ScrollBy(int32_t distance); // in the style's units
    template <int32_t direction> void AddScrollButton(const YString& buttonName);
    template <int32_t direction> void OnScrollButtonClick();

    YScrollBar* scrollBar = nullptr;
    YArray<YControl*> navigationControls;
    bool navigationVisible = true;
    int32_t scrollOffset = 0; // counts without a scroll bar
    int32_t hotKey = -1;
};
