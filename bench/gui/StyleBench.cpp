/*
 * Times two costs of the textured style: loading the built-in style with its colours and zoom
 * applied, and drawing control backgrounds into bitmaps in system memory. Each benchmark holds the
 * module and keeps one style object for its whole run, so that making them is not timed.
 */
#include "gui/style/BuiltInStyle.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/window/YControl.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "io/module/Module.h"

#include <benchmark/benchmark.h>

namespace {

// Each step of a drag of a colour or the zoom does this; it may take 25 ms, and the style 1.5 MB.
void LoadBuiltInStyle(benchmark::State& run)
{
    const YModuleHold module;
    YTexturedStyle style;
    YXMLItem configuration;
    // The argument is a percentage and goes into both parts of the zoom: 200 becomes 2.0.
    WriteZoom(configuration, {run.range(0) / 100.0, run.range(0) / 100.0});
    for (auto _ : run) {
        style.LoadBuiltInStyle();
        style.ApplyColorsAndZoom(configuration);
    }
    run.counters["bytes"] = kBuiltInStyleSize;
}
BENCHMARK(LoadBuiltInStyle)->Arg(100)->Arg(200)->Unit(benchmark::kMillisecond);

// A window with 8 captioned panels and 100 buttons; it may take 5 ms.
void DrawBackgrounds(benchmark::State& run)
{
    const YModuleHold module;
    YTexturedStyle style;
    style.LoadBuiltInStyle();
    style.LoadFromXml(nullptr);

    YControl control(nullptr);
    control.style = &style;
    control.caption = "Harmonizer";
    const auto draw = [&](YControlType type, YCaptionType caption, YBitmap& picture, int count) {
        control.controlType = type;
        control.captionType = caption;
        control.size = picture.GetSize();
        // The count is tested before it is lowered, so 8 draws eight times and 0 not at all. Each
        // pass makes its own drawer, whose set-up is part of the time.
        while (count-- > 0) {
            YDrawerUsingStyle drawer(control, &picture);
            style.DrawControlBackground(control, drawer);
        }
    };
    // Made once, outside the loop: every pass draws over the pictures of the one before.
    YBitmap window({1000, 700}, YBitmapMemory::System);
    YBitmap panel({244, 326}, YBitmapMemory::System);
    YBitmap button({110, 22}, YBitmapMemory::System);
    for (auto _ : run) {
        draw(YControlType::Window, YCaptionType::Normal, window, 1);
        draw(YControlType::Panel, YCaptionType::Normal, panel, 8);
        draw(YControlType::Button, YCaptionType::None, button, 100);
    }
}
BENCHMARK(DrawBackgrounds)->Unit(benchmark::kMillisecond);

} // namespace
