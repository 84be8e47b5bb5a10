/*
 * Turns XML elements into controls, layouts and values by looking up their names in three tables
 * of creator functions. Build walks the elements under a control: a layout element adds a layout
 * to that control and is then walked in turn, while a control element adds a child, loads it and,
 * inside a layout element, places it in the newest layout. Objects are created with defaults first
 * and read their attributes afterwards. CreateValue works by the same lookup, but takes the name
 * from the type attribute.
 */
#include "gui/layout/YXmlLoader.h"

#include "core/text/TextComparison.h"
#include "gui/dialogs/YColorEditor.h"
#include "gui/dialogs/YColorSelectButton.h"
#include "gui/dialogs/YFileSelector.h"
#include "gui/generators/YSignalGeneratorEditor.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/graphs/YVector2DEditor.h"
#include "gui/layout/YLayoutCorner.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/layout/YLayoutSwitch.h"
#include "gui/lists/YComboEdit.h"
#include "gui/lists/YListBox.h"
#include "gui/lists/YMenuBar.h"
#include "gui/trees/YDirectoryTreeControl.h"
#include "gui/trees/YFileListBox.h"
#include "gui/trees/YTreeControl.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YKnob.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YProgressBar.h"
#include "gui/widgets/YRepeaterButton.h"
#include "gui/widgets/YSplitter.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/widgets/YTabSet.h"
#include "gui/widgets/YTracker.h"
#include "gui/widgets/YZoomer.h"
#include "io/xml/YXMLItem.h"
#include "values/ThreadPriority.h"
#include "values/UnitValues.h"
#include "values/YLocale.h"
#include "values/YValueEnum.h"

