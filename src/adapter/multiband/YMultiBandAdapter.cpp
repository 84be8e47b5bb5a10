/*
 * Runs one effect for each band behind a single set of host parameters. The constructor gives the
 * descriptors their ranges and defaults, and Initialize then creates host parameters and effects
 * and loads the start settings. Changes of mute and solo go through RecomputeSoloFlags into
 * InitBandGraph, which puts limits, gains and the edited band back into their ranges. When bands
 * are linked, parameter changes, notes and pitch bends that reach one band are handed on to the
 * others.
 */
#include "adapter/multiband/YMultiBandAdapter.h"

#include "core/Globals.h"
#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "io/Configuration.h"
#include "io/module/Module.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/parameters/ParameterTexts.h"

#include <span>

// ---- Creation

YAudioEffectPluginToAudioPluginMultiBandAdapter::YAudioEffectPluginToAudioPluginMultiBandAdapter()
{
    // Comes first, since the descriptors need their ranges before the default limits are set.
    DescribeParameters();
    SetBandCount(GetDefaultBandCount());
    SetDefaultLimits();
    // Starts in the middle: with four bands this is index 2, the third band.
    SelectBand(bandCount / 2);
}

YAudioEffectPluginToAudioPluginMultiBandAdapter::~YAudioEffectPluginToAudioPluginMultiBandAdapter()
{
    // Host parameters point into the effects.
    RunGuarded(
        "YAudioEffectPluginToAudioPluginMultiBandAdapter::~YAudioEffectPluginToAudioPluginMultiBandAdapter",
        [this] { ClearAutomationAdapters(); });
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::DescribeParameters()
{
    constexpr double kMostGain = 24;
    static const YString kGainUnits = "{+0.2} dB";

    const auto describeGain = [](YParameterDescriptor& descriptor, const YString& gainName) {
        descriptor.InitFloat(gainName, {}, {}, -kMostGain, kMostGain, 0, kGainUnits);
    };
    dryWet.InitFloat("Dry/wet", {}, {}, 0, 1, 1, {}, PercentsParameterText);
    describeGain(inputGain, "Input gain");
    describeGain(outputGain, "Output gain");
    for (int32_t i = 0; i < kMaxBands; ++i) {
        // Names count from 1, while the arrays count from 0.
        const YString number = IntegerToString(i + 1);
        describeGain(bands[i].gain, "Band gain " + number);
        bands[i].panorama.InitFloat("Band panorama " + number, {}, {}, -1, 1, 0, {}, PanParameterText);
        // Keeps the index inside limits, which has only kMaxCrossovers entries.
        if (i < kMaxCrossovers) {
            limits[i].InitFloat("Band limit " + number, {}, {}, LogFrequencyMin, LogFrequencyMax,
                LogFrequencyMin, {}, FrequencyLogParameterText);
        }
    }
}

bool YAudioEffectPluginToAudioPluginMultiBandAdapter::Initialize(
    const YString& productName, YPluginEntry effectEntry)
{
    // Becomes true only as the last step, so an exception anywhere before it makes Initialize
    // answer false.
    bool isComplete = false;
    RunGuarded("YAudioEffectPluginToAudioPluginMultiBandAdapter::Initialize", [&] {
        name = productName;

        // Projects know host parameters by their numbers: their order stays for good.
        for (YParameterDescriptor* descriptor : {&dryWet, &inputGain, &outputGain}) {
            CreateCustomFloatParameter(*descriptor);
        }
        for (Band& band : bands) {
            CreateBandParameter(band.gain);
        }
        for (YParameterDescriptor& limit : limits) {
            CreateBandParameter(limit);
        }
        CreateEffects(productName, effectEntry);
        // Needs the effects that were created just above, since the parameters are theirs.
        InitParameters(ParameterList::All);
        CreateModulatorParameters();
        CreateMultiParameterParameters();
        CreateControllerParameters();
        CreatePresetTriggerParameters();
        // The panoramas stand behind all the others. Moving them up to the gains would shift the
        // number of every parameter in between.
        for (Band& band : bands) {
            CreateBandParameter(band.panorama);
        }
        FinishParameters();
        LoadStartSettings();
        isComplete = true;
    });
    return isComplete;
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::CreateBandParameter(YParameterDescriptor& descriptor)
{
    ParameterBaseCustom& parameter = CreateCustomFloatParameter(descriptor);
    parameter.onChange.AddHandler<&YMultiBandAdapter::RefreshBandGraph>(this);
    parameter.onChange.AddHandler<&YMultiBandAdapter::OnGlobalParameterChange>(this);
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::CreateEffects(
    const YString& productName, YPluginEntry effectEntry)
{
    for (int32_t i = 0; i < kMaxBands; ++i) {
        Band& band = bands[i];
        // Effects are created for all possible bands, not just those in use, so a later change of
        // the band count needs no new ones.
        if (YPluginSystem::CreatePlugin(productName, effectEntry, band.host)
            != YPluginSystem::Result::Success) {
            throw TranslatedError(YErrorKind::General, "Error creating plugin.");
        }
        band.effect = &GetEffect(*band.host);
        ConnectEffect(*band.host);

        // Each band has a MIDI channel of its own. The other ones play all bands.
        if (YMIDIProcessorBase* const midi = band.effect->info.midiProcessor) {
            // The lower kMaxBands bits stand for one band each, and those above are set for every
            // band. If kMaxBands were 6, the first band would get 0xFFFFFFC1 and the second
            // 0xFFFFFFC2.
            constexpr uint32_t kAllBands = ~0u << kMaxBands;
            midi->SetChannelMask(1u << i | kAllBands);
            AddChild(*midi);
        }
    }
    // All bands run the same effect, so the first one speaks for them.
    const YPluginInfo& info = bands[0].effect->info;
    SetupChannelNames(info.inputGroupCount);
    gainReductionMeters = info.flags.Has(YPluginInfo::ReportsGainReduction);
    // Taken before any settings are loaded, so these are the values of a fresh effect.
    bands[0].effect->SaveSettings(defaultEffectSettings);
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::InitParameters(ParameterList list)
{
    for (int32_t i = 0; i < kMaxBands; ++i) {
        const YString bandName = TranslateText("Band") + " " + IntegerToString(i + 1);
        CreateParameters(*bands[i].effect, bands[i].panel, bandName, list);
    }
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::LoadStartSettings()
{
    // The editor cannot do without them, so their lack must show before the host has the plug-in.
    for (const char* picture : {"MultiBandMute0", "MultiBandMute1", "MultiBandSolo0", "MultiBandSolo1",
             "MultiBandBypass0", "MultiBandBypass1"}) {
        GetModuleInstance().GetResources().GetResource(picture);
    }
    editorMode = GetEditorMode(*this);
    hostContext.editorMode = &editorMode;

    bool hasDefaultSettings = false;
    // Has a guard of its own: default settings that cannot be read leave the flag false, and the
    // start goes on with the first preset.
    RunGuarded("YAudioPlugin::LoadDefaultSettings", [&] { hasDefaultSettings = LoadDefaultSettings(); });
    ReleaseTriggersAndNotes();
    if (hasDefaultSettings && IsDefaultBandCountNewer()) {
        ResizeTo(GetDefaultBandCount());
    }
    LoadActivePresetList(hasDefaultSettings ? ActivePresetStart::AsSaved : ActivePresetStart::First);
    UpdateMaxBufferSize();
}

// ---- The order of the bands

void YAudioEffectPluginToAudioPluginMultiBandAdapter::RecomputeSoloFlags()
{
    // Bands beyond the count keep their mute flags, which must not count here.
    const auto usedBands = std::span(bands).first(static_cast<size_t>(GetBandCount()));
    const auto heard =
        std::count_if(usedBands.begin(), usedBands.end(), [](const Band& band) { return !band.mute; });
    for (Band& band : usedBands) {
        // With four bands and three of them muted, the fourth has solo. A single band never has
        // it, as there is nothing to set it apart from.
        band.solo = bandCount > 1 && heard == 1 && !band.mute;
    }
    if (const int32_t expanded = expandedBand; expanded >= 0 && (heard != 1 || bands[expanded].mute)) {
        expandedBand = -1; // several bands with the sound of all would add up
    }
    InitBandGraph();
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::InitBandGraph()
{
    constexpr double kLeastDistance = 1e-10;

    const YLockGuard guard(pluginMutex);
    const auto setLimited = [](YParameterDescriptor& descriptor, double value) {
        // Every value goes through the range of its own descriptor.
        descriptor.asFloat.value = descriptor.asFloat.Limit(value);
    };
    double lowest = 0;
    for (int32_t i = 0; i < bandCount - 1; ++i) {
        // Limits must rise from band to band. One that lies below its predecessor is pushed up to
        // just above it: after 3, a limit of 2 becomes 3 + 1e-10, as far as the range allows.
        setLimited(limits[i], std::max<double>(limits[i].asFloat.value, lowest));
        lowest = limits[i].asFloat.value + kLeastDistance;
    }
    for (Band& band : bands) {
        setLimited(band.gain, band.gain.asFloat.value);
        setLimited(band.panorama, band.panorama.asFloat.value);
    }
    UpdateMaxBufferSize();
    RebuildParameters();
    // The edited band may be gone after the count has shrunk: index 3 becomes 1 when two bands are
    // left.
    SelectBand(std::min(GetEditedBand(), bandCount - 1));
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::SelectBand(int32_t band)
{
    editedBand = band;
    RequestViewUpdate(YEffectAdapterView::Bands);
}

// Solo is never stored: a band has it when all others are muted.

void YAudioEffectPluginToAudioPluginMultiBandAdapter::SetSolo(int32_t band, bool on)
{
    for (int32_t i = 0; i < bandCount; ++i) {
        // Turning solo off clears the mute of every band in use, including those muted before solo
        // was turned on.
        bands[i].mute = on && i != band;
    }
    RecomputeSoloFlags();
}

// ---- Host parameters

// The number of the band whose effect has the parameter, from 0; -1 for any other parameter.
static int32_t FindBand(const YString& identifier)
{
    // The length is checked first, so that the character at 5 exists. "Band 2" with more text
    // behind it gives 1, while "Band gain 2" has a letter there and gives -1.
    const bool isOfBand = identifier.GetLength() > 5 && CompareNoCase(identifier, 0, "Band ", 0, 5) == 0
        && identifier[5] >= u'1' && identifier[5] < u'1' + kMaxBands;
    return isOfBand ? identifier[5] - u'1' : -1;
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::OnParameterChange(int32_t index, double value)
{
    YAudioEffectPluginToAudioPluginAdapter::OnParameterChange(index, value);
    if (!IsLinked()) {
        return;
    }
    const YString identifier = GetParameterID(index);
    const int32_t changedBand = FindBand(identifier);
    if (changedBand < 0 || changedBand >= bandCount) {
        return;
    }
    for (int32_t i = 0; i < bandCount; ++i) {
        // Puts another number before the rest of the name, which starts at 6, behind the digit.
        // The changed band itself gets -1 and is skipped.
        const int32_t linked = i == changedBand
            ? -1
            : FindParameterIndex("Band " + IntegerToString(i + 1) + identifier.SubString(6, INT_MAX));
        // The other band may have no host parameter of that name.
        if (linked >= 0) {
            SetParameter(linked, value, YParameterChange::Notify);
            // Calls the base class directly. The method of this class would pass the change on to
            // the linked bands again, without end.
            YAudioEffectPluginToAudioPluginAdapter::OnParameterChange(linked, value);
        }
    }
    // Comes once, after all linked bands have the new value.
    OnParametersChanged();
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::OnParametersChanged()
{
    for (int32_t i = 0; i < bandCount; ++i) {
        bands[i].effect->OnParametersChanged();
    }
}

// Linked bands play each other's notes. The end goes to all of them, since the link may be gone by then.
void YAudioEffectPluginToAudioPluginMultiBandAdapter::ProcessNote(const YMIDINoteEvent& event)
{
    YAudioEffectPluginToAudioPluginAdapter::ProcessNote(event);
    // Only the start of a note depends on the link. Its end goes on to the loop below in any case.
    if (event.on && !IsLinked()) {
        return;
    }
    for (const Band& band : bands) {
        YMIDIProcessorBase* const midi = band.effect->info.midiProcessor;
        // Bands that accept the channel are left to the call of the base class above, so that none
        // gets the note twice.
        if (midi && !midi->Accepts(event.channel)) {
            midi->ProcessNote(event);
        }
    }
}

// Linked bands follow each other's wheels. One that a wheel has bent follows it until it is back, since the
// link may be gone by then.
void YAudioEffectPluginToAudioPluginMultiBandAdapter::ProcessPitchBend(
    int32_t offset, double time, uint8_t channel, double value)
{
    const YLockGuard guard(pluginMutex);
    YAudioEffectPluginToAudioPluginAdapter::ProcessPitchBend(offset, time, channel, value);
    for (Band& band : bands) {
        YMIDIProcessorBase* const midi = band.effect->info.midiProcessor;
        if (!midi || midi->Accepts(channel)) {
            // A wheel on a channel that the band accepts ends its following of any other.
            band.followedWheel = kNoWheel;
        } else if (IsLinked() || band.followedWheel == channel) {
            midi->ProcessPitchBend(offset, time, channel, value);
            // Remembers the channel while the wheel is off its centre, so the band still gets the
            // way back after the link is gone. At the centre there is nothing left to follow.
            band.followedWheel = IsWheelCentred(value) ? kNoWheel : channel;
        }
    }
}

bool YAudioEffectPluginToAudioPluginMultiBandAdapter::IsParameterAvailable(int32_t index) const
{
    static const YString kPrefix = "Band ";

    const YString identifier = GetParameterID(index);
    const int place = identifier.FindNoCase(kPrefix);
    // A name without the prefix is always available. With three bands in use, "Band 4" and what
    // follows it is not, since 4 <= 3 fails.
    return place < 0
        || StringToInteger(identifier.SubString(place + kPrefix.GetLength(), INT_MAX)) <= bandCount;
}
