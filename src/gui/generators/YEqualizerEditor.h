#pragma once

#include "gui/generators/EqualizerGraphs.h"
#include "gui/generators/YEqualizerBandGraph.h"
#include "gui/graphs/YGraphEditor.h"
#include "io/YEditorMode.h"

class YBandWindow;

// The graph of an equalizer, which it borrows. It opens the window of a band, and after each change keeps
// filters, automation and all controls in step. Who changes the equalizer from outside calls Actualise.
class YEqualizerEditor : public YGraphEditor {
public:
    // What its owner may show of a band beside the graph.
    struct BandControls {
        std::vector<YControlWatch> switched; // enabled while the band is on
        YControlWatch value; // is only refreshed
        YControlWatch q; // these two are enabled where the filter type has such a setting
        std::vector<YControlWatch> gain;
        YControlWatch type; // a YControlContent, which gets the type's picture
    };

    YEqualizerEditor(YControl* parent, YEqualizerProcessor& equalizer);
    ~YEqualizerEditor() override;

    void OpenBandWindow(int32_t band); // in place of the last one

    // Due after a control has written into a band. The first reports the parameter, or without one all of
    // the band, to the automation; the second reports nothing.
    void OnBandControlChange(int32_t band, std::optional<YEqualizerBase::BandParameterKind> parameter = {});
    void OnBandSettingChange();

    void Actualise() override;

    YEqualizerProcessor& equalizer;
    const std::shared_ptr<YEqualizerPictures> pictures;
    YEqualizerBandGraph bandGraph;
    YEqualizerResponseGraph responseGraph;
    BandControls bandControls[YEqualizerBase::kBandCount];

    // Of the band windows.
    YEditorMode controlKind = YEditorMode::Sliders;
    bool offersBandFiles = false;

private:
    void EndDrags();
    void OnBandPointChange(YOnItemParams<int32_t>& change) { OnBandControlChange(change.item); }
    void OnBandPointRightClick(YOnItemParams<int32_t>& click) { OpenBandWindow(click.item); }
    void Update();
    void UpdateBandControls(int32_t band);

    YAxisRendererFrequencyLog frequencyAxis;
    YAxisRendererVolumedBValues gainAxis;
    YAutoListenGraph listenGraph;
    YAreasGraph areasGraph;
    std::unique_ptr<YBandWindow> bandWindow;

    YEvent<YOnNotifyParams> updateDue; // one update serves all changes that wait in the queue
    bool isUpdateDue = false;
};
