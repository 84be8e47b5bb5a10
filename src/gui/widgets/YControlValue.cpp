/*
 * Shows a value, or an interval between two values, as text and turns the user's edits into
 * changes of them. Step, SetNormalized, ResetToDefault and typed texts run through Edit, which
 * holds the window lock, applies the change and, if there was one, calls Actualise and posts
 * OnChange. Actualise puts the ends in order and stores new content, and Paint draws that content,
 * with the bar behind it taken from the value itself. Descriptions and saved states write to the
 * values without Edit, so they end with their own Actualise and post no OnChange.
 */
#include "gui/widgets/YControlValue.h"

#include "core/text/Translation.h"
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/dialogs/YEditTextDialog.h"
#include "gui/layout/YXmlLoader.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YStyle.h"
#include "io/xml/YXMLItem.h"
#include "values/EnteredText.h"
#include "values/UnitValues.h"
#include "values/ValueStates.h"
#include "values/ValueText.h"

#include <cmath>

namespace {

// StoreState and LoadState must use the same name here, or a saved upper end is not found again.
// The "maxvalue" of a description in LoadFromXml is a separate name.
constexpr char kMaxValueElement[] = "MaxValue";

// A missing element gives null and so an empty holder. For "maxvalue" that means a single value
// instead of an interval.
std::unique_ptr<YValue> CreateDescribedValue(const YXMLItem& control, const YString& element)
{
    const YXMLItem* const description = control.FindSubItem(element);
    return description ? YXmlLoader::CreateValue(*description) : nullptr;
}

// Without its last word, or else its last character.
YString Shortened(const YString& text)
{
    // "12.5 kHz" has its last blank at 4 and becomes "12.5". "12.5" has none, so the search ends
    // at 0 and only the last character goes, which leaves "12.".
    int blank = text.GetLength() - 1;
    while (blank > 0 && text[blank] != u' ') {
        --blank;
    }
    return text.SubString(0, blank > 0 ? blank : text.GetLength() - 1);
}

} // namespace

YControlValue::YControlValue(
    YControl* parent, const YString& name, YControlType type, YValueHolder value, YValueHolder maxValue)
    : YControlContent(parent, name)
    , value(std::move(value))
    , maxValue(std::move(maxValue))
{
    controlType = type;
    hotTracking = true;
    layoutRatio.y = 0;
    // In this body `value` is the parameter, which has already been moved from, so the member is
    // read through GetValue.
    if (dynamic_cast<const YValueDegreesFrom01*>(GetValue())) {
        widestText = kDegreesUnit.format(-0.999); // longer than any other unit's
    }
    SetDefaultSize();
    YControlValue::Actualise();
}

// The dialog gives the focus back when it goes, so the control must still be whole.
YControlValue::~YControlValue() { typing.dialog.reset(); }

// A maximum counts only beside a value. Callers can therefore take a maximum that is not null as
// proof that the value exists too.
YValue* YControlValue::GetValue(YValueEnd end) const
{
    return end == YValueEnd::Maximum && value.Get() ? maxValue.Get() : value.Get();
}

double YControlValue::GetNormalized(YValueEnd end) const
{
    const double position = GetValue(end) ? GetValue(end)->GetNormalized() : 0;
    return position > 0 ? std::min(position, 1.0) : 0;
}

bool YControlValue::HasStateMenu() const
{
    const YWindowLock lock(*this, YAccess::Read);
    return GetValue() && !GetValue(YValueEnd::Maximum) && GetValue()->GetStateCount() > 0;
}

// ---- Editing

void YControlValue::Step(int32_t count, YValueEnd end)
{
    // A count of 0 is refused before the value is asked, so nothing is posted.
    Edit(end, [&](YValue& edited) { return count != 0 && edited.Step(count); });
}

void YControlValue::SetNormalized(double position, YValueEnd end)
{
    // NaN is refused first, since std::clamp would let it through.
    Edit(end, [&](YValue& edited) {
        return !std::isnan(position) && edited.SetNormalized(std::clamp(position, 0.0, 1.0));
    });
}

