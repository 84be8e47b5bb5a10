/*
 * Builds the controls of a plugin panel from the plugin's descriptors. BuildControls empties the
 * entries and runs a Builder, which sets up the areas, sorts the descriptors by their shifts and
 * walks through them once. On the way a group descriptor opens a panel that receives the
 * parameters after it, and the others fill the current grid or a group's caption. What is made is
 * recorded in the panel's entries by descriptor index, not by place. In the ordinary mode,
 * advanced parameters lead to a second window of the same class.
 */
#include "core/text/Translation.h"
#include "core/text/YFormatter.h"
#include "editor/panels/ParameterControls.h"
#include "editor/panels/YPluginParameters.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/presets/PresetBar.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YTracker.h"
#include "gui/window/YCaptionButton.h"
#include "plugin/YPluginHost.h"
#include "plugin/parameters/YParameterDescriptor.h"
#include "presets/YPresetManager.h"
#include "values/StyleIdentifiers.h"

#include <algorithm>
#include <numeric>

namespace {

using Descriptor = YParameterDescriptor;
using Kind = Descriptor::Kind;

constexpr int32_t kGroupWidth = 195;
constexpr int32_t kSubGroupIndent = 8;
constexpr int32_t kLabelBorder = 2;
// Indexed by the editor style, so a group can stand beside its predecessor in one style and start
// a row in another.
constexpr uint32_t kSubGroupFlags[] = {
    Descriptor::NewContainer0, Descriptor::NewContainer1, Descriptor::NewContainer2};

} // namespace

// Walks through the descriptors once, and remembers where the next control goes.
class YPluginParameters::Builder {
public:
    // The members are initialized in the order of their declaration, and CreateAreas already uses
    // panel and info, so standard must stay declared after them. The clamp keeps the index within
    // the three entries of kSubGroupFlags.
    explicit Builder(YPluginParameters& panel)
        : panel(panel)
        , info(*panel.plugin->GetInfo())
        , style(info.environment->GetEditorMode())
        , styleIndex(std::clamp(static_cast<int32_t>(style), 0, 2))
        , standard(CreateAreas(panel.GetHolder()))
    {
    }

    void Build()
    {
        const std::vector<int32_t> order = GetOrder();
        if (order.empty()) {
            return;
        }
        const auto firstGroup = std::find_if(order.begin(), order.end(), [&](int32_t index) {
            return info.descriptors[index].kind == Kind::GroupSwitch && IsShown(info.descriptors[index]);
        });
        // When the first visible group wants to stand beside something, the parameters before it
        // need a container in a row. Without it current would still be the standard area, and
        // AddGroup would start a new row below them.
        if (firstGroup != order.end() && IsSubGroup(info.descriptors[*firstGroup])) {
            row = &standard.AddLayout<YLayoutTop>();
            current = &row->Add<YContainer>("MainContainer");
        }
        // The first descriptor's column count is used here, and also serves groups that name none.
        // At least one pair of columns is needed to place anything.
        firstColumns = std::max(1, info.descriptors[order[0]].columns[styleIndex]);
        StartGrid(firstColumns);

        bool hasAdvanced = false;
        for (int32_t place = 0; place < info.descriptorCount; ++place) {
            const Descriptor& descriptor = info.descriptors[order[place]];
            // Noted before the visibility test, because a parameter meant for the advanced panel
            // alone is not shown in this one.
            hasAdvanced |= descriptor.flags.Has(Descriptor::InAdvancedPanel);
            if (IsShown(descriptor)) {
                AddParameter(order[place], place);
            }
        }
        // A panel in the advanced mode makes no further window, so the nesting ends after one
        // level.
        if (hasAdvanced && panel.mode == Mode::Ordinary) {
            AddAdvancedSettings();
        }
    }

private:
    // Gives the one for the parameters.
    YControl& CreateAreas(YControl& holder)
    {
        if (panel.singleArea) {
            return holder.AddLayout<YLayoutLeft>().Add<YContainer>("standard");
        }
        // Without separate areas the user area is the holder itself, shared with the parameters.
        // In the branches below, the parameters stand above the user area in a column, and the
        // right area is either a second column, a strip at the right edge or the space the column
        // leaves.
        if (!info.flags.Has(YPluginInfo::PanelWithAreas)) {
            panel.areas.user = &holder;
            return holder;
        }
        const bool narrowRight = info.flags.Has(YPluginInfo::PanelWithRightArea);
        YLayout* column = nullptr;
        if (info.flags.Has(YPluginInfo::PanelInTwoColumns)) {
            auto& columns = holder.AddLayout<YLayoutHorizontal>();
            YControl& left = columns.Add<YContainer>("left");
            YControl& right = columns.Add<YContainer>("right");
            left.minimalSizeToLayoutRatio = right.minimalSizeToLayoutRatio = !narrowRight;
            if (narrowRight) {
                right.layoutRatio.x = 0;
            }
            panel.areas.right = &right;
            column = &left.AddLayout<YLayoutVertical>();
        } else if (narrowRight) {
            panel.areas.right = &holder.AddLayout<YLayoutRight>().Add<YContainer>("right");
            column = &holder.AddLayout<YLayoutVertical>();
        } else {
            column = &holder.AddLayout<YLayoutLeft>();
            panel.areas.right = &holder.Add<YContainer>("right");
            holder.SetClientControl(panel.areas.right);
        }
        YControl& area = column->Add<YContainer>("standard");
        // The parameters take no share of spare height, which leaves it to the user area below.
        area.layoutRatio.y = 0;
        panel.areas.user = &column->Add<YContainer>("user");
        return area;
    }

