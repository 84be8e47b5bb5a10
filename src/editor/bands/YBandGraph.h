#pragma once

#include "gui/graphs/YGraphEditor.h"

class YAudioEffectPluginToAudioPluginMultiBandAdapter;

// The bands side by side over the frequencies: their limits, their gains or panoramas, the buttons to mute,
// solo and bypass them, and their menu.
class YBandGraph : public YGraphEditor {
public:
    YBandGraph(
        YControl* parent, const YString& name, YAudioEffectPluginToAudioPluginMultiBandAdapter& adapter);
    ~YBandGraph() override;

    // Takes over how many bands there are, what can be dragged in them, and which one is edited. The values
    // themselves are live, and need only a repaint.
    void ShowBands();
    int32_t GetShownBandCount() const;
    int32_t GetSelectedBand() const; // -1: none

    void CloseMenu() { menu.reset(); }

private:
    class Layer;

    bool Exists(int32_t band) const; // a state may have taken it away since the click
    void OnBandLimitMoved();
    void OnBandValueChanged(YOnItemParams<int>& change);
    void OnBandValueReset(YOnItemParams<int>& click);
    void OnBandSelected();
    void OnBandButtonClick(YOnItemParams<YPoint>& click);
    void OnBandGraphContextMenu(YOnItemParams<YPoint>& click);

    YAudioEffectPluginToAudioPluginMultiBandAdapter& adapter;
    const std::unique_ptr<Layer> layer;
    YAxisRendererFrequencyLog frequencyLabels;
    YAxisRendererVolumedBValues gainLabels;
    YAxisRendererList panoramaLabels;
    std::unique_ptr<YControl> menu; // stays, hidden, until the next one comes
};