void YControlValue::ResetToDefault()
{
    Edit(YValueEnd::Value, [&](YValue& edited) {
        // The maximum is reset in a statement of its own. Inside the || below, a change of one end
        // could keep the other from being reset. Both share one Edit and so post once.
        const bool maximumChanged = maxValue.Get() && maxValue.Get()->ResetToDefault();
        return edited.ResetToDefault() || maximumChanged;
    });
}

void YControlValue::CycleState(int32_t direction)
{
    const YWindowLock lock(*this);
    if (!HasStateMenu()) {
        return;
    }
    const int64_t count = GetValue()->GetStateCount();
    // The added count keeps the sum from going negative. With 4 states, going on from 3 gives (3 +
    // 1 + 4) % 4 = 0, and going back from 0 gives (0 - 1 + 4) % 4 = 3. HasStateMenu has ruled out
    // a count of 0.
    ChooseState(static_cast<int32_t>((GetPresentState(*GetValue()) + direction % count + count) % count));
}

void YControlValue::OnValueTextEntered(const YString& text, const YString& given)
{
    EnterText(YValueEnd::Value, text, given);
}

void YControlValue::OnMaxValueTextEntered(const YString& text, const YString& given)
{
    EnterText(YValueEnd::Maximum, text, given);
}

void YControlValue::EnterText(YValueEnd end, const YString& text, const YString& given)
{
    // Answers true even if the text leaves the value as it was, so the control is refreshed and
    // OnChange posted whenever there is a value.
    Edit(end, [&](YValue& edited) {
        SetFromEnteredText(edited, text, given);
        return true;
    });
}

void YControlValue::ShowEditDialog(YValueEnd end)
{
    const YValue* const edited = GetValue(end);
    if (!edited) {
        return;
    }
    ReleaseParentCapture(); // after a double click the release would come too late for that
    // This deletes the previous dialog before the next is made. The end and the first text are
    // kept because the answer comes later, in OnEditDialogAccepted.
    typing = {end, edited->GetText(), nullptr};
    typing.dialog = ShowEditTextDialog(
        TranslateText(end == YValueEnd::Maximum ? "Enter new maximum value" : "Enter new value"),
        typing.given, YHandler<YOnStringParams>::To<&YControlValue::OnEditDialogAccepted>(this), this,
        {.filter = &edited->GetCharFilter()}, YTextLines::One);
}

void YControlValue::OnEditDialogAccepted(YOnStringParams& accepted)
{
    // The value may have changed while the dialog was open, so the text from its opening is passed
    // on, not the present one.
    EnterText(typing.end, accepted.text, typing.given);
}

// ---- The look

void YControlValue::Actualise()
{
    const YWindowLock lock(*this);
    if (YValue* const upper = GetValue(YValueEnd::Maximum)) {
        // Both positions are read before either is written, or the swap would lose one: 0.7 and
        // 0.4 become 0.4 and 0.7. The values are set directly, since this class's SetNormalized
        // would come back here through Edit.
        const double from = GetNormalized();
        const double to = GetNormalized(YValueEnd::Maximum);
        if (from > to) {
            GetValue()->SetNormalized(to);
            upper->SetNormalized(from);
        }
    }
    SetContent(MakeContent());
}

YContentRef YControlValue::MakeContent() const
{
    if (!GetValue()) {
        return YContentData::CreateWithText({});
    }
    YContentRef shown;
    if (const YValue* const upper = GetValue(YValueEnd::Maximum)) {
        // An interval has no single value whose content would do, so the control's present content
        // is taken and only its text replaced, as in "10 .. 20".
        shown = GetContent();
        shown.MakeWritable().SetText(GetValue()->GetText() + " .. " + upper->GetText());
    } else {
        shown = GetValue()->GetContent();
    }
    shown.MakeWritable().textFlags = TextHCenter | TextVCenter | TextSingleLine;
    return shown;
}

void YControlValue::UpdateWindowRect()
{
    YControlContent::UpdateWindowRect();
    Actualise();
}

