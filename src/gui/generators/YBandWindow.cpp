#include "gui/generators/YBandWindow.h"

#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "core/text/YFormatter.h"
#include "dsp/equalizer/BandTexts.h"
#include "dsp/equalizer/YEqualizerProcessor.h"
#include "gfx/YDrawer.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/generators/YEqualizerEditor.h"
#include "gui/generators/YEqualizerPictures.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/richtext/YDORUContent.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/window/YCaptionButton.h"
#include "values/UnitValues.h"
#include "values/YValueList.h"

using YAudioFilters::FilterType;
using BandPoint = YEqualizerBase::BandPoint;
using Kind = YEqualizerBase::BandParameterKind;

namespace {

constexpr BandPoint kDefaults;
constexpr int32_t kGap = 4;
constexpr int32_t kTypeButtonHeight = 35;
constexpr int32_t kLeastWidth = 450;
constexpr const char* kOrders[] = {"12 dB/oct", "24 dB/oct", "36 dB/oct", "48 dB/oct", "60 dB/oct",
    "72 dB/oct", "84 dB/oct", "96 dB/oct", "108 dB/oct", "120 dB/oct"};

bool HasOrder(FilterType type) { return type >= FilterType::LowPass && type <= FilterType::HighPass6; }

// The chosen type has no background, but a frame.
class YTypeButton : public YButton {
public:
    YTypeButton(YControl* parent, const YString& name)
        : YButton(parent, name)
    {
        minClientSize.y = kTypeButtonHeight;
    }

    void DrawBackground(YDrawer& drawer) override
    {
        constexpr int32_t kRadius = 4, kThickness = 2;
        if (controlType != YControlType::NoBackground) {
            return YButton::DrawBackground(drawer);
        }
        for (int32_t inset = 0; inset < drawer.ScaleX(kThickness); ++inset) {
            drawer.RoundRectangle(YRect{0, 0, size.x - 1, size.y - 1}.ShrunkBy({inset, inset}),
                drawer.ScaleX(kRadius) - inset, drawer.GetColor(YStdColor::Highlight), YColorOp::Alphablend);
        }
    }
};

} // namespace

YValueQ::YValueQ(const YValueStorage<double>& width)
    : YValueNumber(width, 0, 1)
{
    SetDefault(kDefaults.width);
}

bool YValueQ::ParseText(const YString& text) { return SetFromNumber(QToWidth(ReadNumber(text))); }

YString YValueQ::FormatNumber(double width) const { return FormatBandQ(width); }

YBandWindow::YBandWindow(YEqualizerEditor& editor, int32_t index)
    : YWindow("EqBandSettings", FormatText(TranslateText("Band {0} settings"), index + 1))
    , editor(editor)
    , index(index)
    , band(editor.equalizer.bands[index])
    , clipboard(*this, editor.equalizer, index)
{
    saveSubControlState = false;
    SetHelp(TranslateText(
        "<name>Band settings</name> window contains the settings of one band of the equalizer."));
    editor.pictures->FollowZoom(GetStyle()); // it may have changed since the editor was made
    clipboard.CreateButtons({.copyAndPaste = true, .loadAndSave = editor.offersBandFiles});
    clipboard.OnChange.AddHandler<&YEqualizerEditor::OnBandSettingChange>(&editor);

    AddTypeButtons();
    AddGeneralPanel();
    AddHarmonicsPanel();
    AddLayout<YLayoutOccupyBorder>(0, kGap, 0, 0);
    YButton& ok = *CreateOkCancelButtonRow(*this, YCancelButton::Without).ok;
    Actualise();
    ok.SetFocus(); // the outline of a focused type button would pass for the choice
}

YBandWindow::~YBandWindow() { DeleteChildren(); }

// ---- Building

void YBandWindow::AddTypeButtons()
{
    auto& rows = AddLayout<YLayoutTop>().Add<YContainer>("bandtype").AddLayout<YLayoutVertical>();
    YLayout* row = nullptr;
    for (int32_t i = 0; i < YEqualizerPictures::kTypeCount; ++i) {
        if (i == 0 || i % 2 == 1) { // the peak alone, the others in pairs
            row = &rows.Add<YContainer>(IntegerToString(i)).AddLayout<YLayoutHorizontal>();
        }
        YButton& button = row->Add<YTypeButton>({});
        button.OnClick.AddHandler<&YBandWindow::OnTypeButtonClick>(this);
        button.OnLeftDoubleClick.AddHandler<&YControl::EndModalOk>(this);
        typeButtons.push_back(&button);
    }
}

