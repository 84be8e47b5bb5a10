/*
 * Keeps one colour in step across several ways of entering it. `color` holds the result, and
 * `levels` holds the seven numbers behind the trackers: the colour's four channels, then hue,
 * saturation and value. Input that yields a finished colour, as from swatches, digits, the
 * clipboard or the RGBA trackers, goes through Choose and SetColor, which derive the HSV levels
 * from it. Input in HSV, from the field or the other trackers, is converted the opposite way and
 * keeps its own numbers where a conversion back would lose them. ShowColor then refreshes the
 * trackers, the digits and the preview in both cases.
 */
#include "gui/dialogs/YColorEditor.h"

#include "core/Clipboard.h"
#include "core/YException.h"
#include "core/text/ColorText.h"
#include "gfx/YDrawer.h"
#include "gui/dialogs/YColorEditorField.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/presets/PresetBar.h"
#include "gui/presets/PresetFormats.h"
#include "gui/widgets/YColorButton.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YTracker.h"
#include "gui/window/XMLAttributes.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YStyle.h"
#include "io/xml/XMLDocuments.h"
#include "values/YValueNumber.h"

namespace {

constexpr char kClipboardFormat[] = "CorvelleColor";
constexpr int32_t kLeastPreview = 32; // in the style's units

constexpr const char* kChannelNames[] = {"Red", "Green", "Blue", "Alpha", "Hue", "Saturation", "Value"};

constexpr int32_t kSwatchesInRow = 8;
constexpr const char* kSwatches[][kSwatchesInRow] = {
    {"808080", "FF0000", "FFFF00", "00FF00", "00FFFF", "0000FF", "FF00FF", "FFFFFF"},
    {"000000", "800000", "808000", "008000", "008080", "000080", "800080", "404040"},
};

} // namespace

YColorEditor::YColorEditor(YControl* parent, const YString& name, const YValueStorage<YColor>& source)
    : YPanel(parent, name)
    , color(source)
{
    // Unless an owner turns this on again, LoadState leaves the colour as it is.
    saveSubControlState = false;
    captionFlags.help = false;
    // The trackers are bound to these numbers below, and GetColor reads them. Until the first
    // SetColor they stand for opaque white.
    levels.fill(255);

    CreateRandomButton(presets, *this);
    CreatePresetBar(presets, *this);
    presets.OnPresetLoaded.PassOnTo(OnChange);
    AddClipboardButtons();
    AddSwatches();
    field = &AddLayout<YLayoutLeft>().Add<YColorEditorField>("field");
    field->OnChange.AddHandler<&YColorEditor::OnFieldChange>(this);
    auto& grid = AddLayout<YLayoutGrid>(2);
    AddChannels(grid);
    hexEdit = &Add<YEdit>("hex");
    hexEdit->OnChange.AddHandler<&YColorEditor::OnHexChange>(this);
    hexEdit->OnEnter.AddHandler<&YColorEditor::OnHexEnter>(this);
    AddControlWithLabel(grid, YContentData::CreateWithText("Hex"), *hexEdit);
}

void YColorEditor::AddClipboardButtons()
{
    const auto add = [this](const char* buttonName, YStdIcon icon) -> YCaptionButton& {
        return AddCaptionButton(
            std::make_unique<YCaptionButton>(buttonName, YContentData::CreateWithStdIcon(icon)));
    };
    add("copy", YStdIcon::ClipboardCopy).OnClick.AddHandler<&YColorEditor::OnCopy>(this);
    add("paste", YStdIcon::ClipboardPaste).OnClick.AddHandler<&YColorEditor::OnPaste>(this);
}

void YColorEditor::AddSwatches()
{
    YLayout& grid = AddLayout<YLayoutGrid>(kSwatchesInRow);
    for (const auto& row : kSwatches) {
        for (const char* digits : row) {
            YButton& swatch = grid.Add<YColorButton>({}, ColorFromHexText(digits));
            swatch.enableSaveState = false;
            swatch.tabStop = false; // else Enter would click it over what was picked in the field since
            swatch.OnClick.AddHandler<&YColorEditor::OnSwatchClick>(this);
        }
    }
}

