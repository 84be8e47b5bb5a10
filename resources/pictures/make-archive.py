#!/usr/bin/env python3
"""Draws the pictures that live inside the library and writes them as its resource archive.

    make-archive.py ARCHIVE.cpp          the archive as a C++ constant, for the build
    make-archive.py --pictures FOLDER    each picture as a TGA file, to look at
"""
import math
import pathlib
import struct
import sys

INDEX_LENGTH = 1736

WHITE = (255, 255, 255)
GREY = (150, 156, 164)
DARK = (24, 28, 34)
BLUE = (72, 156, 232)


class Picture:
    """Pixels with straight alpha; the shapes painted on them tell a point's distance to their edge."""

    def __init__(self, width, height):
        self.width, self.height = width, height
        self.pixels = [(0, 0, 0, 0)] * (width * height)

    def paint(self, shape, colour, opacity=1):
        for i, below in enumerate(self.pixels):
            x, y = i % self.width + 0.5, i // self.width + 0.5
            alpha = min(max(0.5 - shape(x, y), 0), 1) * opacity
            if alpha > 0:
                above = colour(x, y) if callable(colour) else colour
                rest = below[3] * (1 - alpha)
                total = alpha + rest
                mixed = [(a * alpha + b * rest) / total for a, b in zip(above, below)]
                self.pixels[i] = (*mixed, total)

    def colour_at(self, i):
        """An empty pixel takes the colour of the shapes beside it: stretching blends it into their edges."""
        if self.pixels[i][3] > 0:
            return self.pixels[i][:3]
        x, y = i % self.width, i // self.width
        near = [self.pixels[row * self.width + column]
                for row in range(max(y - 1, 0), min(y + 2, self.height))
                for column in range(max(x - 1, 0), min(x + 2, self.width))]
        total = sum(pixel[3] for pixel in near) or 1
        return [sum(pixel[channel] * pixel[3] for pixel in near) / total for channel in range(3)]

    def to_tga(self, footer):
        """32 bits for each pixel, from the top down."""
        header = struct.pack("<3B5x4H2B", 0, 0, 2, 0, 0, self.width, self.height, 32, 0x28)
        colours = (self.colour_at(i) for i in range(len(self.pixels)))
        pixels = bytes(round(value) for (r, g, b), (*_, a) in zip(colours, self.pixels)
                       for value in (b, g, r, a * 255))
        return header + pixels + (bytes(8) + b"TRUEVISION-XFILE.\0" if footer else b"")


def disc(x0, y0, radius):
    return lambda x, y: math.hypot(x - x0, y - y0) - radius


def rounded_box(left, top, right, bottom, radius):
    def distance(x, y):
        dx = abs(x - (left + right) / 2) - (right - left) / 2 + radius
        dy = abs(y - (top + bottom) / 2) - (bottom - top) / 2 + radius
        return math.hypot(max(dx, 0), max(dy, 0)) + min(max(dx, dy), 0) - radius
    return distance


def stroke(points, width):
    def to_line(x, y, a, b):
        dx, dy = b[0] - a[0], b[1] - a[1]
        along = ((x - a[0]) * dx + (y - a[1]) * dy) / (dx * dx + dy * dy)
        along = min(max(along, 0), 1)
        return math.hypot(x - a[0] - along * dx, y - a[1] - along * dy)
    return lambda x, y: min(to_line(x, y, a, b) for a, b in zip(points, points[1:])) - width / 2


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
    """Strongly coloured, since the editor turns the hue to that of the band."""
    picture = Picture(19, 19)
    picture.paint(disc(9.5, 9.5, 9), DARK, 0.55)
    picture.paint(disc(9.5, 9.5, 8), lambda x, y: (236 - 6 * y, 70 - 2 * y, 60 - 2 * y))
    if len(number) == 1:
        write(picture, number, 7.5, 6.5, 1, 1, WHITE, 1.4)
    elif number:
        write(picture, number, 4.7, 6.5, 0.9, 1, WHITE, 1.3)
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
    index, data = "", b""
    for element, name, picture, footer in draw_all():
        tga = picture.to_tga(footer)
        index += f'<{element} id="{name}" offset="{len(data)}" size="{len(tga)}"/>'
        data += tga
    index += '<xresource id="ystyle" filename="ystyle.yrf"/>'
    index = f"<solution><resources>{index}</resources></solution>"
    assert len(index) <= INDEX_LENGTH
    return struct.pack("<3i", 0, INDEX_LENGTH, len(data)) + index.encode().ljust(INDEX_LENGTH) + data


def main():
    if sys.argv[1] == "--pictures":
        folder = pathlib.Path(sys.argv[2])
        for _, name, picture, footer in draw_all():
            (folder / f"{name}.tga").write_bytes(picture.to_tga(footer))
        return
    archive = make_archive()
    lines = [",".join(map(str, archive[i:i + 32])) for i in range(0, len(archive), 32)]
    pathlib.Path(sys.argv[1]).write_text(
        '#include "io/module/EmbeddedArchive.h"\n\n'
        f"const unsigned char kEmbeddedArchive[] = {{\n" + ",\n".join(lines) + "};\n"
        "const int kEmbeddedArchiveSize = sizeof kEmbeddedArchive;\n")


main()
