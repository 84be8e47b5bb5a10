/*
 * Shows the adapter's bands as intervals on a logarithmic frequency axis and passes what the user
 * does with them back to the adapter. The layer keeps value objects built on the parameters' own
 * variables, and its borders and intervals point to these. ShowBands matches the layer to the
 * adapter's band count, mode and edited band. The handlers go the other way: they check that the
 * band still exists, send automation for changed parameters and then report the change to the
 * adapter.
 */
#include "editor/bands/YBandGraph.h"

#include "adapter/multiband/YMultiBandAdapter.h"
#include "core/Globals.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "editor/bands/YBandMenu.h"
#include "gfx/YBitmap.h"
#include "gfx/YDrawer.h"
#include "gfx/YFont.h"
#include "gui/graphs/YGraphIntervals.h"
#include "gui/style/BandColors.h"
#include "gui/style/LibraryPictures.h"
#include "values/UnitValues.h"

#include <algorithm>
#include <deque>

namespace {

using Band = YMultiBandAdapter::Band;
using BandChange = YMultiBandAdapter::BandChange;
using BandCommand = YMultiBandAdapter::BandCommand;

constexpr int32_t kLeastHeight = 92; // the gain labels fit, and the buttons keep clear of 0 dB
constexpr int32_t kGainLabelStep = 12;
constexpr int32_t kButtonSide = 11;
constexpr int32_t kNumberMargin = 4;

constexpr const char* kHelp = "<name>Band editor</name> shows the bands, the cross-over frequencies between "
                              "them and their input gains. Drag these with the left mouse button. Use the "
                              "right mouse button to add more bands, solo them etc.";
constexpr const char* kUsage[] = {
    "<control>Left mouse button</control> selects a band, and drags cross-over frequencies and input gains. "
    "Hold <control>Ctrl</control> for more precision.",
    "<control>Right mouse button</control> shows a menu to add, delete, solo or mute bands etc.",
    "<control>Mouse wheel</control> modifies band input gain.",
};

struct BandButton {
    const char* picture; // with 0 behind it for off, and 1 for on
    YSharedValue<bool> Band::*state;
    int32_t command;
    YAlignment place;
};
// The position in this table is also the button number within an interval, the first index of the
// layer's pictures and the number that a click reports, so all of these follow a change of order
// here.
constexpr BandButton kButtons[] = {
    {"MultiBandMute", &Band::mute, BandCommand::Mute, YAlignment::LeftTop},
    {"MultiBandSolo", &Band::solo, BandCommand::Solo, YAlignment::LeftTop},
    {"MultiBandBypass", &Band::bypass, BandCommand::Bypass, YAlignment::LeftBottom},
};

// Needs a deque, because growing at the end leaves the earlier elements where they are: the
// returned reference and the pointers kept in borders and intervals stay valid, which a vector
// would not grant.
template <typename Value> Value& Bind(std::deque<Value>& values, YParameterDescriptor& descriptor)
{
    auto& number = descriptor.asFloat;
    return values.emplace_back(number.value.GetVariable(), number.min, number.max);
}

// Remembers that the user moved it, be it by pushing it with another. Comparing values would not tell that
// from what a modulator does meanwhile.
class YLimitValue : public YValueFrequencyLog {
public:
    using YValueFrequencyLog::YValueFrequencyLog;

    bool SetNormalized(double position) override
    {
        const bool hasChanged = YValueFrequencyLog::SetNormalized(position);
        // Stays set through later calls that change nothing, until OnBandLimitMoved takes it back.
        moved |= hasChanged;
        return hasChanged;
    }

    bool moved = false;
};

} // namespace

// ---- What is drawn and dragged

class YBandGraph::Layer : public YGraphIntervals {
public:
    explicit Layer(YMultiBandAdapter& adapter);

    void SetBandCount(int32_t count);
    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    void CollectHelp(YXMLItem& item) override;

    // One value for each of the adapter's limits, however many bands are shown; limits[i] lies
    // between bands i and i + 1.
    std::deque<YLimitValue> limits;
    std::deque<YValueNumber<double>> gains;
    std::deque<YValuePan> panoramas;

private:
    void LoadPictures(int32_t side); // they follow the zoom
    void PaintInterval(YDrawer& drawer, int32_t index, const YRect& columns, YColor color) override;

    YMultiBandAdapter& adapter;
    // First index the button, second 0 for off and 1 for on. The buttons are given the addresses
    // of these bitmaps, so another size is loaded into the same objects.
    YBitmap pictures[std::size(kButtons)][2];
};

