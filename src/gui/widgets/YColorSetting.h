#pragma once

#include "values/StyleIdentifiers.h"

class YDrawer;

// A colour of the style, or one of its own as soon as that has an alpha.
struct YColorSetting {
    YColor Resolve(YDrawer& drawer) const;

    YStdColor standard = YStdColor::Shape;
    YColor own = {};
};
