/*
 * Checks which clicks the driver refuses and with what message, and that an exception thrown on
 * the GUI thread reaches the test. ComplaintOf turns a refusal into its first line, or "(none)",
 * so each case is one comparison.
 */
#include "tests/TextPrinting.h"
#include "tests/gui/window/YRecordingWindow.h"

namespace {

// The first line of what a step throws; the tree follows it.
std::string ComplaintOf(const std::function<void()>& step)
{
    try {
        step();
    } catch (const std::runtime_error& failure) {
        const std::string text = failure.what();
        EXPECT_NE(text.find("\n  recorder at "), std::string::npos) << text;
        return text.substr(0, text.find('\n'));
    }
    return "(none)";
}

TEST(YDesktopDriver, RefusesToClickWhatAPersonCouldNot)
{
    YDesktopDriver desktop;
    auto& window = desktop.Show<YRecordingWindow>();
    const auto click = [&](const YTarget& target) { return ComplaintOf([&] { desktop.Click(target); }); };
    EXPECT_EQ(click("recorder"), "(none)");
    EXPECT_EQ(click("nothing"), "There is no such control as \"nothing\".");

    auto& above = desktop.Show<YRecordingWindow>();
    // Both names change because the lookups below go by name: a shown "recorder" in the upper
    // window would be found before the hidden one beneath it.
    desktop.Run([&] { above.recorder.name = above.name = "above"; });
    EXPECT_EQ(click(window.recorder), "\"recorder\" is covered by \"above\".");

    desktop.Run([&] { window.recorder.SetVisible(false); });
    EXPECT_EQ(click("recorder"), "\"recorder\" is hidden.");
    EXPECT_FALSE(desktop.IsShown("recorder"));
    EXPECT_EQ(MessageOf([&] { desktop.Run([] { throw YException("From the GUI thread."); }); }),
        "From the GUI thread.");
}

} // namespace
