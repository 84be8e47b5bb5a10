#!/usr/bin/env python3
"""Packs the alpha of a picture into the stream that alpha masks are loaded from.

    make-mask.py PICTURE.tga MASK        the picture has 32 bits and no compression
"""
import pathlib
import struct
import sys

from drawing import Picture
from packing import write_constant

TILE = 16


def read_alpha(picture):
    """Rows of alpha, the top one first."""
    id_length, colour_map, kind = picture[:3]
    width, height, bits, descriptor = struct.unpack_from("<HHBB", picture, 12)
    if (colour_map, kind, bits) != (0, 2, 32):
        sys.exit("The picture must have 32 bits for each pixel and no compression.")
    start = 18 + id_length
    rows = [picture[start + 4 * width * y + 3:start + 4 * width * (y + 1):4] for y in range(height)]
    return rows if descriptor & 0x20 else rows[::-1]


def pack(rows):
    width, height = len(rows[0]), len(rows)
    across, down = (width + TILE - 1) // TILE, (height + TILE - 1) // TILE
    stream = struct.pack("<IIHHII", width, height, across, down, 0, 0)
    for top in range(0, height, TILE):
        for left in range(0, width, TILE):
            part = [row[left:left + TILE] for row in rows[top:top + TILE]]
            values = {value for row in part for value in row}
            if len(values) == 1:
                stream += struct.pack("<II", 0, values.pop())
            else:
                tile = b"".join(bytes(row).ljust(TILE, b"\0") for row in part)
                stream += struct.pack("<I", 1) + tile.ljust(TILE * TILE, b"\0")
    return stream + b"MASK"


def write_icons(header, icons, usage):
    """One C++ file for each icon, where the program's arguments say. An icon gives its width, height and shape.

    The same icon in twice the size follows it, for zooms that enlarge it.
    """
    if len(sys.argv) != 1 + len(icons):
        sys.exit(usage)
    for path, (name, draw) in zip(sys.argv[1:], icons.items()):
        width, height, shape = draw()
        picture = Picture(width, height)
        picture.paint(shape, (255, 255, 255))
        masks = (pack(read_alpha(drawn.to_tga())) for drawn in (picture, picture.doubled()))
        write_constant(path, header, name, b"".join(masks))


if __name__ == "__main__":
    if len(sys.argv) != 3:
        sys.exit(__doc__)
    rows = read_alpha(pathlib.Path(sys.argv[1]).read_bytes())
    pathlib.Path(sys.argv[2]).write_bytes(pack(rows))
