#pragma once

#include "gui/widgets/YPanel.h"

#include <vector>

// A grid with one child in each cell, whose columns and rows the user resizes by the bars between them.
class YSplitter : public YPanel {
public:
    YSplitter(YControl* parent, const YString& name, YBackground background = YBackground::None);

    void SetGridSize(int32_t columnCount, int32_t rowCount);

    // The child's layout ratios become the shares of its column and its row; null empties the cell. Throws
    // "Index out of range." for a cell outside the grid.
    void SetCellControl(int32_t column, int32_t row, YControl* child);

    YSize GetMinimalContentSize() override;
    YPlasticity GetPlasticity() override;
    void UpdateWindowRect() override;
    void Paint(YDrawer& drawer) override;
    bool PreviewEvent(YControl* child, const YSystemEvent& event) override;
    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

private:
    // A column along the horizontal axis, a row along the vertical one.
    struct Track {
        double share =
            100; // only the proportions count, and they outlast a window that is too small for them
        int32_t minimum = 1;
        double size = 1; // pixels, from the two above
    };

    // For each axis the index of the track that a bar follows, or -1.
    using Bars = YVector2DT<int>;
    static constexpr Bars kNoBars{-1, -1};

    struct BarDrag {
        Bars bars;
        YPoint grab; // from where they start
    };

    std::vector<Track>& GetTracks(YAxis axis) { return axis == YAxis::Horizontal ? columns : rows; }
    int32_t GetBarSize(YAxis axis) const;
    int32_t GetBarsLength(YAxis axis);
    YRect GetTrackRect(YAxis axis, size_t index);
    YRect GetBarRect(YAxis axis, size_t index);
    Bars HitTest(YPoint point);

    void UpdateMinimums();
    void Distribute(YAxis axis);
    void SetHotBars(Bars bars);
    void RepaintBars(Bars bars);
    void StartDrag(YPoint point);
    void MoveBar(YAxis axis, size_t index, int32_t start);

    std::vector<Track> columns, rows;
    std::vector<std::vector<YControlWatch>> cells; // row by row
    Bars hotBars = kNoBars;
    std::optional<BarDrag> barDrag;
};
