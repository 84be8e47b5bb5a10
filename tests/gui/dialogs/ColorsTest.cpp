/*
 * Tests the colour window as a user meets it. The fixture shows a button bound to `color` and
 * clicks it in its constructor, so a test starts with the editor open on FF800080. The tests then
 * click, drag and type through `desktop` and compare `color` with the hex digits, the trackers and
 * pixels of the screen. Hue, saturation and value are read as levels up to 255.
 */
#include "core/text/ColorText.h"
#include "gui/dialogs/YColorEditor.h"
#include "gui/dialogs/YColorSelectButton.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YTracker.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YStyle.h"
#include "io/xml/YXMLItem.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"

#include <random>

namespace {

// The colour window is open over a button that is bound to `color`.
class Colors : public testing::Test {
protected:
    struct Listener : YEventTarget {
        void OnChange() { ++changes; }
        int32_t changes = 0;
    };

    Colors() { desktop.Click("Accent"); }
    ~Colors() noexcept override { }

    YString GetHex() const { return ColorToHexText(color); }
    YString GetLevel(const YString& channel)
    {
        return desktop.Find<YTracker>(channel).GetValue()->ToString();
    }
    YString GetHSV() { return GetLevel("Hue") + " " + GetLevel("Saturation") + " " + GetLevel("Value"); }

    YTarget InField(YPoint point)
    {
        const YControl& field = desktop.Find("field");
        return {field, point + YPoint{field.innerRect.left, field.innerRect.top}};
    }

    void ClickInCaption(const YString& name)
    {
        const YControl& editor = desktop.GetTopWindow();
        YCaptionButton& button = **std::ranges::find(editor.captionButtons, name, &YCaptionButton::name);
        desktop.Click(*editor.GetStyle().GetSpecialCaptionButtons(button));
    }

    void Enter(const YString& digits)
    {
        // Selecting all lets the new digits replace the old ones. Enter in this field applies them
        // and leaves the editor open, which the callers count on.
        desktop.Click("hex");
        desktop.Run([&edit = desktop.Find<YEdit>("hex")] { edit.SelectAll(); });
        desktop.Type(digits);
        desktop.PressKey(YKeyCode::Enter);
    }

