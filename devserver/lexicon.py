#!/usr/bin/env python3
"""Lists the words of the dictionary by the morphemes that MeCab makes of them, so that texts can be split into words: lexicon.py <dictionary> <list>
Each row is <lemmas>, <term>, <reading>, <as it is usually written>; a single lemma has its reading. Of several terms for the same morphemes, the most usual one comes first."""
import ctypes
import re
import sqlite3
import sys
import unicodedata
from pathlib import Path
from typing import NamedTuple

from collocations import COLLOCATIONS, IDIOMS as WHOLE
from words import KANJI, definitions, hiragana

NOUNS = ("n", "vs", "adj-na", "adj-no", "n-adv", "n-t", "pn", "num", "adv", "adv-to")
IDIOMS = set(WHOLE)
GRAMMAR, FORMAL = ("助詞", "助動詞"), ("事", "物", "方", "訳", "筈", "様", "所")
LIKELY = 5  # ways to read a term
WIDE = str.maketrans({chr(code): chr(code + 0xfee0) for code in range(ord("!"), ord("~") + 1)})


class Morpheme(NamedTuple):
    text: str
    part: str
    kind: str
    lemma: str
    lemma_reading: str
    reading: str
    base_reading: str

    @property
    def is_able(self):
        """Whether it is a form of another verb, as 使える of 使う."""
        return self.part == "動詞" and self.base_reading != self.lemma_reading and self.base_reading[-2:-1] in set("えけげせてねべめれ")



def key(morphemes):
    lemmas = [one.lemma.partition("-")[0] for one in morphemes]
    return " ".join(lemmas) if lemmas[1:] else f"{lemmas[0]}/{morphemes[0].lemma_reading}"


def keys(morphemes):
    """Who speaks often leaves out particles: 風邪ひいた."""
    yield key(morphemes)
    if len(morphemes) == 3 and morphemes[1].text in "をが" and morphemes[2].part in ("動詞", "形容詞"):
        yield key([morphemes[0], morphemes[2]])


class Tagger:
    def __init__(self):
        self.library = ctypes.CDLL("libmecab.so.2")
        self.library.mecab_new2.restype = ctypes.c_void_p
        self.library.mecab_nbest_sparse_tostr.restype = ctypes.c_char_p
        self.library.mecab_nbest_sparse_tostr.argtypes = ctypes.c_void_p, ctypes.c_size_t, ctypes.c_char_p
        self.tagger = self.library.mecab_new2(b"-r /dev/null -d /var/lib/mecab/dic/unidic -O verbose")

    def likely(self, text, count):
        """The likeliest ways to split a text."""
        for path in self.library.mecab_nbest_sparse_tostr(self.tagger, count, text.encode()).decode().split("EOS\n")[:-1]:
            rows = (dict(field.partition(":")[::2] for field in line.split("\t")) for line in path.splitlines())
            yield [Morpheme(row["surface"], row["pos1"], row["pos2"], row.get("lemma", ""), hiragana(row.get("lForm", "")), hiragana(row.get("kana", "")), hiragana(row.get("kanaBase", ""))) for row in rows]


def plain(kana):
    """Without what changes in compounds: がっこう is がく and こう."""
    return "".join(letter for letter in unicodedata.normalize("NFD", hiragana(kana)) if not unicodedata.combining(letter)).replace("っ", "つ")


def notions(texts):
    """What English texts are about: the beginnings of their longer words, so that "economy" and "economic" are the same."""
    return {word[:5] for text in texts for word in re.findall("[a-z]{3,}", text)}


class Lexicon:
    def __init__(self, entries, easy):
        self.easy, self.common = easy, {entry["term"] for entry in entries if entry["common"] or entry["taught"]}
        self.notions = {}
        for entry in entries:
            self.notions.setdefault(entry["term"], notions(definitions(entry["line"])[:3]))

    def is_whole(self, entry, morphemes):
        """Whether a term of several morphemes is rather learnt as one word, unlike 経済対策 and 手紙を出す. The dictionary doesn't speak of both parts of 正面衝突, a head-on collision."""
        term, codes = entry["term"], re.search(r" /\((?:\w+\) \()*((?:exp,)?[a-z0-9-]+)", entry["line"])
        code, is_known = codes[1] if codes else "", bool(entry["taught"]) or term in self.easy or entry["reading"] in self.easy
        if morphemes[0].part in GRAMMAR or morphemes[0].lemma in FORMAL:
            return morphemes[-1].part in GRAMMAR and code.startswith("exp") | code.startswith("adv") | bool(entry["common"])
        if {term, entry["reading"]} & IDIOMS or entry["taught"]:
            return True
        if any(one.part in GRAMMAR for one in morphemes) or code.startswith("exp"):
            is_said = code in ("adv", "conj", "int", "pn", "adj-pn", "adj-i") or code.startswith("exp,v") and entry["common"]
            return is_said and is_known or code.startswith("exp,v") and bool(entry["common"])
        if is_known:
            return True
        if morphemes[0].text in ("お", "ご", "御") or morphemes[-1].part == "動詞" and morphemes[-1].kind == "非自立可能" and not entry["common"]:
            return False
        whole, parts = notions(definitions(entry["line"])), [one.text for one in morphemes]
        is_two_words = len(parts) == 2 and all(len(part) > 1 and part in self.common and self.notions[part] & whole for part in parts)
        return not is_two_words and (entry["common"] or len(term) > 2)


if __name__ == "__main__":
    database, file = sys.argv[1:]
    data = sqlite3.connect(database)
    data.row_factory = sqlite3.Row
    entries = data.execute("select term, reading, common, taught, inKana, line from entries order by rowid").fetchall()
    easy = {term.partition("/")[0] for term, in data.execute("select term from everyday")}
    lexicon, tagger, rows = Lexicon(entries, easy), Tagger(), []
    for entry in entries:
        term, reading = entry["term"], entry["reading"]
        usual = entry["taught"] or (reading if entry["inKana"] else term)
        if entry["taught"] and KANJI.search(term):
            rows.append("\t".join((f"={term}", term, reading, usual)) + "\n")
        for text in {term: None, reading: None} if entry["inKana"] else [term]:
            likely = [one for one in tagger.likely(text.translate(WIDE), LIKELY) if one and plain("".join(part.reading for part in one)) == plain(reading)]
            for morphemes in likely[:2]:
                is_word = entry["taught"] or not morphemes[0].is_able if len(morphemes) == 1 else lexicon.is_whole(entry, morphemes)
                shown = "" if len(morphemes) > 1 and (morphemes[0].part in GRAMMAR or morphemes[0].lemma in FORMAL) else usual
                rows += ["\t".join((text, term, reading, shown)) + "\n" for text in keys(morphemes)] * bool(is_word)
    usual = {}
    for entry in reversed(entries):
        written = [entry["reading"]] * entry["inKana"] + [entry["term"], f"{entry['term']}/{entry['reading']}"]
        usual |= dict.fromkeys(written, (entry["term"], entry["reading"]))
    categories = {}
    for term, category in data.execute("select term, category from words where part like 'noun%'"):
        categories.setdefault(category, []).append(term)
    for verb, _, *nouns in map(str.split, COLLOCATIONS.strip().splitlines()):
        term, reading = usual[verb]
        rows += ["\t".join((f"{one.partition('/')[0]}>{reading}", term, reading, term)) + "\n" for noun in nouns for one in categories.get(noun, [noun])]
    Path(file).write_text("".join(dict.fromkeys(rows)))