void YBandWindow::AddGeneralPanel()
{
    YControl& panel = AddPanel("settings", "General",
        "<name>General panel</name> contains standard filter settings such as frequency or Q.");
    YCaptionButton& invert = panel.AddCaptionButton(
        std::make_unique<YCaptionButton>("InvertGain", YContentData::CreateWithText("Invert gain")));
    invert.help =
        TranslateText("<name>Invert gain</name> inverts the gain of the band, e.g. makes -6dB from +6dB.");
    invert.OnClick.AddHandler<&YBandWindow::OnInvertGain>(this);

    YLayout& values = StartValues(panel);
    const auto [frequencies, gains] = GetEqualizerRanges();
    const double usualFrequency = frequencies.At((index + 1.0) / (YEqualizerBase::kBandCount + 1));
    AddValue(values, TranslateText("Frequency"), "freq",
        std::make_unique<YValueFrequencyLog>(
            copies.Add(band.x, usualFrequency), frequencies.from, frequencies.to),
        Kind::Frequency,
        "<name>Frequency</name> defines the central frequency of the band, whose meaning depends on the "
        "filter type.");

    qControl = &AddValue(values, "Q", "Q", std::make_unique<YValueQ>(copies.Add(band.width, kDefaults.width)),
        Kind::Q,
        "<name>Q</name> defines the bandwidth. Moving it to the right makes the band wider, and the shown Q "
        "value smaller.");

    auto gain = std::make_unique<YValueNumber<double>>(copies.Add(band.y, kDefaults.y), gains.from, gains.to);
    gain->SetFormat("{+0.2} dB");
    gainControl = &AddValue(values, TranslateText("Gain"), "Gain", std::move(gain), Kind::Gain,
        "<name>Gain</name> defines how the particular frequencies are amplified or attenuated. This "
        "parameter is used only by peak and shelf filters.");
    YLayout& form = EndValues(values);

    orderSwitcher = &panel.Add<YSwitcher>("Order",
        std::make_unique<YValueList>(copies.Add(band.order, kDefaults.order), kOrders, std::ssize(kOrders)));
    orderSwitcher->SetHelp(TranslateText(
        "<name>Order</name> makes the filter steeper. By default it is 12 dB/oct, thus a 2-pole filter."));
    AddControlWithLabel(form, MakeLabel("Order"), *orderSwitcher);
    Connect(*orderSwitcher, {});
}

void YBandWindow::AddHarmonicsPanel()
{
    YControl& panel = AddPanel("Harmonics", "Harmonics",
        "<name>Harmonics panel</name> contains parameters of harmonics, which are copies of the band at "
        "higher frequencies. This is useful to remove natural noises, since they usually have harmonics.");
    panel.minClientSize.x = kLeastWidth;
    YCaptionButton& linear = panel.AddCaptionButton(std::make_unique<YCaptionButton>(
        "Linear", MakeLabel("Linear"), copies.Add(band.harmonicsLinear, false)));
    linear.help = TranslateText(
        "<name>Linear button</name> spaces the harmonics like those of instruments. When the band frequency "
        "is 100 Hz, they are at 200 Hz, 300 Hz, 400 Hz and 500 Hz, instead of 200 Hz, 400 Hz and 800 Hz. "
        "Their number is more limited, and their Q is only approximated.");
    linear.OnClick.AddHandler<&YBandWindow::OnLinearClick>(this);

    YLayout& values = StartValues(panel);
    AddValue(values, TranslateText("Depth"), "Depth",
        std::make_unique<YValuePercents>(copies.Add(band.harmonicsDepth, kDefaults.harmonicsDepth), -1, 1),
        Kind::Harmonics,
        "<name>Depth</name> defines the gain of the harmonics. With maximum depth, all harmonics have the "
        "same gain as the original band. Lower values make higher harmonics weaker. With negative depth, "
        "every other harmonic has the opposite gain, which is useful for creative effects.");

    auto semitones = std::make_unique<YValueNumber<double>>(
        copies.Add(band.harmonicsSemitones, kDefaults.harmonicsSemitones), 1, BandPoint::kMostSemitones);
    semitones->SetFormat("{0.2}");
    AddValue(values, TranslateText("Semitones"), "Semitones", std::move(semitones), Kind::HarmonicsSemitones,
        "<name>Semitones</name> defines the distance between the harmonics. For example, with 12 semitones "
        "(default) a band at 100 Hz has harmonics at 200 Hz, 400 Hz etc. With linear spacing it merely "
        "changes the ratio between them.");

    AddValue(values, TranslateText("Maximal count"), "maxcount",
        std::make_unique<YValueNumber<int32_t>>(
            copies.Add(band.harmonicsMaxCount, kDefaults.harmonicsMaxCount, 1), 1, BandPoint::kHarmonicCount),
        {}, "<name>Maximal count</name> defines the maximum number of harmonics.");
    AddHarmonicSwitches(EndValues(values));
}

