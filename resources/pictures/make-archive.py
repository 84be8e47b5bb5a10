#!/usr/bin/env python3
"""Draws the pictures that live inside the library and writes them as its resource archive.

    make-archive.py ARCHIVE.cpp          the archive as a C++ constant, for the build
    make-archive.py --large LARGE.cpp    the same for the pictures that follow the zoom, in twice their size
    make-archive.py --pictures FOLDER    each picture as a TGA file, to look at
"""
import math
import pathlib
import sys

from drawing import Picture, disc, rounded_box, stroke
from packing import Archive, write_constant

INDEX_LENGTH = 1736

WHITE = (255, 255, 255)
GREY = (150, 156, 164)
DARK = (24, 28, 34)
BLUE = (72, 156, 232)


def curve(function, left, right):
    return [(x / 2, function(x / 2)) for x in range(2 * left, 2 * right + 1)]


# Lines on a grid of 4 by 6 units.
GLYPHS = {
    "M": [[(0, 6), (0, 0), (2, 3), (4, 0), (4, 6)]],
    "S": [[(4, 0.8), (3, 0), (1, 0), (0, 1), (0, 2), (1, 3), (3, 3), (4, 4), (4, 5), (3, 6), (1, 6),
           (0, 5.2)]],
    "B": [[(0, 3), (3, 3), (4, 4), (4, 5), (3, 6), (0, 6), (0, 0), (2.8, 0), (3.6, 1), (3.6, 2), (2.8, 3)]],
    "0": [[(1, 0), (3, 0), (4, 1), (4, 5), (3, 6), (1, 6), (0, 5), (0, 1), (1, 0)]],
    "1": [[(0.6, 1.4), (2.2, 0), (2.2, 6)]],
    "2": [[(0, 1), (1, 0), (3, 0), (4, 1), (4, 2), (0, 6), (4, 6)]],
    "3": [[(0, 0), (4, 0), (1.8, 2.5), (3, 2.6), (4, 3.6), (4, 5), (3, 6), (1, 6), (0, 5.2)]],
    "4": [[(3, 6), (3, 0), (0, 4), (4, 4)]],
    "5": [[(4, 0), (0.4, 0), (0, 2.8), (2.8, 2.5), (4, 3.5), (4, 5), (3, 6), (1, 6), (0, 5.2)]],
    "6": [[(3.6, 0.2), (2, 0.2), (0, 3), (0, 5), (1, 6), (3, 6), (4, 5), (4, 3.8), (3, 2.8), (1, 2.8),
           (0, 3.8)]],
    "7": [[(0, 0), (4, 0), (1.5, 6)]],
    "8": [[(1, 3), (0.2, 2), (0.2, 1), (1, 0), (3, 0), (3.8, 1), (3.8, 2), (3, 3), (1, 3), (0, 4),
           (0, 5), (1, 6), (3, 6), (4, 5), (4, 4), (3, 3)]],
    "9": [[(0.4, 5.8), (2, 5.8), (4, 3), (4, 1), (3, 0), (1, 0), (0, 1), (0, 2.2), (1, 3.2), (3, 3.2),
           (4, 2.2)]],
}


def write(picture, text, x, y, scale_x, scale_y, colour, width):
    for letter in text:
        for line in GLYPHS[letter]:
            picture.paint(stroke([(x + scale_x * px, y + scale_y * py) for px, py in line], width), colour)
        x += scale_x * 4 + width + 0.6


def draw_logo():
    """Three voices in harmony."""
    picture = Picture(32, 32)
    picture.paint(rounded_box(1, 1, 31, 31, 7), lambda x, y: (20 + y, 40 + 1.5 * y, 84 + 2 * y))
    for middle, waves, colour in ((9, 1, WHITE), (16, 1.5, (255, 204, 96)), (23, 2, (110, 224, 196))):
        voice = curve(lambda x: middle - 3 * math.sin((x - 5) / 22 * waves * 2 * math.pi), 5, 27)
        picture.paint(stroke(voice, 2), colour)
    return picture


def draw_band_button(letter, on, light):
    picture = Picture(11, 11)
    if on:
        picture.paint(rounded_box(0, 0, 11, 11, 2.5), light)
    write(picture, letter, 3.5, 2.5, 1, 1, DARK if on else GREY, 1.3)
    return picture


