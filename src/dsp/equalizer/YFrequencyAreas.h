#pragma once

#include "core/YColor.h"
#include "core/containers/YList.h"
#include "core/text/YString.h"
#include "core/threads/YSynchronizer.h"

struct YStoreContext;

// A range of frequencies that the user marked with a name and a colour.
struct YFrequencyArea {
    static constexpr double kDefaultBorder = 2;

    YString name = "Undefined";
    double minimum = kDefaultBorder; // log10 of Hz
    double maximum = kDefaultBorder;
    YColor color = {.red = 255, .alpha = 100};
    int32_t enabled = 3; // two bits; one is enough to show the area
    int32_t row = 0;
    int32_t height = 1; // in rows
};

void StoreFrequencyArea(YFrequencyArea& area, const YStoreContext& context);

// The marks behind the curve of an equalizer, in rows.
struct YFrequencyAreas {
    void Store(const YStoreContext& context); // loading replaces all areas

    YLock lock; // of the list
    YList<YFrequencyArea> areas;
    int32_t rowHeight = 20; // in pixels
    bool fromTop = false;
    bool invertRows = false;
    bool maximizeRows = true; // the used rows fill the whole height
    double alpha = 0.5;
};
