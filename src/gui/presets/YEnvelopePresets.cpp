/*
 * Moves an envelope between a graph and preset items, and draws the curve of an item as its
 * caption. The constructor ties the manager to the editor and adds the preset bar there; callers
 * then reach the methods through the manager's target. An item whose ranges differ from those of
 * the graph's envelope gets an empty caption, which the preset window leaves out of its list.
 */
#include "gui/presets/YEnvelopePresets.h"

#include "core/text/NumberText.h"
#include "gfx/Shading.h"
#include "gfx/YBitmap.h"
#include "gui/graphs/EnvelopeShapes.h"
#include "gui/graphs/YEnvelopeGraph.h"
#include "gui/presets/PresetBar.h"
#include "gui/window/YControl.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YStyle.h"
#include "io/xml/YStoreContext.h"

#include <algorithm>
#include <cmath>

static bool HasRangesOf(const YXMLItem& preset, const YEnvelope& envelope)
{
    // A missing attribute agrees with any value. The tolerance is relative: a third stored as
    // 0.333333333333 is off by about 3.3e-13, and 3.3e-12 is allowed. For a range end of 0 only an
    // exact 0 agrees.
    const auto agrees = [&](const char* name, double value) {
        const YString stored = preset.GetAttribute(name);
        // Presets keep twelve digits.
        return stored.IsEmpty() || std::abs(StringToDouble(stored) - value) <= 1e-11 * std::abs(value);
    };
    return agrees("minx", envelope.minX) && agrees("maxx", envelope.maxX) && agrees("miny", envelope.minY)
        && agrees("maxy", envelope.maxY);
}

YEnvelopePresets::YEnvelopePresets(YEnvelopeGraph& graph, YControl& editor)
    : graph(graph)
    , editor(editor)
{
    manager.refreshControl = &editor;
    CreatePresetBar(manager, editor);
}

bool YEnvelopePresets::LoadPreset(YXMLItem& preset, YControlLink*)
{
    graph.Load(preset);
    graph.NotifyChanged();
    return true;
}

bool YEnvelopePresets::AddPreset(YXMLItem& preset, int32_t, YControlLink*, bool)
{
    graph.StoreToPreset(preset);
    return true;
}

bool YEnvelopePresets::Suits(const YXMLItem& preset) const
{
    return HasRangesOf(preset, graph.CopyEnvelope());
}

YContentRef YEnvelopePresets::GetPresetCaption(const YXMLItem& preset, YControlLink*)
{
    constexpr int32_t kSide = 48; // in the style's units

    if (!Suits(preset)) {
        return {};
    }
    // Both are copies, so loading the preset for its picture changes neither the graph nor the
    // preset.
    YEnvelope envelope = graph.CopyEnvelope();
    YXMLItem stored = preset;
    envelope.Store({YStoreMode::Load, stored});

    const YSize size{editor.GetStyle().ScaleX(kSide), editor.GetStyle().ScaleY(kSide)};
    const auto picture = std::make_shared<YBitmap>(size, YBitmapMemory::Plain);
    const YColor color = editor.GetColor(YStdColor::Blue);
    std::fill_n(picture->GetPixels(), size.x * size.y, ScaleAlpha(color, 0));
    YDrawerUsingStyle drawer(editor, picture.get());
    drawer.Rectangle({0, 0, size.x - 1, size.y - 1}, ScaleAlpha(color, 32), YColorOp::Copy);
    DrawEnvelopeCurve(envelope, drawer, YColorOp::Overlay);

    YContentRef caption = YContentData::CreateWithBitmap(picture.get());
    // The content was given a plain pointer, so the attachment keeps the bitmap alive after this
    // method returns.
    caption.MakeWritable().attachment = picture;
    return caption;
}
