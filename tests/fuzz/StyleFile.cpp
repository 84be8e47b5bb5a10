/*
 * Fuzzes the loading of style files and the drawing with them. A file has a header of three 32-bit
 * numbers, the second and third being the lengths of the index and of the data that follow.
 * LLVMFuzzerCustomMutator starts from the file that MakeFirstFile builds and mostly changes either
 * the index or the data. LLVMFuzzerTestOneInput loads the result into a new style and, if it is
 * accepted, hands it to UseEveryPart. Nothing drawn is compared: what counts is that no input
 * brings the code down.
 */
#include "core/YException.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/window/YControl.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "tests/gui/YDesktopDriver.h"
#include "tests/gui/style/SmallDefinition.h"

extern "C" size_t LLVMFuzzerMutate(uint8_t* bytes, size_t count, size_t room);

// Any bytes as a style file, which is loaded, asked and painted with. It needs no corpus, but -max_len=20000.

namespace {

std::string MakeFirstFile()
{
    // Starts in the middle of a tag, since kind writes the bracket and the child's name before it
    // and closes the element after it.
    const std::string set =
        " borderx='2' bordery='1' contentoffsetx='1' hcorner='1' vcorner='1' fill='Pattern' hfill='HPattern'>"
        "<normal color='80808080' rectanglecolor='FF0000' Gradient='9' changecolortomain1='200' height='9'"
        " rectangleborderx='1' minimalsizebycorners='1'><image id='on' minw='4' changecontrast='1.5'"
        " changesaturation='9'/></normal><hl cornersize='3' color='FF' op='Overlay'><image id='on'/></hl>";
    const auto kind = [&](const std::string& name, const std::string& attributes,
                          std::vector<std::string> sets) {
        std::string text = "<" + name + " " + attributes + ">";
        for (const std::string& child : sets) {
            text += "<" + child + set + "</" + child + ">";
        }
        return text + "</" + name + ">";
    };
    SmallDefinition definition;
    // The name "on" has to match the image id in the set above.
    definition.AddPicture("on", {4, 4}, {{1, 2, 3, 255}}).AddPicture("iconok", {3, 3}, {{9, 9, 9, 99}});
    definition.Add("ResizeX='1.5' ResizeY='2' maincolor1='4FD1BE' inverticons='1' checkboxiconsize='9'",
        kind("window", "", {"image", "smallcaption"}) + kind("checkbox", "", {"on"})
            + kind("tracker", "enablevaluebutton='1' bordersize='2'", {"selector", "valuebutton"})
            + kind("rotator", "baseangle='0.7' selectorratio='0.6'", {"image", "selector"})
            + kind("knob", "", {"image", "valuebutton"})
            + "<window><smallcaption captionheight='12' contentleftborder='2' "
              "captiontextoffset='1'/></window>"
              "<fonts><normal height='7' width='0' bold='1' spacebetweenchars='1'/></fonts>"
              "<colors highlightedalpha='0.5'/><treecontrol parentcrossoffset='2'/>");
    return definition.GetBytes();
}

void UseEveryPart(YTexturedStyle& style)
{
    YBitmap picture({40, 30}, YBitmapMemory::System);
    YDrawerUsingStyle drawer(style, &picture);
    const YRect whole = picture.GetBounds();
    YControl control(nullptr);
    control.style = &style;
    control.size = picture.GetSize();
    control.caption = "ab";
    control.captionType = YCaptionType::Small;
    // One control goes through all the types, which relies on their values running from 0 without
    // gaps.
    for (int32_t type = 0; type < IdentifiersOf(YControlType{}).GetCount(); ++type) {
        control.controlType = static_cast<YControlType>(type);
        style.PrepareControl(control);
        style.ComputeClientRect(control, control.innerRect, control.clientRect);
        style.ClientToWindowSize(control, style.GetMinimalControlSize(control), YBorderKind::Content);
        style.DrawControlBackground(control, drawer);
    }
    const YVisualState hot{.enabled = true, .hot = true};
    style.GetColor(YStdColor::Red, &control, hot);
    style.DrawCheckBox(drawer, whole, hot, {.state = YCheckBoxState::On});
    style.DrawTracker(drawer, whole, hot, 0.2, style.GetTrackerFraction(control, 20));
    style.DrawRotator(drawer, whole, hot, 0.3);
    style.DrawScrollBar(drawer, whole, hot, YAxis::Vertical, 3, 9);
    style.DrawItemCheckBox(drawer, YCheckBoxState::On, whole);
    style.DrawItemBackground(control, drawer, whole, {.selected = true, .current = true});
    style.DrawTreeExpander(control, drawer, {0, 0, 13, 13}, {6, 6}, false);
    YBitmap& icon = style.GetStdIcon(YStdIcon::OK);
    drawer.AlignedBlt(whole, icon, icon.GetBounds(), {}, 255, YColorOp::Alphablend);
}

} // namespace

// Most changes keep the index's length in the header right, or they would all end there.
extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* bytes, size_t count, size_t room, unsigned seed)
{
    static const std::string first = MakeFirstFile();
    uint32_t header[3] = {};
    // Input shorter than the header leaves zeros in it and is replaced below.
    std::memcpy(header, bytes, std::min(count, sizeof header));
    // One seed in 64 starts anew even from a sound file. The change may then fall anywhere, also
    // in the header, of which the ways below touch only the index's length.
    if (count != sizeof header + header[1] + header[2] || header[1] == 0 || seed % 64 == 0) {
        count = std::min(first.size(), room);
        std::memcpy(bytes, first.data(), count);
        return LLVMFuzzerMutate(bytes, count, room);
    }
    uint8_t* const index = bytes + sizeof header;
    if (seed % 4 == 0 && header[2] > 0) {
        // The data has no room to grow, and the count stays as it was even if the change makes it
        // shorter, so the header remains right.
        LLVMFuzzerMutate(index + header[1], header[2], header[2]);
        return count;
    }
    // The index may grow over the data, which is therefore kept aside and put back behind it. With
    // room for 20000 bytes and 988 of data, the index can reach 19000. If it grows from 500 to
    // 510, the new count is 12 + 510 + 988 = 1510.
    const std::vector<uint8_t> data(index + header[1], bytes + count);
    header[1] = LLVMFuzzerMutate(index, header[1], room - sizeof header - data.size());
    std::memcpy(bytes, header, sizeof header);
    return std::ranges::copy(data, index + header[1]).out - bytes;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t count)
{
    static YDesktopDriver desktop; // controls ask the windows that there are
    desktop.Run([&] {
        YTexturedStyle style;
        YMemoryStream file;
        file.Attach(bytes, static_cast<int32_t>(count));
        try {
            style.LoadDefinition(file);
            style.LoadFromXml(nullptr);
        } catch (const YException&) {
            // A refused file is an ordinary result; this leaves only the lambda.
            return;
        }
        // Outside the try, so that an exception while a loaded style is in use is not taken for a
        // refused file.
        UseEveryPart(style);
    });
    return 0;
}