void YBandWindow::AddHarmonicSwitches(YLayout& form)
{
    auto& switches = form.owner.Add<YContainer>("Harmonics");
    AddControlWithLabel(form, MakeLabel("Harmonics"), switches);
    auto& row = switches.AddLayout<YLayoutTop>();
    for (int32_t i = 0; i < BandPoint::kHarmonicCount; ++i) {
        auto& box = row.Add<YCheckBox>(IntegerToString(i), YString(), copies.Add(band.harmonics[i], true));
        box.layoutRatio.x = 0;
        Connect(box, {});
    }
    switches.children[0]->SetHelp(
        TranslateText("<name>Harmonics checkboxes</name> turn single harmonics on and off."));
}

YControl& YBandWindow::AddPanel(const YString& panelName, const YString& title, const char* panelHelp)
{
    AddLayout<YLayoutOccupyBorder>(0, kGap, 0, 0);
    auto& panel = AddLayout<YLayoutTop>().Add<YPanel>(panelName);
    panel.SetCaption(title);
    panel.SetHelp(TranslateText(panelHelp));
    return panel;
}

YLayout& YBandWindow::StartValues(YControl& panel)
{
    return panel.AddLayout<YLayoutGrid>(editor.controlKind == YEditorMode::Sliders ? 2 : 6);
}

YControl& YBandWindow::AddValue(YLayout& values, const YString& label, const YString& controlName,
    YValueHolder value, Parameter parameter, const char* controlHelp)
{
    YControl& control = CreateValueControl(
        values, editor.controlKind, YContentData::CreateWithText(label), controlName, std::move(value));
    control.SetHelp(TranslateText(controlHelp));
    Connect(control, parameter);
    return control;
}

// What follows knobs or buttons has a row of its own.
YLayout& YBandWindow::EndValues(YLayout& values)
{
    return editor.controlKind == YEditorMode::Sliders ? values : values.owner.AddLayout<YLayoutGrid>(2);
}

void YBandWindow::Connect(YControl& control, Parameter parameter)
{
    control.OnChange.AddHandler<&YBandWindow::OnValueChange>(this);
    boundControls.push_back({&control, parameter});
}

// ---- Showing

void YBandWindow::Actualise()
{
    BandPoint shown;
    {
        const YLockGuard guard(editor.equalizer.lock);
        copies.Read();
        shown = band;
    }
    for (const BoundControl& bound : boundControls) {
        bound.control->Actualise();
    }
    UpdateTypeButtons(shown);
    orderSwitcher->SetEnabled(HasOrder(shown.type));
    gainControl->SetEnabled(HasGain(shown.type));
    qControl->SetEnabled(HasQ(shown.type));
    Repaint();
}

void YBandWindow::UpdateTypeButtons(const BandPoint& shown)
{
    const bool hasNewSlopes = std::exchange(labelledOrder, shown.order) != shown.order;
    for (int32_t i = 0; i < std::ssize(typeButtons); ++i) {
        const auto type = static_cast<FilterType>(i);
        YButton& button = *typeButtons[i];
        if (hasNewSlopes) {
            auto label = std::make_unique<YDORUContent>();
            label->text.SetText("<tr><td autosize=1><img number=0><td><b>"
                + GetFilterTypeLabel(type, shown.order + 1, "<p><i>"));
            label->text.AddImage(0, &editor.pictures->types[i]);
            button.SetContent(YContentData::CreateWithDocument(std::move(label)));
        }
        const YControlType look = type == shown.type ? YControlType::NoBackground : YControlType::Button;
        if (button.controlType != look) {
            button.SetControlType(look);
            button.Invalidate();
        }
    }
}

// ---- Edits

void YBandWindow::WriteEdits()
{
    const YLockGuard guard(editor.equalizer.lock);
    copies.Write();
}

void YBandWindow::OnValueChange(YOnNotifyParams& change)
{
    WriteEdits();
    const auto changed = std::ranges::find(boundControls, change.sender, &BoundControl::control);
    editor.OnBandControlChange(index, changed->parameter);
}

void YBandWindow::OnTypeButtonClick(YOnClickParams& click)
{
    {
        const YLockGuard guard(editor.equalizer.lock);
        band.type =
            static_cast<FilterType>(std::ranges::find(typeButtons, click.sender) - typeButtons.begin());
    }
    editor.OnBandControlChange(index, Kind::Type);
}

void YBandWindow::OnInvertGain()
{
    {
        const YLockGuard guard(editor.equalizer.lock);
        band.y = 0 - band.y; // never a negative zero
    }
    editor.OnBandSettingChange();
}

void YBandWindow::OnLinearClick()
{
    WriteEdits();
    editor.OnBandSettingChange();
}