    // The indexes of the parameters, after each has moved as it asks, once.
    std::vector<int32_t> GetOrder() const
    {
        std::vector<int32_t> order(panel.entries.size());
        std::iota(order.begin(), order.end(), 0);
        std::vector<bool> moved(order.size());
        // With shifts 2, 0, 0 the order 0, 1, 2 becomes 1, 2, 0 at the first step. Place stays at
        // 0, as an unvisited index has moved up there, and advances when the target is not further
        // on. Index 0 is met again at the end, where its mark makes the shift 0. Without the marks
        // it would move again and again. Targets beyond either end are clamped to it.
        for (int32_t place = 0; place < info.descriptorCount;) {
            const int32_t index = order[place];
            const int32_t shift = moved[index] ? 0 : info.descriptors[index].shift[styleIndex];
            const int32_t target = std::clamp(place + shift, 0, info.descriptorCount - 1);
            moved[index] = true;
            order.erase(order.begin() + place);
            order.insert(order.begin() + target, index);
            place += target <= place;
        }
        return order;
    }

    bool IsShown(const Descriptor& descriptor) const
    {
        const bool ordinary = descriptor.flags.Has(Descriptor::InOrdinaryPanel);
        const bool advanced = descriptor.flags.Has(Descriptor::InAdvancedPanel);
        // With both panel flags or neither, a descriptor appears in both modes; with one, just in
        // that mode. Hidden overrules this.
        return !descriptor.flags.Has(Descriptor::Hidden)
            && (ordinary == advanced || advanced == (panel.mode == Mode::Advanced));
    }

    bool IsSubGroup(const Descriptor& descriptor) const
    {
        return descriptor.flags.Has(kSubGroupFlags[styleIndex]);
    }

    void StartGrid(int32_t pairs)
    {
        // A pair is a label and its control, so 2 pairs make 4 columns, up to the most a grid
        // allows. The sliders are forgotten because they share a value width within one grid only.
        grid = &current->AddLayout<YLayoutGrid>(std::min(2 * pairs, YLayoutGrid::kMostColumns));
        slidersInGrid.clear();
    }

