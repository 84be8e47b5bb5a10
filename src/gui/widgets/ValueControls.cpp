/*
 * Adds value controls to a form in the style that the user prefers. A knob carries its label as a
 * caption and is added to the form directly, while a button or tracker goes to the form's owner
 * and is then placed beside a separate label.
 */
#include "gui/widgets/ValueControls.h"

#include "core/text/Translation.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/widgets/YKnob.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YTracker.h"
#include "gui/widgets/YValueButton.h"

YContentRef MakeLabel(const YString& text) { return YContentData::CreateWithText(TranslateText(text)); }

YControlValue& CreateValueControl(
    YLayout& form, YEditorMode kind, YContentRef label, const YString& name, YValueHolder value)
{
    if (kind != YEditorMode::Knobs) {
        return CreateTrackerWithLabel(form, kind, std::move(label), name, std::move(value));
    }
    YKnob& knob = form.Add<YKnob>(name, std::move(value));
    knob.SetCaption(std::move(label));
    if (auto* const grid = dynamic_cast<YLayoutGrid*>(&form)) {
        // The caption leaves no label to fill a cell, so the knob spans both columns and the rows
        // below stay aligned.
        grid->SetHorizontalSpan(knob, 2);
    }
    return knob;
}

YControlValue& CreateTrackerWithLabel(
    YLayout& form, YEditorMode kind, YContentRef label, const YString& name, YValueHolder value)
{
    // Knobs lands on the tracker too, as only Buttons is singled out.
    YControlValue& control = kind == YEditorMode::Buttons
        ? static_cast<YControlValue&>(form.owner.Add<YValueButton>(name, std::move(value)))
        : form.owner.Add<YTracker>(name, std::move(value));
    AddControlWithLabel(form, std::move(label), control);
    return control;
}

void ShareValueWidth(const std::vector<YControlValue*>& controls)
{
    YString widest;
    for (const YControlValue* const control : controls) {
        // Length stands in for drawn width; of equally long texts the first wins.
        if (control->widestText.GetLength() > widest.GetLength()) {
            widest = control->widestText;
        }
    }
    for (YControlValue* const control : controls) {
        control->widestText = widest;
    }
}
