#pragma once

#include "dsp/envelopes/YEnvelopeComputer.h"
#include "gui/graphs/YEnvelopeGraph.h"

// A graph's envelope as it was at one moment, and where its parts lie in the editor.
class YEnvelopeSnapshot {
public:
    explicit YEnvelopeSnapshot(const YEnvelopeGraph& graph);

    int32_t GetCount() const { return envelope.points.GetCount(); }
    const YEnvelopePoint& operator[](int32_t index) const { return *envelope.points[index]; }
    const YEnvelopePoint* FindCopy(const YEnvelopePoint* original) const; // or null
    YEnvelopePointRefs GetSelected() const; // originals

    // ---- Geometry

    int32_t Scale(int32_t length) const; // from the style's units
    YVector2DT<double> GetPosition(int32_t index) const;
    std::optional<YPoint> GetCurvatureHandle(int32_t index) const; // of the line that starts there

    // From end to end; never shorter than `kLeastSmoothingBar` on either side.
    std::pair<int32_t, int32_t> GetSmoothingBar(int32_t index, int32_t (*toInteger)(double)) const;

    // ---- Each gives the index of the first point whose part lies there, or -1

    int32_t HitTestPoint(YPoint place) const;
    int32_t HitTestCurvatureHandle(YPoint place) const;
    int32_t HitTestSmoothing(YPoint place) const;
    int32_t HitTestCurve(YPoint place) const;

    static constexpr int32_t kLeastSmoothingBar = 8;

    YEnvelope envelope;
    YEnvelopePointRefs originals;
    YEnvelopeComputer computer;

private:
    bool IsNear(YPoint a, YPoint b, int32_t reach) const;

    const YEnvelopeGraph& graph;
};