    void AddParameter(int32_t index, int32_t place)
    {
        Descriptor& descriptor = info.descriptors[index];
        if (descriptor.kind == Kind::GroupSwitch) {
            AddGroup(index, place);
            return;
        }
        // The descriptor at place 0 is left out, since Build has already started a grid with its
        // columns. Later, a positive count starts a new grid in the same container, and zero
        // continues the current one.
        if (place > 0 && descriptor.columns[styleIndex] > 0) {
            StartGrid(descriptor.columns[styleIndex]);
        }
        if (descriptor.kind == Kind::Action) {
            YButton& button = current->Add<YButton>(FormatText("Button{0}", place), descriptor.displayName);
            button.OnClick.AddHandler<&YPluginParameters::OnActionButtonClick>(&panel);
            button.SetHelp(descriptor.help);
            // Such a switch moves into the caption of the latest group with a background, even if
            // groups without one came in between. Before any such group it becomes an ordinary
            // control in the grid.
            Place(index, {&button, false});
        } else if (descriptor.kind == Kind::Switch && descriptor.asSwitch.headerCheckBox && captionTarget) {
            YCaptionButton& button = AddCaptionSwitch(index, *captionTarget, descriptor.key,
                YContentData::CreateWithText(descriptor.displayName), descriptor.asSwitch.value);
            button.help = descriptor.help;
            button.enabled = descriptor.flags.Has(Descriptor::Enabled);
        } else if (const YParameterControl made = CreateParameterControl(descriptor, *current, style);
                   made.control) {
            made.control->OnChange.AddHandler<&YPluginParameters::OnControlChange>(&panel);
            Place(index, made);
        }
    }

    void AddGroup(int32_t index, int32_t place)
    {
        const Descriptor& descriptor = info.descriptors[index];
        const bool hasBackground = descriptor.flags.Has(Descriptor::GroupBackground);
        // If current is no longer the standard area, a row exists too, because both are set
        // together; that makes the use of row below valid.
        const bool standsBeside = IsSubGroup(descriptor) && current != &standard;
        if (!standsBeside) {
            row = &standard.AddLayout<YLayoutTop>();
        }
        YPanel& group = row->Add<YPanel>(
            FormatText("Group{0}", place), hasBackground ? YBackground::Panel : YBackground::None);
        group.minClientSize.x = kGroupWidth;
        group.minimalSizeToLayoutRatio = true;
        group.collapsable = panel.collapsableGroups || descriptor.flags.Has(Descriptor::CollapsableGroup);
        group.SetCaption(descriptor.displayName);
        if (standsBeside) {
            // The last group of a row collapses all of it.
            current->collapsable = false;
            // Links the groups of a row into a ring. B beside A gives A to B to A; C then takes
            // over B's link to A before B is pointed at C, so the ring becomes A, B, C and back to
            // A. A container that Build put first in the row is part of it as well.
            group.nextInCollapseGroup = current->nextInCollapseGroup ? current->nextInCollapseGroup : current;
            current->nextInCollapseGroup = &group;
            if (!hasBackground) {
                group.AddLayout<YLayoutOccupyBorder>(kSubGroupIndent, 0, 0, 0);
            }
        }
        if (const int32_t icon = descriptor.asGroup.iconIndex; icon != 0) {
            group.AddLayout<YLayoutRight>().Add<YStatic>(
                "icon", YContentData::CreateWithStdIcon(static_cast<YStdIcon>(icon)));
        }
        // Parameters that follow go into this group until the next one begins.
        current = &group;
        StartGrid(descriptor.columns[styleIndex] > 0 ? descriptor.columns[styleIndex] : firstColumns);

        panel.entries[index].control = &group;
        if (auto* const presets = dynamic_cast<YPresetManager*>(descriptor.asGroup.presets.Get())) {
            CreateRandomButton(*presets, group);
            CreatePresetBar(*presets, group, YPresetNavigation::Without);
        }
        // The group's own switch is optional. It is added once the entry has its control, and
        // FollowGroupSwitch is called when the entry also knows its button.
        if (descriptor.asGroup.enabled) {
            AddCaptionSwitch(index, group, "enable", YContentData::CreateWithStdIcon(YStdIcon::Enable),
                *descriptor.asGroup.enabled);
            panel.FollowGroupSwitch(index);
        }
        if (descriptor.help.IsEmpty()) {
            group.SetCaptionFlags({.close = true, .maximize = true, .minimize = true});
        } else {
            group.SetHelp(descriptor.help);
        }
        group.SetEnabled(descriptor.flags.Has(Descriptor::Enabled));
        // A group without a background leaves the earlier target in place, so header switches
        // after it still go to that caption.
        if (hasBackground) {
            captionTarget = &group;
        }
    }

