/*
 * Stores and loads the marked ranges of frequencies and the way their rows are shown. Each area is
 * an item with a sub-item for either border and attributes for the rest. Loading builds new areas,
 * so their defaults stand in where a row, height or name is missing, and numbers are limited as
 * they come in. The lock is held throughout, so whoever takes it never sees a list that is half
 * loaded.
 */
#include "dsp/equalizer/YFrequencyAreas.h"

#include "core/Globals.h"
#include "core/text/ColorText.h"
#include "core/text/NumberText.h"
#include "io/xml/StoredNumbers.h"

#include <algorithm>

// No document needs more, and sums of these stay far from overflowing.
static constexpr int32_t kMostRows = 1000;
static constexpr int32_t kHighestRow = 1000; // in pixels

static void StoreBorder(const YStoreContext& context, const YString& name, double& logFrequency)
{
    const YStoreContext border(context.mode, context.item->GetOrAddSubItem(name));
    if (!context.IsStoring()) {
        // Keeps the area's former border from surviving a load; 2 stands for 100 Hz.
        logFrequency = YFrequencyArea::kDefaultBorder;
    }
    StoreKeptNumber(border, "value", logFrequency);
    if (!context.IsStoring()) {
        logFrequency = std::clamp(logFrequency, LogFrequencyMin, LogFrequencyMax);
    }
}

void StoreFrequencyArea(YFrequencyArea& area, const YStoreContext& context)
{
    StoreBorder(context, "Min", area.minimum);
    StoreBorder(context, "Max", area.maximum);

    YXMLItem& item = *context.item;
    if (context.IsStoring()) {
        item.SetAttribute("Color", ColorToHexText(area.color));
        item.SetIntAttribute("Enabled", area.enabled);
        item.SetIntAttribute("Row", area.row);
        item.SetIntAttribute("Height", area.height);
        item.SetAttribute("Name", area.name);
        return;
    }
    // Tells a missing attribute from one that says 0, which a plain conversion of the text could
    // not.
    const auto loadNumber = [&](const YString& name, int32_t missing) {
        const YString* const text = item.FindAttribute(name);
        return text ? static_cast<int32_t>(StringToInteger(*text)) : missing;
    };
    area.color = ColorFromHexText(item.GetAttribute("Color"));
    // Keeps the two bits that have a meaning: 6 becomes 2. Without the attribute only the lower
    // bit is set, unlike in a new area, which has both.
    area.enabled = loadNumber("Enabled", 1) & 3;
    // Rows may be negative, but a height is at least 1, so -5 as a height becomes 1.
    area.row = std::clamp(loadNumber("Row", area.row), -kMostRows, kMostRows);
    area.height = std::clamp(loadNumber("Height", area.height), 1, kMostRows);
    area.name = item.GetAttribute("Name", area.name);
}

void YFrequencyAreas::Store(const YStoreContext& context)
{
    const YLockGuard guard(lock);
    if (context.IsStoring()) {
        // Items are added to those already there, so the item should hold none before.
        for (YFrequencyArea* area : areas) {
            StoreFrequencyArea(*area, {context.mode, context.item->AddSubItem("Item")});
        }
    } else {
        areas.Clear();
        YXMLItemIterator items(*context.item, "Item");
        while (YXMLItem* item = items.Next()) {
            // The list owns the area before it is filled, which the lock hides from others.
            StoreFrequencyArea(*areas.Add(std::make_unique<YFrequencyArea>()), {context.mode, *item});
        }
    }

    StoreNumber(context, "RowHeight", rowHeight, 20);
    StoreFlag(context, "FromTop", fromTop);
    StoreFlag(context, "InvertRows", invertRows);
    StoreFlag(context, "MaximizeRows", maximizeRows);
    StoreNumber(context, "Alpha", alpha, 0.5);
    if (!context.IsStoring()) {
        // A stored height of 0 becomes 1, so a row always has some pixels.
        rowHeight = std::clamp(rowHeight, 1, kHighestRow);
        alpha = std::clamp(alpha, 0.0, 1.0);
    }
}
