#!/usr/bin/env python3
"""Writes src/core/text/LetterFolds.inc: letters with accents and the base letter that comparisons take for them.

The database of Unicode 3.2 is frozen, so the table never changes with the Python that runs this.
"""
import pathlib
from unicodedata import ucd_3_2_0 as unicode

HANGUL_SYLLABLES = range(0xAC00, 0xD7A4)


def decompose(character):
    """The canonical mapping of the character itself, without compatibility forms."""
    mapping = unicode.decomposition(character)
    return "" if mapping.startswith("<") else [int(code, 16) for code in mapping.split()]


rows = [
    (code, ord(unicode.normalize("NFD", chr(code))[0]))
    for code in range(0xC0, 0x10000)
    if code not in HANGUL_SYLLABLES and len(decompose(chr(code))) >= 2 and code != 0x344
]
assert len(rows) == 988, len(rows)

target = pathlib.Path(__file__).parents[2] / "src/core/text/LetterFolds.inc"
with target.open("w") as file:
    file.write("// Made by resources/text/make-letter-folds.py.\n")
    for start in range(0, len(rows), 6):
        file.write(" ".join(f"{{0x{code:04X}, 0x{base:04X}}}," for code, base in rows[start:start + 6]) + "\n")