def draw_filter(response):
    """The response over a faint zero line; 1 is the top, -1 the bottom."""
    picture = Picture(26, 16)
    line = curve(lambda x: 8 - 5.5 * response((x - 2) / 22), 2, 24)
    picture.paint(rounded_box(1, 7.5, 25, 8.5, 0), GREY, 0.45)
    height = lambda x: line[min(max(round(2 * x) - 4, 0), 44)][1]
    picture.paint(lambda x, y: max(height(x) - y, y - 15, 2 - x, x - 24), BLUE, 0.25)
    picture.paint(stroke(line, 1.6), BLUE)
    return picture


def step(x, middle, steepness):
    return 1 / (1 + math.exp((middle - x) * steepness))


def bell(x, width):
    return math.exp(-(((x - 0.5) / width) ** 2))


def draw_point(number):
    """As light and as saturated as the bands' colours: the editor turns only the hue to that of the band."""
    picture = Picture(19, 19)
    picture.paint(disc(9.5, 9.5, 9.3), (226, 104, 104))
    if len(number) == 1:
        write(picture, number, 7.5, 6.5, 1, 1, DARK, 1.5)
    elif number:
        write(picture, number, 4.7, 6.5, 0.9, 1, DARK, 1.3)
    return picture


def draw_all():
    """(element, id, picture, whether it has a footer) in the order of the archive."""
    yield "resource", "logo", draw_logo(), True
    for name, colour in (("Mute", (240, 96, 80)), ("Solo", (250, 208, 72)), ("Bypass", (104, 190, 250))):
        for on in (0, 1):
            yield "resourceMultiBand", f"MultiBand{name}{on}", draw_band_button(name[0], on, colour), True
    for name, response in {
        "bandpass": lambda x: 1.9 * bell(x, 0.2) - 1,
        "highpass": lambda x: 1.9 * step(x, 0.22, 16) - 1.3,
        "highshelf": lambda x: 1.6 * step(x, 0.5, 14) - 0.8,
        "lowpass": lambda x: 1.9 * step(1 - x, 0.22, 16) - 1.3,
        "lowshelf": lambda x: 1.6 * step(1 - x, 0.5, 14) - 0.8,
        "highslope": lambda x: max(0, 2 * x - 1) * 0.9,
        "lowslope": lambda x: max(0, 1 - 2 * x) * 0.9,
        "notch": lambda x: 0.6 - 1.6 * bell(x, 0.08),
        "allpass": lambda x: 0.35 * math.sin((x - 0.5) * 18) * bell(x, 0.25),
        "peak": lambda x: bell(x, 0.16),
    }.items():
        yield "resourceEq", f"Eq{name}", draw_filter(response), False
    for number in ("", *map(str, range(1, 11))):
        yield "resourceEq", f"Eqeqpoint{number}", draw_point(number), False


def make_archive():
    archive = Archive()
    for element, name, picture, footer in draw_all():
        archive.add(name, picture.to_tga(footer), element)
    listing = archive.listing + '<xresource id="ystyle" filename="ystyle.yrf"/>'
    index = f"<solution><resources>{listing}</resources></solution>"
    assert len(index) <= INDEX_LENGTH
    return archive.pack(index.ljust(INDEX_LENGTH))


def make_large_archive():
    archive = Archive()
    for element, name, picture, _ in draw_all():
        if element != "resource" and not name.startswith("Eqeqpoint"):
            archive.add(name, picture.doubled().to_tga())
    return archive.pack(f"<solution><resources>{archive.listing}</resources></solution>")


def main():
    if sys.argv[1] == "--large":
        write_constant(sys.argv[2], "gui/style/LargePictures.h", "kLargePictures", make_large_archive())
        return
    if sys.argv[1] == "--pictures":
        folder = pathlib.Path(sys.argv[2])
        for _, name, picture, footer in draw_all():
            (folder / f"{name}.tga").write_bytes(picture.to_tga(footer))
        return
    write_constant(sys.argv[1], "io/module/EmbeddedArchive.h", "kEmbeddedArchive", make_archive())


main()