void YColorEditor::AddChannels(YLayout& grid)
{
    // The two groups of trackers need different handlers, because one gives a colour directly and
    // the other has to be converted into one.
    for (int32_t channel = Red; channel <= Alpha; ++channel) {
        const YString label = kChannelNames[channel];
        grid.Add<YStatic>(label + "label", label);
        AddTracker(grid, channel).OnChange.AddHandler<&YColorEditor::OnRGBAChange>(this);
    }
    for (int32_t channel = Hue; channel <= Value; ++channel) {
        const YString label = kChannelNames[channel];
        YCheckBox& box = channelGroup.Add(grid.Add<YCheckBox>(label + "label", label, channel == Hue));
        box.layoutRatio.x = 0;
        box.OnChange.AddHandler<&YColorEditor::OnChannelSelect>(this);
        // OnChannelSelect turns the index in this list into a channel, so the boxes must be added
        // in this order.
        channelBoxes.Add(&box);
        AddTracker(grid, channel).OnChange.AddHandler<&YColorEditor::OnHSVChange>(this);
    }
}

YControl& YColorEditor::AddTracker(YLayout& grid, int32_t channel)
{
    // The tracker writes straight into `levels`, where its handler then finds the new number. The
    // range of 0 to 255 lets GetLevel narrow it to a byte without loss.
    auto level = std::make_unique<YValueNumber<int32_t>>(&levels[channel], 0, 255);
    level->SetDefault(128);
    YTracker& tracker = grid.Add<YTracker>(kChannelNames[channel], std::move(level));
    tracker.minClientSize.x = 200;
    tracker.useParentHelp = true;
    trackers.Add(&tracker);
    return tracker;
}

// ---- The colour

void YColorEditor::SetColor(const YValueStorage<YColor>& source)
{
    const YWindowLock lock(*this);
    color.Bind(source);
    // The levels shown so far are the starting point, since not every colour determines all three.
    // Going from hue 40 to 808080 sets the saturation to 0 and keeps the 40.
    YHSVColor hsv = GetHSV();
    hsv.Follow(color.Get());
    ShowColor(hsv);
    field->SetPicked(hsv);
}

YColor YColorEditor::GetColor() const
{
    // YColor lists its channels from blue to red, unlike the trackers.
    return {GetLevel(Blue), GetLevel(Green), GetLevel(Red), GetLevel(Alpha)};
}

YHSVColor YColorEditor::GetHSV() const { return {GetLevel(Hue), GetLevel(Saturation), GetLevel(Value)}; }

// In all parts but the field.
void YColorEditor::ShowColor(YHSVColor hsv)
{
    const YColor shown = color.Get();
    // The order is that of the Channel enumeration. After a change in HSV this is also where the
    // RGB trackers get their new numbers.
    levels = {shown.red, shown.green, shown.blue, shown.alpha, hsv.hue, hsv.saturation, hsv.value};
    RefreshControlList(trackers);
    hexEdit->SetText(ColorToHexText(shown));
    RepaintRect(clientRect);
}

// For changes by the user. SetColor stays silent so that code can set a colour without setting off
// handlers.
void YColorEditor::Choose(YColor chosen)
{
    SetColor(chosen);
    PostChange();
}

// The marker stays where the user has put it.
void YColorEditor::OnFieldChange()
{
    YHSVColor hsv = field->GetPicked();
    // The field knows no alpha, so it comes from the tracker.
    color.Set(hsv.ToColor(GetLevel(Alpha)));
    // The trackers show the values of the colour as rounded to bytes, but the field is not given
    // them back.
    hsv.Follow(color.Get());
    ShowColor(hsv);
    PostChange();
}

// The three are not derived from the colour again: rounding would take back a step of the keys.
void YColorEditor::OnHSVChange()
{
    // At value 10, saturations of 100 and 101 both give a lowest component of about 6. Derived
    // from that colour, the saturation would be the same for both, and the tracker could not move
    // on.
    const YHSVColor hsv = GetHSV();
    color.Set(hsv.ToColor(GetLevel(Alpha)));
    ShowColor(hsv);
    field->SetPicked(hsv);
    PostChange();
}

