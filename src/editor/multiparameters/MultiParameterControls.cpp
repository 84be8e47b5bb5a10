/*
 * Builds the value that a multiparameter's knob shows and edits, and wires knobs and switch
 * buttons to the handlers of YMultiParameter. A knob has to be created with the value from
 * CreateKnobValue, since RefreshKnob casts the knob's value to that type without a check. A
 * refresh binds the value anew before it updates the knob, so that a changed value mode, first
 * target or default takes effect.
 */
#include "editor/multiparameters/MultiParameterControls.h"

#include "adapter/YEffectAdapter.h"
#include "core/text/Translation.h"
#include "editor/targets/YTargetValues.h"
#include "gui/widgets/YButton.h"

namespace {

constexpr char kValueHelp[] =
    "<name>Multiparameter value</name> moves all parameters that the multiparameter controls.";
constexpr char kSwitchHelp[] = "<name>Multiparameter switch</name> moves all parameters that the "
                               "multiparameter controls from one end of their ranges to the other.";

// The multiparameter makes and reads its texts. The first target's parameter only tells what may be typed.
class YKnobValue : public YParameterPosition {
public:
    explicit YKnobValue(YMultiParameter& multiParameter)
        : YParameterPosition(*multiParameter.owner)
        , multiParameter(multiParameter)
    {
        attachment = AttachmentSlot(&multiParameter);
        SetTextConverter(YMultiParameter::MultiParameterValueText);
        Follow();
    }

    void Follow()
    {
        const bool isInPercent = multiParameter.valueMode == YMultiParameterValueMode::Percents;
        // In percent mode no parameter is passed. Otherwise the first target is asked for at each
        // call, since the list of targets can change between two refreshes.
        Bind(multiParameter.value.asFloat.value.GetVariable(),
            isInPercent ? kNoParameter : int32_t{multiParameter.GetFirstTarget().parameterIndex});
        SetDefault(multiParameter.defaultValue);
    }

private:
    YMultiParameter& multiParameter;
};

} // namespace

YValueHolder CreateKnobValue(YMultiParameter& multiParameter)
{
    return std::make_unique<YKnobValue>(multiParameter);
}

void ConnectKnob(YControlValue& knob, YMultiParameter& multiParameter, const YString& help)
{
    knob.SetHelp(help.IsEmpty() ? TranslateText(kValueHelp) : help);
    knob.OnChange.AddHandler<&YMultiParameter::OnKnobTurned>(&multiParameter);
}

void ConnectSwitch(YButton& button, YMultiParameter& multiParameter, const YString& help)
{
    button.SetHelp(help.IsEmpty() ? TranslateText(kSwitchHelp) : help);
    button.switchable = true;
    button.OnClick.AddHandler<&YMultiParameter::OnSwitchClicked>(&multiParameter);
    // A new button knows nothing of the multiparameter, so it gets the present state at once.
    RefreshSwitch(button, multiParameter);
}

void RefreshKnob(YControlValue& knob)
{
    static_cast<YKnobValue*>(knob.GetValue())->Follow();
    knob.Actualise();
}

void RefreshSwitch(YButton& button, const YMultiParameter& multiParameter)
{
    button.SetSwitched(multiParameter.IsSwitchedOn());
}
