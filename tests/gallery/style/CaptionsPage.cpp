/*
 * Fills a grid with frames, five control types by five columns, to show how the style draws
 * captions. Four columns vary the caption's size, and the fifth repeats the normal one on a
 * disabled frame.
 */
#include "gui/layout/YLayoutGrid.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gallery/style/Samples.h"

namespace {

// A row for each kind of frame, a column for each size of caption.
class YCaptionsWindow : public YWindow {
public:
    YCaptionsWindow()
        : YWindow({}, "Frames and captions")
    {
        using enum YControlType;
        // Has to match the number of frames added for each type below, or the rows would no longer
        // hold one type each.
        auto& table = AddLayout<YLayoutGrid>(5);
        for (const YControlType type : {Window, Panel, Control, Edit, Menu}) {
            for (const YCaptionType kind :
                {YCaptionType::None, YCaptionType::Small, YCaptionType::Normal, YCaptionType::Large}) {
                AddFrame(table, type, kind);
            }
            // AddFrame returns the frame so that this column can disable it.
            AddFrame(table, type, YCaptionType::Normal).state.enabled = false;
        }
    }

private:
    static YSample& AddFrame(YLayout& table, YControlType type, YCaptionType kind)
    {
        auto& frame = table.Add<YSample>({}, type, CenteredText(GetControlTypeName(type)));
        frame.SetCaption(YString("A ") + GetCaptionTypeName(kind) + " caption", kind);
        frame.collapsable = true;
        frame.minClientSize = {170, 36};
        frame.layoutRatio.y = 100;
        return frame;
    }
};

const YGalleryPage page("style-captions", YGalleryPage::Make<YCaptionsWindow>);

} // namespace
