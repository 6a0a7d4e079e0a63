#!/usr/bin/env python3
"""Copies the fonts with the glyphs of 戸 and 戶 swapped, since they draw each other's: correct_fonts.py <from> <to>
The licence asks for another name of changed fonts. It has the same length, so that nothing moves in the files."""
import shutil
import struct
import sys
from pathlib import Path

NAMES = {"Pretendard JP": "Quelta Gothic", "PretendardJP": "QueltaGothic"}


def glyph_of(font, letter):
    """Position of the letter's glyph number in the character map: first letter, last letter, glyph of the first."""
    only = struct.pack(">II", ord(letter), ord(letter))
    if font.count(only) != 1:
        raise ValueError(f"{letter} isn't mapped as expected")
    return font.index(only) + len(only)


def corrected(font):
    font = bytearray(font)
    one, other = glyph_of(font, "戸"), glyph_of(font, "戶")
    font[one:one + 4], font[other:other + 4] = font[other:other + 4], font[one:one + 4]
    for name, ours in NAMES.items():
        for encoding in "ascii", "utf-16-be":
            font = font.replace(name.encode(encoding), ours.encode(encoding))
    return font


if __name__ == "__main__":
    source, target = map(Path, sys.argv[1:])
    shutil.copytree(source, target, ignore=shutil.ignore_patterns("*.otf"), dirs_exist_ok=True)
    for file in source.glob("*.otf"):
        copy = target / file.name.replace("PretendardJP", "QueltaGothic")
        copy.write_bytes(corrected(file.read_bytes()))
        shutil.copystat(file, copy)  # so that the system's font cache stays valid