YBandGraph::Layer::Layer(YMultiBandAdapter& adapter)
    : adapter(adapter)
{
    handleLevel = 0.5;
    for (YParameterDescriptor& limit : adapter.limits) {
        Bind(limits, limit);
    }
    for (Band& band : adapter.bands) {
        Bind(gains, band.gain).SetFormat(band.gain.units);
        Bind(panoramas, band.panorama);
    }
}

void YBandGraph::Layer::Paint(YGraphEditor& editor, YDrawer& drawer)
{
    const int32_t side = std::min(drawer.ScaleX(kButtonSide), drawer.ScaleY(kButtonSide));
    // One picture stands for all, since LoadPictures gives them the same side. This comes before
    // the base class paints, as PaintInterval measures the room for the number by the picture's
    // width.
    if (side != pictures[0][0].GetWidth()) {
        LoadPictures(side);
    }
    YGraphIntervals::Paint(editor, drawer);
}

void YBandGraph::Layer::LoadPictures(int32_t side)
{
    for (size_t i = 0; i < std::size(kButtons); ++i) {
        for (const int32_t on : {0, 1}) {
            // Builds names such as MultiBandMute0 and MultiBandMute1.
            LoadLibraryPicture(pictures[i][on], kButtons[i].picture + IntegerToString(on), {side, side});
        }
    }
}

void YBandGraph::Layer::SetBandCount(int32_t count)
{
    // With the same count the intervals stay as they are, so a ShowBands in the middle of a drag
    // does not end it.
    if (count == std::ssize(intervals)) {
        return;
    }
    // Comes before the lists are cleared, so that no drag goes on with a border or interval that
    // is gone.
    EndDrag();
    borders.clear();
    intervals.clear();
    for (int32_t band = 0; band < count; ++band) {
        // The first band has no limit on its left: three bands take limits[0] and limits[1].
        if (band > 0) {
            borders.push_back(&limits[band - 1]);
        }
        Interval& interval = intervals.emplace_back(Interval{.color = BandColors[band]});
        for (size_t i = 0; i < std::size(kButtons); ++i) {
            interval.buttons.emplace_back((adapter.bands[band].*kButtons[i].state).GetVariable(),
                YContentData::CreateWithBitmap(&pictures[i][0]),
                YContentData::CreateWithBitmap(&pictures[i][1]), kButtons[i].place);
        }
    }
}

void YBandGraph::Layer::CollectHelp(YXMLItem& item)
{
    for (const char* const text : kUsage) {
        item.AddSubItem("controlitem").SetText(TranslateText(text));
    }
}

// With its number, by which panel and meter call it, where the buttons leave room for that.
void YBandGraph::Layer::PaintInterval(YDrawer& drawer, int32_t index, const YRect& columns, YColor color)
{
    YGraphIntervals::PaintInterval(drawer, index, columns, color);

    YFont& numberFont = *drawer.GetStdFont(YStdFont::Bold);
    const YString number = IntegerToString(index + 1);
    const int32_t margin = drawer.ScaleX(kNumberMargin);
    const YRect room = columns.ShrunkBy({margin, margin / 2});
    // The number stands at the right and the buttons at the left. With a picture 11 wide, a margin
    // of 4 and a text 7 wide, the room has to be at least 22.
    if (room.GetWidth() >= pictures[0][0].GetWidth() + margin + numberFont.GetTextWidth(number)) {
        drawer.AlignedTextOut(
            numberFont, room, number, TextSingleLine | TextRight, color, YColorOp::Alphablend);
    }
}

// ---- The control

YBandGraph::YBandGraph(YControl* parent, const YString& name, YMultiBandAdapter& adapter)
    : YGraphEditor(parent, name)
    , adapter(adapter)
    , layer(std::make_unique<Layer>(adapter))
    , frequencyLabels(LogFrequencyMin, LogFrequencyMax)
{
    SetHelp(TranslateText(kHelp));
    SetZoomable(false, false);
    minClientSize.y = kLeastHeight;

    // The range of band 0 stands for all bands, on the axis as well as on its labels.
    const auto& gain = adapter.bands[0].gain.asFloat;
    gainLabels.SetRange(gain.min, gain.max, kGainLabelStep, true);
    panoramaLabels.labels = {{TranslateText("left"), 0}, {FormatPan(0), 0.5}, {TranslateText("right"), 1}};
    xAxis.renderer = &frequencyLabels;
    xAxis.range = {LogFrequencyMin, LogFrequencyMax};
    yAxis.range = {gain.min, gain.max};
    SetXValueFormatter(FrequencyLogAxisText);
    SetYValueFormatter(DecibelAxisText);
    AddGraph(*layer);

    layer->OnBorderChange.AddHandler<&YBandGraph::OnBandLimitMoved>(this);
    layer->OnIntervalValueChange.AddHandler<&YBandGraph::OnBandValueChanged>(this);
    layer->OnIntervalDoubleClick.AddHandler<&YBandGraph::OnBandValueReset>(this);
    layer->OnSelectionChange.AddHandler<&YBandGraph::OnBandSelected>(this);
    layer->OnGraphRightClick.AddHandler<&YBandGraph::OnBandGraphContextMenu>(this);
    layer->OnButtonClick.AddHandler<&YBandGraph::OnBandButtonClick>(this);
    ShowBands();
}

