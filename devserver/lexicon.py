#!/usr/bin/env python3
"""Lists the words of the dictionary as MeCab finds them in texts, and teaches it to prefer everyday ones: lexicon.py <dictionary> <list> <dictionary for MeCab>
Each row of the list is <key>, <term>, <reading>, <as it is usually written>, the most usual first. The key is <lemma>/<its reading> of what is one word for
MeCab, else the text itself, with ~ if it inflects. Other keys have a sign of their own: see below."""
import csv
import re
import sqlite3
import subprocess
import sys
import tempfile
from collections import defaultdict
from pathlib import Path
from typing import NamedTuple
from unicodedata import normalize

from collocations import COLLOCATIONS, GRAMMAR, IDIOMS, MISTAKES
from words import HIRAGANA, KANJI, READINGS, hiragana, katakana

UNIDIC = "/usr/share/mecab/dic/unidic/lex_3_1.csv", "/var/lib/mecab/dic/unidic"  # its words, and compiled
COST = 3  # its place in their rows
MODEL = "病院", "ビョウイン"  # a noun as many others
KNOWN, COMMON = 1000, 700  # how much cheaper everyday words are than MeCab has them from its texts
IN_KANA = 1000  # how much dearer they are in kana
NAMED = 500  # and than people who are called so: 鶴 and イルカ
INFLECTED = re.compile("v[15kz]|vs-[is]|adj-i")
ADVERBS = {"int", "adv", "conj", "pn", "adj-pn"}
# Forms of other words, and what can follow any word: 食べられる, 飲みやすい, 作業中
FORMS = re.compile("([かがさたなばまらわ]れる?|[^い]った|[れきけ]た|ない|けて|てくる|てい?る|ま(す|せん|した)|です|(ないで|いて|して)(くれ)?|すぎる?|過ぎる?|やすい|易い|にくい|難い|続ける|始める|終わる|かける)$")
ENDINGS = re.compile(".(っぱなし|たて|そう|方|さ|中|時|用|後|さん|に|する|になる|くなる)$")
SPOKEN = {"ください": "くだせえ", "そりゃ": "そりゃあ"}  # other ways to say a form, which MeCab lacks
# Numbers with a counter that are learnt as one word, in digits only those that aren't read as usual: 25日 has 日, and 1日 has several readings
NUMBER = re.compile("(?:[一二三四五六七八九十][^一二三四五六七八九十]|十[一二]時|[０-９]{1,2}月|(?:[２-９]|１０|１４|２０|２４)日|[１-９]つ)$")
IN_DIGITS = re.compile("[一二三四五六七八九十]日[間中]$|二十歳$"), str.maketrans("一二三四五六七八九十", "１２３４５６７８９０")  # others


class Word:
    """An entry of the dictionary."""

    def __init__(self, entry, is_known):
        self.term, self.reading, self.is_common, self.taught, self.is_in_kana, line = entry
        self.kinds = set(re.findall(r"[^(), ]+", re.search(r" /((?:\([^)]*\) ?)*)", line)[1]))  # the remarks before the first meaning
        self.meanings = line.partition(" /")[2].removesuffix("(P)/")
        self.is_known, self.is_idiom = is_known or bool(self.taught), bool({self.term, self.reading} & IDIOMS)
        self.is_everyday = self.is_known or bool(self.is_common)
        self.is_phrase, self.is_adverb = "exp" in self.kinds, bool(self.kinds & ADVERBS)
        self.inflects = any(map(INFLECTED.match, self.kinds))
        self.usual = self.taught or (self.reading if self.is_in_kana else self.term)


