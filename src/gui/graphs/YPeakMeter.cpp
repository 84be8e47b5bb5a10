/*
 * Shows the levels and held peaks of a MeterGroup as one bar per channel, with an optional caption
 * for the highest peak. The constructors build the layout and give each bar two ranges;
 * UpdatePeakText then turns measured amplitudes into positions from 0 to 1 through GetPosition and
 * repaints only the bars that changed. UpdateChannels has to follow a change in the number of
 * shown channels. The gain reduction meters reuse this with other ranges and, in one case, a
 * decibel scale. The axis copies the meter's rows of text so that its scale stands level with the
 * bars.
 */
#include "gui/graphs/YPeakMeter.h"

#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "gfx/YFont.h"
#include "gfx/YTextFlags.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/lists/YMenu.h"
#include "gui/richtext/YDORU.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YStatic.h"
#include "gui/window/YStyle.h"
#include "plugin/HeldKeys.h"
#include "values/ValueText.h"

#include <cmath>

namespace {

constexpr double kRedAbove = 0.9;
constexpr double kPositionSteps = 4096; // finer than any bar; a level that has faded repaints no more
constexpr YSize kPeakTextRoom{44, 16}; // holds "silence" too, so that no level moves the layout
constexpr int32_t kAxisWidth = 32;
constexpr int32_t kLeastNameWidth = 10; // keeps the numbers of narrow meters apart
constexpr int32_t kLabelIndent = 2 * YAxisRenderParams{}.tickLength;

YContentRef MakeCenteredText(const YString& text)
{
    YContentRef content = YContentData::CreateWithText(text);
    YContentData& data = content.MakeWritable();
    data.textFlags |= TextHCenter;
    data.alignment = YAlignment::Center;
    data.SetBorder(0, 0);
    return content;
}

// An axis has a blank one, for its height.
void AddTopLabel(YControl& panel, const YString& text)
{
    auto& label = panel.AddLayout<YLayoutTop>().Add<YStatic>("name", MakeCenteredText(text), YWidth::Growing);
    label.font = YStdFont::Bold;
    label.layoutBorder.x = 1;
    label.minClientSize.x = kLeastNameWidth;
}

// The same.
template <typename Control> Control& AddBottomText(YControl& panel)
{
    Control& text = panel.AddLayout<YLayoutBottom>().Add<Control>("Content", MakeCenteredText(" "));
    text.SetStyleElementKind(false);
    text.minClientSize.y = kPeakTextRoom.y;
    text.layoutRatio = {100, 0};
    return text;
}

// Drops the unit to save width, so "-6 dB" would become "-6"; a text without a unit stays whole.
YString FormatPeak(double amplitude)
{
    YString text = FormatVolumedB(amplitude);
    text.ReplaceNoCase(" dB", {});
    return text;
}

// Offers each possible first channel: with 4 channels and 2 shown, the items are 1 & 2, 2 & 3 and
// 3 & 4. Texts count from 1, but the id is the first channel counted from 0, as
// OnChannelMenuSelect expects.
void FillChannelMenu(YMenu& menu, const MeterGroup& group)
{
    const int32_t shown = group.GetShownCount();
    for (int32_t first = 0; first <= group.GetChannelCount() - shown; ++first) {
        YString text = TranslateText("Show channels ");
        for (int32_t i = 1; i <= shown; ++i) {
            text = text + IntegerToString(first + i) + (i < shown ? " & " : "");
        }
        menu.AddItem(EscapeMarkup(text),
            first == group.GetFirstChannel() ? YStdIcon::CheckBoxOn : YStdIcon::CheckBoxOff, first);
    }
}

} // namespace

YPeakMeter::YPeakMeter(
    YControl* parent, const YString& name, MeterGroup& group, YMeterSlot slot, YPeakText peakText)
    : YPeakMeter(parent, name, group, slot, peakText, WithoutRanges{})
{
    // The other constructor leaves level and heldPeak unset. Whoever delegates to it must add both
    // ranges to each bar before UpdatePeakText uses them.
    for (Channel& channel : channels) {
        for (YBarMeter::Range** place : {&channel.level, &channel.heldPeak}) {
            auto& range = channel.bar.AddRange<YBarMeter::Range2Colors>();
            range.threshold = kRedAbove;
            *place = &range;
        }
    }
}

