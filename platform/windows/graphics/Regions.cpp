/*
 * Keeps regions as sorted column edges per run of rows and joins them by exclusive or.
 * CreateRectRgn makes the plain ones, CombineRgn splits the target's rows where the other region
 * changes and toggles edges there, and SelectClipRgn copies the outcome into a context. Drawing
 * then looks its rows up through GetEdges.
 */
#include "windows/graphics/GraphicsRecords.h"

#include <iterator>

namespace {

// GetEdges returns a reference to it, so it has to exist before ordinary globals are constructed.
[[gnu::init_priority(101)]] const RegionObject::Edges kNoEdges;

// Makes the row the first one of an entry.
std::map<int, RegionObject::Edges>::iterator SplitAt(RegionObject& region, int row)
{
    return region.rows.try_emplace(row, region.GetEdges(row)).first;
}

// Of an edge that both have, nothing is left.
RegionObject::Edges ExclusiveOr(const RegionObject::Edges& a, const RegionObject::Edges& b)
{
    RegionObject::Edges result;
    result.reserve(a.size() + b.size());
    // Both lists must be sorted: {2, 8} and {5, 8} leave {2, 5}.
    std::set_symmetric_difference(a.begin(), a.end(), b.begin(), b.end(), std::back_inserter(result));
    return result;
}

} // namespace

const RegionObject::Edges& RegionObject::GetEdges(int y) const
{
    const auto next = rows.upper_bound(y);
    return next == rows.begin() ? kNoEdges : std::prev(next)->second;
}

HRGN CreateRectRgn(int left, int top, int right, int bottom)
{
    auto* region = new RegionObject;
    if (left != right && top != bottom) {
        region->rows[std::min(top, bottom)] = {std::min(left, right), std::max(left, right)};
        // The empty entry ends the rectangle; without it the edges would hold for all rows below.
        region->rows[std::max(top, bottom)];
    }
    return region;
}

int CombineRgn(HRGN target, HRGN first, HRGN second, int mode)
{
    auto* result = dynamic_cast<RegionObject*>(target);
    auto* a = dynamic_cast<const RegionObject*>(first);
    auto* b = dynamic_cast<const RegionObject*>(second);
    if (!result || !a || !b || mode != RGN_XOR) {
        return ERROR;
    }
    if (result == b) {
        std::swap(a, b); // the order does not matter, and a large target stays in place
    }
    if (result == b) {
        result->rows.clear(); // all three are one region
        return COMPLEXREGION;
    }
    if (result != a) {
        result->rows = a->rows;
    }
    for (auto row = b->rows.begin(); row != b->rows.end(); ++row) {
        if (!row->second.empty()) { // the last entry always is
            // Splitting copies the edges in force, so the rows from the end on keep theirs when
            // those before it change.
            const auto end = SplitAt(*result, std::next(row)->first);
            for (auto changed = SplitAt(*result, row->first); changed != end; ++changed) {
                changed->second = ExclusiveOr(changed->second, row->second);
            }
        }
    }
    return COMPLEXREGION;
}

int SelectClipRgn(HDC context, HRGN region)
{
    const auto* clip = dynamic_cast<const RegionObject*>(region);
    if (!context || !clip) {
        return ERROR;
    }
    // A copy, so later changes to the region do not reach the context.
    context->clip = *clip;
    return COMPLEXREGION;
}
