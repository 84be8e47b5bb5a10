/*
 * Connects a graph with an envelope, which is either borrowed together with a lock or owned
 * without one. Reads and changes go through that lock; notifying and repainting wait until it is
 * released. Edit is for changes of points and tells listeners, while EditSettings is for ranges
 * and units and maps the graph anew. Showing another envelope ends the drag and the menu that
 * belonged to the former one. The functions at the end find, delete and snap points without
 * locking.
 */
#include "gui/graphs/YEnvelopeGraph.h"

#include "core/threads/YSynchronizer.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/help/HelpTexts.h"
#include "io/xml/StoredNumbers.h"

#include <cmath>

// Gives one label per unit, from 1 to the count, or null for fewer than 3 or more than 100. The
// axis keeps the pointer, so the renderer has to outlive this call.
static const YAxisRendererList* LabelUnits(YAxisRendererIntegers& renderer, int32_t count)
{
    constexpr int32_t kFewest = 3, kMost = 100;
    if (count < kFewest || count > kMost) {
        return nullptr;
    }
    renderer.SetRange(1, count, 1);
    return &renderer;
}

static void StoreEnvelope(YEnvelope& envelope, YXMLItem& item)
{
    // An item that was stored to before may still hold the points of that time.
    item.RemoveSubItems("Point");
    envelope.Store({YStoreMode::Store, item});
}

YEnvelopeGraph::YEnvelopeGraph()
{
    menuRequest.graph = this;
    menuRequest.OnDue.AddHandler<&YEnvelopeGraph::OpenMenu>(&menuRequest);
}

void YEnvelopeGraph::SetEnvelope(YEnvelope& shown, YSynchronizer* lock)
{
    envelopeLock = lock;
    // Setting the same envelope again leaves a running drag and an open menu alone.
    if (&shown != envelope) {
        Show(shown);
    }
}

void YEnvelopeGraph::CreateOwnEnvelope(YEnvelope content)
{
    // Set before Show, which maps the graph anew and locks through this on the way.
    envelopeLock = nullptr;
    ownEnvelope = std::move(content);
    Show(ownEnvelope);
}

void YEnvelopeGraph::Show(YEnvelope& shown)
{
    envelope = &shown;
    drag.reset();
    // A request still in the queue was made for the former envelope and must not open a menu on
    // this one.
    menuRequest.OnDue.CancelQueued();
    menu.reset();
    Remap();
}

YEnvelope YEnvelopeGraph::CopyEnvelope() const
{
    const YLockGuard guard(envelopeLock);
    return *envelope;
}

bool YEnvelopeGraph::Edit(const std::function<bool(YEnvelope&)>& change)
{
    {
        const YLockGuard guard(envelopeLock);
        // False means that nothing was changed, so neither validation nor events follow.
        if (!change(*envelope)) {
            return false;
        }
        // Still under the lock, so that no other holder of it meets points that are not yet
        // validated.
        envelope->ValidatePoints();
    }
    NotifyChanged();
    Repaint();
    return true;
}

void YEnvelopeGraph::EditSettings(const std::function<void(YEnvelope&)>& change)
{
    {
        const YLockGuard guard(envelopeLock);
        change(*envelope);
    }
    Remap();
}

void YEnvelopeGraph::ReplaceEnvelope(YEnvelope content)
{
    // After the swap the parameter holds the old content, which is thus destroyed after the lock
    // is released.
    EditSettings([&](YEnvelope& edited) { std::swap(edited, content); });
}

void YEnvelopeGraph::NotifyChanged()
{
    OnChange.Post({this});
    OnSecondChange.Post({this});
}

// ---- Mapping

YGraphRanges YEnvelopeGraph::GetRanges() const
{
    const YLockGuard guard(envelopeLock);
    return {{envelope->minX, envelope->maxX}, {envelope->minY, envelope->maxY}};
}

void YEnvelopeGraph::UpdateMapping(YGraphEditor& editor)
{
    shownIn = &editor;
    YGraphWithRanges::UpdateMapping(editor);
    {
        // Copied under the lock, as the labels are built after it is released.
        const YLockGuard guard(envelopeLock);
        units = {envelope->overrideUnitsX, envelope->overrideUnitsY};
    }
    editor.xAxis.layerRenderer = LabelUnits(xUnits, units.x);
    editor.yAxis.layerRenderer = LabelUnits(yUnits, units.y);
}

