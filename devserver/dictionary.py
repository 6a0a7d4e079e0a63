#!/usr/bin/env python3
"""Makes the tables `entries` and `kanji` of Debian's dictionary files: dictionary.py <edict> <kanjidic> <database>"""
import re
import sqlite3
import sys
import uuid
from pathlib import Path


def lines(file):
    return Path(file).read_text("euc-jp", errors="replace").splitlines()


def entries(file):
    """An entry's identifier comes from its texts, so that a new edition of the dictionary leaves the learners' words alone."""
    for line in lines(file)[1:]:
        head, found, _ = line.partition(" /")
        term, _, reading = head.removesuffix("]").partition(" [")
        reading = reading or term
        if found:
            yield str(uuid.uuid5(uuid.UUID(int=0), f"{term}:{reading}")), term, reading, "/(P)/" in line, line


def level(line):
    """The file has four levels, of which the second became N2 and N3; the kanji in common use went to N3."""
    old = re.search(r" J([1-4]) ", line)
    if not old or old[1] == "1":
        return old and 1
    return {"4": 5, "3": 4, "2": 3 if re.search(r" F[1-6]\d\d ", line) else 2}[old[1]]


def kanji(file):
    return ((line[0], level(line), line) for line in lines(file) if " U" in line)


if __name__ == "__main__":
    words_file, kanji_file, database = sys.argv[1:]
    Path(database).unlink(missing_ok=True)
    with sqlite3.connect(database) as data:
        data.execute("create table entries (id text, term text, reading text, common integer, line text)")
        data.execute("create table kanji (character text primary key, jlptLevel integer, line text)")
        data.executemany("insert into entries values (?, ?, ?, ?, ?)", entries(words_file))
        data.executemany("insert or ignore into kanji values (?, ?, ?)", kanji(kanji_file))
        for column in "id", "term", "reading":
            data.execute(f"create index {column}s on entries ({column})")