class Words:
    def __init__(self, data):
        """All words, the most usual first."""
        rows = data.execute("select term, reading, common, taught, inKana, line from entries order by rowid").fetchall()
        easy, self.first = {term for term, in data.execute("select term from everyday")}, {}
        for term, reading, *_ in rows:
            if READINGS.get(term, reading) == reading:
                self.first.setdefault(term, reading)
        self.all = [Word(row, row[0] in easy and self.first.get(row[0]) == row[1] or f"{row[0]}/{row[1]}" in easy or row[4] and row[1] in easy) for row in rows]
        in_kana = {}
        for word in self.all:  # who looks for いる doesn't find 要る
            if word.usual == word.reading and word.inflects and in_kana.setdefault(word.reading, word).meanings != word.meanings:
                word.usual = word.term
        self.common = {word.term for word in self.all if word.is_everyday}
        self.verbs = {text for word in self.all if word.inflects and "adj-i" not in word.kinds for text in (word.term, word.reading)}

    def readings(self):
        """How words are usually read: MeCab reads 風 also ふう, and 故郷 ふるさと."""
        readings = {term: [reading] for term, reading in READINGS.items()}
        for word in self.all:
            if word.is_known and word.term not in READINGS and not word.is_in_kana:  # 一向 is いっこう rather than ひたすら
                readings.setdefault(word.term, []).append(word.reading)
            elif not word.is_common and self.first.get(word.term) == word.reading:
                readings.setdefault(word.term, [word.reading])
        return readings

    def is_adjective(self, word):
        """Whether it ends in ない and is an adjective of its own: すまない and 物足りない, unlike 変わらない and 暇がない."""
        stem = word.term.removesuffix("ない")
        if stem == word.term or "adj-i" not in word.kinds or re.search("([がはゃ]|にも)$|^[事な無てで]", stem):
            return False
        verb = stem[:-1] + dict(zip("かがさたなばまらわ", "くぐすつぬぶむるう")).get(stem[-1:], "-")
        if {stem + "る", verb} & self.verbs:
            return word.is_in_kana and word.is_everyday
        return word.is_in_kana or word.is_everyday and not word.is_phrase

    def is_whole(self, word):
        """Whether a term of several morphemes is rather learnt as one word, unlike 経済対策 and 手紙を出す."""
        term = word.term
        if re.fullmatch("[一二三四五六七八九十]+", term):
            return False
        is_saying = "yoji" in word.kinds and re.match("[一二三四五六七八九十百千万]", term)  # 三日坊主
        if word.taught or word.is_idiom or is_saying or NUMBER.match(term) or self.is_adjective(word):
            return True
        if FORMS.search(term) and not (word.is_adverb and word.is_everyday):
            return False
        if word.is_known:
            return True
        if HIRAGANA.match(term) and word.is_common and "n" in word.kinds:  # おっさん
            return True
        if re.match("[おご御]", term) and term[1:] in self.common or re.match(".*[０-９]", term) or ENDINGS.search(term) and (not word.is_common or len(term) < 3):
            return False
        if re.search("[^ぁ-ん]の[^ぁ-ん]", term):  # 鹿の角
            return False
        if word.is_phrase or word.is_adverb or HIRAGANA.match(term):
            is_said = word.is_adverb or word.is_in_kana or bool(re.search("[をに]..", term))
            return bool(word.is_common) and is_said and not term.startswith("事")
        is_two_words = any(term[:cut] in self.common and term[cut:] in self.common for cut in range(2, len(term) - 1))
        return bool(word.is_common) or len(term) > 2 and not is_two_words


class Form(NamedTuple):
    """A row of MeCab's own words."""
    line: str
    text: str
    part: str
    kind: str
    detail: str
    lemma: str  # with its reading, the same for all spellings
    base: str
    base_reading: str

    @property
    def cost(self):
        return int(self.line.split(",", COST + 1)[COST])

    @property
    def is_own(self):
        """Whether it isn't only a form of the lemma, as 書ける is of 書く and どころ of 所."""
        reading = self.lemma.rpartition("/")[2]
        is_voiced = normalize("NFD", reading)[:1] == normalize("NFD", self.base_reading)[:1] and reading[:1] != self.base_reading[:1]
        return reading == self.base_reading if self.part == "動詞" else not (is_voiced and self.part == "名詞")


def forms_of(words):
    """What MeCab knows of these words."""
    texts = {(text, hiragana(word.reading)) for word in words.all for text in (word.term, word.usual)}
    with open(UNIDIC[0]) as lines:
        for line in lines:
            row = next(csv.reader([line])) if '"' in line else line.split(",")
            form = Form(line, row[0], *row[4:7], f"{row[11].partition('-')[0]}/{hiragana(row[10])}", row[14], hiragana(row[25]))
            if (form.base, form.base_reading) in texts:
                yield form


def lemmas_of(forms):
    """The lemmas by text, reading and whether it inflects."""
    lemmas = defaultdict(dict)
    for form in forms:
        if form.text == form.base and form.is_own and form.detail != "人名":
            lemmas[form.base, form.base_reading, form.part in ("動詞", "形容詞")][form.lemma] = None
    return lemmas


