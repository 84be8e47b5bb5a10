#pragma once

#include "adapter/YEffectAdapterView.h"
#include "core/threads/YEvent.h"
#include "gui/graphs/MeterGroup.h"

#include <list>
#include <memory>
#include <vector>

class YAudioEffectPluginToAudioPluginAdapter;
class YCaptionButton;
class YControl;
class YLiveWindows;
class YPeakMeter;

// A piece of an editor that follows the plug-in or opens windows. It outlives the editor's controls, so these
// may borrow from it; its destructor touches none of them.
class YEditorPart : public YEventTarget {
public:
    virtual void Update(uint32_t) { } // parts of YEffectAdapterView; it asks for no update and tells no host
    virtual void OnShow() { } // each time that the host opens the editor

    // Deletes its windows and menus, as the editor is hidden. None of their handlers is running.
    virtual void CloseWindows() { }
};

// What a window shows of an adapter: the caption with presets, "Bypass" and "!", and the active presets. The
// constructor of a derived class fills `GetFrame()`. All but the meter calls come on the GUI thread.
class YAdapterEditor : public YEventTarget, public YEffectAdapterView {
public:
    YAdapterEditor(YAudioEffectPluginToAudioPluginAdapter& adapter, YControl& window);
    ~YAdapterEditor() override;

    // ---- Building

    YControl& GetWindow() const { return window; }
    YControl& GetFrame() const { return *frame; } // for the plug-in's own controls
    YLiveWindows& GetLiveWindows() const { return *liveWindows; }

    template <typename Kind, typename... Arguments> Kind& AddPart(Arguments&&... arguments)
    {
        return static_cast<Kind&>(
            *parts.emplace_back(std::make_unique<Kind>(std::forward<Arguments>(arguments)...)));
    }

    // The editor feeds all groups with all levels, and keeps the meters that it is told of up to date.
    MeterGroup& AddMeterGroup(int32_t channelLimit) { return meterGroups.emplace_back(channelLimit); }
    YPeakMeter& AddMeter(YPeakMeter& meter) { return *meters.emplace_back(&meter); }

    // ---- Life. It is the adapter's view only while it is shown.

    void Show();
    void Hide();
    void DestroyContents(); // comes before the destructor: hides it and empties the window

    // ---- The view. An override of Update calls this one too.

    void Update(uint32_t changed) override;
    void SetUpMeters(int32_t channelCount, double sampleRate) final;
    void FeedMeter(Meter meter, int32_t channel, double level, int32_t sampleCount) final;
    void FeedBandMeter(int32_t band, int32_t channel, double level, int32_t sampleCount) final;
    void ResetMeters() final;

    void OnSetAGC(); // the click handler of "Auto" and "Set"

    YAudioEffectPluginToAudioPluginAdapter& adapter;

protected:
    virtual void CloseWindows() { } // as that of a part
    virtual void ReleasePanels() { } // takes the adapter's links to controls back, before these are deleted

private:
    void AddBypassAndPanic();
    void OnBypassClick();
    void OnPanicClick();

    YControl& window;
    YControl* frame;
    YLiveWindows* liveWindows = nullptr;
    YCaptionButton* bypassButton = nullptr;
    std::vector<std::unique_ptr<YEditorPart>> parts;
    std::list<MeterGroup> meterGroups; // the audio thread walks it while the editor is shown
    std::vector<YPeakMeter*> meters;
};

// After the variable of a switch in a caption has changed.
void RepaintCaptionButton(const YCaptionButton& button);
