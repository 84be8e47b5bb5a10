/*
 * Lays the equalizer's graph layers over each other and carries edits on to the filters and
 * controls. A change, from a layer or a band's control, leads to OnBandSettingChange, which queues
 * a single Update however many changes come in before it runs. Update recalculates the filters,
 * then Actualise brings controls, band window and graph up to date from the equalizer.
 */
#include "gui/generators/YEqualizerEditor.h"

#include "core/Globals.h"
#include "core/text/Translation.h"
#include "dsp/equalizer/YEqualizerProcessor.h"
#include "gui/generators/YBandWindow.h"
#include "gui/generators/YEqualizerPictures.h"
#include "gui/window/EnabledControls.h"
#include "gui/window/YControlContent.h"

namespace {

constexpr int32_t kGainLabelStep = 6;

void ActualiseIfThere(const YControlWatch& control)
{
    if (control) {
        control->Actualise();
    }
}

} // namespace

YEqualizerEditor::YEqualizerEditor(YControl* parent, YEqualizerProcessor& equalizer)
    : YGraphEditor(parent, "EqEditor")
    , equalizer(equalizer)
    , pictures(YEqualizerPictures::Get())
    , bandGraph(equalizer, pictures)
    , responseGraph(equalizer)
    , frequencyAxis(LogFrequencyMin, LogFrequencyMax)
    , listenGraph(equalizer)
    , areasGraph(equalizer.areas)
{
    pictures->FollowZoom(GetStyle());
    // The order in which they are offered a press: a band's point goes before listening.
    bandGraph.onTop = responseGraph.onTop = areasGraph.onTop = true;
    AddGraph(bandGraph, Ranges::Take);
    AddGraph(listenGraph);
    AddGraph(responseGraph);
    AddGraph(areasGraph);

    // Reads the range that the editor took over from the band graph, so it has to follow the
    // AddGraph call with Ranges::Take.
    gainAxis.SetRange(yAxis.range.from, yAxis.range.to, kGainLabelStep, true);
    xAxis.renderer = &frequencyAxis;
    yAxis.renderer = &gainAxis;
    SetXValueFormatter(FrequencyLogAxisText);
    SetYValueFormatter(DecibelAxisText);
    SetHelp(TranslateText("<name>Equalizer shape graph</name> defines the frequency response. Drag the "
                          "points to edit the bands. Double-click on a point to enable or disable its band. "
                          "Click on it with the right mouse button to edit additional settings."));

    bandGraph.OnPointChange.AddHandler<&YEqualizerEditor::OnBandPointChange>(this);
    bandGraph.OnPointRightClick.AddHandler<&YEqualizerEditor::OnBandPointRightClick>(this);
    listenGraph.OnChange.AddHandler<&YEqualizerEditor::OnBandSettingChange>(this);
    updateDue.AddHandler<&YEqualizerEditor::Update>(this);
}

// What still waits in the queue goes with the editor, and the filters must not stay behind.
YEqualizerEditor::~YEqualizerEditor()
{
    bandWindow.reset();
    // Ending a drag still changes the equalizer, so the filters are updated after it, and
    // directly, as a queued Update would not run any more.
    EndDrags();
    equalizer.UpdateFilters();
}

void YEqualizerEditor::OpenBandWindow(int32_t band)
{
    if (bandWindow) {
        bandWindow->Close(); // gives the focus back, without which the editor's own window may close
    }
    // The assignment deletes the former window only after the new one has been built.
    bandWindow = std::make_unique<YBandWindow>(*this, band);
    bandWindow->Show(this);
}

void YEqualizerEditor::EndDrags()
{
    bandGraph.EndDrag();
    listenGraph.EndListening();
}

// ---- From an edit to the sound

void YEqualizerEditor::OnBandControlChange(
    int32_t band, std::optional<YEqualizerBase::BandParameterKind> parameter)
{
    using enum YEqualizerBase::BandParameterKind;
    {
        const YLockGuard guard(equalizer.lock);
        // The two kinds are the first and last of a span. A given parameter is both ends; without
        // one, everything from Enable to HarmonicsSemitones is reported.
        equalizer.automationAdapter.ReportChangedParameters(
            band, parameter.value_or(Enable), parameter.value_or(HarmonicsSemitones));
    }
    OnBandSettingChange();
}

void YEqualizerEditor::OnBandSettingChange()
{
    // Of ten changes before the next Update, only the first finds the flag unset and posts.
    if (!std::exchange(isUpdateDue, true)) {
        updateDue.Post({this});
    }
}

void YEqualizerEditor::Update()
{
    // Cleared first, so that a change made during the update queues another one.
    isUpdateDue = false;
    equalizer.UpdateFilters();
    Actualise();
}

// ---- From the equalizer to the controls

void YEqualizerEditor::Actualise()
{
    if (!IsEnabled()) { // the release will not come here
        EndDrags();
    }
    for (int32_t i = 0; i < YEqualizerBase::kBandCount; ++i) {
        UpdateBandControls(i);
    }
    if (bandWindow && bandWindow->IsWindowVisible()) {
        bandWindow->Actualise();
    }
    Repaint();
}

void YEqualizerEditor::UpdateBandControls(int32_t index)
{
    // One copy for all controls, so that they show the same state even if the band changes
    // meanwhile.
    const YEqualizerBase::BandPoint band = CopyBand(equalizer, index);
    const BandControls& controls = bandControls[index];
    std::ranges::for_each(controls.switched, ActualiseIfThere);
    ActualiseIfThere(controls.value);

    // The cast also gives null for a null pointer, so a control that is gone is passed over too.
    if (auto* const typeControl = dynamic_cast<YControlContent*>(controls.type.Get())) {
        YContentRef picture =
            YContentData::CreateWithBitmap(&pictures->types[static_cast<size_t>(band.type)]);
        // The content only points at a bitmap inside the pictures; the attachment shares their
        // ownership, so that they last as long as the content.
        picture.MakeWritable().attachment = pictures;
        typeControl->SetContent(picture);
    }
    SetEnabledForControls(controls.switched, band.enabled);
    if (band.enabled) {
        // Narrows what the line for all switched controls has just enabled, so it must come after
        // it. With LowPass6, for instance, the Q control is disabled although the band is on.
        SetEnabledForControls(controls.gain, HasGain(band.type));
        SetEnabledForControls({controls.q}, HasQ(band.type));
        ActualiseIfThere(controls.q);
    }
}