    // `color` and `listener` stand before `desktop` and `owner`, because the button takes their
    // addresses; in this order they are also destroyed after the desktop.
    YColor color = ColorFromHexText("FF800080");
    Listener listener;
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    YWindow& owner = desktop.Show([this](YWindow& window) {
        window.AddLayout<YLayoutTop>()
            .Add<YColorSelectButton>("Accent", &color)
            .OnChange.AddHandler<&Listener::OnChange>(&listener);
    });
};

TEST_F(Colors, TheButtonFollowsItsEditorAndKeepsOnlyWhatIsConfirmed)
{
    const struct {
        std::function<void()> end;
        const char* kept;
    } cases[] = {
        {[&] { desktop.Click("buttoncancel"); }, "FF800080"},
        {[&] { desktop.PressKey(YKeyCode::Escape); }, "FF800080"},
        {[&] { desktop.FocusOtherProgram(), desktop.Click("buttonok"); }, "808080FF"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        listener.changes = 0;
        YControl& editor = desktop.Find("AccentEditor");
        EXPECT_EQ(desktop.Find<YEdit>("hex").GetText(), "FF800080");
        desktop.Click(*editor.children[0]); // the first swatch
        EXPECT_EQ(GetHex(), "808080FF");
        each.end();
        EXPECT_EQ(GetHex(), each.kept);
        EXPECT_EQ(listener.changes, 2);
        desktop.Click("Accent");
    }
    // The last round has opened the editor once more. Now its button goes first, and the editor
    // must still take the click on OK.
    desktop.Run([&button = desktop.Find("Accent")] { delete &button; });
    desktop.Click("buttonok");
}

TEST_F(Colors, DigitsSetAllChannelsAndGreyKeepsTheHue)
{
    // The steps build on one another. 0A141E has a hue of 210 degrees, 210 * 255 / 360 = 149 when
    // rounded, and a saturation of 20 / 30 * 255 = 170. "zz" changes nothing, and grey, which has
    // no hue of its own, keeps the 85 of green.
    const struct {
        const char *typed, *hex, *hsv;
    } steps[] = {
        {"0A141E40", "0A141E40", "149 170 30"},
        {"zz", "0A141E40", "149 170 30"},
        {"00ff00", "00FF00FF", "85 255 255"},
        {"808080", "808080FF", "85 0 128"},
        {"#FF8000", "FF8000FF", "21 255 255"},
    };
    for (const auto& step : steps) {
        Enter(step.typed);
        EXPECT_EQ(GetHex(), step.hex);
        EXPECT_EQ(desktop.Find<YEdit>("hex").GetText(), step.hex);
        EXPECT_EQ(GetHSV(), step.hsv);
    }
    const YControl& editor = desktop.GetTopWindow();
    const YPoint preview{editor.clientRect.right - 5, editor.clientRect.bottom - 5};
    EXPECT_EQ(desktop.GetPixel({editor, preview}), color);
}

TEST_F(Colors, DigitsCountWithoutEnterToo)
{
    desktop.Click("hex");
    desktop.Run([&edit = desktop.Find<YEdit>("hex")] { edit.SelectAll(); });
    desktop.Type("#ff8000");
    EXPECT_EQ(desktop.Find<YEdit>("hex").GetText(), "#ff8000") << "it stays as typed meanwhile";
    desktop.Click("buttonok");
    EXPECT_EQ(GetHex(), "FF8000FF");
}

TEST_F(Colors, TheFieldGivesTheColorThatItShowsUnderThePointer)
{
    for (const char* channel : {"Saturationlabel", "Valuelabel", "Huelabel"}) {
        SCOPED_TRACE(channel);
        desktop.Click(channel);
        desktop.Click(InField({280, 60}));
        // The pixel is read before the click can change the picture there. Its alpha is replaced
        // by the 80 that `color` has from the start and that clicks in the field keep.
        YColor shown = desktop.GetPixel(InField({200, 30}));
        shown.alpha = 0x80;
        desktop.Click(InField({200, 30}));
        EXPECT_EQ(GetHex(), ColorToHexText(shown));
    }
    // The strip stands for the hue, chosen last in the loop, and gives 255 - y, here 0. A click at
    // x = 263, just left of the strip, counts as full saturation, and y = 0 gives full value.
    desktop.Click(InField({264, 255}));
    desktop.Click(InField({263, 0}));
    EXPECT_EQ(GetHex(), "FF000080") << "the strip begins with its indicator";

    // y = 85 gives hue 170. The drag ends at y = 400, far below the field, so the value stops at
    // 0, while x = 100 leaves saturation 100.
    desktop.Click(InField({280, 255 - 170}));
    desktop.DragBy(InField({100, 100}), {0, 300});
    EXPECT_EQ(GetHSV(), "170 100 0") << "black keeps what was dragged";
}

TEST_F(Colors, TheFieldGoesOnFromATypedColor)
{
    Enter("0000FF");
    // The hue of 170 comes from the typed blue; x = 255 gives the saturation and 255 - 127 = 128
    // the value.
    desktop.Click(InField({255, 127}));
    EXPECT_EQ(GetHSV(), "170 255 128");
}

TEST_F(Colors, EnterConfirmsWhatWasPickedInTheField)
{
    desktop.Click(*desktop.GetTopWindow().children[1]); // red
    // The upper left corner has saturation 0 and value 255, which is white whatever the hue.
    desktop.Click(InField({0, 0}));
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_FALSE(desktop.IsShown("AccentEditor"));
    EXPECT_EQ(GetHex(), "FFFFFFFF");
}

TEST_F(Colors, TrackersChangeTheColorAndKeysGetPastRounding)
{
    desktop.Click(desktop.Find<YTracker>("Blue"));
    desktop.PressKey(YKeyCode::End);
    EXPECT_EQ(GetHex(), "FF80FF80");

    // Red is 20 and the others 18 in hex, a spread of 8, so 43 steps of hue raise green by just 8
    // levels and most steps leave the digits as they were. A hue taken back from the rounded
    // colour would not get on.
    Enter("201818");
    desktop.Run([&hue = desktop.Find<YTracker>("Hue")] { hue.SetFocus(); });
    for (int32_t i = 0; i < 43; ++i) {
        desktop.PressKey(YKeyCode::Up);
    }
    EXPECT_EQ(GetHSV(), "43 63 32");
    EXPECT_EQ(GetHex(), "202018FF");
}

TEST_F(Colors, TheClipboardCarriesAColorWithItsAlpha)
{
    ClickInCaption("paste");
    EXPECT_EQ(listener.changes, 0) << "it holds none yet";
    ClickInCaption("copy");
    // Six digits make the colour opaque, so the 80 expected at the end has to come from the
    // clipboard.
    Enter("123456");
    ClickInCaption("paste");
    EXPECT_EQ(GetHex(), "FF800080");
}

TEST_F(Colors, ADescribedEditorLoadsItsStoredColorOnlyWhenAskedTo)
{
    desktop.Run([] {
        YXMLItem description, state, preset;
        description.SetAttribute("color", "102030");
        YWindow window;
        auto& first = window.Add<YColorEditor>("first");
        first.LoadFromXml(description);
        first.StoreState(state);

        auto& second = window.Add<YColorEditor>("second");
        second.LoadState(state);
        EXPECT_EQ(ColorToHexText(second.GetColor()), "FFFFFFFF");
        second.saveSubControlState = true;
        second.LoadState(state);
        StoreColorValue(second, preset);
        EXPECT_EQ(preset.GetAttribute("value"), "102030FF");
    });
}

TEST_F(Colors, RandomDragsKeepButtonDigitsAndTrackersInStep)
{
    std::mt19937 random(18);
    const auto upTo = [&](int32_t limit) { return static_cast<int32_t>(random() % limit); };
    // The field stands here four times among ten targets, so about four drags in ten start in it.
    // With the fixed seed a failure can be repeated.
    std::vector<const YControl*> targets(4, &desktop.Find("field"));
    for (const char* channel : {"Red", "Alpha", "Hue", "Saturation", "Value"}) {
        targets.push_back(&desktop.Find<YTracker>(channel));
    }
    targets.push_back(&desktop.Find("Valuelabel"));
    for (int32_t i = 0; i < 40; ++i) {
        const YTarget from(*targets[random() % targets.size()], YPoint{5 + upTo(30), 10});
        // The distances run from -50 to 349 across and to 249 down, so drags also end far outside
        // the control they began in.
        desktop.DragBy(from, {upTo(400) - 50, upTo(300) - 50});
        ASSERT_EQ(desktop.Find<YEdit>("hex").GetText(), GetHex());
        ASSERT_EQ(ColorToHexText(desktop.Find<YColorEditor>("AccentEditor").GetColor()), GetHex());
    }
}

} // namespace
