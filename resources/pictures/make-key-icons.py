#!/usr/bin/env python3
"""Draws the icons of the keyboard on the screen, as alpha masks.

    make-key-icons.py KEYBOARD.cpp ENTER.cpp BACKSPACE.cpp
"""
import importlib
import sys

from drawing import Picture, outline, pairs, polygon, rounded_box, stroke, union
from packing import write_constant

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
    if len(sys.argv) != 1 + len(ICONS):
        sys.exit(__doc__)
    for path, (name, draw) in zip(sys.argv[1:], ICONS.items()):
        width, height, shape = draw()
        picture = Picture(width, height)
        picture.paint(shape, (255, 255, 255))
        write_constant(path, "gui/widgets/KeyIcons.h", name, masks.pack(masks.read_alpha(picture.to_tga())))
