/*
 * Fills one window with six list boxes that show different features: single and multiple
 * selection, check boxes, columns, rows of measured height and the disabled state. AddList creates
 * each box in a grid of three columns and fills it from the same names, and the other helpers then
 * change the box it returns. Scrolling is reset last, after the selections have been made.
 */
#include "core/text/NumberText.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/lists/YListBox.h"
#include "gui/window/ContentLoading.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

constexpr const char* kNames[] = {"Bright fifths", "Choir", "Deep octave", "Detuned pair", "Glass",
    "Major third", "Minor third", "Organ", "Shimmer", "Slow drift", "Sub bass", "Whisper", "Wide double"};

class YListBoxesWindow : public YWindow {
public:
    YListBoxesWindow()
    {
        SetCaption("List boxes");
        AddLayout<YLayoutOccupyBorder>(4);
        YLayout& grid = AddLayout<YLayoutGrid>(3);

        AddList(grid, "One column").SetSelected(2);
        AddChecks(AddList(grid, "Checks"));
        YListBox& several = AddList(grid, "Several selected");
        // Has to be set before the loop below, which selects three items at once.
        several.multiSelect = true;
        several.SetSelected(4);
        for (const int32_t index : {1, 3, 4}) {
            several.SetItemSelected(index, true);
        }

        // Two rounds put each of the 13 names in twice, which makes 26 items.
        YListBox& columns = AddList(grid, "Two columns", 2);
        columns.SetColumnCount(2);
        columns.SetSelected(3);
        // With no rounds the list starts empty, and AddMeasuredRows adds its own items.
        AddMeasuredRows(AddList(grid, "Measured heights", 0));
        YListBox& disabled = AddList(grid, "Disabled");
        AddChecks(disabled);
        disabled.SetEnabled(false);

        for (YControl* list : grid.GetControls()) {
            // The cast holds only because the grid has nothing but list boxes in it. Any other
            // control added to the grid would break it.
            static_cast<YListBox*>(list)->SetFirstVisible(0);
        }
    }

private:
    static YListBox& AddList(YLayout& layout, const char* title, int32_t rounds = 1)
    {
        auto& list = layout.Add<YListBox>(title);
        list.SetCaption(title, YCaptionType::Small);
        list.minClientSize = {230, 150};
        for (int32_t round = 0; round < rounds; ++round) {
            for (const char* name : kNames) {
                list.AddItem(YContentData::CreateWithText(name));
            }
        }
        return list;
    }

    static void AddChecks(YListBox& list)
    {
        list.itemChecks = true;
        // These indexes need a list with at least six items, so one round of names has to be in it
        // already.
        list.SetItemCheck(0, YCheckBoxState::On);
        list.SetItemCheck(2, YCheckBoxState::Grayed);
        list.SetItemCheck(3, YCheckBoxState::On);
        list.GetItem(3)->enabled = false;
        list.GetItem(5)->hasCheckBox = false;
    }

    static void AddMeasuredRows(YListBox& list)
    {
        list.SetItemHeight(YListBox::kMeasuredHeight);
        list.SetColumnCount(2);
        for (int32_t index = 0; const char* name : kNames) {
            YContentRef content = YContentData::CreateWithTextAndIcon(name, YStdIcon::Play);
            // The index is raised before the test, so the names 3, 6, 9 and 12 get two lines of
            // text. For "Deep octave" the index is 3, and 3 / 3 + 1 gives "2 voices".
            if (++index % 3 == 0) {
                content = YContentRef::Create();
                SetDORU(content.MakeWritable(),
                    YString("<p><b>") + name + "</b><p>" + IntegerToString(index / 3 + 1) + " voices");
            }
            list.AddItem(content);
        }
        // Counted from 0, this is "Deep octave", one of the rows with two lines.
        list.SetSelected(2);
    }
};

const YGalleryPage page("list-boxes", YGalleryPage::Make<YListBoxesWindow>);

} // namespace
