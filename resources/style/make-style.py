#!/usr/bin/env python3
"""Draws the style "Default" and packs it with its fonts.

    make-style.py FONT_FOLDER STYLE.cpp STYLE.yrf     as a C++ constant, and as a file

look.py names the colours and measures, definition.py says how each control is painted, and parts.py, icons.py and
pointers.py draw the pictures.
"""
import pathlib
import sys
from xml.etree import ElementTree

sys.path.append(str(pathlib.Path(__file__).resolve().parent.parent / "pictures"))

import definition
import icons
import look
import parts
import pointers
from packing import Archive, write_constant


def make_style(font_folder):
    archive = Archive()
    growing = {**parts.draw_marks(),
               **{f"icon{name}": picture for name, picture in icons.draw_icons().items()},
               **{f"bitmap{name}": picture for name, picture in icons.draw_message_pictures().items()}}
    for name, picture in (parts.draw_parts() | growing).items():
        archive.add(name, picture.to_tga())
    for name, picture in growing.items():
        archive.add(f"{name}@2x", picture.doubled().to_tga(packed=True))
    for name, (picture, x, y) in pointers.draw_pointers().items():
        archive.add(f"cursor{name}", picture.to_tga(), hotx=x, hoty=y, minalpha=128)
    for face in sorted({face for face, _ in look.FONTS.values()}):
        archive.add(face, (font_folder / f"{face}.otf").read_bytes())

    root = definition.style()
    root.append(ElementTree.fromstring(f"<resources>{archive.listing}</resources>"))
    ElementTree.indent(root)
    return archive.pack(ElementTree.tostring(root, encoding="unicode"))


def main():
    if len(sys.argv) != 4:
        sys.exit(__doc__)
    style = make_style(pathlib.Path(sys.argv[1]))
    write_constant(sys.argv[2], "gui/style/BuiltInStyle.h", "kBuiltInStyle", style)
    pathlib.Path(sys.argv[3]).write_bytes(style)


main()
