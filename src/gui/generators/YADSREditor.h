#pragma once

#include "gui/graphs/YEnvelopeGraph.h"
#include "gui/widgets/YPanel.h"
#include "io/YEditorMode.h"

class YADSR;
class YSelector;

struct YADSREditorLook {
    bool graphBeside = false; // else below the controls
    bool longShapeLabels = false;
};

// Edits the stages of an ADSR, or on a second page its drawn attack and release. It fires OnChange with each
// edit. Who changes the ADSR from outside calls Actualise.
class YADSREditor : public YPanel {
public:
    // The pencil that turns the page stands in the caption of `buttonHost`, or else in the editor's own.
    YADSREditor(YControl* parent, const YString& name, YADSR& adsr, YEditorMode kind,
        YControl* buttonHost = nullptr, YADSREditorLook look = {});
    ~YADSREditor() override;

    void Actualise() override;
    void UpdateWindowRect() override;

private:
    void AddCustomShapeButton();
    void AddNormalPage(YEditorMode kind, YADSREditorLook look);
    void AddCustomPage(YEditorMode kind, YADSREditorLook look);
    void Connect(YControl& valueControl);
    int32_t FindCustomShapeButton() const; // in its host, or -1

    bool FollowADSR(); // whether that turned the page
    YEnvelope CopyCurve() const; // x from 0 to 1

    void OnValueChange();
    void OnCustomShapeChange();

    YADSR& adsr;
    YEnvelopeGraph normalGraph, customGraph;
    YLayout* pages = nullptr;
    YControl* normalPage = nullptr;
    YControl* customPage = nullptr;
    YSelector* partSelector = nullptr;
    YArray<YControl*> valueControls;
    YControlWatch buttonHost;
    YCaptionButton* customShapeButton = nullptr;
};