def everyday_rows(words, forms):
    """MeCab's rows of everyday words with lower costs, so that it finds fewer rare ones."""
    cheaper = {}
    for word in words.all:
        if word.is_everyday:
            is_first = word.is_known and words.first.get(word.term) == word.reading
            cheaper.setdefault((word.usual, hiragana(word.reading)), KNOWN)
            cheaper.setdefault((word.term, hiragana(word.reading)), KNOWN if is_first else COMMON)
    with open(UNIDIC[0]) as lines:
        known = words.common | {line.partition(",")[0] for line in lines if ",固有名詞,人名," in line}
    names = {}
    for form in forms:
        if form.detail == "人名":
            names[form.text] = min(form.cost, names.get(form.text, form.cost))
    for form in forms:
        price = cheaper.get((form.base, form.base_reading), 0)
        is_usual = form.text not in known and form.lemma == f"{form.text}/{words.first.get(form.text)}"
        if is_usual and form.kind == "普通名詞" and re.fullmatch("[一-鿿]{2}", form.text) and words.common.issuperset(form.text):
            price = 2 * KNOWN  # as both of its kanji, or 図星 would become 図 and 星
        is_known = price == KNOWN
        if not KANJI.search(form.text):
            price *= 2 * (len(form.text) > {"形容詞": 2, "名詞": 3}.get(form.part, 99))
        cost = form.cost - price
        if is_known and form.text in names and not HIRAGANA.match(form.text):
            cost = min(cost, names[form.text] - NAMED)
        if cost < form.cost and form.part != "接尾辞" and form.kind != "固有名詞":
            fields = form.line.split(",", COST + 1)
            yield ",".join([*fields[:COST], str(cost), fields[COST + 1]])


def spoken_rows(forms):
    for form in forms:
        if form.text in SPOKEN:
            yield form.line.replace(form.text, SPOKEN[form.text], 1)


def missing_rows(words, forms, lemmas):
    """Compounds that learners know and MeCab doesn't, which would split 時刻表見る behind 時刻. But 大人気ない has no 大人気."""
    model = next(form.line for form in forms if form.text == MODEL[0]).split(",")
    for word in words.all:
        key = word.term, hiragana(word.reading), False
        if word.is_known and re.fullmatch("[一-鿿々]{3,}", word.term) and not word.inflects and key not in lemmas and word.term + "ない" not in IDIOMS:
            lemmas[key][f"{word.term}/{key[1]}"] = None
            row = [dict(zip(MODEL, (word.term, katakana(word.reading)))).get(field, field) for field in model]
            yield ",".join([*row[:COST], "0", *row[COST + 1:]])
            yield ",".join([key[1], *row[1:COST], str(IN_KANA), *row[COST + 1:]])


def kana_rows(words, forms):
    """Everyday nouns in kana, as beginners write them beside kanji: じてんしゃで十分."""
    known = {(word.term, hiragana(word.reading)) for word in words.all if word.is_known and KANJI.search(word.term)}
    with open(UNIDIC[0]) as lines:
        nouns = {line.partition(",")[0] for line in lines if ",名詞,普通名詞," in line}
    for form in forms:
        is_noun = form.part == "名詞" and form.kind == "普通名詞" and form.text == form.base
        if is_noun and (form.base, form.base_reading) in known and len(form.base_reading) > 3 and form.base_reading not in nouns:
            fields = form.line.split(",", COST + 1)
            yield ",".join([form.base_reading, *fields[1:COST], str(form.cost + IN_KANA), fields[COST + 1]])


def run_indexer(*options):
    """Compiles a dictionary for MeCab."""
    subprocess.run(["/usr/lib/mecab/mecab-dict-index", "-f", "utf-8", "-t", "utf-8", *options], check=True, capture_output=True)


def compile_dictionary(rows, file):
    with tempfile.NamedTemporaryFile("w", suffix=".csv") as source:
        source.writelines(rows)
        source.flush()
        run_indexer("-d", UNIDIC[1], "-u", file, source.name)


def texts(word):
    """How a word is written."""
    is_other = re.search("(の|何と|丸で|けない)$" if word.is_known or word.is_idiom else "[とでにの]$", word.term)
    if not word.is_in_kana or not is_other:  # 何と is no なんと, nor 彼の あの, nor 行けない いけない
        yield word.term
    if IN_DIGITS[0].match(word.term):
        yield re.sub("^十", "一十", word.term).translate(IN_DIGITS[1])
    if word.is_phrase and word.inflects and re.search("[をがに]", word.term):  # 席をはずす
        noun, particle, _ = re.split("([をがに])", word.term, maxsplit=1)
        yield noun + particle + word.reading.rpartition(particle)[2]
    if "int" in word.kinds and word.reading.endswith("よう"):
        yield word.reading[:-1]  # おはよ
    if word.is_in_kana or word.is_known and re.match("お|.つ$", word.term) or word.is_adverb and re.match("..+[^て]$", word.reading):
        yield word.reading


