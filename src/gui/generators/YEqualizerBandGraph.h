#pragma once

#include "core/threads/YEvent.h"
#include "dsp/equalizer/YEqualizerBase.h"
#include "gui/graphs/YGraph.h"

#include <array>

struct YEqualizerPictures;

// Frequencies as their logarithms, and gains in decibels.
YGraphRanges GetEqualizerRanges();

// Which settings of a band a filter type makes use of.
bool HasGain(YAudioFilters::FilterType type);
bool HasQ(YAudioFilters::FilterType type);

YEqualizerBase::BandPoint CopyBand(const YEqualizerBase& equalizer, int32_t index); // under its lock

// The layer in which the bands of an equalizer are dragged. It changes them under the equalizer's lock, and
// leaves updating the filters to whoever hears OnPointChange.
class YEqualizerBandGraph : public YGraphWithRanges {
public:
    using BandPoint = YEqualizerBase::BandPoint;

    YEqualizerBandGraph(YEqualizerBase& equalizer, std::shared_ptr<YEqualizerPictures> pictures);

    bool EndDrag(); // whether there was one

    YGraphRanges GetRanges() const override { return GetEqualizerRanges(); }
    void UpdateMapping(YGraphEditor& editor) override;
    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    bool HandleEvent(YGraphEditor& editor, const YSystemEvent& event) override;
    std::optional<YStdCursor> GetCursor(YGraphEditor& editor, YPoint place, YCursor*& ownCursor) override;
    void CollectHelp(YXMLItem& item) override;
    bool Store(YXMLItem& item) override;
    void Load(YXMLItem& item) override;

    YEvent<YOnItemParams<int32_t>> OnPointChange, OnPointRightClick; // posted with the band's index

    YString (*pointText)(YEqualizerBandGraph& graph, const BandPoint& band) = nullptr; // of the dragged one

private:
    using Bands = std::array<BandPoint, YEqualizerBase::kBandCount>;

    enum class Part { Point, LeftHandle, RightHandle };
    struct Hit {
        int32_t band;
        Part part;
    };

    Bands CopyBands() const;
    template <typename Change> void Edit(int32_t band, const Change& change);

    int32_t GetHandleDistance(double width) const;
    std::optional<Hit> HitTest(YPoint place) const;

    void BeginDrag(Hit hit, YPoint place);
    bool OnRightUp(YPoint place);
    bool OnDoubleClick(YPoint place);
    bool PlaceUnusedBand(YPoint place);
    bool OnWheel(const YSystemEvent& event, YPoint place);
    void DragPoint(const YSystemEvent& event, YPoint place);
    void DragHandle(YGraphEditor& editor, const YSystemEvent& event, YPoint place);
    void ResetWidth(int32_t band);

    void PaintBand(YDrawer& drawer, int32_t index, const BandPoint& band);

    YEqualizerBase& equalizer;
    const std::shared_ptr<YEqualizerPictures> pictures;
    double zoom = 1; // of the style, like the next as it was at the last mapping
    int32_t radius = 0;

    std::optional<Hit> drag;
    YPoint lastPlace;
    std::optional<int32_t> rightPressedBand;
};