YPeakMeter::YPeakMeter(YControl* parent, const YString& name, MeterGroup& group, YMeterSlot slot,
    YPeakText peakText, WithoutRanges)
    : YContainer(parent, name)
    , group(group)
    , slot(slot)
{
    if (!name.IsEmpty()) {
        AddTopLabel(*this, name);
    }
    if (peakText == YPeakText::Shown) {
        AddPeakCaption();
    }
    barRow = &AddLayout<YLayoutHorizontal>();
    // Creates bars up to the limit at once and hides the surplus, so that UpdateChannels only has
    // to switch visibility and references to the bars stay good.
    for (int32_t i = 0; i < group.GetChannelLimit(); ++i) {
        auto& bar = barRow->Add<YBarMeter>("Channel" + IntegerToString(i));
        bar.visible = i < group.GetShownCount();
        bar.OnRightClick.AddHandler<&YPeakMeter::ShowChannelMenu>(this);
        channels.push_back({bar});
    }
    // Comes last, as it needs barRow and the finished list of channels.
    FitToStyle();
}

// Defined where YMenu is a complete type, which deleting channelMenu requires.
YPeakMeter::~YPeakMeter() = default;

void YPeakMeter::SetBarWidth(int32_t width)
{
    for (Channel& channel : channels) {
        channel.bar.leastExtent = width;
    }
}

void YPeakMeter::UpdateChannels()
{
    const YWindowLock lock(*this);
    const int32_t shown = group.GetShownCount();
    for (int32_t i = 0; i < std::ssize(channels); ++i) {
        channels[i].bar.SetVisible(i < shown);
    }
    // Follows the change in visibility, since the shown bars determine the room needed.
    UpdateMinimalSize();
}

void YPeakMeter::UpdatePeakText()
{
    // Rounds to steps so that tiny changes cause no repaint. On the square root scale an amplitude
    // of 0.25 gives 0.5, which is step 2048, while 1e-8 gives 0.0001 and rounds to step 0. The
    // result tells whether the bound has changed.
    const auto show = [this](YValueStorage<double>& bound, double measured) {
        const double position = std::clamp(GetPosition(GetShownAmplitude(measured)), 0.0, 1.0);
        return bound.Bind(RoundHalfUp(position * kPositionSteps) / kPositionSteps);
    };
    // The group must not show more channels than its limit at construction, for which the bars
    // were made.
    for (int32_t i = 0, shown = group.GetShownCount(); i < shown; ++i) {
        const Channel& channel = channels[i];
        const bool hasLevelMoved = show(GetMovingEnd(*channel.level), group.GetLevel(slot, i));
        // The call has to stand left of the ||: after a moved level, the short circuit would
        // otherwise skip the update of the held peak.
        if (show(channel.heldPeak->to, group.GetHeldPeak(slot, i)) || hasLevelMoved) {
            // Both ends are equal, which makes the held peak a mark rather than a bar.
            channel.heldPeak->from.Set(channel.heldPeak->to.Get());
            channel.bar.Repaint();
        }
    }
    if (peakCaption) {
        const YString text = FormatPeak(GetShownAmplitude(group.GetHighestPeak(slot)));
        // Compares the text and not the amplitude, so that changes too small to read leave the
        // button alone.
        if (text != peakCaption->GetContent()->text) {
            peakCaption->SetContent(MakeCenteredText(text));
        }
    }
}

void YPeakMeter::UpdateWindowRect()
{
    // Runs before the base class lays out the bars, so that a changed style takes effect in the
    // same pass.
    FitToStyle();
    YContainer::UpdateWindowRect();
}

// The bars of one meter stand closer than two meters do, and their segments grow with the zoom.
void YPeakMeter::FitToStyle()
{
    const YStyle& currentStyle = GetStyle();
    // The standard space is subtracted, so the result can be negative: one scaled pixel and a
    // standard space of 6 give -5.
    barRow->layoutSpace =
        std::max(1, currentStyle.ScaleX(1)) - currentStyle.GetStdMetric(YStdMetric::LayoutSpace);
    for (Channel& channel : channels) {
        // Keeps the pitch even and at least 2: a scaled height of 5 gives 4, and one of 1 still
        // gives 2.
        channel.bar.segmentPitch = 2 * std::max(1, currentStyle.ScaleY(2) / 2);
    }
}

// Gives quiet levels more room: an amplitude of 0.25, about -12 dB, stands at half height. The
// amplitude must not be negative.
double YPeakMeter::GetPosition(double amplitude) const { return std::sqrt(amplitude); }

void YPeakMeter::AddPeakCaption()
{
    peakCaption = &AddBottomText<YButton>(*this);
    peakCaption->minClientSize = kPeakTextRoom;
    peakCaption->OnClick.AddHandler<&YPeakMeter::OnPeakCaptionClick>(this);
    peakCaption->OnRightClick.AddHandler<&YPeakMeter::ShowChannelMenu>(this);
}

