#pragma once

#include "gui/layout/YLayoutGrid.h"
#include "gui/widgets/YPanel.h"
#include "gui/window/YStyle.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"

// Widgets in the built-in style, in a panel away from the window's corner.
class WidgetFixture : public testing::Test, public YEventTarget {
protected:
    ~WidgetFixture() noexcept override { }

    YWindow& Show(const std::function<void(YLayout& column)>& fill)
    {
        return desktop.Show([&](YWindow& window) {
            window.position = {200, 200};
            auto& panel = window.AddLayout<YLayoutGrid>().Add<YPanel>("panel");
            panel.layoutBorder = {20, 20};
            panel.minClientSize.x = 200;
            fill(panel.AddLayout<YLayoutGrid>());
        });
    }

    // Writes the letter into `heard` whenever the event comes.
    template <char letter, typename Event> void Listen(Event& event)
    {
        event.template AddHandler<&WidgetFixture::Hear<letter>>(this);
    }
    template <char letter> void Hear() { heard += letter; }
    std::string TakeHeard() { return std::exchange(heard, {}); }

    static YTarget MiddleOf(const YControl& control, const YRect& part)
    {
        return {control, YPoint{(part.left + part.right) / 2, (part.top + part.bottom) / 2}};
    }

    std::string heard;
    bool flag = false; // for widgets to be bound to
    int32_t index = 0;
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
};