namespace {

// A table row: the name to look for and a plain function pointer, to which a lambda without
// captures converts.
template <typename Function> struct Creator {
    const char* name;
    Function* create;
};

// The arguments follow the parent and the empty name. Where they are no constants, the row holds a lambda.
template <typename Control, auto... arguments> YControl& MakeControl(YControl& parent)
{
    return parent.Add<Control>(YString(), arguments...);
}

template <typename Layout> YLayout& MakeLayout(YControl& owner) { return owner.AddLayout<Layout>(); }

template <typename Value> std::unique_ptr<YValue> MakeValue() { return std::make_unique<Value>(); }

// The table for values needs functions without arguments, so each row that uses this wraps the
// call in a lambda with its numbers.
template <typename Value> std::unique_ptr<YValue> MakeInRange(double initial, double minimum, double maximum)
{
    return std::make_unique<Value>(initial, minimum, maximum);
}

// Build searches kLayouts before this table, so a name that stood in both would make a layout and
// no control.
constexpr Creator<YControl&(YControl&)> kControls[] = {
    {"control", MakeControl<YControl>},
    {"panel", MakeControl<YPanel>},
    {"container", MakeControl<YContainer>},
    {"static", MakeControl<YStatic>},
    {"multilinestatic", MakeControl<YStaticMultiLine>},
    {"button", MakeControl<YButton>},
    {"repeaterbutton", MakeControl<YRepeaterButton>},
    {"checkbox", [](YControl& parent) -> YControl& { return parent.Add<YCheckBox>(YString(), YString()); }},
    {"tabset", MakeControl<YTabSet>},
    {"coloreditor", MakeControl<YColorEditor>},
    {"colorselectbutton", MakeControl<YColorSelectButton>},
    {"progressbar", MakeControl<YProgressBar>},
    {"edit", MakeControl<YEdit>},
    {"multilineedit", MakeControl<YMultiLineEdit>},
    {"tracker", MakeControl<YTracker>},
    {"rotator", MakeControl<YRotator>},
    {"knob", MakeControl<YKnob>},
    {"switcher", MakeControl<YSwitcher>},
    {"scrollbar", MakeControl<YScrollBar>},
    {"zoomer", MakeControl<YZoomer>},
    {"splitter", MakeControl<YSplitter>},
    {"grapheditor", MakeControl<YGraphEditor>},
    {"signalgeneratoreditor", MakeControl<YSignalGeneratorEditor>},
    {"vector2deditor", MakeControl<YVector2DEditor>},
    {"listbox", MakeControl<YListBox>},
    {"menubar", MakeControl<YMenuBar>},
    {"comboedit", MakeControl<YComboEdit>},
    {"treecontrol", MakeControl<YTreeControl>},
    {"directorytree", MakeControl<YDirectoryTreeControl>},
    {"filelistbox", MakeControl<YFileListBox>},
    {"fileselector", MakeControl<YFileSelector>},
};

// These creators take the owner alone; what else a layout needs has to come from its element,
// through LoadFromXml.
constexpr Creator<YLayout&(YControl&)> kLayouts[] = {
    {"grid", MakeLayout<YLayoutGrid>},
    {"top", MakeLayout<YLayoutTop>},
    {"left", MakeLayout<YLayoutLeft>},
    {"right", MakeLayout<YLayoutRight>},
    {"bottom", MakeLayout<YLayoutBottom>},
    {"corner", MakeLayout<YLayoutCorner>},
    {"vertical", MakeLayout<YLayoutVertical>},
    {"horizontal", MakeLayout<YLayoutHorizontal>},
    {"overlay", MakeLayout<YLayoutSwitch>},
    {"occupyborder", MakeLayout<YLayoutOccupyBorder>},
};

// Both int and int32 make the same type. The limits of frequencylog are decimal logarithms,
// log10(20) being about 1.3 and log10(20000) about 4.3, and its initial 2 is the logarithm of 100.
// The row for frequencylinear has plain numbers instead.
constexpr Creator<std::unique_ptr<YValue>()> kValues[] = {
    {"int", MakeValue<YValueNumber<int32_t>>},
    {"int32", MakeValue<YValueNumber<int32_t>>},
    {"int64", MakeValue<YValueNumber<int64_t>>},
    {"int16", MakeValue<YValueNumber<int16_t>>},
    {"float", MakeValue<YValueNumber<float>>},
    {"double", MakeValue<YValueNumber<double>>},
    {"stepdouble", MakeValue<YValueStepDouble>},
    {"percents", [] { return MakeInRange<YValuePercents>(0, 0, 1); }},
    {"signalgeneratorshape", [] { return MakeInRange<YValueSignalGeneratorShape>(5, 0, kLastSignalShape); }},
    {"frequency", MakeValue<YValueFrequency>},
    {"frequencylog", [] { return MakeInRange<YValueFrequencyLog>(2, std::log10(20), std::log10(20000)); }},
    {"frequencylinear", [] { return MakeInRange<YValueFrequencyLinear>(1000, 20, 20000); }},
    {"volume", MakeValue<YValueVolume>},
    {"panorama", MakeValue<YValuePan>},
    {"pitch", MakeValue<YValuePitch>},
    {"timems", MakeValue<YValueTimeMS>},
    {"stdicon", MakeValue<YValueEnum<YStdIcon>>},
    {"stdbitmap", MakeValue<YValueEnum<YStdBitmap>>},
    {"stdcursor", MakeValue<YValueEnum<YStdCursor>>},
    {"stdfont", MakeValue<YValueEnum<YStdFont>>},
    {"stdcolor", MakeValue<YValueEnum<YStdColor>>},
    {"horizontalobjectlayout", MakeValue<YValueEnum<YHorizontalObjectLayout>>},
    {"verticalobjectlayout", MakeValue<YValueEnum<YVerticalObjectLayout>>},
    {"language", MakeValue<YValueEnum<YLocale::Language>>},
    {"country", MakeValue<YValueEnum<YLocale::Country>>},
    {"threadpriority", MakeValue<YValueEnum<YThread::Priority>>},
    {"controltype", MakeValue<YValueEnum<YControlType>>},
    {"captiontype", MakeValue<YValueEnum<YCaptionType>>},
    {"modalvalue", MakeValue<YValueEnum<YModalValue>>},
    {"checkboxstate", MakeValue<YValueEnum<YCheckBoxState>>},
};

// Goes through the table in order, ignoring case, and returns the creator of the first match, or
// null for an unknown name, which the caller has to test. The signature and the row count are
// deduced from the table, so one function serves all three.
template <typename Function, size_t count>
Function* FindCreator(const Creator<Function> (&table)[count], const YString& name)
{
    const auto found =
        std::ranges::find_if(table, [&](const auto& row) { return CompareNoCase(name, row.name) == 0; });
    return found != std::end(table) ? found->create : nullptr;
}

// Tells whether the elements stand inside a layout element. Free controls become children too, but
// Build places them in no layout.
enum class Placing { Free, InLayout };

void Build(YControl& control, const YXMLItem& item, Placing placing)
{
    // An element whose name is in neither table is passed over without an error, and Build does
    // not look inside it.
    for (const YXMLItem* element : item.GetSubItems()) {
        if (const auto createLayout = FindCreator(kLayouts, element->GetName())) {
            // The layout reads its own attributes before any control from its element is placed in
            // it.
            createLayout(control).LoadFromXml(*element);
            // The same control is passed on, so the controls inside a layout element become
            // children of the layout's owner.
            Build(control, *element, Placing::InLayout);
        } else if (const auto createChild = FindCreator(kControls, element->GetName())) {
            // Build does not go into a control's element by itself; whatever stands inside is left
            // to the child's LoadFromXml.
            YControl& child = createChild(control);
            child.LoadFromXml(*element);
            // The client control stays out of the layout even if its element stands inside one.
            // The test comes after creating and loading the child.
            if (placing == Placing::InLayout && &child != control.clientControl) {
                // There is at least one layout here, since InLayout is passed on only after a
                // layout was created. This relies on new layouts going to the end of the list.
                YLayout& newest = *control.layouts[control.layouts.GetCount() - 1];
                newest.PlaceControl(child);
                // Has to follow PlaceControl, because such attributes can concern the control's
                // cell: a grid sets spans only for a control that it already holds.
                newest.LoadControlAttributes(child, *element);
            }
        }
    }
}

} // namespace

// Starts as Free, so controls directly under the item are not placed; the recursion changes to
// InLayout below a layout element.
void YXmlLoader::BuildChildren(YControl& control, const YXMLItem& item)
{
    Build(control, item, Placing::Free);
}

std::unique_ptr<YValue> YXmlLoader::CreateValue(const YXMLItem& item)
{
    // An unknown type gives null and no exception here, so callers must check the result.
    const auto create = FindCreator(kValues, item.GetRequiredAttribute("type"));
    if (!create) {
        return nullptr;
    }
    // The creator sets the initial value and, for some types, the range; the definition is read
    // after that.
    std::unique_ptr<YValue> value = create();
    value->LoadDefinition(item);
    return value;
}
