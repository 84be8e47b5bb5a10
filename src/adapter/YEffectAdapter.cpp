/*
 * Sets up and takes down what surrounds an effect, and carries parameter changes between the host,
 * the effect and those who learn. The constructor prepares modulators and multiparameters before
 * any effect exists. `ConnectEffect` then leaves a pointer to the adapter with the effect's host,
 * by which the callbacks find their way back. Changes from the host pass through
 * `SetParameterIfChanged`, which may answer an outdated value with the present one, and what has
 * really changed goes on to modulators and multiparameters.
 */
#include "adapter/YEffectAdapter.h"

#include "core/YException.h"
#include "core/text/NumberText.h"
#include "io/Configuration.h"
#include "io/xml/YStoreContext.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/YHostMessenger.h"
#include "plugin/YWindowSystemLink.h"

static void InitTrigger(YParameterDescriptor& descriptor, const char* name)
{
    descriptor.InitFloat(name, {}, {}, 0, 1, 0);
    // Drawing random settings should not step through presets.
    descriptor.flags.Set(YParameterDescriptor::Randomizable, false);
}

YAudioEffectPluginToAudioPluginAdapter::YAudioEffectPluginToAudioPluginAdapter()
{
    constexpr int32_t kStateVersion = 0x70a00;

    usesHostTime = false; // until there are parameters
    hostContext.stateVersion = kStateVersion;
    for (int32_t i = 0; i < kModulatorCount; ++i) {
        modulators[i].owner = this;
        modulators[i].index = i;
        AddChild(modulators[i]);
    }
    for (int32_t i = 0; i < kMultiParameterCount; ++i) {
        multiParameters[i].owner = this;
        multiParameters[i].index = i;
    }
    // Stored now, while nobody has touched them: these records are the model of an unused
    // modulator and multiparameter, and later they would catch the user's settings.
    modulators[0].Store({YStoreMode::Store, newModulator}, YModulatorSettings::All);
    multiParameters[0].Store({YStoreMode::Store, newMultiParameter});
    InitTrigger(presetTriggerPrevious, "Preset trigger - previous");
    InitTrigger(presetTriggerNext, "Preset trigger - next");

    presetStepEvent.AddHandler<&YEffectAdapter::OnPresetStep>(this);
    initProcessingEvent.AddHandler<&YEffectAdapter::InitProcessingGUI>(this);
    viewUpdateEvent.AddHandler<&YEffectAdapter::UpdateView>(this);
}

YAudioEffectPluginToAudioPluginAdapter::~YAudioEffectPluginToAudioPluginAdapter()
{
    // An exception that left the destructor would end the process.
    RunGuarded("YAudioEffectPluginToAudioPluginAdapter::~YAudioEffectPluginToAudioPluginAdapter", [this] {
        ClearAutomationAdapters(); // they point into effects and modulators
        // This pointer leads into what `effectHandle` owns, so it is cleared first.
        effect = nullptr;
        effectHandle.reset();
    });
}

// ---- Effects

YAudioEffectPlugin& YAudioEffectPluginToAudioPluginAdapter::GetEffect(YPluginHost& host)
{
    // The number that comes back is the address of a `YPlugin`, so it has to become that type
    // before the cast to the derived one. Nothing checks that the plug-in is an audio effect.
    return *static_cast<YAudioEffectPlugin*>(
        reinterpret_cast<YPlugin*>(host.SendOpcode(YPluginOpcode::GetPlugin)));
}