void YColorEditor::OnChannelSelect()
{
    // LoadState calls this as well, to bring the field in line with the restored boxes.
    for (int32_t i = 0; i < channelBoxes.GetCount(); ++i) {
        if (channelBoxes[i] == channelGroup.GetSelected()) {
            field->SetStripChannel(static_cast<YHSVChannel>(i));
        }
    }
}

void YColorEditor::OnSwatchClick(YOnClickParams& click)
{
    // The cast holds because AddSwatches alone connects this handler, and only to colour buttons.
    Choose(static_cast<YColorButton*>(click.sender)->GetShownColor());
}

// Whoever closes the window at once means what stands there. It stays as typed meanwhile.
void YColorEditor::OnHexChange()
{
    // Text and caret are kept before Choose, since ShowColor replaces the digits with their
    // standard form. Text that cannot be read as a colour changes nothing.
    const YString typed = hexEdit->GetText();
    const int32_t caret = hexEdit->GetCaretPosition();
    if (const std::optional<YColor> chosen = ReadEnteredColor(typed)) {
        Choose(*chosen);
        hexEdit->SetText(typed);
        hexEdit->SetCaretPosition(caret);
    }
}

// Brings the digits into standard form. Unreadable text gives way to the last colour that was
// accepted.
void YColorEditor::OnHexEnter() { hexEdit->SetText(ColorToHexText(color.Get())); }

void YColorEditor::OnCopy()
{
    RunGuarded("YColorEditor::OnCopy", [this] {
        YXMLItem document("YColor");
        document.SetText(ColorToHexText(GetColor()));
        CopyXMLToClipboard(RegisterClipboardFormatName(kClipboardFormat), document);
    });
}

void YColorEditor::OnPaste()
{
    RunGuarded("YColorEditor::OnPaste", [this] {
        YXMLItem document;
        ReadXMLFromClipboard(RegisterClipboardFormatName(kClipboardFormat), document);
        // Reached only when reading has not thrown, so a failure there leaves the colour
        // untouched.
        Choose(ColorFromHexText(document.GetText()));
    });
}

// ---- The control

YSize YColorEditor::GetMinimalContentSize()
{
    return {GetStyle().ScaleX(kLeastPreview), GetStyle().ScaleY(kLeastPreview)};
}

void YColorEditor::Paint(YDrawer& drawer)
{
    // Blending lets the ground show through, which makes the alpha visible.
    drawer.FillRectangle(clientRect, GetColor(), YColorOp::Alphablend);
}

void YColorEditor::LoadFromXml(const YXMLItem& item)
{
    YPanel::LoadFromXml(item);
    if (const YString* const digits = item.FindAttribute("color")) {
        SetColor(ColorFromHexText(*digits));
    }
}

bool YColorEditor::StoreState(YXMLItem& item)
{
    YPanel::StoreState(item);
    item.SetAttribute("color", ColorToHexText(GetColor()));
    return true;
}

void YColorEditor::LoadState(YXMLItem& item)
{
    const YWindowLock lock(*this);
    const YString present = ColorToHexText(GetColor()); // before the trackers load their own states
    YPanel::LoadState(item);
    if (saveSubControlState) {
        // The trackers may have loaded levels of their own by now. SetColor makes all parts agree
        // again, on the stored colour or else on the one from before.
        SetColor(ColorFromHexText(item.GetAttribute("color", present)));
        OnChannelSelect();
    }
}

// ---- Presets, which have no names

bool YColorEditor::LoadPreset(YXMLItem& preset, YControlLink*)
{
    // Posts nothing, as the preset manager's own event is passed on to OnChange.
    SetColor(ColorFromHexText(preset.GetAttribute("value")));
    return true;
}

bool YColorEditor::AddPreset(YXMLItem& preset, int32_t, YControlLink*, bool)
{
    return StoreColorValue(*this, preset);
}

YContentRef YColorEditor::GetPresetCaption(const YXMLItem& preset, YControlLink*)
{
    const YColor swatch[] = {ColorFromHexText(preset.GetAttribute("value"))};
    return CreateColorsCaption(swatch, {48, 24}, *this);
}

bool StoreColorValue(const YColorEditor& editor, YXMLItem& preset)
{
    preset.SetAttribute("value", ColorToHexText(editor.GetColor()));
    return true;
}
