#!/usr/bin/env python3
"""Teaches MeCab how words sound, so that it finds them in texts without kanji: sounds.py <dictionary> <folder>
Of each word MeCab then tells how it is usually written, its tokens for the language model, its stem, what it often stands with, "name" if people are called so, "particle", or "helper" if it may be grammar behind others, its form, how well learners know it, unless it is grammar, a number that all its spellings share, and "kanji" if everyday nouns are seldom written in kana."""
import csv
import re
import sqlite3
import sys
from collections import defaultdict
from math import log
from os.path import commonprefix
from pathlib import Path
from unicodedata import normalize

from collocations import COMPANY
from language_model import LanguageModel
from lexicon import UNIDIC, Words, as_spoken, run_indexer, things_said_of
from tales import TALES
from words import HIRAGANA, KANJI, hiragana

TEXT, LEFT, RIGHT, COST, PART, KIND, DETAIL, INFLECTION, FORM, LEMMA_READING, LEMMA, BASE, READING, BASE_READING = 0, 1, 2, 3, 4, 5, 6, 8, 9, 10, 11, 14, 24, 25  # of MeCab
GRAMMAR = "助詞", "助動詞", "補助記号", "空白", "記号"
ADDED = "接頭辞", "接尾辞"
FORMAL = {"わけ", "とこ", "ところ", "ほう", "こと", "もの", "とおり", "いけ"}  # grammar behind verbs
MODELS = "病院", "さようなら"  # words that MeCab has only in parts stand where these do
HOURS, MONTHS = ([number + unit for number in "一 二 三 四 五 六 七 八 九 十 十一 十二".split()] for unit in "時月")
DAYS = "一日 二日 三日 四日 六日 七日 八日 九日 十日 二十日".split()  # いつか is rather some day than 五日
SPOKEN, SHORT = 1500, {"とく", "どく", "ちゃう", "じゃう"}  # し とい て, which the language model lacks
SELDOM = 0.9  # by how much more kanji are likelier than kana
TALE = 500  # how usual the words of tales are at least
PER_WORD, PER_WHOLE, PER_CRY, PER_NAME, PER_LOANWORD = 500, 1500, -3000, 5000, 3000  # what words cost; MeCab prefers low costs
PHRASE, NUMBER, POLITE, LOANWORD, RARE, DIGIT = map(re.compile, ("(.+?)([がをに])(.+)", "[一二三四五六七八九十百千万０-９]", "[おご御]", "[ァ-ヺー]+$", "命令形|語幹", "[0-9０-９]"))


def usual_words(words):
    """The words of the dictionary by their spelling and reading, and how many are more usual."""
    found, tales = {}, {tuple(word.split("/")) for word in TALES}
    for rank, word in enumerate(words):
        reading = hiragana(word.reading)
        if {(word.term,), (word.term, reading)} & tales or word.taught and word.is_in_kana:
            rank = min(rank, TALE)
        found.setdefault((word.term, reading), (rank, word))
        if word.usual == word.reading:
            found.setdefault((reading, reading), (rank, word))
    return found


def companies(data, words):
    """What each word often stands with: 橋 for 渡る, 上に for 置く, 紙 for 枚, and 気に for 入る. Those with ~ need no particle that tells what the verb does with them."""
    found = defaultdict(set)
    for verb, particle, nouns in things_said_of(data):
        found[verb] |= {noun + particle.strip("がを") for noun in nouns}
    for word in words:
        if word.is_phrase and word.inflects and word.is_known and (parts := PHRASE.match(word.term)):
            found[parts[3]].add(parts[1] + parts[2].strip("がを"))
    for word, *others in map(str.split, COMPANY.strip().splitlines()):
        found[word] |= {way.replace("HOUR", hour) for other in others for hour in HOURS for way in (other, other + "~")}
    for noun in found["本"] - {"本"}:
        found[noun] |= {"日本の", "日本に"}  # at least as often as 二本の
    for day in DAYS:
        found[day] |= {"月", *MONTHS}
    return found


def readings_of_kanji(data):
    """How each kanji is read in words, such as ぽん and ほっ for 本."""
    found = {}
    for character, line in data.execute("select character, line from kanji"):
        readings = {hiragana(one).partition(".")[0].strip("-") for one in line.split(" ") if HIRAGANA.match(hiragana(one)[:1])}
        readings |= {one[:-1] + "っ" for one in readings if one[1:] and one[-1] in "くきつち"}
        found[character] = readings | {normalize("NFC", one[0] + mark) + one[1:] for one in readings for mark in "\u3099\u309a" if len(normalize("NFC", one[0] + mark)) == 1}
    return found


