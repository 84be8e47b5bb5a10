#!/usr/bin/env python3
"""Writes src/core/text/WordRanges.inc: the letters, marks and digits behind ASCII, of which words are made.

The database of Unicode 3.2 is frozen, so the table never changes with the Python that runs this. What it has not
assigned yet counts with the letters around it.
"""
import pathlib
from unicodedata import ucd_3_2_0 as unicode

ranges = []
is_open = False
for code in range(0x80, 0x10000):
    category = unicode.category(chr(code))
    if category[0] in "LMN":
        if is_open:
            ranges[-1][1] = code
        else:
            ranges.append([code, code])
            is_open = True
    elif category != "Cn":
        is_open = False

target = pathlib.Path(__file__).parents[2] / "src/core/text/WordRanges.inc"
with target.open("w") as file:
    file.write("// Made by resources/text/make-word-ranges.py.\n")
    for start in range(0, len(ranges), 6):
        file.write(" ".join(f"{{0x{first:04X}, 0x{last:04X}}}," for first, last in ranges[start:start + 6]) + "\n")