YSize YControlValue::GetMinimalContentSize()
{
    YSize size = YControlContent::GetMinimalContentSize();
    // Reset first, so that no old room remains once `widestText` is emptied.
    textRoom = 0;
    if (!widestText.IsEmpty()) {
        YContentRef widest = YContentData::CreateWithText(widestText);
        // The small font is enough, because DrawValue changes to it when the text does not fit.
        // Only the width is replaced; the height stays that of the base class.
        widest.MakeWritable().font = static_cast<int32_t>(YStdFont::Small);
        YDrawerUsingStyle drawer(*this);
        size.x = textRoom = YContentPainter(*widest, drawer).ComputeSize().x;
    }
    return size;
}

void YControlValue::Paint(YDrawer& drawer)
{
    if (barLevel > 0 && GetValue()) {
        YRect bar = innerRect;
        // With left 4, right 54 and a position of 0.25 the bar is 12.5 wide, rounded to 13, and
        // ends at 17.
        bar.right = bar.left + static_cast<int32_t>(RoundHalfUp((bar.right - bar.left) * GetNormalized()));
        drawer.FillRectangle(bar.ClippedTo(innerRect),
            ScaleAlpha(drawer.GetColor(YStdColor::Highlight), barLevel), YColorOp::Alphablend);
    }
    // Drawn after the bar, so that the text lies on top. A pressed control moves its text but not
    // its bar.
    DrawValue(drawer, innerRect.MovedBy(GetStyle().GetPressedOffset(*this)));
}

// A text that is too long gets the small font. If that is not enough it ends in an ellipsis.
void YControlValue::DrawValue(YDrawer& drawer, const YRect& area, uint8_t textFlags) const
{
    YContentRef shown = GetContent();
    if (textFlags != 0) {
        shown.MakeWritable().textFlags = textFlags;
    }
    const auto isTooLong = [&] {
        const YContentPainter painter(*shown, drawer);
        return painter.ComputeSize().x - painter.GetBorder().x
            > area.GetWidth(); // half of each border may go
    };
    // This test counts the borders in full, the one above does not. With a width of 100, a border
    // of 5 and a size of 104 the font becomes small, but a size of 104 in the small font is not
    // shortened, as 99 fits.
    if (YContentPainter(*shown, drawer).ComputeSize().x > area.GetWidth()) {
        shown.MakeWritable().font = static_cast<int32_t>(YStdFont::Small);
        // `kept` never holds the ellipsis. Otherwise Shortened would only take off the one just
        // added and the loop would not end. It stops at one character, even if that is still too
        // wide.
        for (YString kept = shown->GetText(); kept.GetLength() > 1 && isTooLong();) {
            kept = Shortened(kept);
            shown.MakeWritable().SetText(kept + YString(u'\u2026'));
        }
    }
    YContentPainter(*shown, drawer).Draw(area);
}

// ---- Description and state

void YControlValue::LoadFromXml(const YXMLItem& item)
{
    const YWindowLock lock(*this);
    YControlContent::LoadFromXml(item);
    // Assigning deletes a value that was owned and merely lets go of a borrowed one, so pointers
    // from an earlier GetValue may be dead. Without the element the control has no value
    // afterwards.
    value = CreateDescribedValue(item, "value");
    maxValue = CreateDescribedValue(item, "maxvalue");
    Actualise();
}

bool YControlValue::StoreState(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    const bool hasStored = YControlContent::StoreState(item);
    if (!GetValue()) {
        return hasStored;
    }
    // The value writes into the item itself and the maximum into a sub-item, so that they do not
    // overwrite each other.
    GetValue()->Store(item);
    if (const YValue* const upper = GetValue(YValueEnd::Maximum)) {
        upper->Store(item.GetOrAddSubItem(kMaxValueElement));
    }
    return true;
}

void YControlValue::LoadState(YXMLItem& item)
{
    const YWindowLock lock(*this);
    YControlContent::LoadState(item);
    if (GetValue()) {
        GetValue()->Load(item);
    }
    if (YValue* const upper = GetValue(YValueEnd::Maximum)) {
        // If the state has no such element, an empty one is added to it and loaded.
        upper->Load(item.GetOrAddSubItem(kMaxValueElement));
    }
    // Comes before the event, so that listeners find the ends in order.
    Actualise();
    OnStateLoaded.Fire({this});
}
