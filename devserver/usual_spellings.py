#!/usr/bin/env python3
"""Lists how the words of the dictionary are usually written, by their sound: usual_spellings.py <edict> <list of words> <everyday words> <MeCab's texts> <list>
Each row is <kana>, <spelling>, <JLPT level>, and what must follow the stem of a verb. The level is 0 for words that are in no list for learners. Names and
particles have "name" and "particle" there."""
import ctypes
import sys
from pathlib import Path

from segmentation import ROUGH
from words import HIRAGANA, KANJI, MODELS, Known, entries, hiragana, lines


def levels(file, column):
    rows = [line.split("|") for line in Path(file).read_text().splitlines() if line[0] != "#"]
    return {row[0] if column == 1 else (row[0], row[1]): int(row[column]) for row in rows if row[column]}


def endings(known, part, model):
    """What may follow the stem of a verb: 書きます and 書いた, but not 書います."""
    if not part.startswith("v5"):
        return {""}
    ends = {form.text[len(model) - 1:]: form.state for form in known.forms[model] if len(form.text) >= len(model)}
    return {end + after for end, state in ends.items() for after in (("で", "だ") if end == "ん" or part == "v5g" else ("て", "た", "ち", "と") if state == "連用タ接続" else [""])}


def usual_spellings(found, known, taught, easy):
    """The level and endings of each kana and spelling. Of words that inflect, it is the stem: 食べ for 食べる."""
    words, after = {}, {part: endings(known, part, model) for part, model in {**MODELS, "v5k-s": "行く"}.items()}
    for one in found:
        level = taught.get((one.term, one.reading)) or one.common and easy.get(one.term) or one.in_kana and easy.get(one.reading) or 5 * (one.part == "num" and one.common)
        if not HIRAGANA.match(one.reading) or one.odd or not (one.usual or level):
            continue
        term, reading, ends = one.term, one.reading, {""}
        if one.part.startswith(("v1", "v5", "vk", "adj-i")) and len(reading) > 1 and term[-1] == reading[-1]:
            term, reading, ends = term[:-1], reading[:-1], after.get(one.part, ends)
        if one.part == "adj-i" and level and reading[-1:] in ROUGH:  # うめえ for うまい
            words |= {(rough, rough): (5, {""}) for rough in (reading[:-1] + ROUGH[reading[-1]] + end for end in "えー")}
        stems = [(written, reading) for written in ({term, reading} if one.in_kana else {term})] + [(term, stem) for stem in ("き", "こ") if one.part == "vk"]
        for written, kana in stems:
            known_level, known_ends = words.get((kana, written), (0, set()))
            words[kana, written] = max(known_level, level, taught.get((written, kana), 0)), known_ends | ends
    return words


def names(folder):
    """Only those that the language model knows, since most are rare."""
    library = ctypes.CDLL("libkkc.so.2")
    library.kkc_language_model_load.restype = library.kkc_language_model_get.restype = ctypes.c_void_p
    library.kkc_language_model_get.argtypes = ctypes.c_void_p, ctypes.c_char_p, ctypes.c_char_p
    model = library.kkc_language_model_load(b"sorted3", None)
    rows = (line.split(",") for line in lines(Path(folder) / "Noun.name.csv"))
    found = {(hiragana(row[11]), row[0]) for row in rows if row[6] == "人名" and KANJI.search(row[0])}
    return {(kana, name) for kana, name in found if library.kkc_language_model_get(model, kana.encode(), name.encode())}


if __name__ == "__main__":
    words_file, list_file, everyday_file, folder, spellings = sys.argv[1:]
    known = Known(folder)
    words = usual_spellings(entries(words_file, known), known, levels(list_file, 2), levels(everyday_file, 1))
    words = {name: ("name", {""}) for name in names(folder)} | words
    for word in known.words:
        if word.kind == "接尾":  # 中 [じゅう], and what counts something
            spelling = hiragana(word.reading), word.text
            level = words.get(spelling, (0,))[0]
            words[spelling] = (level if level == "name" else max(level, 3 * (word.kind2 == "助数詞"))), {""}
    words |= {(form.text, form.text): ("particle" if form.part == "助詞" else 5, {""}) for form in sorted(known.every) if form.part in ("助詞", "助動詞") and HIRAGANA.match(form.text)}
    rows = (f"{kana}\t{written}\t{level}\t{'' if '' in ends else ' '.join(sorted(ends))}\n" for (kana, written), (level, ends) in sorted(words.items()))
    Path(spellings).write_text("".join(rows))
