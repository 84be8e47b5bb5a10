/*
 * Collects what has to be redrawn and hands it to the view in one go. Any method may add bits to
 * viewParts through RequestViewUpdate, which posts a single event; UpdateView then takes all the
 * bits and passes them on. Targets that editors may still point to wait in replacedTargets until
 * the view has been updated. Editor windows are exchanged in SetWindow, under windowsLock.
 */
#include "adapter/YEffectAdapter.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/YWindowSystemLink.h"

// What the adapter tells the view, and what is left of that without one.

void YAudioEffectPluginToAudioPluginAdapter::SetView(YEffectAdapterView* newView)
{
    {
        const YLockGuard guard(pluginMutex);
        view = newView;
    }
    const YLockGuard guard(replacedTargetsLock);
    replacedTargets.Clear(); // no editor is open
}

void YAudioEffectPluginToAudioPluginAdapter::RequestViewUpdate(uint32_t parts)
{
    // fetch_or returns the bits from before, so only the first request since the last update posts
    // an event. If captions and then meter texts are requested, one event is posted and UpdateView
    // finds both bits.
    if (view && viewParts.fetch_or(parts) == 0) {
        PostToGUI(viewUpdateEvent, {});
    }
}

void YAudioEffectPluginToAudioPluginAdapter::UpdateView()
{
    // Declared outside the lock's block, so the old targets live until the end of this method. By
    // then the view has been told to update its editors, and replacedTargetsLock is free while
    // they are destroyed.
    YList<YParameterToEdit> outdated;
    {
        const YLockGuard guard(replacedTargetsLock);
        replacedTargets.MoveAllTo(outdated);
    }
    // Emptied before the view is updated, so a request that arrives meanwhile finds 0 and posts a
    // new event instead of getting lost.
    uint32_t parts = viewParts.exchange(0);
    if (!outdated.IsEmpty()) { // whoever replaced them may not have asked yet
        parts |= YEffectAdapterView::ModulatorEditors | YEffectAdapterView::MultiParameterEditors;
    }
    // Read once, so that the check and the call use the same pointer even if SetView changes it in
    // between.
    if (YEffectAdapterView* const shown = view) {
        shown->Update(parts);
    }
}

void YAudioEffectPluginToAudioPluginAdapter::TargetsReplaced(std::unique_ptr<YParameterToEdit> target)
{
    // With no view there is no editor to wait for, and the target is destroyed with the argument.
    if (!view) {
        return;
    }
    {
        const YLockGuard guard(replacedTargetsLock);
        replacedTargets.Add(std::move(target));
    }
    RequestViewUpdate(YEffectAdapterView::ModulatorEditors | YEffectAdapterView::MultiParameterEditors);
}

void YAudioEffectPluginToAudioPluginAdapter::RefreshModulatorRate()
{
    RequestViewUpdate(YEffectAdapterView::ModulatorEditors | YEffectAdapterView::ModulatorRates);
}

void YAudioEffectPluginToAudioPluginAdapter::RefreshModulatorFollower()
{
    RefreshModulatorEditors();
    const YLockGuard guard(pluginMutex);
    for (YLFO& modulator : modulators) {
        modulator.InitProcessing(hostTime.sampleRate);
    }
}

void YAudioEffectPluginToAudioPluginAdapter::OnModulatorEnabledChange()
{
    for (YLFO& modulator : modulators) {
        modulator.enableBox = modulator.enabled.asSwitch.value;
    }
    RequestViewUpdate(YEffectAdapterView::ModulatorCaptions);
}

void YAudioEffectPluginToAudioPluginAdapter::SetEditorVisible(bool visible)
{
    hostContext.editorVisible = visible;
    if (visible) {
        return;
    }
    for (std::unique_ptr<YObject>& window : modulatorEditors) {
        SetWindow(window, nullptr);
    }
    CloseMultiParameterEditors();
    SetWindow(controllerWindow, nullptr);
}

void YAudioEffectPluginToAudioPluginAdapter::SetWindow(
    std::unique_ptr<YObject>& place, std::unique_ptr<YObject> window)
{
    const YLockGuard guard(windowsLock);
    place.swap(window); // the old one goes with the argument, after the lock
}

void YAudioEffectPluginToAudioPluginAdapter::CloseMultiParameterEditors()
{
    for (std::unique_ptr<YObject>& window : multiParameterEditors) {
        SetWindow(window, nullptr);
    }
}

void YAudioEffectPluginToAudioPluginAdapter::ProcessUpdate()
{
    // The effect is asked only while there is a view; the request below makes that check itself.
    if (view && effect) {
        effect->ProcessUpdate(0, 0, 0);
    }
    RequestViewUpdate(YEffectAdapterView::MeterTexts);
}