// Defined here because the unique_ptr can delete a Layer only where that class is complete.
YBandGraph::~YBandGraph() = default;

void YBandGraph::ShowBands()
{
    const YWindowLock lock(*this);
    const int32_t count = adapter.GetBandCount();
    const bool showsPanorama = adapter.editBandPanorama;
    // Has to precede the loop, which indexes the intervals by band.
    layer->SetBandCount(count);
    for (int32_t band = 0; band < count; ++band) {
        YValue* const level = showsPanorama ? &layer->panoramas[band] : &layer->gains[band];
        // A muted band gets no value at all. The others get the one that editBandPanorama asks
        // for, the same choice as in OnBandValueReset.
        layer->intervals[band].value = adapter.bands[band].mute ? nullptr : level;
    }
    // Edited band 5 of three becomes 2, while -1 for none stays. Even a count of 0 leaves valid
    // bounds, both -1.
    layer->selection = std::clamp(adapter.GetEditedBand(), Layer::kNone, count - 1);
    yAxis.renderer = showsPanorama ? &panoramaLabels : &gainLabels;
    Repaint();
}

int32_t YBandGraph::GetShownBandCount() const { return static_cast<int32_t>(layer->intervals.size()); }

int32_t YBandGraph::GetSelectedBand() const { return layer->selection; }

// Asks the adapter and not the layer, whose intervals may still be those of an earlier count.
bool YBandGraph::Exists(int32_t band) const { return band >= 0 && band < adapter.GetBandCount(); }

void YBandGraph::OnBandLimitMoved()
{
    for (int32_t i = 0; i < kMaxCrossovers; ++i) {
        // Dragging one limit may push others, so all are looked at. The exchange comes first in
        // the condition to clear the flag even where the band above is gone; otherwise an old move
        // would be sent once that band returns. With three bands, limits 0 and 1 pass and limit 2
        // does not.
        if (std::exchange(layer->limits[i].moved, false) && Exists(i + 1)) {
            adapter.limits[i].customParameter->SendAllAutomation();
        }
    }
    adapter.OnGlobalChange(BandChange::Values);
}

void YBandGraph::OnBandValueChanged(YOnItemParams<int>& change)
{
    if (Exists(change.item)) {
        const Band& band = adapter.bands[change.item];
        // The event names only the band, not which of the two values was dragged, so both are
        // sent.
        band.gain.customParameter->SendAllAutomation();
        band.panorama.customParameter->SendAllAutomation();
        adapter.OnGlobalChange(BandChange::Values);
    }
}

void YBandGraph::OnBandValueReset(YOnItemParams<int>& click)
{
    if (Exists(click.item)) {
        Band& band = adapter.bands[click.item];
        YParameterDescriptor& level = adapter.editBandPanorama ? band.panorama : band.gain;
        level.SetFloat(level.asFloat.defaultValue);
        level.customParameter->SendAllAutomation();
        adapter.OnGlobalChange(BandChange::Values);
        Repaint();
    }
}

void YBandGraph::OnBandSelected()
{
    // The selection may date from a larger count, so it is limited to the last band there is; -1
    // passes unchanged.
    adapter.SelectBand(std::min(layer->selection, adapter.GetBandCount() - 1));
}

void YBandGraph::OnBandButtonClick(YOnItemParams<YPoint>& click)
{
    // The point carries two numbers instead of a place: the band in its first part, the index into
    // kButtons in its second.
    if (const auto [band, button] = click.item; Exists(band)) {
        adapter.OnBandMenu(kButtons[button].command, band, 0);
    }
}

void YBandGraph::OnBandGraphContextMenu(YOnItemParams<YPoint>& click)
{
    if (const int32_t band = layer->FindIntervalAt(click.item.x); Exists(band)) {
        // Turns the column of the click into a value on the frequency axis, held between
        // LogFrequencyMin and LogFrequencyMax, for the menu to work with.
        const double limit = xAxis.range.Clamp(xAxis.range.At(layer->xMapping.ToValue(click.item.x)));
        // The new menu is built before the assignment deletes the former one. The member keeps it
        // alive after this handler has returned.
        menu = std::make_unique<YBandMenu>(*this, adapter, band, limit);
        menu->Show(this);
    }
}
