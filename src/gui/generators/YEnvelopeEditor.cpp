/*
 * Shows a caller's envelope as an editable graph, either in a control within another window or in
 * a window of its own. Both create the same view, which passes the graph's edits on to its
 * parent's OnChange. The window also keeps a backup, which QueryClose swaps back in unless the
 * envelope has been loaded since.
 */
#include "gui/generators/YEnvelopeEditor.h"

#include "gui/dialogs/ButtonRows.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/widgets/YButton.h"
#include "gui/window/YStyle.h"

namespace {

constexpr YSize kUsualSize{300, 200};
constexpr YSize kFirstWindowSize{640, 420};

class YEnvelopeView : public YGraphEditor {
public:
    YEnvelopeView(YControl* parent, const YString& name, YEnvelopeGraph& graph)
        : YGraphEditor(parent, name)
    {
        AddGraph(graph, Ranges::Take);
        graph.OnChange.PassOnTo(parent->OnChange);
        parent->SetClientControl(this);
    }

    void UsePercentAxes(YAxisRendererPercents& x, YAxisRendererPercents& y)
    {
        constexpr int32_t kStep = 20;
        for (const auto& [axis, labels] : {std::pair(&xAxis, &x), std::pair(&yAxis, &y)}) {
            // An axis from 0 to 1 is labelled from 0 to 100 in steps of 20.
            labels->SetRange(RoundPixel(100 * axis->range.from), RoundPixel(100 * axis->range.to), kStep);
            axis->renderer = labels;
        }
    }

    YSize GetDefaultContentSize() override
    {
        return {GetStyle().ScaleX(kUsualSize.x), GetStyle().ScaleY(kUsualSize.y)};
    }
};

} // namespace

YEnvelopeEditorControl::YEnvelopeEditorControl(
    YControl* parent, const YString& name, YEnvelope* envelope, YSynchronizer* lock)
    : YControl(parent, name)
{
    saveSubControlState = false;
    tabStop = false;
    // Before the view is made, since that takes its axis ranges from the graph.
    SetEnvelope(envelope, lock);
    auto& view = Add<YEnvelopeView>("Graph", graph);
    view.SetControlType(YControlType::NoBackground);
    if (envelope) {
        view.UsePercentAxes(xAxis, yAxis);
    }
}

YEnvelopeEditorControl::~YEnvelopeEditorControl() { DeleteChildren(); }

void YEnvelopeEditorControl::SetEnvelope(YEnvelope* envelope, YSynchronizer* lock)
{
    if (envelope) {
        graph.SetEnvelope(*envelope, lock);
    } else {
        // Detaches the graph from the former envelope, which its owner may then delete.
        graph.CreateOwnEnvelope();
    }
    Repaint();
    SetEnabled(envelope != nullptr);
}

YEnvelopeEditor::YEnvelopeEditor(const YString& name, const YString& caption, YEnvelope& envelope,
    YSynchronizer* lock, const YSharedValue<uint32_t>* loads)
    : YWindow(name, caption)
    , loads(loads)
    , loadCount(loads ? uint32_t{*loads} : 0)
{
    saveSubControlState = false;
    SetCaptionType(YCaptionType::Normal);
    SetCaptionFlags({.help = true});
    graph.SetEnvelope(envelope, lock);
    // Taken after loadCount was set, so a load in between still counts as new and renews the
    // backup.
    backup = graph.CopyEnvelope();

    auto& view = Add<YEnvelopeView>("graph", graph);
    view.UsePercentAxes(xAxis, yAxis);
    view.minClientSize = kUsualSize;
    size = {GetStyle().ScaleX(kFirstWindowSize.x), GetStyle().ScaleY(kFirstWindowSize.y)};

    // The button would end the window before its posted click is heard.
    YButton& cancel = *CreateOkCancelButtonRow(*this).cancel;
    cancel.modalValue = YModalValue::None;
    cancel.OnClick.AddHandler<&YControl::OnCloseButton>(this);
}

YEnvelopeEditor::~YEnvelopeEditor() { DeleteChildren(); }

void YEnvelopeEditor::Actualise()
{
    graph.EditSettings([this](const YEnvelope& shown) {
        if (IsNewlyLoaded()) {
            backup = shown;
        }
    });
}

// Asking uses the answer up: once Actualise has renewed the backup, QueryClose gets false for the
// same load and restores that newer backup. Without `loads` the backup stays that of the opening.
bool YEnvelopeEditor::IsNewlyLoaded() { return loads && loadCount.Follow(*loads); }

bool YEnvelopeEditor::QueryClose()
{
    // Copied before the edit and swapped within it, so the points are neither copied nor freed
    // there. The edited ones go with `restored` at the end.
    YEnvelope restored = backup;
    graph.EditSettings([&](YEnvelope& edited) {
        if (!IsNewlyLoaded()) {
            std::swap(edited, restored);
        }
    });
    OnChange.Fire({&graph});
    return true;
}