void YPeakMeter::OnPeakCaptionClick()
{
    // With Ctrl only this meter's slot is reset, otherwise the peaks of the whole group.
    if ((HeldKeys & YKey::Ctrl) != 0) {
        group.ResetPeak(slot);
    } else {
        group.ResetPeaks();
    }
}

void YPeakMeter::ShowChannelMenu()
{
    // Without hidden channels there is nothing to choose. The menu is kept in a member because the
    // choice arrives later, through OnClose.
    if (group.GetChannelCount() > group.GetShownCount()) {
        channelMenu = std::make_unique<YMenu>(this);
        FillChannelMenu(*channelMenu, group);
        channelMenu->OnClose.AddHandler<&YPeakMeter::OnChannelMenuSelect>(this);
        channelMenu->Show(this);
    }
}

void YPeakMeter::OnChannelMenuSelect()
{
    // A negative id means that no item was chosen; 0 is a real choice, the first channel.
    if (channelMenu->chosenId >= 0) {
        group.SetFirstChannel(static_cast<int32_t>(channelMenu->chosenId));
    }
}

// ---- Gain reduction

YGainReductionMeter::YGainReductionMeter(
    YControl* parent, const YString& name, MeterGroup& group, YStdColor color)
    : YPeakMeter(parent, name, group, YMeterSlot::GainReduction, YPeakText::Shown, WithoutRanges{})
{
    for (Channel& channel : channels) {
        for (YBarMeter::Range** place : {&channel.level, &channel.heldPeak}) {
            auto& range = channel.bar.AddRange<YBarMeter::RangeColor>();
            range.color.standard = color;
            // Both ends start at 1, where either scale puts an amplitude of 1, so the bar is empty
            // while nothing is reduced.
            range.from.Set(1);
            range.to.Set(1);
            *place = &range;
        }
    }
}

YGainReductionMeterLogarithmic::YGainReductionMeterLogarithmic(
    YControl* parent, const YString& name, MeterGroup& group, double floorDecibels, YStdColor color)
    : YGainReductionMeter(parent, name, group, color)
    , floorDecibels(floorDecibels)
{
}

double YGainReductionMeterLogarithmic::GetPosition(double amplitude) const
{
    // Linear in decibels, from 0 at the floor to 1 at 0 dB: with a floor of -24, an amplitude of
    // 0.5 gives about 0.75. The condition avoids the logarithm of 0 and a division by 0; results
    // below the floor are negative, and UpdatePeakText clamps them.
    return amplitude > 0 && floorDecibels < 0 ? 1 - 20 * std::log10(amplitude) / floorDecibels : 0;
}

// ---- Axes

YMeterAxis::YMeterAxis(YControl* parent, const YString& name, Side side, YPeakText peakText)
    : YContainer(parent, name)
    , renderer(YAxisRendererVolumedB())
{
    layoutRatio.x = 0;
    AddTopLabel(*this, " ");
    // Has to match the choice of the meter beside it, or the scale and the bars differ in height.
    if (peakText == YPeakText::Shown) {
        AddBottomText<YStatic>(*this);
    }
    auto& axis = AddLayout<YLayoutHorizontal>().Add<YStaticAxis>("dB", &renderer);
    axis.controlType = YControlType::NoBackground; // with the frame of the bars
    axis.useParentHelp = true;
    axis.parameters.drawTicks = false;
    axis.parameters.ticksOnOtherSide = side == Side::Right;
}

YMeterAxis::YMeterAxis(YControl* parent, const YString& name, Side side, double minimumDecibels,
    double maximumDecibels, int32_t step)
    : YMeterAxis(parent, name, side, YPeakText::Shown)
{
    // Used when step is below 1: a range from -60 to 0 gets a label every 15 dB.
    const auto quarter = static_cast<int32_t>(RoundHalfUp((maximumDecibels - minimumDecibels) / 4));
    YAxisRendererVolumedBValues values;
    values.SetRange(minimumDecibels, maximumDecibels, step < 1 ? quarter : step, true);
    // Fills the member in place, as the axis was given its address.
    renderer = values;
}

YSize YMeterAxis::GetMinimalContentSize()
{
    // The scaled standard width is the minimum; a wider label with its indent extends it. The
    // height of 0 makes no demand of its own.
    YFont& labelFont = GetStyle().GetStdFont(YStdFont::Small);
    int32_t width = GetStyle().ScaleX(kAxisWidth);
    for (const YAxisLabel& label : renderer.labels) {
        width = std::max(width, labelFont.GetTextWidth(label.text) + kLabelIndent);
    }
    return {width, 0};
}
