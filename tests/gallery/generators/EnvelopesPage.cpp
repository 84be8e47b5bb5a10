/*
 * Shows envelope editors: a window with a sampler envelope above two ADSR editors, and a separate
 * editor window that is pictured plain, with its menu, and after a drag in step mode. MakeSampler
 * supplies the envelope for both windows, and each window edits data that lives outside its
 * controls.
 */
#include "dsp/envelopes/YADSR.h"
#include "gui/generators/YADSREditor.h"
#include "gui/generators/YEnvelopeEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

// One line of each kind.
YEnvelope MakeSampler()
{
    YEnvelope envelope;
    envelope.minY = -1;
    // Thirteen points from x = 0 to 1, with y at -0.5 for even and 0.8 for odd indices. The types
    // run from 0 to 11, and the last point, 12 % 12, has type 0 again.
    for (int32_t i = 0; i <= 12; ++i) {
        YEnvelopePoint& point =
            *envelope.points.Add(std::make_unique<YEnvelopePoint>(i / 12.0, i % 2 ? 0.8 : -0.5));
        point.type = static_cast<YEnvelopePointType>(i % 12);
        point.c = i < 7 ? 0.6 : 0.22;
    }
    envelope.points[1]->smoothX1 = 0.7;
    envelope.points[3]->flags |= YEnvelopePoint::Selected;
    envelope.points[5]->flags |= YEnvelopePoint::Locked;
    return envelope;
}

class YEnvelopesWindow : public YWindow {
public:
    YEnvelopesWindow()
        : YWindow({}, "Envelopes")
    {
        auto& column = AddLayout<YLayoutVertical>();
        auto& sampler = column.Add<YEnvelopeEditorControl>("sampler", &envelope, nullptr);
        sampler.SetCaption("Shape"); // which holds the preset bar
        sampler.minClientSize = {760, 260};
        auto& row = column.Add<YContainer>("row").AddLayout<YLayoutHorizontal>();
        for (YADSR* adsr : {&stages, &drawn}) {
            adsr->attack = adsr->decay = 0.05;
            adsr->releaseShape = 0.5;
            // The second ADSR has the custom shape, the first one does not.
            adsr->customShape = adsr == &drawn;
            adsr->Update();
            auto& editor = row.Add<YADSREditor>({}, *adsr, YEditorMode::Sliders);
            editor.SetCaption("ADSR");
            editor.minClientSize.y = 300;
        }
    }
    // The editors work on the envelope and the ADSRs below, so they are deleted before these
    // members.
    ~YEnvelopesWindow() override { DeleteChildren(); }

private:
    YEnvelope envelope = MakeSampler();
    YADSR stages, drawn;
};

std::unique_ptr<YControl> MakeEditor()
{
    // Static, because the editor window uses it after this function returns. The sample is made on
    // the first call and shared by the three pages.
    static YEnvelope envelope = MakeSampler();
    return std::make_unique<YEnvelopeEditor>(YString(), "Edit signal shape", envelope, nullptr);
}

const YGalleryPage editors("generators-envelopes", YGalleryPage::Make<YEnvelopesWindow>);
const YGalleryPage window("generators-envelope-window", MakeEditor);
const YGalleryPage menu("generators-envelope-menu", MakeEditor, [](YDesktopDriver& desktop) {
    desktop.RightClick({"graph", YPoint{20, 20}});
});
// The menu must be open before its item can be clicked. The drag then runs from (70, 20) to (270,
// 170) in the graph.
const YGalleryPage steps("generators-envelope-steps", MakeEditor, [](YDesktopDriver& desktop) {
    desktop.RightClick({"graph", YPoint{20, 20}});
    desktop.Click("StepSequencer");
    desktop.DragBy({"graph", YPoint{70, 20}}, {200, 150});
});

} // namespace