def partly_in_kanji(written, sound, readings):
    """How learners who know few kanji write a word: 日よう and にち曜 for 日曜."""
    if not written:
        return {""} if not sound else set()
    letter, rest = written[0], written[1:]
    return {here + behind for reading in readings.get(letter, {letter}) if sound.startswith(reading)
            for behind in partly_in_kanji(rest, sound[len(reading):], readings) for here in {letter, reading}}


def price(rank):
    return 1000 * log(rank / 1000 + 1) + PER_WORD


def form_of(row):
    """Its stem for ます is none for て, as that of 買う, but of 話す and 食べる."""
    is_other = row[FORM] == "連用形-一般" and re.match("五段-[^サ]", row[INFLECTION])
    return "cry" if row[PART] == "感動詞" else "連用形-五段" if is_other else row[FORM].strip("*")


def is_potential(row):
    """Whether it is a form of another verb: 使える."""
    return row[PART] == "動詞" and row[BASE][-2:] != row[LEMMA][-1:] and row[BASE][:-2] == row[LEMMA][:-1] and row[BASE_READING] != row[LEMMA_READING]


class Sounds:
    def __init__(self, data):
        words = Words(data).all
        self.words, self.company, self.model, self.models, self.rows = usual_words(words), companies(data, words), LanguageModel(), {}, {}
        self.readings = readings_of_kanji(data)
        entries = data.execute("select term, reading, jlptLevel, (select rowid from entries where id = e.lexeme) from entries e order by rowid desc").fetchall()
        self.levels = {(term, hiragana(reading)): level for term, reading, level, _ in entries}
        self.lexemes = {(term, hiragana(reading)): lexeme for term, reading, _, lexeme in entries}

    def level(self, word, row=None):
        """How well learners know a word as it sounds here: 本 isn't ぼん, and 早い no はや."""
        if row and (row[PART] in ADDED or row[KIND] == "数詞"):
            return ""
        if row and is_potential(row):
            return self.levels.get((row[LEMMA], hiragana(row[LEMMA_READING])), 0) if row[LEMMA] != "来る" else 0  # これ is hardly 来れ
        if not word.is_known or row and (hiragana(word.reading) != hiragana(row[BASE_READING]) or RARE.match(row[FORM])):
            return 0
        return self.levels[word.term, hiragana(word.reading)]

    def lexeme(self, word, row=None):
        term, reading = (row[LEMMA], row[LEMMA_READING]) if row and is_potential(row) else (word.term, word.reading)
        return self.lexemes.get((term, hiragana(reading)), "")

    def tokens(self, written, reading, base):
        """The language model has the endings of words apart, but not those of する, and う of しよう."""
        if written == "する":
            return [self.model.id(written, written)]
        stem = written if not base else commonprefix([written, base[:-1]]) or written[0]
        ending = written[len(stem):]
        parts = [(reading[:len(reading) - len(ending)], stem), (ending, ending)]
        if ending[1:] and ending.endswith("う"):
            parts[1:] = [(ending[:-1], ending[:-1]), ("う", "う")]
        return [self.model.id(*part) or self.model.id(part[0], part[0]) for part in parts if part[1]]

    def is_seldom_in_kana(self, sound, written):
        in_kanji, in_kana = (self.model.likelihood(self.model.id(sound, way)) for way in (written, sound))
        return in_kanji > in_kana + SELDOM

    def add(self, sound, written, place, cost, base="", base_reading="", inflects=False, kind="", form="", level="", lexeme="", spelt=""):
        """Of several spellings of the same word, the cheapest stays, with the tokens that texts have most. Parts of a text may have kanji already."""
        ways = [(written, base_reading if written == sound else base), (spelt or written, base_reading if spelt == sound else base)]
        tokens = max((self.tokens(way, sound, basis if inflects else "") for way, basis in ways), key=lambda ids: sum(map(self.model.likelihood, ids)))
        company = self.company.get(f"{base}/{base_reading}", self.company.get(base, ())) if base else ()
        is_kanji = level in (4, 5) and not inflects and self.is_seldom_in_kana(sound, written)
        word = written, " ".join(map(str, tokens)), base[:-1] if inflects else base or written, " ".join(sorted(company)), kind, form, str(level), str(lexeme), "kanji" * is_kanji
        surfaces = partly_in_kanji(written, sound, self.readings) if level and len(written) > 1 else set()
        for surface in sorted(surfaces | {sound, written}):
            key = surface, place, lexeme and (lexeme, bool(KANJI.search(written))) or word[2]
            if key not in self.rows or cost < self.rows[key][0]:
                self.rows[key] = int(cost), word

    def word_of(self, row):
        """The dictionary's word of a row: also 本 of ぼん, and 訳 of わけ."""
        base, reading, lemma_reading = row[BASE], hiragana(row[BASE_READING]), hiragana(row[LEMMA_READING])
        found = self.words.get((base, reading))
        if not found and row[INFLECTION] == "*":
            found = self.words.get((base, lemma_reading))
        if not found and (HIRAGANA.match(base) or is_potential(row) and base != "行ける"):  # 食べてはいけません
            found = self.words.get((row[LEMMA].partition("-")[0], lemma_reading))
        return found

    def add_words_of_mecab(self):
        for row in csv.reader(open(UNIDIC[0])):
            written, base, inflects = row[TEXT], row[BASE], row[INFLECTION] != "*"
            place, cost = (row[LEFT], row[RIGHT]), int(row[COST])
            if row[PART] in GRAMMAR:
                self.add(written, written, place, cost - SPOKEN * (base in SHORT), base, base, inflects, "particle" * (row[PART] == "助詞"))
                continue
            reading, sound = hiragana(row[BASE_READING]), hiragana(row[READING]) if KANJI.search(written) else written
            if (found := self.word_of(row)) and not DIGIT.match(written):
                rank, word = found
                is_word = reading == hiragana(word.reading) or row[PART] == "動詞"
                if written not in FORMAL and row[PART] != "感動詞" and base == reading and is_word and word.usual != hiragana(word.reading):
                    continue  # やま would be another word than 山, and はなせる than 話せる
                usual = sound if word.usual == word.reading else written
                self.add(sound, usual, place, cost / 2 + price(rank), base, reading, inflects, "helper" * (row[KIND] == "非自立可能"), form_of(row), self.level(word, row), self.lexeme(word, row), sound if word.is_in_kana and row[PART] == "動詞" and usual == written else written)
                if LOANWORD.match(written) and written == word.usual:  # らーめん
                    self.add(hiragana(sound), written, place, cost / 2 + price(rank) + PER_LOANWORD, base, reading, level=self.level(word), lexeme=self.lexeme(word))
            if row[DETAIL] == "人名" and written != sound and self.model.id(sound, written):
                self.add(sound, written, place, cost / 2 + PER_NAME, kind="name", level=0)
            if written in MODELS:
                self.models[written] = place

    def add_wholes(self):
        """Nouns and cries of which MeCab has only the parts, such as 冷蔵庫 and すみません."""
        known = {(word[0], sound) for (sound, *_), (_, word) in self.rows.items()}
        noun, cry = (self.models[word] for word in MODELS)
        for (term, reading), (rank, word) in self.words.items():
            if (term, reading) in known or len(term) < 2 or not word.is_everyday:
                continue
            if "int" in word.kinds or word.is_idiom and word.is_phrase and not word.inflects:
                self.add(reading, word.usual, cry, PER_CRY + price(rank), term, reading, level=self.level(word), lexeme=self.lexeme(word))
            elif word.is_phrase and word.inflects and word.usual == word.reading:
                for spoken in as_spoken(reading, is_phrase=False):  # しょうがねえ
                    self.add(spoken, spoken, cry, PER_CRY + price(rank), term, reading, level=self.level(word), lexeme=self.lexeme(word))
            elif {"n", "n-t", "num"} & word.kinds and word.usual != word.reading and (word.taught or word.is_idiom or not POLITE.match(term)) and (word.is_known or not NUMBER.match(term)):
                self.add(reading, term, noun, PER_WHOLE * (term not in DAYS) + price(rank), term, reading, level=self.level(word), lexeme=self.lexeme(word))


def compile_dictionary(rows, folder):
    """Its other files are those of MeCab's dictionary, but what it doesn't know in hiragana is a single letter."""
    files, sources = Path(UNIDIC[1]), Path(UNIDIC[0]).parent
    folder.mkdir(exist_ok=True)
    for file in [files / "matrix.bin", files / "dicrc", *sources.glob("*.def")]:
        (folder / file.name).unlink(missing_ok=True)
        (folder / file.name).symlink_to(file)
    (folder / "char.def").unlink()
    (folder / "char.def").write_text(re.sub(r"(?m)^(HIRAGANA\s+)\d\s+\d\s+\d", r"\g<1>0 0 1", (sources / "char.def").read_text()))
    (folder / "words.csv").write_text("".join(",".join([sound, *place, str(cost), *word]) + "\n" for (sound, place, _), (cost, word) in rows.items() if "," not in sound))
    run_indexer("-s", "-C", "-U", "-d", folder, "-o", folder)


if __name__ == "__main__":
    database, folder = sys.argv[1:]
    sounds = Sounds(sqlite3.connect(database))
    sounds.add_words_of_mecab()
    sounds.add_wholes()
    compile_dictionary(sounds.rows, Path(folder))