def as_spoken(text, is_phrase):
    """A word that inflects, also as one says it."""
    yield text
    if is_phrase:
        yield re.sub("(?<!^)[をが](?!$)", "", text, count=1)  # 風邪ひいた
    if re.search("[まらわ]ない$", text):
        yield text[:-2] + "ぬ"  # すまん
    if text.endswith("らない"):
        yield text[:-3] + "んない"  # つまんない
    if text.endswith("がない"):
        yield from (text[:-2] + "ねえ", text[:-3] + "のない")
    if text.endswith("いい"):
        yield text[:-2] + "よい"  # かっこよすぎ
    if text.startswith("ついて"):
        yield "に" + text  # について is only grammar


def keys(words, word, lemmas):
    """What the word may look like in texts."""
    if "aux-v" in word.kinds and not word.is_everyday:  # でる is 出る
        return
    for text in dict.fromkeys(texts(word)):
        reading = hiragana(word.reading)
        older = re.sub("じる$", "ずる", text), re.sub("じる$", "ずる", reading)
        alone = lemmas.get((text, reading, word.inflects)) or lemmas.get((*older, True), ())
        if word.inflects and text != word.term and (word.term, reading, True) in lemmas:  # いる is 居る or 要る
            alone = [*lemmas[word.term, reading, True], *(lemma for lemma in alone if not KANJI.search(lemma))]
        elif word.inflects and text != word.term and word.kinds & {"arch", "obs"}:  # nor is it 癒る, which MeCab lacks
            alone = [lemma for lemma in alone if not KANJI.search(lemma)]
        if "int" in word.kinds:  # いえ says no, or is a house
            alone = [lemma for lemma in alone if not KANJI.search(lemma)] or alone
        yield from alone
        if alone and word.inflects and word.is_everyday and re.search("[かがさたなばまらわ]す$", text) and text[:-1] + "せる" not in words.first:
            yield f"~{text[:-1]}せる"  # 動かせます isn't from 動く
        if alone and not NUMBER.match(text) and not (word.is_everyday and KANJI.search(text) or word.is_known and word.is_adverb or word.is_idiom):
            continue
        is_usual = word.is_everyday or word.is_idiom
        is_clear = len(text) > 1 and (KANJI.search(text) or NUMBER.match(text)) or is_usual and (word.is_adverb or word.is_idiom or len(text) > 3)
        if is_clear and (word.taught == text or not re.search("[一-鿿]は$", text)) and words.is_whole(word):  # 今日は is rarely こんにちは
            yield from ("~" + one for one in as_spoken(text, word.is_phrase)) if word.inflects else [text]


def things_said_of(data):
    """Verbs and adjectives, the particle before them, and the things of which they are said."""
    categories = defaultdict(list)
    for term, category in data.execute("select term, category from words where part like 'noun%'"):
        categories[category].append(term)
    for word, particle, *nouns in map(str.split, COLLOCATIONS.strip().splitlines()):
        yield word, particle, [one.partition("/")[0] for noun in nouns for one in categories.get(noun, [noun])]


def collocations(words, data):
    """Which verb or adjective is meant beside a thing."""
    usual = {}
    for word in reversed(words):
        usual |= dict.fromkeys([word.usual, word.term, f"{word.term}/{word.reading}"], (word.term, word.reading))
    for verb, _, nouns in things_said_of(data):
        term, reading = usual[verb]
        for noun in nouns:
            yield f"{noun}>{reading}", term, reading, term


if __name__ == "__main__":
    database, file, dictionary = sys.argv[1:]
    data = sqlite3.connect(database)
    words = Words(data)
    forms = [*forms_of(words)]
    lemmas = lemmas_of(forms)
    compile_dictionary([*everyday_rows(words, forms), *missing_rows(words, forms, lemmas), *kana_rows(words, forms), *spoken_rows(forms)], dictionary)
    rows = [(one, "", "", "") for phrase in GRAMMAR for one in {phrase, phrase.removeprefix("~")}]
    usual_first = sorted(words.all, key=lambda word: word.inflects or not word.is_known)  # しょうがのおろし is 下ろし, not 卸
    rows += [(key, word.term, word.reading, word.usual) for word in usual_first for key in keys(words, word, lemmas)]
    rows += [(f"={term}", term, reading, term) for term, readings in words.readings().items() if KANJI.search(term) for reading in readings]
    rows += collocations(words.all, data)
    rows += [(f"{text}!{part}", before, behind, meant) for text, part, before, behind, meant in map(str.split, MISTAKES.strip().splitlines())]
    Path(file).write_text("".join("\t".join(row) + "\n" for row in sorted(dict.fromkeys(rows), key=lambda row: row[0].encode())))
