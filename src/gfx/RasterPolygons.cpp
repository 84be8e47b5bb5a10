#include "core/containers/Sorting.h"
#include "gfx/Raster.h"
#include "gfx/RasterParts.h"

namespace {

// Rows above the clip rectangle only settle the order of edges that meet. So many of them are enough.
constexpr int32_t kRowsAbove = 1 << 12;

struct YPolygonEdge {
    void MoveToRow(int32_t row)
    {
        const int64_t width = int64_t{lower.x} - upper.x;
        x = static_cast<int32_t>(upper.x + width * (row - upper.y) / (lower.y - upper.y));
    }

    YVector2DT<int> upper;
    YVector2DT<int> lower;
    bool runsDown; // as the points of the polygon follow each other
    int32_t x; // in the current row
};

using YPolygonEdges = YArray<YPolygonEdge>;

YPolygonEdges ListEdges(const YArray<YVector2DT<int>>& points)
{
    YPolygonEdges edges;
    if (points.IsEmpty()) {
        return edges;
    }
    const auto limit = [](const YVector2DT<int>& point) {
        return YVector2DT<int>{Raster::Limit(point.x), Raster::Limit(point.y)};
    };
    YVector2DT<int> from = limit(points[points.GetCount() - 1]);
    for (const YVector2DT<int>& point : points) {
        const YVector2DT<int> to = limit(point);
        if (from.y < to.y) {
            edges.Add({from, to, true, from.x});
        } else if (from.y > to.y) {
            edges.Add({to, from, false, to.x});
        }
        from = to;
    }
    return edges;
}

// Edges that start in the same pixel must leave this sort in the order that its steps give: it decides how
// they pair.
void SortPolygonEdges(YPolygonEdges& edges)
{
    const auto compare = [](const YPolygonEdge& a, const YPolygonEdge& b) {
        return a.upper.y != b.upper.y ? a.upper.y - b.upper.y : a.upper.x - b.upper.x;
    };
    QuickSortRange(edges.GetItems(), 0, edges.GetCount() - 1, compare);
}

// Nearly sorted already. Edges at the same x keep their order.
void SortByX(YPolygonEdges& edges)
{
    const auto isLeftOf = [](const YPolygonEdge& a, const YPolygonEdge& b) { return a.x < b.x; };
    for (YPolygonEdge& edge : edges) {
        std::rotate(std::upper_bound(edges.begin(), &edge, edge, isLeftOf), &edge, &edge + 1);
    }
}

// Calls fill(first, last) for the spans between the edges of a row. A span opens at an edge and closes at one
// of the other direction, however the polygon winds.
template <typename Fill> void FindSpans(const YPolygonEdges& edges, const YRect& area, const Fill& fill)
{
    const int32_t count = edges.GetCount();
    int32_t start = area.left;
    for (int32_t i = 0; i < count; ++i) {
        const bool opensDown = edges[i].runsDown;
        start = std::max(start, edges[i].x);
        ++i;
        while (i < count - 1) {
            if (i < count - 2 && edges[i].x == edges[i + 1].x && edges[i].runsDown != edges[i + 1].runsDown) {
                i += 3; // two edges that touch, and the one behind them
            } else if (edges[i].runsDown == opensDown) {
                ++i;
            } else {
                break;
            }
        }
        if (i < count && edges[i].x != edges[i - 1].x) {
            while (i < count - 2 && edges[i + 1].runsDown != opensDown) {
                ++i;
            }
        }
        const int32_t end = edges[std::min(i, count - 1)].x;
        if (start <= area.right && end >= area.left) {
            const int32_t last = std::max(start, std::min(end, area.right));
            fill(start, last);
            start = last + 1;
        }
    }
}

template <typename Fill> void FillPolygonEdges(YPolygonEdges& edges, const YRect& area, const Fill& fill)
{
    if (edges.IsEmpty() || area.IsEmpty()) {
        return;
    }
    SortPolygonEdges(edges);
    YPolygonEdges active;
    int32_t next = 0;
    for (int32_t y = std::max(edges[0].upper.y, area.top - kRowsAbove); y <= area.bottom; ++y) {
        const auto endsAbove = [=](const YPolygonEdge& edge) { return edge.lower.y < y; };
        for (; next < edges.GetCount() && edges[next].upper.y <= y; ++next) {
            active.Add(edges[next]);
        }
        active.SetCount(
            static_cast<int32_t>(std::remove_if(active.begin(), active.end(), endsAbove) - active.begin()));
        if (active.IsEmpty()) {
            return;
        }
        for (YPolygonEdge& edge : active) {
            edge.MoveToRow(y);
        }
        SortByX(active);
        if (y >= area.top) {
            FindSpans(active, area, [&](int32_t first, int32_t last) { fill(first, last, y); });
        }
    }
}

} // namespace

namespace Raster {

template <YColorOp Op> void FillPolygon(YBitmap& target, const YArray<YVector2DT<int>>& points, YColor color)
{
    YPolygonEdges edges = ListEdges(points);
    FillPolygonEdges(edges, target.GetDrawingArea(), [&](int32_t first, int32_t last, int32_t y) {
        FillArea<Op>(target, {first, y, last, y}, color);
    });
}

#define INSTANTIATE(Op) template void FillPolygon<Op>(YBitmap&, const YArray<YVector2DT<int>>&, YColor);
FOR_EACH_COLOR_OP(INSTANTIATE)

} // namespace Raster