void YAudioEffectPluginToAudioPluginAdapter::SetupChannelNames(int32_t inputGroups)
{
    YChannelLayout newLayout;
    newLayout.groupSize = GetSurroundSetting() ? 8 : 2;

    const auto add = [&](YStringList& names, const YString& groupName, const YString& groupNumber) {
        for (int32_t channel = 0; channel < newLayout.groupSize; ++channel) {
            if (newLayout.groupSize == 2) {
                names.Add(groupName + (channel == 0 ? " L" : " R") + groupNumber);
            } else {
                names.Add(groupName + groupNumber + " " + IntegerToString(channel));
            }
        }
    };
    add(newLayout.inputNames, "In", {});
    add(newLayout.outputNames, "Out", {});
    // `inputGroups` includes the main input. With 2 there is one side-chain, "Sidechain L" and
    // "Sidechain R"; with 3 they are numbered, as in "Sidechain L 1" and "Sidechain R 2". Groups
    // of eight put the channel last: "Sidechain 1 0".
    for (int32_t group = 1; group < inputGroups; ++group) {
        add(newLayout.inputNames, "Sidechain", inputGroups > 2 ? " " + IntegerToString(group) : YString());
    }
    SetLayout(newLayout);
}

void YAudioEffectPluginToAudioPluginAdapter::ConnectEffect(YPluginHost& host)
{
    static constexpr int32_t kAdapterTag = 0;

    // The effect calls from any thread, and each entry catches everything.
    const auto connect = [&]<auto operation>(uint64_t opcode)
    {
        // The operation is a template argument, so the callback captures nothing and gets its
        // adapter from the sender.
        host.SetCallback(opcode, [](YPluginHost& sender, int32_t, YPluginCallArgs&) {
            YEffectAdapter& adapter = *sender.attachments.Find(kAdapterTag)->GetObject<YEffectAdapter>();
            RunGuarded(
                "YAudioEffectPluginToAudioPluginAdapter::ConnectEffect", [&] { (adapter.*operation)(); });
        });
    };
    // Comes before the callbacks are set, since they use the attachment without a check.
    host.attachments.Attach(kAdapterTag, AttachmentSlot(this));
    connect.operator()<&YEffectAdapter::RemoveExtraParameters>(YHostOpcode::RemoveExtraParameters);
    connect.operator()<&YEffectAdapter::RebuildParameters>(YHostOpcode::ParametersReplaced);
    connect.operator()<&YEffectAdapter::UpdateMaxBufferSize>(YHostOpcode::MaxBlockSizeChanged);
}

// ---- Changes of host parameters

// What hosts set. One that gives back an old value is told the present one, or it would save the old one
// again.
void YAudioEffectPluginToAudioPluginAdapter::SetParameterIfChanged(
    int32_t index, double value, YParameterChange change)
{
    // Asked before locking, so that the lock is taken just when such values are expected.
    if (playedParameters.AreExpected()) {
        const YLockGuard guard(pluginMutex);
        YHostMessenger* const host = GetHostAdapter();
        // The host is tested first, so that without one nothing is taken back and the value is set
        // as usual.
        if (host && playedParameters.TakeBack(index)) {
            host->SendLater(index, GetParameter(index));
            return;
        }
    }
    // Learners get what the parameter holds afterwards and not what was asked for, and hear
    // nothing when the two readings are equal.
    const double before = GetParameter(index);
    YAudioPlugin::SetParameterIfChanged(index, value, change);
    if (const double present = GetParameter(index); present != before) {
        ReportToLearners(index, present);
    }
}

void YAudioEffectPluginToAudioPluginAdapter::OnParameterChange(int32_t index, double value)
{
    YAudioPlugin::OnParameterChange(index, value);
    if (IsGUIThread()) { // by hand; modulators and controllers come with the sound
        MeasureGainAnew();
    }
    ReportToLearners(index, value);
}

// Linked bands hear the note itself, and who learns would move the keys while nobody plays.
void YAudioEffectPluginToAudioPluginAdapter::OnParameterPlayed(int32_t index, double value)
{
    YAudioPlugin::OnParameterChange(index, value);
}

void YAudioEffectPluginToAudioPluginAdapter::ReportToLearners(int32_t index, double value)
{
    for (YLFO& modulator : modulators) {
        modulator.OnLearnParameterChange(index, value);
    }
    for (YMultiParameter& multiParameter : multiParameters) {
        multiParameter.OnLearnParameterChange(index, value);
    }
}

void YAudioEffectPluginToAudioPluginAdapter::OnParametersChanged()
{
    // Null in products with several effects, which have to pass this on themselves.
    if (effect) {
        effect->OnParametersChanged();
    }
}
