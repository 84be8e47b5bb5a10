#!/usr/bin/env python3
"""Draws the icons of the keyboard on the screen, as alpha masks.

    make-key-icons.py KEYBOARD.cpp ENTER.cpp BACKSPACE.cpp
"""
import importlib

from drawing import outline, pairs, polygon, rounded_box, stroke, union

masks = importlib.import_module("make-mask")


def keyboard():
    keys = [rounded_box(x, y, x + 1, y + 1, 0) for x in range(3, 16, 3) for y in (3, 5)]
    return 19, 11, union(outline(rounded_box(0.5, 0.5, 18.5, 10.5, 2), 1), rounded_box(5, 7, 14, 8, 0), *keys)


def enter():
    return 24, 12, union(stroke(pairs(19.5, 1, 19.5, 7.5, 6, 7.5), 1.2), polygon(pairs(2, 7.5, 8, 3.5, 8, 11.5)))


def backspace():
    return 20, 5, union(stroke(pairs(18, 2.5, 5, 2.5), 1.2), polygon(pairs(1, 2.5, 7, -0.5, 7, 5.5)))


ICONS = {"kKeyboardIcon": keyboard, "kEnterIcon": enter, "kBackspaceIcon": backspace}

if __name__ == "__main__":
    masks.write_icons("gui/widgets/KeyIcons.h", ICONS, __doc__)
