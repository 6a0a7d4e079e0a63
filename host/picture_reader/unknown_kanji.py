#!/usr/bin/env python3
"""Writes unknown_kanji.h, the kanji of words in use that Tesseract's model lacks: unknown_kanji.py <dictionary> <jpn.traineddata>
The dictionary is that of the development server, build/release/bin/dictionaries/dictionary.sqlite."""
import sqlite3
import struct
import sys
import textwrap
from pathlib import Path

HERE = Path(__file__).parent
sys.path.insert(0, str(HERE.parent.parent / "devserver"))
from language_model import LanguageModel
from tales import TALES

LETTERS = 21  # the part of the file that lists the letters of the model


def known_letters(path):
    data = Path(path).read_bytes()
    count, = struct.unpack_from("<i", data)
    starts = struct.unpack_from(f"<{count}q", data, 4)
    end = min([start for start in starts if start > starts[LETTERS]] + [len(data)])
    return {row.split(" ")[0] for row in data[starts[LETTERS]:end].decode().splitlines()[1:]}


dictionary, model = sys.argv[1:]
known, language = known_letters(model), LanguageModel()
letters = set("".join(TALES))
for term, reading, common in sqlite3.connect(dictionary).execute("select term, reading, common from entries"):
    if common or language.knows(reading, term):
        letters.update(term)
unknown = "".join(sorted(letter for letter in letters - known if "一" <= letter <= "鿿"))
(HERE / "unknown_kanji.h").write_text(f"""#pragma once

/// Kanji of words in use that Tesseract's Japanese model lacks. Written by unknown_kanji.py.
static constexpr auto unknownKanji =
""" + "\n".join(f'    "{row}"' for row in textwrap.wrap(unknown, 45)) + ";\n")