// The cast relies on UpdateMapping, which puts a YGraphEditor there.
YGraphEditor* YEnvelopeGraph::GetEditor() const { return static_cast<YGraphEditor*>(shownIn.Get()); }

void YEnvelopeGraph::Remap()
{
    if (shownIn) {
        UpdateMapping(*GetEditor());
    }
    Repaint();
}

void YEnvelopeGraph::Repaint()
{
    if (shownIn) {
        shownIn->Repaint();
    }
}

YVector2DT<double> YEnvelopeGraph::ToValues(YPoint place) const
{
    return {xMapping.ToValue(place.x), yMapping.ToValue(place.y)};
}

// Takes no lock, so the settings have to be a copy or be protected by the caller.
YVector2DT<double> YEnvelopeGraph::ToSnappedValues(const YEnvelope& settings, YPoint place) const
{
    // Grid lines are fractions of the range. In a range of 0 to 10 with lines at 0.25 and 0.5, a
    // value of 4.2 becomes 0.42, snaps to 0.5 and returns as 5. An empty range would divide by
    // zero, so its value stays.
    const auto snap = [](double value, const YGraphRange& range, const YGraphAxis& axis) {
        return range.GetLength() > 0
            ? range.At(SnapToGrid(axis.gridValues, (value - range.from) / range.GetLength()))
            : value;
    };
    const auto [x, y] = ToValues(place);
    return {shownIn && settings.snapToGridX ? snap(x, ranges.x, GetEditor()->xAxis) : x,
        shownIn && settings.snapToGridY ? snap(y, ranges.y, GetEditor()->yAxis) : y};
}

// ---- Help and storage

void YEnvelopeGraph::CollectHelp(YXMLItem& item) { WriteBuiltInHelp(item, YHelpKind::EnvelopeGraph); }

void YEnvelopeGraph::StoreToPreset(YXMLItem& item)
{
    YEnvelope copy = CopyEnvelope();
    item.SetDoubleAttribute("minx", copy.minX);
    item.SetDoubleAttribute("maxx", copy.maxX);
    item.SetDoubleAttribute("miny", copy.minY);
    item.SetDoubleAttribute("maxy", copy.maxY);
    StoreEnvelope(copy, item);
}

bool YEnvelopeGraph::Store(YXMLItem& item)
{
    YEnvelope copy = CopyEnvelope();
    StoreEnvelope(copy, item);
    return true;
}

void YEnvelopeGraph::Load(YXMLItem& item)
{
    // Loads into a copy, so that others who take the lock meet the old envelope or the new one,
    // but none half loaded.
    YEnvelope copy = CopyEnvelope();
    copy.Store({YStoreMode::Load, item});
    ReplaceEnvelope(std::move(copy));
}

// ---- Points

int32_t FindPoint(const YEnvelope& envelope, const YEnvelopePoint* point)
{
    // Compares addresses, so another point with equal content is not a match.
    const auto found = std::ranges::find(envelope.points, point);
    return found == envelope.points.end() ? -1 : static_cast<int32_t>(found - envelope.points.begin());
}

bool DeletePoints(YEnvelope& envelope, const std::function<bool(const YEnvelopePoint&)>& isDoomed)
{
    constexpr uint8_t kKept = YEnvelopePoint::FixedX | YEnvelopePoint::FixedY | YEnvelopePoint::Locked;
    const int32_t oldCount = envelope.points.GetCount();
    // Backwards, as removing a point shifts just those behind it, which have been visited. Points
    // with a kept flag are skipped without asking isDoomed.
    for (int32_t i = oldCount; i-- > 0;) {
        YEnvelopePoint& point = *envelope.points[i];
        if (!(point.flags & kKept) && isDoomed(point)) {
            envelope.points.RemoveAt(i);
        }
    }
    return envelope.points.GetCount() < oldCount;
}

double SnapToGrid(const std::vector<double>& lines, double fraction)
{
    if (lines.empty()) {
        return fraction;
    }
    // The ends of the range attract too, even if no line is there.
    double nearest = fraction < 0.5 ? 0 : 1;
    for (const double line : lines) {
        // The negated line decides between equal distances in favour of the higher one: 0.375
        // between 0.25 and 0.5 goes to 0.5.
        if (std::pair(std::abs(line - fraction), -line) < std::pair(std::abs(nearest - fraction), -nearest)) {
            nearest = line;
        }
    }
    return nearest;
}
