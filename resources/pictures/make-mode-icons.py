#!/usr/bin/env python3
"""Draws the icons of a signal generator's two modes, as alpha masks.

    make-mode-icons.py SHAPE.cpp HARMONICS.cpp
"""
import importlib
import math

from drawing import rounded_box, stroke, union

masks = importlib.import_module("make-mask")


def wave():
    return 20, 16, stroke([(1 + 18 * i / 36, 8 - 6.5 * math.sin(math.tau * i / 36)) for i in range(37)], 1.5)


def bars():
    return 20, 16, union(*(rounded_box(1 + 4 * i, top, 3 + 4 * i, 15, 0.5) for i, top in enumerate((1, 7, 4, 10, 12))))


ICONS = {"kShapeModeIcon": wave, "kHarmonicsModeIcon": bars}

if __name__ == "__main__":
    masks.write_icons("gui/generators/ModeIcons.h", ICONS, __doc__)
