#pragma once

#include "gui/layout/YLayout.h"

#include <array>
#include <span>

// Whether the next control goes behind the cells that a wide one covers, or into the first of them.
enum class YCoveredCells { Skip, Use };

// A table at the top of the rectangle, filled cell by cell and row by row; it leaves what is below. Columns
// are as wide as their widest control, and those with a layout ratio share the free width.
class YLayoutGrid : public YLayout {
public:
    static constexpr int32_t kMostColumns = 32;

    explicit YLayoutGrid(YControl& owner, int32_t columnCount = 1, int32_t rowCount = 0);

    void PlaceControl(YControl& control) override;
    void SkipCells(int32_t count = 1);

    // Of a control that is placed already. A span ends with the grid. The cells below a tall control are for
    // the caller to skip.
    void SetHorizontalSpan(YControl& control, int32_t span, YCoveredCells covered = YCoveredCells::Skip);
    void SetVerticalSpan(YControl& control, int32_t span);

    void RemoveControl(YControl& control) override; // a row goes with its last control

    int32_t GetColumnCount() const { return columnCount; }
    void SetColumnCount(int32_t count); // the controls of the columns that go leave the layout
    void SetRowCount(int32_t count); // those of the rows that go are placed no more

    void LoadFromXml(const YXMLItem& item) override;
    void LoadControlAttributes(YControl& control, const YXMLItem& item) override;

    YRect Arrange(const YRect& rect) override;
    void ComputeSize(YLayoutRoom& room, SizeComputer measure) override;
    YPlasticity GetPlasticity() const override;

    bool verticalFill = false; // rows with a layout ratio share the free height

    // The columns repeat in groups of so many, such as label and knob. Where one keeps its width, its likes
    // in the other groups do so too.
    int32_t columnSpanCount = 0;

private:
    struct Cell {
        YControl* control = nullptr;
        int16_t columns = 1;
        int16_t rows = 1;
    };

    struct Row {
        std::array<Cell, kMostColumns> cells{};

        // Computed by each pass.
        int32_t height = 0;
        int32_t ratio = 0;
        bool allPlastic = false; // its height follows from the widths, and it has no say in them
    };

    struct Column {
        int32_t width = 0;
        int32_t ratio = 0;
    };
    using Columns = std::span<Column>;

    struct CellIndex {
        int32_t row = 0;
        int32_t column = 0;
    };

    int32_t GetRowCount() const { return static_cast<int32_t>(rows.size()); }
    std::optional<CellIndex> FindCell(const YControl& control) const;
    Cell& GetCell(CellIndex index) { return rows[index.row].cells[index.column]; }
    Cell& TakeNextCell();
    int32_t GetColumnSpan(const Row& row, int32_t column) const;
    int32_t GetRowSpan(const Row& row, int32_t column) const;
    YControl* FindHeightGiver(const Row& row, int32_t column) const;

    // Steps of both passes
    void MeasureRows(SizeComputer measure);
    void MeasurePlasticRows(Columns columns);
    static void WidenForSpan(Columns spanned, int32_t width);
    void AlignColumnGroups(Columns columns) const;

    // Steps of arranging
    void ShareFreeHeight(int32_t height);
    void MeasureArrangedColumns(Columns columns) const;
    void ShareFreeWidth(Columns columns, int32_t width) const;
    int32_t PlaceRows(Columns columns, YPoint corner);

    // Steps of computing the size
    bool MeasureRequiredColumns(Columns columns, SizeComputer measure) const;
    static void MakeProportional(Columns columns);

    int32_t columnCount = 1;
    CellIndex next;
    std::vector<Row> rows;
};