    YCaptionButton& AddCaptionSwitch(
        int32_t index, YControl& group, const YString& name, YContentRef content, YSharedValue<bool>& state)
    {
        // The group owns the button, and the entry keeps plain pointers to both. For a header
        // switch the owner is the group around it, and the entry has no control of its own.
        YCaptionButton& button = group.AddCaptionButton(
            std::make_unique<YCaptionButton>(name, std::move(content), state.GetVariable()));
        button.OnClick.AddHandler<&YPluginParameters::OnCaptionButtonClick>(&panel);
        panel.entries[index].captionButton = &button;
        panel.entries[index].captionOwner = &group;
        return button;
    }

    void Place(int32_t index, const YParameterControl& made)
    {
        const Descriptor& descriptor = info.descriptors[index];
        YControl& control = *made.control;
        // The label enters the grid before its control, so that it comes first in the pair.
        if (made.wantsLabel) {
            YStatic& label = grid->Add<YStatic>(descriptor.key + "Label", descriptor.displayName);
            label.layoutBorder.x = kLabelBorder;
            if (descriptor.flags.Has(Descriptor::LabelFont)) {
                label.SetFont(YStdFont::Bold);
            }
            control.linkedControl = &label;
        }
        grid->PlaceControl(control);
        // A control without a label fills both columns of its pair, which keeps the pairs after it
        // aligned.
        if (!made.wantsLabel) {
            grid->SetHorizontalSpan(control, 2);
        }
        control.SetEnabled(descriptor.flags.Has(Descriptor::Enabled));
        panel.entries[index].control = &control;
        if (auto* const slider = dynamic_cast<YTracker*>(&control)) {
            slidersInGrid.push_back(slider);
            // Called again for each new slider with the whole list, so that the earlier ones take
            // the newcomer into account.
            ShareValueWidth(slidersInGrid);
        }
    }

    void AddAdvancedSettings()
    {
        const YString title = TranslateText("Advanced settings");
        // This panel owns the window, so a later build that makes another one replaces it. The
        // plugin is set last, when the window already has its link to this panel and its title.
        panel.advancedPanel = std::make_unique<YPluginParameters>(
            nullptr, panel.plugin->GetName() + "Advanced", YBackground::Panel, Scrolling::With);
        YPluginParameters& window = *panel.advancedPanel;
        window.ordinaryPanel = &panel;
        window.saveSubControlState = false;
        window.MakeTopLevelWindow(panel.root, title, YWindowKind::Tool);
        window.SetPlugin(panel.plugin, Mode::Advanced);

        // Placed in the standard area and not in current, so that it does not end up inside the
        // last group.
        YButton& button = standard.AddLayout<YLayoutTop>().Add<YButton>("AdvancedButton", title);
        button.SetFont(YStdFont::Large3);
        button.OnClick.AddHandler<&YPluginParameters::OnAdvancedButtonClick>(&panel);
    }

    YPluginParameters& panel;
    YPluginInfo& info;
    const YEditorMode style;
    const int32_t styleIndex;
    YControl& standard;
    YControl* current = &standard;
    YControl* captionTarget = nullptr;
    YLayout* row = nullptr; // of groups
    YLayoutGrid* grid = nullptr;
    std::vector<YControlValue*> slidersInGrid;
    int32_t firstColumns = 1;
};

void YPluginParameters::BuildControls()
{
    // Must come before the Builder, which takes the number of parameters to sort from the entries
    // and writes to them by index. It also drops pointers to controls of an earlier build.
    entries.assign(plugin->GetInfo()->descriptorCount, {});
    Builder(*this).Build();
}
